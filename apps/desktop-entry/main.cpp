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

/// A line for each language.
std::string lines(const std::string& key, std::string (*textIn)(const TidewellCopy&)) {
  std::string lines;
  for (const AppLanguage language : allCases<AppLanguage>()) {
    lines += language == AppLanguage::english ? key : key + "[" + localeOf(language) + "]";
    lines += "=" + textIn(TidewellCopy{language}) + "\n";
  }
  return lines;
}

std::string comment(const TidewellCopy& copy) {
  return copy.text("디스크를 채운 것을 보고 안전하게 정리해요",
                   "See what fills the disk, and clean it up safely");
}

/// What people type who look for a program like this.
std::string keywords(const TidewellCopy& copy) {
  return copy.text("디스크;저장 공간;용량;정리;캐시;휴지통;", "disk;storage;space;cleanup;cache;trash;");
}

std::string entry(const std::string& identifier) {
  // By the window class, desktops find the entry that belongs to a window.
  return "[Desktop Entry]\nType=Application\nName=" + std::string(TidewellCopy::appName) + "\n"
         + lines("Comment", comment) + lines("Keywords", keywords) + "Exec=pebblo\nIcon=" + identifier
         + "\nStartupWMClass=" + std::string(TidewellCopy::appName)
         + "\nStartupNotify=true\nX-GNOME-SingleWindow=true\nCategories=System;Filesystem;\n";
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
