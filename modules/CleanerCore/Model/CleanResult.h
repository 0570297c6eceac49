#pragma once

#include <vector>

#include "CleanerCore/Model/CleanupCandidate.h"
#include "CleanerCore/Model/ItemReason.h"
#include "CleanerCore/Model/TrashItem.h"
#include "foundation/Numbers.h"

/// Something that a cleanup moved to the Trash or deleted.
struct CleanedItem {
  CleanupCandidate candidate = {};
  std::optional<Path> destinationURL = {};        ///< Where it lies in the Trash; absent when it was deleted.
  std::optional<Path> restoreSourceRootURL = {};  ///< The folder that holds it there.
  /// As it lies there: read right after the move, and again when a deletion has changed it.
  std::optional<FileResourceIdentity> restoreSourceIdentity = {};
  /// Whose the folder was that it came from. No file keeps this, since nothing that a file tells of is put
  /// back.
  std::optional<std::uint32_t> ownerOfOriginalFolder = {};
  /// It's what a deletion left that was stopped or failed. No file keeps this.
  bool isPartlyDeleted = false;

  bool wasMovedToTrash() const { return destinationURL.has_value(); }
  /// In the Trash, or where it was deleted.
  Path lastPlace() const { return destinationURL.value_or(candidate.url); }
  /// The same as something in the Trash, for what was moved there.
  TrashItem trashItem() const {
    return {.url = destinationURL->standardized(),
            .identity = restoreSourceIdentity.value_or(FileResourceIdentity()),
            .sizeBytes = isPartlyDeleted ? 0 : candidate.sizeBytes,
            .isSizeLowerBound = isPartlyDeleted || candidate.hasUnreadContent,
            .originalURL = candidate.url.standardized(),
            .isPartlyDeleted = isPartlyDeleted};
  }
  bool isRestoreAuthorized() const { return destinationURL && restoreSourceIdentity; }
  std::int64_t sizeBytes() const { return candidate.sizeBytes; }

  static constexpr auto fields() {
    return recordFields(field("candidate", &CleanedItem::candidate),
                        field("destinationURL", &CleanedItem::destinationURL),
                        field("restoreSourceRootURL", &CleanedItem::restoreSourceRootURL),
                        field("restoreSourceIdentity", &CleanedItem::restoreSourceIdentity));
  }
  bool operator==(const CleanedItem&) const = default;
};

/// Something that stayed where it was, whole unless the reason says that a part of it was deleted.
struct FailedCleanItem {
  CleanupCandidate candidate = {};
  std::string reason = {};  ///< The message of the error that stopped it, for the history.
  ItemCause cause = {};

  static constexpr auto fields() {
    return recordFields(field("candidate", &FailedCleanItem::candidate),
                        field("reason", &FailedCleanItem::reason));
  }
  bool operator==(const FailedCleanItem&) const = default;
};

/// What a cleanup did, in the order in which it was done.
struct CleanResult {
  std::vector<CleanedItem> cleanedItems = {};
  std::vector<FailedCleanItem> failedItems = {};
  std::vector<CleanupCandidate> goneItems = {};  ///< They weren't there any more. No file keeps them.
  bool wasCancelled = false;                     ///< It ended early; the lists hold what was handled before.

  std::int64_t cleanedBytes() const { return saturatingTotal(cleanedItems, &CleanedItem::sizeBytes); }

  static constexpr auto fields() {
    return recordFields(field("cleanedItems", &CleanResult::cleanedItems),
                        field("failedItems", &CleanResult::failedItems),
                        field("wasCancelled", &CleanResult::wasCancelled));
  }
  bool operator==(const CleanResult&) const = default;
};
