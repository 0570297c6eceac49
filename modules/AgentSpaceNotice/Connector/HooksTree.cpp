/*
 * Changes the hooks of a parsed settings document in steps that must keep their order: check the
 * shape, take our entries out, put the additions in. The later steps dereference objects and
 * arrays without asking, so they rely on the check. For Codex, removal also notes which places it
 * vacated, and insertion uses those notes to fill the same places again. Empty groups are counted
 * before and after, and the difference goes into the result.
 */
#include "AgentSpaceNotice/Connector/HooksTree.h"

#include <algorithm>
#include <map>

#include "AgentSpaceNotice/Connector/AgentHookTarget.h"
#include "AgentSpaceNotice/Connector/OurHookCommand.h"

namespace {

/// A Codex group that was taken out whole.
struct VacatedSlot {
  std::string event;
  // Position in the event's old array. It still fits the new one, because gaps before a kept group
  // are filled with placeholders, but it can lie past the end when trailing gaps were dropped.
  size_t index;
  std::vector<std::string> commands;
};

struct Removal {
  OrderedJSON document;
  std::vector<OurHookEntry> entries = {};
  std::vector<VacatedSlot> vacatedSlots = {};
  bool shiftsHooksWithinGroups = false;
};

struct GroupRemoval {
  std::optional<OrderedJSON> group;  ///< Nothing when the whole group goes.
  std::optional<std::string> matcher;
  std::vector<std::string> commands;
  bool shiftsLaterHooks = false;
};

bool isGroup(const OrderedJSON& group) {
  if (!group.object()) return false;
  const OrderedJSON* entries = group.value("hooks");
  return !entries
         || (entries->array() && std::ranges::all_of(*entries->array(), [](const OrderedJSON& entry) {
               return entry.object() != nullptr;
             }));
}

bool isHooksTree(const OrderedJSON& document) {
  if (!document.object()) return false;
  const OrderedJSON* hooks = document.value("hooks");
  return !hooks
         || (hooks->object() && std::ranges::all_of(*hooks->object(), [](const OrderedJSON::Member& event) {
               return event.value.array() && std::ranges::all_of(*event.value.array(), isGroup);
             }));
}

// Matches exactly `{"hooks": []}`, whoever put it there. An empty group that has a matcher is not
// one, so it is neither counted nor refilled.
bool isPlaceholder(const OrderedJSON& group) {
  const OrderedJSON::Object* members = group.object();
  if (!members || members->size() != 1 || members->front().key != "hooks") return false;
  const OrderedJSON::Array* entries = members->front().value.array();
  return entries && entries->empty();
}

bool hasOnlyMatcherAndHooksKeys(const OrderedJSON& group) {
  return std::ranges::all_of(*group.object(), [](const OrderedJSON::Member& member) {
    return member.key == "matcher" || member.key == "hooks";
  });
}

// The command text alone decides; `type` and the other members are not looked at.
std::optional<std::string> ourCommand(const OrderedJSON& entry) {
  const OrderedJSON* command = entry.value("command");
  auto text = command ? command->stringValue() : std::nullopt;
  if (!text || !OurHookCommand::parse(*text)) return std::nullopt;
  return text;
}

GroupRemoval removeFromGroup(OrderedJSON group) {
  GroupRemoval removal;
  if (const OrderedJSON* matcher = group.value("matcher")) removal.matcher = matcher->stringValue();
  if (OrderedJSON* hooks = group.value("hooks")) {
    OrderedJSON::Array kept;
    for (OrderedJSON& entry : *hooks->array()) {
      if (auto command = ourCommand(entry)) {
        removal.commands.push_back(*std::move(command));
      } else {
        removal.shiftsLaterHooks |= !removal.commands.empty();
        kept.push_back(std::move(entry));
      }
    }
    // A group with some other key stays, with `hooks` empty, since that key would be lost with it.
    // One that was empty from the start stays too.
    const bool isOurs = !removal.commands.empty() && kept.empty() && hasOnlyMatcherAndHooksKeys(group);
    if (isOurs) return removal;
    *hooks->array() = std::move(kept);
  }
  removal.group = std::move(group);
  return removal;
}

std::expected<Removal, AgentHookConnectorError> removeOurEntries(OrderedJSON document, AgentKind agent) {
  OrderedJSON* hooks = document.value("hooks");
  if (!hooks) return Removal{std::move(document)};

  Removal removal;
  // Runs over all events together. Commands are left out of the sum, as each stands in the file
  // for itself and cannot multiply.
  size_t copied = 0;
  for (OrderedJSON::Member& event : *hooks->object()) {
    OrderedJSON::Array kept;
    size_t gaps = 0, index = 0;
    for (OrderedJSON& group : *event.value.array()) {
      GroupRemoval taken = removeFromGroup(std::move(group));
      removal.shiftsHooksWithinGroups |= taken.shiftsLaterHooks;
      for (const std::string& command : taken.commands) {
        // Thousands of entries can share one name of a megabyte.
        copied += event.key.size() + (taken.matcher ? taken.matcher->size() : 0);
        if (copied > maximumSettingsSize) return std::unexpected(AgentHookConnectorError::unparsable);
        removal.entries.push_back({event.key, taken.matcher, command});
      }
      if (taken.group) {
        // Gaps turn into placeholders only once a kept group follows, so trailing ones vanish.
        // From `[A, ours, B, ours]` comes `[A, placeholder, B]`: B keeps index 2, and the recorded
        // slots are 1 and 3.
        for (; gaps > 0; --gaps) kept.push_back(HooksTree::placeholderGroup());
        kept.push_back(*std::move(taken.group));
      } else if (agent == AgentKind::codex) {
        ++gaps;
        removal.vacatedSlots.push_back({event.key, index, std::move(taken.commands)});
      }
      ++index;
    }
    *event.value.array() = std::move(kept);
  }
  removal.document = std::move(document);
  return removal;
}

/// The value under `key`, made from `fresh` behind all others when it was missing.
OrderedJSON& valueOrAppended(OrderedJSON& object, std::string_view key, OrderedJSON fresh) {
  if (OrderedJSON* value = object.value(key)) return *value;
  // Growing the vector may move its members, so earlier references to sibling values no longer
  // hold. A reference to the parent does, which `add` needs when it appends an event under
  // `hooks`.
  return object.object()->emplace_back(key, std::move(fresh)).value;
}

/// Where a Codex group with `addition` goes: back to the place that it left, then to the first
/// empty group, then to the end.
size_t slotIndex(const OrderedJSON::Array& groups, const std::vector<VacatedSlot>& slots,
                 const HookAddition& addition) {
  // One past the end counts as free because appending lands on just that index; further out it
  // would not.
  auto isFree = [&](size_t index) {
    return index == groups.size() || (index < groups.size() && isPlaceholder(groups[index]));
  };
  // Slots that held the same command are tried first, through the whole list, then the others. If
  // slot 0 held `a` and slot 1 held `b`, an addition of `b` goes to 1 even when 0 is free. Filled
  // slots can stay in the list, since their group is no longer a placeholder.
  for (const bool heldCommand : {true, false})
    for (const VacatedSlot& slot : slots)
      if (slot.event == addition.eventName() && isFree(slot.index)
          && heldCommand == (std::ranges::find(slot.commands, addition.command) != slot.commands.end()))
        return slot.index;
  // Without a placeholder this is `groups.size()`, which the caller takes as append.
  return static_cast<size_t>(std::ranges::find_if(groups, isPlaceholder) - groups.begin());
}

void add(const HookAddition& addition, OrderedJSON& document, const std::vector<VacatedSlot>* codexSlots) {
  OrderedJSON& hooks = valueOrAppended(document, "hooks", OrderedJSON(OrderedJSON::Object()));
  OrderedJSON& event = valueOrAppended(hooks, addition.eventName(), OrderedJSON(OrderedJSON::Array()));
  OrderedJSON::Array& groups = *event.array();
  const size_t index = codexSlots ? slotIndex(groups, *codexSlots, addition) : groups.size();
  if (index == groups.size()) {
    groups.push_back(HooksTree::newGroup(addition));
  } else {
    groups[index] = HooksTree::newGroup(addition);
  }
}

/// How many empty groups each event has, in the order of the document.
std::vector<HookChange::EmptySlots> emptySlots(const OrderedJSON& document) {
  std::vector<HookChange::EmptySlots> slots;
  if (const OrderedJSON* hooks = document.value("hooks"))
    for (const OrderedJSON::Member& event : *hooks->object())
      slots.push_back({event.key, std::ranges::count_if(*event.value.array(), isPlaceholder)});
  return slots;
}

std::vector<HookChange::EmptySlots> difference(const std::vector<HookChange::EmptySlots>& before,
                                               std::vector<HookChange::EmptySlots> after) {
  std::map<std::string_view, std::int64_t> known;
  for (const auto& [event, count] : before) known[event] = count;
  // A new event has no earlier count, and the lookup then gives zero. Removal leaves emptied
  // events in the document, so `after` misses none of `before`. One placeholder before and none
  // after gives -1.
  for (auto& [event, count] : after) count -= known[event];
  std::erase_if(after, [](const HookChange::EmptySlots& slots) { return slots.change == 0; });
  return after;
}

}  // namespace

std::expected<HookChange, AgentHookConnectorError> HooksTree::change(OrderedJSON document,
                                                                     std::span<const HookAddition> additions,
                                                                     AgentKind agent) {
  if (!isHooksTree(document)) return std::unexpected(AgentHookConnectorError::unexpectedShape);
  const auto slotsBefore = emptySlots(document);
  auto removal = removeOurEntries(std::move(document), agent);
  if (!removal) return std::unexpected(removal.error());

  HookChange change = {std::move(removal->document), std::move(removal->entries)};
  // Each addition sees the groups placed by those before it, so two never take the same slot.
  for (const HookAddition& addition : additions)
    add(addition, change.document, agent == AgentKind::codex ? &removal->vacatedSlots : nullptr);
  change.emptySlotChanges = difference(slotsBefore, emptySlots(change.document));
  change.shiftsHooksWithinGroups = agent == AgentKind::codex && removal->shiftsHooksWithinGroups;
  return change;
}

OrderedJSON HooksTree::newGroup(const HookAddition& addition) {
  OrderedJSON::Object members;
  if (const auto& matcher = addition.registration.matcher)
    members.emplace_back("matcher", OrderedJSON::string(*matcher));
  members.emplace_back("hooks", OrderedJSON(OrderedJSON::Array{addition.entry()}));
  return OrderedJSON(std::move(members));
}

// Has to match what `isPlaceholder` accepts, or vacated places would be neither counted nor filled
// again.
OrderedJSON HooksTree::placeholderGroup() {
  return OrderedJSON(OrderedJSON::Object{{"hooks", OrderedJSON(OrderedJSON::Array())}});
}
