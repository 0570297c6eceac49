#include "CleanerCore/History/CleanupAuditStore.h"

#include <algorithm>
#include <fmt/format.h>

#include "CleanerCore/Model/ReportExportRedactor.h"
#include "foundation/FileLock.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/SerialQueue.h"

namespace {

constexpr size_t maximumFileSize = 1 << 20;
/// Another computer holds the lock for a moment only, unless it has crashed.
constexpr double lockTimeout = 5;

/// An entry beside its text in the file, which is empty until the entry is written out.
struct StoredEntry {
  CleanupAuditEntry entry;
  std::string text = {};
};

/// What lies at a history's place.
struct History {
  std::string text = {};
  std::vector<StoredEntry> entries = {};  ///< Those that could be read, newest first.
  std::string_view fault = {};            ///< Why it must be kept aside, as a word for its new name.

  std::vector<CleanupAuditEntry> newest(std::int64_t limit) const {
    std::vector<CleanupAuditEntry> newest;
    for (const StoredEntry& stored : entries)
      if (std::cmp_less(newest.size(), limit)) newest.push_back(stored.entry);
    return newest;
  }
};

/// What all stores share.
struct Shared {
  SerialQueue queue;
  /// The last history that was read or written, so that the same text needn't be taken apart and put
  /// together again.
  History last;

  static Shared& instance() {
    static Shared& shared = *new Shared;
    return shared;
  }
};

/// Calls `work` with that history while no other store, here or in another process, uses a file in `folder`.
auto runAlone(const Path& folder, auto work) {
  Shared& shared = Shared::instance();
  return shared.queue.run([&] {
    // Earlier versions know only the first lock, and other computers see only the second. Without them the
    // work still goes on: a history is better than none.
    const auto here = FileLock::takeFolder(folder);
    const auto everywhere = FileLock::take(folder / "cleanup-audit-log.lock", lockTimeout);
    return work(shared.last);
  });
}

// Reading

/// Limits how much of a damaged file is passed over in search of sound entries.
class DiscardBudget {
 public:
  bool allows(const Json& value, int depth = 1) {
    if (value.isNull()) return true;
    if (depth > maximumDepth || remainingValues_ == 0) return false;
    --remainingValues_;
    const auto allowsPart = [&](const Json& part) { return allows(part, depth + 1); };
    if (const Json::Array* array = value.array()) return std::ranges::all_of(*array, allowsPart);
    if (const JsonObject* object = value.object())
      return std::ranges::all_of(*object, allowsPart, &JsonMember::value);
    return true;
  }

 private:
  static constexpr int maximumDepth = 64;
  int remainingValues_ = 10'000;
};

/// The entries that can be read: all when there are as many as elements.
std::vector<StoredEntry> soundEntries(const Json::Array& elements) {
  std::vector<StoredEntry> entries;
  entries.reserve(elements.size());
  DiscardBudget budget;
  for (const Json& element : elements) {
    if (auto entry = CleanupAuditEntry::fromJson(element)) {
      entries.push_back({*std::move(entry)});
    } else if (!budget.allows(element)) {
      return {};
    }
  }
  return entries;
}

History readHistory(const Path& url, History& last) {
  using enum files::ReadError::Kind;
  auto text = files::read(url, maximumFileSize);
  if (!text && text.error().kind == missing) return {};
  if (!text) return {.fault = text.error().kind == tooLarge ? "oversized" : "unreadable"};
  if (text->empty()) return {};
  if (*text == last.text) return std::exchange(last, {});

  const auto json = Json::parse(*text);
  const Json::Array* const elements = json ? json->array() : nullptr;
  History history = {.text = *std::move(text)};
  if (elements) history.entries = soundEntries(*elements);
  std::ranges::stable_sort(history.entries, isNewer, &StoredEntry::entry);
  if (!elements || history.entries.size() < elements->size()) history.fault = "undecodable";
  return history;
}

/// Whether everything in `json` is in `written`, too.
bool isPreserved(const Json& json, const Json& written) {
  if (const JsonObject* object = json.object()) {
    return written.object() && std::ranges::all_of(*object, [&](const JsonMember& member) {
             const Json* const value = written.object()->find(member.key);
             return value ? isPreserved(member.value, *value) : member.value.isNull();
           });
  }
  if (const Json::Array* array = json.array())
    return written.array() && std::ranges::equal(*array, *written.array(), isPreserved);
  return json == written;
}

/// Whether writing the entries of `text` anew would lose nothing, such as what a newer version put there.
bool isFaithfullyDecoded(const std::string& text) {
  const auto json = Json::parse(text);
  return json && json->array() && std::ranges::all_of(*json->array(), [](const Json& element) {
           const auto entry = CleanupAuditEntry::fromJson(element);
           return entry && isPreserved(element, entry->toJson());
         });
}

// Writing

/// The first of `entries` in their stored form, at most `limit` and no more than the file may hold.
std::expected<History, JsonError> writtenOut(std::vector<StoredEntry> entries, std::int64_t limit) {
  constexpr std::string_view start = "[\n  ", separator = ",\n  ", end = "\n]";
  History history;
  ReportExportRedactor redactor;
  for (auto& [entry, text] : entries) {
    if (std::cmp_greater_equal(history.entries.size(), limit)) break;
    if (text.empty()) {
      entry = entry.sanitizedForStorage(redactor);
      auto written = entry.toJson().write({.pretty = true, .depth = 1});
      if (!written) return std::unexpected(std::move(written.error()));
      text = *std::move(written);
    }
    if (history.text.size() + separator.size() + text.size() + end.size() > maximumFileSize) break;
    (history.text += history.entries.empty() ? start : separator) += text;
    history.entries.push_back({std::move(entry), std::move(text)});
  }
  history.text += history.entries.empty() ? "[]" : end;
  return history;
}

/// Puts `entry` before the one at `position`, its next older one, and links it to that.
///
/// Some entries are newer when the clock was set back. Those that were sound are linked anew; from the first
/// that wasn't, all links stay, so that it goes on to show.
void insertLinked(std::vector<StoredEntry>& entries, size_t position, CleanupAuditEntry entry) {
  const auto olderThan = [&](size_t index) {
    return index + 1 < entries.size() ? &entries[index + 1].entry : nullptr;
  };
  size_t firstSound = position;
  while (firstSound > 0 && entries[firstSound - 1].entry.isVerifiedAfter(olderThan(firstSound - 1)))
    --firstSound;

  entries.insert(entries.begin() + static_cast<std::ptrdiff_t>(position), {std::move(entry)});
  for (size_t index = position + 1; index-- > firstSound;) {
    const CleanupAuditEntry* const older = olderThan(index);
    const auto previousEntryDigest =
        older && older->chainLink ? std::optional(older->chainLink->entryDigest) : std::nullopt;
    CleanupAuditEntry linked = entries[index].entry.chained(previousEntryDigest);
    // Details that nothing vouched for don't become sound by this.
    if (index < position && !entries[index].entry.chainLink->detailDigest)
      linked.chainLink->detailDigest.reset();
    entries[index] = {std::move(linked)};
  }
}

/// The name under which a bad history is kept.
Path asideURL(const Path& url, std::string_view fault) {
  return Path(fmt::format("{}.{}-{}-{}", url.bytes(), fault,
                          static_cast<std::int64_t>(Date::now().unixSeconds()), Uuid::random().text()));
}

}  // namespace

Path CleanupAuditStore::defaultFileURL() {
  return HostFolders().ownData().value_or(HostFolders::temporary() / "Tidewell") / "cleanup-audit-log.json";
}

std::vector<CleanupAuditEntry> CleanupAuditStore::loadEntries(std::int64_t limit) const {
  if (limit < 1) return {};
  return runAlone(fileURL_.parent(), [&](History& last) -> std::vector<CleanupAuditEntry> {
    History file = readHistory(fileURL_, last);
    if (file.entries.empty()) return {};
    auto stored = writtenOut(std::move(file.entries), std::max(limit, defaultLimit));
    if (!stored) return {};
    auto entries = stored->newest(limit);
    if (stored->text == file.text || (isFaithfullyDecoded(file.text) && files::write(fileURL_, stored->text)))
      last = *std::move(stored);
    return entries;
  });
}

bool CleanupAuditStore::isDamaged() const {
  return runAlone(fileURL_.parent(),
                  [&](History& last) { return !readHistory(fileURL_, last).fault.empty(); });
}

CleanupAuditStore::Appended CleanupAuditStore::appendReturningEntries(const CleanupAuditEntry& entry,
                                                                      std::int64_t limit) const {
  (void)files::makeFolders(fileURL_.parent());
  return runAlone(fileURL_.parent(), [&](History& last) -> Appended {
    if (limit < 1) {
      (void)files::write(fileURL_, "[]");
      return {};
    }
    History file = readHistory(fileURL_, last);
    const auto older = std::ranges::find_if_not(
        file.entries, [&](const StoredEntry& stored) { return isNewer(stored.entry, entry); });
    const auto position = static_cast<size_t>(older - file.entries.begin());
    // The digests must cover the form that is kept.
    if (std::cmp_less(position, limit)) insertLinked(file.entries, position, entry.sanitizedForStorage());

    auto stored = writtenOut(std::move(file.entries), limit);
    if (!stored) return {};
    Appended appended = {stored->newest(limit)};
    // An entry that is too old or too large to be kept doesn't cost the others anything.
    if (position >= stored->entries.size()) return appended;
    const auto written =
        file.fault.empty() ? files::write(fileURL_, stored->text)
                           : files::writeSettingAside(fileURL_, stored->text, asideURL(fileURL_, file.fault));
    if (!written) return appended;
    appended.isWritten = true;
    last = *std::move(stored);
    return appended;
  });
}

void CleanupAuditStore::replaceAll(std::vector<CleanupAuditEntry> entries, std::int64_t limit) const {
  for (CleanupAuditEntry& entry : entries) entry = entry.sanitizedForStorage();
  sortNewestFirst(entries);
  std::vector<StoredEntry> chained;
  for (CleanupAuditEntry& entry : CleanupAuditChainLink::rechain(std::move(entries)))
    chained.push_back({std::move(entry)});
  const auto stored = writtenOut(std::move(chained), limit);
  if (!stored) return;
  (void)files::makeFolders(fileURL_.parent());
  runAlone(fileURL_.parent(), [&](History&) { return files::write(fileURL_, stored->text); });
}
