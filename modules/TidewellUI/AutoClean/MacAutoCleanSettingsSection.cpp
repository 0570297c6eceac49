#include "TidewellUI/AutoClean/MacAutoCleanSettingsSection.h"

#include "TidewellUI/AutoClean/MacAutoCleanConsentSheet.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/MacSettingsGroup.h"
#include "TidewellUI/Page/MacSettingsToggleRow.h"
#include "TidewellUI/Page/MacSettingsValueRow.h"
#include "TidewellUI/Wording/PlaceTexts.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "desktop/Application.h"
#include "views/Views.h"

namespace {

using Emphasis = MacSettingsNote::Emphasis;

View noteInGroup(const std::string& text, Emphasis emphasis) {
  return MacSettingsNote{text, emphasis, true};
}

View panelItem(const MacAutoCleanPanelItem& item) {
  if (const auto* line = std::get_if<MacAutoCleanValueLine>(&item))
    return MacSettingsValueRow{line->title, line->value, line->detail};
  if (const auto* limit = std::get_if<MacAutoCleanLimitLine>(&item)) return MacSettingsNote{limit->text};
  return MacSettingsRowText{std::get<std::string>(item)};
}

/// Figures of one kind, under a title, as a row of a group.
View panelBlock(const std::string& title, const std::vector<MacAutoCleanPanelItem>& items,
                const ViewContext& context) {
  return vstack({.alignment = Alignment::leading, .spacing = 8},
                text(title) | tidewellFont({14, Weight::semibold})
                    | foreground(TidewellDesign::palette(context).secondaryText)
                    | accessibility({.isHeader = true}),
                forEach(items, panelItem))
         | settingsRowFrame();
}

}  // namespace

View MacAutoCleanSettingsSection::body(ViewContext& context) const {
  context.observe(*model);
  if (loginItem) context.observe(*loginItem);
  // Two of these may be on the screen. Each shows the questions that were asked in it.
  const Uuid host = *context.lazyState<Uuid>(Uuid::random);
  if (context[macCleanColumnPart] == MacCleanColumnPart::alwaysVisible) return enableGroup(host);

  const bool isUnreadable = *model->isConfigUnreadable || *model->isStateUnreadable;
  const View status = isUnreadable
                          ? noteInGroup(limitText(MacAutoCleanLimit::deletedSizeMayExceedSpaceGained, copy),
                                        Emphasis::secondary)
                          : currentStatus(context);
  const View consent = when(model->enableContent(host), [&](const MacAutoCleanEnableContent& asked) {
    return View(MacAutoCleanConsentSheet{asked, copy, [its = model] { its->confirmEnable(); },
                                         [its = model] { its->cancelEnable(); }})
           | id(asked.id.text());
  });
  const auto refreshLoginItem = [its = loginItem] {
    if (its) its->refresh();
  };
  return vstack({.alignment = Alignment::leading, .spacing = 16}, enableGroup(host), notes(), whatToClean(),
                schedule(), howToClean(host), status)
         | onAppear([its = model] { its->refresh(); }) | onAppear(refreshLoginItem)
         | onEvent(Application::becameActive(), refreshLoginItem)
         | onDisappear([its = model, host] { its->releaseConfirmations(host); }) | sheet(consent)
         | dialog(deleteImmediatelyDialog(host));
}

View MacAutoCleanSettingsSection::enableGroup(const Uuid& host) const {
  std::optional<std::string> progress;
  if (model->isPreparingEnable())
    progress = copy.text("지금 기준으로 무엇이 대상인지 찾고 있어요…", "Checking what would be cleaned now…");
  return MacSettingsGroup{.rows =
                              MacSettingsToggleRow{.title = copy.text("하루 한 번 오래된 빌드 결과물 비우기",
                                                                      "Clean up old build output once a day"),
                                                   .detail = progress,
                                                   .isOn = model->config->isEnabled,
                                                   .action =
                                                       [its = model, host] {
                                                         if (its->config->isEnabled) {
                                                           its->disable();
                                                         } else {
                                                           its->beginEnable(host);
                                                         }
                                                       }}
                              | disabled(!model->canToggle())};
}

View MacAutoCleanSettingsSection::notes() const {
  std::vector<std::string> notes;
  const AutoCleanStore& store = model->runner().store;
  const auto addAbout = [&](const Path& file, const std::string& note) {
    notes.push_back(note + "\n" + tildeAbbreviatedPath(file));
  };
  if (*model->isConfigUnreadable) {
    addAbout(
        store.configFile(),
        copy.text(
            "자동 비우기 설정 파일을 읽지 못해 꺼 두었어요. 파일을 고치거나 치우기 전에는 아무것도 비우지 "
            "않아요.",
            "The automatic cleanup settings can't be read, so it is off. Nothing is cleaned until the file "
            "is fixed or removed."));
  } else {
    if (model->config->wasPartlyUnreadable)
      notes.push_back(copy.text(
          "저장된 설정을 다 읽지 못해서 자동 비우기를 꺼 두었어요. 읽지 못한 값은 기본값으로 보여요.",
          "The saved settings couldn't be fully read, so automatic cleanup is off. Values that couldn't be "
          "read are shown as defaults."));
    if (*model->isStateUnreadable && model->config->isEnabled) {
      addAbout(
          store.stateFile(),
          copy.text(
              "자동 비우기의 상태 파일을 읽지 못해 지금은 확인하지 않아요. 그 파일을 고치거나 치우면 다시 "
              "확인하기 시작해요. 그러지 않으려면 여기서 꺼 두세요.",
              "Automatic cleanup isn't checking now because its state file can't be read. It starts checking "
              "again once that file is fixed or removed. To stop that, turn it off here."));
    } else if (*model->isStateUnreadable) {
      addAbout(
          store.stateFile(),
          copy.text(
              "자동 비우기의 상태 파일을 읽지 못해요. 꺼져 있어 아무것도 치우지 않고, 그 파일을 고치거나 "
              "치우기 전에는 켤 수 없어요.",
              "The automatic cleanup state file can't be read. It is off, so nothing is cleaned, and it "
              "can't be turned on until that file is fixed or removed."));
    }
  }
  if (*model->hasSaveFailure)
    notes.push_back(copy.text("설정을 저장하지 못했어요. 화면에는 저장된 값이 보여요.",
                              "Couldn't save the setting. The screen shows what is saved."));
  return forEach(notes, [](const std::string& note) { return noteInGroup(note, Emphasis::notice); });
}

// What, when and how

View MacAutoCleanSettingsSection::whatToClean() const {
  const auto kindRow = [&](AutoCleanTargetKind kind) {
    const bool isOn = model->config->enabledKinds.contains(kind);
    return MacSettingsToggleRow{
        .title = autoCleanKindTitle(kind, copy),
        .detail =
            kind == AutoCleanTargetKind::workspaceBuildOutput
                ? copy.text(".build, build, target 같은 폴더", "Folders such as .build, build and target")
                : copy.text("~/Library/Developer/Xcode/DerivedData 바로 아래 폴더 전부",
                            "Every folder directly under ~/Library/Developer/Xcode/DerivedData"),
        .isOn = isOn,
        .action = [its = model, kind, isOn] { its->setKind(kind, !isOn); }};
  };
  const std::int64_t willEmptyCount = MacAutoCleanTrashTally::of(model->state->ledger).willEmptyCount;
  return vstack({.alignment = Alignment::leading, .spacing = 6},
                MacSettingsGroup{
                    copy.text("무엇을 치울까", "What to clean"),
                    group(forEach(MacAutoCleanSettingsModel::offeredKinds(), kindRow), staleDaysRow())},
                noteInGroup(copy.text("다른 파일이 발견된 폴더는 건드리지 않고, ‘에이전트’ 칸에 보여요. "
                                      "오래됐다고 필요 없다는 뜻은 아니에요.",
                                      "Folders in which other files were found are left alone, and the "
                                      "Agents tab shows them. Old doesn't mean no longer needed."),
                            Emphasis::secondary),
                when(nothingSelectedText(*model->config, willEmptyCount, copy),
                     [](const std::string& note) { return noteInGroup(note, Emphasis::notice); }))
         | disabled(!model->canEditSettings());
}

View MacAutoCleanSettingsSection::staleDaysRow() const {
  const std::string title = autoCleanStaleRuleText(model->config->staleAfterDays, copy);
  return MacSettingsRow{
      .title = title,
      .trailing = stepper({.label = title,
                           .value = {[its = model] { return static_cast<int>(its->config->staleAfterDays); },
                                     [its = model](int days) { its->setStaleAfterDays(days); }},
                           .least = AutoCleanConfig::leastStaleAfterDays,
                           .most = AutoCleanConfig::mostStaleAfterDays})};
}

View MacAutoCleanSettingsSection::schedule() const {
  const View loginRow = when(loginItem != nullptr, [&] {
    return MacSettingsToggleRow{.title = copy.text("로그인할 때 Pebblo 열기", "Open Pebblo when you log in"),
                                .isOn = *loginItem->isOn,
                                .action = [its = loginItem] { its->set(!*its->isOn); }};
  });
  const View loginFailure = when(loginItem && *loginItem->hasFailure, [&] {
    return noteInGroup(*loginItem->isInPassingPlace
                           ? passingPlaceText(copy)
                           : copy.text("바꾸지 못했어요. Pebblo의 항목은 ~/.config/autostart에 있어요.",
                                       "Couldn't change it. Pebblo's entry is in ~/.config/autostart."),
                       Emphasis::notice);
  });
  return vstack(
      {.alignment = Alignment::leading, .spacing = 6},
      MacSettingsGroup{copy.text("언제", "When"), group(checkTimeRow(), loginRow)},
      noteInGroup(copy.text("Pebblo가 열려 있을 때만 확인해요.", "It checks only while Pebblo is open."),
                  Emphasis::secondary),
      loginFailure);
}

View MacAutoCleanSettingsSection::checkTimeRow() const {
  const std::string title = copy.text("하루 한 번 확인하는 시각", "Check once a day at");
  const Binding<TimeOfDay> time = {
      [its = model] {
        return TimeOfDay{static_cast<int>(its->config->checkHour),
                         static_cast<int>(its->config->checkMinute)};
      },
      [its = model](TimeOfDay chosen) { its->setCheckTime(chosen.hour, chosen.minute); }};
  return MacSettingsRow{.title = title, .trailing = timeField(title, time) | idealSize()}
         | disabled(!model->canEditSettings());
}

View MacAutoCleanSettingsSection::howToClean(const Uuid& host) const {
  const auto row = [&](int position, AutoCleanDisposal disposal, std::string title, std::string detail,
                       Emphasis emphasis) {
    return MacSettingsToggleRow{
        .title = std::move(title),
        .detail = std::move(detail),
        .detailEmphasis = emphasis,
        .isOn = model->config->disposal == disposal,
        .mark = MacSettingsRowMark::singleChoice(copy.choiceAccessibilityLabel(position, 2)),
        .action = [its = model, disposal, host] { its->setDisposal(disposal, host); }};
  };
  return MacSettingsGroup{
             copy.text("어떻게 치울까", "How to clean"),
             group(row(1, AutoCleanDisposal::trashThenPurge,
                       copy.text("휴지통으로 옮기고 7일 뒤 비우기", "Move to Trash, then empty after 7 days"),
                       copy.text(
                           "적어도 7일 동안은 꺼낼 수 있어요. 그동안 공간은 차지해요.",
                           "You can take items back out for at least 7 days. They take up space until then."),
                       Emphasis::secondary),
                   row(2, AutoCleanDisposal::deleteImmediately, copy.text("바로 지우기", "Delete right away"),
                       copy.text("되돌릴 수 없어요.", "Can't be undone."), Emphasis::notice))}
         | oneTabStop() | disabled(!model->canEditSettings());
}

// What it did

View MacAutoCleanSettingsSection::currentStatus(const ViewContext& context) const {
  auto lastCheck = statusItems(model->state->lastSummary, model->nextCheckDate(), copy);
  if (*model->isDiskFull)
    lastCheck.emplace(
        lastCheck.begin(),
        copy.text("디스크가 가득 차서 자동 비우기가 확인하지 못하고 있어요. 파일 관리자에서 큰 파일이나 "
                  "작은 파일 여러 개를 완전히 지우거나, 휴지통에 든 것이 있으면 비우세요.",
                  "Automatic cleanup can't check now because the disk is full. Delete a large file or "
                  "many small ones for good in the file manager, or empty the Trash if there is something in "
                  "it."));
  auto inTrash = trashTallyItems(MacAutoCleanTrashTally::of(model->state->ledger), copy);
  inTrash.emplace_back(MacAutoCleanLimitLine{copy.text(
      "앱이 옮긴 목록으로 센 수예요. 직접 꺼내거나 비운 것은 다음 확인까지 남아 보일 수 있어요.",
      "Counted from the app's own list of what it moved. Items you took out or emptied yourself can "
      "still be counted until the next check.")});
  std::vector<MacAutoCleanPanelItem> noFolders;
  if (model->state->workingFolders.empty())
    noFolders.emplace_back(copy.text(
        "아직 아는 작업 폴더가 없어요. ‘에이전트’ 칸에서 알림을 연결하고 에이전트가 폴더에서 일하면 여기에 "
        "보여요.",
        "No working folders yet. They appear after you connect agents in the Agents tab and the agents work "
        "in a folder."));
  return MacSettingsGroup{
      copy.text("지금 상태", "Current status"),
      group(panelBlock(copy.text("지난 확인", "Last check"), lastCheck, context),
            panelBlock(copy.text("휴지통에 남은 것", "In the Trash"), inTrash, context),
            panelBlock(copy.text("작업 폴더", "Working folders"), noFolders, context),
            forEach(model->state->workingFolders, &KnownWorkingFolder::path,
                    [&](const KnownWorkingFolder& folder) { return folderRow(folder.path); }))};
}

View MacAutoCleanSettingsSection::folderRow(const std::string& path) const {
  const bool isExcluded = model->config->excludedWorkingFolders.contains(path);
  return MacSettingsToggleRow{
             .title = tildeAbbreviatedPath(Path(path)),
             .detail = copy.text("이 폴더는 건드리지 않기", "Don't touch this folder"),
             .isOn = isExcluded,
             .action = [its = model, path, isExcluded] { its->setFolder(path, !isExcluded); }}
         | disabled(!model->canEditSettings());
}

std::optional<Dialog> MacAutoCleanSettingsSection::deleteImmediatelyDialog(const Uuid& host) const {
  if (!model->isConfirmingDeleteImmediately(host)) return std::nullopt;
  return Dialog{
      .id = "delete immediately",
      .title =
          copy.text("휴지통을 거치지 않고 바로 지울까요?", "Delete right away instead of moving to Trash?"),
      .message = copy.text(
          "이제부터 빌드 결과물은 휴지통을 거치지 않고 지워져서 되돌릴 수 없어요. 다른 파일이 발견된 폴더는 "
          "건드리지 않아요. 실제로 생기는 공간은 지운 크기보다 작을 수 있어요. 이미 휴지통으로 옮긴 것은 "
          "달라지지 않아요.",
          "From now on, build output is deleted without going to the Trash and can't be put back. Folders in "
          "which other files were found are left alone. The space actually gained can be smaller than the "
          "size deleted. For what this app already moved to the Trash, nothing changes."),
      .buttons = {{.title = copy.cancelTitle(),
                   .action = [its = model] { its->cancelDeleteImmediately(); },
                   .role = Dialog::Button::Role::cancel},
                  {.title = copy.text("바로 지우기", "Delete right away"),
                   .action = [its = model] { its->confirmDeleteImmediately(); },
                   .role = Dialog::Button::Role::destructive}}};
}
