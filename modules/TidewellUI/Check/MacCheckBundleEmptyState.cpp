/*
 * Chooses and words the reason why a page has no candidates: how far the look got comes first, and
 * how much could be read decides between the rest.
 */
#include "TidewellUI/Check/MacCheckBundleEmptyState.h"

MacCheckBundleEmptyState emptyState(const std::optional<MacCheckBundleRow>& row) {
  if (!row) return MacCheckBundleEmptyState::nothingFound;
  // Rows without a look state count as looked at; the findings set one for the app caches alone.
  switch (row->lookState.value_or(MacAppCacheLookState::looked)) {
    case MacAppCacheLookState::notLooked:
      return MacCheckBundleEmptyState::notLooked;
    case MacAppCacheLookState::looking:
      return MacCheckBundleEmptyState::looking;
    case MacAppCacheLookState::couldNotLook:
      return MacCheckBundleEmptyState::couldNotRead;
    case MacAppCacheLookState::looked:
      break;
  }
  // For example, app caches that were looked at, with 0 bytes found and some containers
  // unreadable, give nothingInReadScope.
  return row->bound == MacCheckBound::lowerBound ? MacCheckBundleEmptyState::nothingInReadScope
                                                 : MacCheckBundleEmptyState::nothingFound;
}

std::string emptyStateText(MacCheckBundleEmptyState state, const TidewellCopy& copy) {
  switch (state) {
    case MacCheckBundleEmptyState::nothingFound:
      return copy.noCleanupCandidatesTitle();
    case MacCheckBundleEmptyState::nothingInReadScope:
      return copy.text("읽은 범위에서는 바로 비울 것이 없어요",
                       "Nothing ready to clear in what could be read");
    case MacCheckBundleEmptyState::notLooked:
      return copy.text("아직 보지 않음", "Not looked at yet");
    case MacCheckBundleEmptyState::looking:
      return copy.text("보는 중", "Looking…");
    case MacCheckBundleEmptyState::couldNotRead:
      return copy.couldNotReadText();
  }
  return {};
}
