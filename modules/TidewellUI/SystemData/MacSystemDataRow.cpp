#include "TidewellUI/SystemData/MacSystemDataRow.h"

#include <algorithm>

#include "CleanerCore/Safety/StoragePlaces.h"

namespace {

using Extent = MacSystemDataCheckCoverage::Extent;
using Measurement = SystemDataMeasurement;

constexpr WebPage dockerGuide("https://docs.docker.com/engine/manage-resources/pruning/");

bool hasSize(const SystemDataChild& folder) {
  return folder.measurement.bytes > 0;
}

MacSystemDataReducer reducerFor(SystemDataAction action) {
  switch (action) {
    case SystemDataAction::appCanClear:
      return MacSystemDataReducer::thisApp;
    case SystemDataAction::guidance:
      return MacSystemDataReducer::user;
    default:
      return MacSystemDataReducer::macOS;
  }
}

std::optional<std::string> sizeText(const SystemDataPiece& piece, const TidewellCopy& copy) {
  if (piece.kind == SystemDataPieceKind::operatingSystem) return std::nullopt;
  const bool isWaiting = piece.deferredOtherAppDataRootCount > 0 && piece.measurement.bytes <= 0
                         && piece.measurement.kind != Measurement::exact;
  return isWaiting ? copy.notMeasuredYetText() : measurementText(piece.measurement, copy);
}

std::vector<MacSystemDataRow::Folder> largestFolders(const SystemDataPiece& piece, const TidewellCopy& copy) {
  std::vector<SystemDataChild> folders = piece.largestChildren;
  // A single one is the piece itself.
  if (folders.empty() && piece.rootMeasurements.size() > 1) {
    std::ranges::copy_if(piece.rootMeasurements, std::back_inserter(folders), hasSize);
    std::ranges::stable_sort(folders, std::greater(),
                             [](const SystemDataChild& each) { return each.measurement.bytes; });
  }
  folders.resize(std::min<size_t>(folders.size(), 3));

  std::vector<MacSystemDataRow::Folder> rows;
  for (const SystemDataChild& each : folders)
    rows.push_back({each.name, measurementText(each.measurement, copy)});
  return rows;
}

/// Whose the folders of developers' tools are that hold something; nothing for one that no command clears.
std::vector<std::optional<StoragePlace>> clearedFolders(const SystemDataPiece& piece) {
  std::vector<std::optional<StoragePlace>> places;
  if (piece.kind != SystemDataPieceKind::developerCaches) return places;
  for (const SystemDataChild& folder : piece.rootMeasurements)
    if (hasSize(folder)) places.push_back(StoragePlaces::clearedByCommand(folder.name));
  return places;
}

MacSystemDataRow::Command commandFor(const StoragePlace& place, const TidewellCopy& copy) {
  MacSystemDataRow::Command command = {std::string(place.program), std::string(place.command)};
  if (place.command == "brew cleanup")
    command.note = copy.text("내려받은 캐시만이 아니라 설치한 포뮬러의 옛 버전도 지워요.",
                             "This also removes old versions of installed formulae, not only the download "
                             "cache.");
  if (place.command == "yarn cache clean --mirror")
    command.tool = copy.text("Yarn(2 이상)", "Yarn (2 or later)");
  return command;
}

std::vector<MacSystemDataRow::Command> commandsFor(const std::vector<std::optional<StoragePlace>>& places,
                                                   const TidewellCopy& copy) {
  std::vector<MacSystemDataRow::Command> commands;
  for (const auto& place : places) {
    if (!place) continue;
    // One command may clear several folders.
    if (std::ranges::find(commands, place->command, &MacSystemDataRow::Command::command) == commands.end())
      commands.push_back(commandFor(*place, copy));
  }
  return commands;
}

/// Why the measured size isn't all that is there.
std::vector<std::string> measuringNotes(const SystemDataPiece& piece, bool showsFullDiskAccessGuidance,
                                        const TidewellCopy& copy) {
  std::vector<std::string> notes;
  if (piece.unreadableRootCount > 0 && showsFullDiskAccessGuidance)
    notes.push_back(copy.text("읽지 못한 곳이 있어요. 전체 디스크 접근을 켜면 잴 수 있어요.",
                              "Part of this couldn’t be read. With Full Disk Access turned on, it can be "
                              "measured."));
  if (piece.skippedProtectedContent) notes.push_back(notLookedIntoText(copy));
  if (piece.hasFilesCountedElsewhere)
    notes.push_back(
        copy.text("일부 파일은 다른 항목의 폴더에도 있어서 거기에서만 셌어요.",
                  "Some of these files are also in another row’s folders and are counted only there."));
  if (piece.symlinkedRootCount > 0)
    notes.push_back(copy.text("링크로 이어진 폴더는 따라가서 재지 않아요.",
                              "Folders reached through a link aren’t followed or measured."));
  return notes;
}

std::vector<std::string> commandNotes(const std::vector<std::optional<StoragePlace>>& places,
                                      const TidewellCopy& copy) {
  std::vector<std::string> notes;
  if (!std::ranges::all_of(places, &std::optional<StoragePlace>::has_value))
    notes.push_back(
        copy.text("알려진 명령이 없는 폴더도 있어요.", "For some of these folders no command is known."));
  if (std::ranges::any_of(places, &std::optional<StoragePlace>::has_value))
    notes.push_back(copy.text("이 앱은 이 명령을 실행하지 않아요.", "This app doesn’t run these commands."));
  return notes;
}

}  // namespace

MacSystemDataRow MacSystemDataRow::of(const SystemDataPiece& piece, const MacSystemDataRowContext& context,
                                      const TidewellCopy& copy) {
  const auto words = SystemDataPieceText::of(piece.kind, copy);
  const auto coverage =
      MacSystemDataCheckCoverage::of(piece.kind, context.checkAlsoLooksAtDeveloperTools, copy);
  const auto action = coverage.extent == Extent::full ? SystemDataAction::appCanClear : piece.action;
  const auto places = clearedFolders(piece);

  MacSystemDataRow row = {
      .kind = piece.kind,
      .title = words.title,
      .summary = words.summary,
      .sizeText = ::sizeText(piece, copy),
      .isSizeNumeric = piece.measurement.kind == Measurement::exact || piece.measurement.bytes > 0,
      .reducer = reducerFor(action),
      .actionText = ::actionText(action, copy),
      .showsActionText = action == SystemDataAction::cannotReduce,
      .isHeldBack = piece.deferredOtherAppDataRootCount > 0,
      .largestFolders = ::largestFolders(piece, copy),
      .howTo = words.howTo,
      .commands = commandsFor(places, copy),
      .checkCoverageNote = coverage.note,
      .showsCheckButton = piece.measurement.kind != Measurement::absent && coverage.extent != Extent::none};
  for (const auto& caution : {words.warning, words.caution})
    if (caution) row.cautions.push_back(*caution);
  std::ranges::move(measuringNotes(piece, context.showsFullDiskAccessGuidance, copy),
                    std::back_inserter(row.cautions));
  std::ranges::move(commandNotes(places, copy), std::back_inserter(row.cautions));
  if (piece.kind == SystemDataPieceKind::containerAndVMImages) row.guide = dockerGuide;
  return row;
}
