#pragma once

#include "CleanerCore/Model/ItemReason.h"
#include "foundation/Record.h"

/// Something that a scan looked at and did not offer.
struct SkippedItem {
  Path url;
  std::string reason;    ///< In English, for files and exports.
  ItemCause cause = {};  ///< Only of items that were skipped by this program while it runs.

  static SkippedItem make(const Path& url, ItemReason reason) {
    return {url.standardized(), std::move(reason.text), reason.cause};
  }

  static constexpr auto fields() {
    return recordFields(field("url", &SkippedItem::url), field("reason", &SkippedItem::reason));
  }
  bool operator==(const SkippedItem&) const = default;
};
