#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "TidewellUI/Language/AppLanguage.h"
#include "TidewellUI/Wording/MacCheckBundle.h"
#include "TidewellUI/Wording/MacCheckCandidateNoteKind.h"
#include "TidewellUI/Wording/MacCleanStage.h"
#include "foundation/Date.h"

// The words of a check, from its start to what was moved. Sizes come as finished texts. `isLowerBound` says
// that a size is the least that it can be.

std::string title(MacCheckBundle bundle, AppLanguage language);
/// What removing the things of a group means.
std::string note(MacCheckBundle bundle, AppLanguage language);

/// One line to be read out: "lead value, part, part", with the commas of the language.
std::string joinedCheckLine(const std::optional<std::string>& lead, std::string_view value,
                            const std::vector<std::string>& parts, AppLanguage language);

std::string usageText(std::string_view used, std::string_view total, AppLanguage language);
std::string usageChangeText(std::string_view used, std::string_view total, std::string_view previous,
                            AppLanguage language);
/// How much more or less is in use than at the last check; nothing when it's the same.
std::optional<std::string> trendText(std::int64_t deltaBytes, AppLanguage language);
std::string freeSpaceStillText(std::string_view size, AppLanguage language);
std::string freeSpaceGrewText(std::string_view size, AppLanguage language);

std::string lastCheckText(Date date, AppLanguage language);
std::string checkDateText(Date date, std::string_view locale);

std::string candidateNoteText(MacCheckCandidateNoteKind kind, AppLanguage language);
std::string moveToTrashTitle(std::string_view size, bool isLowerBound, AppLanguage language);
std::string canMoveText(std::string_view size, bool isLowerBound, AppLanguage language);
std::string ofSizeText(std::string_view size, bool isLowerBound, AppLanguage language);
std::string agentLineText(const std::optional<std::string>& size, bool isLowerBound, AppLanguage language);

/// What the main animal says; nothing once all is done.
std::optional<std::string> stageLine(MacCleanStage stage, AppLanguage language);

std::string movedItemsText(std::int64_t count, AppLanguage language);
std::string recentlyChangedHiddenText(std::int64_t count, AppLanguage language);
