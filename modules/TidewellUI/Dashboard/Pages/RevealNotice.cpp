#include "TidewellUI/Dashboard/Pages/RevealNotice.h"

#include "TidewellUI/Page/FinderRevealNoticeView.h"
#include "views/Views.h"

View RevealNotice::body(ViewContext& context) const {
  context.observe(*state);
  return when(*state->finderRevealNotice, [&](const FinderRevealNotice& shown) {
    return FinderRevealNoticeView{shown, copy, [state = state] { state->finderRevealNotice = std::nullopt; }};
  });
}
