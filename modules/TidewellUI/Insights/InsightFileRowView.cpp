#include "TidewellUI/Insights/InsightFileRowView.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Insights/InsightTexts.h"
#include "TidewellUI/Page/MacCheckFileRow.h"
#include "TidewellUI/Page/MacCheckWhyHereFold.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/HostFolders.h"
#include "foundation/VisibleText.h"
#include "text/Lists.h"
#include "views/Views.h"

namespace {

/// Why the file is listed, and how careful one should be with it.
struct Explanation {
  std::string detail, safety;
  std::optional<std::string> obstacle, otherNames;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const auto line = [&](const std::string& words) {
      return text(words) | tidewellFont({14}) | foreground(palette.ink) | selectable() | idealHeight();
    };
    return vstack({.alignment = Alignment::leading, .spacing = 4}, line(detail), when(obstacle, line),
                  when(otherNames, line), when(!safety.empty(), [&] {
                    return text(safety) | tidewellFont({12}) | foreground(palette.secondaryText);
                  }));
  }
};

}  // namespace

std::optional<std::string> InsightFileRowView::badge() const {
  if (recommendation) return copy.text("남겨 둘 항목", "Keeper");
  if (!review->canSelect(*file)) return copy.text("확인 전용", "Review only");
  if (!file->isSingleLinked()) return copy.text("이것만 지우면 공간이 늘지 않음", "Frees no space by itself");
  if (file->kind == FileInsightKind::duplicate) return copy.text("추가 사본", "Extra copy");
  return std::nullopt;
}

std::optional<std::string> InsightFileRowView::obstacle() const {
  const ReviewOnly* reviewOnly = review->reviewOnly(*file);
  return reviewOnly ? std::optional(reviewOnlyText(*reviewOnly, copy)) : std::nullopt;
}

View InsightFileRowView::body(ViewContext&) const {
  const bool isInstaller = file->kind == FileInsightKind::securitySignal;
  const std::string size = formattedByteCount(file->sizeBytes, copy);
  const std::string detail = insightRowDetailText(*file, recommendation, review->report().scannedAt, copy);
  std::optional<std::string> otherNames;
  if (!file->isSingleLinked())
    otherNames =
        copy.text("같은 파일이 다른 곳에도 있습니다. 모두 지워야 공간이 늘어납니다.",
                  "The same file is also in another place. Space is freed once it’s deleted everywhere.");
  const std::string safety = isInstaller ? "" : copy.safetyName(file->safety);

  const std::string name = visibleText(file->displayName);
  MacCheckFileRow row = {.title = name,
                         .subtitle = HostFolders().abbreviated(file->url.parent()),
                         .sizeText = size,
                         .revealTitle = copy.showInFinderTitle(),
                         .onReveal = [reveal = actions.onReveal, place = file->url] { reveal(place); },
                         .whyHere = MacCheckWhyHereFold{copy.text("왜 여기 있나요", "Why is this here?"),
                                                        Explanation{detail, safety, obstacle(), otherNames}}};
  if (isInstaller) return row;

  row.note = badge();
  std::vector<std::string> spoken = {name, size, safety, detail};
  if (row.note) spoken.push_back(*row.note);
  row.selection =
      MacCheckFileRow::Selection{.isOn = isSelected,
                                 .isEnabled = review->canSelect(*file),
                                 .onToggle = [toggle = actions.onToggle, id = file->id] { toggle({id}); },
                                 .accessibilityLabel = joinedWithAnd(spoken, copy.locale()),
                                 .accessibilityHint = obstacle().value_or(row.subtitle)};
  return row;
}

bool InsightFileRowView::showsSameAs(const InsightFileRowView& other) const {
  return *file == *other.file && isSelected == other.isSelected && recommendation == other.recommendation
         && obstacle() == other.obstacle() && review->report().scannedAt == other.review->report().scannedAt
         && copy.language == other.copy.language;
}
