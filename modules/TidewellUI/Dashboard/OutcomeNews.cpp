#include "TidewellUI/Dashboard/OutcomeNews.h"

#include <fmt/ranges.h>

#include "TidewellUI/Trash/MacTrashResultLines.h"
#include "TidewellUI/Trash/MacTrashTexts.h"
#include "TidewellUI/Wording/OutcomeTexts.h"

std::vector<std::string> outcomeNews(const LatestOutcome::Outcome& outcome, const TidewellCopy& copy) {
  if (const auto* move = std::get_if<MoveOutcome>(&outcome)) return outcomeLines(*move, copy);
  if (const auto* undo = std::get_if<RestoreOutcome>(&outcome)) return outcomeLines(*undo, copy);
  if (const auto* refusal = std::get_if<MacTrashPurgeRefusal>(&outcome))
    return {purgeRefusalText(*refusal, copy)};
  return {};
}

std::vector<std::string> trashNews(const LatestOutcome::Outcome& outcome, const TidewellCopy& copy) {
  if (const auto* undo = std::get_if<RestoreOutcome>(&outcome)) return restoreResultLines(*undo, copy);
  return outcomeNews(outcome, copy);
}

std::optional<std::string> spokenNews(const LatestOutcome::Outcome& outcome, const TidewellCopy& copy) {
  std::vector<std::string> lines = outcomeNews(outcome, copy);
  const auto* undo = std::get_if<RestoreOutcome>(&outcome);
  if (undo && undo->kind == OutcomeKind::done) lines.insert(lines.begin(), copy.restoreCompleteTitle());
  if (const auto* purge = std::get_if<MacTrashPurgeOutcome>(&outcome))
    lines = MacTrashResultLines::of(*purge, copy).lines();
  return lines.empty() ? std::nullopt : std::optional(fmt::format("{}", fmt::join(lines, "\n")));
}
