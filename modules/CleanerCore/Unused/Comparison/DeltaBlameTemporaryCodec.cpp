/*
 * Writes an envelope as JSON text and makes one again from such text. Both directions check the
 * codec's own maximum first and return the first failure as an error value. Decoding goes from
 * bytes to JSON to an unchecked record, and only the last step, the envelope's `make`, applies the
 * rules of a snapshot.
 */
#include "CleanerCore/Unused/Comparison/DeltaBlameTemporaryCodec.h"

namespace {

using CodecError = DeltaBlameTemporaryCodecError;

/// What an envelope is made from again. None of it has been checked.
struct StoredEnvelope {
  DeltaBlameSnapshotDraft draft = {};
  DeltaBlameLimits limits = {};

  static constexpr auto fields() {
    return recordFields(field("draft", &StoredEnvelope::draft), field("limits", &StoredEnvelope::limits));
  }
};

// The default limit itself is still accepted, 0 is not. The rejected maximum is reported with an
// actual size of 0, because no text has been measured yet.
std::optional<CodecError> faultOf(std::int64_t maximum) {
  if (maximum >= 1 && maximum <= DeltaBlameLimits().maximumEncodedStoreBytes) return std::nullopt;
  return CodecError{CodecError::invalidMaximumEncodedBytes, 0, maximum};
}

// Sizes count bytes, not characters. A text of exactly `maximum` bytes passes.
std::optional<CodecError> faultOf(std::string_view bytes, std::int64_t maximum) {
  if (bytes.empty()) return CodecError{CodecError::emptyPayload};
  const auto size = static_cast<std::int64_t>(bytes.size());
  if (size > maximum) return CodecError{CodecError::encodedPayloadTooLarge, size, maximum};
  return std::nullopt;
}

}  // namespace

std::expected<std::string, DeltaBlameTemporaryCodec::Error> DeltaBlameTemporaryCodec::encode(
    const DeltaBlameSnapshotDraftEnvelope& envelope) const {
  if (const auto fault = faultOf(maximumEncodedBytes)) return std::unexpected(*fault);
  auto text = toJson(envelope).write();
  if (!text) return std::unexpected(std::move(text.error()));
  // The size is known only once the text has been written, so this check has to come after it.
  if (const auto fault = faultOf(*text, maximumEncodedBytes)) return std::unexpected(*fault);
  return *std::move(text);
}

std::expected<DeltaBlameSnapshotDraftEnvelope, DeltaBlameTemporaryCodec::Error>
DeltaBlameTemporaryCodec::decode(std::string_view bytes) const {
  if (const auto fault = faultOf(maximumEncodedBytes)) return std::unexpected(*fault);
  // Comes before parsing, so that no work goes into a text that is too long.
  if (const auto fault = faultOf(bytes, maximumEncodedBytes)) return std::unexpected(*fault);
  const auto json = Json::parse(bytes);
  if (!json) return std::unexpected(json.error());
  auto stored = fromJson<StoredEnvelope>(*json);
  if (!stored) return std::unexpected(std::move(stored.error()));
  // Uses the limits stored with the draft, not default ones.
  auto envelope = DeltaBlameSnapshotDraftEnvelope::make(std::move(stored->draft), stored->limits);
  if (!envelope) return std::unexpected(std::move(envelope.error()));
  return *std::move(envelope);
}
