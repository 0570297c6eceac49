// Writes what a desktop needs to know of Pebblo into the folder given as argument, laid out as in /usr/share:
// its entry in menus and in software centres, in all its languages, and its icons.

#include <cstdio>

#include "TidewellApplication/TidewellMacApplicationDelegate.h"
#include "TidewellUI/Animals/MacMainAnimalIcon.h"
#include "TidewellUI/Animals/MacNowSprites.h"
#include "foundation/Files.h"

namespace {

using TextIn = std::string (*)(const TidewellCopy&);

const std::string identifier(TidewellMacApplicationDelegate::applicationIdentifier);
const std::string name(TidewellCopy::appName);

std::string summary(const TidewellCopy& copy) {
  return copy.text("디스크를 채운 것을 보고 안전하게 정리해요",
                   "See what fills the disk, and clean it up safely");
}

std::string description(const TidewellCopy& copy) {
  return copy.text(
      "Pebblo는 디스크를 채운 것을 찾아 하나하나 무엇인지 알려줘요. 고른 것은 휴지통으로 가고, 거기서 되돌릴 "
      "수 있어요.",
      "Pebblo finds what fills your disk and tells you what each thing is. What you choose goes to the "
      "Trash, and you can put it back from there.");
}

/// What people type who look for a program like this.
std::string keywords(const TidewellCopy& copy) {
  return copy.text("디스크;저장 공간;용량;정리;캐시;휴지통;", "disk;storage;space;cleanup;cache;trash;");
}

/// For the time without a window, in which nothing else that can be seen ends the program.
std::string quitTitle(const TidewellCopy& copy) {
  return TidewellMenuBarStrings{copy}.quitTitle();
}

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

/// A line for each language: `Comment[de]=…`.
std::string lines(const std::string& key, TextIn textIn) {
  std::string lines;
  for (const AppLanguage language : allCases<AppLanguage>()) {
    lines += language == AppLanguage::english ? key : key + "[" + localeOf(language) + "]";
    lines += "=" + textIn(TidewellCopy{language}) + "\n";
  }
  return lines;
}

/// An element for each language: `<p xml:lang="de">…</p>`.
std::string elements(const std::string& tag, TextIn textIn) {
  std::string elements;
  for (const AppLanguage language : allCases<AppLanguage>()) {
    elements += "<" + tag;
    if (language != AppLanguage::english) elements += " xml:lang=\"" + localeOf(language) + "\"";
    elements += ">" + textIn(TidewellCopy{language}) + "</" + tag + ">\n";
  }
  return elements;
}

std::string menuEntry() {
  // By the window class, desktops find the entry that belongs to a window.
  return "[Desktop Entry]\nType=Application\nName=" + name + "\n" + lines("Comment", summary)
         + lines("Keywords", keywords) + "Exec=pebblo\nIcon=" + identifier + "\nStartupWMClass=" + name
         + "\nStartupNotify=true\nX-GNOME-SingleWindow=true\nCategories=System;Filesystem;\nActions=quit;\n"
         + "\n[Desktop Action quit]\n" + lines("Name", quitTitle) + "Exec=pebblo "
         + std::string(Application::quitMark) + "\n";
}

std::string softwareCentreEntry() {
  return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<component type=\"desktop-application\">\n<id>" + identifier
         + "</id>\n<metadata_license>CC0-1.0</metadata_license>\n<name>" + name + "</name>\n"
         + elements("summary", summary) + "<description>\n" + elements("p", description)
         + "</description>\n<launchable type=\"desktop-id\">" + identifier
         + ".desktop</launchable>\n<provides><binary>pebblo</binary></provides>\n"
           "<content_rating type=\"oars-1.1\"/>\n</component>\n";
}

/// The cat's outline alone. Desktops give it the colour of what stands beside it.
std::string symbolicIcon() {
  const TidewellPixelSprite& cat = MacNowSprites::sprite(MacNowAnimal::cat, MacNowSprites::Mood::idle);
  std::string squares;
  for (const auto& cell : cat.cells())
    if (cell.color == cat.palette().at("k"))
      squares += "M" + std::to_string(cell.column) + " " + std::to_string(cell.row) + "h1v1h-1z";
  return "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"16\" height=\"16\"><path fill=\"#2e3436\" d=\""
         + squares + "\"/></svg>\n";
}

std::expected<void, FileError> write(const Path& file, std::string_view content) {
  if (auto made = files::makeFolders(file.parent()); !made) return made;
  return files::write(file, content, 0644);
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 2) return 2;
  const Path folder(arguments[1]), icons = folder / "icons/hicolor";
  for (const auto& [file, content] :
       {std::pair(folder / "applications" / (identifier + ".desktop"), menuEntry()),
        std::pair(folder / "metainfo" / (identifier + ".metainfo.xml"), softwareCentreEntry()),
        std::pair(icons / "256x256/apps" / (identifier + ".png"),
                  mainAnimalAppIconImage(MacNowAnimal::cat, 256).png()),
        std::pair(icons / "symbolic/apps" / (identifier + "-symbolic.svg"), symbolicIcon())}) {
    if (const auto written = write(file, content); !written) {
      std::fprintf(stderr, "%s\n", written.error().message().c_str());
      return 1;
    }
  }
}
