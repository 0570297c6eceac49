#include <gtest/gtest.h>

#include "AgentSpaceNotice/Connector/AgentHookConnector.h"
#include "AgentSpaceNotice/Connector/FoundationCheck.h"

using enum AgentKind;

namespace {

std::vector<HookAddition> additions(AgentKind agent) {
  return *AgentHookConnector(Path("/opt/tidewell-notice")).additions(agent);
}

constexpr const char* ours =
    R"({"type":"command","command":"[ -x '/opt/tidewell-notice' ] || exit 0; exec '/opt/tidewell-notice' hook --agent grok","timeout":5})";
constexpr const char* moved =
    R"({"command":"[ -x '/old/tidewell-notice' ] || exit 0; exec '/old/tidewell-notice' hook --agent grok"})";
constexpr const char* other = R"({"command":"date"})";

std::string group(std::string entries, std::string_view matcher = "Bash") {
  return "{\"matcher\":\"" + std::string(matcher) + "\",\"hooks\":[" + std::move(entries) + "]}";
}
std::string postToolUse(const std::string& groups, std::string_view rest = "") {
  return "{\"hooks\":{\"PostToolUse\":[" + groups + "]}" + std::string(rest) + "}";
}

}  // namespace

TEST(FoundationCheck, CatchesEveryWayAnEditCanGoWrong) {
  const std::string old = postToolUse(group(other) + "," + group(moved), ",\"a\":[1,2],\"b\":5");
  const auto edited = [](const std::string& groups, std::string_view rest = ",\"b\":5.0,\"a\":[1,2]") {
    return postToolUse(groups, rest);
  };
  const std::string good = group(other) + "," + group(ours);
  const struct {
    std::string newContents;
    bool isGood;
  } cases[] = {
      {edited(good), true},
      {edited(group(other)), false},                              // not added
      {edited(good + "," + group(ours)), false},                  // added twice
      {edited(good + "," + group(moved)), false},                 // the old one still there
      {edited(group(ours) + "," + group(other)), false},          // in another place
      {edited(group(other) + "," + group(ours, "Edit")), false},  // under another matcher
      {edited(group(std::string(other) + "," + ours)), false},    // in somebody's group
      {edited(group(other) + "," + group(moved)), false},         // with another command
      {edited(group(ours)), false},                               // a neighbour lost
      {edited(group(other, "Edit") + "," + group(ours)), false},  // a neighbour changed
      {edited(good, ",\"a\":[2,1],\"b\":5"), false},
      {edited(good, ",\"a\":[1,2],\"b\":\"5\""), false},
      {edited(good, ",\"a\":[1,2],\"b\":5,\"c\":null"), false},
      {edited(good, ",\"a\":[1,2]"), false},
      {"[" + edited(good) + "]", false},
      {edited(good) + "}", false},
      {edited(good, ",\"a\":[1,2],\"b\":1e400"), false},
  };
  for (const auto& [newContents, isGood] : cases)
    EXPECT_EQ(FoundationCheck::verify(old, newContents, additions(grok), grok), isGood) << newContents;
}

TEST(FoundationCheck, AllowsOnlyTheContainersThatOurEntriesNeed) {
  const std::string connected = postToolUse(group(ours));
  EXPECT_TRUE(FoundationCheck::verify(std::nullopt, connected, additions(grok), grok));
  EXPECT_TRUE(FoundationCheck::verify("{}", connected, additions(grok), grok));
  EXPECT_TRUE(FoundationCheck::verify("{\"hooks\":{}}", connected, additions(grok), grok));
  EXPECT_FALSE(FoundationCheck::verify("{\"hooks\":{\"Stop\":[]}}", connected, additions(grok), grok));
  EXPECT_TRUE(FoundationCheck::verify(connected, "{\"hooks\":{\"PostToolUse\":[]}}", {}, grok));
  EXPECT_FALSE(FoundationCheck::verify(connected, "{\"hooks\":{}}", {}, grok));
  EXPECT_FALSE(FoundationCheck::verify(connected, connected, {}, grok));
}

TEST(FoundationCheck, HoldsTheNeighboursOfACodexGroupToTheirPlaces) {
  const std::string theirs = group(other), empty = "{\"hooks\":[]}";
  const std::string old = postToolUse(group(ours) + "," + theirs);
  EXPECT_TRUE(FoundationCheck::verify(old, postToolUse(empty + "," + theirs), {}, codex));
  EXPECT_TRUE(FoundationCheck::verify(old, postToolUse(empty + "," + theirs + "," + empty), {}, codex));
  EXPECT_FALSE(FoundationCheck::verify(old, postToolUse(theirs), {}, codex));
  EXPECT_TRUE(FoundationCheck::verify(old, postToolUse(theirs), {}, claudeCode));
}

TEST(FoundationCheck, ExpectsTheWholeAntigravityMember) {
  const auto entries = additions(antigravity);
  const std::string entry =
      "[{\"timeout\":5,\"type\":\"command\",\"command\":\"" + entries[0].command + "\"}]";
  const std::string member =
      "\"pebblo-notice\":{\"SessionStart\":" + entry + ",\"PreInvocation\":" + entry + "}";
  const std::string old = "{\"a\":1,\"pebblo-notice\":0}";
  EXPECT_TRUE(FoundationCheck::verify(old, "{" + member + ",\"a\":1}", entries, antigravity));
  EXPECT_FALSE(FoundationCheck::verify(old, "{" + member + "}", entries, antigravity));
  EXPECT_FALSE(FoundationCheck::verify(old, "{\"a\":1}", entries, antigravity));
  EXPECT_FALSE(FoundationCheck::verify(old, "{\"a\":1,\"pebblo-notice\":{\"SessionStart\":" + entry + "}}",
                                       entries, antigravity));
  EXPECT_FALSE(
      FoundationCheck::verify(old, "{" + member + ",\"a\":1}", std::span(entries).first(1), antigravity));
  EXPECT_TRUE(FoundationCheck::verify(old, "{\"a\":1}", {}, antigravity));
  EXPECT_FALSE(FoundationCheck::verify(old, "{" + member + ",\"a\":1}", {}, antigravity));
}
