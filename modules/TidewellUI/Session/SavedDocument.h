#pragma once

#include "foundation/Record.h"
#include "foundation/Settings.h"

/// A value that the settings keep as the bytes of a JSON text under one key. What can't be read is never
/// lost: it's set aside under a second key.
template <class T>
class SavedDocument {
 public:
  SavedDocument(Settings& settings, std::string_view key)
      : settings_(settings), key_(key), backupKey_(key_ + ".malformedBackup") {}

  Settings& settings() const { return settings_; }

  /// Nothing when there is none.
  std::expected<std::optional<T>, JsonError> load() const {
    const auto data = settings_.data(key_);
    if (!data) return std::nullopt;
    auto value = read(*data);
    if (value) return *std::move(value);
    settings_.set(backupKey_, *data);
    settings_.remove(key_);
    return std::unexpected(std::move(value.error()));
  }

  /// The same, but what was set aside is only kept until the next good load or save, and takes the place of
  /// a missing document if it can be read after all.
  std::expected<std::optional<T>, JsonError> loadOrRecover() const {
    auto value = load();
    if (!value) return value;
    const auto backup = settings_.data(backupKey_);
    if (!*value && backup) {
      if (auto recovered = read(*backup)) {
        settings_.set(key_, *backup);
        value = *std::move(recovered);
      }
    }
    removeBackup();
    return value;
  }

  /// Changes nothing when it fails.
  std::expected<void, JsonError> save(const T& value) const {
    auto text = toJson(value).write();
    if (!text) return std::unexpected(std::move(text.error()));
    settings_.set(key_, Data{*std::move(text)});
    return {};
  }

  void remove() const { settings_.remove(key_); }
  void removeBackup() const { settings_.remove(backupKey_); }

 private:
  static std::expected<T, JsonError> read(const Data& data) {
    const auto json = Json::parse(data.bytes);
    if (!json) return std::unexpected(json.error());
    return fromJson<T>(*json);
  }

  Settings& settings_;
  std::string key_;
  std::string backupKey_;
};
