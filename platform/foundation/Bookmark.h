#pragma once

#include <expected>
#include <optional>

#include "foundation/Data.h"
#include "foundation/FileError.h"

/// A folder or file that the user chose once, remembered as bytes that settings can store.
struct Bookmark {
  Path place;
  /// Something else lies at the place now: the user has to choose again.
  bool isStale = false;
  bool isOnOtherVolume = false;  ///< And that is because another disk is there.

  /// Remembers what is at `place`, without following a link.
  static std::expected<Data, FileError> remember(const Path& place);
  /// Fails when nothing is at the remembered place, or when the bytes are no bookmark.
  static std::expected<Bookmark, FileError> resolve(const Data& remembered);
};

/// Leave to use a place that the user chose, from `start` until this object ends.
///
/// This host always grants it. Callers ask all the same, and hold it just as long as they use the place.
class [[nodiscard]] ScopedAccess {
 public:
  static std::optional<ScopedAccess> start(const Path& place);
  ScopedAccess(ScopedAccess&& other) noexcept;
  ~ScopedAccess();

  const Path& place() const { return place_; }

  /// How many are held in this process; none when no work is going on.
  static int held();

 private:
  explicit ScopedAccess(Path place);

  Path place_;
  bool isHeld_ = true;
};
