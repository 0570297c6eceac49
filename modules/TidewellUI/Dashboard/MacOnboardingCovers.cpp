#include "TidewellUI/Dashboard/MacOnboardingCovers.h"

void MacOnboardingCovers::open(MacDashboardSection section) {
  const auto scenes = unseenCovers(section, seen(), occasions_());
  if (!scenes.empty()) presentation.edit().merge(scenes);
}

void MacOnboardingCovers::advance() {
  const MacOnboardingCoverScene* shown = presentation->current();
  if (!shown) return;
  OnboardingCoversSeen now = seen();
  now.scenes.insert(*shown);
  presentation.edit().advance();
  settings_.set(OnboardingCoversSeen::storageKey, now.text());
}

OnboardingCoversSeen MacOnboardingCovers::seen() const {
  return OnboardingCoversSeen::parse(settings_.text(OnboardingCoversSeen::storageKey).value_or(""));
}
