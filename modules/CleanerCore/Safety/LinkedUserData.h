#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "foundation/Path.h"

/// What is protected by its name is protected where a link in its place leads, too: "~/.config/Signal" may be
/// one to "~/Documents/signal". This is such a place, or one on the way there from "/".
class LinkedUserData {
 public:
  explicit LinkedUserData(const std::set<Path>& places = {});

  /// Looks for the links of whoever runs the program. What `top` gives from then on goes by them, so do it
  /// before each check and each cleanup.
  static void lookUp();
  /// "/", with all that was found last. It stays as it is when somebody looks again.
  static const LinkedUserData& top();

  /// What the name, in lower case, leads to; null when nothing was found there.
  const LinkedUserData* find(std::string_view name) const;
  bool isProtected() const { return isProtected_; }

 private:
  bool isProtected_ = false;
  std::map<std::string, std::unique_ptr<LinkedUserData>, std::less<>> inside_;
};
