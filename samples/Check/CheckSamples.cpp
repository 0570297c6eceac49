#include "samples/Check/CheckSamples.h"

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Check/MacCheckAfterMoveView.h"
#include "TidewellUI/Check/MacCheckBundleDetailView.h"
#include "TidewellUI/Check/MacCheckLeftOut.h"
#include "TidewellUI/Check/MacCheckResultView.h"
#include "TidewellUI/Check/MacCheckStartView.h"
#include "TidewellUI/Trash/MacTrashTexts.h"
#include "TidewellUI/Wording/FileWork.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/OutcomeTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/HostFolders.h"
#include "samples/Session/SampleCheck.h"
#include "views/Layout.h"

namespace {

constexpr std::int64_t GB = 1'000'000'000;
const DiskCapacitySnapshot disk = {.totalBytes = 500 * GB, .freeBytes = 38 * GB};
const auto nothing = [] {};

/// As a page stands in the dashboard.
Sample inPane(std::string name, std::function<View(const TidewellCopy&)> page) {
  return {std::move(name), [=](AppLanguage language) { return page({language}) | fill() | padding(24); },
          Sample::smallPane};
}

/// With as much in the Trash as somebody has who never empties it.
const MacTrashSizeState fullTrash = {
    .kind = MacTrashSizeState::measured, .itemCount = 214, .bytes = 17'200'000'000};

MacCleanColumn linked(MacCleanColumn column, const MacTrashSizeState& trash = fullTrash) {
  column.trashLinkNote = trashNoteText(trash, column.copy);
  column.onOpenTrash = column.onOpenSystemData = nothing;
  return column;
}

Sample start(std::string name, std::function<MacCheckStartFacts(const TidewellCopy&)> facts) {
  return inPane(std::move(name), [=](const TidewellCopy& copy) {
    return linked(MacCheckStartView{facts(copy), {nothing, nothing}, copy}.column());
  });
}

Sample result(
    std::string name, ScanReport report, MacAppCacheLookState lookState,
    std::function<void(MacCheckResultFacts&, const TidewellCopy&)> change = [](auto&, auto&) {}) {
  return inPane(std::move(name), [=](const TidewellCopy& copy) {
    const MacCheckFindings findings(std::make_shared<ScanReport>(report), nullptr, lookState);
    MacCheckResultFacts facts = {.projection = findings.projection(SampleCheck::selectedIDs(report)),
                                 .checkedAt = report.scannedAt};
    change(facts, copy);
    return linked(MacCheckResultView{facts,
                                     {.onToggleBundle = [](MacCheckBundle) {},
                                      .onLookAtAppCaches = nothing,
                                      .onOpenDetail = [](const MacCheckDetailRoute&) {},
                                      .onMove = nothing,
                                      .onCheckAgain = nothing},
                                     copy}
                      .column());
  });
}

/// All that there can be to say of what a check left out.
std::vector<std::string> muchLeftOut(const TidewellCopy& copy) {
  using namespace StorageScannerSkipReason;
  const Path home = HostFolders().home(), projects = home / "projects", stuff = home / "Stuff";
  const auto in = [](const Path& folder, std::initializer_list<const char*> names, const ItemReason& reason,
                     std::int64_t size = 0) {
    std::vector<SkippedItem> items;
    for (const char* name : names) items.push_back(SkippedItem::make(folder / name, reason, size));
    return items;
  };
  ScanReport report;
  for (const auto& items :
       {in(home, {".xsession-errors"}, writtenBySession, 600'000'000),
        in(home, {".cache", ".npm/_cacache", ".cargo/registry", ".gradle/caches", ".nv/ComputeCache"},
           noTrash),
        in(home, {".cache/pip", ".cache/dconf"}, folderOfAdministrator),
        in(home, {"Downloads", "Documents/letters", "Music/a", "Music/b"}, folderIsClosed),
        in(home, {"Videos/disk"}, otherVolume), in(home, {"net"}, folderDoesNotAnswer),
        in(home, {"Stuff"}, CustomScanFolderResolution::staleReason),
        in(projects, {"nextcloud"}, protectedUserDataPath), in(projects, {"immich"}, recentlyModified)})
    report.skippedItems.insert(report.skippedItems.end(), items.begin(), items.end());
  const MacStorageInsightReport insights = {
      .skippedItems = in(home, {"Videos/Recording.mkv"}, recentlyModified, 2'255'000'000)};
  return MacCheckLeftOut::of(report, insights,
                             {{.fallbackPath = projects.bytes()}, {.fallbackPath = stuff.bytes()}})
      .lines(copy);
}

Sample afterMove(std::string name, std::function<void(MacCheckAfterMoveFacts&, const TidewellCopy&)> change) {
  return inPane(std::move(name), [=](const TidewellCopy& copy) {
    using enum MacCheckAfterMoveFacts::PurgeAvailability;
    MacCheckAfterMoveFacts facts = {.batch = MacTrashBatch::of(SampleCheck::moved().cleanedItems),
                                    .disk = disk,
                                    .trash = fullTrash,
                                    .purgeAvailability = available};
    change(facts, copy);
    return linked(
        MacCheckAfterMoveView{facts, {nothing, nothing, nothing, nothing, nothing, nothing}, copy}.column(),
        facts.trash);
  });
}

/// The batch after its deletion, in which `count` items stayed.
void deleteBatch(MacCheckAfterMoveFacts& facts, size_t count) {
  TrashPurgeResult result;
  for (const CleanedItem& item : facts.batch->items) {
    const TrashItem asked = {.url = *item.destinationURL, .sizeBytes = item.sizeBytes()};
    result.requested.push_back(asked);
    if (result.failed.size() < count)
      result.failed.push_back({.item = asked, .cause = ItemCause::noAccess});
    else
      result.purged.push_back(asked);
  }
  MacTrashPurgeOutcome outcome = MacTrashPurgeOutcome::of(std::move(result));
  outcome.freeBytesBefore = 30 * GB;
  outcome.diskAfter.freeBytes = 38 * GB;
  facts.followUp.purgeRequestID = outcome.requestID;
  facts.followUp.purgeOutcome = std::move(outcome);

  MacTrashBatch left = *facts.batch;
  left.restorableCount = std::int64_t(count);
  facts.batch = std::make_shared<const MacTrashBatch>(std::move(left));
}

View bundlePage(const MacCheckBundleDetailFacts& facts, const TidewellCopy& copy) {
  const MacCheckCandidateActions actions = {.onToggle = [](const std::string&) {},
                                            .onReveal = [](const std::string&) {},
                                            .ignoreDurations =
                                                [](const std::string&) {
                                                  const auto all = allCases<CleanupIgnoreDuration>();
                                                  return std::vector<CleanupIgnoreDuration>(all.begin(),
                                                                                            all.end());
                                                },
                                            .onIgnore = [](const std::string&, CleanupIgnoreDuration) {}};
  return MacCheckBundleDetailView{facts, {nothing, nothing, nothing, actions}, copy};
}

Sample bundle(std::string name, MacCheckBundle bundle,
              MacAppCacheLookState lookState = MacAppCacheLookState::looked) {
  return inPane(std::move(name), [=](const TidewellCopy& copy) {
    const auto report = std::make_shared<const ScanReport>(SampleCheck::report());
    const auto findings = std::make_shared<const MacCheckFindings>(report, nullptr, lookState);
    return bundlePage(
        MacCheckBundleDetailFacts::of(findings, bundle, SampleCheck::selectedIDs(*report), copy), copy);
  });
}

}  // namespace

std::vector<Sample> checkSamples() {
  using enum MacAppCacheLookState;
  return {
      start("Check, first start", [](const TidewellCopy&) { return MacCheckStartFacts{.disk = disk}; }),
      start("Check, start",
            [](const TidewellCopy& copy) {
              return MacCheckStartFacts{
                  .disk = disk,
                  .lastCheckDate = SampleCheck::scannedAt,
                  .trendLine = trendText(-12 * GB, copy),
                  .agentLine = agentLineText(formattedByteCount(17 * GB / 5, copy), true, copy)};
            }),
      start("Check, start after a stop",
            [](const TidewellCopy& copy) {
              return MacCheckStartFacts{.lastCheckDate = SampleCheck::scannedAt,
                                        .didLastCheckStop = true,
                                        .notice = copy.homeAccessExpiredMessage()};
            }),
      result("Check, result", SampleCheck::report(), looked,
             [](MacCheckResultFacts& facts, const TidewellCopy&) {
               facts.projection.fileRows = {
                   {MacInsightFileSection::largeFiles, 31 * GB, MacCheckBound::lowerBound},
                   {MacInsightFileSection::downloads, 4 * GB},
                   {MacInsightFileSection::security, GB},
                   {MacInsightFileSection::duplicates, 2 * GB, MacCheckBound::upperBound}};
             }),
      result("Check, result of a check that was stopped half way", SampleCheck::report(), looked,
             [](MacCheckResultFacts& facts, const TidewellCopy&) {
               for (const auto section : allCases<MacInsightFileSection>())
                 facts.projection.fileRows.push_back({section});
             }),
      result("Check, result before a look at app caches", SampleCheck::withoutAppCaches(), notLooked,
             [](MacCheckResultFacts& facts, const TidewellCopy& copy) { facts.leftOut = muchLeftOut(copy); }),
      result("Check, result while looking at app caches", SampleCheck::withoutAppCaches(), looking,
             [](MacCheckResultFacts& facts, const TidewellCopy& copy) {
               facts.obstacle = facts.checkObstacle = fileWorkText(FileWork::check, copy);
             }),
      result("Check, result after an undo", SampleCheck::report(), couldNotLook,
             [](MacCheckResultFacts& facts, const TidewellCopy&) {
               facts.returnedBundles = {MacCheckBundle::developerCaches};
             }),
      result("Check, result after a move was stopped", SampleCheck::report(), looked,
             [](MacCheckResultFacts& facts, const TidewellCopy& copy) {
               facts.news =
                   outcomeLines(MoveOutcome{{.kind = OutcomeKind::cancelled, .requestedCount = 9}}, copy);
             }),
      result("Check, nothing found", SampleCheck::clean(), looked),
      result("Check, nothing found, but much left out", SampleCheck::clean(), looked,
             [](MacCheckResultFacts& facts, const TidewellCopy& copy) { facts.leftOut = muchLeftOut(copy); }),
      afterMove("Check, after a move", [](auto&, auto&) {}),
      afterMove("Check, after a move that left things",
                [](MacCheckAfterMoveFacts& facts, const TidewellCopy& copy) {
                  facts.news =
                      outcomeLines(MoveOutcome{{.kind = OutcomeKind::partial,
                                                .requestedCount = 21,
                                                .doneCount = 17,
                                                .doneBytes = 3 * GB,
                                                .failedCount = 4,
                                                .firstLeft = {{"thumbnails", {.cause = ItemCause::changed}},
                                                              {"root's own", {.cause = ItemCause::noAccess}},
                                                              {"dist", {.cause = ItemCause::diskFull}}},
                                                .stoppedBy = ItemCause::diskFull}},
                                   copy);
                }),
      afterMove("Check, after an undo that left things",
                [](MacCheckAfterMoveFacts& facts, const TidewellCopy& copy) {
                  facts.news = outcomeLines(
                      RestoreOutcome{{.kind = OutcomeKind::partial,
                                      .requestedCount = 9,
                                      .doneCount = 7,
                                      .leftCount = 2,
                                      .leftBytes = GB / 5,
                                      .failedCount = 2,
                                      .firstLeft = {{"hub",
                                                     {.cause = ItemCause::nameTaken},
                                                     Path("/home/anna/.cache/huggingface/hub")},
                                                    {"build", {.cause = ItemCause::folderMissing}}}},
                                     1},
                      copy);
                }),
      afterMove("Check, deleting what was moved",
                [](MacCheckAfterMoveFacts& facts, const TidewellCopy& copy) {
                  facts.purgeProgress =
                      purgeProgressText({.done = 3, .total = 17, .fileCount = 12'400}, copy);
                }),
      afterMove("Check, deleted what was moved",
                [](MacCheckAfterMoveFacts& facts, auto&) {
                  deleteBatch(facts, 0);
                  facts.trash = {.kind = MacTrashSizeState::measured};
                }),
      afterMove("Check, deleted what was moved, but not the rest of the Trash",
                [](MacCheckAfterMoveFacts& facts, auto&) { deleteBatch(facts, 0); }),
      afterMove("Check, deleted some of what was moved",
                [](MacCheckAfterMoveFacts& facts, auto&) { deleteBatch(facts, 2); }),
      afterMove("Check, after the Trash was emptied",
                [](MacCheckAfterMoveFacts& facts, auto&) {
                  facts.batch = MacTrashBatch::of({});
                  facts.trash = {.kind = MacTrashSizeState::measured};
                  facts.followUp.usedBytesAtMove = *disk.usedBytes() + 8 * GB;
                }),
      afterMove("Check, after a move into an unreadable Trash",
                [](MacCheckAfterMoveFacts& facts, auto&) {
                  facts.purgeAvailability = MacCheckAfterMoveFacts::PurgeAvailability::unreadable;
                  facts.trash = {.kind = MacTrashSizeState::unreadable};
                }),
      bundle("Check, caches and logs", MacCheckBundle::cachesAndLogs),
      bundle("Check, other developer files", MacCheckBundle::otherDeveloperFiles),
      bundle("Check, app caches", MacCheckBundle::appCaches),
      bundle("Check, app caches nobody looked at", MacCheckBundle::appCaches, notLooked),
      inPane("Check, device backups",
             [](const TidewellCopy& copy) {
               return bundlePage(
                   MacCheckBundleDetailFacts::of(SampleCheck::report(), MacDeviceFileKind::backups,
                                                 SampleCheck::deviceBackupDescriptions(), {}, copy),
                   copy);
             }),
  };
}
