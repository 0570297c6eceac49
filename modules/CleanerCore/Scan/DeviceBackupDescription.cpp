#include "CleanerCore/Scan/DeviceBackupDescription.h"

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Utf8.h"
#include "propertylist/PropertyList.h"
#include "text/Characters.h"
#include "text/Texts.h"

std::optional<DeviceBackupDescription> DeviceBackupDescription::read(const Path& backup,
                                                                     std::uint64_t maximumSize) {
  const Path folder = backup.standardized();
  const auto status = FileStatus::of(folder);
  if (!status || !status->isFolder()) return std::nullopt;
  const auto bytes = files::read(folder / "Info.plist", maximumSize);
  const auto list = bytes ? PropertyList::parse(*bytes) : std::nullopt;
  if (!list || !list->dictionary()) return std::nullopt;
  const PropertyList* date = list->member("Last Backup Date");
  return DeviceBackupDescription{.deviceName = displayText(list->member("Device Name")),
                                 .productName = displayText(list->member("Product Name")),
                                 .lastBackupDate = date ? date->date() : std::nullopt};
}

std::optional<std::string> DeviceBackupDescription::displayText(const PropertyList* value) {
  const std::string* text = value ? value->text() : nullptr;
  if (!text) return std::nullopt;
  std::string visible;
  for (size_t at = 0; at < text->size();) {
    const Utf8Step step = nextUtf8(*text, at);
    if (!isControl(step.codePoint) && !isFormat(step.codePoint)
        && !isLineOrParagraphSeparator(step.codePoint))
      appendUtf8(visible, step.codePoint);
    at += step.length;
  }
  const std::string_view shown = trimmed(visible);
  if (shown.empty()) return std::nullopt;
  const auto characters = splitIntoCharacters(shown);
  if (characters.size() <= 80) return std::string(shown);
  return std::string(shown.begin(), characters[79].begin()) + "…";
}
