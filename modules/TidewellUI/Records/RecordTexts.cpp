#include "TidewellUI/Records/RecordTexts.h"

#include <algorithm>

#include "CleanerCore/Model/ReportExportRedactor.h"

namespace {

/// "Permission denied: …" without what stands for the place, in any language.
std::string_view withoutEnding(std::string_view reason) {
  constexpr std::string_view endings[] = {omittedPlace, " ", "\u00A0", "\u202F", ":", "："};
  const auto ending =
      std::ranges::find_if(endings, [&](std::string_view each) { return reason.ends_with(each); });
  if (ending == std::end(endings)) return reason;
  return withoutEnding(reason.substr(0, reason.size() - ending->size()));
}

std::string failureReasonText(std::string_view stored, const TidewellCopy& copy) {
  const std::string text = copy.skipReasonText(stored);
  if (!stored.ends_with(omittedPlace)) return text;
  if (text == stored) return copy.skipReasonText(withoutEnding(stored));
  // In Korean alone, reasons are whole sentences.
  return std::string(withoutEnding(text)) + (copy.language == AppLanguage::korean ? "." : "");
}

/// Nothing that people could read.
bool isOmitted(std::string_view stored) {
  return stored.empty() || stored.starts_with("<text:")
         || stored == CleanupAuditEntry::deviceFileMoveFailureReason
         || stored == CleanupAuditEntry::deviceFileRestoreFailureReason;
}

enum class Kind { clean, restore, autoMove, autoDelete, autoTrashPurge, manualTrashPurge, emptyTrash };

Kind kindOf(const CleanupAuditEntry& entry) {
  if (!entry.trigger) return entry.operation == CleanupAuditOperation::restore ? Kind::restore : Kind::clean;
  switch (*entry.trigger) {
    case CleanupAuditTrigger::autoClean:
      return entry.mode == CleaningMode::deletePermanently ? Kind::autoDelete : Kind::autoMove;
    case CleanupAuditTrigger::autoCleanTrashPurge:
      return Kind::autoTrashPurge;
    case CleanupAuditTrigger::manualTrashPurge:
      return Kind::manualTrashPurge;
    case CleanupAuditTrigger::emptyTrash:
      return Kind::emptyTrash;
  }
  return {};
}

std::string doneText(Kind kind, const TidewellCopy& copy) {
  switch (kind) {
    case Kind::clean:
      return copy.text("정리했어요", "Cleaned");
    case Kind::restore:
      return copy.text("복원했어요", "Restored");
    case Kind::autoMove:
      return copy.text("자동으로 휴지통에 옮겼어요", "Moved to Trash automatically");
    case Kind::autoDelete:
      return copy.text("자동으로 지웠어요", "Deleted automatically");
    case Kind::autoTrashPurge:
      return copy.text("이 앱이 휴지통에 옮겨 둔 것을 자동으로 비웠어요",
                       "Emptied from Trash automatically (only items this app had moved there)");
    case Kind::manualTrashPurge:
      return copy.text("직접 옮긴 것을 휴지통에서 지웠어요", "Deleted from the Trash");
    case Kind::emptyTrash:
      return copy.text("휴지통을 비웠어요", "Emptied the Trash");
  }
  return {};
}

std::string doneText(Kind kind, std::string_view date, const TidewellCopy& copy) {
  switch (kind) {
    case Kind::clean:
      return copy.text("{}에 정리했어요", "Cleaned on {}", date);
    case Kind::restore:
      return copy.text("{}에 복원했어요", "Restored on {}", date);
    case Kind::autoMove:
      return copy.text("{}에 자동으로 휴지통에 옮겼어요", "Moved to Trash automatically on {}", date);
    case Kind::autoDelete:
      return copy.text("{}에 자동으로 지웠어요", "Deleted automatically on {}", date);
    case Kind::autoTrashPurge:
      return copy.text("{}에 이 앱이 휴지통에 옮겨 둔 것을 자동으로 비웠어요",
                       "Emptied from Trash automatically on {} (only items this app had moved there)", date);
    case Kind::manualTrashPurge:
      return copy.text("{}에 직접 옮긴 것을 휴지통에서 지웠어요", "Deleted from the Trash on {}", date);
    case Kind::emptyTrash:
      return copy.text("{}에 휴지통을 비웠어요", "Emptied the Trash on {}", date);
  }
  return {};
}

std::string failedText(Kind kind, const TidewellCopy& copy) {
  switch (kind) {
    case Kind::clean:
      return copy.text("정리하지 못했어요", "Couldn't clean");
    case Kind::restore:
      return copy.text("복원하지 못했어요", "Couldn't restore");
    case Kind::autoMove:
      return copy.text("자동으로 휴지통에 옮기지 못했어요", "Couldn't move to Trash automatically");
    case Kind::autoDelete:
      return copy.text("자동으로 지우지 못했어요", "Couldn't delete automatically");
    case Kind::autoTrashPurge:
      return copy.text("이 앱이 휴지통에 옮겨 둔 것을 자동으로 비우지 못했어요",
                       "Couldn't empty from Trash automatically (only items this app had moved there)");
    case Kind::manualTrashPurge:
      return copy.text("직접 옮긴 것을 휴지통에서 지우지 못했어요", "Couldn't delete from the Trash");
    case Kind::emptyTrash:
      return copy.text("휴지통을 비우지 못했어요", "Couldn't empty the Trash");
  }
  return {};
}

std::string failedText(Kind kind, std::string_view date, const TidewellCopy& copy) {
  switch (kind) {
    case Kind::clean:
      return copy.text("{}에 정리하지 못했어요", "Couldn't clean on {}", date);
    case Kind::restore:
      return copy.text("{}에 복원하지 못했어요", "Couldn't restore on {}", date);
    case Kind::autoMove:
      return copy.text("{}에 자동으로 휴지통에 옮기지 못했어요", "Couldn't move to Trash automatically on {}",
                       date);
    case Kind::autoDelete:
      return copy.text("{}에 자동으로 지우지 못했어요", "Couldn't delete automatically on {}", date);
    case Kind::autoTrashPurge:
      return copy.text("{}에 이 앱이 휴지통에 옮겨 둔 것을 자동으로 비우지 못했어요",
                       "Couldn't empty from Trash automatically on {} (only items this app had moved there)",
                       date);
    case Kind::manualTrashPurge:
      return copy.text("{}에 직접 옮긴 것을 휴지통에서 지우지 못했어요",
                       "Couldn't delete from the Trash on {}", date);
    case Kind::emptyTrash:
      return copy.text("{}에 휴지통을 비우지 못했어요", "Couldn't empty the Trash on {}", date);
  }
  return {};
}

}  // namespace

std::string recordActionText(const CleanupAuditEntry& entry, const TidewellCopy& copy) {
  const Kind kind = kindOf(entry);
  return entry.succeededItemCount < 1 ? failedText(kind, copy) : doneText(kind, copy);
}

std::string recordHeading(const CleanupAuditEntry& entry, std::string_view date, const TidewellCopy& copy) {
  const Kind kind = kindOf(entry);
  return entry.succeededItemCount < 1 ? failedText(kind, date, copy) : doneText(kind, date, copy);
}

std::string recordCountText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("기록 {}건", {"{} record", "{} records"}, count);
}

std::int64_t leftAloneCount(const CleanupAuditEntry& entry) {
  const bool isTrashPurge = entry.trigger == CleanupAuditTrigger::manualTrashPurge
                            || entry.trigger == CleanupAuditTrigger::emptyTrash;
  std::int64_t handled = 0;
  if (!isTrashPurge || __builtin_add_overflow(entry.succeededItemCount, entry.failedItemCount, &handled))
    return 0;
  return entry.requestedItemCount > handled ? entry.requestedItemCount - handled : 0;
}

std::string leftAloneText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("{}개 건드리지 않음", "{} left alone", count);
}

std::vector<std::string> failureReasonTexts(const CleanupAuditEntry& entry, const TidewellCopy& copy) {
  std::vector<std::string> texts;
  for (const std::string& stored : entry.failureReasons) {
    if (isOmitted(stored)) continue;
    std::string text = failureReasonText(stored, copy);
    if (std::ranges::find(texts, text) == texts.end()) texts.push_back(std::move(text));
  }
  return texts;
}

std::optional<std::string> sharedStorageNote(const CleanupAuditEntry& entry, const TidewellCopy& copy) {
  if (!entry.trigger || entry.mode != CleaningMode::deletePermanently || entry.succeededItemCount < 1)
    return std::nullopt;
  return copy.sharedStorageNote();
}
