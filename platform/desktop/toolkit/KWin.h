#pragma once

#include <QString>

#include "foundation/Task.h"

/// Brings the windows to the front for which `condition` holds, as a script of KDE's window manager says it
/// of a `window`. On Wayland nothing else does: no program may come forward by itself while another is in
/// use, and one that runs on X11 can't allow it.
Task bringForwardOnKde(QString condition);
