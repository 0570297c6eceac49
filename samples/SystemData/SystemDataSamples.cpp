/*
 * Shows the page of other data in five states, and the details of its rows in a sixth sample. One
 * list of pieces with made-up sizes is the source for all of them: each state starts from a full
 * set of facts and then removes or replaces what differs. The finished facts are copied into the
 * sample, so later changes to one state don't reach another.
 */
#include "samples/SystemData/SystemDataSamples.h"

#include "TidewellUI/SystemData/MacSystemDataRowDetail.h"
#include "TidewellUI/SystemData/MacSystemDataView.h"
#include "views/Views.h"

namespace {

using enum SystemDataPieceKind;
using enum SystemDataMeasurement::Kind;

constexpr std::int64_t megabyte = 1'000'000;
/// High enough for the whole page.
constexpr Size wholePage = {824, 1360};

// Takes megabytes to keep the list below readable: 19'300 becomes 19'300'000'000 bytes, measured
// exactly.
SystemDataChild folder(const std::string& name, std::int64_t megabytes) {
  return {name, {exact, megabytes * megabyte}};
}

/// As on a computer of somebody who writes programs and has connected a phone once.
std::vector<SystemDataPiece> pieces() {
  using enum SystemDataAction;
  // Ordered by size, with the pieces that have no size at the end. Where root measurements are
  // given, they add up to the whole, such as 19'300 + 12'100 = 31'400. The largest children
  // needn't: those of the app containers make 13'660 of 14'200. The stopped state below relies on
  // the first three places.
  return {
      {.kind = containerAndVMImages,
       .measurement = {atLeast, 31'400 * megabyte},
       .action = guidance,
       .rootMeasurements = {folder("~/.local/share/containers", 19'300),
                            folder("~/.local/share/gnome-boxes", 12'100)}},
      {.kind = appContainers,
       .measurement = {exact, 14'200 * megabyte},
       .action = guidance,
       .largestChildren = {folder("com.valvesoftware.Steam", 11'900), folder("org.mozilla.firefox", 1'450),
                           folder("org.libreoffice.LibreOffice", 310)}},
      {.kind = applicationSupport,
       .measurement = {atLeast, 6'730 * megabyte},
       .action = guidance,
       .largestChildren = {folder("flatpak", 5'200), folder("TelegramDesktop", 960),
                           folder("gvfs-metadata", 4)},
       .skippedProtectedContent = true},
      {.kind = developerCaches,
       .measurement = {exact, 4'120 * megabyte},
       .action = guidance,
       .rootMeasurements = {folder("~/.cache/pip", 1'910), folder("~/.npm/_cacache", 1'100),
                            folder("~/.yarn/berry/cache", 240), folder("~/.cargo/registry/cache", 870)}},
      {.kind = userCaches,
       .measurement = {exact, 2'380 * megabyte},
       .action = appCanClear,
       .largestChildren = {folder("mozilla", 1'210), folder("thumbnails", 640), folder("tracker3", 190)}},
      {.kind = systemCachesAndLogs,
       .measurement = {atLeast, 1'290 * megabyte},
       .action = systemManaged,
       .rootMeasurements = {folder("/var/cache", 880), folder("/var/log", 410)}},
      {.kind = deviceBackups, .measurement = {exact, 890 * megabyte}, .action = guidance},
      {.kind = userLogs, .measurement = {exact, 12 * megabyte}, .action = appCanClear},
      {.kind = xcodeBuildData, .measurement = {absent}, .action = appCanClear},
      {.kind = swapAndSleepImage, .measurement = {absent}, .action = systemManaged},
      {.kind = operatingSystem, .measurement = {unknown}, .action = cannotReduce}};
}

// Only the phase varies. The disk has 168'000 MB in use and the pieces with a size make 61'022 MB,
// so they fit into it; keep that so when changing either.
MacSystemDataFacts facts(MacSystemDataModel::Phase phase) {
  return {.phase = phase,
          .pieces = pieces(),
          .disks = {.totalBytes = 480'000 * megabyte, .freeBytes = 312'000 * megabyte},
          .rows = {.checkAlsoLooksAtDeveloperTools = true}};
}

// The facts are captured by value, since the view is built after the function that made them has
// returned.
Sample page(const std::string& name, const MacSystemDataFacts& facts, Size size = Sample::smallPane) {
  return {name,
          [facts](AppLanguage language) {
            const auto nothing = [] {};
            return MacSystemDataView{facts, {nothing, nothing, nothing, nothing, nothing}, {language}}
                   | padding(24);
          },
          size};
}

/// What unfolds below the rows, one after the other.
Sample details(const std::string& name) {
  return {name, [](AppLanguage language) {
            const TidewellCopy copy = {language};
            // Goes through the whole list, so pieces that are absent or of unknown size get their
            // details built too.
            return vstack({.alignment = Alignment::leading, .spacing = 32},
                          forEach(pieces(), [&](const SystemDataPiece& piece) {
                            return MacSystemDataRowDetail{MacSystemDataRow::of(piece, {true}, copy), copy,
                                                          [] {}};
                          }));
          }};
}

}  // namespace

std::vector<Sample> systemDataSamples() {
  using Phase = MacSystemDataModel::Phase;
  const MacSystemDataFacts measured = facts(Phase::finished);

  // Two measurements under way: the first has no earlier results to show, so its pieces are
  // removed, while the repeated one keeps all of them beside its progress.
  MacSystemDataFacts first = facts(Phase::measuring);
  first.pieces.clear();
  first.progress = {.completedCount = 4, .totalCount = 12};
  MacSystemDataFacts again = facts(Phase::measuring);
  again.progress = {.completedCount = 1, .totalCount = 12};

  MacSystemDataFacts stopped = facts(Phase::cancelledPartial);
  // Keeps the containers, the app containers and the application support. The next line changes
  // the third, so fewer than three must not be kept here.
  stopped.pieces.resize(3);
  stopped.pieces[2].unreadableRootCount = 2;

  // Starts from the finished facts, so the other pieces keep their sizes and only two are still to
  // be measured.
  MacSystemDataFacts waiting = measured;
  for (SystemDataPiece& piece : waiting.pieces) {
    if (piece.kind != appContainers && piece.kind != containerAndVMImages) continue;
    // The new piece is complete before it replaces the old one, so it can still read the old kind
    // and action. Fields that aren't named return to their defaults, which drops the earlier
    // sizes, roots and children.
    piece = {.kind = piece.kind,
             .measurement = {notMeasuredYet},
             .action = piece.action,
             .deferredOtherAppDataRootCount = 1};
  }
  return {page("Other data", measured, wholePage),
          page("Other data, first measurement", first),
          page("Other data, measuring again", again),
          page("Other data, stopped", stopped, wholePage),
          page("Other data, waiting for consent", waiting, wholePage),
          details("Other data, details")};
}
