#pragma once

#include "CleanerCore/Model/ScanLocation.h"

/// Which of the things directly inside a scan location's folder count at all.
struct ChildRules {
  std::set<std::string> excludedNames;       ///< In lower case, with "*" for any text.
  std::set<std::string> includedExtensions;  ///< If there are any, only files with one of them count.

  std::set<std::string> includedNames;  ///< If there are any, only these count.

  explicit ChildRules(const ScanLocation& location)
      : excludedNames(location.excludedChildNames),
        includedExtensions(location.includedChildPathExtensions),
        includedNames(location.includedChildNames) {}

  bool admit(std::string_view name, bool isFile) const {
    return admitName(name) && (isFile || includedExtensions.empty());
  }
  /// For something that isn't there, such as what is to come back from the Trash.
  bool admitName(std::string_view name) const;

  bool operator==(const ChildRules&) const = default;

 private:
  bool isExcluded(std::string_view name) const;
};
