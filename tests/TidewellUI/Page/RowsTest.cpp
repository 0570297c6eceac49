#include <gmock/gmock.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Page/ConsentSheet.h"
#include "TidewellUI/Page/ExpandableRow.h"
#include "TidewellUI/Page/FoldButton.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Page/MoveFooter.h"
#include "TidewellUI/Page/OpenableRow.h"
#include "TidewellUI/Page/PageHead.h"
#include "TidewellUI/Page/RevealButton.h"
#include "TidewellUI/Page/SelectAllHead.h"
#include "TidewellUI/Page/SizeText.h"
#include "TidewellUI/Page/TimedText.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

View shown(const View& view, AppLanguage language = AppLanguage::english) {
  return view | fill(Alignment::topLeading)
         | tidewellLook({TidewellAppearanceMode::light, TidewellTextScale::standard, language});
}

/// Unfolds its content as a page would.
struct Folding {
  std::function<View(Binding<bool>)> content;

  View body(ViewContext& context) const { return content(context.state(false).binding()); }
};

}  // namespace

TEST(FoldButton, SaysWhetherItIsOpenInTheLanguageOfItsPage) {
  const Folding fold{[](Binding<bool> isOpen) { return FoldButton{"Folders: 3", isOpen}; }};
  ViewDriver driver(shown(fold, AppLanguage::korean), {300, 100});
  EXPECT_EQ(driver.readOut(), "button \"Folders: 3\" = \"접힘\" collapsed\n");
  driver.press("Folders: 3");
  EXPECT_EQ(driver.readOut(), "button \"Folders: 3\" = \"펼침\" expanded focused\n");
}

TEST(ExpandableRow, UnfoldsByKeyboardAndKeepsItsNoteInSight) {
  const Folding row{[](Binding<bool> isOpen) {
    return ExpandableRow{.label = RowText{"Caches", "This app", SizeText{"2 GB"}},
                         .isExpanded = isOpen,
                         .content = text("~/.cache"),
                         .note = text("Needs your consent")}
           | rowCard();
  }};
  ViewDriver driver(shown(row), {500, 300});
  EXPECT_EQ(driver.readOut(),
            "button \"Caches, This app, 2 GB\" = \"Collapsed\" collapsed\ntext \"Needs your consent\"\n");
  driver.key("Tab");
  driver.key("Space");
  EXPECT_EQ(driver.readOut(),
            "button \"Caches, This app, 2 GB\" = \"Expanded\" expanded focused\n"
            "text \"Needs your consent\"\ntext \"~/.cache\"\n");
}

TEST(OpenableRow, IsOneElementWhetherItLeadsSomewhereOrNot) {
  int opened = 0;
  const auto row = [&](std::function<void()> action) {
    return shown(OpenableRow{.symbol = TidewellSymbol::doc,
                             .text = {"Large files", {}, SizeText{"2 GB"}},
                             .action = std::move(action)});
  };
  ViewDriver driver(row([&] { ++opened; }), {500, 100});
  EXPECT_EQ(driver.readOut(), "button \"Large files, 2 GB\"\n");
  driver.press(Point{3, 25});  // At the very edge of its card.
  EXPECT_EQ(opened, 1);
  driver.show(row({}));
  EXPECT_EQ(driver.readOut(), "text \"Large files, 2 GB\"\n");
}

TEST(PageHead, PutsItsControlBelowTheTitleRatherThanCuttingEither) {
  ViewDriver driver(shown(PageHead{.title = "Records", .control = button("Export", [] {})}), {400, 200});
  const auto isBelow = [&] {
    return driver.find("Export").bounds.y >= driver.find("Records").bounds.bottom();
  };
  EXPECT_FALSE(isBelow());
  EXPECT_TRUE(driver.find("Records").isHeader);
  driver.resize({130, 200});
  EXPECT_TRUE(isBelow());
}

TEST(ConsentSheet, IsReadByKeyboardBeforeAnybodyAgrees) {
  std::string answers;
  std::vector<View> lines;
  for (int line = 1; line <= 100; ++line) lines.push_back(text("Line " + std::to_string(line)));
  const View asked = ConsentSheet{.title = "Add the hook?",
                                  .content = lines,
                                  .confirmTitle = "Add",
                                  .onConfirm = [&] { answers += "yes "; },
                                  .onCancel = [&] { answers += "no "; }};
  const View page = scroll(vstack({}, button("Behind", [] {}), vstack({}, lines)));
  ViewDriver driver(shown(page | sheet(asked)), {700, 600});
  EXPECT_EQ(driver.focused(), "Cancel");
  const auto top = [&](const char* line) { return driver.find(line).bounds.y; };
  const double before = top("Line 1");
  driver.key("PgDown");
  EXPECT_LT(top("Line 1"), before - 300);
  driver.key("End");
  EXPECT_LT(top("Line 100"), 600);
  driver.key("Home");
  EXPECT_EQ(top("Line 1"), before);
  driver.key("Down");
  EXPECT_LT(top("Line 1"), before);
  driver.key("Return");
  EXPECT_EQ(answers, "no ");
  driver.key("Tab");
  driver.key("Return");
  EXPECT_EQ(answers, "no yes ");
}

TEST(ConsentSheet, KeepsItsButtonsInAWindowThatIsSmallerThanIt) {
  const View asked = ConsentSheet{.title = "Add the hook?",
                                  .content = text("It tells your agents."),
                                  .confirmTitle = "Add",
                                  .onConfirm = [] {},
                                  .onCancel = [] {}};
  ViewDriver driver(shown(Color::clear() | sheet(asked)), {500, 400});
  const Rect button = driver.find("Add").bounds;
  EXPECT_LT(button.right(), 500);
  EXPECT_LT(button.bottom(), 400);
}

TEST(SelectAllHead, OffersWhatItsSelectionLacks) {
  int presses = 0;
  const auto head = [&](MacCheckRowSelection selection, bool isEnabled = true) {
    return shown(SelectAllHead{.summary = "3 items",
                               .selection = selection,
                               .onToggle = [&] { ++presses; },
                               .isEnabled = isEnabled});
  };
  ViewDriver driver(head(MacCheckRowSelection::some), {400, 100});
  EXPECT_EQ(driver.find("Select All").value, "Partially selected");
  driver.key("Ctrl+A");
  EXPECT_EQ(presses, 1);
  driver.show(head(MacCheckRowSelection::all, false));
  EXPECT_EQ(driver.find("Deselect All").value, "All selected");
  driver.key("Ctrl+A");
  EXPECT_EQ(presses, 1);
  driver.show(head(MacCheckRowSelection::none));
  EXPECT_THAT(driver.announced(), testing::ElementsAre("All items selected", "No items selected"));
}

TEST(SelectAllHead, SaysWhatIsSelectedThoughItsButtonGoesToAnotherLine) {
  const auto head = [](MacCheckRowSelection selection) {
    return shown(SelectAllHead{.summary = "3 items",
                               .selection = selection,
                               .onToggle = [] {},
                               .selectTitle = "Select all that can be selected",
                               .allSelectedText = "2 of 3 selected"});
  };
  ViewDriver driver(head(MacCheckRowSelection::none), {200, 100});
  const double below = driver.find("Select all that can be selected").bounds.y;
  driver.show(head(MacCheckRowSelection::all));
  EXPECT_LT(driver.find("Deselect All").bounds.y, below);
  EXPECT_EQ(driver.find("Deselect All").value, "2 of 3 selected");
  EXPECT_THAT(driver.announced(), testing::ElementsAre("2 of 3 selected"));
}

TEST(MoveFooter, AsksWithDeleteWhileSomethingIsChosen) {
  int moves = 0;
  const auto footer = [&](bool isEnabled) {
    return shown(MoveFooter{.summary = "3 items · 2 GB",
                            .moveTitle = "Move to Trash",
                            .onMove = [&] { ++moves; },
                            .isEnabled = isEnabled});
  };
  ViewDriver driver(footer(true), {500, 100});
  driver.key("Delete");
  EXPECT_EQ(moves, 1);
  driver.show(footer(false));
  driver.key("Delete");
  EXPECT_EQ(moves, 1);
}

TEST(MoveFooter, WrapsALongSummaryBesideItsButton) {
  const std::string summary = "3 of the files that were found here will be moved to the Trash · 2 GB";
  ViewDriver driver(shown(MoveFooter{.summary = summary, .moveTitle = "Move to Trash"}), {500, 100});
  const Rect text = driver.find(summary).bounds, button = driver.find("Move to Trash").bounds;
  EXPECT_LT(text.right(), button.x);
  EXPECT_EQ(button.right(), 500);
  EXPECT_EQ(button.height, 36) << "its own words stay on one line";
}

TEST(RevealButton, NamesItsItem) {
  ViewDriver driver(shown(RevealButton{"Show in Files", "notes.pdf", [] {}}), {100, 100});
  EXPECT_EQ(driver.readOut(), "button \"Show in Files, notes.pdf\"\n");
}

TEST(TimedText, IsReadWithItsExactTime) {
  ViewDriver driver(
      shown(vstack({}, timedText("Checked today", "31 Dec 2026, 18:05"), timedText("Never", {}))),
      {300, 100});
  EXPECT_EQ(driver.readOut(), "text \"Checked today, 31 Dec 2026, 18:05\"\ntext \"Never\"\n");
}
