#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "TidewellUI/Covers/MacOnboardingCoverScene.h"
#include "TidewellUI/Session/MacDashboardSection.h"

/// The covers that the user has put aside, as the settings keep them. Names that this version doesn't know
/// stay as they are.
struct OnboardingCoversSeen {
  static constexpr std::string_view storageKey = "tidewell.onboardingCovers.seen.v1";

  std::set<MacOnboardingCoverScene> scenes = {};
  std::vector<std::string> unknownNames = {};

  static OnboardingCoversSeen parse(std::string_view list);
  std::string text() const;

  bool operator==(const OnboardingCoversSeen&) const = default;
};

/// The covers of one run, and the one that is shown.
struct MacOnboardingCoverPresentation {
  std::vector<MacOnboardingCoverScene> pages = {};  ///< Those that were passed stay until the run ends.
  size_t pageIndex = 0;

  /// Null when nothing is covered.
  const MacOnboardingCoverScene* current() const {
    return pageIndex < pages.size() ? &pages[pageIndex] : nullptr;
  }
  bool hasNext() const { return pageIndex + 1 < pages.size(); }

  /// Begins a run, or goes on with more covers than planned.
  void merge(const std::vector<MacOnboardingCoverScene>& scenes);
  void advance();

  bool operator==(const MacOnboardingCoverPresentation&) const = default;
};

/// Which sections have something to introduce now.
struct OnboardingCoverOccasions {
  bool hasAgents = false;
  bool isAutoCleanOff = false;  ///< It could be on.
};
/// What to show when the section opens.
std::vector<MacOnboardingCoverScene> unseenCovers(MacDashboardSection section,
                                                  const OnboardingCoversSeen& seen,
                                                  OnboardingCoverOccasions occasions);
