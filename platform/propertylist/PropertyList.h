#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "foundation/Data.h"
#include "foundation/Date.h"

/// A value from a property list, the form in which bundles, device backups and download notes keep
/// what they know.
///
/// The kinds are kept apart: a number under "Device Name" is no name. Each read gives nothing when
/// the value is of another kind.
class PropertyList {
 public:
  using Array = std::vector<PropertyList>;
  using Dictionary = std::map<std::string, PropertyList, std::less<>>;

  /// Reads a list in XML, in binary form or as a strings file ("key" = "value";). Damaged bytes give
  /// nothing, and hostile ones neither exhaust the stack nor unfold to more than 64 MB or a few
  /// times their own size. How many bytes are worth reading at all is for the caller to say.
  static std::optional<PropertyList> parse(std::string_view bytes);

  /// A value that is none of the kinds below.
  PropertyList() = default;
  template <class Value>
  explicit PropertyList(Value value) : value_(std::move(value)) {}

  const std::string* text() const { return std::get_if<std::string>(&value_); }
  const Data* data() const { return std::get_if<Data>(&value_); }
  const Array* array() const { return std::get_if<Array>(&value_); }
  const Dictionary* dictionary() const { return std::get_if<Dictionary>(&value_); }
  std::optional<Date> date() const { return copyOf<Date>(); }
  std::optional<bool> boolean() const { return copyOf<bool>(); }
  std::optional<std::int64_t> integer() const { return copyOf<std::int64_t>(); }
  std::optional<double> real() const { return copyOf<double>(); }

  /// The value under `key` when this is a dictionary that has it.
  const PropertyList* member(std::string_view key) const;

  bool operator==(const PropertyList&) const = default;

 private:
  template <class Value>
  std::optional<Value> copyOf() const {
    const Value* value = std::get_if<Value>(&value_);
    return value ? std::optional(*value) : std::nullopt;
  }

  std::variant<std::monostate, std::string, Data, Array, Dictionary, Date, bool, std::int64_t, double> value_;
};
