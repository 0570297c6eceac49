/*
 * Feeds rearranged and damaged settings files to AgentHookDocument and checks rules that hold for
 * whatever text it accepts. Each round starts from an agent's sample, perhaps connected, then
 * perhaps shuffled as a JSON tree by `rearranged` and perhaps broken as text by the Mutator.
 * `visit` connects and disconnects the outcome and compares what is left with the prediction of
 * `afterOneVisit`, which works that out on its own from the parsed tree.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "AgentSpaceNotice/Connector/AgentHookConnector.h"
#include "AgentSpaceNotice/Connector/AgentHookDocument.h"
#include "foundation/Json.h"
#include "testsupport/AgentSettings.h"
#include "testsupport/Mutator.h"

namespace {

std::vector<HookAddition> additions(AgentKind agent) {
  return *AgentHookConnector(Path("/opt/tidewell-notice")).additions(agent);
}

const std::vector<std::string>& words() {
  static const std::vector<std::string> words = [] {
    std::vector<std::string> all = {",",
                                    "{}",
                                    "[]",
                                    "null",
                                    "{\"hooks\": []},",
                                    "\"hooks\": ",
                                    "\"\\u0068ooks\": ",
                                    "\\ud83d",
                                    "1e5",
                                    "\r\n",
                                    "\"matcher\": 1,",
                                    "//"};
    for (const AgentKind agent : allCases<AgentKind>()) {
      all.push_back("{\"command\": \"" + additions(agent)[0].command + "\"},");
      all.push_back("{\"hooks\": [" + all.back() + "{}]},");
    }
    return all;
  }();
  return words;
}

/// Everything below `value`, itself included.
void collect(OrderedJSON& value, std::vector<OrderedJSON*>& values) {
  // The pointers lead into the tree and hold only until it is changed.
  values.push_back(&value);
  if (auto* elements = value.array())
    for (OrderedJSON& element : *elements) collect(element, values);
  if (auto* members = value.object())
    for (OrderedJSON::Member& member : *members) collect(member.value, values);
}

/// Moves things about in a document, which stays JSON.
std::string rearranged(Mutator& mutator, const std::string& text) {
  auto document = OrderedJSON::parse(text);
  if (!document) return text;
  for (size_t count = 1 + mutator.below(4); count > 0; --count) {
    // Collected again in each turn, because the last change may have moved or removed values.
    std::vector<OrderedJSON*> values;
    collect(document->root, values);
    OrderedJSON& target = *values[mutator.below(values.size())];
    // A copy, since the source may lie inside the target or be the target itself.
    const OrderedJSON source = *values[mutator.below(values.size())];
    if (auto* elements = target.array(); elements && mutator.below(4) > 0) {
      elements->insert(elements->begin() + static_cast<long>(mutator.below(elements->size() + 1)), source);
    } else if (auto* members = target.object(); members && !members->empty() && mutator.below(4) > 0) {
      // After the swap the last member is a random one, and half the time it goes.
      std::swap((*members)[mutator.below(members->size())], members->back());
      if (mutator.below(2) == 0) members->pop_back();
    } else if (&target != &document->root) {
      // The root is never replaced, so an object at the top stays an object.
      target = source;
    }
  }
  return *document->root.serialized(document->style);
}

/// What is left of a file without entries of ours after connecting and disconnecting: empty event
/// arrays for our events and, in a Codex file, no empty group that we filled at the end of one.
std::string afterOneVisit(const std::string& text, AgentKind agent) {
  auto document = *OrderedJSON::parse(text);
  // An antigravity file has our entries in a member of its own, which goes as a whole and leaves
  // nothing behind.
  if (agent != AgentKind::antigravity) {
    auto valueOrAppended = [](OrderedJSON& object, std::string_view key, OrderedJSON fresh) -> OrderedJSON& {
      if (!object.value(key)) object.object()->emplace_back(key, std::move(fresh));
      return *object.value(key);
    };
    OrderedJSON& hooks = valueOrAppended(document.root, "hooks", OrderedJSON(OrderedJSON::Object()));
    const OrderedJSON placeholder = OrderedJSON::parse("{\"hooks\": []}")->root;
    for (const HookAddition& addition : additions(agent)) {
      auto& groups = *valueOrAppended(hooks, addition.eventName(), OrderedJSON(OrderedJSON::Array())).array();
      // Connecting fills the first empty group and disconnecting empties it again, which leaves a
      // placeholder in the middle but drops one at the end: [theirs, {"hooks": []}] becomes
      // [theirs].
      const auto first = std::ranges::find(groups, placeholder);
      if (agent == AgentKind::codex && first != groups.end() && first + 1 == groups.end()) groups.pop_back();
    }
  }
  return *document.root.serialized(document.style);
}

void visit(const std::string& text, AgentKind agent) {
  const auto disconnected = AgentHookDocument::edit(text, {}, agent);
  const auto connected = AgentHookDocument::edit(text, additions(agent), agent);
  // Connecting, disconnecting and listing must agree on whether a text is acceptable.
  ASSERT_EQ(disconnected.has_value(), connected.has_value());
  EXPECT_EQ(AgentHookDocument::ourEntries(text, agent).has_value(), connected.has_value());
  if (!connected) {
    // The two readers must never disagree about a file that both can read.
    EXPECT_FALSE(Json::parse(text) && connected.error() == AgentHookConnectorError::verificationFailed);
    return;
  }
  const auto again = AgentHookDocument::edit(connected->newContents, additions(agent), agent);
  ASSERT_TRUE(again);
  EXPECT_EQ(again->newContents, connected->newContents);

  // Starts from the disconnected text, which has none of our entries, as afterOneVisit requires.
  const auto reconnected = AgentHookDocument::edit(disconnected->newContents, additions(agent), agent);
  ASSERT_TRUE(reconnected);
  const auto left = AgentHookDocument::edit(reconnected->newContents, {}, agent);
  ASSERT_TRUE(left);
  EXPECT_EQ(left->newContents, afterOneVisit(disconnected->newContents, agent));
}

}  // namespace

TEST(AgentHookDocumentFuzz, ChangesNothingOfOthersInWhateverFileItAccepts) {
  size_t accepted = 0;
  const size_t rounds = Mutator::rounds(300);
  for (size_t round = 0; round < rounds && !HasFailure(); ++round)
    for (const AgentKind agent : allCases<AgentKind>()) {
      Mutator mutator(round, words());
      std::string text = settingsOf(agent);
      // Must come before the damage, as the result is used unchecked.
      if (mutator.below(2) == 0) text = AgentHookDocument::edit(text, additions(agent), agent)->newContents;
      if (mutator.below(4) > 0) text = rearranged(mutator, text);
      if (mutator.below(2) == 0) text = mutator.damaged(std::move(text));
      SCOPED_TRACE("round " + std::to_string(round) + ", " + std::string(rawValue(agent)) + ":\n" + text);
      visit(text, agent);
      accepted += AgentHookDocument::edit(text, {}, agent).has_value();
    }
  // Asks for more than one accepted text per round on average; without this, a document that
  // refuses everything would pass.
  EXPECT_GT(accepted, rounds) << "hardly any file was worth trying";
}
