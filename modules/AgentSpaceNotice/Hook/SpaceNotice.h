#pragma once

#include "AgentSpaceNotice/Hook/HookSession.h"
#include "AgentSpaceNotice/Hook/NoticeTool.h"

/// What agents and people are told about disk space.
namespace SpaceNotice {

/// The notice that the session is to get now, already recorded. Looks for what could be removed only when a
/// notice may follow.
std::optional<std::string> prepare(const NoticeTool& tool, const HookSession& session,
                                   const NoticeConfig& config);

/// The same for a person in `workingFolder`, whatever was said before. Records nothing.
std::string status(const NoticeTool& tool, const Path& workingFolder);

}  // namespace SpaceNotice
