#include "AgentSpaceNotice/Notice/Paragraphs.h"

#include <fmt/format.h>

std::string joinParagraphs(const std::vector<Lines>& paragraphs) {
  Lines texts;
  for (const Lines& lines : paragraphs) texts.push_back(fmt::format("{}", fmt::join(lines, "\n")));
  return fmt::format("{}", fmt::join(texts, "\n\n"));
}
