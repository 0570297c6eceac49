#pragma once

#include <functional>

#include "TidewellUI/Insights/InsightReview.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// What can be done with the files of an insight page. It reaches the live model.
struct InsightFileActions {
  /// Chooses all of them, or none when all are chosen.
  std::function<void(const std::vector<std::string>& ids)> onToggle;
  std::function<void(const Path&)> onReveal;
};

/// One file on an insight page. Installers can only be looked at; everything else can be chosen, if it's
/// safe.
struct InsightFileRowView {
  std::shared_ptr<const InsightReview> review;
  const FileInsight* file;
  bool isSelected = false;
  /// Of the file's group, when the file is the copy to keep.
  std::optional<DuplicateKeeperRecommendation> recommendation = {};
  InsightFileActions actions;
  TidewellCopy copy;

  View body(ViewContext& context) const;
  bool showsSameAs(const InsightFileRowView& other) const;

 private:
  /// A word on what the file is here.
  std::optional<std::string> badge() const;
  /// Why it can't be chosen.
  std::optional<std::string> obstacle() const;
};
