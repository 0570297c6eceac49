#pragma once

#include <mutex>

#include "foundation/Data.h"
#include "foundation/Enumeration.h"
#include "foundation/FileError.h"
#include "foundation/Json.h"
#include "foundation/Observable.h"

/// What the user chose, and small things to remember until the next start, under keys such as
/// "tidewell.language". From any thread.
///
/// When a write returns, it is on the disk and every reader sees it. Other running copies of the
/// program see it at their next read, and when two write at once, nothing of either is lost.
/// Observers hear of changes in a later turn of the main queue:
///
///     Observation observation = Settings::standard().observe("tidewell.mainAnimal", [&] { … });
class Settings : public Observable {
 public:
  /// Those of whoever runs the program, in "~/.config/com.veltmark.Tidewell.json".
  static Settings& standard();
  /// Those in a file of their own, for tests.
  explicit Settings(const Path& file);

  // Nothing when the key is missing or holds a value of another kind. So an absent Boolean is read as
  // `settings.boolean(key).value_or(false)`.

  std::optional<std::string> text(std::string_view key) const;
  std::optional<bool> boolean(std::string_view key) const;
  std::optional<std::int64_t> integer(std::string_view key) const;
  /// Any number, be it whole or not. Dates are kept as numbers, too.
  std::optional<double> number(std::string_view key) const;
  std::optional<Data> data(std::string_view key) const;
  /// The case whose name is stored as text, else `fallback`.
  template <NamedEnumeration E>
  E choice(std::string_view key, E fallback) const {
    const auto name = text(key);
    return name ? fromRawValue<E>(*name).value_or(fallback) : fallback;
  }

  /// Keeps a text, a Boolean or a finite number. When the disk refuses it, it counts until the program
  /// ends and is tried again with the next write.
  void set(std::string_view key, Json value);
  void set(std::string_view key, const Data& data);
  void remove(std::string_view key);
  /// Whether there is something that the disk has refused, and that a restart would lose.
  bool hasUnsavedChanges() const;

  /// Where a damaged file lies, of which nothing could be read. Puts a new one in its place first, if nobody
  /// has yet. Every start hears of it until `forgetDamagedFile`.
  std::optional<Path> damagedFile();
  void forgetDamagedFile();
  /// The file while it can't be read and no other can take its place, such as a link to a disk that is away.
  std::optional<Path> unreadableFile() const;

  using Observable::observe;
  /// Calls `handler` only when the value under `key` is another one than at the last call.
  Observation observe(std::string_view key, std::function<void()> handler) const;

 private:
  /// Tells whether the file is still the one that was read.
  struct Version {
    std::uint64_t inode;
    std::int64_t size;
    Date modified;
    bool operator==(const Version&) const = default;
  };

  Json value(std::string_view key) const;
  const Json* find(std::string_view key) const;
  void readIfChanged() const;
  std::optional<Version> currentVersion() const;
  std::expected<void, FileError> save();

  const Path file_;
  std::mutex savingMutex_;  ///< Held while the file is written; taken before the other one.

  mutable std::mutex valuesMutex_;          ///< Guards all that follows.
  mutable std::optional<Version> version_;  ///< Nothing while there is no file.
  mutable JsonObject saved_;                ///< As the file held it when it was last readable.
  mutable bool isDamaged_ = false;
  JsonObject unsaved_;  ///< Not yet in the file; null stands for a removed key.
  bool wasRefused_ = false;
};
