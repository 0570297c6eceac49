#pragma once

#include "foundation/Observable.h"
#include "views/Environment.h"

/// How the user wants programs to look, as far as the desktop lets one ask; what it doesn't say is as
/// below. Windows hand all of this down to their views.
class DesktopAppearance : public Observable {
 public:
  Published<ColorScheme> colorScheme{this, ColorScheme::light};
  Published<bool> reducesMotion{this, false};
  Published<bool> increasesContrast{this, false};
  Published<DynamicTypeSize> textSize{this, DynamicTypeSize::large};

  /// That of the desktop, followed live while the program runs. Tests set it as they like.
  static DesktopAppearance& shared();
};
