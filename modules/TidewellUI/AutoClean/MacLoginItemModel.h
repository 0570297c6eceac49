#pragma once

#include "desktop/LoginItem.h"
#include "foundation/Observable.h"

/// Whether Pebblo opens when the user logs in.
class MacLoginItemModel : public Observable {
 public:
  explicit MacLoginItemModel(LoginItem item) : item_(std::move(item)) { isOn = item_.isOn(); }

  Published<bool> isOn{this, false};
  Published<bool> hasFailure{this, false};  ///< The last change didn't take effect.
  /// The last change was refused because the program lies where it won't stay.
  Published<bool> isInPassingPlace{this, false};

  /// The user may have changed it in the desktop's own settings.
  void refresh();
  void set(bool isEnabled);

 private:
  const LoginItem item_;
  std::optional<bool> lastRequest_;
};
