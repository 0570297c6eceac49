#pragma once

#include <memory>
#include <vector>

#include "foundation/Observable.h"
#include "views/Presentation.h"
#include "views/ViewContext.h"

/// The alerts that stand over one window, the last one in front.
class Alerts : public Observable {
 public:
  struct Shown {
    std::string id;
    View view;
  };
  Published<std::vector<Shown>> shown{this};

  static void add(const std::shared_ptr<Alerts>& alerts, Dialog dialog, const Modifier& look);
};

struct WithAlerts {
  View content;
  std::shared_ptr<const Alerts> alerts;

  View body(ViewContext& context) const;
};
