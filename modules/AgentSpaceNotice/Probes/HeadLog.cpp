#include "AgentSpaceNotice/Probes/HeadLog.h"

#include <algorithm>
#include <charconv>
#include <span>
#include <vector>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Parts.h"

namespace {

struct Entry {
  Date end;  ///< Of the second in which it was written.
  std::string_view commit;
  std::string_view deed;

  /// From "BEFORE AFTER Some Name <address> SECONDS ZONE", a tab and what was done.
  static std::optional<Entry> of(std::string_view line) {
    const size_t tab = std::min(line.find('\t'), line.size());
    const auto words = partsOf(line.substr(0, tab), " ");
    if (words.size() < 4) return std::nullopt;
    const std::string_view time = words[words.size() - 2];
    std::int64_t seconds = 0;
    if (std::from_chars(time.data(), time.data() + time.size(), seconds).ec != std::errc())
      return std::nullopt;
    return Entry{Date::fromUnixSeconds(static_cast<double>(seconds) + 1), words[1], line.substr(tab)};
  }
};

/// What the last of them led to that was there at `date`.
std::optional<std::string> lastUntil(std::optional<Date> date, std::span<const Entry> entries) {
  std::optional<std::string> commit;
  for (const Entry& entry : entries) {
    if (!date || entry.end > *date) break;
    commit = entry.commit;
  }
  return commit;
}

}  // namespace

std::optional<std::string> commitAt(const Arrival& arrival, const Path& repository) {
  const Path file = repository / "logs/HEAD";
  const std::string log = files::read(file).value_or("");
  std::vector<Entry> entries;
  for (const std::string_view line : partsOf(log, "\n"))
    if (const auto entry = Entry::of(line)) entries.push_back(*entry);
  const auto own = FileStatus::of(repository), written = FileStatus::of(file);
  if (entries.empty() || !own || !written) return std::nullopt;
  // Sources may be copied, committed and built within one second.
  Date& first = entries.front().end;
  if (written->created <= first && written->created > first - 1) first = *written->created;

  const auto cameHere = std::ranges::find_if(
      entries, [&](const Entry& entry) { return own->created && entry.end >= *own->created; });
  const auto commit = lastUntil(arrival.created, {cameHere, entries.end()});
  if (commit || cameHere == entries.begin()) return commit;

  // All of it is a copy. Git writes this file once, so it shows whether that kept its dates.
  const auto description = FileStatus::of(repository / "description");
  if (description && description->modified <= entries.front().end)
    if (auto byDate = lastUntil(arrival.modified, entries)) return byDate;
  // A clone begins with an empty folder.
  if (entries.front().deed.starts_with("\tclone: ")) return std::string(entries.front().commit);
  return std::nullopt;
}

bool tellsOfCommits(const FolderWalk::Entry& file) {
  return file.name() == "HEAD" && file.path().parent().name() == "logs"
         && files::read(file.path()).value_or("").contains("\tcommit");
}
