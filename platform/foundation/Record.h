#pragma once

#include <functional>
#include <map>
#include <set>
#include <tuple>
#include <type_traits>

#include "foundation/Data.h"
#include "foundation/Date.h"
#include "foundation/Enumeration.h"
#include "foundation/Json.h"
#include "foundation/Path.h"
#include "foundation/Uuid.h"

/// Records that read and write themselves. One list of fields serves JSON and hashing:
///
///     struct SkippedItem {
///       Path url;
///       std::string reason;
///       std::optional<int> depth = {};
///
///       static constexpr auto fields() {
///         return recordFields(field("url", &SkippedItem::url), field("reason", &SkippedItem::reason),
///                             field("depth", &SkippedItem::depth));
///       }
///       bool operator==(const SkippedItem&) const = default;
///     };
///
///     Json json = toJson(item);
///     std::expected<SkippedItem, JsonError> again = fromJson<SkippedItem>(json);
///
/// An empty optional has no key, and null reads as absent; unknown keys are ignored; a missing or
/// mistyped field fails the whole record. Paths are "file:" URLs and have to be absolute, dates
/// seconds since 2001, `Data` Base64, enumerations their names or numbers, sets arrays.
///
/// A type with rules of its own has `Json toJson() const` or
/// `static std::expected<T, JsonError> fromJson(const Json&)`, which win over its fields and may start
/// from `recordToJson` and `recordFromJson`.
template <class Owner, class Value>
struct Field {
  std::string_view name;
  Value Owner::* member;
  bool hasDefault = false;
  bool isLenient = false;
};

template <class Owner, class Value>
constexpr Field<Owner, Value> field(std::string_view name, Value Owner::* member) {
  return {name, member};
}

/// A field that keeps the member's own default value when its key is missing or null. It is always
/// written.
template <class Owner, class Value>
constexpr Field<Owner, Value> fieldOrDefault(std::string_view name, Value Owner::* member) {
  return {name, member, true};
}

/// The same, and a mistyped value counts as missing, too: one bad detail shouldn't lose the whole record.
template <class Owner, class Value>
constexpr Field<Owner, Value> lenientField(std::string_view name, Value Owner::* member) {
  return {name, member, true, true};
}

template <class... Fields>
constexpr auto recordFields(Fields... fields) {
  return std::tuple<Fields...>(fields...);
}

template <class T>
concept Record = requires { T::fields(); };

template <class T>
Json toJson(const T& value);
template <class T>
std::expected<T, JsonError> fromJson(const Json& json);
/// Writes by the fields alone.
template <Record T>
Json recordToJson(const T& value);
/// Reads by the fields alone.
template <Record T>
std::expected<T, JsonError> recordFromJson(const Json& json);

namespace record {

template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;
template <class T>
inline constexpr bool isVector = false;
template <class T>
inline constexpr bool isVector<std::vector<T>> = true;
template <class T>
inline constexpr bool isSet = false;
template <class T>
inline constexpr bool isSet<std::set<T>> = true;
template <class T>
inline constexpr bool isTextMap = false;
template <class T>
inline constexpr bool isTextMap<std::map<std::string, T>> = true;

std::unexpected<JsonError> expected(std::string_view what);

template <class T>
std::expected<T, JsonError> orExpected(std::optional<T> value, std::string_view what) {
  if (value) return *std::move(value);
  return expected(what);
}

template <class Owner, class Value>
std::expected<void, JsonError> read(const JsonObject& object, const Field<Owner, Value>& field,
                                    Owner& owner) {
  const Json* json = object.find(field.name);
  if (!json || json->isNull()) {
    if (isOptional<Value> || field.hasDefault) return {};
    return std::unexpected(JsonError{"missing"}.in(field.name));
  }
  auto value = fromJson<Value>(*json);
  if (!value && field.isLenient) return {};
  if (!value) return std::unexpected(std::move(value.error()).in(field.name));
  owner.*field.member = *std::move(value);
  return {};
}

inline void combine(size_t& seed, size_t hash) {
  seed ^= hash + 0x9e3779b97f4a7c15 + (seed << 6) + (seed >> 2);
}

}  // namespace record

template <class T>
Json toJson(const T& value) {
  if constexpr (requires { value.toJson(); }) {
    return value.toJson();
  } else if constexpr (Record<T>) {
    return recordToJson(value);
  } else if constexpr (NamedEnumeration<T>) {
    return rawValue(value);
  } else if constexpr (NumberedEnumeration<T>) {
    return std::to_underlying(value);
  } else if constexpr (std::same_as<T, Date>) {
    return value.seconds;
  } else if constexpr (std::same_as<T, Path>) {
    return value.fileUrl();
  } else if constexpr (std::same_as<T, Uuid>) {
    return value.text();
  } else if constexpr (std::same_as<T, Data>) {
    return value.base64();
  } else if constexpr (record::isOptional<T>) {
    return value ? toJson(*value) : Json();
  } else if constexpr (record::isVector<T> || record::isSet<T>) {
    Json::Array array;
    array.reserve(value.size());
    for (const auto& element : value) array.push_back(toJson(element));
    return array;
  } else if constexpr (record::isTextMap<T>) {
    JsonObject object;
    for (const auto& [key, element] : value) object[key] = toJson(element);
    return object;
  } else {
    return Json(value);
  }
}

template <class T>
std::expected<T, JsonError> fromJson(const Json& json) {
  using record::expected;
  using record::orExpected;
  if constexpr (requires { T::fromJson(json); }) {
    return T::fromJson(json);
  } else if constexpr (Record<T>) {
    return recordFromJson<T>(json);
  } else if constexpr (NamedEnumeration<T>) {
    const std::string* name = json.text();
    return orExpected(name ? fromRawValue<T>(*name) : std::nullopt, "one of the known names");
  } else if constexpr (NumberedEnumeration<T>) {
    const auto number = json.integer<std::int64_t>();
    return orExpected(number ? fromNumber<T>(*number) : std::nullopt, "one of the known numbers");
  } else if constexpr (std::same_as<T, Date>) {
    auto seconds = json.number();
    return orExpected(seconds ? std::optional(Date{*seconds}) : std::nullopt, "a date");
  } else if constexpr (std::same_as<T, Path>) {
    return orExpected(json.text() ? Path::fromFileUrl(*json.text()) : std::nullopt, "a file URL");
  } else if constexpr (std::same_as<T, Uuid>) {
    return orExpected(json.text() ? Uuid::parse(*json.text()) : std::nullopt, "a UUID");
  } else if constexpr (std::same_as<T, Data>) {
    return orExpected(json.text() ? Data::fromBase64(*json.text()) : std::nullopt, "Base64 data");
  } else if constexpr (record::isOptional<T>) {
    if (json.isNull()) return T();
    auto value = fromJson<typename T::value_type>(json);
    if (!value) return std::unexpected(std::move(value.error()));
    return T(*std::move(value));
  } else if constexpr (record::isVector<T>) {
    const Json::Array* array = json.array();
    if (!array) return expected("an array");
    T values;
    values.reserve(array->size());
    for (size_t index = 0; index < array->size(); ++index) {
      auto value = fromJson<typename T::value_type>((*array)[index]);
      if (!value) return std::unexpected(std::move(value.error()).in("[" + std::to_string(index) + "]"));
      values.push_back(*std::move(value));
    }
    return values;
  } else if constexpr (record::isSet<T>) {
    auto values = fromJson<std::vector<typename T::value_type>>(json);
    if (!values) return std::unexpected(std::move(values.error()));
    return T(values->begin(), values->end());
  } else if constexpr (record::isTextMap<T>) {
    const JsonObject* object = json.object();
    if (!object) return expected("an object");
    T values;
    for (const JsonMember& member : *object) {
      auto value = fromJson<typename T::mapped_type>(member.value);
      if (!value) return std::unexpected(std::move(value.error()).in(member.key));
      values.emplace(member.key, *std::move(value));
    }
    return values;
  } else if constexpr (std::same_as<T, bool>) {
    return orExpected(json.boolean(), "true or false");
  } else if constexpr (std::integral<T>) {
    return orExpected(json.integer<T>(), "a whole number that fits");
  } else if constexpr (std::same_as<T, double>) {
    return orExpected(json.number(), "a number");
  } else {
    static_assert(std::same_as<T, std::string>, "no JSON form is known for this type");
    return orExpected(json.text() ? std::optional(*json.text()) : std::nullopt, "a text");
  }
}

template <Record T>
Json recordToJson(const T& value) {
  JsonObject object;
  auto add = [&](const auto& field) {
    Json json = toJson(value.*field.member);
    if (!json.isNull()) object[field.name] = std::move(json);
  };
  std::apply([&](const auto&... each) { (add(each), ...); }, T::fields());
  return object;
}

template <Record T>
std::expected<T, JsonError> recordFromJson(const Json& json) {
  const JsonObject* object = json.object();
  if (!object) return record::expected("an object");
  T value;
  std::expected<void, JsonError> outcome;
  std::apply(
      [&](const auto&... each) { (void)((outcome = record::read(*object, each, value)).has_value() && ...); },
      T::fields());
  if (!outcome) return std::unexpected(std::move(outcome.error()));
  return value;
}

/// A hash over all fields, for sets and maps; it agrees with a defaulted `==`.
///
///     std::unordered_set<CleanedItem, RecordHash> items;
struct RecordHash {
  template <class T>
  size_t operator()(const T& value) const {
    size_t seed = 0;
    if constexpr (Record<T>) {
      std::apply([&](const auto&... each) { (record::combine(seed, (*this)(value.*each.member)), ...); },
                 T::fields());
    } else if constexpr (record::isOptional<T>) {
      seed = value ? (*this)(*value) + 1 : 0;
    } else if constexpr (record::isVector<T> || record::isSet<T>) {
      for (const auto& element : value) record::combine(seed, (*this)(element));
    } else {
      seed = std::hash<T>{}(value);
    }
    return seed;
  }
};
