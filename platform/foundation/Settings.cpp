/*
 * Keeps settings as one JSON object in a file that other programs may change, too. Reading
 * compares the file's version with the last one seen and loads it again when they differ;
 * `unsaved_` lies over `saved_` until its changes are on disk. `set` records a change there, and
 * `save` merges it into the file's current content. Locks are taken in the order `savingMutex_`,
 * lock file, `valuesMutex_`; only the last guards the values, and it is free during the write.
 */
#include "foundation/Settings.h"

#include <cmath>

#include "foundation/FileLock.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/Log.h"

namespace {

constexpr Log settingsLog("Settings");

/// Writers hold the lock for some milliseconds. One that hangs must not take this program with it.
constexpr double lockSeconds = 2;

/// Has the name of the damaged file that lies beside this one.
constexpr std::string_view damagedFileKey = "damagedFile";

}  // namespace

Settings& Settings::standard() {
  // Never destroyed, since threads may still ask while the program ends.
  static Settings& settings = *new Settings(HostFolders().ownSettings());
  return settings;
}

Settings::Settings(const Path& file) : file_(file) {}

std::optional<std::string> Settings::text(std::string_view key) const {
  const Json found = value(key);
  return found.text() ? std::optional(*found.text()) : std::nullopt;
}

std::optional<bool> Settings::boolean(std::string_view key) const {
  return value(key).boolean();
}
std::optional<std::int64_t> Settings::integer(std::string_view key) const {
  return value(key).integer<std::int64_t>();
}
std::optional<double> Settings::number(std::string_view key) const {
  return value(key).number();
}

std::optional<Data> Settings::data(std::string_view key) const {
  const Json found = value(key);
  const Json* base64 = found.member("data");
  // Data is wrapped in an object, {"data": "<Base64>"}, so a plain text under the key isn't taken
  // for data.
  return base64 && base64->text() ? Data::fromBase64(*base64->text()) : std::nullopt;
}

void Settings::set(std::string_view key, const Data& data) {
  set(key, JsonObject{{"data", data.base64()}});
}
void Settings::remove(std::string_view key) {
  set(key, Json());
}

void Settings::set(std::string_view key, Json value) {
  // JSON has no form for infinity or NaN, so such a number is turned away here and the old value
  // stays.
  if (value.number() && !std::isfinite(*value.number())) {
    settingsLog.error("no finite number for " + std::string(key));
    return;
  }
  {
    const std::lock_guard guard(valuesMutex_);
    readIfChanged();
    const Json* old = find(key);
    // Removing a key that isn't there changes nothing. An unchanged value is still saved when
    // earlier changes wait or the file is damaged.
    const bool isSame = old ? *old == value : value.isNull();
    if (isSame && unsaved_.size() == 0 && !isDamaged_) return;
    unsaved_[key] = std::move(value);
  }
  changed();
  const auto saved = save();
  if (!saved) settingsLog.error(saved.error().path.display() + " not written: " + saved.error().message());
  {
    const std::lock_guard guard(valuesMutex_);
    // Goes on only when the answer of `hasUnsavedChanges` has flipped, so repeated failures are
    // announced once.
    if (std::exchange(wasRefused_, !saved) == !saved) return;
  }
  changed();
}

bool Settings::hasUnsavedChanges() const {
  const std::lock_guard guard(valuesMutex_);
  return wasRefused_;
}

std::optional<Path> Settings::damagedFile() {
  // An unreadable file is set aside first, because only `save` notes the name that is looked up
  // next. The note holds a bare name, which belongs beside the file that links lead to.
  if (unreadableFile()) (void)save();
  const auto name = text(damagedFileKey);
  return name ? std::optional(files::resolvingLinks(file_).parent() / *name) : std::nullopt;
}

std::optional<Path> Settings::unreadableFile() const {
  const std::lock_guard guard(valuesMutex_);
  readIfChanged();
  return isDamaged_ ? std::optional(file_) : std::nullopt;
}

void Settings::forgetDamagedFile() {
  remove(damagedFileKey);
}

Observation Settings::observe(std::string_view key, std::function<void()> handler) const {
  // `last` starts with the present value. `exchange` stores the new one and returns the old, so
  // the handler runs only when this key's value differs, not at each change of the file.
  return observe([this, key = std::string(key), handler = std::move(handler), last = value(key)]() mutable {
    if (std::exchange(last, value(key)) != last) handler();
  });
}

// Returns a copy, since the pointer from `find` holds only while the mutex is locked.
Json Settings::value(std::string_view key) const {
  const std::lock_guard guard(valuesMutex_);
  readIfChanged();
  const Json* found = find(key);
  return found ? *found : Json();
}

const Json* Settings::find(std::string_view key) const {
  // A null in `unsaved_` stands for a removed key and has to hide the saved value. Callers hold
  // `valuesMutex_`.
  const Json* unsaved = unsaved_.find(key);
  return unsaved ? unsaved : saved_.find(key);
}

void Settings::readIfChanged() const {
  const auto version = currentVersion();
  if (version == version_) return;
  version_ = version;
  changed();

  // The version is older than the content, so a change in between shows at the next read.
  const auto content = files::read(files::resolvingLinks(file_));
  // A missing file counts as an empty object, but one that can't be read counts as damaged, as
  // does JSON that is no object, such as "[1]". `saved_` then keeps the values read before.
  const bool isMissing = !content && content.error().kind == files::ReadError::Kind::missing;
  auto json = content ? Json::parse(*content) : isMissing ? JsonObject() : Json();
  isDamaged_ = !json || !json->object();
  if (!isDamaged_) saved_ = std::move(*json->object());
}

std::optional<Settings::Version> Settings::currentVersion() const {
  auto status = FileStatus::followingLinks(file_);
  if (!status) status = FileStatus::of(file_);  // A link that leads nowhere, for now.
  if (!status) return std::nullopt;
  return Version{status->inode, status->size, status->modified};
}

std::expected<void, FileError> Settings::save() {
  const std::lock_guard savingGuard(savingMutex_);
  if (auto made = files::makeFolders(file_.parent()); !made) return made;
  const auto lock = FileLock::take(Path(file_.bytes() + ".lock"), lockSeconds);
  if (!lock) return std::unexpected(lock.error());

  std::unique_lock valuesGuard(valuesMutex_);
  // Read again under the file lock, so that what another program has just written is merged and
  // not overwritten.
  readIfChanged();
  if (unsaved_.size() == 0 && !isDamaged_) return {};  // Another thread took them along.
  // People keep their settings elsewhere and link them. The disk with them may come back.
  const Path file = files::resolvingLinks(file_);
  // Still a link after resolving: its target can't be reached. The changes stay in `unsaved_` for
  // a later save.
  if (const auto status = FileStatus::of(file); status && status->isLink())
    return std::unexpected(FileError{ELOOP, file});
  const Path aside(file.bytes() + ".damaged-" + Date::now().fileStamp());
  const bool setsAside = isDamaged_;
  // A copy, because `set` may add to `unsaved_` while the file is being written.
  const JsonObject changes = unsaved_;
  // After damage, this is what was read before.
  Json document = saved_;
  // The damaged file is noted only if no earlier values are in memory; otherwise those are written
  // back.
  if (setsAside && saved_.size() == 0) (*document.object())[damagedFileKey] = std::string(aside.name());
  for (const JsonMember& change : changes) {
    if (change.value.isNull()) {
      document.object()->erase(change.key);
    } else {
      (*document.object())[change.key] = change.value;
    }
  }

  // A disk can take its time. Readers don't wait for it.
  valuesGuard.unlock();
  const std::string text = document.write({.pretty = true}).value();
  const auto written = setsAside ? files::writeSettingAside(file, text, aside) : files::write(file, text);
  if (!written) return written;
  if (setsAside) settingsLog.error("the settings file could not be read and is now " + aside.display());
  valuesGuard.lock();

  isDamaged_ = false;
  // Taken after the write, so that the next read doesn't load this program's own file again.
  version_ = currentVersion();
  saved_ = std::move(*document.object());
  // A key set anew during the write stays: if "a" was written and "b" came meanwhile, "b" waits
  // for the next save. The entry is sure to exist, since entries are erased only here, under
  // `savingMutex_`.
  for (const JsonMember& change : changes)
    if (*unsaved_.find(change.key) == change.value) unsaved_.erase(change.key);
  return {};
}
