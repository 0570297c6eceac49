/*
 * Decides the edition from two facts, the sandbox's environment variable and a text in the
 * bundle's property list. Either one alone can rule the direct edition out.
 */
#include "TidewellUI/Session/MacDistributionRuntime.h"

#include <cstdlib>

#include "propertylist/Bundle.h"
#include "text/Texts.h"

namespace MacDistributionRuntime {

namespace {

std::optional<std::string> distributionChannel() {
  const PropertyList info = Bundle::main().info();
  const PropertyList* channel = info.member("TidewellDistributionChannel");
  return channel && channel->text() ? std::optional(*channel->text()) : std::nullopt;
}

}  // namespace

bool isDeveloperID() {
  return isDeveloperID(isSandboxed(), distributionChannel());
}

bool isDeveloperID(std::optional<bool> appSandboxEntitlement,
                   const std::optional<std::string>& distributionChannel) {
  // Not knowing counts as sandboxed, and a missing channel as the other edition.
  if (appSandboxEntitlement.value_or(true) || !distributionChannel) return false;
  // Case and outer blanks don't matter: " DeveloperID " matches too.
  return lowercased(trimmed(*distributionChannel)) == "developerid";
}

bool isSandboxed() {
  return std::getenv("APP_SANDBOX_CONTAINER_ID") != nullptr;
}

}  // namespace MacDistributionRuntime
