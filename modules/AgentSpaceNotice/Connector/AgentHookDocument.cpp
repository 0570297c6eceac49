#include "AgentSpaceNotice/Connector/AgentHookDocument.h"

#include <cstdlib>

#include "AgentSpaceNotice/Connector/AgentHookTarget.h"
#include "AgentSpaceNotice/Connector/AntigravityMember.h"
#include "AgentSpaceNotice/Connector/FoundationCheck.h"
#include "AgentSpaceNotice/Connector/HooksTree.h"
#include "foundation/Parts.h"

namespace {

std::expected<OrderedJSON::Document, AgentHookConnectorError> parse(std::string_view contents) {
  auto document = OrderedJSON::parse(contents);
  if (!document) return std::unexpected(AgentHookConnectorError::unparsable);
  return *std::move(document);
}

std::expected<HookChange, AgentHookConnectorError> change(OrderedJSON document,
                                                          std::span<const HookAddition> additions,
                                                          AgentKind agent) {
  if (agent == AgentKind::antigravity) return AntigravityMember::change(std::move(document), additions);
  return HooksTree::change(std::move(document), additions, agent);
}

std::string jsonText(const OrderedJSON& value) {
  return *value.serialized({.endsWithNewline = false});
}

/// The lines of a change, each behind the sign that says whether it comes or goes.
class ChangeText {
 public:
  /// `place` is the member that holds the events.
  explicit ChangeText(std::string_view place) : place_(place) {}

  void addRemoved(const OurHookEntry& entry) {
    addHeading('-', entry.event);
    addLine('-', "  \"command\": " + jsonText(OrderedJSON::string(entry.command)));
  }

  void addBlock(char sign, std::string_view event, const OrderedJSON& value) {
    addHeading(sign, event);
    const std::string block = jsonText(value);
    for (const std::string_view line : partsOf(block, "\n")) addLine(sign, "  " + std::string(line));
  }

  std::string text() const { return text_; }

 private:
  void addHeading(char sign, std::string_view event) {
    // A name that the agents don't have may hold anything, line breaks included.
    const bool isKnown = fromRawValue<HookEvent>(event).has_value();
    addLine(sign, place_ + "." + (isKnown ? std::string(event) : jsonText(OrderedJSON::string(event))));
  }

  void addLine(char sign, std::string_view line) {
    if (!text_.empty()) text_ += '\n';
    text_.append({sign, ' '}).append(line);
  }

  std::string place_, text_;
};

std::string changeText(const HookChange& change, std::span<const HookAddition> additions, AgentKind agent) {
  const bool isAntigravity = agent == AgentKind::antigravity;
  ChangeText text(isAntigravity ? AntigravityMember::name : "hooks");
  for (const OurHookEntry& entry : change.removed) text.addRemoved(entry);
  for (const auto& [event, count] : change.emptySlotChanges)
    for (std::int64_t slot = 0; slot < std::abs(count); ++slot)
      text.addBlock(count > 0 ? '+' : '-', event, HooksTree::placeholderGroup());
  for (const HookAddition& addition : additions)
    text.addBlock('+', addition.eventName(),
                  isAntigravity ? addition.entry() : HooksTree::newGroup(addition));
  return text.text();
}

}  // namespace

std::expected<AgentHookDocumentEdit, AgentHookConnectorError> AgentHookDocument::edit(
    const std::optional<std::string>& contents, std::span<const HookAddition> additions, AgentKind agent) {
  auto document = contents ? parse(*contents) : OrderedJSON::Document{OrderedJSON(OrderedJSON::Object()), {}};
  if (!document) return std::unexpected(document.error());
  const bool reformatsFile =
      contents && document->root.serialized(document->style, contents->size()) != contents;

  const auto changed = change(std::move(document->root), additions, agent);
  if (!changed) return std::unexpected(changed.error());
  if (additions.empty() && changed->removed.empty()) return AgentHookDocumentEdit{contents.value_or("")};

  auto newContents = changed->document.serialized(document->style, maximumSettingsSize);
  if (!newContents) return std::unexpected(AgentHookConnectorError::unparsable);
  if (!OrderedJSON::parse(*newContents) || !FoundationCheck::verify(contents, *newContents, additions, agent))
    return std::unexpected(AgentHookConnectorError::verificationFailed);

  AgentHookDocumentEdit edit = {.newContents = *std::move(newContents), .reformatsFile = reformatsFile};
  if (edit.newContents == contents) return edit;
  edit.changedText = changeText(*changed, additions, agent);
  edit.changesEmptySlots = !changed->emptySlotChanges.empty();
  edit.shiftsHooksWithinGroups = changed->shiftsHooksWithinGroups;
  return edit;
}

std::expected<std::vector<OurHookEntry>, AgentHookConnectorError> AgentHookDocument::ourEntries(
    std::string_view contents, AgentKind agent) {
  auto document = parse(contents);
  if (!document) return std::unexpected(document.error());
  auto withoutOurs = change(std::move(document->root), {}, agent);
  if (!withoutOurs) return std::unexpected(withoutOurs.error());
  return std::move(withoutOurs->removed);
}
