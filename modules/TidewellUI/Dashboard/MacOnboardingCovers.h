#pragma once

#include "TidewellUI/Covers/MacOnboardingCoverKeyGuard.h"
#include "TidewellUI/Covers/MacOnboardingCoverPresentation.h"
#include "foundation/Observable.h"
#include "foundation/Settings.h"

/// Introduces each part of the dashboard once, when the user first comes there.
class MacOnboardingCovers : public Observable {
 public:
  explicit MacOnboardingCovers(std::function<OnboardingCoverOccasions()> occasions,
                               Settings& settings = Settings::standard())
      : occasions_(std::move(occasions)), settings_(settings) {}

  Published<MacOnboardingCoverPresentation> presentation{this};

  void open(MacDashboardSection section);
  /// The user has read the cover that is shown. It never comes back.
  void advance();
  /// Whether the key must not reach what lies behind a cover.
  bool swallows(const KeyPress& press) { return keyGuard_.swallows(press, presentation->current()); }

 private:
  OnboardingCoversSeen seen() const;

  std::function<OnboardingCoverOccasions()> occasions_;
  Settings& settings_;
  MacOnboardingCoverKeyGuard keyGuard_;
};
