#include "samples/Insights/InsightsSamples.h"

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Insights/InsightReadyCard.h"
#include "TidewellUI/Insights/InsightSectionPage.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Wording/FileWork.h"
#include "TidewellUI/Wording/OutcomeTexts.h"
#include "samples/Session/SampleCheck.h"
#include "views/Layout.h"

using enum MacInsightFileSection;

namespace {

constexpr std::int64_t megabyte = 1'000'000;
constexpr double day = 86'400;

FileInsight file(const std::string& place, std::int64_t bytes, double ageInDays, FileInsightKind kind,
                 const std::string& detail = {}) {
  return FileInsight::make(
      {.url = SampleCheck::home / place,
       .sizeBytes = bytes,
       .lastModified = SampleCheck::scannedAt - ageInDays * day,
       .kind = kind,
       .detail = detail,
       .safety = kind == FileInsightKind::duplicate ? CleanupSafety::caution : CleanupSafety::manualReview});
}

DuplicateFileGroup equalFiles(const std::string& id, std::int64_t bytes,
                              const std::vector<std::string>& places) {
  DuplicateFileGroup group = {.id = id, .sizeBytes = bytes};
  for (const std::string& place : places)
    group.files.push_back(file(place, bytes, 90, FileInsightKind::duplicate));
  group = DuplicateFileGroup::make(std::move(group));
  group.countInDetails();
  return group;
}

MacStorageInsightReport report() {
  using enum FileInsightKind;
  auto photos = equalFiles("photos", 1'240 * megabyte,
                           {"Pictures/2024/Summer.zip", "Downloads/Summer.zip", "Desktop/Summer (copy).zip"});
  photos.files.back().linkCount = 2;
  return MacStorageInsightReport::make(
      {.scannedAt = SampleCheck::scannedAt,
       .largeFiles = {file("Documents/Machines/windows-11.qcow2", 41'200 * megabyte, 210, largeFile),
                      file("Movies/Grandma's 80th birthday, all that the three cameras recorded, uncut.mov",
                           18'700 * megabyte, 400, largeFile),
                      file("Documents/Projects/atlas/dump.sql", 960 * megabyte, 2, largeFile),
                      file("Documents/Projects/atlas/today.sql", 480 * megabyte, 0.1, largeFile)},
       .downloadFiles = {file("Downloads/debian-12.iso", 3'900 * megabyte, 95, download),
                         file("Downloads/보고서 최종.pdf", 12 * megabyte, 33, download)},
       .duplicateGroups = {photos, equalFiles("lecture", 310 * megabyte,
                                              {"Documents/Lecture 4.mp4", "Documents/Lecture 4 (1).mp4"})},
       .securityFindings = {file("Downloads/Setup.dmg", 210 * megabyte, 50, securitySignal, "Disk image"),
                            file("Downloads/Drivers.pkg", 64 * megabyte, 20, securitySignal,
                                 "Installer package")},
       .skippedItems = {SkippedItem::make(SampleCheck::home / "Movies/new.mov",
                                          StorageScannerSkipReason::recentlyModified),
                        SkippedItem::make(SampleCheck::home / "Documents/Private",
                                          StorageScannerSkipReason::couldNotEnumerateFolder),
                        SkippedItem::make(SampleCheck::home / "Movies",
                                          StorageScannerSkipReason::searchTimeExceeded)},
       .isTruncated = true,
       .hasCompletedScan = true});
}

std::shared_ptr<const InsightReview> review(MacStorageInsightReport report) {
  return std::make_shared<const InsightReview>(
      std::make_shared<const MacStorageInsightReport>(std::move(report)),
      MacStorageInsightScanner::Configuration(),
      [](const std::vector<Path>& paths) { return std::set<Path>(paths.begin(), paths.end()); });
}

struct State {
  std::set<std::string> names = {};  ///< Of what is chosen.
  std::int64_t movedCount = 0;
  bool hasFailures = false;
  bool isBusy = false;
};

Sample page(std::string name, MacInsightFileSection section, std::shared_ptr<const InsightReview> review,
            const State& state = {}) {
  std::set<std::string> ids;
  for (const FileInsight* file : review->files(section))
    if (review->canSelect(*file) && state.names.contains(file->displayName)) ids.insert(file->id);
  const auto shown =
      [section, review = std::move(review), state,
       selected = std::make_shared<const std::set<std::string>>(std::move(ids))](AppLanguage language) {
        const TidewellCopy copy = {language};
        const auto nothing = [] {};
        return InsightSectionPage{
                   .section = section,
                   .review = review,
                   .selectedIDs = selected,
                   .movedCount = state.movedCount,
                   .actions = {.onBack = nothing,
                               .onMove = nothing,
                               .onUndo = nothing,
                               .onOpenTrash = nothing,
                               .file = {.onToggle = [](const auto&) {}, .onReveal = [](const Path&) {}}},
                   .copy = copy,
                   .moveObstacle =
                       state.isBusy ? std::optional(fileWorkText(FileWork::check, copy)) : std::nullopt,
                   .status = when(state.hasFailures,
                                  [&] {
                                    return MessageLines{outcomeLines(
                                        MoveOutcome{{.kind = OutcomeKind::partial,
                                                     .requestedCount = state.movedCount + 1,
                                                     .doneCount = state.movedCount,
                                                     .doneBytes = 5400 * megabyte,
                                                     .leftCount = 1,
                                                     .leftBytes = 960 * megabyte,
                                                     .failedCount = 1,
                                                     .firstLeft = {{"dump.sql", {ItemCause::changed}}}}},
                                        copy)};
                                  })}
               | padding(24);
      };
  return {std::move(name), shown, Sample::smallPane};
}

}  // namespace

std::shared_ptr<const InsightReview> manyDuplicates(int groupCount) {
  MacStorageInsightReport many = {.scannedAt = SampleCheck::scannedAt, .hasCompletedScan = true};
  for (int index = 0; index < groupCount; ++index) {
    const std::string name = "film " + std::to_string(index) + ".mov";
    many.duplicateGroups.push_back(equalFiles(std::to_string(index), (2000 - index) * megabyte,
                                              {"Movies/" + name, "Documents/" + name, "Downloads/" + name,
                                               "Desktop/" + name, "Downloads/old/" + name}));
  }
  return review(MacStorageInsightReport::make(std::move(many)));
}

std::shared_ptr<const InsightReview> manyCopies(int copies) {
  std::vector<std::string> places;
  for (int copy = 0; copy < copies; ++copy)
    places.push_back("Pictures/day " + std::to_string(copy) + "/logo.png");
  return review(MacStorageInsightReport::make({.scannedAt = SampleCheck::scannedAt,
                                               .duplicateGroups = {equalFiles("logo", 4 * megabyte, places)},
                                               .hasCompletedScan = true}));
}

std::vector<Sample> insightsSamples() {
  const auto found = review(report());
  const auto moved = review({.scannedAt = SampleCheck::scannedAt,
                             .hasCompletedScan = true,
                             .listsTrimmedAtResultLimit = {MacInsightResultList::downloadFiles}});
  const auto nothing = review({.scannedAt = SampleCheck::scannedAt, .hasCompletedScan = true});
  return {
      page("Large files", largeFiles, found, {.names = {"windows-11.qcow2"}}),
      page("Large files, after a move", largeFiles, found, {.movedCount = 2, .hasFailures = true}),
      page("No large files", largeFiles, nothing),
      page("Downloads", downloads, found),
      page("Downloads, while files are moved", downloads, found,
           {.names = {"debian-12.iso"}, .isBusy = true}),
      page("Downloads, after the first of very many were moved", downloads, moved, {.movedCount = 20'000}),
      page("Installers", security, found),
      page("No installers", security, nothing),
      {"Files not looked for yet",
       [](AppLanguage language) { return View(InsightReadyCard{duplicates, {language}, [] {}}) | fill(); },
       Sample::smallPane},
      page("Duplicates", duplicates, found, {.names = {"Summer (copy).zip"}}),
      page("No duplicates", duplicates, nothing)};
}
