#include "CleanerCore/Insights/DuplicateKeeperRecommendation.h"

#include <algorithm>

DuplicateKeeperRecommendation DuplicateKeeperRecommendation::make(DuplicateKeeperRecommendation fields) {
  fields.duplicateCount = std::max<std::int64_t>(fields.duplicateCount, 0);
  if (fields.reasons.empty())
    fields.reasons = {DuplicateKeeperRecommendationReason::deterministicPathTieBreak};
  return fields;
}

std::expected<DuplicateKeeperRecommendation, JsonError> DuplicateKeeperRecommendation::fromJson(
    const Json& json) {
  auto recommendation = recordFromJson<DuplicateKeeperRecommendation>(json);
  if (!recommendation) return recommendation;
  return make(*std::move(recommendation));
}
