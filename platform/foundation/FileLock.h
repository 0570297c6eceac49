#pragma once

#include "foundation/Descriptor.h"

/// Sole use of something that several processes share, for as long as this object lives.
///
/// It keeps out every other holder, threads of this process included, so asking twice in one thread
/// waits for itself. It is advice: only those who ask for the lock respect it. A process that dies
/// gives its locks back.
class [[nodiscard]] FileLock {
 public:
  /// Locks `file`, made for its owner alone when missing, and never read, written or removed. Its folder must
  /// exist. What others wrote there before they gave the lock back is seen from then on, also on a network
  /// disk.
  ///
  /// Tries once, then every 5 ms until `seconds` have passed, and fails with EWOULDBLOCK when another
  /// still holds the lock. Fails at once when `file` is a link or no regular file.
  static std::expected<FileLock, FileError> take(const Path& file, double seconds);

  /// Locks the folder itself, which must exist, and waits for it as long as it takes. On a network disk this
  /// keeps out only those on the same computer.
  static std::expected<FileLock, FileError> takeFolder(const Path& folder);

 private:
  explicit FileLock(Descriptor locked) : locked_(std::move(locked)) {}

  Descriptor locked_;
};
