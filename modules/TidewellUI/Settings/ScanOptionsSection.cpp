#include "TidewellUI/Settings/ScanOptionsSection.h"

#include "CleanerCore/Scan/DeviceFileFolderRelation.h"
#include "CleanerCore/Scan/DeviceFileRootMatch.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/CustomFolderPanel.h"
#include "TidewellUI/Page/MacSettingsGroup.h"
#include "TidewellUI/Page/MacSettingsRow.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Page/OffBecause.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "views/Views.h"

namespace {

std::string folderTitle(const CustomScanFolder& folder, const TidewellCopy& copy) {
  const auto deviceFiles = DeviceFileRootMatch::match(Path(folder.fallbackPath));
  return deviceFiles ? copy.categoryName(deviceFiles->category) : folder.displayName;
}

std::string pathText(const CustomScanFolder& folder, const TidewellCopy& copy) {
  const Path path(folder.fallbackPath);
  const bool isSkipped =
      DeviceFileFolderRelation::classify(path).kind == DeviceFileFolderRelation::holdsDeviceFiles;
  return tildeAbbreviatedPath(path) + (isSkipped ? "\n" + copy.deviceFolderSkipNote() : "");
}

}  // namespace

View ScanOptionsSection::body(ViewContext& context) const {
  context.observe(*folders);
  const auto message = wordsOf(*folders->lastErrorMessage, copy);
  std::optional<std::string> emptyNote;
  if (folders->folders->empty()) emptyNote = copy.text("추가된 폴더가 없습니다.", "No custom folders added.");
  const View add = button(copy.text("폴더 추가", "Add Folder"), [section = *this] { section.addFolders(); })
                   | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered}) | offBecause(obstacle);
  const View header = MacSettingsRow{.title = copy.text("사용자 지정 폴더", "Custom Folders"),
                                     .detail = emptyNote,
                                     .info = info,
                                     .trailing = add | idealSize()};
  return vstack({.alignment = Alignment::leading},
                MacSettingsGroup{.rows =
                                     group(header, forEach(*folders->folders, &CustomScanFolder::id,
                                                           [&](const auto& folder) { return row(folder); }))},
                when(message,
                     [](const std::string& words) {
                       return MacSettingsNote{words, MacSettingsNote::Emphasis::notice, true};
                     }))
         | announced(message);
}

void ScanOptionsSection::addFolders() const {
  if (addChosenScanFolders(*folders, copy)) onScopeChange();
}

View ScanOptionsSection::row(const CustomScanFolder& folder) const {
  const std::string title = folderTitle(folder, copy);
  const auto control = [&](const std::string& name, TidewellButtonKind kind, std::function<void()> action) {
    return button(name, std::move(action)) | buttonStyle(TidewellButtonStyle{kind})
           | accessibility({.label = name + ", " + title});
  };
  const View reveal = control(copy.showInFinderTitle(), TidewellButtonKind::quiet,
                              [reveal = onReveal, path = Path(folder.fallbackPath)] { reveal(path); });
  const View remove = control(copy.text("폴더 제거", "Remove Folder"), TidewellButtonKind::bordered,
                              [store = folders, id = folder.id, changed = onScopeChange] {
                                if (store->removeFolder(id)) changed();
                              });
  const View controls = group(reveal, remove | pressedRowByRow() | offBecause(obstacle));
  return MacSettingsRow{.title = title,
                        .detail = pathText(folder, copy),
                        .trailing = firstThatFits(Axis::horizontal, hstack({}, controls),
                                                  vstack({.alignment = Alignment::leading}, controls))};
}
