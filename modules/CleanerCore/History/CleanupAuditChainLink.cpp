/*
 * Turns a history entry into two texts and hashes each with SHA-256. The entry digest covers what
 * was done together with the digest of the next older entry, which makes the chain. The detail
 * digest starts from the entry digest and so belongs to that one entry. The `append` overloads fix
 * how each type of value is written, so a change to one changes the digests that hold such a
 * value.
 */
#include "CleanerCore/History/CleanupAuditChainLink.h"

#include <fmt/format.h>
#include <ranges>

#include "CleanerCore/History/CleanupAuditEntry.h"
#include "hashing/Sha256.h"

// The texts that digests are made of. Histories outlive versions of this program, so nothing in them may
// ever change.

namespace {

// From the outside in: line feeds part the fields of an entry, `recordSeparator` its items,
// `unitSeparator` the fields of an item, and `groupSeparator` those of a file identity.
constexpr char unitSeparator = '\x1F', recordSeparator = '\x1E', groupSeparator = '\x1D';

/// Names the form of the text below a detail digest.
constexpr std::string_view detailFormat = "detail-v1";

void append(std::string& text, std::int64_t number) {
  fmt::format_to(std::back_inserter(text), "{}", number);
}
void append(std::string& text, std::uint64_t number) {
  fmt::format_to(std::back_inserter(text), "{}", number);
}
void append(std::string& text, bool flag) {
  text += flag ? '1' : '0';
}
// Writes six decimals, so 1.5 seconds become "1.500000", and finer differences don't show.
void append(std::string& text, Date date) {
  fmt::format_to(std::back_inserter(text), "{:.6f}", date.seconds);
}
void append(std::string& text, const Path& path) {
  text += path.standardized().bytes();
}
void append(std::string& text, const std::string& value) {
  text += value;
}
void append(std::string& text, NamedEnumeration auto value) {
  text += rawValue(value);
}
// Declared ahead of the template below, which couldn't find it for an optional identity otherwise.
void append(std::string& text, const FileResourceIdentity& identity);

template <class T>
void append(std::string& text, const std::optional<T>& value) {
  if (!value) {
    text += '-';
    return;
  }
  append(text, *value);
}

/// An empty text differs from an absent one.
void appendMarked(std::string& text, const std::optional<std::string>& value) {
  // Absent gives "-", empty gives "+", and a text that is itself "-" gives "+-".
  if (value) text += '+';
  append(text, value);
}

void append(std::string& text, const FileResourceIdentity& identity) {
  appendMarked(text, identity.fileResourceIdentifier);
  appendMarked(text += groupSeparator, identity.volumeIdentifier);
  appendMarked(text += groupSeparator, identity.volumeName);
  append(text += groupSeparator, identity.isDirectory);
  append(text += groupSeparator, identity.fileSize);
  append(text += groupSeparator, identity.totalFileAllocatedSize);
  append(text += groupSeparator, identity.systemFileNumber);
  append(text += groupSeparator, identity.systemNumber);
  append(text += groupSeparator, identity.creationDate);
  append(text += groupSeparator, identity.modificationDate);
}

/// A line with the number of items and one with all of them.
void appendItems(std::string& text, const std::vector<CleanedItem>& items, auto appendItem) {
  // Two items give a line "2" and a line with both, parted by `recordSeparator`; none give "0" and
  // an empty line.
  append(text += '\n', static_cast<std::uint64_t>(items.size()));
  text += '\n';
  for (const CleanedItem& item : items) {
    if (&item != &items.front()) text += recordSeparator;
    appendItem(item);
  }
}

}  // namespace

// Sample paths and failure reasons are in neither digest, so they can change without breaking a
// link; the recorded items can't.
std::string CleanupAuditChainLink::entryDigestOf(const CleanupAuditEntry& entry,
                                                 const std::optional<std::string>& previousEntryDigest) {
  std::string text = entry.id.text();
  append(text += '\n', entry.occurredAt);
  append(text += '\n', entry.operation);
  append(text += '\n', entry.source);
  append(text += '\n', entry.mode);
  append(text += '\n', entry.requestedItemCount);
  append(text += '\n', entry.requestedBytes);
  append(text += '\n', entry.succeededItemCount);
  append(text += '\n', entry.failedItemCount);
  append(text += '\n', entry.affectedBytes);
  append(text += '\n', entry.wasCancelled);
  appendItems(text, entry.cleanedItems, [&](const CleanedItem& item) {
    append(text, item.candidate.url);
    append(text += unitSeparator, item.candidate.sizeBytes);
    append(text += unitSeparator, item.destinationURL);
  });
  append(text += '\n', previousEntryDigest);
  return sha256(text).hex();
}

std::string CleanupAuditChainLink::detailDigestOf(const CleanupAuditEntry& entry,
                                                  std::string_view entryDigest) {
  std::string text(detailFormat);
  (text += '\n') += entryDigest;
  append(text += '\n', entry.trigger);
  append(text += '\n', entry.isAffectedBytesLowerBound);
  appendItems(text, entry.cleanedItems, [&](const CleanedItem& item) {
    append(text, item.restoreSourceRootURL);
    append(text += unitSeparator, item.restoreSourceIdentity);
  });
  return sha256(text).hex();
}

std::vector<CleanupAuditEntry> CleanupAuditChainLink::rechain(std::vector<CleanupAuditEntry> entries) {
  std::optional<std::string> previousEntryDigest;
  // The list is newest first, so this starts at its end: each entry needs the new digest of the
  // older one. The oldest gets no previous digest.
  for (CleanupAuditEntry& entry : entries | std::views::reverse) {
    entry = std::move(entry).chained(previousEntryDigest);
    previousEntryDigest = entry.chainLink->entryDigest;
  }
  return entries;
}
