/*
 * Keeps the notice settings and the history of sessions and notices as JSON files in one
 * directory. `updateState` is the way to change the history: under a file lock it reads the state
 * anew, lets the caller edit it, drops what is outdated and writes it back. Elements that can't be
 * read as records are carried along as raw JSON. A reserve file holds disk space back, so that the
 * state can still be written when the disk is full.
 */
#include "AgentSpaceNotice/Notice/NoticeStorage.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "foundation/FileLock.h"
#include "foundation/FileStatus.h"
#include "foundation/HostFolders.h"
#include "foundation/Leftovers.h"
#include "foundation/RecordFile.h"

namespace {

constexpr double sessionLifetime = 24 * 60 * 60;
constexpr double noticeLifetime = 30 * sessionLifetime;
// Counts readable and preserved notices together. Sessions have no such limit, just their
// lifetime.
constexpr size_t noticeLimit = 200;

/// The most that a run of the tool adds to the state.
constexpr std::int64_t roomForRecord = 4 << 10;

/// Sorts the elements into those that read as a record and the others, whose date lies under `dateKey`.
template <class Entry>
void readElements(const Json::Array& elements, std::string_view dateKey, std::vector<Entry>& known,
                  std::vector<PreservedStateElement>& preserved) {
  // One bad element doesn't spoil the rest: its JSON is kept as it stands, and its date, if it has
  // a numeric one, lets `dropOutdated` age it like the others.
  for (const Json& element : elements) {
    if (auto entry = fromJson<Entry>(element)) {
      known.push_back(*std::move(entry));
      continue;
    }
    const Json* date = element.member(dateKey);
    const auto seconds = date ? date->number() : std::nullopt;
    preserved.push_back({element, seconds ? std::optional(Date{*seconds}) : std::nullopt});
  }
}

template <class Entry>
Json::Array allElements(const std::vector<Entry>& known,
                        const std::vector<PreservedStateElement>& preserved) {
  Json::Array elements;
  for (const Entry& entry : known) elements.push_back(toJson(entry));
  for (const PreservedStateElement& entry : preserved) elements.push_back(entry.json);
  return elements;
}

void dropFirst(auto& elements, size_t count) {
  elements.erase(elements.begin(), elements.begin() + static_cast<std::ptrdiff_t>(count));
}

}  // namespace

std::optional<NoticeState> NoticeState::parse(std::string_view text) {
  // Not `parseStored`: agents in containers have another home, and what they write back would lead nowhere
  // here.
  const auto document = Json::parse(text);
  // Text that isn't JSON, or lacks either array, fails as a whole. An empty result must not be
  // taken for an empty state, since writing that back would erase the history.
  if (!document) return std::nullopt;
  const Json *sessions = document->member("sessions"), *notices = document->member("notices");
  if (!sessions || !sessions->array() || !notices || !notices->array()) return std::nullopt;
  NoticeState state;
  readElements(*sessions->array(), "lastSeen", state.traces, state.preservedSessions);
  readElements(*notices->array(), "date", state.records, state.preservedNotices);
  return state;
}

Json NoticeState::toJson() const {
  return JsonObject{{"sessions", allElements(traces, preservedSessions)},
                    {"notices", allElements(records, preservedNotices)}};
}

void NoticeState::dropOutdated(Date now) {
  std::erase_if(traces, [&](const auto& trace) { return now - trace.lastSeen > sessionLifetime; });
  // An undated session goes at once, as nothing could ever age it. An undated notice stays below,
  // because the limit on the count will push it out in time.
  std::erase_if(preservedSessions,
                [&](const auto& entry) { return !entry.date || now - *entry.date > sessionLifetime; });
  std::erase_if(records, [&](const auto& record) { return now - record.date > noticeLifetime; });
  std::erase_if(preservedNotices,
                [&](const auto& entry) { return entry.date && now - *entry.date > noticeLifetime; });

  std::ranges::stable_sort(records, {}, &NoticeRecord::date);
  // One without a date sorts as the oldest.
  std::ranges::stable_sort(preservedNotices, {}, &PreservedStateElement::date);
  size_t oldRecords = 0, oldPreserved = 0;
  // Walks both sorted lists from their oldest ends and counts what to drop from each. With 198
  // records and 5 preserved notices, the 3 oldest of the 203 go. An absent date is below any
  // other, so undated notices go first; on equal dates the record goes before the preserved one.
  while (records.size() + preservedNotices.size() - oldRecords - oldPreserved > noticeLimit) {
    const bool recordIsOldest =
        oldPreserved == preservedNotices.size()
        || (oldRecords < records.size() && records[oldRecords].date <= preservedNotices[oldPreserved].date);
    ++(recordIsOldest ? oldRecords : oldPreserved);
  }
  dropFirst(records, oldRecords);
  dropFirst(preservedNotices, oldPreserved);
}

std::optional<Path> NoticeStorage::defaultDirectory() {
  const auto ownData = HostFolders().ownData();
  if (!ownData) return std::nullopt;
  return *ownData / "AgentNotice";
}

NoticeConfig NoticeStorage::loadConfig() const {
  return loadConfigIfReadable().value_or(NoticeConfig());
}

std::optional<NoticeConfig> NoticeStorage::loadConfigIfReadable() const {
  return loadRecord<NoticeConfig>(directory / "config.json");
}

std::expected<void, FileError> NoticeStorage::saveConfig(const NoticeConfig& config) const {
  if (auto made = files::makeFolders(directory); !made) return made;
  return files::write(directory / "config.json", toJson(config).write({.pretty = true}).value());
}

std::expected<NoticeState, NoticeStorage::Unusable> NoticeStorage::loadState() const {
  using Kind = files::ReadError::Kind;
  const auto text = files::read(stateFile());
  if (!text && text.error().kind == Kind::missing) return std::unexpected(Unusable::missing);
  if (!text && text.error().kind == Kind::notRegularFile) return std::unexpected(Unusable::notRegularFile);
  // Other read errors and text that doesn't parse end up alike as `unreadable`.
  auto state = text ? NoticeState::parse(*text) : std::nullopt;
  if (!state) return std::unexpected(Unusable::unreadable);
  return *std::move(state);
}

// Something that isn't a regular file is never replaced, whatever the setting. An unreadable state
// is replaced only if `replacesUnreadableState` allows it, since its contents are lost then.
bool NoticeStorage::mayUpdate(const std::expected<NoticeState, Unusable>& state) const {
  if (state || state.error() == Unusable::missing) return true;
  return state.error() == Unusable::unreadable && replacesUnreadableState;
}

bool NoticeStorage::hasRoom() const {
  if (!files::makeFolders(directory)) return false;
  const auto state = FileStatus::of(stateFile()), reserve = FileStatus::of(reserveFile());
  const std::int64_t needed = (state ? state->size : 0) + roomForRecord;
  const Path attempt = files::draftBeside(stateFile());
  // Creating the draft shows that the directory takes new files. Spaces are written only if the
  // reserve couldn't cover a state of the present size plus 4 KiB. The flush brings a full disk to
  // light before `good` is asked; without it the bytes could still sit in the buffer.
  std::ofstream file(attempt.bytes());
  // Not by way of `files`: nobody is to wait for the disk.
  if (!reserve || reserve->size < needed) file << std::string(static_cast<size_t>(needed), ' ') << std::flush;
  std::error_code ignored;
  std::filesystem::remove(attempt.bytes(), ignored);
  return file.good();
}

bool NoticeStorage::writeState(std::string_view text) const {
  // An agent waits, and so may others for the lock. After a power cut a notice may be given twice.
  auto written = files::writeUnsynced(stateFile(), text);
  if (!written && written.error().isOfFullDisk()) {
    constexpr std::int64_t block = 4 << 10;
    // Rounds up to whole blocks, with one more for an exact multiple: 10,000 bytes free 12,288,
    // and so do 8,192. Only a full disk gets this second try, as freeing room helps with no other
    // error.
    giveUpReserve((std::ssize(text) / block + 1) * block);
    written = files::writeUnsynced(stateFile(), text);
  }
  keepReserve(std::ssize(text) + roomForRecord);
  return written.has_value();
}

void NoticeStorage::keepReserve(std::int64_t needed) const {
  constexpr std::int64_t least = 16 << 10, most = 32 << 10;  // Apart, so that it's seldom written anew.
  const auto reserve = FileStatus::of(reserveFile());
  // Two marks keep the reserve from being rewritten at each update. For a need of 14 KiB it is
  // made 46 KiB long and renewed once it is shorter than 30 KiB. A failure is ignored, since the
  // state itself doesn't depend on it.
  if (reserve && reserve->size >= needed + least) return;
  static_cast<void>(files::writeUnsynced(reserveFile(), files::incompressible(needed + most)));
}

void NoticeStorage::giveUpReserve(std::int64_t bytes) const {
  const auto reserve = FileStatus::of(reserveFile());
  if (!reserve || !reserve->isFile()) return;
  // Others take the room that comes free, too. The rest is for the next records.
  std::error_code ignored;
  std::filesystem::resize_file(reserveFile().bytes(),
                               static_cast<std::uintmax_t>(std::max<std::int64_t>(reserve->size - bytes, 0)),
                               ignored);
}

bool NoticeStorage::updateState(
    Date now, double lockTimeout,
    const std::function<void(std::vector<SessionTrace>&, std::vector<NoticeRecord>&)>& step) const {
  // A first look without the lock, so that a state that mustn't be replaced costs no waiting and
  // creates no folders. It decides nothing for good: the check is repeated under the lock.
  if (!mayUpdate(loadState()) || !files::makeFolders(directory)) return false;
  const auto lock = FileLock::take(directory / "lock", lockTimeout);
  if (!lock) return false;
  // Others may have written since.
  auto loaded = loadState();
  if (!mayUpdate(loaded)) return false;

  NoticeState state = std::move(loaded).value_or(NoticeState());
  // Runs with the lock held, so a slow step keeps other writers waiting. It may not run at all,
  // and if it ran and the result is false, its changes were not stored.
  step(state.traces, state.records);
  state.dropOutdated(now);
  const auto text = state.toJson().write({.escapesSlash = true});
  return text && writeState(*text);
}
