/*
 * Holds each value in one variant, and the accessors give null, nothing or false when it is of
 * another kind, so a caller can test and fetch in one step. New texts and keys are escaped here,
 * while those read from a file keep their spelling.
 */
#include "AgentSpaceNotice/Connector/OrderedJSON.h"

#include <algorithm>
#include <utility>

// Defaulted here and not in the class, because `Member` is incomplete there and itself contains an
// `OrderedJSON`.
OrderedJSON::OrderedJSON() = default;
OrderedJSON::OrderedJSON(bool value) : value_(value) {}
OrderedJSON::OrderedJSON(RawNumber number) : value_(std::move(number)) {}
OrderedJSON::OrderedJSON(RawString string) : value_(std::move(string)) {}
OrderedJSON::OrderedJSON(Array elements) : value_(std::move(elements)) {}
OrderedJSON::OrderedJSON(Object members) : value_(std::move(members)) {}
OrderedJSON::OrderedJSON(const OrderedJSON&) = default;
OrderedJSON::OrderedJSON(OrderedJSON&&) noexcept = default;
OrderedJSON& OrderedJSON::operator=(const OrderedJSON&) = default;
OrderedJSON& OrderedJSON::operator=(OrderedJSON&&) noexcept = default;
OrderedJSON::~OrderedJSON() = default;

OrderedJSON OrderedJSON::string(std::string_view text) {
  return OrderedJSON(RawString{escapedStringText(text)});
}

const OrderedJSON::Object* OrderedJSON::object() const {
  return std::get_if<Object>(&value_);
}
OrderedJSON::Object* OrderedJSON::object() {
  return std::get_if<Object>(&value_);
}
const OrderedJSON::Array* OrderedJSON::array() const {
  return std::get_if<Array>(&value_);
}
OrderedJSON::Array* OrderedJSON::array() {
  return std::get_if<Array>(&value_);
}
bool OrderedJSON::isNumber() const {
  return std::holds_alternative<RawNumber>(value_);
}

std::optional<std::string> OrderedJSON::stringValue() const {
  const auto* string = std::get_if<RawString>(&value_);
  return string ? decodeStringText(string->text) : std::nullopt;
}

// Searches in order by the decoded key. A missing key gives a null pointer, but a member that is
// JSON null gives a pointer to that value.
const OrderedJSON* OrderedJSON::value(std::string_view key) const {
  const Object* members = object();
  if (!members) return nullptr;
  const auto member = std::ranges::find(*members, key, &Member::key);
  return member == members->end() ? nullptr : &member->value;
}
OrderedJSON* OrderedJSON::value(std::string_view key) {
  return const_cast<OrderedJSON*>(std::as_const(*this).value(key));
}

bool operator==(const OrderedJSON& left, const OrderedJSON& right) {
  return left.value_ == right.value_;
}

OrderedJSON::Member::Member(std::string_view name, OrderedJSON content)
    : key(name), rawKey(escapedStringText(name)), value(std::move(content)) {}
// The caller must pass a `spelling` that decodes to `name`; nothing here checks it.
OrderedJSON::Member::Member(std::string name, std::string spelling, OrderedJSON content)
    : key(std::move(name)), rawKey(std::move(spelling)), value(std::move(content)) {}
