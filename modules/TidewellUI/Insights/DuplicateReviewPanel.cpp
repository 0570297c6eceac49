#include "TidewellUI/Insights/DuplicateReviewPanel.h"

#include "CleanerCore/Insights/FreedBytes.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGroupedList.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Insights/InsightTexts.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/EmptyStateCard.h"
#include "TidewellUI/Page/MacCheckWhyHereFold.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "views/Views.h"

using enum DuplicateGroupSelectionState;

namespace {

std::string selectionText(const DuplicateReviewGroupPresentation& group, const TidewellCopy& copy) {
  switch (group.selectionState) {
    case unavailable:
      return copy.text("현재 선택 가능한 항목 없음", "none currently selectable");
    case none:
      return copy.text("선택 0개 / 선택 가능 {}개", "0 selected / {} selectable", group.selectableCount);
    case partial:
      return copy.text("일부 선택: {}개 / 선택 가능 {}개", "Partially selected: {} / {} selectable",
                       group.selectedCount, group.selectableCount);
    case all:
      return copy.text("선택 가능한 추가 사본 {}개 모두 선택됨",
                       {"The selectable extra is selected", "All {} selectable extras selected"},
                       group.selectableCount);
  }
  return {};
}

std::string selectionLine(const DuplicateReviewGroupPresentation& group, const TidewellCopy& copy) {
  const std::string selection = selectionText(group, copy);
  const std::string extras =
      copy.text("추가 사본 {}개", {"{} extra copy", "{} extra copies"}, group.extraCount);
  return group.selectionState == unavailable ? copy.middleDotJoined(extras, selection)
                                             : copy.middleDotJoined(selection, extras);
}

/// By which rule files count as equal, and what removing copies frees.
struct ExplanationCard {
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const auto small = [&](const std::string& words) {
      return text(words) | tidewellFont({12}) | foreground(palette.secondaryText) | idealHeight();
    };
    const View upperBound =
        vstack({.alignment = Alignment::leading, .spacing = 6},
               small(copy.text("사본을 지워도 그 크기만큼 공간이 늘지 않을 수 있습니다.",
                               "Deleting copies can free less space than their size.")),
               MacCheckWhyHereFold{
                   .title = copy.text("왜 그런가요", "Why it can be less"),
                   .content = small(copy.text(
                       "회수 예상량은 상한입니다. 하드링크로 같은 파일을 가리키는 사본은 회수량에서 빼지만, "
                       "사본끼리 블록을 나눠 쓰는 파일 시스템도 있어 실제 회수량은 더 적을 수 있습니다.",
                       "Reclaim estimates are an upper bound. Copies that point at the same file through "
                       "hardlinks are excluded, but some file systems share blocks between copies without "
                       "telling, so real recovered space can be smaller.")),
                   .gap = 4});
    return vstack({.alignment = Alignment::leading, .spacing = 8},
                  besideOrBelow({.beside = 28, .below = 2, .alignment = Alignment::firstTextBaseline},
                                text(copy.text("바이트 단위 동일성 검증", "Identical to the last byte"))
                                    | tidewellFont({14, Weight::semibold}) | foreground(palette.ink),
                                small(copy.text("전체 파일 SHA-256", "Full-file SHA-256"))),
                  small(copy.text("20MB 이상인 파일만 비교합니다.", "Files of 20 MB and more are compared.")),
                  upperBound)
           | noteBox({.horizontal = 14, .vertical = 14});
  }
};

struct GroupCard {
  DuplicateReviewPanel panel;
  size_t index;  ///< Among the groups of the review.

  View body(ViewContext& context) const {
    const auto state = presentation();
    const auto recommendation = group().keeperRecommendation();
    const View toggle =
        button(state.selectionState == all ? panel.copy.text("묶음 선택 해제", "Deselect group")
                                           : panel.copy.text("추가 사본 선택", "Select extras"),
               [toggle = panel.actions.onToggle, ids = extraIDs()] { toggle(ids); })
        | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet}) | idealSize()
        | disabled(state.selectionState == unavailable) | alignedByWords();
    const View note = when(index == panel.review->clearGroupCount(), [&] {
      return text(panel.copy.text("아래 사본은 직접 선택하세요. 그 자리에서 쓰이는 사본일 수도 있고, 남겨 둘 "
                                  "파일이 동기화 폴더나 백업에서 사라질 수도 있습니다.",
                                  "Choose from these yourself. Copies may be needed where they are, or the "
                                  "one that stays may disappear from a synced folder or a backup."))
             | tidewellFont({14}) | foreground(TidewellDesign::palette(context).ink) | idealHeight()
             | padding({.vertical = 8});
    });
    return vstack(
        {.alignment = Alignment::leading, .spacing = 8}, note,
        besideOrBelow({.beside = 20, .alignment = Alignment::top, .textWidth = scaledFontSize(240, context)},
                      header(context, state, recommendation), toggle),
        rows(recommendation));
  }

  /// A tick in another group leaves this one as it is.
  bool showsSameAs(const GroupCard& other) const {
    return panel.review == other.panel.review && index == other.index
           && panel.copy.language == other.panel.copy.language
           && (panel.selectedIDs == other.panel.selectedIDs || selectedHere() == other.selectedHere());
  }

 private:
  const DuplicateFileGroup& group() const { return *panel.review->duplicateGroups()[index]; }
  DuplicateReviewGroupPresentation presentation() const {
    return DuplicateReviewGroupPresentation::of(group(), *panel.review, *panel.selectedIDs);
  }
  std::vector<std::string> extraIDs() const {
    std::vector<std::string> ids;
    for (const FileInsight& file : group().extraFiles()) ids.push_back(file.id);
    return ids;
  }
  std::vector<bool> selectedHere() const {
    std::vector<bool> selected;
    for (const FileInsight& file : group().files) selected.push_back(panel.selectedIDs->contains(file.id));
    return selected;
  }

  View header(ViewContext& context, const DuplicateReviewGroupPresentation& state,
              const std::optional<DuplicateKeeperRecommendation>& recommendation) const {
    const auto& palette = TidewellDesign::palette(context);
    const TidewellCopy& copy = panel.copy;
    const auto small = [&](const std::string& words) {
      return text(words) | tidewellFont({12}) | foreground(palette.secondaryText) | idealHeight();
    };
    const View hardLinks = when(group().hasHardLinkedExtras(), [&] {
      return small(copy.text(
          "하드링크로 블록을 공유하는 추가 사본 {}는 회수 예상량에서 제외했습니다. 이 경로를 지워도 공간은 "
          "회수되지 않습니다.",
          "Excluded {} of extra copies that share blocks through hardlinks. Deleting those paths recovers no "
          "space.",
          formattedByteCount(group().hardLinkedExtraBytes(), copy)));
    });
    return vstack(
        {.alignment = Alignment::leading, .spacing = 2},
        text(copy.text("중복 묶음 {} · {}개 사본", "Duplicate group {} · {} copies", index + 1,
                       group().files.size()))
            | tidewellFont({14, Weight::semibold}) | foreground(palette.ink),
        small(copy.text(
            "추가 사본 총량 {} · 현재 선택 가능 {}", "Total extra-copy bytes {} · currently selectable {}",
            formattedByteCount(state.extraBytes, copy), formattedByteCount(state.selectableBytes, copy))),
        hardLinks, small(selectionLine(state, copy)),
        when(recommendation, [&](const DuplicateKeeperRecommendation& reasons) {
          return small(copy.duplicateKeeperReason(reasons));
        }));
  }

  View rows(const std::optional<DuplicateKeeperRecommendation>& recommendation) const {
    const std::shared_ptr<const std::vector<FileInsight>> files(panel.review, &group().files);
    return TidewellGroupedList{
        .isLazy = true,
        .rows = forEachInView(
            files, &FileInsight::id,
            [panel = panel, keeper = group().keeper(), recommendation](const FileInsight& file) {
              return InsightFileRowView{.review = panel.review,
                                        .file = &file,
                                        .isSelected = panel.selectedIDs->contains(file.id),
                                        .recommendation = &file == keeper ? recommendation : std::nullopt,
                                        .actions = panel.actions,
                                        .copy = panel.copy};
            })};
  }
};

}  // namespace

DuplicateReviewGroupPresentation DuplicateReviewGroupPresentation::of(
    const DuplicateFileGroup& group, const InsightReview& review, const std::set<std::string>& selectedIDs) {
  DuplicateReviewGroupPresentation shown = {.extraBytes = group.reclaimableExtraBytes()};
  FreedBytes selectable;
  for (const FileInsight& extra : group.extraFiles()) {
    ++shown.extraCount;
    if (!review.canSelect(extra)) continue;
    ++shown.selectableCount;
    selectable.add(extra);
    if (selectedIDs.contains(extra.id)) ++shown.selectedCount;
  }
  shown.selectableBytes = selectable.total();
  shown.selectionState = shown.selectableCount == 0                     ? unavailable
                         : shown.selectedCount == 0                     ? none
                         : shown.selectedCount == shown.selectableCount ? all
                                                                        : partial;
  return shown;
}

View DuplicateReviewPanel::body(ViewContext&) const {
  const auto& groups = review->duplicateGroups();
  const View list =
      lazyVstack({.alignment = Alignment::leading, .spacing = 18},
                 forEachInView(
                     groups.size(),
                     [review = review](size_t index) { return ViewId(review->duplicateGroups()[index]->id); },
                     [panel = *this](size_t index) { return GroupCard{panel, index}; }));
  return vstack({.alignment = Alignment::leading, .spacing = 14}, ExplanationCard{copy},
                groups.empty()
                    ? View(EmptyListNote{copy.text("표시할 항목 없음", "No items to show"),
                                         insightSectionEmptyText(MacInsightFileSection::duplicates, copy)})
                    : list);
}
