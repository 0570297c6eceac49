#include <bit>

#include "foundation/Utf8.h"
#include "propertylist/Readers.h"

namespace {

/// Several places may refer to one object, so a few hundred bytes can unfold to any size.
constexpr size_t largestContent = 64 << 20;
/// About what a value takes in memory together with its place in a dictionary.
constexpr size_t valueSize = 256;

std::uint64_t bigEndian(std::string_view bytes) {
  std::uint64_t number = 0;
  for (unsigned char byte : bytes) number = number << 8 | byte;
  return number;
}

std::string utf8FromUtf16(std::string_view bytes) {
  std::string text;
  for (size_t at = 0; at < bytes.size(); at += 2) {
    char32_t unit = bigEndian(bytes.substr(at, 2));
    const char32_t next = at + 4 <= bytes.size() ? bigEndian(bytes.substr(at + 2, 2)) : 0;
    if (unit >= 0xD800 && unit < 0xDC00 && next >= 0xDC00 && next < 0xE000) {
      unit = 0x10000 + ((unit - 0xD800) << 10) + (next - 0xDC00);
      at += 2;
    }
    const bool isLoneSurrogate = unit >= 0xD800 && unit < 0xE000;
    appendUtf8(text, isLoneSurrogate ? 0xFFFD : unit);
  }
  return text;
}

/// The bytes of an object from its marker on, taken piece by piece.
class Cursor {
 public:
  explicit Cursor(std::string_view rest) : rest_(rest) {}

  std::optional<std::string_view> take(std::uint64_t count) {
    if (count > rest_.size()) return std::nullopt;
    const std::string_view taken = rest_.substr(0, count);
    rest_.remove_prefix(count);
    return taken;
  }

  std::optional<std::uint64_t> takeNumber(std::uint64_t size) {
    const auto bytes = take(size);
    return bytes ? std::optional(bigEndian(*bytes)) : std::nullopt;
  }

  /// How many units follow, as the marker's `low` half says or an integer after it.
  std::optional<std::uint64_t> takeCount(unsigned low) {
    if (low != 15) return low;
    const auto marker = takeNumber(1);
    if (!marker || *marker >> 4 != 1 || *marker > 0x13) return std::nullopt;
    return takeNumber(1u << (*marker & 15));
  }

  /// `count` units of `size` bytes each.
  std::optional<std::string_view> takeUnits(std::optional<std::uint64_t> count, size_t size) {
    if (!count || *count > rest_.size() / size) return std::nullopt;
    return take(*count * size);
  }

 private:
  std::string_view rest_;
};

/// The file ends in a table of where each object starts, and a trailer that describes the table.
class BinaryReader {
 public:
  explicit BinaryReader(std::string_view bytes) : bytes_(bytes) {}

  std::optional<PropertyList> read() {
    constexpr size_t headerSize = 8, trailerSize = 32;
    if (bytes_.size() < headerSize + trailerSize) return std::nullopt;
    const size_t tableEnd = bytes_.size() - trailerSize;
    const std::string_view trailer = bytes_.substr(tableEnd);
    offsetSize_ = bigEndian(trailer.substr(6, 1));
    referenceSize_ = bigEndian(trailer.substr(7, 1));
    const std::uint64_t count = bigEndian(trailer.substr(8, 8));
    const std::uint64_t top = bigEndian(trailer.substr(16, 8));
    const std::uint64_t table = bigEndian(trailer.substr(24, 8));
    if (offsetSize_ < 1 || offsetSize_ > 8 || referenceSize_ < 1 || referenceSize_ > 8) return std::nullopt;
    if (table > tableEnd || count > (tableEnd - table) / offsetSize_) return std::nullopt;
    objects_ = bytes_.substr(0, table);
    offsets_ = bytes_.substr(table, count * offsetSize_);
    return object(top, 0);
  }

 private:
  std::optional<PropertyList> object(std::uint64_t index, int depth) {
    if (index >= offsets_.size() / offsetSize_ || depth > deepestPropertyList) return std::nullopt;
    const std::uint64_t offset = bigEndian(offsets_.substr(index * offsetSize_, offsetSize_));
    if (offset >= objects_.size() || !spend(valueSize)) return std::nullopt;

    Cursor cursor(objects_.substr(offset));
    const auto marker = static_cast<unsigned>(*cursor.takeNumber(1));
    const unsigned low = marker & 15;
    switch (marker >> 4) {
      case 0x0:
        return simple(low);
      case 0x1:
        return integer(cursor, low);
      case 0x2:
        return real(cursor, low);
      case 0x3:
        return date(cursor);
      case 0x4:
        return bytes(cursor.takeUnits(cursor.takeCount(low), 1),
                     [](auto it) { return Data{std::string(it)}; });
      case 0x5:
        return bytes(cursor.takeUnits(cursor.takeCount(low), 1), validUtf8);
      case 0x6:
        return bytes(cursor.takeUnits(cursor.takeCount(low), 2), utf8FromUtf16);
      case 0x8:
        return PropertyList();  // A reference within an archive of objects.
      case 0xA:
        return array(cursor, low, depth);
      case 0xD:
        return dictionary(cursor, low, depth);
      default:
        return std::nullopt;
    }
  }

  static std::optional<PropertyList> simple(unsigned low) {
    switch (low) {
      case 0x0:
        return PropertyList();
      case 0x8:
        return PropertyList(false);
      case 0x9:
        return PropertyList(true);
      default:
        return std::nullopt;
    }
  }

  static std::optional<PropertyList> integer(Cursor cursor, unsigned low) {
    if (low > 4) return std::nullopt;
    const auto upperHalf = low == 4 ? cursor.takeNumber(8) : 0;
    const auto number = cursor.takeNumber(low == 4 ? 8 : 1u << low);
    if (!upperHalf || !number) return std::nullopt;
    const auto value = static_cast<std::int64_t>(*number);
    // Sixteen bytes are for numbers beyond the signed range; they have no kind here.
    if (low == 4 && *upperHalf != (value < 0 ? ~std::uint64_t{0} : 0)) return PropertyList();
    return PropertyList(value);
  }

  static std::optional<PropertyList> real(Cursor cursor, unsigned low) {
    const auto number = low == 2 || low == 3 ? cursor.takeNumber(1u << low) : std::nullopt;
    if (!number) return std::nullopt;
    if (low == 2) return PropertyList(double{std::bit_cast<float>(static_cast<std::uint32_t>(*number))});
    return PropertyList(std::bit_cast<double>(*number));
  }

  static std::optional<PropertyList> date(Cursor cursor) {
    const auto number = cursor.takeNumber(8);
    return number ? std::optional(PropertyList(Date{std::bit_cast<double>(*number)})) : std::nullopt;
  }

  template <class Make>
  std::optional<PropertyList> bytes(std::optional<std::string_view> content, Make make) {
    if (!content || !spend(content->size())) return std::nullopt;
    return PropertyList(make(*content));
  }

  std::optional<PropertyList> array(Cursor cursor, unsigned low, int depth) {
    const auto references = cursor.takeUnits(cursor.takeCount(low), referenceSize_);
    if (!references) return std::nullopt;
    PropertyList::Array elements;
    for (size_t at = 0; at < references->size(); at += referenceSize_) {
      auto element = object(bigEndian(references->substr(at, referenceSize_)), depth + 1);
      if (!element) return std::nullopt;
      elements.push_back(*std::move(element));
    }
    return PropertyList(std::move(elements));
  }

  /// All references to keys come first, then those to the values.
  std::optional<PropertyList> dictionary(Cursor cursor, unsigned low, int depth) {
    const auto count = cursor.takeCount(low);
    const auto keys = cursor.takeUnits(count, referenceSize_);
    const auto values = cursor.takeUnits(count, referenceSize_);
    if (!keys || !values) return std::nullopt;
    PropertyList::Dictionary members;
    for (size_t at = 0; at < keys->size(); at += referenceSize_) {
      const auto key = object(bigEndian(keys->substr(at, referenceSize_)), depth + 1);
      auto value = object(bigEndian(values->substr(at, referenceSize_)), depth + 1);
      if (!key || !key->text() || !value) return std::nullopt;
      members.insert_or_assign(*key->text(), *std::move(value));
    }
    return PropertyList(std::move(members));
  }

  bool spend(size_t size) {
    spent_ += size;
    return spent_ <= largestContent;
  }

  std::string_view bytes_, objects_, offsets_;
  size_t offsetSize_ = 0, referenceSize_ = 0, spent_ = 0;
};

}  // namespace

std::optional<PropertyList> readBinaryPropertyList(std::string_view bytes) {
  return BinaryReader(bytes).read();
}
