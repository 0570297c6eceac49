#include "TidewellUI/Page/PageScroll.h"

#include "views/Layout.h"
#include "views/Scroll.h"

View pageScroll(View content) {
  constexpr double reach = 16;
  return scroll(std::move(content) | padding({.horizontal = reach})) | padding({.horizontal = -reach});
}
