/*
 * Moves the dashboard between its sections and the detail page that can cover the first of them.
 * Both are published values, and the setters here write them mostly on a real change.
 */
#include "TidewellUI/Session/MacDashboardCoordinator.h"

void MacDashboardCoordinator::select(MacDashboardSection section) {
  closeCheckDetail();
  if (*selectedSection != section) selectedSection = section;
}

void MacDashboardCoordinator::openCheckDetail(const MacCheckDetailRoute& route) {
  // `select` isn't used here, since it would first close a detail page that is about to be
  // replaced.
  if (*selectedSection != MacDashboardSection::dashboard) selectedSection = MacDashboardSection::dashboard;
  checkDetail = route;
}

void MacDashboardCoordinator::closeCheckDetail() {
  if (*checkDetail) checkDetail = std::nullopt;
}

void MacDashboardCoordinator::skipFullDiskAccessIntro() {
  if (!*isFullDiskAccessIntroSkipped) isFullDiskAccessIntroSkipped = true;
}

void MacDashboardCoordinator::showDashboard() {
  // The request goes first, so that `takePendingLaunchDestination` can't lead away again.
  TidewellDashboardLaunchRequestStore::clear(settings_);
  select(MacDashboardSection::dashboard);
}

void MacDashboardCoordinator::showSettings() {
  TidewellDashboardLaunchRequestStore::clear(settings_);
  select(MacDashboardSection::settings);
}

std::optional<TidewellDashboardLaunchDestination> MacDashboardCoordinator::takePendingLaunchDestination() {
  return TidewellDashboardLaunchRequestStore::consume(settings_);
}
