#include "TidewellUI/Page/PageColumn.h"

#include "views/Layout.h"

View inPageColumn(View content) {
  return std::move(content) | frame({.maxWidth = pageColumnWidth, .alignment = Alignment::leading})
         | fillWidth();
}
