/*
 * Puts the root lists of a scope in order and converts comparability to and from JSON, where the
 * kind is a key and not a value. Writing and reading must agree on that shape and on the name of
 * the id list.
 */
#include "CleanerCore/Unused/Comparison/DeltaBlameSnapshotDraft.h"

#include <algorithm>

DeltaBlameComparableScope DeltaBlameComparableScope::make(DeltaBlameComparableScope fields) {
  std::ranges::sort(fields.includedRootDescriptorIDs);
  std::ranges::sort(fields.excludedRootDescriptorIDs);
  return fields;
}

Json DeltaBlameComparability::toJson() const {
  JsonObject details;
  // The other kinds are written with an empty object, even if ids are set.
  if (kind == scopedComparable) details["rootDescriptorIDs"] = ::toJson(rootDescriptorIDs);
  return JsonObject{{std::string(rawValue(kind)), details}};
}

std::expected<DeltaBlameComparability, JsonError> DeltaBlameComparability::fromJson(const Json& json) {
  const JsonObject* const object = json.object();
  if (!object) return record::expected("an object");
  const JsonMember* known = nullptr;
  for (const JsonMember& member : *object) {
    // Unknown keys are skipped, so the one key that is required is one known kind; two known kinds
    // are an error.
    if (!fromRawValue<Kind>(member.key)) continue;
    if (known) return record::expected("exactly one key");
    known = &member;
  }
  if (!known) return record::expected("exactly one key");
  if (!known->value.object()) return std::unexpected(JsonError{"expected an object"}.in(known->key));

  DeltaBlameComparability comparability = {.kind = *fromRawValue<Kind>(known->key)};
  // Details of the other kinds are not looked at.
  if (comparability.kind != scopedComparable) return comparability;
  const Json* const ids = known->value.member("rootDescriptorIDs");
  auto read = ::fromJson<std::vector<DeltaBlameRootDescriptorID>>(ids ? *ids : Json());
  if (!read) return std::unexpected(std::move(read.error()).in("rootDescriptorIDs").in(known->key));
  comparability.rootDescriptorIDs = *std::move(read);
  return comparability;
}
