#pragma once

#include "AgentSpaceNotice/Hook/HookSession.h"
#include "AgentSpaceNotice/Hook/NoticeTool.h"

/// What the helpers that an agent starts are told.
///
/// Deciding what goes and what stays is up to the session that started them. So each gets a short note once
/// per level, to be passed on in its report, and nothing is searched for it.
namespace SubagentNote {

/// The note that the session's subagent is to get now, already recorded.
std::optional<std::string> prepare(const NoticeTool& tool, const HookSession& session,
                                   const NoticeConfig& config);

}  // namespace SubagentNote
