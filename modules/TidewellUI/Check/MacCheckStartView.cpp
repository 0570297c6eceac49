#include "TidewellUI/Check/MacCheckStartView.h"

#include "TidewellUI/Check/MacCheckFreeSpace.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/OpenableRow.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "views/Views.h"

MacCleanColumn MacCheckStartView::column() const {
  const bool hasNews = facts.notice || facts.didLastCheckStop;
  return {.stage = hasNews ? MacCleanStage::quiet : MacCleanStage::beforeCheck,
          .card = {.ring = diskUsage(facts.disk),
                   .centre = freeSpaceCentre(facts.disk, copy, diskUsageText(facts.disk, copy)),
                   .primaryTitle = copy.text("저장공간 점검하기", "Check Storage"),
                   .primaryObstacle = facts.obstacle,
                   .primaryPurpose = "check",
                   .inheritsFocusAtPrimary = true,
                   .onPrimary = actions.onStart,
                   .notes = notes()},
          .copy = copy,
          .below = when(facts.agentLine, [&](const std::string& line) {
            return OpenableRow{.text = {.title = line}, .action = actions.onOpenAgents};
          })};
}

View MacCheckStartView::notes() const {
  // While it has news, the animal says nothing, and this is said here.
  const View promise = when(facts.notice || facts.didLastCheckStop, [&] {
    return MacCleanCardNote{
        copy.text("살펴보기만 하고 아무것도 지우지 않아요", "Looks only. Nothing is deleted.")};
  });
  const View notice = when(facts.notice, [](const std::string& words) { return MacCleanCardNote{words}; });
  if (!facts.lastCheckDate) return group(promise, notice);

  const MacCleanCardNote lastCheck = {lastCheckText(*facts.lastCheckDate, copy)};
  if (!facts.trendLine) return group(promise, notice, lastCheck);
  const MacCleanCardNote trend = {*facts.trendLine};
  return group(promise, notice,
               firstThatFits(Axis::horizontal, hstack({.spacing = 16}, lastCheck, spacer(), trend),
                             vstack({.alignment = Alignment::leading, .spacing = 8}, lastCheck, trend)));
}
