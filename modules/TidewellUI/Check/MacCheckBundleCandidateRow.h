#pragma once

#include "TidewellUI/Check/MacCheckBundleCandidateLine.h"
#include "TidewellUI/Wording/CleanupIgnoreDuration.h"
#include "views/Menu.h"

/// What can be done with a candidate of a page, by its id. A row that shows the same as before keeps them, so
/// they have to reach the model as it is then.
struct MacCheckCandidateActions {
  std::function<void(const std::string& id)> onToggle;
  std::function<void(const std::string& id)> onReveal;
  /// For how long it can be hidden, if at all.
  std::function<std::vector<CleanupIgnoreDuration>(const std::string& id)> ignoreDurations;
  std::function<void(const std::string& id, CleanupIgnoreDuration)> onIgnore;

  /// One for each time that it can be hidden for.
  std::vector<MenuItem> ignoreItems(const std::string& id, const TidewellCopy& copy) const;
};

/// What pressing a candidate does, for screen readers.
std::string candidateToggleHint(bool isOn, const TidewellCopy& copy);

/// A candidate that can be chosen. What else can be done with it shows while the pointer or the keyboard
/// focus is on the row.
struct MacCheckBundleCandidateRow {
  MacCheckBundleCandidateLine line;
  MacCheckCandidateActions actions;
  TidewellCopy copy;

  View body(ViewContext& context) const;
  /// Spares a long list from being built anew when one of its rows changes.
  bool showsSameAs(const MacCheckBundleCandidateRow& other) const {
    return line == other.line && copy.language == other.copy.language;
  }

 private:
  View toggle(ViewContext& context) const;
  View title(ViewContext& context) const;
  View buttons() const;
  /// "title, trailing title".
  std::string name() const;
  std::string spokenName() const;
  MenuItem revealItem() const;
};
