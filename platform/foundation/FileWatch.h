#pragma once

#include "foundation/Descriptor.h"

/// Notices what this machine does to some files, also where a disk keeps no date that tells.
class FileWatch {
 public:
  /// From now on; false where the system can't.
  bool add(const Descriptor& file);

  /// Whether nobody has written to any of them since, dated it anew, moved or deleted it, or taken its disk
  /// away. Once somebody has, this stays false.
  bool isCalm();

 private:
  Descriptor events_;
  bool isCalm_ = true;
};
