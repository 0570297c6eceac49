/*
 * Holds JSON values and answers typed questions about them. An object is a vector of members in
 * strictly ascending key order: the constructors establish that order, `operator[]` keeps it when
 * inserting, and the lookups and the comparison of objects rely on it. Numbers are stored as
 * signed, unsigned or `double`, and the integer reads and the equality below bridge these forms,
 * so that 20 and 20.0 count as the same.
 */
#include "foundation/Json.h"

#include <algorithm>
#include <cmath>

namespace {

// Compares a member with a bare key, so that a lookup needs no temporary member or string.
auto keyBefore = [](const JsonMember& member, std::string_view key) { return member.key < key; };

}  // namespace

JsonError JsonError::in(std::string_view member) && {
  // Built from the inside out: "sizeBytes" in "[2]" becomes "[2].sizeBytes", and that in "entries"
  // becomes "entries[2].sizeBytes".
  const bool needsDot = !place.empty() && !place.starts_with('[');
  return {std::move(problem), std::string(member) + (needsDot ? "." : "") + place};
}

// Defaulted here, not in the header, because `JsonMember` is still incomplete where the class is
// declared.
JsonObject::JsonObject() = default;
JsonObject::JsonObject(const JsonObject&) = default;
JsonObject::JsonObject(JsonObject&&) noexcept = default;
JsonObject& JsonObject::operator=(const JsonObject&) = default;
JsonObject& JsonObject::operator=(JsonObject&&) noexcept = default;
JsonObject::~JsonObject() = default;

JsonObject::JsonObject(std::initializer_list<JsonMember> members) : JsonObject(std::vector(members)) {}

JsonObject::JsonObject(std::vector<JsonMember> members) : members_(std::move(members)) {
  // With ">=" this finds equal neighbours as well as wrong order, so members already strictly
  // ascending return without being sorted.
  auto isNotBefore = [](const JsonMember& left, const JsonMember& right) { return left.key >= right.key; };
  if (std::ranges::adjacent_find(members_, isNotBefore) == members_.end()) return;
  // Must be stable: equal keys have to keep their given order for the last one to win.
  std::ranges::stable_sort(members_, {}, &JsonMember::key);
  // Seen from the end, the last of several equal keys is the first, which `unique` keeps.
  const auto kept = std::unique(members_.rbegin(), members_.rend(),
                                [](const JsonMember& a, const JsonMember& b) { return a.key == b.key; });
  // Going backwards, `unique` packs the kept members at the end. Of a=1, a=2, b=3 it keeps b=3 and
  // a=2, and what lies before them is erased.
  members_.erase(members_.begin(), kept.base());
}

size_t JsonObject::size() const {
  return members_.size();
}
const JsonMember* JsonObject::begin() const {
  return members_.data();
}
const JsonMember* JsonObject::end() const {
  return members_.data() + members_.size();
}

const Json* JsonObject::find(std::string_view key) const {
  const auto place = std::lower_bound(members_.begin(), members_.end(), key, keyBefore);
  // The search yields the first key that isn't smaller, which may be another key or the end. The
  // pointer holds only until members are added or erased.
  return place != members_.end() && place->key == key ? &place->value : nullptr;
}

Json* JsonObject::find(std::string_view key) {
  return const_cast<Json*>(std::as_const(*this).find(key));
}

Json& JsonObject::operator[](std::string_view key) {
  auto place = std::lower_bound(members_.begin(), members_.end(), key, keyBefore);
  // Inserting at the place found keeps the order. It may move all members, so pointers from
  // earlier lookups no longer count.
  if (place == members_.end() || place->key != key) place = members_.insert(place, {std::string(key), {}});
  return place->value;
}

void JsonObject::erase(std::string_view key) {
  std::erase_if(members_, [&](const JsonMember& member) { return member.key == key; });
}

Json::Kind Json::kind() const {
  // Indexed by the alternatives of `value_` in their declared order, with signed and unsigned both
  // as integers. Change the two together.
  static constexpr Kind kinds[] = {Kind::null,     Kind::boolean, Kind::integer, Kind::integer,
                                   Kind::fraction, Kind::text,    Kind::array,   Kind::object};
  return kinds[value_.index()];
}

std::optional<bool> Json::boolean() const {
  if (const bool* value = std::get_if<bool>(&value_)) return *value;
  return std::nullopt;
}

std::optional<double> Json::number() const {
  if (const double* value = std::get_if<double>(&value_)) return *value;
  if (const auto* value = std::get_if<std::int64_t>(&value_)) return static_cast<double>(*value);
  if (const auto* value = std::get_if<std::uint64_t>(&value_)) return static_cast<double>(*value);
  return std::nullopt;
}

std::optional<std::int64_t> Json::signedInteger() const {
  if (const auto* value = std::get_if<std::int64_t>(&value_)) return *value;
  // The lowest integer is left out as a fraction: it may be the rounded form of a lower one.
  const double* value = std::get_if<double>(&value_);
  // Both bounds are exclusive because 2^63 itself doesn't fit. NaN fails the comparisons, and 14.5
  // fails the last one.
  if (value && *value > -0x1p63 && *value < 0x1p63 && *value == std::trunc(*value))
    return static_cast<std::int64_t>(*value);
  return std::nullopt;
}

std::optional<std::uint64_t> Json::unsignedInteger() const {
  // Answers only for values from 2^63 up, so 20 gives nothing here; `integer` asks for the signed
  // form first.
  if (const auto* value = std::get_if<std::uint64_t>(&value_)) return *value;
  const double* value = std::get_if<double>(&value_);
  // Doubles this large have no fractional part, so there is no need to test for one.
  if (value && *value >= 0x1p63 && *value < 0x1p64) return static_cast<std::uint64_t>(*value);
  return std::nullopt;
}

const Json* Json::member(std::string_view key) const {
  const JsonObject* members = object();
  const Json* value = members ? members->find(key) : nullptr;
  return value && !value->isNull() ? value : nullptr;
}

bool operator==(const Json& left, const Json& right) {
  using Kind = Json::Kind;
  // Comes before the comparison of kinds, which would tell 1 from 1.0. 2^53 and 2^53 + 1 are the
  // same `double`, but their signed forms differ.
  if (left.number() && right.number()) {
    // Whole numbers first, since two different ones can be the same `double`.
    return left.signedInteger() == right.signedInteger() && left.unsignedInteger() == right.unsignedInteger()
           && left.number() == right.number();
  }
  if (left.kind() != right.kind()) return false;
  switch (left.kind()) {
    case Kind::boolean:
      return left.boolean() == right.boolean();
    case Kind::text:
      return *left.text() == *right.text();
    case Kind::array:
      return *left.array() == *right.array();
    case Kind::object:
      // Both sides are in key order, so comparing them pair by pair is enough.
      return std::ranges::equal(
          *left.object(), *right.object(),
          [](const JsonMember& a, const JsonMember& b) { return a.key == b.key && a.value == b.value; });
    // Only null gets here, since numbers were settled above.
    default:
      return true;
  }
}
