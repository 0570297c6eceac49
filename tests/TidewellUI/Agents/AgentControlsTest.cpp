#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/Agents/MacAgentNoticeConnectionButton.h"
#include "TidewellUI/Agents/MacAgentNoticeConsent.h"
#include "TidewellUI/Agents/MacAgentNoticeNoticeLines.h"
#include "TidewellUI/Agents/MacAgentNoticeSettingsGroups.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "desktop/TestDesktop.h"
#include "foundation/Files.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace fs = std::filesystem;

namespace {

using Model = MacAgentNoticeSettingsModel;
using Notice = Model::Notice;
using RowAction = Model::RowAction;

/// A page with one card, that of Codex.
struct Page {
  Model* model;

  View body(ViewContext& context) const {
    context.observe(*model);
    const auto host = context.lazyState<MacAgentNoticeHostState>(
        [] { return MacAgentNoticeHostState{.id = Uuid::random()}; });
    const TidewellCopy copy = {AppLanguage::english};
    const MacNowCardAgentControls controls = {model, host.binding(), {AgentKind::codex}, copy};
    const RowAction action = model->rows->empty() ? RowAction::connect : model->rows->front().rowAction();
    const std::string title = action == RowAction::disconnect ? "Disconnect" : "Connect";
    const View card =
        vstack({}, text("Codex"),
               MacAgentNoticeConnectionButton{controls, AgentKind::codex, {action, title, title}},
               MacAgentNoticeNoticeLines{controls, {MacAgentNoticePlacement::Kind::card, AgentKind::codex}})
        | accessibility({.label = "Card"});
    return vstack({}, card, MacAgentNoticeSettingsGroups{controls}) | fill(Alignment::topLeading)
           | agentNoticeConsentHost(model, host->id, copy);
  }
};

class AgentControls : public testing::Test {
 protected:
  AgentControls() { fs::permissions(tool_.bytes(), fs::perms::owner_all); }

  /// Where a message stands: on the card or below a group.
  std::string placeOf(std::string_view words) {
    std::string above;
    for (const auto& element : driver_.elements()) {
      const auto says = [&](const views::Semantics& its) { return its.label.contains(words); };
      if (std::ranges::any_of(element.children, says)) return element.label;
      if (says(element)) return above;
      above = element.label;
    }
    return "nowhere";
  }
  views::Semantics cautionField() {
    const auto elements = driver_.elements();
    return *std::ranges::find(elements, views::Role::textField, &views::Semantics::role);
  }
  void typeCautionLevel(std::string_view text) {
    const Rect field = cautionField().bounds;
    driver_.press({field.x + field.width / 2, field.y + field.height / 2});
    cautionField().type(std::string(text));
  }

  const TestDesktop desktop_;
  const TestHome home_;
  const Path tool_ = home_.write("Pebblo.app/Contents/Helpers/tidewell-notice");
  const Path hooks_ = home_.write(".codex/hooks.json", "{}");
  Model model_{{.connector = AgentHookConnector(tool_), .storage = {home_ / "state"}, .home = home_.path()}};
  ViewDriver driver_{
      Page{&model_}
          | tidewellLook({TidewellAppearanceMode::light, TidewellTextScale::standard, AppLanguage::english}),
      {760, 900}};
};

}  // namespace

TEST_F(AgentControls, TakeANumberOnceItIsTyped) {
  model_.setThresholds(20, 1);
  struct Case {
    const char* typed;
    std::int64_t level;
    const char* shown;
  };
  for (const Case& c :
       {Case{" 42\t", 42, "42"}, Case{"+7", 7, "7"}, Case{"１５", 15, "15"}, Case{"٢٥", 25, "25"},
        Case{"-3", 5, "5"}, Case{"seven", 5, "5"}, Case{"", 5, "5"}, Case{"6 7", 5, "5"}, Case{"+-9", 5, "5"},
        Case{"005", 5, "5"}, Case{"99999999999999999999", 5, "5"}, Case{"900", 200, "200"}}) {
    SCOPED_TRACE(c.typed);
    typeCautionLevel(c.typed);
    driver_.key("Return");
    EXPECT_EQ(model_.cautionGigabytes(), c.level);
    EXPECT_EQ(cautionField().value, c.shown);
  }
  typeCautionLevel("30");
  driver_.key("Tab");
  EXPECT_EQ(model_.cautionGigabytes(), 30) << "leaving the field is enough";
}

TEST_F(AgentControls, ShowTheSameLevelInEveryWidth) {
  typeCautionLevel("30");
  driver_.resize({300, 900});
  EXPECT_EQ(cautionField().value, "30");
  model_.setThresholds(40, 1);
  driver_.resize({760, 900});
  EXPECT_EQ(cautionField().value, "40");
  driver_.key("Tab");
  EXPECT_EQ(model_.cautionGigabytes(), 40);
}

TEST_F(AgentControls, SwitchWhatAgentsAreTold) {
  driver_.press("Tell agents when space runs low");
  EXPECT_FALSE(model_.config->isEnabled);
  EXPECT_TRUE(model_.config->isMemoryNoticeEnabled);
  driver_.press("Tell agents when memory runs low");
  driver_.press("Tell agents when space runs low");
  EXPECT_TRUE(model_.config->isEnabled);
  EXPECT_FALSE(model_.config->isMemoryNoticeEnabled);
}

TEST_F(AgentControls, AskBeforeTheyConnectAndOnceMoreBeforeTheyEndThat) {
  model_.reload();
  driver_.press("Connect");
  EXPECT_TRUE(driver_.has("Add the hook to the Codex settings file?"));
  EXPECT_TRUE(driver_.has(hooks_.bytes()));
  driver_.key("Escape");
  EXPECT_EQ(contentOf(hooks_), "{}");

  driver_.key("Return");
  driver_.key("Tab");
  driver_.key("Return");
  EXPECT_THAT(contentOf(hooks_), HasSubstr(tool_.bytes()));
  EXPECT_EQ(driver_.focused(), "Disconnect") << "the way back is at hand";

  driver_.key("Return");
  EXPECT_TRUE(driver_.has("Remove the hook from the Codex settings file?"));
  driver_.key("Return");
  EXPECT_FALSE(driver_.has("Remove Hook")) << "Return cancels here";
  EXPECT_THAT(contentOf(hooks_), HasSubstr(tool_.bytes()));
}

TEST_F(AgentControls, GiveUpTheirQuestionWithThePage) {
  model_.reload();
  driver_.press("Connect");
  ASSERT_TRUE(*model_.pendingChange);
  driver_.show(text("Another page"));
  driver_.settle();
  EXPECT_FALSE(*model_.pendingChange);
}

TEST_F(AgentControls, SayEachMessageInOnePlace) {
  files::write(hooks_, "[");
  driver_.press("Connect");
  EXPECT_EQ(placeOf("Add the text below"), "Card");
  EXPECT_THAT(driver_.announced(), ElementsAre(HasSubstr("Add the text below")));
  driver_.press("Codex, Copy");
  EXPECT_EQ(desktop_.copiedText, (*model_.notice)->snippet);
  EXPECT_THAT(desktop_.copiedText, HasSubstr(tool_.bytes()));

  struct Case {
    Notice notice;
    const char *words, *place;
  };
  using enum Notice::Kind;
  for (const Case& c :
       {Case{{handEditedEntry, AgentKind::codex}, "Codex: The pebblo-notice entry", "Card"},
        Case{{removeByHand, AgentKind::grok}, "Grok: The app can't change", "Other agents, Copy"},
        Case{{moveAppFirst}, "temporary place", "Card"}, Case{{failed}, "Couldn't change", "Card"},
        Case{{settingsNotSaved}, "Couldn't save", "Low level (GB)"}}) {
    model_.notice = c.notice;
    EXPECT_EQ(placeOf(c.words), c.place) << c.words;
  }

  fs::remove(tool_.bytes());
  driver_.press("Other agents, Copy");
  EXPECT_THAT(desktop_.copiedText, HasSubstr("status"));
}
