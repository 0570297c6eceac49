#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "CleanerCore/Trash/TrashLook.h"
#include "TidewellUI/Session/MacTrashPurgeOutcome.h"
#include "TidewellUI/Trash/MacTrashPurgeProgress.h"
#include "TidewellUI/Trash/MacTrashSizeState.h"
#include "TidewellUI/Wording/SizeTexts.h"

// The words about the Trash. Sizes within them come from `inlineSizeText`.

/// Empty where nothing is known of it.
std::string trashSizeText(std::int64_t bytes, bool isLowerBound, const TidewellCopy& copy);

/// Behind the link to the Trash: what can be had there. Nothing where it's empty, or not known yet.
std::optional<std::string> trashNoteText(const MacTrashSizeState& trash, const TidewellCopy& copy);

/// Of the button that shows it in the file manager.
std::string openTrashTitle(const TidewellCopy& copy);

/// Without a size where it's empty.
std::string deleteMovedItemsQuestion(std::int64_t count, std::string_view size, const TidewellCopy& copy);
std::string emptyTrashQuestion(std::int64_t count, std::string_view size, const TidewellCopy& copy);
std::string deviceBackupWarningText(std::int64_t count, const TidewellCopy& copy);

std::string purgeProgressText(const MacTrashPurgeProgress& progress, const TidewellCopy& copy);
std::string purgeRefusalText(MacTrashPurgeRefusal refusal, const TidewellCopy& copy);

std::string earlierMovedText(std::int64_t count, const TidewellCopy& copy);
/// What people read about something in the Trash; empty for what is whole. `place` is where it was.
std::string trashedStateText(TrashedState state, const std::string& place, const std::string& disk,
                             const TidewellCopy& copy);

/// Without the list of what was moved earlier, which `file` should hold.
std::string unreadableLedgerText(const Path& file, const TidewellCopy& copy);
std::string unreadableTrashText(const TidewellCopy& copy);
/// The same where the desktop has settings for it, which `openFullDiskAccessTitle` leads to.
std::string lockedTrashText(const TidewellCopy& copy);
std::string openFullDiskAccessTitle(const TidewellCopy& copy);
