#include "propertylist/PropertyList.h"

#include "foundation/Utf8.h"
#include "propertylist/Readers.h"

std::optional<PropertyList> PropertyList::parse(std::string_view bytes) {
  if (bytes.starts_with("bplist")) return readBinaryPropertyList(bytes);
  if (bytes.empty() || !isValidUtf8(bytes)) return std::nullopt;
  constexpr std::string_view byteOrderMark = "\uFEFF";
  if (bytes.starts_with(byteOrderMark)) bytes.remove_prefix(byteOrderMark.size());
  const size_t start = bytes.find_first_not_of(" \t\r\n");
  const bool isXml = start != std::string_view::npos && bytes[start] == '<';
  return isXml ? readXmlPropertyList(bytes) : readStringsFile(bytes);
}

const PropertyList* PropertyList::member(std::string_view key) const {
  const Dictionary* members = dictionary();
  if (!members) return nullptr;
  const auto found = members->find(key);
  return found == members->end() ? nullptr : &found->second;
}
