#include "desktop/LoginItem.h"

#include <algorithm>
#include <unistd.h>

#include "foundation/CurrentProcess.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/Parts.h"

namespace {

std::string withBackslashes(std::string_view text, std::string_view before) {
  std::string result;
  for (const char each : text) {
    if (before.find(each) != before.npos) result += '\\';
    result += each;
  }
  return result;
}

std::string replacingAll(std::string text, std::string_view what, std::string_view by) {
  for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size())
    text.replace(at, what.size(), by);
  return text;
}

}  // namespace

LoginItem::LoginItem(std::string identifier, std::string name, Path program)
    : name_(std::move(name)),
      program_(std::move(program)),
      entry_(HostFolders().desktopSettings() / "autostart" / (identifier + ".desktop")) {}

/// Quoted twice: as an argument of a command, and as a text in an entry.
std::string LoginItem::command() const {
  const std::string quoted = '"' + withBackslashes(program_.bytes(), "\"`$\\") + '"';
  const std::string value = withBackslashes(replacingAll(quoted, "%", "%%"), "\\");
  return "Exec=" + replacingAll(value, "\n", "\\n") + " " + std::string(mark);
}

bool LoginItem::isOn() const {
  const auto content = files::read(entry_);
  if (!content) return false;
  bool startsProgram = false;
  for (const std::string_view line : partsOf(*content, "\n")) {
    if (line == "Hidden=true" || line == "X-GNOME-Autostart-enabled=false") return false;
    if (line == command()) startsProgram = true;
  }
  return startsProgram;
}

std::expected<void, FileError> LoginItem::turnOn() const {
  if (HostFolders().isPassing(program_)) return std::unexpected(FileError{EPERM, program_});
  if (auto made = files::makeFolders(entry_.parent()); !made) return made;
  return files::write(entry_, "[Desktop Entry]\nType=Application\nName=" + name_ + "\n" + command()
                                  + "\nX-GNOME-Autostart-enabled=true\n");
}

std::expected<void, FileError> LoginItem::turnOff() const {
  if (unlink(entry_.c_str()) != 0 && errno != ENOENT) return std::unexpected(FileError::last(entry_));
  return {};
}

bool LoginItem::hasStartedThisProgram() {
  const std::vector<std::string> arguments = CurrentProcess::arguments();
  return std::ranges::find(arguments, mark) != arguments.end();
}
