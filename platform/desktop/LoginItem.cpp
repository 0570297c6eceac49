/*
 * Switches a program's start at login on and off through a desktop entry in the autostart folder.
 * `write` keeps what else the file holds and puts fresh start lines under its heading; `isOn`
 * reads the file back and looks for the very line that `command` makes now. So a change to that
 * line makes entries written before it count as off, and `renew` passes them by.
 */
#include "desktop/LoginItem.h"

#include <algorithm>
#include <unistd.h>

#include "foundation/CurrentProcess.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/Parts.h"

namespace {

constexpr std::string_view heading = "[Desktop Entry]";

std::string withBackslashes(std::string_view text, std::string_view before) {
  std::string result;
  for (const char each : text) {
    if (before.find(each) != before.npos) result += '\\';
    result += each;
  }
  return result;
}

std::string replacingAll(std::string text, std::string_view what, std::string_view by) {
  // The search goes on behind what was put in, or "%" to "%%" would never end: in "a%b" it resumes
  // at 3.
  for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size())
    text.replace(at, what.size(), by);
  return text;
}

std::string valueInEntry(std::string_view text) {
  // Backslashes come first; otherwise the one in a new "\n" would be doubled as well.
  return replacingAll(withBackslashes(text, "\\"), "\n", "\\n");
}

/// An entry with these lines in the place of those that have to do with its start. What people have added
/// stays, such as a delay.
std::string replacingStart(std::string_view entry, const std::string& lines) {
  constexpr std::string_view keys[] = {"Exec=", "TryExec=", "Hidden=", "X-GNOME-Autostart-enabled="};
  std::string result;
  bool isInEntry = false;
  for (const std::string_view line : partsOf(entry, "\n")) {
    // Other groups, such as one for an action, may have an "Exec=" of their own, which stays.
    if (line.starts_with('[')) isInEntry = line == heading;
    if (isInEntry && std::ranges::any_of(keys, [&](auto key) { return line.starts_with(key); })) continue;
    result.append(line).append("\n");
    if (line == heading) result += lines;
  }
  return result;
}

}  // namespace

LoginItem::LoginItem(std::string identifier, std::string name, Path program)
    : name_(std::move(name)),
      program_(std::move(program)),
      entry_(HostFolders().desktopSettings() / "autostart" / (identifier + ".desktop")) {}

/// Quoted twice: as an argument of a command, and as a text in an entry.
std::string LoginItem::command() const {
  // A "$" in the path becomes "\$" here and "\\$" in the entry; "%" is doubled because it begins a
  // field code in "Exec=".
  const std::string quoted = '"' + withBackslashes(program_.bytes(), "\"`$\\") + '"';
  return "Exec=" + valueInEntry(replacingAll(quoted, "%", "%%")) + " " + std::string(mark);
}

bool LoginItem::isOn() const {
  const auto content = files::read(files::resolvingLinks(entry_));
  if (!content) return false;
  bool startsProgram = false;
  for (const std::string_view line : partsOf(*content, "\n")) {
    // Either switch outweighs a matching command, wherever it stands in the file.
    if (line == "Hidden=true" || line == "X-GNOME-Autostart-enabled=false") return false;
    if (line == command()) startsProgram = true;
  }
  return startsProgram;
}

std::expected<void, FileError> LoginItem::turnOn() const {
  if (HostFolders().isPassing(program_)) return std::unexpected(FileError{EPERM, program_});
  if (auto made = files::makeFolders(entry_.parent()); !made) return made;
  return write("X-GNOME-Autostart-enabled=true\n");
}

std::expected<void, FileError> LoginItem::turnOff() const {
  const auto status = FileStatus::of(entry_);
  // Removing a link would leave the file behind it as it is, so that file is marked instead.
  if (status && status->isLink()) return write("Hidden=true\n");
  if (unlink(entry_.c_str()) != 0 && errno != ENOENT) return std::unexpected(FileError::last(entry_));
  return {};
}

void LoginItem::renew() const {
  if (isOn()) static_cast<void>(turnOn());
}

std::expected<void, FileError> LoginItem::write(const std::string& state) const {
  const Path file = files::resolvingLinks(entry_);
  const auto present = files::read(file);
  // Only a missing file may be begun anew; after another failure, unseen content would be
  // overwritten.
  if (!present && present.error().kind != files::ReadError::Kind::missing)
    return std::unexpected(present.error().cause);
  const std::string start = std::string(heading) + "\n";
  // `replacingStart` adds its lines only below the heading, so a file without one is begun anew
  // too.
  const std::string entry =
      present && present->contains(start) ? *present : start + "Type=Application\nName=" + name_ + "\n";
  // Desktops look for the program first, and say nothing when it was removed.
  const std::string lines = "TryExec=" + valueInEntry(program_.bytes()) + "\n" + command() + "\n" + state;
  const std::string text = replacingStart(entry, lines);
  if (present == text) return {};
  return files::write(file, text);
}

bool LoginItem::hasStartedThisProgram() {
  const std::vector<std::string> arguments = CurrentProcess::arguments();
  return std::ranges::find(arguments, mark) != arguments.end();
}
