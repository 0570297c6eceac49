#pragma once

#include "CleanerCore/Model/CleanupCandidate.h"
#include "TidewellUI/Check/MacCheckBundleCandidateRow.h"

/// A candidate that the user should look at closely: all that is known about it unfolds below the row.
struct CandidateRowView {
  CleanupCandidate candidate;
  bool isSelected = false;
  MacCheckCandidateActions actions;
  TidewellCopy copy;

  View body(ViewContext& context) const;
  /// The actions go by the id and reach the live model.
  bool showsSameAs(const CandidateRowView& other) const;

 private:
  View ignoreMenu() const;
};
