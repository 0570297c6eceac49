#pragma once

#include "TidewellUI/Insights/InsightFileRowView.h"

struct InsightSectionActions {
  std::function<void()> onBack;
  std::function<void()> onMove;
  /// Puts back what the last move took from this page.
  std::function<void()> onUndo;
  std::function<void()> onOpenTrash;
  InsightFileActions file;
};

/// The page of the large files, downloads, duplicates or installers that a scan found.
struct InsightSectionPage {
  MacInsightFileSection section;
  std::shared_ptr<const InsightReview> review;
  std::shared_ptr<const std::set<std::string>> selectedIDs;
  /// How many things of this page lie in the Trash since the last move; 0 once none of them can come back.
  std::int64_t movedCount = 0;
  InsightSectionActions actions;
  TidewellCopy copy;
  // What goes on while nothing can be moved or put back
  std::optional<std::string> moveObstacle = {}, undoObstacle = {};
  /// What came of the last move, where it's always in sight.
  View status = {};

  View body(ViewContext& context) const;

 private:
  View head(ViewContext& context, const InsightChoice& choice) const;
  View list() const;
};
