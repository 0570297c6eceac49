#pragma once

#include "foundation/Enumeration.h"

/// The moments of a session at which an agent runs its hooks, under the agents' own names.
enum class HookEvent { sessionStart, userPromptSubmit, postToolUse, postToolUseFailure, preInvocation };
constexpr auto enumNames(HookEvent) {
  return caseNames("SessionStart", "UserPromptSubmit", "PostToolUse", "PostToolUseFailure", "PreInvocation");
}
