#include "TidewellUI/Session/MacDistributionRuntime.h"

#include <atomic>
#include <cstdlib>

#include "propertylist/Bundle.h"
#include "text/Texts.h"

namespace MacDistributionRuntime {

namespace {

enum class Pretence { none, developerID, sandboxed };
std::atomic<Pretence> pretence = Pretence::none;

std::optional<std::string> distributionChannel() {
  const PropertyList info = Bundle::main().info();
  const PropertyList* channel = info.member("TidewellDistributionChannel");
  return channel && channel->text() ? std::optional(*channel->text()) : std::nullopt;
}

}  // namespace

bool isDeveloperID() {
  if (const Pretence pretended = pretence; pretended != Pretence::none)
    return pretended == Pretence::developerID;
  return isDeveloperID(isSandboxed(), distributionChannel());
}

bool isDeveloperID(std::optional<bool> appSandboxEntitlement,
                   const std::optional<std::string>& distributionChannel) {
  if (appSandboxEntitlement.value_or(true) || !distributionChannel) return false;
  return lowercased(trimmed(*distributionChannel)) == "developerid";
}

bool isSandboxed() {
  return std::getenv("APP_SANDBOX_CONTAINER_ID") != nullptr;
}

Pretended::Pretended(bool isDeveloperID) {
  pretence = isDeveloperID ? Pretence::developerID : Pretence::sandboxed;
}

Pretended::~Pretended() {
  pretence = Pretence::none;
}

}  // namespace MacDistributionRuntime
