#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Enumeration.h"

/// Why a scan left things alone, in numbers.
struct SkippedItemSafetySummary {
  struct Bucket {
    enum class Kind {
      protectedData,
      underVersionControl,
      recentWork,
      symbolicLinks,
      accessOrMetadata,
      emptyOrMissing,
      scanBudget,
      scanRootBoundary,
      other
    };
    friend constexpr auto enumNames(Kind) {
      return caseNames("protectedData", "underVersionControl", "recentWork", "symbolicLinks",
                       "accessOrMetadata", "emptyOrMissing", "scanBudget", "scanRootBoundary", "other");
    }

    Kind kind = {};
    std::int64_t count = 0;
    bool operator==(const Bucket&) const = default;
  };

  std::int64_t totalCount = 0;
  std::vector<Bucket> buckets = {};  ///< Only kinds that occur, in the order of the kinds.
  bool operator==(const SkippedItemSafetySummary&) const = default;
};
