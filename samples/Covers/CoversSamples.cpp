#include "samples/Covers/CoversSamples.h"

#include "TidewellUI/Covers/MacOnboardingCoverView.h"

std::vector<Sample> coversSamples() {
  using enum MacOnboardingCoverScene;
  const auto sample = [](const std::string& name, const MacOnboardingCoverPresentation& shown) {
    return Sample{"Cover, " + name,
                  [shown](AppLanguage language) { return MacOnboardingCoverView{shown, {language}, [] {}}; },
                  Size{1024, 700}};
  };
  return {sample("welcome", {{welcome, clean}, 0}), sample("clean", {{welcome, clean}, 1}),
          sample("agents", {{agents}, 0}), sample("history", {{history}, 0}),
          sample("settings", {{settings}, 0})};
}
