#include "TidewellUI/Page/MessageLines.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

View MessageLines::body(ViewContext& context) const {
  if (lines.empty()) return {};
  const auto line = [](const std::string& words) { return text(words) | idealHeight(); };
  return vstack({.alignment = Alignment::leading, .spacing = 4}, forEach(lines, line)) | tidewellFont({14})
         | foreground(TidewellDesign::palette(context).ink);
}

Modifier announced(std::optional<std::string> message) {
  using Message = std::optional<std::string>;
  return onChange<Message>(std::move(message), [](const Message&, const Message& now) {
    if (now) announce(*now);
  });
}
