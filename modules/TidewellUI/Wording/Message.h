#pragma once

#include <functional>
#include <optional>

#include "TidewellUI/Wording/TidewellCopy.h"

/// Something that a model has to tell people. It's put into words whenever it is shown, so it's always in the
/// language of the moment.
class Message {
 public:
  using Words = std::function<std::string(const TidewellCopy&)>;
  Message(Words words) : words_(std::move(words)) {}

  std::string in(const TidewellCopy& copy) const { return words_(copy); }

  bool operator==(const Message& other) const {
    const TidewellCopy english = {AppLanguage::english};
    return in(english) == other.in(english);
  }

 private:
  Words words_;
};

inline std::optional<std::string> wordsOf(const std::optional<Message>& message, const TidewellCopy& copy) {
  return message ? std::optional(message->in(copy)) : std::nullopt;
}
