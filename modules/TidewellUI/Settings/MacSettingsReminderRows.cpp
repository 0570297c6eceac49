#include "TidewellUI/Settings/MacSettingsReminderRows.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/MacSettingsToggleRow.h"
#include "TidewellUI/Page/MessageLines.h"
#include "desktop/SystemSettings.h"
#include "views/Views.h"

View MacSettingsReminderRows::body(ViewContext& context) const {
  context.observe(*model);
  std::optional<std::string> blocked;
  if (*model->reminderPermissionDenied)
    blocked = copy.text("이 데스크톱은 알림을 표시하지 않아요.", "This desktop doesn't show notifications.");
  return vstack({.alignment = Alignment::leading, .spacing = 0},
                MacSettingsToggleRow{
                    .title = copy.text("저장공간 알림", "Storage reminders"),
                    .detail = copy.text("여유 공간이 적어지면 알려 드려요. 파일은 옮기지 않아요.",
                                        "Notifies you when free space runs low. Nothing is moved."),
                    .isOn = model->areRemindersOn(),
                    .action = [its = model] { its->requestRemindersEnabled(!its->areRemindersOn()); }},
                when(blocked, [&](const std::string& note) { return blockedNote(note, context); }))
         | announced(blocked) | onAppear([its = model] { its->refreshNow(); });
}

View MacSettingsReminderRows::blockedNote(const std::string& note, const ViewContext& context) const {
  constexpr auto page = SystemSettings::Page::notifications;
  return hstack({.alignment = Alignment::firstTextBaseline, .spacing = 4},
                text(note) | settingsNote(MacSettingsNote::Emphasis::notice, context),
                when(SystemSettings::has(page),
                     [&] {
                       return button(copy.text("알림 설정 열기", "Open Notification Settings"),
                                     [] { SystemSettings::open(page); })
                              | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet}) | idealSize();
                     }))
         | padding({.horizontal = 18, .bottom = 10});
}
