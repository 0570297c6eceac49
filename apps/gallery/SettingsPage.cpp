/*
 * Shows every kind of settings row with made-up content, in groups as a settings page would have
 * them. SettingsRows::body takes one Local state and builds small helpers over it, which turn a
 * number or a key into a row that reads that state and writes it when pressed. The page then lists
 * categories, a header, groups and notes from top to bottom. What is chosen stays in Local, so no
 * setting of the program changes.
 */
#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellSegmentedControl.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacSettingsCategoryRow.h"
#include "TidewellUI/Page/MacSettingsDisclosureRow.h"
#include "TidewellUI/Page/MacSettingsGroup.h"
#include "TidewellUI/Page/MacSettingsToggleRow.h"
#include "TidewellUI/Page/MacSettingsValueRow.h"
#include "TidewellUI/Page/Membership.h"
#include "views/Views.h"

namespace {

struct SettingsRows {
  TidewellCopy copy;

  // The starting values are chosen to show as much as possible: one info open, the notice on and
  // the paths unfolded.
  struct Local {
    // A set and not a single key, so several infos can be open at once. The main animal's starts
    // open and the agent notice's closed.
    std::set<MacSettingsInfoKey> open = {MacSettingsInfoKey::mainAnimal};
    bool isNoticeOn = true;
    int choice = 0;
    bool showsPaths = true;
    TidewellTextScale scale = TidewellTextScale::large;
    size_t category = 0;
  };

  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    // Hides the views' function of the same name within body: here `text` gives a string in the
    // page's language, not a view.
    const auto text = [&](const char* korean, const char* english) { return copy.text(korean, english); };
    // All infos share the set `open`, and membership ties each to its own key in it. A further row
    // with an info needs a new key but no new field.
    const auto info = [&](MacSettingsInfoKey key) {
      return MacSettingsInfo{key, membership(local.binding(&Local::open), key), copy};
    };
    // The number is the category's identity: the row whose number equals local->category is the
    // selected one. Numbers must differ, or two rows would light up together. The inner action
    // copies number and state, as it runs after body has returned.
    const auto category = [&](size_t number, TidewellSymbol symbol, std::string title) {
      return MacSettingsCategoryRow{symbol, std::move(title), local->category == number,
                                    [=] { local.set(&Local::category, number); }};
    };
    // Numbers count from 0 but the mark counts from 1: choice(0, …) gets "1/2" and choice(1, …)
    // gets "2/2". Pressing the second sets choice to 1, which turns the first off, so exactly one
    // is on. The 2 is written out, so a third choice has to change it too.
    const auto choice = [&](int number, std::string title) {
      return MacSettingsToggleRow{.title = std::move(title),
                                  .isOn = local->choice == number,
                                  .mark = MacSettingsRowMark::singleChoice(std::to_string(number + 1) + "/2"),
                                  .action = [=] { local.set(&Local::choice, number); }};
    };

    // The segmented control writes only to local.scale, which nothing else here reads, so the
    // page's own text size stays as it is. The categories' width does follow the real text size,
    // through the context. The row for moving to the Trash is disabled while on, and its action is
    // empty, to show that look with a notice below it.
    return vstack(
        {.alignment = Alignment::leading, .spacing = 20},
        section("Categories",
                vstack({.spacing = 2},
                       category(0, TidewellSymbol::sparkles, text("자동 비우기", "Automatic cleanup")),
                       category(1, TidewellSymbol::textformatSize, text("글자 크기", "Text size")),
                       category(2, TidewellSymbol::folder, copy.grantAccessTitle()))
                    | frame({.width = scaledFontSize(180, context)})),
        MacSettingsSectionHeader{copy.groupingTitle()},
        MacSettingsGroup{
            .title = text("화면 모드", "Appearance"),
            .rows = group(
                MacSettingsRow{.title = text("글자 크기", "Text size"),
                               .reservesInfoSlot = true,
                               .trailing =
                                   TidewellSegmentedControl<TidewellTextScale>{
                                       local.binding(&Local::scale),
                                       {{TidewellTextScale::standard, text("표준", "Standard")},
                                        {TidewellTextScale::large, text("크게", "Large")}}}},
                MacSettingsRow{.title = text("메인 동물", "Main animal"),
                               .info = info(MacSettingsInfoKey::mainAnimal),
                               .trailing = button(text("고양이", "Cat"), [] {})
                                           | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})},
                MacSettingsRow{
                    .title = copy.ignoreListTitle(),
                    .detail = copy.ignoreListExplanation(),
                    .trailing = button(copy.clearIgnoreListTitle(), [] {})
                                | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})})},
        MacSettingsGroup{
            .rows = group(
                MacSettingsToggleRow{.title = copy.languageTitle(),
                                     .detail = copy.trashFirstNote(),
                                     .info = info(MacSettingsInfoKey::agentSpaceNotice),
                                     .isOn = local->isNoticeOn,
                                     .action = [=] { local.set(&Local::isNoticeOn, !local->isNoticeOn); }},
                MacSettingsToggleRow{.title = copy.moveSelectedToTrashTitle(),
                                     .detail = copy.homeAccessExpiredMessage(),
                                     .detailEmphasis = MacSettingsNote::Emphasis::notice,
                                     .isOn = true,
                                     .action = [] {}}
                    | disabled(true),
                choice(0, copy.trashFirstNote()), choice(1, copy.skipDefaultsNote()),
                MacSettingsDisclosureRow{
                    copy.skippedBucketTitle(SkippedItemSafetySummary::Bucket::Kind::protectedData),
                    copy.skippedBucketExplanation(SkippedItemSafetySummary::Bucket::Kind::protectedData),
                    local.binding(&Local::showsPaths),
                    MacSettingsNote{"~/Library/Messages\n~/Library/Mail"}})},
        MacSettingsNote{copy.permissionSkippedAdvice(), MacSettingsNote::Emphasis::notice, true},
        MacSettingsGroup{.rows = MacSettingsValueRow{copy.cleanupHistoryTitle(), copy.itemCountText(12),
                                                     copy.recordIntegrityLimitTitle()}
                                 | settingsRowFrame()});
  }
};

}  // namespace

// An upper limit, so long explanations wrap at 640 while narrower windows still fit.
View settingsPage(AppLanguage language) {
  return SettingsRows{{language}} | frame({.maxWidth = 640});
}
