#include "AgentSpaceNotice/Connector/FoundationCheck.h"

#include <algorithm>
#include <set>

#include "foundation/Json.h"

namespace {

/// An entry of ours and how it stands in its group and event.
struct Fact {
  std::string event;
  std::optional<std::string> matcher;
  std::string command;
  std::optional<bool> isLastGroup;  ///< Unknown for Codex, where positions are kept instead.
  bool isOnlyHookInGroup;
  bool groupHasOnlyMatcherAndHooks;

  auto operator<=>(const Fact&) const = default;
};

/// Drops `expected` from the front of `text`.
bool skip(std::string_view& text, std::string_view expected) {
  if (!text.starts_with(expected)) return false;
  text.remove_prefix(expected.size());
  return true;
}

/// [ -x 'PATH' ] || exit 0; exec 'PATH' hook --agent NAME
bool isOurCommand(std::string_view command, std::initializer_list<std::string_view> agentNames) {
  if (!skip(command, "[ -x '")) return false;
  const std::string_view path = command.substr(0, command.find('\''));
  return (path == "tidewell-notice" || path.ends_with("/tidewell-notice")) && skip(command, path)
         && skip(command, "' ] || exit 0; exec '") && skip(command, path) && skip(command, "' hook --agent ")
         && std::ranges::find(agentNames, command) != agentNames.end();
}

/// The entry's command, when it is ours.
const std::string* ourCommand(const Json& entry) {
  const Json* command = entry.member("command");
  const std::string* text = command ? command->text() : nullptr;
  return text && isOurCommand(*text, {"claude-code", "codex", "antigravity", "grok"}) ? text : nullptr;
}

bool hasOnlyMatcherAndHooks(const Json& group) {
  return std::ranges::all_of(*group.object(), [](const JsonMember& member) {
    return member.key == "matcher" || member.key == "hooks";
  });
}

/// Whether all that the comparison goes through is there in the expected kinds.
bool hasExpectedShape(const Json& document) {
  const Json* hooks = document.object()->find("hooks");
  if (!hooks) return true;
  if (!hooks->object()) return false;
  for (const JsonMember& event : *hooks->object()) {
    if (!event.value.array()) return false;
    for (const Json& group : *event.value.array()) {
      if (!group.object()) return false;
      const Json* entries = group.object()->find("hooks");
      if (!entries) continue;
      if (!entries->array()) return false;
      for (const Json& entry : *entries->array())
        if (!entry.object()) return false;
    }
  }
  return true;
}

std::multiset<Fact> factsIn(const Json& document, AgentKind agent) {
  std::multiset<Fact> facts;
  const Json* hooks = document.member("hooks");
  if (!hooks) return facts;
  for (const JsonMember& event : *hooks->object()) {
    const Json::Array& groups = *event.value.array();
    for (const Json& group : groups) {
      const Json *entries = group.member("hooks"), *matcher = group.member("matcher");
      if (!entries) continue;
      for (const Json& entry : *entries->array()) {
        const std::string* command = ourCommand(entry);
        if (!command) continue;
        facts.insert({
            .event = event.key,
            .matcher = matcher && matcher->text() ? std::optional(*matcher->text()) : std::nullopt,
            .command = *command,
            .isLastGroup = agent == AgentKind::codex ? std::nullopt : std::optional(&group == &groups.back()),
            .isOnlyHookInGroup = entries->array()->size() == 1,
            .groupHasOnlyMatcherAndHooks = hasOnlyMatcherAndHooks(group),
        });
      }
    }
  }
  return facts;
}

std::multiset<Fact> expectedFacts(std::span<const HookAddition> additions, AgentKind agent) {
  std::multiset<Fact> facts;
  for (const HookAddition& addition : additions)
    facts.insert({
        .event = std::string(addition.eventName()),
        .matcher = addition.registration.matcher,
        .command = addition.command,
        .isLastGroup = agent == AgentKind::codex ? std::nullopt : std::optional(true),
        .isOnlyHookInGroup = true,
        .groupHasOnlyMatcherAndHooks = true,
    });
  return facts;
}

/// The group without our entries, or null when nothing of it is left.
Json withoutOurEntries(Json group) {
  Json* hooks = group.object()->find("hooks");
  if (!hooks) return group;
  const size_t removed = std::erase_if(*hooks->array(), ourCommand);
  return removed > 0 && hooks->array()->empty() && hasOnlyMatcherAndHooks(group) ? Json() : group;
}

/// The document as if we had never been there. In a Codex file null stands for each group that is
/// gone or empty, but for those at the end, since there the positions of the others count.
Json documentWithoutOurEntries(Json document, AgentKind agent) {
  static const Json placeholder = JsonObject{{"hooks", Json::Array()}};
  Json* hooks = document.object()->find("hooks");
  if (!hooks) return document;
  JsonObject events;
  for (const JsonMember& event : *hooks->object()) {
    Json::Array groups;
    for (const Json& group : *event.value.array()) {
      Json rest = withoutOurEntries(group);
      if (agent == AgentKind::codex) {
        groups.push_back(rest == placeholder ? Json() : std::move(rest));
      } else if (!rest.isNull()) {
        groups.push_back(std::move(rest));
      }
    }
    while (!groups.empty() && groups.back().isNull()) groups.pop_back();
    events[event.key] = std::move(groups);
  }
  *hooks = std::move(events);
  return document;
}

/// Removes the containers that were made for the additions and are empty without them.
Json droppingCreatedContainers(Json document, const Json& oldDocument,
                               std::span<const HookAddition> additions) {
  Json* hooks = document.object()->find("hooks");
  if (additions.empty() || !hooks) return document;
  const Json* oldHooks = oldDocument.member("hooks");
  for (const HookAddition& addition : additions) {
    const Json* event = hooks->member(addition.eventName());
    const bool isNew = !oldHooks || !oldHooks->member(addition.eventName());
    if (isNew && event && event->array()->empty()) hooks->object()->erase(addition.eventName());
  }
  if (!oldHooks && hooks->object()->size() == 0) document.object()->erase("hooks");
  return document;
}

bool verifyHooksTree(const Json& oldDocument, const Json& newDocument,
                     std::span<const HookAddition> additions, AgentKind agent) {
  if (!hasExpectedShape(oldDocument) || !hasExpectedShape(newDocument)) return false;
  if (factsIn(newDocument, agent) != expectedFacts(additions, agent)) return false;
  return droppingCreatedContainers(documentWithoutOurEntries(newDocument, agent), oldDocument, additions)
         == documentWithoutOurEntries(oldDocument, agent);
}

/// Our member as it must be for `additions`, or nothing when Antigravity has no such hooks.
std::optional<Json> expectedAntigravityMember(std::span<const HookAddition> additions) {
  if (additions.size() != 2 || additions[0].eventName() != "SessionStart"
      || additions[1].eventName() != "PreInvocation")
    return std::nullopt;
  const std::string& command = additions[0].command;
  if (additions[1].command != command || !isOurCommand(command, {"antigravity"})) return std::nullopt;
  const Json::Array entries = {JsonObject{{"type", "command"}, {"command", command}, {"timeout", 5}}};
  return JsonObject{{"SessionStart", entries}, {"PreInvocation", entries}};
}

bool verifyAntigravity(Json oldDocument, Json newDocument, std::span<const HookAddition> additions) {
  const Json* member = newDocument.object()->find("pebblo-notice");
  if (additions.empty()) {
    if (member) return false;
  } else {
    const auto expected = expectedAntigravityMember(additions);
    if (!member || !expected || *member != *expected) return false;
  }
  oldDocument.object()->erase("pebblo-notice");
  newDocument.object()->erase("pebblo-notice");
  return oldDocument == newDocument;
}

}  // namespace

bool FoundationCheck::verify(const std::optional<std::string>& oldContents, std::string_view newContents,
                             std::span<const HookAddition> additions, AgentKind agent) {
  const auto oldDocument = oldContents ? Json::parse(*oldContents) : Json(JsonObject());
  const auto newDocument = Json::parse(newContents);
  if (!oldDocument || !oldDocument->object() || !newDocument || !newDocument->object()) return false;
  if (agent == AgentKind::antigravity) return verifyAntigravity(*oldDocument, *newDocument, additions);
  return verifyHooksTree(*oldDocument, *newDocument, additions, agent);
}
