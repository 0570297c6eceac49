/*
 * Checks how an agent's hook call, JSON text plus environment variables, becomes a HookInvocation,
 * and how an answer goes back as one line. Two sample calls serve as stock; `with` and `replaced`
 * change one spot in them before they reach AgentAdapter::invocation. `isCall` and `maker` reduce
 * the result to a bool or a word that tables can compare.
 */
#include <gtest/gtest.h>

#include "AgentSpaceNotice/Hook/AgentAdapter.h"

namespace {

using enum AgentKind;

// The lone surrogate in stdout has no UTF-8 form, yet the call must be read.
constexpr std::string_view claudeCall =
    R"({"session_id": "s", "transcript_path": "/t", "cwd": "/a/./b/", "hook_event_name": "PostToolUse",
        "tool_name": "Bash", "tool_response": {"stdout": "\ud83d"}})";
constexpr std::string_view antigravityCall =
    R"({"conversationId": "c", "cwd": "/a", "hookEventName": "PreInvocation"})";

/// `text` with `member` put first.
std::string with(std::string_view member, std::string_view text) {
  // `text` must start with a brace and hold a member, or the comma would be left over.
  return "{" + std::string(member) + ", " + std::string(text.substr(1));
}

std::string replaced(std::string_view old, std::string_view replacement, std::string_view text) {
  std::string result(text);
  // Changes the first match alone; without one, replace throws std::out_of_range.
  return result.replace(result.find(old), old.size(), replacement);
}

bool isCall(std::string_view input, AgentKind agent) {
  return AgentAdapter::invocation(input, agent, {}).has_value();
}

/// What the call says of its maker: "main", "sub ID" or "sub" without a usable name.
std::string maker(std::string_view input, AgentKind agent) {
  const auto call = AgentAdapter::invocation(input, agent, {});
  if (!call) return "refused";
  // No table expects "wrong", so an ID on a main call fails the test.
  if (!call->isSubagentCall) return call->subagentID ? "wrong" : "main";
  return "sub" + (call->subagentID ? " " + *call->subagentID : "");
}

}  // namespace

TEST(AgentAdapter, UnderstandsEachDialect) {
  // claudeCode takes the first variable as its project, grok the second, codex and antigravity
  // neither, though both are set.
  const EnvironmentVariables environment = {{"CLAUDE_PROJECT_DIR", "/project/"},
                                            {"GROK_WORKSPACE_ROOT", "/workspace"}};
  EXPECT_EQ(AgentAdapter::invocation(claudeCall, claudeCode, environment),
            (HookInvocation{claudeCode, HookEvent::postToolUse, "s", Path("/a/./b"), Path("/project")}));
  EXPECT_EQ(AgentAdapter::invocation(claudeCall, codex, environment),
            (HookInvocation{codex, HookEvent::postToolUse, "s", Path("/a/./b")}));
  EXPECT_EQ(AgentAdapter::invocation(claudeCall, grok, environment),
            (HookInvocation{grok, HookEvent::postToolUse, "s", Path("/a/./b"), Path("/workspace")}));
  EXPECT_EQ(AgentAdapter::invocation(antigravityCall, antigravity, environment),
            (HookInvocation{antigravity, HookEvent::preInvocation, "c", Path("/a")}));
}

TEST(AgentAdapter, TakesOnlyTheEventsThatTheAgentSends) {
  const auto events = [](AgentKind agent) {
    const bool isAntigravity = agent == antigravity;
    std::vector<std::string_view> taken;
    // Stop, the lower-case name and the empty one are in no list below, so names must match in
    // full and in case.
    for (std::string_view event : {"SessionStart", "UserPromptSubmit", "PostToolUse", "PostToolUseFailure",
                                   "PreInvocation", "Stop", "sessionstart", ""})
      if (isCall(replaced(isAntigravity ? "PreInvocation" : "PostToolUse", event,
                          isAntigravity ? antigravityCall : claudeCall),
                 agent))
        taken.push_back(event);
    return taken;
  };
  using Events = std::vector<std::string_view>;
  EXPECT_EQ(events(claudeCode),
            (Events{"SessionStart", "UserPromptSubmit", "PostToolUse", "PostToolUseFailure"}));
  EXPECT_EQ(events(codex), (Events{"SessionStart", "UserPromptSubmit", "PostToolUse", "PostToolUseFailure"}));
  EXPECT_EQ(events(antigravity), (Events{"SessionStart", "PreInvocation"}));
  EXPECT_EQ(events(grok), (Events{"PostToolUse"}));
}

TEST(AgentAdapter, TellsSubagentsFromTheirSession) {
  const std::string longName(257, 'x');
  // Kept in a variable because the table holds only a view of it.
  const std::string longID = R"("agent_id": ")" + longName + "\"";
  const struct {
    std::string_view member;
    std::string_view claude, grok;
  } cases[] = {
      {R"("agent_id": "a")", "sub a", "main"},   {R"("agent_id": "")", "main", "main"},
      {R"("agent_id": 5)", "main", "main"},      {longID, "sub", "main"},
      {R"("agent_type": "t")", "main", "sub s"}, {R"("agent_type": ["t"])", "main", "main"},
  };
  // An agent_id of 257 characters is dropped but still marks a subagent, hence "sub". grok goes by
  // agent_type instead and gives the session's ID "s".
  for (const auto& [member, claude, grokMaker] : cases) {
    EXPECT_EQ(maker(with(member, claudeCall), claudeCode), claude) << member;
    EXPECT_EQ(maker(with(member, claudeCall), codex), claude) << member;
    EXPECT_EQ(maker(with(member, claudeCall), grok), grokMaker) << member;
  }

  // Root r and conversation c differ, so r is the session and c the subagent. An equal root or a
  // number means main; an overlong one would be the session ID, so the call is refused.
  const auto call =
      AgentAdapter::invocation(with(R"("rootConversationId": "r")", antigravityCall), antigravity, {});
  ASSERT_TRUE(call);
  EXPECT_EQ(call->sessionID, "r");
  EXPECT_EQ(call->subagentID, "c");
  EXPECT_EQ(maker(with(R"("rootConversationId": "c")", antigravityCall), antigravity), "main");
  EXPECT_EQ(maker(with(R"("rootConversationId": 5)", antigravityCall), antigravity), "main");
  EXPECT_EQ(maker(with(R"("rootConversationId": ")" + longName + "\"", antigravityCall), antigravity),
            "refused");
}

TEST(AgentAdapter, RefusesCallsWithoutAUsableSessionOrFolder) {
  // `value` brings its own quotes, so that a number or null can replace the string.
  const auto session = [](std::string_view value) {
    return isCall(replaced("\"s\"", value, claudeCall), codex);
  };
  const auto quoted = [](std::string text) { return "\"" + text + "\""; };
  EXPECT_TRUE(session(quoted(std::string(256, 'x'))));
  for (const std::string& value :
       {quoted(std::string(257, 'x')), quoted(""), std::string("5"), std::string("null")})
    EXPECT_FALSE(session(value)) << value;

  const auto folder = [](std::string_view value) {
    return isCall(replaced("\"/a/./b/\"", value, claudeCall), codex);
  };
  EXPECT_TRUE(folder("\"/\""));
  EXPECT_TRUE(folder(quoted("/" + std::string(1023, 'x'))));
  for (const std::string& value : {quoted("/" + std::string(1024, 'x')), quoted("a/b"), quoted(""),
                                   quoted("/a\\u0000b"), std::string("{}")})
    EXPECT_FALSE(folder(value)) << value;

  // An unusable project directory is merely left out, whereas an unusable session or cwd refuses
  // the call.
  for (const char* directory : {"", "a/b"}) {
    const auto call = AgentAdapter::invocation(claudeCall, claudeCode, {{"CLAUDE_PROJECT_DIR", directory}});
    ASSERT_TRUE(call);
    EXPECT_FALSE(call->projectDirectory);
  }
}

TEST(AgentAdapter, LeavesGrokToItsOwnHook) {
  // The member counts by its presence, even as null, but not as a string in an array.
  const std::string input = with(R"("hookEventName": null)", claudeCall);
  const EnvironmentVariables fromGrok = {{"GROK_HOOK_EVENT", "post_tool_use"}};
  for (const AgentKind agent : allCases<AgentKind>())
    EXPECT_EQ(AgentAdapter::isGrokCompatibilityRun(agent, input, fromGrok),
              agent == claudeCode || agent == codex);
  EXPECT_FALSE(AgentAdapter::isGrokCompatibilityRun(codex, claudeCall, fromGrok));
  EXPECT_FALSE(AgentAdapter::isGrokCompatibilityRun(codex, input, {{"GROK_HOOK_EVENT", ""}}));
  EXPECT_FALSE(AgentAdapter::isGrokCompatibilityRun(codex, "[\"hookEventName\"]", fromGrok));
}

TEST(AgentAdapter, AnswersInOneLineOfTheAgentsFormat) {
  const HookInvocation call = {.event = HookEvent::postToolUseFailure};
  // The line break in the text goes out as an escape, so the one real line break is the last
  // character.
  EXPECT_EQ(
      AgentAdapter::outputLine("a/\"b\"\né", call),
      R"({"hookSpecificOutput":{"additionalContext":"a/\"b\"\né","hookEventName":"PostToolUseFailure"}})"
      "\n");
  EXPECT_EQ(AgentAdapter::outputLine("a\nb", {.agent = antigravity}),
            R"({"injectSteps":[{"systemMessage":{"systemMessage":"a\nb"}}]})"
            "\n");
}
