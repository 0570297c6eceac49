#pragma once

#include "foundation/Observable.h"

/// Whether the data of other apps may be measured. It's asked anew each time the program starts.
class MacOtherAppDataConsent : public Observable {
 public:
  Published<bool> isGranted{this, false};
};
