#pragma once

#include <cstdint>
#include <memory>
#include <vector>

struct CleanupCandidate;
struct ScanReport;

/// What was chosen when the user was asked. Nothing is moved once another scan has taken its place.
struct SelectionSnapshot {
  std::vector<const CleanupCandidate*> candidates = {};
  std::shared_ptr<const ScanReport> report = {};  ///< Holds them.
  std::int64_t bytes = 0;

  bool operator==(const SelectionSnapshot&) const = default;
};
