#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Record.h"

enum class DuplicateKeeperRecommendationReason {
  preferredLocation,          ///< Another copy lies where people rather throw things away.
  olderModificationDate,      ///< Another copy was changed later.
  deterministicPathTieBreak,  ///< Nothing else tells them apart.
  originalName,               ///< Another copy is called after it, or lies in a copy of its folder.
};
constexpr auto enumNames(DuplicateKeeperRecommendationReason) {
  return caseNames("preferredLocation", "olderModificationDate", "deterministicPathTieBreak", "originalName");
}

/// Which of several equal files to keep, and why.
struct DuplicateKeeperRecommendation {
  std::string groupID = {};
  std::string keeperID = {};
  std::string keeperPath = {};
  std::int64_t duplicateCount = 0;                                ///< All copies, the one to keep among them.
  std::vector<DuplicateKeeperRecommendationReason> reasons = {};  ///< At least one.

  /// A recommendation with these fields. A negative count is 0, and without a reason it's the tie-break.
  static DuplicateKeeperRecommendation make(DuplicateKeeperRecommendation fields);

  static constexpr auto fields() {
    return recordFields(field("groupID", &DuplicateKeeperRecommendation::groupID),
                        field("keeperID", &DuplicateKeeperRecommendation::keeperID),
                        field("keeperPath", &DuplicateKeeperRecommendation::keeperPath),
                        field("duplicateCount", &DuplicateKeeperRecommendation::duplicateCount),
                        field("reasons", &DuplicateKeeperRecommendation::reasons));
  }
  static std::expected<DuplicateKeeperRecommendation, JsonError> fromJson(const Json& json);
  bool operator==(const DuplicateKeeperRecommendation&) const = default;
};
