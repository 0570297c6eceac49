/*
 * Turns an OrderedJSON tree into text, and into nothing once the text would pass a byte limit. The
 * open containers sit on a stack instead of in recursive calls: begin starts a value and pushes a
 * container with content, and each writeNextItem call then handles one item or the closing bracket
 * of the topmost one. Strings, keys and numbers are copied as stored, so they must already be
 * escaped; escapedStringText produces that form.
 */
#include "AgentSpaceNotice/Connector/OrderedJSON.h"

/// Lays a value out, a container on the stack for each level that is open.
class OrderedJSONWriter {
 public:
  OrderedJSONWriter(const OrderedJSON::Style& style, size_t limit) : style_(style), limit_(limit) {}

  std::optional<std::string> write(const OrderedJSON& root) {
    begin(root);
    while (!open_.empty() && !isFull_) writeNextItem();
    // The final newline counts towards the limit too.
    if (style_.endsWithNewline) add(style_.newline);
    if (isFull_) return std::nullopt;
    return std::move(text_);
  }

 private:
  struct OpenContainer {
    const OrderedJSON::Object* members;  ///< One of the two.
    const OrderedJSON::Array* elements;
    size_t next = 0;

    size_t size() const { return members ? members->size() : elements->size(); }
  };

  /// Writes a plain value whole, and of a container with content the opening bracket.
  void begin(const OrderedJSON& value) {
    if (const auto* members = value.object()) {
      add(members->empty() ? "{}" : "{");
      if (!members->empty()) open_.push_back({members, nullptr});
    } else if (const auto* elements = value.array()) {
      add(elements->empty() ? "[]" : "[");
      if (!elements->empty()) open_.push_back({nullptr, elements});
    } else if (const auto* string = std::get_if<OrderedJSON::RawString>(&value.value_)) {
      add("\"");
      add(string->text);
      add("\"");
    } else if (const auto* number = std::get_if<OrderedJSON::RawNumber>(&value.value_)) {
      add(number->text);
    } else if (const auto* flag = std::get_if<bool>(&value.value_)) {
      add(*flag ? "true" : "false");
    } else {
      add("null");
    }
  }

  void writeNextItem() {
    // This reference dies with pop_back, and perhaps with the push_back inside begin, so nothing
    // may use it after either.
    OpenContainer& container = open_.back();
    const size_t index = container.next++;
    if (index == container.size()) {
      const char* bracket = container.members ? "}" : "]";
      // Popped before startLine, so that the closing bracket is indented one level less than the
      // items.
      open_.pop_back();
      startLine();
      add(bracket);
      return;
    }
    if (index > 0) add(",");
    startLine();
    if (!container.members) return begin((*container.elements)[index]);
    const OrderedJSON::Member& member = (*container.members)[index];
    add("\"");
    add(member.rawKey);
    add("\": ");
    begin(member.value);
  }

  void startLine() {
    add(style_.newline);
    for (size_t depth = 0; depth < open_.size(); ++depth) add(style_.indent);
  }

  void add(std::string_view piece) {
    // The text never outgrows the limit, so the subtraction can't wrap. With a limit of 5 and 4
    // bytes written, a piece of 2 sets the flag. It stays set, or a shorter piece could follow
    // after a gap.
    isFull_ = isFull_ || piece.size() > limit_ - text_.size();
    if (!isFull_) text_ += piece;
  }

  const OrderedJSON::Style& style_;
  const size_t limit_;
  std::string text_;
  bool isFull_ = false;
  std::vector<OpenContainer> open_;
};

std::optional<std::string> OrderedJSON::serialized(const Style& style, size_t limit) const {
  return OrderedJSONWriter(style, limit).write(*this);
}

std::string OrderedJSON::escapedStringText(std::string_view text) {
  constexpr std::string_view meanings = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt", digits = "0123456789abcdef";
  std::string escaped;
  escaped.reserve(text.size());
  for (const char character : text) {
    const auto byte = static_cast<unsigned char>(character);
    // Both strings run in parallel: a line feed is at index 4 of `meanings`, and `letters` has n
    // there.
    if (const size_t known = meanings.find(character); known != std::string_view::npos) {
      escaped += {'\\', letters[known]};
    } else if (byte < 0x20) {
      escaped += {'\\', 'u', '0', '0', digits[byte >> 4], digits[byte & 15]};
    } else {
      escaped += character;
    }
  }
  return escaped;
}
