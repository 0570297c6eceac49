#pragma once

#include "AgentSpaceNotice/Hook/HookSession.h"
#include "AgentSpaceNotice/Hook/NoticeTool.h"

/// What agents are told about memory.
namespace MemoryNotice {

/// The notice that the session is to get now, already recorded. Also remembers when the pressure is over,
/// since a later one is worth another notice.
std::optional<std::string> prepare(const NoticeTool& tool, const HookSession& session,
                                   const NoticeConfig& config);

}  // namespace MemoryNotice
