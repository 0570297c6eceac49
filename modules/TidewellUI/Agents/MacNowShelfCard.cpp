#include "TidewellUI/Agents/MacNowShelfCard.h"

#include "TidewellUI/Agents/MacAgentNoticeConnectionButton.h"
#include "TidewellUI/Agents/MacAgentNoticeNoticeLines.h"
#include "TidewellUI/Agents/MacNowRows.h"
#include "TidewellUI/Agents/MacNowSceneView.h"
#include "TidewellUI/Agents/MacNowShelfSummary.h"
#include "TidewellUI/Animals/MacNowAnimalChooser.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/FoldButton.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "views/Views.h"

View MacNowShelfCard::head(const Binding<bool>& isShowingTapLine, ViewContext& context) const {
  if (!scene) return MacNowShelfSummary{shelf} | fillWidth(Alignment::leading);
  const double size = MacNowShelfSummary::animalChooserSize(context);
  const Binding<MacNowAnimal> animal = {
      [animal = scene->animal] { return animal; },
      [choose = chooseAnimal, agent = scene->agent](MacNowAnimal chosen) { choose(agent, chosen); }};
  const View paw = symbol(TidewellSymbol::pawprint) | tidewellFont({16})
                   | foreground(TidewellDesign::palette(context).secondaryText) | fill()
                   | accessibilityHidden();
  // It lies over the summary, which is read out as one.
  const View chooser = MacNowAnimalChooser{paw, scene->animalChooserLabel, animal, controls.copy}
                       | buttonStyle(PlainButtonStyle()) | frame({.width = size, .height = size});
  return hstack({.alignment = Alignment::top, .spacing = 16},
                MacNowShelfSummary{shelf, scene->tapLine, isShowingTapLine.get()}
                    | fillWidth(Alignment::leading),
                MacNowSceneView{*scene, isShowingTapLine})
         | overMark(std::string(MacNowShelfSummary::animalChooserSlot), chooser);
}

View MacNowShelfCard::notices(const Binding<bool>& isShowing, ViewContext& context) const {
  if (!shelf.lastNoticeDetail && !shelf.recentNoticesToggle) return {};
  const View last = when(shelf.lastNoticeDetail, [&](const std::string& detail) {
    return text(detail) | tidewellFont({14}) | foreground(TidewellDesign::palette(context).secondaryText)
           | idealHeight();
  });
  const View earlier = when(shelf.recentNoticesToggle, [&](const std::string& title) {
    return group(FoldButton{title, isShowing},
                 when(isShowing.get(), [&] { return MacNowNoticeRows{shelf.recentNoticeRows}; }));
  });
  return vstack({.alignment = Alignment::leading}, last, earlier);
}

View MacNowShelfCard::controlRow(const Binding<bool>& isExpanded) const {
  const View folders =
      when(shelf.folderCount, [&](const std::string& count) { return FoldButton{count, isExpanded}; });
  const View connection = when(shelf.connectionControl, [&](const auto& control) {
    return MacAgentNoticeConnectionButton{controls, *shelf.agent, control};
  });
  return besideOrBelow({.below = 12}, folders, connection);
}

View MacNowShelfCard::piles() const {
  return vstack(
      {.alignment = Alignment::leading},
      forEach(shelf.piles, &MacNowScreenText::Pile::path,
              [&](const MacNowScreenText::Pile& pile) {
                return MacNowPileRow{pile, [onReveal = onReveal, path = pile.path] { onReveal(path); }};
              }),
      when(shelf.morePlaces,
           [](const std::string& count) { return MacCleanCardNote{count} | padding({.horizontal = 18}); }));
}

View MacNowShelfCard::body(ViewContext& context) const {
  const bool isHeadAlone = context[macCleanColumnPart] == MacCleanColumnPart::alwaysVisible;
  const auto folds = context.state<Folds>(initialFolds);
  const auto notes = [&] {
    return vstack({.alignment = Alignment::leading},
                  forEach(shelf.notes, [](const std::string& note) { return MacCleanCardNote{note}; }));
  };
  const auto message = [&](AgentKind agent) {
    return MacAgentNoticeNoticeLines{controls, {MacAgentNoticePlacement::Kind::card, agent}};
  };
  const auto details = [&] {
    return group(notices(folds.binding(&Folds::isShowingNotices), context), when(!shelf.notes.empty(), notes),
                 controlRow(folds.binding(&Folds::isExpanded)), when(shelf.agent, message),
                 when(folds->isExpanded, [&] { return piles(); }));
  };
  return vstack({.alignment = Alignment::leading, .spacing = 16},
                head(context.state(false).binding(), context), when(!isHeadAlone, details))
         | largeCard(28) | accessibility({.label = isHeadAlone ? std::nullopt : std::optional(shelf.title)});
}
