#pragma once

#include "foundation/HomeMoves.h"
#include "foundation/Record.h"
#include "foundation/Settings.h"

/// A value that the settings keep as the bytes of a JSON text under one key. What can't be read is never
/// lost: whatever takes its place, it's set aside under a second key and stays there.
template <class T>
class SavedDocument {
 public:
  SavedDocument(Settings& settings, std::string_view key)
      : settings_(settings), key_(key), backupKey_(key_ + ".malformedBackup") {}

  Settings& settings() const { return settings_; }

  struct Loaded {
    std::optional<T> value = {};          ///< Of a list, the entries that could be read.
    std::optional<JsonError> fault = {};  ///< Why it isn't all that was saved.
  };
  /// When there is none, what was set aside takes its place, if it can be read after all.
  Loaded load() const {
    if (const auto data = settings_.data(key_)) return read(*data);
    const auto backup = settings_.data(backupKey_);
    Loaded recovered = backup ? read(*backup) : Loaded();
    return recovered.fault ? Loaded() : recovered;
  }

  /// Changes nothing when it fails.
  std::expected<void, JsonError> save(const T& value) const {
    auto text = toJson(value).write();
    if (!text) return std::unexpected(std::move(text.error()));
    setDamagedAside();
    settings_.set(key_, Data{*std::move(text)});
    return {};
  }

  /// Goes on with what could be read. The next `load` finds no fault any more.
  void settle(const std::optional<T>& readable) const {
    setDamagedAside();
    settings_.remove(key_);
    if (readable) static_cast<void>(save(*readable));
  }

  /// With what was set aside.
  void remove() const {
    settings_.remove(key_);
    settings_.remove(backupKey_);
  }

 private:
  static Loaded read(const Data& data) {
    const auto json = parseStored(data.bytes);
    if (!json) return {.fault = json.error()};
    auto value = fromJson<T>(*json);
    if (value) return {.value = *std::move(value)};
    Loaded loaded = {.fault = std::move(value.error())};
    if constexpr (requires(T list) { list.push_back(*list.begin()); }) loaded.value = readableEntries(*json);
    return loaded;
  }

  /// One bad entry costs no other.
  static std::optional<T> readableEntries(const Json& json) {
    const Json::Array* const elements = json.array();
    if (!elements) return std::nullopt;
    T entries;
    for (const Json& element : *elements)
      if (auto entry = fromJson<typename T::value_type>(element)) entries.push_back(*std::move(entry));
    return entries.empty() ? std::nullopt : std::optional(std::move(entries));
  }

  void setDamagedAside() const {
    const auto data = settings_.data(key_);
    if (data && read(*data).fault) settings_.set(backupKey_, *data);
  }

  Settings& settings_;
  std::string key_;
  std::string backupKey_;
};
