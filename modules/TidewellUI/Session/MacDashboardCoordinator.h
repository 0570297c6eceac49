#pragma once

#include <optional>

#include "TidewellUI/Session/MacDashboardSection.h"
#include "TidewellUI/Session/TidewellDashboardLaunchRequest.h"
#include "TidewellUI/Wording/MacCheckDetailRoute.h"
#include "foundation/Observable.h"

/// Where the user is in the dashboard. All of its windows show the same place.
class MacDashboardCoordinator : public Observable {
 public:
  /// Launch requests are taken from `settings`.
  explicit MacDashboardCoordinator(Settings& settings = Settings::standard()) : settings_(settings) {}

  Published<MacDashboardSection> selectedSection{this, MacDashboardSection::dashboard};
  /// The page that covers the Clean section, if one does.
  Published<std::optional<MacCheckDetailRoute>> checkDetail{this};
  /// Until the program ends, the user doesn't want to hear of it again.
  Published<bool> isFullDiskAccessIntroSkipped{this, false};

  /// Goes to the section itself, also when a page covers it.
  void select(MacDashboardSection section);
  void openCheckDetail(const MacCheckDetailRoute& route);
  void closeCheckDetail();
  void skipFullDiskAccessIntro();

  // These also drop a launch request, which would lead elsewhere.
  void showDashboard();
  void showSettings();

  /// What another part of the program asked for while no window stood. Each request is handed out once.
  std::optional<TidewellDashboardLaunchDestination> takePendingLaunchDestination();

 private:
  Settings& settings_;
};
