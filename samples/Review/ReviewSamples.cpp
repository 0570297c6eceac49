#include "samples/Review/ReviewSamples.h"

#include "TidewellUI/Review/CleanupPreviewPanel.h"
#include "samples/Session/SampleCheck.h"

std::vector<Sample> reviewSamples() {
  return {
      {"Preview of a move",
       [](AppLanguage language) {
         return CleanupPreviewPanel{CleanupSelectionPreview::of(SampleCheck::report().candidates),
                                    {language}};
       }},
      {"Preview of nothing", [](AppLanguage language) { return CleanupPreviewPanel{.copy = {language}}; }}};
}
