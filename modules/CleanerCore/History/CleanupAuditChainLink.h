#pragma once

#include "foundation/Record.h"

struct CleanupAuditEntry;

/// Ties an entry of the history to the next older one, so that a changed entry shows, and so does a gap.
///
/// It doesn't show a history that was linked anew after a change, nor entries taken off either end.
struct CleanupAuditChainLink {
  /// Over what was done to which items, and over the digest before it.
  std::string entryDigest = {};
  /// That of the next older entry; absent when there was none or it had no link.
  std::optional<std::string> previousEntryDigest = {};
  /// Over what started the run and what it takes to restore its items. Older histories lack it.
  std::optional<std::string> detailDigest = {};

  // Both are 64 lower-case hexadecimal digits.
  static std::string entryDigestOf(const CleanupAuditEntry& entry,
                                   const std::optional<std::string>& previousEntryDigest);
  static std::string detailDigestOf(const CleanupAuditEntry& entry, std::string_view entryDigest);

  /// The same entries, newest first, all with new links.
  static std::vector<CleanupAuditEntry> rechain(std::vector<CleanupAuditEntry> entries);

  static constexpr auto fields() {
    return recordFields(field("entryDigest", &CleanupAuditChainLink::entryDigest),
                        field("previousEntryDigest", &CleanupAuditChainLink::previousEntryDigest),
                        field("detailDigest", &CleanupAuditChainLink::detailDigest));
  }
  bool operator==(const CleanupAuditChainLink&) const = default;
};
