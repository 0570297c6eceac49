#include "TidewellUI/Session/TidewellDashboardLaunchRequest.h"

#include "foundation/Date.h"
#include "foundation/Uuid.h"

namespace TidewellDashboardLaunchRequestStore {

std::string save(TidewellDashboardLaunchDestination destination, Settings& settings,
                 std::optional<std::string> requestID) {
  const auto freshID = [] {
    return Json(Date::now().unixSeconds()).write().value() + "-" + Uuid::random().text();
  };
  const std::string id = requestID ? *std::move(requestID) : freshID();
  settings.set(destinationKey, rawValue(destination));
  settings.set(requestIDKey, id);
  return id;
}

std::optional<TidewellDashboardLaunchRequest> pending(Settings& settings) {
  const auto destination = settings.text(destinationKey);
  const auto id = settings.text(requestIDKey);
  if (!destination || !id || id->empty()) return std::nullopt;
  const auto known = fromRawValue<TidewellDashboardLaunchDestination>(*destination);
  if (!known) clear(settings);
  return TidewellDashboardLaunchRequest{known.value_or(TidewellDashboardLaunchDestination::dashboard), *id};
}

std::optional<TidewellDashboardLaunchDestination> consume(Settings& settings) {
  const auto request = pending(settings);
  clear(settings);
  return request ? std::optional(request->destination) : std::nullopt;
}

void clear(Settings& settings) {
  settings.remove(destinationKey);
  settings.remove(requestIDKey);
}

}  // namespace TidewellDashboardLaunchRequestStore
