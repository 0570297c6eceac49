/*
 * Builds the JSON object for one hook entry, with its members in a fixed order, since order counts
 * in comparison and output.
 */
#include "AgentSpaceNotice/Connector/HookAddition.h"

OrderedJSON HookAddition::entry() const {
  OrderedJSON::Object members;
  members.emplace_back("type", OrderedJSON::string("command"));
  members.emplace_back("command", OrderedJSON::string(command));
  members.emplace_back("timeout", OrderedJSON(OrderedJSON::RawNumber{"5"}));
  if (statusMessage) members.emplace_back("statusMessage", OrderedJSON::string(*statusMessage));
  return OrderedJSON(std::move(members));
}
