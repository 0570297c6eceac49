#include "TidewellUI/Check/MacCheckBundleCandidateLine.h"

#include "TidewellUI/Wording/CandidateTitle.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "text/DateTexts.h"

namespace {

std::optional<MacCheckCandidateNoteKind> noteKind(const CleanupCandidate& candidate,
                                                  const ScanReport& report) {
  if (candidate.isInUse) return MacCheckCandidateNoteKind::quitFirst;
  if (isInUse(candidate)) return MacCheckCandidateNoteKind::running;
  if (hasChangedToday(candidate, report.scannedAt)) return MacCheckCandidateNoteKind::changedToday;
  if (report.isSizeLowerBound(candidate)) return MacCheckCandidateNoteKind::partlyUnread;
  if (!candidate.lastModified) return MacCheckCandidateNoteKind::lastChangeUnknown;
  return std::nullopt;
}

MacCheckBundleCandidateLine line(const CleanupCandidate& candidate, const std::set<std::string>& selection,
                                 const TidewellCopy& copy) {
  return {.id = candidate.id,
          .sizeText = formattedByteCount(candidate.sizeBytes, copy),
          .path = candidate.url.display(),
          .isOn = selection.contains(candidate.id)};
}

}  // namespace

MacCheckBundleCandidateLines MacCheckBundleCandidateLines::of(
    std::shared_ptr<const MacCheckFindings> findings, MacCheckBundle bundle, std::set<std::string> selection,
    TidewellCopy copy) {
  const auto candidate = [=](size_t index) -> const CleanupCandidate& {
    return *findings->candidates(bundle)[index];
  };
  const auto chosen = std::make_shared<const std::set<std::string>>(std::move(selection));
  return {.count = findings->candidates(bundle).size(),
          .idAt = [=](size_t index) { return candidate(index).id; },
          .lineAt =
              [=](size_t index) {
                MacCheckBundleCandidateLine made = line(candidate(index), *chosen, copy);
                made.title = candidateTitle(candidate(index), copy);
                if (const auto kind = noteKind(candidate(index), findings->report()))
                  made.note = candidateNoteText(*kind, copy);
                return made;
              }};
}

MacCheckBundleCandidateLines MacCheckBundleCandidateLines::of(
    std::vector<MacCheckBundleCandidateLine> lines) {
  const auto kept = std::make_shared<const std::vector<MacCheckBundleCandidateLine>>(std::move(lines));
  return {.count = kept->size(),
          .idAt = [=](size_t index) { return (*kept)[index].id; },
          .lineAt = [=](size_t index) { return (*kept)[index]; }};
}

std::vector<MacCheckBundleCandidateLine> deviceFileLines(
    MacDeviceFileKind kind, const ScanReport& report,
    const std::map<std::string, DeviceBackupDescription>& descriptions,
    const std::set<std::string>& selection, const TidewellCopy& copy) {
  std::vector<MacCheckBundleCandidateLine> lines;
  for (const CleanupCandidate* candidate : deviceFileCandidates(kind, report)) {
    MacCheckBundleCandidateLine& made = lines.emplace_back(line(*candidate, selection, copy));
    if (report.isSizeLowerBound(*candidate))
      made.note = candidateNoteText(MacCheckCandidateNoteKind::partlyUnread, copy);
    if (kind == MacDeviceFileKind::softwareUpdates) {
      made.title = Path(std::string(candidate->url.name())).display();
      continue;
    }
    // The folder of a backup has a number for a name, which says nothing to anybody.
    const auto found = descriptions.find(candidate->id);
    const DeviceBackupDescription backup =
        found == descriptions.end() ? DeviceBackupDescription() : found->second;
    made.title = backup.deviceName.or_else([&] { return backup.productName; })
                     .value_or(copy.categoryName(CleanupCategory::deviceBackups));
    made.path = candidate->url.parent().display();
    const auto date = backup.lastBackupDate ? backup.lastBackupDate : candidate->lastModified;
    if (date) made.trailingTitle = DateTexts(copy.locale()).medium(*date);
  }
  return lines;
}
