#include "TidewellUI/Page/OffBecause.h"

#include "views/Views.h"

Modifier offBecause(const std::optional<std::string>& reason) {
  // The same modifiers with and without a reason, or else the button would be another one and lose the focus.
  return disabled(reason.has_value()) | tooltip(reason.value_or("")) | accessibility({.hint = reason});
}
