#include "AgentSpaceNotice/Connector/AntigravityMember.h"

#include <algorithm>

#include "AgentSpaceNotice/Connector/OurHookCommand.h"

namespace {

/// The command of an entry that is ours to the last key, in whatever order; any timeout will do.
std::optional<std::string> ourCommand(const OrderedJSON& entry) {
  const OrderedJSON *type = entry.value("type"), *command = entry.value("command"),
                    *timeout = entry.value("timeout");
  if (!type || !command || !timeout || entry.object()->size() != 3) return std::nullopt;
  if (type->stringValue() != "command" || !timeout->isNumber()) return std::nullopt;

  auto text = command->stringValue();
  const auto ours = text ? OurHookCommand::parse(*text) : std::nullopt;
  if (!ours || ours->agent != AgentKind::antigravity) return std::nullopt;
  return text;
}

/// The entries of our member, or nothing when there is anything else in it.
std::optional<std::vector<OurHookEntry>> ourEntries(const OrderedJSON& member) {
  const OrderedJSON::Object* events = member.object();
  if (!events || events->empty()) return std::nullopt;
  std::vector<OurHookEntry> entries;
  for (const OrderedJSON::Member& event : *events) {
    const OrderedJSON::Array* hooks = event.value.array();
    if (!fromRawValue<HookEvent>(event.key) || !hooks || hooks->empty()) return std::nullopt;
    for (const OrderedJSON& hook : *hooks) {
      auto command = ourCommand(hook);
      if (!command) return std::nullopt;
      entries.push_back({.event = event.key, .command = *std::move(command)});
    }
  }
  return entries;
}

OrderedJSON valueOf(std::span<const HookAddition> additions) {
  OrderedJSON::Object events;
  for (const HookAddition& addition : additions)
    events.emplace_back(addition.eventName(), OrderedJSON(OrderedJSON::Array{addition.entry()}));
  return OrderedJSON(std::move(events));
}

}  // namespace

std::expected<HookChange, AgentHookConnectorError> AntigravityMember::change(
    OrderedJSON document, std::span<const HookAddition> additions) {
  OrderedJSON::Object* members = document.object();
  if (!members) return std::unexpected(AgentHookConnectorError::unexpectedShape);

  std::vector<OurHookEntry> removed;
  const auto member = std::ranges::find(*members, name, &OrderedJSON::Member::key);
  if (member == members->end()) {
    if (!additions.empty()) members->emplace_back(name, valueOf(additions));
  } else {
    auto entries = ourEntries(member->value);
    if (!entries) return std::unexpected(AgentHookConnectorError::handEditedEntry);
    removed = *std::move(entries);
    if (additions.empty()) {
      members->erase(member);
    } else {
      member->value = valueOf(additions);
    }
  }
  return HookChange{std::move(document), std::move(removed)};
}
