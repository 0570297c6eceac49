#pragma once

#include "foundation/Record.h"

/// Something that a scan looked at and did not offer. Others tell the cases apart by the exact text of
/// the reason, which is in English.
struct SkippedItem {
  Path url;
  std::string reason;

  static SkippedItem make(const Path& url, std::string reason) {
    return {url.standardized(), std::move(reason)};
  }

  static constexpr auto fields() {
    return recordFields(field("url", &SkippedItem::url), field("reason", &SkippedItem::reason));
  }
  bool operator==(const SkippedItem&) const = default;
};
