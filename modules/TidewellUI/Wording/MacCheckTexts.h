#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "TidewellUI/Wording/MacCheckBundleRow.h"
#include "TidewellUI/Wording/MacCheckCandidateNoteKind.h"
#include "TidewellUI/Wording/MacCleanStage.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "foundation/Date.h"

// The words of a check, from its start to what was moved. Sizes come as finished texts. `isLowerBound` says
// that a size is the least that it can be.

std::string bundleTitle(MacCheckBundle bundle, const TidewellCopy& copy);
/// What removing the things of a group means.
std::string bundleNote(MacCheckBundle bundle, const TidewellCopy& copy);
/// What to think of before moving them, for some groups.
std::optional<std::string> bundleCaution(MacCheckBundle bundle, const TidewellCopy& copy);
/// What moving means, wherever it's offered.
std::string movesToTrashText(const TidewellCopy& copy);
/// What to mind before moving something out of a folder that other devices have as well.
std::string syncedText(const TidewellCopy& copy);
/// Which disks get the room when things on them are deleted. People look for it on that of their home.
std::string otherDisksText(const std::set<std::string>& names, const TidewellCopy& copy);

/// One line to be read out: "lead value, part, part", with the commas of the language.
std::string joinedCheckLine(const std::optional<std::string>& lead, std::string_view value,
                            const std::vector<std::string>& parts, const TidewellCopy& copy);

/// The name of a button that chooses a whole group. It says what it does next.
std::string selectAllText(std::string_view groupName, MacCheckRowSelection selection,
                          const TidewellCopy& copy);
std::string selectionText(MacCheckRowSelection selection, const TidewellCopy& copy);

std::string usageText(std::string_view used, std::string_view total, const TidewellCopy& copy);
std::string usageChangeText(std::string_view used, std::string_view total, std::string_view previous,
                            const TidewellCopy& copy);
/// How much more or less is in use than at the last check; nothing when it's the same.
std::optional<std::string> trendText(std::int64_t deltaBytes, const TidewellCopy& copy);
std::string spaceFreesUpText(const TidewellCopy& copy);
std::string freeSpaceStillText(std::string_view size, const TidewellCopy& copy);
std::string freeSpaceGrewText(std::string_view size, const TidewellCopy& copy);

std::string lastCheckText(Date date, const TidewellCopy& copy);
std::string checkDateText(Date date, std::string_view locale);

std::string candidateNoteText(MacCheckCandidateNoteKind kind, const TidewellCopy& copy);
std::string moveToTrashTitle(std::string_view size, bool isLowerBound, const TidewellCopy& copy);
std::string canMoveText(std::string_view size, bool isLowerBound, const TidewellCopy& copy);
std::string ofSizeText(std::string_view size, bool isLowerBound, const TidewellCopy& copy);
std::string agentLineText(const std::optional<std::string>& size, bool isLowerBound,
                          const TidewellCopy& copy);

/// What the main animal says; nothing once all is done.
std::optional<std::string> stageLine(MacCleanStage stage, const TidewellCopy& copy);

std::string movedItemsText(std::int64_t count, const TidewellCopy& copy);
std::string recentlyChangedHiddenText(std::int64_t count, const TidewellCopy& copy);
