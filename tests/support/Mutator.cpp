#include "testsupport/Mutator.h"

#include <algorithm>
#include <cstdlib>

size_t Mutator::rounds(size_t usual) {
  const char* rounds = std::getenv("FUZZ_ROUNDS");
  return rounds ? std::strtoull(rounds, nullptr, 10) : usual;
}

std::string Mutator::damaged(std::string text) {
  for (size_t count = 1 + below(4); count > 0; --count) damageOnce(text);
  return text;
}

void Mutator::damageOnce(std::string& text) {
  const size_t at = below(text.size() + 1), length = std::min(below(20), text.size() - at);
  switch (below(6)) {
    case 0:
      text.insert(at, 1, static_cast<char>(below(256)));
      return;
    case 1:
      text.erase(at, length);
      return;
    case 2:
      text.insert(below(text.size() + 1), text.substr(at, length));
      return;
    case 3:
      if (!words_.empty()) text.replace(at, below(2) * length, words_[below(words_.size())]);
      return;
    case 4:
      if (at < text.size()) text[at] = static_cast<char>(text[at] ^ 1 << below(8));
      return;
    default: {
      // A whole line: what is left often still reads well.
      const size_t start = text.rfind('\n', at) + 1, end = std::min(text.find('\n', at), text.size() - 1) + 1;
      const std::string line = start < end ? text.substr(start, end - start) : "";
      if (below(2) == 0) text.erase(start, line.size());
      if (below(2) == 0) text.insert(text.rfind('\n', below(text.size() + 1)) + 1, line);
    }
  }
}
