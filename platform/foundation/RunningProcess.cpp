/*
 * Finds out from the text files and links under "/proc" which processes run, how much memory is
 * their own, which places they use and which desktop applications they belong to.
 * `RunningProcess::all` lists the numbers there and parses the "stat" of each; `own` narrows that
 * list to this user, and `RunningApplication::all` reads the control groups of what remains. A
 * process can end between two reads, so an entry that can't be parsed is left out instead of
 * failing the whole list.
 */
#include "foundation/RunningProcess.h"

#include <algorithm>
#include <array>
#include <climits>
#include <unistd.h>

#include "foundation/Parts.h"
#include "foundation/SystemText.h"

namespace {

Path folderOf(int processId) {
  return Path("/proc") / std::to_string(processId);
}

/// What one of the kernel's links says. Empty when the process is somebody else's or has ended.
std::string linkText(const Path& link) {
  // `readlink` adds no zero byte and gives -1 on failure, so the text is cut to the length it
  // returned, with -1 taken as 0.
  std::array<char, PATH_MAX> text;
  const ssize_t length = readlink(link.c_str(), text.data(), text.size());
  return {text.data(), static_cast<size_t>(std::max<ssize_t>(length, 0))};
}

/// What a command line could name, seen from `folder`: "--path=build/one:build/two" has two places.
std::set<Path> placesNamedIn(std::string_view commandLine, const Path& folder) {
  // The length is given since the text begins with a zero byte, which ends each argument in
  // "cmdline"; without it the view would be empty.
  constexpr std::string_view separators("\0=:", 3);
  std::set<Path> places;
  for (const std::string_view word : partsOf(commandLine, separators)) {
    if (word.empty()) continue;
    // Nothing here tells an option from a file name: seen from "/w", "--path=a:/b/../c" gives
    // "/w/--path", "/w/a" and "/c". `Path::holds` wants its paths standardized.
    places.insert((word.starts_with('/') ? Path(std::string(word)) : folder / word).standardized());
  }
  return places;
}

/// The files in the text of "/proc/<id>/maps".
std::set<Path> mappedFiles(std::string_view text) {
  std::set<Path> files;
  std::string_view last;  // Each stands there several times.
  for (const std::string_view line : partsOf(text, "\n")) {
    // A line without "/" maps no file. `find` then gives `npos`, which `substr` would throw on, so
    // it is limited to the line's size and the result is empty.
    const std::string_view file = line.substr(std::min(line.find('/'), line.size()));
    if (!file.empty() && file != last) files.emplace(std::string(file));
    last = file;
  }
  return files;
}

/// What the links to sockets are called at which somebody waits for connections.
std::set<std::string> waitingSockets() {
  std::set<std::string> sockets;
  for (const char* table : {"/proc/net/tcp", "/proc/net/tcp6"}) {
    const std::string text = systemText(Path(table));
    for (std::string_view line : partsOf(text, "\n")) {
      std::array<std::string_view, 10> words;
      for (std::string_view& word : words) word = nextWord(line);
      // The fourth word is the connection's state, "0A" for listening, and the tenth the socket's
      // inode. Inode 512 becomes "socket:[512]", just as the links in "/proc/<id>/fd" read, so
      // both can be compared as text.
      if (words[3] == "0A") sockets.insert("socket:[" + std::string(words[9]) + "]");
    }
  }
  return sockets;
}

/// The identifier in the name of a snap's unit: "snap.snap-name.app-name-uuid.scope", in older versions with
/// "." before the uuid, or "snap.snap-name.app-name.service". The desktop file is called
/// "snap-name_app-name".
std::optional<std::string> snapIdentifier(std::string_view unit) {
  constexpr std::string_view start = "snap.", service = ".service";
  constexpr size_t lengthOfScope = std::string_view("-01234567-89ab-cdef-0123-456789abcdef.scope").size();
  if (!unit.starts_with(start)) return std::nullopt;
  unit.remove_prefix(start.size());
  // The uuid has a fixed length but holds "-" itself, so the end is cut by length, not searched
  // for: "snap.notes.editor-<uuid>.scope" leaves "notes.editor", which becomes "notes_editor".
  const size_t end = unit.ends_with(service) ? service.size() : lengthOfScope;
  if (unit.size() <= end) return std::nullopt;
  std::string identifier(unit.substr(0, unit.size() - end));
  const size_t dot = identifier.find('.');
  if (dot == std::string::npos) return std::nullopt;
  identifier[dot] = '_';
  return identifier;
}

}  // namespace

std::optional<RunningProcess> RunningProcess::find(int id) {
  return parse(systemText(folderOf(id) / "stat"));
}

std::optional<std::vector<RunningProcess>> RunningProcess::all() {
  const auto names = systemNames(Path("/proc"));
  if (!names) return std::nullopt;
  std::vector<RunningProcess> processes;
  for (const char* name : *names)
    if (const auto id = leadingNumber(name))
      if (auto process = find(static_cast<int>(*id))) processes.push_back(*std::move(process));
  // `RunningApplication::all` relies on this order to name an application after its process with
  // the lowest number.
  std::ranges::sort(processes, {}, &RunningProcess::id);
  return processes;
}

std::vector<RunningProcess> RunningProcess::own() {
  // The first number after "Uid:" is the real user, which is what `getuid` gives. A process whose
  // status has no such number differs from every user and is dropped as well.
  std::vector<RunningProcess> processes = all().value_or(std::vector<RunningProcess>());
  // The folder's owner doesn't tell: that of a program which guards its memory belongs to root.
  std::erase_if(processes, [](const RunningProcess& process) {
    return leadingNumber(valueAfter(systemText(folderOf(process.id) / "status"), "Uid:")) != getuid();
  });
  return processes;
}

std::optional<RunningProcess> RunningProcess::parse(std::string_view text) {
  // "123 (name) S 1 …": the name itself may hold blanks and brackets.
  const size_t open = text.find('('), close = text.rfind(')');
  // With the first "(" and the last ")", "7 (a) b) S 1" has the name "a) b". Text without
  // brackets, such as an empty one, is no process.
  if (open == std::string_view::npos || close == std::string_view::npos || close < open) return std::nullopt;
  std::string_view rest = text.substr(close + 1);
  // `nextWord` moves `rest` on, so the state has to be taken before the parent's number.
  const std::string_view state = nextWord(rest);
  if (state == "Z" || state == "X") return std::nullopt;
  const auto id = leadingNumber(text), parentId = leadingNumber(nextWord(rest));
  if (!id || !parentId) return std::nullopt;
  return RunningProcess{.id = static_cast<int>(*id),
                        .parentId = static_cast<int>(*parentId),
                        .name = std::string(text.substr(open + 1, close - open - 1))};
}

std::optional<std::int64_t> memoryFootprint(int processId) {
  return parseMemoryFootprint(systemText(folderOf(processId) / "status"));
}

std::optional<std::int64_t> parseMemoryFootprint(std::string_view text) {
  const auto resident = leadingNumber(valueAfter(text, "RssAnon:"));
  const auto swapped = leadingNumber(valueAfter(text, "VmSwap:"));
  // Without "RssAnon:" there is no answer, while a missing "VmSwap:" counts as 0. Both are in
  // units of 1024 bytes: 2000 and 48 make 2097152.
  if (!resident) return std::nullopt;
  return (*resident + swapped.value_or(0)) * 1024;
}

PlacesInUse PlacesInUse::now() {
  PlacesInUse now;
  const auto processes = systemNames(Path("/proc"));
  if (!processes) return now;
  const std::set<std::string> sockets = waitingSockets();
  for (const char* id : *processes) {
    const Path process = Path("/proc") / id;
    // Names that are no numbers, and processes whose folder this user may not look up, get an
    // empty text here and are skipped below. That is what limits the result to processes open to
    // this user.
    const std::string folder = leadingNumber(id) ? linkText(process / "cwd") : "";
    if (!folder.starts_with('/')) continue;
    // `links` gets a copy of the folder, since its texts are moved away below while `folder` is
    // still needed.
    std::vector<std::string> links = {folder, linkText(process / "exe")};
    if (const auto open = systemNames(process / "fd"))
      for (const char* number : *open) links.push_back(linkText(process / "fd" / number));
    // The comparison with `sockets` comes before the move, which would empty the link. Pipes and
    // other links without a leading "/" name no place.
    for (std::string& link : links) {
      if (sockets.contains(link)) now.foldersOfServers.emplace(folder);
      if (link.starts_with('/')) now.places.emplace(std::move(link));
    }
    now.places.merge(placesNamedIn(systemText(process / "cmdline"), Path(folder)));
    now.places.merge(mappedFiles(systemText(process / "maps")));
  }
  return now;
}

std::vector<RunningApplication> RunningApplication::all() {
  std::vector<RunningApplication> applications;
  std::set<std::string> seen;
  for (RunningProcess& process : RunningProcess::own()) {
    auto identifier = parseApplicationIdentifier(systemText(folderOf(process.id) / "cgroup"));
    // An application can have many processes; only the first with an identifier is taken. `insert`
    // copies the identifier, so it can still be moved afterwards.
    if (identifier && seen.insert(*identifier).second)
      applications.push_back({process.id, std::move(process.name), *std::move(identifier)});
  }
  return applications;
}

std::optional<std::string> parseApplicationIdentifier(std::string_view text) {
  // Units are named "app[-launcher]-identifier-random.scope" or "app[-launcher]-identifier[@random].service",
  // with "-" inside of a part as "\x2d".
  std::string_view unit = valueAfter(text, "0::");
  // Goes from the innermost group outwards, since a process may sit in a group below its
  // application's unit. Without any "/" left, `slash + 1` wraps to 0 and the whole rest is the
  // name.
  while (!unit.empty()) {
    const size_t slash = unit.rfind('/');
    std::string_view name = unit.substr(slash + 1);
    unit = slash == std::string_view::npos ? std::string_view() : unit.substr(0, slash);
    if (auto identifier = snapIdentifier(name)) return identifier;
    if (!name.starts_with("app-")) continue;
    if (name.ends_with(".scope")) {
      // Drops the random part: "app-gnome-org.gnome.TextEditor-77.scope" becomes
      // "app-gnome-org.gnome.TextEditor", and what follows its last "-" is the identifier.
      name = name.substr(0, name.rfind('-'));
    } else if (name.ends_with(".service")) {
      // Ends at "@" if there is one before the last ".", else at that "."; a missing "@" gives
      // `npos`, which `min` passes over.
      name = name.substr(0, std::min(name.find('@'), name.rfind('.')));
    } else {
      continue;
    }
    const size_t start = name.rfind('-');
    if (start == std::string_view::npos || start + 1 == name.size()) continue;
    std::string identifier(name.substr(start + 1));
    // Done only after the split at "-", or an identifier with a "-" of its own would be torn
    // apart: "my\x2dapp" becomes "my-app".
    for (size_t at; (at = identifier.find("\\x2d")) != std::string::npos;) identifier.replace(at, 4, 1, '-');
    return identifier;
  }
  return std::nullopt;
}
