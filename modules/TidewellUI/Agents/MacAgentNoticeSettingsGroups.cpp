#include "TidewellUI/Agents/MacAgentNoticeSettingsGroups.h"

#include <charconv>

#include "TidewellUI/Agents/MacAgentNoticeNoticeLines.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacSettingsGroup.h"
#include "TidewellUI/Page/MacSettingsToggleRow.h"
#include "TidewellUI/Page/Membership.h"
#include "desktop/Pasteboard.h"
#include "text/Texts.h"
#include "views/Views.h"

namespace {

using Model = MacAgentNoticeSettingsModel;

/// The number that was typed, if it is one.
std::optional<std::int64_t> wholeNumber(std::string_view typed) {
  const std::string plain = withPlainDigits(trimmed(typed));
  std::string_view text = plain;
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  std::int64_t number = 0;
  const char* const end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

/// A level of free space in gigabytes, to be typed. What is no number gives way to the level as it was.
struct MacAgentNoticeThresholdField {
  struct Draft {
    std::optional<std::string> typed;  ///< Until it counts.
    bool isFocused = false;
  };

  std::string title;
  Binding<std::int64_t> gigabytes;
  State<Draft> draft;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const Binding<std::string> text = {
        [=, level = gigabytes, draft = draft] { return draft->typed.value_or(std::to_string(level.get())); },
        [draft = draft](std::string typed) { draft.set(&Draft::typed, std::move(typed)); }};
    const auto showLevel = [draft = draft] { draft.set(&Draft::typed, std::nullopt); };
    const auto commit = [=, level = gigabytes] {
      const auto typed = wholeNumber(text.get());
      showLevel();
      if (typed && *typed != level.get()) level.set(*typed);
    };
    const Binding<bool> focus = {[draft = draft] { return draft->isFocused; },
                                 [=, draft = draft](bool isFocused) {
                                   draft.set(&Draft::isFocused, isFocused);
                                   if (!isFocused) commit();
                                 }};
    return textField({.label = title, .text = text, .onSubmit = commit}) | focused(focus)
           | tidewellFont({14, Weight::regular, FontDesign::monospaced}) | textAlignment(Alignment::trailing)
           | foreground(palette.ink) | frame({.width = scaledFontSize(32, context)})
           | padding({.horizontal = 8}) | frame({.minHeight = 28})
           | background(roundedRectangle(12).filled(palette.background))
           | overlay(roundedRectangle(12).border(palette.controlBorder, 1))
           | onChange<std::int64_t>(gigabytes.get(), [=](std::int64_t, std::int64_t) { showLevel(); });
  }
};

/// A row with a level of free space, to be typed or stepped through.
struct ThresholdRow {
  std::string title;
  std::optional<MacSettingsInfo> info = {};
  Binding<std::int64_t> gigabytes;
  Model::Range range;

  View body(ViewContext& context) const {
    // The row has a field of its own in each of its arrangements.
    const auto draft = context.state<MacAgentNoticeThresholdField::Draft>();
    const Binding<int> steps = {[level = gigabytes] { return static_cast<int>(level.get()); },
                                [level = gigabytes](int value) { level.set(value); }};
    return MacSettingsRow{
        .title = title,
        .info = info,
        .reservesInfoSlot = true,
        .trailing =
            hstack({}, MacAgentNoticeThresholdField{title, gigabytes, draft},
                   stepper({.label = title, .value = steps, .least = range.least, .most = range.most}))
            | idealSize()};
  }
};

}  // namespace

View MacAgentNoticeSettingsGroups::switches(const InfoMaker& info) const {
  const TidewellCopy& copy = controls.copy;
  Model* const model = controls.model;
  const MacSettingsToggleRow space = {
      .title = copy.text("공간이 부족하면 에이전트에게 알리기", "Tell agents when space runs low"),
      .info = info(MacSettingsInfoKey::agentSpaceNotice),
      .isOn = model->config->isEnabled,
      .action = [=] { model->setSpaceNoticeEnabled(!model->config->isEnabled); }};
  const MacSettingsToggleRow memory = {
      .title = copy.text("메모리가 부족하면 에이전트에게 알리기", "Tell agents when memory runs low"),
      .info = info(MacSettingsInfoKey::agentMemoryNotice),
      .isOn = model->config->isMemoryNoticeEnabled,
      .action = [=] { model->setMemoryNoticeEnabled(!model->config->isMemoryNoticeEnabled); }};
  return vstack({.alignment = Alignment::leading, .spacing = 10},
                MacSettingsSectionHeader{copy.text("알림 설정", "Notice settings")},
                MacSettingsGroup{.rows = group(space, memory)});
}

View MacAgentNoticeSettingsGroups::thresholds(const InfoMaker& info) const {
  const TidewellCopy& copy = controls.copy;
  Model* const model = controls.model;
  const ThresholdRow caution = {
      .title = copy.text("주의 기준(GB)", "Caution level (GB)"),
      .info = info(MacSettingsInfoKey::agentThresholds),
      .gigabytes = {[=] { return model->cautionGigabytes(); },
                    [=](std::int64_t level) { model->setThresholds(level, model->lowGigabytes()); }},
      .range = Model::cautionRange};
  const ThresholdRow low = {
      .title = copy.text("부족 기준(GB)", "Low level (GB)"),
      .gigabytes = {[=] { return model->lowGigabytes(); },
                    [=](std::int64_t level) { model->setThresholds(model->cautionGigabytes(), level); }},
      .range = Model::lowRange};
  return vstack({.alignment = Alignment::leading, .spacing = 6},
                MacSettingsGroup{.rows = group(caution, low)},
                MacAgentNoticeNoticeLines{controls, {MacAgentNoticePlacement::Kind::noticeSettings}});
}

View MacAgentNoticeSettingsGroups::otherAgents() const {
  const TidewellCopy& copy = controls.copy;
  const std::string title = copy.text("다른 에이전트", "Other agents"), copyTitle = copy.text("복사", "Copy");
  const auto copyInstruction = [controls = controls] {
    if (const auto instruction = controls.model->agentInstructionText()) {
      Pasteboard::setText(*instruction);
    } else {
      controls.host.set({controls.host.get().id});  // The reason shows here and not on a card.
    }
  };
  const MacSettingsRow row = {
      .title = title,
      .detail =
          copy.text("훅이 없는 에이전트는 이 한 줄을 지침 파일에 붙여 넣어 주세요. 앱은 그 파일을 바꾸지 "
                    "않아요.",
                    "For agents without hooks, paste this line into their instructions file. The app "
                    "doesn't change that file."),
      .trailing = button(copyTitle, copyInstruction)
                  | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered}) | idealSize()
                  | accessibility({.label = title + ", " + copyTitle})};
  return vstack({.alignment = Alignment::leading, .spacing = 6}, MacSettingsGroup{.rows = row},
                MacAgentNoticeNoticeLines{controls, {MacAgentNoticePlacement::Kind::otherAgents}});
}

View MacAgentNoticeSettingsGroups::body(ViewContext& context) const {
  const auto open = context.state<std::set<MacSettingsInfoKey>>().binding();
  const InfoMaker info = [&](MacSettingsInfoKey key) {
    return MacSettingsInfo{key, membership(open, key), controls.copy};
  };
  return group(switches(info), thresholds(info), otherAgents());
}
