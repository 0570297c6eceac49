#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"

#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/Covers/MacOnboardingCoverView.h"
#include "TidewellUI/Dashboard/MacDashboardSidebar.h"
#include "TidewellUI/Dashboard/Pages/AgentsPage.h"
#include "TidewellUI/Dashboard/Pages/CandidatePage.h"
#include "TidewellUI/Dashboard/Pages/CheckPage.h"
#include "TidewellUI/Dashboard/Pages/InsightPage.h"
#include "TidewellUI/Dashboard/Pages/RecordsPage.h"
#include "TidewellUI/Dashboard/Pages/SettingsPage.h"
#include "TidewellUI/Dashboard/Pages/SystemDataPage.h"
#include "TidewellUI/Dashboard/Pages/TrashPage.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Insights/InsightTexts.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "desktop/Application.h"
#include "views/Views.h"

namespace {

/// The page of the open section.
struct DetailPane {
  MacDashboard* dashboard;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const MacDashboardCoordinator& coordinator = *dashboard->models.coordinator;
    context.observe(coordinator);
    switch (*coordinator.selectedSection) {
      case MacDashboardSection::dashboard:
        break;
      case MacDashboardSection::agents:
        if (!dashboard->models.now) break;
        return AgentsPage{dashboard, copy};
      case MacDashboardSection::reviewEvidence:
        return RecordsPage{dashboard, copy};
      case MacDashboardSection::settings:
        return SettingsPage{dashboard, copy};
    }
    // Readers say on which page they are before what is in focus there.
    if (const auto& route = *coordinator.checkDetail)
      return detailPage(*route) | accessibility({.label = copy.checkTitle(*route)});
    return CheckPage{dashboard};
  }

 private:
  View detailPage(const MacCheckDetailRoute& route) const {
    if (const auto* section = std::get_if<MacInsightFileSection>(&route))
      return InsightPage{dashboard, *section, copy} | id(*section);
    if (const auto* page = std::get_if<MacCheckDetailPage>(&route)) {
      switch (*page) {
        case MacCheckDetailPage::customFolders:
          break;
        case MacCheckDetailPage::trash:
          return TrashPage{dashboard, copy};
        case MacCheckDetailPage::systemData:
          return SystemDataPage{dashboard, copy};
      }
    }
    return CandidatePage{dashboard, route, copy};
  }
};

/// Asks whether `moves` shall begin with what it has made ready.
template <class Moves>
Dialog moveQuestion(Moves& moves, InsightMoveConfirmation words, const TidewellCopy& copy) {
  using Role = Dialog::Button::Role;
  return {.id = "move",
          .title = std::move(words.title),
          .message = std::move(words.message),
          .buttons = {
              {.title = copy.cancelTitle(),
               .action = [&moves] { moves.cancelMove(); },
               .role = Role::cancel,
               .isDefault = true},
              {.title = std::move(words.moveTitle), .action = [&moves] { moves.performConfirmedMove(); }}}};
}

std::optional<Dialog> moveConfirmation(MacDashboard& dashboard, const TidewellCopy& copy) {
  if (!*dashboard.state->pendingCleanSelection) return std::nullopt;
  return moveQuestion(dashboard.moves,
                      {.title = copy.moveSelectionConfirmationTitle(),
                       .message = *dashboard.state->pendingCleanMessage,
                       .moveTitle = copy.moveSelectedToTrashTitle()},
                      copy);
}

std::optional<Dialog> insightMoveConfirmation(MacDashboard& dashboard, const TidewellCopy& copy) {
  const auto section = *dashboard.state->pendingInsightSection;
  if (!section) return std::nullopt;
  return moveQuestion(dashboard.insightMoves,
                      InsightMoveConfirmation::of(*section, *dashboard.state->pendingInsightChoice, copy),
                      copy);
}

std::optional<Dialog> revealFailure(MacDashboard& dashboard, const TidewellCopy& copy) {
  const auto& alert = *dashboard.state->finderRevealAlert;
  if (!alert) return std::nullopt;
  return Dialog{.id = alert->id.text(),
                .title = alert->title,
                .message = alert->message,
                .buttons = {{.title = copy.okTitle(),
                             .action = [&dashboard] { dashboard.state->finderRevealAlert = std::nullopt; },
                             .role = Dialog::Button::Role::cancel,
                             .isDefault = true}}};
}

std::vector<MacDashboardSection> sections(const MacDashboard& dashboard) {
  const auto all = allCases<MacDashboardSection>();
  std::vector<MacDashboardSection> sections(all.begin(), all.end());
  if (!dashboard.models.now) std::erase(sections, MacDashboardSection::agents);
  return sections;
}

/// Introduces the section that is open, over everything else.
struct Cover {
  MacOnboardingCovers* covers;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    context.observe(*covers);
    return when(covers->presentation->current(),
                [&] {
                  return MacOnboardingCoverView{*covers->presentation, copy,
                                                [covers = covers] { covers->advance(); }};
                })
           | filterKeys([covers = covers](const KeyPress& press) { return covers->swallows(press); });
  }
};

}  // namespace

View MacCleanerDashboardView::body(ViewContext& context) const {
  const TidewellLook look = storedLook(context);
  const TidewellCopy copy = {look.language};
  MacDashboardCoordinator& coordinator = *dashboard->models.coordinator;
  context.observe(coordinator);
  context.observe(*dashboard->state);

  const Binding<MacDashboardSection> section = {
      [&coordinator] { return *coordinator.selectedSection; },
      [dashboard = dashboard](MacDashboardSection selected) { dashboard->open(selected); }};
  return hstack({.spacing = 0},
                MacDashboardSidebar{.selectedSection = section,
                                    .entries = sections(*dashboard),
                                    .disk = dashboard->state->knownDiskSnapshot(),
                                    .copy = copy}
                    | tidewellSurface(TidewellSurfaceLevel::grouped),
                DetailPane{dashboard, copy} | padding(24) | fill())
         | tidewellSurface(TidewellSurfaceLevel::base) | overlay(Cover{&dashboard->covers, copy})
         | onEvent(Application::becameActive(),
                   [findings = &dashboard->freshFindings] { findings->lookAgain(); })
         | task([findings = &dashboard->freshFindings] { return MacFreshFindings::followTrash(findings); })
         | dialog(moveConfirmation(*dashboard, copy)) | dialog(insightMoveConfirmation(*dashboard, copy))
         | dialog(revealFailure(*dashboard, copy)) | tidewellLook(look);
}
