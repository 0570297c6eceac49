#pragma once

#include <vector>

#include "foundation/Path.h"
#include "foundation/Task.h"

/// The file manager that the user has on this desktop. It only shows things: nothing here ever starts a
/// program or opens a document. What lies in the Trash it shows as the desktop does, where people can restore
/// it.
class FileManager {
 public:
  /// Shows the items selected in their folder; of several, some file managers show the folder alone. False
  /// when there is no file manager to ask.
  static TaskOf<bool> select(std::vector<Path> items);
  /// Shows what is in the folder, one that is an application included.
  static TaskOf<bool> open(Path folder);
  /// Says that something was moved into the Trash, out of it or deleted there. KDE's looks no other way.
  static void noteTrashChange();
};
