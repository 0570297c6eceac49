#pragma once

#include "CleanerCore/Model/ItemReason.h"
#include "foundation/Record.h"

/// Something that a scan looked at and did not offer.
struct SkippedItem {
  Path url;
  std::string reason;  ///< In English, for files and exports.
  // Only of items that were skipped by this program while it runs:
  ItemCause cause = {};
  std::int64_t sizeBytes = 0;  ///< Of what will be offered once it's older.

  static SkippedItem make(const Path& url, ItemReason reason, std::int64_t sizeBytes = 0) {
    return {url.standardized(), std::move(reason.text), reason.cause, sizeBytes};
  }

  static constexpr auto fields() {
    return recordFields(field("url", &SkippedItem::url), field("reason", &SkippedItem::reason));
  }
  bool operator==(const SkippedItem&) const = default;
};
