#include "TidewellUI/Agents/MacAgentNoticeNoticeLines.h"

#include "TidewellUI/Agents/AgentTexts.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/MacSettingsNote.h"
#include "TidewellUI/Page/TextBox.h"
#include "TidewellUI/Wording/PlaceTexts.h"
#include "desktop/Pasteboard.h"
#include "views/Views.h"

namespace {

using Notice = MacAgentNoticeSettingsModel::Notice;
using Placement = MacAgentNoticePlacement;

std::string sentence(const Notice& notice, const TidewellCopy& copy) {
  switch (notice.kind) {
    case Notice::Kind::manualSnippet:
      return copy.text("앱이 이 설정 파일을 바꿀 수 없어요. 아래 내용을 직접 넣어 주세요.",
                       "The app can't change this settings file. Add the text below to it yourself.");
    case Notice::Kind::removeByHand:
      return copy.text(
          "앱이 이 설정 파일을 바꿀 수 없어요. 파일을 열어 tidewell-notice가 들어 있는 항목을 직접 지워 "
          "주세요.",
          "The app can't change this settings file. Open the file and delete the entries that contain "
          "tidewell-notice yourself.");
    case Notice::Kind::handEditedEntry:
      return copy.text(
          "pebblo-notice 항목이 직접 바뀌어 있어 앱이 건드리지 않아요. 다시 연결하려면 파일에서 그 항목을 "
          "지운 뒤 연결해 주세요.",
          "The pebblo-notice entry was changed by hand, so the app leaves it alone. To reconnect, delete "
          "that entry from the file and then connect.");
    case Notice::Kind::moveAppFirst:
      return passingPlaceText(copy);
    case Notice::Kind::failed:
      return copy.text("설정 파일을 바꾸지 못했어요. 원래 파일은 그대로예요.",
                       "Couldn't change the settings file. The original file is unchanged.");
    case Notice::Kind::settingsNotSaved:
      return copy.text("알림 설정을 저장하지 못했어요. 전에 저장한 값이 그대로 쓰여요.",
                       "Couldn't save the notice settings. The previously saved values are still in use.");
  }
  return {};
}

}  // namespace

Placement Placement::of(const Notice& notice, const MacNowCardAgentControls& controls) {
  if (notice.kind == Notice::Kind::settingsNotSaved) return {Kind::noticeSettings};
  const std::optional<AgentKind> agent = notice.agent ? notice.agent : controls.host.get().lastSource;
  return agent && controls.cardAgents.contains(*agent) ? Placement{Kind::card, agent}
                                                       : Placement{Kind::otherAgents};
}

View MacAgentNoticeNoticeLines::body(ViewContext&) const {
  const std::optional<Notice>& notice = *controls.model->notice;
  if (!notice || Placement::of(*notice, controls) != placement) return {};

  const TidewellCopy& copy = controls.copy;
  const bool isOnCard = placement.kind == Placement::Kind::card;
  const std::string name = notice->agent ? displayName(*notice->agent) : "";
  const std::string said = sentence(*notice, copy);
  const std::string message = notice->agent ? copy.text("{}: {}", "{}: {}", name, said) : said;
  const View words =
      MacSettingsNote{
          .text = message, .emphasis = MacSettingsNote::Emphasis::notice, .insetsToGroupText = !isOnCard}
      | onAppear([message] { announce(message); }) | id(message);
  if (notice->kind != Notice::Kind::manualSnippet) return words;

  const std::string copyTitle = copy.text("복사", "Copy");
  return vstack({.alignment = Alignment::leading}, words,
                TextBox{.text = notice->snippet,
                        .cornerRadius = 18,
                        .ground = isOnCard ? TidewellSurfaceLevel::base : TidewellSurfaceLevel::grouped},
                button(copyTitle, [snippet = notice->snippet] { Pasteboard::setText(snippet); })
                    | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
                    | accessibility({.label = name + ", " + copyTitle})
                    | padding({.horizontal = isOnCard ? 0.0 : 18.0}));
}
