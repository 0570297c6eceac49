#include "TidewellUI/AutoClean/MacLoginItemModel.h"

#include <fmt/format.h>

#include "foundation/Log.h"

void MacLoginItemModel::refresh() {
  isOn = item_.isOn();
  if (lastRequest_ == *isOn) hasFailure = false;
}

void MacLoginItemModel::set(bool isEnabled) {
  lastRequest_ = isEnabled;
  refresh();
  if (*isOn == isEnabled) return;
  const std::string_view action = isEnabled ? "register" : "unregister";
  const auto changed = isEnabled ? item_.turnOn() : item_.turnOff();
  isOn = item_.isOn();
  hasFailure = !changed || *isOn != isEnabled;
  isInPassingPlace = !changed && changed.error().code == EPERM;
  if (!*hasFailure) return;
  const std::string reason = changed ? "status mismatch" : changed.error().message();
  Log("LoginItem").error(fmt::format("login item {} failed: {}", action, reason));
}
