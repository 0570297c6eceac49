#pragma once

#include <functional>

#include "foundation/Observable.h"
#include "views/ViewContext.h"

/// Builds its content anew whenever a model changes that need not be there. The model must outlive the view.
struct MacSettingsOptionalObserver {
  const Observable* model = nullptr;
  std::function<View()> content;

  View body(ViewContext& context) const {
    if (model) context.observe(*model);
    return content();
  }
};
