#include "AgentSpaceNotice/Notice/NoticeMessage.h"

#include <algorithm>

std::string NoticeMessage::gigabytes(std::int64_t bytes) {
  const std::int64_t tenth = 100'000'000, known = std::max<std::int64_t>(bytes, 0);
  const std::int64_t tenths = known / tenth + (known % tenth >= tenth / 2 ? 1 : 0);
  if (tenths == 0 && known > 0) return "less than 0.1 GB";
  const std::string whole = std::to_string(tenths / 10);
  return tenths % 10 == 0 ? whole + " GB" : whole + "." + std::to_string(tenths % 10) + " GB";
}
