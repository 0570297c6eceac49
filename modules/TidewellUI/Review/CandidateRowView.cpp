#include "TidewellUI/Review/CandidateRowView.h"

#include "CleanerCore/Safety/CleanupProofCard.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCheckFileRow.h"
#include "TidewellUI/Page/MacCheckWhyHereFold.h"
#include "TidewellUI/Session/DeveloperCleanupAdvisory.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/HostFolders.h"
#include "foundation/VisibleText.h"
#include "views/Views.h"

namespace {

std::optional<DeveloperCleanupAdvisory> advisoryOf(const CleanupCandidate& candidate,
                                                   const TidewellCopy& copy) {
  return DeveloperCleanupAdvisory::of(candidate.category, candidate.url, copy);
}

TidewellCopy::Candidate wordsOf(const CleanupCandidate& candidate, const TidewellCopy& copy) {
  return {.name = visibleText(candidate.displayName),
          .safety = copy.safetyName(candidate.safety),
          .category = copy.categoryName(candidate.category),
          .size = formattedByteCount(candidate.sizeBytes, copy),
          .location = HostFolders().abbreviated(candidate.url.parent()),
          .reason = copy.categoryFlagReason(candidate.category),
          .recommendedAction = copy.categoryRecommendedAction(candidate.category),
          .appContext = copy.appCacheContextLine(candidate.appCacheContext),
          .guidance = advisoryOf(candidate, copy).transform(&DeveloperCleanupAdvisory::combinedText)};
}

/// Why the candidate is offered, what was checked, and what to know before it goes.
struct Explanation {
  CleanupCandidate candidate;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const TidewellCopy::Candidate words = wordsOf(candidate, copy);
    const Color ink = TidewellDesign::palette(context).ink;
    return vstack(
               {.alignment = Alignment::leading, .spacing = 7},
               text(copy.candidateReviewBasis(words)) | tidewellFont({14, Weight::medium}) | foreground(ink),
               proof(ink),
               when(words.appContext, [&](const std::string& line) { return text(line) | foreground(ink); }),
               when(advisoryOf(candidate, copy),
                    [&](const auto& advisory) { return guidance(advisory, ink); }),
               text(words.reason), text(words.recommendedAction) | foreground(ink))
           | tidewellFont({14}) | foreground(TidewellDesign::palette(context).secondaryText) | selectable();
  }

 private:
  static View block(const std::string& title, View lines) {
    return vstack({.alignment = Alignment::leading, .spacing = 5},
                  text(title) | tidewellFont({12, Weight::semibold}), std::move(lines))
           | accessibility({.children = Accessibility::Children::combined});
  }

  View proof(Color ink) const {
    const CleanupProofCard card = CleanupProofCard::of(candidate);
    return block(
        copy.policyProofCardTitle(),
        group(text(copy.policyCheckText(card.recommendationState)) | tidewellFont({14, Weight::medium})
                  | foreground(ink),
              forEach(card.checks,
                      [&](const CleanupProofCheck& check) { return text(copy.proofCheckLine(check)); }),
              text(copy.dashboardPolicyNote()) | tidewellFont({14, Weight::medium})));
  }

  View guidance(const DeveloperCleanupAdvisory& advisory, Color ink) const {
    return block(copy.text("개발자 정리 안내", "Developer cleanup guidance"),
                 group(text(advisory.title) | tidewellFont({14, Weight::semibold}) | foreground(ink),
                       text(advisory.summary), text(advisory.regeneration), text(advisory.impact),
                       text(advisory.prerequisite), text(advisory.action)));
  }
};

}  // namespace

View CandidateRowView::body(ViewContext&) const {
  const TidewellCopy::Candidate words = wordsOf(candidate, copy);
  std::optional<std::string> safety;
  if (candidate.safety != CleanupSafety::safe) safety = words.safety;
  return MacCheckFileRow{.title = words.name,
                         .titleNote = safety,
                         .subtitle = words.location,
                         .note = words.appContext,
                         .sizeText = words.size,
                         .selection =
                             MacCheckFileRow::Selection{
                                 .isOn = isSelected,
                                 .onToggle = [toggle = actions.onToggle, id = candidate.id] { toggle(id); },
                                 .accessibilityLabel = copy.candidateDetailText(words),
                                 .accessibilityHint = candidateToggleHint(isSelected, copy)},
                         .revealTitle = copy.showInFinderTitle(),
                         .onReveal = [reveal = actions.onReveal, id = candidate.id] { reveal(id); },
                         .whyHere = MacCheckWhyHereFold{copy.text("왜 여기 있나요", "Why is this here?"),
                                                        Explanation{candidate, copy}},
                         .accessory = ignoreMenu()};
}

View CandidateRowView::ignoreMenu() const {
  std::vector<MenuItem> items = actions.ignoreItems(candidate.id, copy);
  if (items.empty()) return {};
  return menu(copy.ignoreMenuTitle(), std::move(items))
         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet}) | idealSize()
         | tooltip(copy.ignoreMenuTitle())
         | accessibility({.label = copy.ignoreMenuTitle() + ", " + visibleText(candidate.displayName)})
         | alignedByWords();
}

bool CandidateRowView::showsSameAs(const CandidateRowView& other) const {
  return candidate == other.candidate && isSelected == other.isSelected
         && copy.language == other.copy.language;
}
