#include "TidewellUI/Agents/MacNowShelfTexts.h"

#include <algorithm>

#include "TidewellUI/Agents/AgentTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "TidewellUI/Wording/TimeTexts.h"
#include "text/Lists.h"

namespace {

using Settings = MacAgentNoticeSettingsModel;
using NoticeLine = Settings::NoticeLine;
using Shelf = MacNowScreenText::Shelf;
using Line = MacNowScreenText::Line;
using PillKind = MacNowScreenText::StatusPill::Kind;

std::string listOf(const std::set<AgentKind>& agents, const TidewellCopy& copy) {
  std::vector<std::string> names;
  for (const AgentKind agent : agents) names.push_back(displayName(agent));
  return joinedWithAnd(names, copy.locale());
}

/// Its last two components: "app/build".
std::string shortName(const Path& path) {
  const Path parent = path.parent();
  return parent.name() == "/" ? Path(std::string(path.name())).display()
                              : (Path(std::string(parent.name())) / path.name()).display();
}

std::string kindName(const StoragePile& pile, const TidewellCopy& copy) {
  switch (pile.kind) {
    case StoragePile::Kind::workspaceBuildOutput:
      if (!pile.otherFile) return copy.text("빌드 결과물", "Build output");
      if (pile.otherFile->empty()) return copy.text("빌드 폴더", "Build folder");
      return copy.text("다른 파일이 있는 빌드 폴더", "Build folder with other files") + " ("
             + Path(*pile.otherFile).display() + ")";
    case StoragePile::Kind::derivedData:
      return copy.text("Xcode 빌드 데이터", "Xcode build data");
    case StoragePile::Kind::sessionTemp:
      return copy.text("세션 임시 폴더", "Session temp folder");
  }
  return {};
}

/// Nothing when it isn't known.
std::optional<std::string> sizeText(const PileSize& size, const TidewellCopy& copy) {
  if (size.kind == PileSize::Kind::exact) return formattedByteCount(size.bytes, copy);
  if (size.kind == PileSize::Kind::unknown || size.bytes <= 0) return std::nullopt;
  return boundedSize(size.bytes, MacCheckBound::lowerBound, copy);
}

/// Nothing when too little is known of the sizes.
std::optional<std::string> totalText(const MacNowPileList& piles, const TidewellCopy& copy) {
  const auto total = piles.minimumTotalBytes;
  if (!total || (*total < 1 && !piles.hasOnlyExactSizes)) return std::nullopt;
  return piles.hasOnlyExactSizes ? formattedByteCount(*total, copy)
                                 : boundedSize(*total, MacCheckBound::lowerBound, copy);
}

std::string clearableTitle(const TidewellCopy& copy) {
  return copy.text("비울 수 있는 것", "Can be cleared");
}

/// What became of the free space after a notice.
std::optional<std::string> freeSpaceChangeText(const NoticeLine& notice, const TidewellCopy& copy) {
  using enum NoticeLine::Change::Kind;
  if (notice.comparison == NoticeLine::Comparison::notCompared) return std::nullopt;
  const bool isLater = notice.comparison == NoticeLine::Comparison::laterNotice;
  const std::string amount = formattedByteCount(notice.change.bytes, copy);
  switch (notice.change.kind) {
    case grew:
      return isLater ? copy.text("다음 확인 때 전체 남은 공간이 {} 더 많았어요.",
                                 "At the next check, total free space was {} higher.", amount)
                     : copy.text("지금은 알린 때보다 전체 남은 공간이 {} 더 많아요.",
                                 "Total free space is now {} higher than when this notice was sent.", amount);
    case shrank:
      return isLater ? copy.text("다음 확인 때 전체 남은 공간이 {} 더 적었어요.",
                                 "At the next check, total free space was {} lower.", amount)
                     : copy.text("지금은 알린 때보다 전체 남은 공간이 {} 더 적어요.",
                                 "Total free space is now {} lower than when this notice was sent.", amount);
    case same:
      return isLater ? copy.text("다음 확인 때 전체 남은 공간은 그대로였어요.",
                                 "At the next check, total free space was about the same.")
                     : copy.text("지금 전체 남은 공간은 알린 때와 거의 같아요.",
                                 "Total free space is now about the same as when this notice was sent.");
    case unknown:
      break;
  }
  return std::nullopt;
}

/// The one that the summary calls the last.
const NoticeLine* lastNotice(const MacNowNoticeSummary& summary, const std::vector<NoticeLine>& notices) {
  if (!summary.last || summary.last->kind == NoticeRecord::Kind::readFailed) return nullptr;
  const bool isOfMemory = summary.last->kind == NoticeRecord::Kind::memoryNotified;
  const auto last = std::ranges::find_if(notices, [&](const NoticeLine& notice) {
    return notice.date == summary.last->date && notice.memoryLevel.has_value() == isOfMemory;
  });
  return last == notices.end() ? nullptr : &*last;
}

}  // namespace

std::string MacNowShelfTexts::timeText(Date date) const {
  return timeAgoText(MacNowTimeAgo::byDay(date, now), date, now, copy);
}

Line MacNowShelfTexts::line(std::string text, Date date) const {
  return {std::move(text), dateAndTimeText(date, now, copy)};
}

std::string MacNowShelfTexts::searchIncompleteNote() const {
  return copy.text("찾기가 끝나지 않은 폴더가 있어요. 목록이 전부가 아닐 수 있어요.",
                   "Some folders couldn't be searched to the end. The list may be incomplete.");
}

Shelf MacNowShelfTexts::agentShelf(const MacNowModel::AgentShelf& shelf,
                                   const std::vector<NoticeLine>& notices) const {
  const AgentKind agent = shelf.row.agent;
  Shelf made = {.id = "agent-" + std::string(rawValue(agent)), .title = displayName(agent), .agent = agent};
  made.noticeSummary = MacNowNoticeSummary::of(shelf.noticeRecords, now);
  made.connectionControl = connectionControl(shelf.row);
  made.notes = notes(shelf);
  made = withNotices(withStatus(std::move(made), shelf.row), notices);
  if (shelf.piles) return withPiles(std::move(made), *shelf.piles);
  made.headlineLabel = clearableTitle(copy);
  made.headline = copy.measuringText();
  return made;
}

Shelf MacNowShelfTexts::unassignedShelf(const MacNowPileList& piles, bool isSearchIncomplete) const {
  Shelf made = {.id = "unassigned",
                .title = copy.text("어느 에이전트 것인지 모르는 것", "Not tied to an agent")};
  made.notes = {maybeInUseNote()};
  if (isSearchIncomplete) made.notes.push_back(searchIncompleteNote());
  return withPiles(std::move(made), piles);
}

// How an agent is connected

Shelf MacNowShelfTexts::withStatus(Shelf shelf, const Settings::AgentRow& row) const {
  using enum Settings::DisplayStatus;
  const auto needsAttention = [&](std::string text) {
    shelf.statusPill = {std::move(text), PillKind::needsAttention};
  };
  switch (row.displayStatus()) {
    case connected:
      shelf.statusPill = {copy.text("연결됨", "Connected"), PillKind::connected};
      shelf.statusDetail = workedLine(*row.lastCalled);
      break;
    case hookAddedNotCalled:
      shelf.statusPill = {copy.text("훅을 넣었어요", "Hook added"), PillKind::waiting};
      shelf.statusDetail = {copy.text("최근 하루 동안 불린 적이 없어요", "Not called in the last day")};
      shelf.statusHints = {
          {row.agent == AgentKind::codex
               ? copy.text(
                     "Codex를 다시 시작한 뒤 훅을 검토하라고 하면 승인해 주세요. /hooks에서도 승인할 수 "
                     "있어요.",
                     "After restarting Codex, approve the hook when it asks you to review hooks. You "
                     "can also approve it in /hooks.")
               : copy.text("에이전트에서 대화를 시작하면 보여요.",
                           "It shows up after you start a conversation in the agent.")}};
      break;
    case hookAddedWhileNoticesOff:
      shelf.statusPill = {copy.text("훅을 넣었어요", "Hook added"), PillKind::waiting};
      shelf.statusDetail = {copy.text("알리기를 꺼 둔 동안에는 불렸는지 알 수 없어요",
                                      "While notices are off, the app can't know whether it was called")};
      break;
    case notConnected:
      needsAttention(copy.text("연결 안 됨", "Not connected"));
      break;
    case broken:
      needsAttention(copy.text("연결이 끊어졌어요", "Connection broken"));
      break;
    case unreadable:
      needsAttention(copy.text("설정 파일을 읽지 못했어요", "Couldn't read the settings file"));
      break;
  }
  return shelf;
}

Line MacNowShelfTexts::workedLine(Date lastCalled) const {
  using enum MacNowTimeAgo::Kind;
  const MacNowTimeAgo timeAgo = MacNowTimeAgo::of(lastCalled, now);
  const std::string time = timeAgoText(timeAgo, lastCalled, now, copy);
  const bool isWordAlone = timeAgo.kind == justNow || timeAgo.kind == yesterday;
  return line(
      isWordAlone ? copy.text("{} 일함", "Worked {}", time) : copy.text("{}에 일함", "Worked {}", time),
      lastCalled);
}

MacNowScreenText::ConnectionControl MacNowShelfTexts::connectionControl(const Settings::AgentRow& row) const {
  const Settings::RowAction action = row.rowAction();
  const auto title = [&] {
    switch (action) {
      case Settings::RowAction::connect:
        return copy.text("연결하기", "Connect");
      case Settings::RowAction::disconnect:
        return copy.text("연결 끊기", "Disconnect");
      case Settings::RowAction::reconnect:
        return copy.text("다시 연결", "Reconnect");
    }
    return std::string();
  }();
  return {action, title, displayName(row.agent) + ", " + title};
}

// What it was told

Shelf MacNowShelfTexts::withNotices(Shelf shelf, const std::vector<NoticeLine>& notices) const {
  shelf.notice = noticeLine(*shelf.noticeSummary);
  const NoticeLine* last = lastNotice(*shelf.noticeSummary, notices);
  if (last) shelf.lastNoticeDetail = detail(*last);
  for (const NoticeLine& notice : notices)
    if (!last || notice.id != last->id)
      shelf.recentNoticeRows.push_back({notice.id, formattedNoticeDate(notice.date, copy), detail(notice)});
  const std::int64_t count = std::ssize(shelf.recentNoticeRows);
  if (count > 0)
    shelf.recentNoticesToggle = shelf.lastNoticeDetail
                                    ? copy.text("이전 알림 {}건 보기", "Show earlier notices: {}", count)
                                    : copy.text("최근 알림 {}건 보기", "Show recent notices: {}", count);
  return shelf;
}

Line MacNowShelfTexts::noticeLine(const MacNowNoticeSummary& summary) const {
  if (auto reason = missingNoticeText(summary, copy)) return {*std::move(reason)};
  const Date date = summary.last->date;
  const std::string time = timeText(date);
  return line(summary.todayCount < 1 ? copy.text("마지막 알림 {}", "Last notice {}", time)
                                     : copy.text("오늘 {}번 알렸어요 · 마지막 {}",
                                                 "Notices today: {} · last {}", summary.todayCount, time),
              date);
}

std::optional<std::string> MacNowShelfTexts::detail(const NoticeLine& notice) const {
  if (notice.memoryLevel == MemoryPressureLevel::critical)
    return copy.text("심한 메모리 압박 알림", "Critical memory pressure notice");
  if (notice.memoryLevel) return copy.text("메모리 압박 알림", "Memory pressure notice");
  return freeSpaceChangeText(notice, copy);
}

// What lies where it worked

Shelf MacNowShelfTexts::withPiles(Shelf shelf, const MacNowPileList& piles) const {
  // Said of what is newer, it would come and go with every look at the page, and move all below it.
  const bool isOld = measurement.date && now - *measurement.date >= MacNowModel::goodFor;
  if (measurement.kind == MacNowModel::Measurement::Kind::measuring && isOld)
    shelf.remeasuringLines = {
        line(copy.middleDotJoined(copy.measuringText(),
                                  copy.text("{} 잼", "Measured {}", timeText(*measurement.date))),
             *measurement.date)};
  if (piles.placeCount < 1) return shelf;
  if (piles.minimumTotalBytes || !piles.hasOnlyExactSizes) {
    const auto total = totalText(piles, copy);
    shelf.headlineLabel = clearableTitle(copy);
    shelf.headline = total.value_or(copy.couldNotMeasureText());
    shelf.isHeadlineNumber = total.has_value();
  }
  shelf.folderCount = copy.text("폴더 {}곳", "Folders: {}", piles.placeCount);
  for (const StoragePile& pile : piles.visible) {
    const auto others = piles.sharedWith.find(pile.path);
    shelf.piles.push_back(
        this->pile(pile, others == piles.sharedWith.end() ? std::set<AgentKind>() : others->second));
  }
  if (piles.hiddenCount > 0)
    shelf.morePlaces = copy.text("그 밖에 {}곳", {"{} more place", "{} more places"}, piles.hiddenCount);
  return shelf;
}

MacNowScreenText::Pile MacNowShelfTexts::pile(const StoragePile& pile,
                                              const std::set<AgentKind>& coworkers) const {
  const auto size = sizeText(pile.size, copy);
  MacNowScreenText::Pile made = {.path = Path(pile.path),
                                 .name = shortName(Path(pile.path)),
                                 .detail = kindName(pile, copy),
                                 .size = size.value_or(copy.couldNotMeasureText()),
                                 .isSizeMeasured = size.has_value()};
  if (pile.lastModified) {
    made.detail = copy.middleDotJoined(made.detail,
                                       copy.text("{} 바뀜", "Last changed {}", timeText(*pile.lastModified)));
    made.exactTime = dateAndTimeText(*pile.lastModified, now, copy);
  }
  if (!coworkers.empty())
    made.detail = copy.middleDotJoined(
        made.detail, copy.text("{}도 일한 폴더", "{} worked here too", listOf(coworkers, copy)));
  made.accessibilityLabel = fmt::format("{}, {}, {}", made.name, copy.showInFinderTitle(), made.size);
  made.accessibilityValue = made.exactTime ? made.detail + ", " + *made.exactTime : made.detail;
  return made;
}

std::vector<std::string> MacNowShelfTexts::notes(const MacNowModel::AgentShelf& shelf) const {
  std::vector<std::string> notes;
  if (shelf.piles)
    if (auto note = pilesNote(shelf)) notes.push_back(*std::move(note));
  if (shelf.piles && shelf.isSearchIncomplete) notes.push_back(searchIncompleteNote());
  if (shelf.row.status != AgentConnectionStatus::connected)
    for (std::string& note : agentNotes(shelf.row.agent, copy)) notes.push_back(std::move(note));
  return notes;
}

std::optional<std::string> MacNowShelfTexts::pilesNote(const MacNowModel::AgentShelf& shelf) const {
  if (shelf.piles->hasWorkspaceBuildOutput)
    return copy.text("누가 만들었는지, 지금 쓰는 중인지는 몰라요. 지워도 이만큼 안 비워질 수 있어요.",
                     "Can't tell who made it or whether it's in use. Removing it may free less than this.");
  if (shelf.piles->placeCount > 0) return maybeInUseNote();
  if (!shelf.piles->handedOffTo.empty())
    return copy.text("같이 일한 폴더에서 찾은 것은 {} 줄에 있어요.",
                     "Items found in shared folders are listed in the {} row.",
                     listOf(shelf.piles->handedOffTo, copy));
  if (shelf.isSearchIncomplete || !shelf.hasSearchedFolders) return std::nullopt;
  return copy.text(
      "이 에이전트가 일한 폴더에서 찾은 빌드 결과물이 없어요. 정해진 이름의 폴더만 찾아요.",
      "No build output found in folders this agent worked in. Only folders with known names are searched.");
}

std::string MacNowShelfTexts::maybeInUseNote() const {
  return copy.text("지금 쓰는 중인지는 몰라요. 지워도 이만큼 안 비워질 수 있어요.",
                   "Can't tell whether it's in use. Removing it may free less than this.");
}
