#include "TidewellUI/Page/TimedText.h"

#include "views/Views.h"

View timedText(const std::string& words, const std::optional<std::string>& exactTime) {
  const View line = text(words) | idealHeight();
  if (!exactTime) return line;
  return line | tooltip(*exactTime)
         | accessibility({.children = Accessibility::Children::ignored, .label = words + ", " + *exactTime});
}
