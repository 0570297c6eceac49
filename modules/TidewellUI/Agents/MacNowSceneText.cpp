#include "TidewellUI/Agents/MacNowSceneText.h"

#include <algorithm>

#include "TidewellUI/Agents/AgentTexts.h"

namespace {

using Row = MacAgentNoticeSettingsModel::AgentRow;
using Mood = MacNowSprites::Mood;

Mood moodOf(const Row& row, const MacNowNoticeSummary& summary) {
  if (row.status != AgentConnectionStatus::connected) return Mood::disconnected;
  const bool hasFailed = summary.last && summary.last->kind == NoticeRecord::Kind::readFailed;
  return summary.todayCount < 1 || hasFailed ? Mood::idle : Mood::told;
}

/// Nothing when all was well.
std::optional<std::string> lastNoticeLine(const MacNowNoticeSummary& summary, const TidewellCopy& copy) {
  if (auto reason = missingNoticeText(summary, copy)) return reason;
  if (summary.last->kind == NoticeRecord::Kind::memoryNotified)
    return copy.text("마지막 알림은 메모리 알림이었어요.", "The last notice was a memory notice.");
  const auto level = summary.last->level;
  if (level != SpaceLevel::caution && level != SpaceLevel::low) return std::nullopt;
  return copy.text("마지막 알림은 '{}' 단계였어요.", "The last notice was at the ‘{}’ level.",
                   level == SpaceLevel::low ? copy.text("부족", "Low") : copy.text("주의", "Caution"));
}

std::string tapLineOf(const Row& row, const MacNowNoticeSummary& summary, const TidewellCopy& copy) {
  switch (row.status) {
    case AgentConnectionStatus::notInstalled:
    case AgentConnectionStatus::notConnected:
      return copy.text("아직 연결이 안 됐어요. 이 판에서 연결하면 알려 줄게요.",
                       "Not connected yet. Connect it on this card and notices will be sent.");
    case AgentConnectionStatus::broken:
      return copy.text("연결이 끊어졌거나 일부만 남았어요. 이 판에서 다시 연결해 주세요.",
                       "The connection is broken or only partly in place. Reconnect it on this card.");
    case AgentConnectionStatus::unreadable:
      return copy.text("설정 파일을 읽지 못해서 연결됐는지 몰라요.",
                       "The settings file couldn't be read, so it's unclear whether it's connected.");
    case AgentConnectionStatus::connected:
      break;
  }
  if (!row.isNoticeEnabled)
    return copy.text("알리기를 꺼 뒀어요. 이 화면 아래에서 켜면 알려 줄게요.",
                     "Notices are off. Turn them on below and notices will be sent.");
  if (!row.lastCalled && row.agent == AgentKind::codex)
    return copy.text("Codex에서 훅을 승인해야 알릴 수 있어요.",
                     "Codex can be told only after you approve the hook in Codex.");
  const std::string first = row.isSpaceNoticeEnabled
                                ? copy.text("공간이 모자라면 {}에게 알려 줘요.",
                                            "When space runs low, {} is told.", displayName(row.agent))
                                : copy.text("공간 알림은 꺼 뒀어요. 메모리 알림은 켜져 있어요.",
                                            "Space notices are off. Memory notices are on.");
  const auto second = lastNoticeLine(summary, copy);
  // Japanese and Chinese have no blank between sentences.
  return second ? first + copy.text(" ", " ") + *second : first;
}

}  // namespace

MacNowSceneText MacNowSceneText::of(const Row& row, const MacNowNoticeSummary& summary, MacNowAnimal animal,
                                    const TidewellCopy& copy) {
  const std::string name = displayName(row.agent);
  return {.agent = row.agent,
          .animal = animal,
          .mood = moodOf(row, summary),
          .tapLine = tapLineOf(row, summary, copy),
          .animalAccessibilityLabel = copy.text("{} 알림 담당", "{} notice helper", name),
          .animalChooserLabel = copy.text("{} 동물", "{} animal", name)};
}

std::map<std::string, MacNowSceneText> MacNowSceneText::scenes(
    const std::vector<MacNowModel::AgentShelf>& shelves, const MacNowScreenText& text,
    const std::map<AgentKind, MacNowAnimal>& animals, const TidewellCopy& copy) {
  std::map<std::string, MacNowSceneText> scenes;
  for (const MacNowScreenText::Shelf& card : text.shelves) {
    const auto shelf =
        std::ranges::find(shelves, card.agent, [](const auto& its) { return std::optional(its.row.agent); });
    if (shelf != shelves.end())
      scenes.emplace(card.id, of(shelf->row, card.noticeSummary.value_or(MacNowNoticeSummary()),
                                 animals.at(*card.agent), copy));
  }
  return scenes;
}
