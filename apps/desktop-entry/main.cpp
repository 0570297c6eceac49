// Writes what a desktop needs to know of Pebblo into the folder given as argument, laid out as in /usr/share:
// its entry in menus, in all its languages, and its icon.

#include <cstdio>

#include "TidewellApplication/TidewellMacApplicationDelegate.h"
#include "TidewellUI/Animals/MacMainAnimalIcon.h"
#include "foundation/Files.h"

namespace {

/// "zh-Hans" is "zh_CN" there.
std::string localeOf(AppLanguage language) {
  switch (language) {
    case AppLanguage::simplifiedChinese:
      return "zh_CN";
    case AppLanguage::traditionalChinese:
      return "zh_TW";
    default:
      return std::string(rawValue(language));
  }
}

std::string comments() {
  std::string lines;
  for (const AppLanguage language : allCases<AppLanguage>()) {
    const std::string comment = TidewellCopy{language}.text(
        "디스크를 채운 것을 보고 안전하게 정리해요", "See what fills the disk, and clean it up safely");
    lines += language == AppLanguage::english ? "Comment" : "Comment[" + localeOf(language) + "]";
    lines += "=" + comment + "\n";
  }
  return lines;
}

std::string entry(const std::string& identifier) {
  // By the window class, desktops find the entry that belongs to a window.
  return "[Desktop Entry]\nType=Application\nName=" + std::string(TidewellCopy::appName) + "\n" + comments()
         + "Exec=pebblo\nIcon=" + identifier + "\nStartupWMClass="
         + std::string(TidewellCopy::appName)
         + "\nStartupNotify=true\nX-GNOME-SingleWindow=true\nCategories=System;Filesystem;\n"
           "Keywords=disk;storage;space;cleanup;cache;trash;\n";
}

std::expected<void, FileError> write(const Path& file, std::string_view content) {
  if (auto made = files::makeFolders(file.parent()); !made) return made;
  return files::write(file, content, 0644);
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 2) return 2;
  const Path folder(arguments[1]);
  const std::string identifier(TidewellMacApplicationDelegate::applicationIdentifier);
  for (const auto& [file, content] :
       {std::pair(folder / "applications" / (identifier + ".desktop"), entry(identifier)),
        std::pair(folder / "icons/hicolor/256x256/apps" / (identifier + ".png"),
                  mainAnimalAppIconImage(MacNowAnimal::cat, 256).png())}) {
    if (const auto written = write(file, content); !written) {
      std::fprintf(stderr, "%s\n", written.error().message().c_str());
      return 1;
    }
  }
}
