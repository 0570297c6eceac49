#include "TidewellUI/Page/PageScroll.h"

#include "views/Layout.h"
#include "views/Scroll.h"

View pageScroll(View content) {
  constexpr double reach = 16;
  return scroll(std::move(content) | padding({.horizontal = reach})) | padding({.horizontal = -reach});
}

View pageScrollToEdge(View content) {
  constexpr double margin = 24;  // Around each page.
  return pageScroll(std::move(content) | padding({.bottom = margin})) | padding({.bottom = -margin});
}

View centredOrScrolled(View content) {
  return firstThatFits(Axis::vertical, content | fill(), scroll(content | fillWidth()));
}
