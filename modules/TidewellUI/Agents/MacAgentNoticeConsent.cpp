#include "TidewellUI/Agents/MacAgentNoticeConsent.h"

#include "TidewellUI/Agents/AgentTexts.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/ConsentSheet.h"
#include "TidewellUI/Page/TextBox.h"
#include "views/Views.h"

namespace {

using Content = MacAgentNoticeConsentContent;
using PendingChange = MacAgentNoticeSettingsModel::PendingChange;

bool isRemoval(const AgentHookPlan& plan) {
  return plan.action == AgentHookPlan::Action::disconnect;
}

/// What is particular to this change.
std::vector<std::string> notesOnFile(const PendingChange& change, const TidewellCopy& copy) {
  const AgentHookPlan& plan = change.plan;
  std::vector<std::string> notes;
  if (change.isShownAgain)
    notes.push_back(
        copy.text("설정 파일이 그 사이에 바뀌어서 다시 보여 드려요. 설정 파일은 아직 바꾸지 않았어요.",
                  "The settings file changed in the meantime, so it is shown again. The settings file has "
                  "not been changed yet."));
  if (change.isReconnect)
    notes.push_back(copy.text("다시 연결하면 이 앱이 넣었던 항목은 새로 만들어져요.",
                              "Reconnecting recreates the entries this app added."));
  if (plan.reformatsFile)
    notes.push_back(copy.text("설정 파일의 줄바꿈과 들여쓰기가 다시 정리돼요.",
                              "The settings file's line breaks and indentation will be reformatted."));
  if (plan.changesEmptySlots)
    notes.push_back(
        copy.text("Codex는 훅 승인을 자리로 기억해요. 그래서 다른 묶음의 자리가 바뀌지 않게, 이 훅이 빠지는 "
                  "자리에는 빈 묶음 {\"hooks\": []}을 남기고 넣을 때는 빈 묶음 자리를 먼저 채워요. 다른 "
                  "도구가 남겨 둔 빈 묶음이어도 채워요.",
                  "Codex remembers hook approvals by position. To keep other groups in place, an empty group "
                  "{\"hooks\": []} is left where this hook is removed, and an empty group's place is filled "
                  "first when it is added, even if another tool left that group."));
  if (plan.shiftsHooksWithinGroups)
    notes.push_back(copy.text(
        "같은 묶음 안에서 이 훅 뒤에 있던 다른 훅은 자리가 당겨져서 Codex에서 다시 승인해야 해요.",
        "Other hooks after this one in the same group move up, so they need to be approved again in Codex."));
  if (!plan.backupFiles.empty())
    notes.push_back(copy.text(
        "바꾸기 전에 같은 폴더에 원래 설정 파일 사본을 2개까지 남겨 둬요.",
        "Before the change, up to 2 copies of the original settings file are kept in the same folder."));
  return notes;
}

/// What follows for the agent.
std::vector<std::string> notesOnAgent(const AgentHookPlan& plan, const TidewellCopy& copy) {
  std::vector<std::string> notes;
  if (!isRemoval(plan)) {
    notes.push_back(
        copy.text("알림이 울리면 작업 폴더·임시 폴더 경로와 프로세스 정보가 이 에이전트 세션에 들어가며, "
                  "에이전트 서비스로 전달될 수 있어요.",
                  "When a notice fires, working and temporary folder paths and process details enter this "
                  "agent session and may be sent to the agent's service."));
    notes.push_back(copy.text("되돌리려면 이 화면에서 '연결 끊기'를 누르면 돼요.",
                              "To undo this, press “Disconnect” on this screen."));
  }
  if (plan.target.agent == AgentKind::claudeCode)
    notes.push_back(
        copy.text("이미 열어 둔 대화에도 보통 몇 초 안에 적용돼요. 적용되지 않으면 새 대화를 시작해 주세요.",
                  "Conversations that are already open usually pick this up within a few seconds. If not, "
                  "start a new conversation."));
  if (plan.target.agent == AgentKind::codex)
    notes.push_back(
        isRemoval(plan)
            ? copy.text(
                  "이미 열려 있는 Codex 대화는 다시 시작할 때까지 이 훅을 계속 부를 수 있어요.",
                  "Codex sessions that are already open may keep calling this hook until they are restarted.")
            : copy.text("넣은 뒤 Codex를 다시 시작해 주세요. 훅을 검토하라고 물으면 이 훅을 승인해 "
                        "주세요(/hooks에서도 돼요). 이미 열려 있는 Codex 대화에는 적용되지 않아요.",
                        "After it is added, restart Codex. If it asks you to review hooks, approve this one "
                        "(you can also use /hooks). Codex sessions that are already open don't pick it up."));
  return notes;
}

std::string labelOfChange(const AgentHookPlan& plan, const TidewellCopy& copy) {
  if (plan.hasAddedAndRemovedLines()) return copy.text("바뀌는 내용", "Text to change");
  return isRemoval(plan) ? copy.text("빠지는 내용", "Text to remove")
                         : copy.text("더해지는 내용", "Text to add");
}

View paths(const std::vector<std::string>& paths) {
  return forEach(paths, [](const std::string& path) {
    return text(path) | tidewellFont({12, Weight::regular, FontDesign::monospaced}) | selectable()
           | idealHeight();
  });
}

}  // namespace

Content Content::of(const PendingChange& change, const TidewellCopy& copy) {
  const AgentHookPlan& plan = change.plan;
  const std::string agent = displayName(plan.target.agent);
  const bool removes = isRemoval(plan);
  Content content = {
      .title = removes ? copy.text("{} 설정 파일에서 훅을 뺄까요?",
                                   "Remove the hook from the {} settings file?", agent)
                       : copy.text("{} 설정 파일에 훅을 넣을까요?", "Add the hook to the {} settings file?",
                                   agent),
      .filePath = plan.resolvedFile.display(),
      .notes = notesOnFile(change, copy),
      .changeLabel = labelOfChange(plan, copy),
      .changedText = plan.changedText,
      .confirmTitle = removes ? copy.text("훅 빼기", "Remove Hook") : copy.text("훅 넣기", "Add Hook")};
  for (std::string& note : notesOnAgent(plan, copy)) content.notes.push_back(std::move(note));
  for (std::string& note : agentNotes(plan.target.agent, copy)) content.notes.push_back(std::move(note));
  for (const Path& file : plan.backupFiles) content.backupPaths.push_back(file.display());
  return content;
}

View MacAgentNoticeConsentSheet::body(ViewContext&) const {
  const std::string fileLabel = copy.text("바뀌는 파일", "File to change");
  const View file = ConsentSection{fileLabel, paths({content.filePath})};
  const View change = ConsentSection{content.changeLabel, TextBox{content.changedText}};
  const View notes =
      forEach(content.notes, [](const std::string& note) { return text(note) | idealHeight(); });
  const View backups = when(!content.backupPaths.empty(), [&] {
    return ConsentSection{copy.text("사본 위치", "Where the copies go"), paths(content.backupPaths)};
  });
  return ConsentSheet{.title = content.title,
                      .content = group(file, change, notes, backups),  // The change is in sight at once.
                      .confirmTitle = content.confirmTitle,
                      .onConfirm = onConfirm,
                      .onCancel = onCancel,
                      .idealHeight = 640}  // Readers say the title and go on to the buttons.
         | onAppear([news = fileLabel + "\n" + content.filePath] { announce(news); });
}

Modifier agentNoticeConsentHost(MacAgentNoticeSettingsModel* model, Uuid host, const TidewellCopy& copy) {
  const auto question = [&](const PendingChange& change) {
    return MacAgentNoticeConsentSheet{.content = MacAgentNoticeConsentContent::of(change, copy),
                                      .onConfirm = [=, id = change.id] { model->confirmPendingChange(id); },
                                      .onCancel = [=, id = change.id] { model->cancelPendingChange(id); },
                                      .copy = copy}
           | id(change.id);
  };
  return sheet(when(model->pendingChangeOf(host), question))
         | onDisappear([=] { model->cancelPendingChangeOf(host); });
}
