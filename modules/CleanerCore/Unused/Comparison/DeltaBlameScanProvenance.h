#pragma once

#include "CleanerCore/Unused/Comparison/DeltaBlameLimits.h"
#include "CleanerCore/Unused/Comparison/DeltaBlameValue.h"

/// One folder that a scan was told to look through. Two snapshots are compared in it only when they
/// describe it alike in every field.
struct DeltaBlameNormalizedRootDescriptor {
  std::int64_t schemaVersion = DeltaBlameContract::schemaVersion;
  DeltaBlameRootDescriptorID id = {};
  DeltaBlameRootToken rootToken = {};
  DeltaBlameFingerprint fingerprint = {};
  std::uint32_t multiplicityOrdinal = 0;  ///< Chosen by whoever describes the root.

  static constexpr auto fields() {
    using Descriptor = DeltaBlameNormalizedRootDescriptor;
    return recordFields(field("schemaVersion", &Descriptor::schemaVersion), field("id", &Descriptor::id),
                        field("rootToken", &Descriptor::rootToken),
                        field("fingerprint", &Descriptor::fingerprint),
                        field("multiplicityOrdinal", &Descriptor::multiplicityOrdinal));
  }
  bool operator==(const DeltaBlameNormalizedRootDescriptor&) const = default;
};

/// The fingerprints of all roots, in the order of their texts.
struct DeltaBlameRootSetFingerprint {
  std::int64_t schemaVersion = DeltaBlameContract::schemaVersion;
  std::vector<DeltaBlameFingerprint> components = {};

  /// Takes the components in any order.
  static DeltaBlameRootSetFingerprint make(DeltaBlameRootSetFingerprint fields);

  static constexpr auto fields() {
    return recordFields(field("schemaVersion", &DeltaBlameRootSetFingerprint::schemaVersion),
                        field("components", &DeltaBlameRootSetFingerprint::components));
  }
  bool operator==(const DeltaBlameRootSetFingerprint&) const = default;
};

/// How the scan of one root ended.
enum class DeltaBlameRootOutcomeKind {
  complete,
  policyExcludedButComplete,
  missing,
  accessDenied,
  enumerationFailed,
  cancelled,
};
constexpr auto enumNames(DeltaBlameRootOutcomeKind) {
  return caseNames("complete", "policyExcludedButComplete", "missing", "accessDenied", "enumerationFailed",
                   "cancelled");
}

struct DeltaBlameRootOutcome {
  DeltaBlameRootDescriptorID rootDescriptorID = {};
  DeltaBlameRootOutcomeKind kind = {};

  static constexpr auto fields() {
    return recordFields(field("rootDescriptorID", &DeltaBlameRootOutcome::rootDescriptorID),
                        field("kind", &DeltaBlameRootOutcome::kind));
  }
  bool operator==(const DeltaBlameRootOutcome&) const = default;
};

/// What a finished scan says about itself.
struct ScanCompletionMetadataDraft {
  Uuid scanRunID = {};
  std::int64_t schemaVersion = DeltaBlameContract::schemaVersion;
  std::vector<DeltaBlameNormalizedRootDescriptor> rootDescriptors = {};
  DeltaBlameText scanModeIdentifier = {};
  DeltaBlameText policyRevision = {};

  static constexpr auto fields() {
    return recordFields(field("scanRunID", &ScanCompletionMetadataDraft::scanRunID),
                        field("schemaVersion", &ScanCompletionMetadataDraft::schemaVersion),
                        field("rootDescriptors", &ScanCompletionMetadataDraft::rootDescriptors),
                        field("scanModeIdentifier", &ScanCompletionMetadataDraft::scanModeIdentifier),
                        field("policyRevision", &ScanCompletionMetadataDraft::policyRevision));
  }
  bool operator==(const ScanCompletionMetadataDraft&) const = default;
};

/// What became of a scan as a whole.
enum class DeltaBlameScanDisposition { accepted, cancelled, superseded };
constexpr auto enumNames(DeltaBlameScanDisposition) {
  return caseNames("accepted", "cancelled", "superseded");
}

/// Which scan a snapshot comes from, and by which rules it was made.
struct DeltaBlameScanProvenance {
  ScanCompletionMetadataDraft completionMetadata = {};
  DeltaBlameFingerprint policyFingerprint = {};
  DeltaBlameRootSetFingerprint rootSetFingerprint = {};
  std::vector<DeltaBlameRootOutcome> rootOutcomes = {};
  DeltaBlameScanDisposition disposition = {};

  static constexpr auto fields() {
    return recordFields(field("completionMetadata", &DeltaBlameScanProvenance::completionMetadata),
                        field("policyFingerprint", &DeltaBlameScanProvenance::policyFingerprint),
                        field("rootSetFingerprint", &DeltaBlameScanProvenance::rootSetFingerprint),
                        field("rootOutcomes", &DeltaBlameScanProvenance::rootOutcomes),
                        field("disposition", &DeltaBlameScanProvenance::disposition));
  }
  bool operator==(const DeltaBlameScanProvenance&) const = default;
};
