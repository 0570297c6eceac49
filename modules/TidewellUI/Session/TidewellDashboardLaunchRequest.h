#pragma once

#include <optional>
#include <string>

#include "foundation/Settings.h"

/// The pages that somebody can ask the dashboard for before it has a window.
enum class TidewellDashboardLaunchDestination { dashboard, cleanupReview };
constexpr auto enumNames(TidewellDashboardLaunchDestination) {
  return caseNames("dashboard", "cleanupReview");
}

struct TidewellDashboardLaunchRequest {
  TidewellDashboardLaunchDestination destination = {};
  std::string requestID = {};  ///< Another one each time, so that asking twice is seen twice.

  bool operator==(const TidewellDashboardLaunchRequest&) const = default;
};

/// Hands such a request over through the settings. Of its two keys the id is written last: whoever watches
/// them has the whole request a turn later.
namespace TidewellDashboardLaunchRequestStore {

inline constexpr std::string_view destinationKey = "tidewell.dashboardLaunch.destination";
inline constexpr std::string_view requestIDKey = "tidewell.dashboardLaunch.requestID";

/// Gives back the id, which is a new one unless it's given.
std::string save(TidewellDashboardLaunchDestination destination, Settings& settings,
                 std::optional<std::string> requestID = {});
/// Leaves the request there. One for a page that doesn't exist is for the dashboard, and is taken.
std::optional<TidewellDashboardLaunchRequest> pending(Settings& settings);
/// Takes the request, even an incomplete one.
std::optional<TidewellDashboardLaunchDestination> consume(Settings& settings);
void clear(Settings& settings);

}  // namespace TidewellDashboardLaunchRequestStore
