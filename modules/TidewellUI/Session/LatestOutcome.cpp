/*
 * Keeps one outcome together with the set of pages that may tell it. `begin` empties both, except
 * when an undo joins undos that still run, and `end` publishes the result.
 */
#include "TidewellUI/Session/LatestOutcome.h"

#include "TidewellUI/Wording/MacCheckDetailPage.h"

const LatestOutcome::Outcome& LatestOutcome::on(const Page& page) const {
  static const Outcome nothing;
  const bool isOfTrash = !std::holds_alternative<MoveOutcome>(*outcome);
  const bool isTold = pages_->contains(page) || (isOfTrash && page == Page(MacCheckDetailPage::trash));
  return isTold ? *outcome : nothing;
}

void LatestOutcome::begin(FileWork work) {
  const bool isUndo = work == FileWork::restore;
  if (!isUndo || undoCount_ == 0) clear();
  if (isUndo) ++undoCount_;
  showOn(*coordinator_->checkDetail);
}

void LatestOutcome::end(Outcome came) {
  if (const auto* undo = std::get_if<RestoreOutcome>(&came)) {
    undone_ = undone_ ? undone_->joined(*undo) : *undo;
    // With two undos running, the first to end leaves the count at 1 and its result in `undone_`;
    // the second brings it to 0 and the sum is published.
    if (--undoCount_ > 0) return;
    came = *std::exchange(undone_, std::nullopt);
  }
  outcome = std::move(came);
}

void LatestOutcome::clear() {
  outcome = Outcome();
  pages_ = {};
}
