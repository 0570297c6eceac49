#pragma once

#include "foundation/Record.h"
#include "text/Texts.h"

/// A text that names something for the comparison of scans, without telling more than it has to. Texts that
/// look the same are equal, however they were typed.
///
/// Any text goes in. Whether snapshots accept it shows when an envelope is made.
template <class Meaning>
struct DeltaBlameValue {
  std::string rawValue = {};

  Json toJson() const { return rawValue; }
  static std::expected<DeltaBlameValue, JsonError> fromJson(const Json& json) {
    if (const std::string* text = json.text()) return DeltaBlameValue{*text};
    return record::expected("a text");
  }
  /// By the code points of the composed texts.
  std::weak_ordering operator<=>(const DeltaBlameValue& other) const {
    return compareComposed(rawValue, other.rawValue);
  }
  bool operator==(const DeltaBlameValue& other) const { return (*this <=> other) == 0; }
};

template <class Meaning>
struct std::hash<DeltaBlameValue<Meaning>> {
  size_t operator()(const DeltaBlameValue<Meaning>& value) const {
    return std::hash<std::string>{}(composed(value.rawValue));
  }
};

/// A root among those of its snapshot.
using DeltaBlameRootDescriptorID = DeltaBlameValue<struct DeltaBlameRootDescriptorMeaning>;
/// A root among all folders. The tokens of all that lies in it are derived from this one.
using DeltaBlameRootToken = DeltaBlameValue<struct DeltaBlameRootMeaning>;
/// All that matters about a root or about the rules of a scan, in one text.
using DeltaBlameFingerprint = DeltaBlameValue<struct DeltaBlameFingerprintMeaning>;
using DeltaBlameCategoryKey = DeltaBlameValue<struct DeltaBlameCategoryMeaning>;
/// A file or folder, wherever it lies in its root.
using DeltaBlameResourceToken = DeltaBlameValue<struct DeltaBlameResourceMeaning>;
/// A place in a root.
using DeltaBlamePathToken = DeltaBlameValue<struct DeltaBlamePathMeaning>;
/// Why a snapshot is not fully usable, in the words of whoever made it.
using DeltaBlameRejectionReason = DeltaBlameValue<struct DeltaBlameRejectionMeaning>;
using DeltaBlameText = DeltaBlameValue<struct DeltaBlameTextMeaning>;

/// A moment as snapshots store it. The same file gives the same number in a snapshot just made and in one
/// that was written and read again; a `Date` would lose a little on the way.
struct DeltaBlameDate {
  double millisecondsSince1970 = 0;

  static constexpr DeltaBlameDate of(Date date) { return {date.unixSeconds() * 1000}; }

  Json toJson() const { return millisecondsSince1970; }
  static std::expected<DeltaBlameDate, JsonError> fromJson(const Json& json) {
    if (const auto number = json.number()) return DeltaBlameDate{*number};
    return record::expected("a date");
  }
  bool operator==(const DeltaBlameDate&) const = default;
};

template <>
struct std::hash<DeltaBlameDate> {
  size_t operator()(DeltaBlameDate date) const { return std::hash<double>{}(date.millisecondsSince1970); }
};
