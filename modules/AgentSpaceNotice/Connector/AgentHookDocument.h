#pragma once

#include <expected>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "AgentSpaceNotice/Connector/AgentHookConnectorError.h"
#include "AgentSpaceNotice/Connector/AgentHookDocumentEdit.h"
#include "AgentSpaceNotice/Connector/HookAddition.h"
#include "AgentSpaceNotice/Connector/HookChange.h"

/// An agent's settings file as text. Nothing here touches the disk.
namespace AgentHookDocument {

/// Replaces our entries in `contents` by `additions`; without any it takes ours out. No contents
/// mean that there is no file yet. All that isn't ours comes back unchanged, which a second,
/// independent reading has confirmed.
std::expected<AgentHookDocumentEdit, AgentHookConnectorError> edit(const std::optional<std::string>& contents,
                                                                   std::span<const HookAddition> additions,
                                                                   AgentKind agent);

/// Our entries in a settings file. Fails with `handEditedEntry` when they are no longer ours alone.
std::expected<std::vector<OurHookEntry>, AgentHookConnectorError> ourEntries(std::string_view contents,
                                                                             AgentKind agent);

}  // namespace AgentHookDocument
