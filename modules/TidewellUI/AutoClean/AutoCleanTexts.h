#pragma once

#include <string>
#include <variant>
#include <vector>

#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/Wording/TidewellCopy.h"

// What the settings of the daily cleanup and the sheet that asks for it say about its figures.

/// A row with a title and what it comes to.
struct MacAutoCleanValueLine {
  std::string title;
  std::string value;
  std::optional<std::string> detail = {};

  bool operator==(const MacAutoCleanValueLine&) const = default;
};

/// A note in small print.
struct MacAutoCleanLimitLine {
  std::string text;

  bool operator==(const MacAutoCleanLimitLine&) const = default;
};

/// One line of the current status. A plain text is a statement that stands alone.
using MacAutoCleanPanelItem = std::variant<MacAutoCleanValueLine, MacAutoCleanLimitLine, std::string>;

/// What people should know before they rely on the daily cleanup.
enum class MacAutoCleanLimit {
  runsOnlyWhileAppIsOpen,
  staleMeansNotRebuilt,
  choosesByNameAndGitIgnore,
  trashNeedsEmptyingForSpace,
  deletedSizeMayExceedSpaceGained,
  restoreFromTrashWithinRetention,
  emptyingNeedsTrashAccess,
  immediateDeleteCannotBeUndone,
};
std::string limitText(MacAutoCleanLimit limit, const TidewellCopy& copy);

std::string autoCleanKindTitle(AutoCleanTargetKind kind, const TidewellCopy& copy);
/// "12:00 PM".
std::string checkTimeText(const AutoCleanConfig& config, const TidewellCopy& copy);
/// "Only items unchanged for 14 days or more".
std::string autoCleanStaleRuleText(std::int64_t days, const TidewellCopy& copy);

/// What the last run did, and when the next one comes.
std::vector<MacAutoCleanPanelItem> statusItems(const std::optional<AutoCleanRunSummary>& summary,
                                               std::optional<Date> nextCheck, const TidewellCopy& copy);
std::vector<MacAutoCleanPanelItem> trashTallyItems(const MacAutoCleanTrashTally& tally,
                                                   const TidewellCopy& copy);
/// A warning while no kind of thing is chosen.
std::optional<std::string> nothingSelectedText(const AutoCleanConfig& config, std::int64_t willEmptyCount,
                                               const TidewellCopy& copy);

/// The rule to agree to, in one sentence.
std::string ruleSummary(const AutoCleanConfig& config, const TidewellCopy& copy);
/// What each chosen kind would come to now.
std::vector<std::string> previewLines(const MacAutoCleanEnableContent& content, const TidewellCopy& copy);
/// What the preview tells besides.
std::vector<std::string> detailLines(const AutoCleanPreview& preview, const TidewellCopy& copy);
