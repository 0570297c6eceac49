#pragma once

#include "views/View.h"

/// The small heading above a group of rows. It starts where their texts start.
struct GroupTitle {
  std::string title;

  View body(ViewContext& context) const;
};
