#include "TidewellUI/Agents/MacNowScreenText.h"

#include <algorithm>

#include "TidewellUI/Agents/MacNowShelfTexts.h"
#include "TidewellUI/Agents/RecentNotices.h"
#include "TidewellUI/Wording/SizeTexts.h"

namespace {

using NoticeLine = MacAgentNoticeSettingsModel::NoticeLine;
using Line = MacNowScreenText::Line;

std::vector<std::string> introLines(bool hasAgents, const TidewellCopy& copy) {
  std::vector<std::string> lines;
  if (!hasAgents)
    lines.push_back(copy.text("이 컴퓨터에서 Claude Code, Codex, Antigravity, Grok을 찾지 못했어요.",
                              "Claude Code, Codex, Antigravity and Grok weren't found on this computer."));
  lines.push_back(
      copy.text("남은 공간이 적어지면 연결된 에이전트에게 알려요. 무엇을 지울지는 에이전트가 정해요.",
                "When free space runs low, connected agents are told. The agent decides what "
                "to delete."));
  return lines;
}

Line lineAbout(const MacNowAutoCleanState& state, const MacNowShelfTexts& texts) {
  const TidewellCopy& copy = texts.copy;
  if (!state.isOn) return {copy.text("자동 비우기 꺼짐", "Automatic cleanup off")};
  if (!state.nextCheck || *state.nextCheck <= texts.now)
    return {copy.text("자동 비우기 켜짐", "Automatic cleanup on")};
  return texts.line(copy.text("자동 비우기 켜짐 · 다음 확인 {}", "Automatic cleanup on · next check {}",
                              texts.timeText(*state.nextCheck)),
                    *state.nextCheck);
}

}  // namespace

MacNowScreenText MacNowScreenText::of(const Facts& facts, const TidewellCopy& copy) {
  const MacNowShelfTexts texts = {facts.measurement, facts.now, copy};
  MacNowScreenText text = {.title = copy.text("지금", "Now"),
                           .intro = introLines(!facts.shelves.empty(), copy),
                           .footerNotice = facts.notice,
                           .checkButtonTitle = copy.text("직접 점검하기", "Check by hand")};
  std::vector<NoticeLine> unplaced = facts.recentNotices;
  for (const MacNowModel::AgentShelf& shelf : facts.shelves) {
    const auto isToAnother = [&](const NoticeLine& notice) { return notice.agent != shelf.row.agent; };
    const auto own = std::ranges::stable_partition(unplaced, isToAnother);
    text.shelves.push_back(texts.agentShelf(shelf, {own.begin(), own.end()}));
    unplaced.erase(own.begin(), own.end());
  }
  for (const NoticeLine& notice : unplaced) text.unplacedNotices.push_back(noticeLineText(notice, copy));
  if (facts.unassigned && facts.unassigned->placeCount > 0)
    text.unassigned = texts.unassignedShelf(*facts.unassigned, facts.isUnassignedSearchIncomplete);

  if (!text.shelves.empty() || !text.unplacedNotices.empty())
    text.noticeLimit = copy.text(
        "앱은 에이전트가 무엇을 지웠거나 껐는지 알 수 없어요. 남은 공간의 변화는 다른 일 때문일 수도 있어요.",
        "The app can't tell what an agent deleted or stopped. Changes in free space may have other causes.");
  if (facts.isFolderListTruncated)
    text.truncationNote =
        copy.text("최근에 본 {}곳만 쟀어요.", "Only the {} most recently seen folders were measured.",
                  MacNowSources::folderLimit);
  if (facts.isUnassignedSearchIncomplete && !text.unassigned)
    text.searchIncompleteNote = texts.searchIncompleteNote();

  if (facts.disk && facts.disk->totalBytes > 0)
    text.freeSpace = freeOfTotalText(facts.disk->freeBytes, facts.disk->totalBytes, copy);
  if (facts.autoClean) text.autoCleanLine = lineAbout(*facts.autoClean, texts);
  if (facts.lastCheckDate)
    text.lastCheckLine =
        texts.line(copy.text("마지막 점검: {}", "Last check: {}", texts.timeText(*facts.lastCheckDate)),
                   *facts.lastCheckDate);
  if (facts.hasCheckResult) text.checkResultButtonTitle = copy.text("점검 결과 보기", "Show check result");
  return text;
}

std::vector<MacNowScreenText::Shelf> MacNowScreenText::allShelves() const {
  std::vector<Shelf> all = shelves;
  if (unassigned) all.push_back(*unassigned);
  return all;
}

std::set<AgentKind> MacNowScreenText::agentsWithCards() const {
  std::set<AgentKind> agents;
  for (const Shelf& shelf : shelves)
    if (shelf.agent) agents.insert(*shelf.agent);
  return agents;
}
