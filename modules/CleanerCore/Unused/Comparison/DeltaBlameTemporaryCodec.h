#pragma once

#include "CleanerCore/Unused/Comparison/DeltaBlameSnapshotDraftEnvelope.h"

struct DeltaBlameTemporaryCodecError {
  enum class Kind {
    invalidMaximumEncodedBytes,  ///< With the codec's maximum.
    encodedPayloadTooLarge,      ///< With both numbers.
    emptyPayload,
  };
  using enum Kind;

  Kind kind;
  std::int64_t actual = 0;
  std::int64_t maximum = 0;

  bool operator==(const DeltaBlameTemporaryCodecError&) const = default;
};

/// Turns envelopes into compact JSON and back. What it reads keeps all rules of an envelope, wherever the
/// bytes came from.
struct DeltaBlameTemporaryCodec {
  using Error = std::variant<DeltaBlameTemporaryCodecError, JsonError, DeltaBlameValidationError>;

  /// From 1 to the default of `DeltaBlameLimits::maximumEncodedStoreBytes`. Longer texts are neither read
  /// nor written.
  std::int64_t maximumEncodedBytes = DeltaBlameLimits().maximumEncodedStoreBytes;

  std::expected<std::string, Error> encode(const DeltaBlameSnapshotDraftEnvelope& envelope) const;
  std::expected<DeltaBlameSnapshotDraftEnvelope, Error> decode(std::string_view bytes) const;
};
