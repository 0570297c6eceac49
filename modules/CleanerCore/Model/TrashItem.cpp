/*
 * Joins name and identity into one key; a number that's absent leaves its place between the
 * slashes empty.
 */
#include "CleanerCore/Model/TrashItem.h"

std::string TrashItem::key() const {
  const auto text = [](const auto& number) { return number ? std::to_string(*number) : ""; };
  const auto& created = identity.creationDate;
  return std::string(url.name()) + "/" + text(identity.systemNumber) + "/" + text(identity.systemFileNumber)
         + "/" + (created ? decimalText(created->seconds) : "");
}
