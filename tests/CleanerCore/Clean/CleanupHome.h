#pragma once

#include "CleanerCore/Clean/CleaningService.h"
#include "CleanerCore/Clean/TrashRestoreService.h"
#include "CleanerCore/Safety/CleanupFreshnessProbe.h"
#include "testsupport/TestHome.h"

/// A home folder of its own for one test, with caches in it that a scan looked through.
class CleanupHome : public TestHome {
 public:
  /// As a scan would offer it now.
  CleanupCandidate candidate(const Path& path) const {
    const auto latest = CleanupFreshnessProbe::probe(path, scope().policy());
    return CleanupCandidate::make({.url = path,
                                   .category = CleanupCategory::userCaches,
                                   .lastModified = latest ? std::optional(*latest) : std::nullopt,
                                   .resourceIdentity = FileResourceIdentity::of(path)});
  }
  CleanupScope scope() const { return CleanupScope(locations); }

  CleanResult clean(const std::vector<CleanupCandidate>& candidates,
                    CleaningMode mode = CleaningMode::moveToTrash) const {
    return CleaningService().clean(candidates, scope(), mode);
  }
  RestoreResult restore(const std::vector<CleanedItem>& items) const {
    return TrashRestoreService::restore(items, scope());
  }

  const Path caches = makeFolder("Library/Caches");
  const std::vector<ScanLocation> locations = {ScanLocation::make({.rootURL = caches})};
};

/// The message that a refusal gives.
inline std::string refusal(CleaningError::Kind kind, const Path& path) {
  return CleaningError{kind, path}.message();
}
