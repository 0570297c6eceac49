#include "TidewellUI/Agents/AgentTexts.h"

std::string displayName(AgentKind agent) {
  switch (agent) {
    case AgentKind::claudeCode:
      return "Claude Code";
    case AgentKind::codex:
      return "Codex";
    case AgentKind::antigravity:
      return "Antigravity";
    case AgentKind::grok:
      return "Grok";
  }
  return {};
}

std::optional<std::string> missingNoticeText(const MacNowNoticeSummary& summary, const TidewellCopy& copy) {
  if (!summary.last) return copy.text("아직 알릴 일이 없었어요.", "Nothing to tell yet.");
  if (summary.last->kind != NoticeRecord::Kind::readFailed) return std::nullopt;
  return copy.text("남은 공간을 읽지 못해 알리지 못했어요.",
                   "Couldn't read free space, so no notice was sent.");
}

std::vector<std::string> agentNotes(AgentKind agent, const TidewellCopy& copy) {
  switch (agent) {
    case AgentKind::claudeCode:
    case AgentKind::codex:
      return {};
    case AgentKind::antigravity:
      return {copy.text("Antigravity 앱과 IDE도 이 설정 파일을 읽어요.",
                        "The Antigravity app and IDE read this settings file too."),
              copy.text("이미 열려 있는 Antigravity 세션에는 바로 적용되지 않을 수 있어요.",
                        "Antigravity sessions that are already open may not pick this up right away.")};
    case AgentKind::grok:
      return {copy.text("Grok은 셸 명령을 실행한 뒤에만 알림을 받아요.",
                        "Grok gets the notice only after it runs a shell command."),
              copy.text("신뢰하지 않은 폴더에서는 Grok이 훅을 실행하지 않을 수 있어요.",
                        "Grok might not run hooks in folders you haven't trusted.")};
  }
  return {};
}
