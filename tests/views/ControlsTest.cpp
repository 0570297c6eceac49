#include <gmock/gmock.h>
#include <map>
#include <numeric>

#include "foundation/Observable.h"
#include "testsupport/TestClock.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

using Log = std::vector<std::string>;

/// What a screen keeps elsewhere, as a model would.
template <class Value>
Binding<Value> boundTo(Value& value) {
  return {[&value] { return value; }, [&value](Value next) { value = std::move(next); }};
}

}  // namespace

TEST(TextField, ShowsWhatItsOwnerSaysAfterEveryKey) {
  std::string text = "12";
  int submissions = 0;
  const Binding<std::string> digitsOnly([&] { return text; },
                                        [&](const std::string& next) {
                                          if (next.find_first_not_of("0123456789") == std::string::npos)
                                            text = next;
                                        });
  ViewDriver driver(
      hstack({}, textField({.label = "Size", .text = digitsOnly, .onSubmit = [&] { ++submissions; }}),
             button("Next", [] {})),
      {300, 100});
  EXPECT_EQ(driver.find("Size").value, "12");
  driver.type("Size", "34");
  EXPECT_EQ(text, "34");
  driver.type("Size", "3x");
  EXPECT_EQ(driver.find("Size").value, "34");

  driver.press("Size");
  EXPECT_EQ(driver.focused(), "Size");
  driver.key("5");
  driver.key("Return");
  EXPECT_EQ(text.size(), 3);
  EXPECT_EQ(submissions, 1);
  driver.key("Tab");
  EXPECT_EQ(driver.focused(), "Next");
}

TEST(TextField, KeepsItsLineWhateverScriptIsTyped) {
  const auto top = [](std::string typed) {
    ViewDriver driver(textField({.label = "Name", .text = boundTo(typed)}) | font({40}), {300, 80});
    const Image picture = driver.picture();
    int y = 0;
    while (y < 79 && picture.at(6, y).red > 0.5) ++y;
    return y;
  };
  EXPECT_LT(top("H"), 79);
  EXPECT_NEAR(top("H 문서"), top("H"), 1);
}

TEST(TextField, KeepsReturnForItselfWhenItSubmits) {
  Log log;
  const auto page = [&](std::function<void()> onSubmit) {
    return vstack(
        {}, textField({.label = "Name", .text = {[] { return ""; }, [](auto) {}}, .onSubmit = onSubmit}),
        button("Move", [&] { log.push_back("move"); }) | shortcut(Shortcut::defaultAction()));
  };
  ViewDriver driver(page([&] { log.push_back("submit"); }), {300, 200});
  driver.press("Name");
  driver.key("Return");
  driver.show(page({}));
  driver.key("Return");
  EXPECT_EQ(log, (Log{"submit", "move"}));
}

TEST(Stepper, StaysInItsRangeAndLeavesOddValuesAlone) {
  int value = 250;
  ViewDriver driver(stepper({.label = "Level", .value = boundTo(value), .least = 5, .most = 200, .step = 10}),
                    {100, 50});
  EXPECT_EQ(driver.find("Level").value, "250");
  driver.find("Level").step(-1);
  EXPECT_EQ(value, 200);
  driver.key("Tab");
  driver.key("Up");
  EXPECT_EQ(value, 200);
  driver.key("Down");
  EXPECT_EQ(value, 190);
}

TEST(Stepper, GoesOnWhileItsSignIsHeld) {
  TestClock clock;
  int value = 50;
  ViewDriver driver(stepper({.label = "Level", .value = boundTo(value)}), {100, 50});
  const Rect place = driver.find("Level").bounds;
  EXPECT_GE(place.width, 48);
  EXPECT_GE(place.height, 24);
  driver.hold({place.x + 5, place.center().y});
  EXPECT_EQ(value, 49);
  clock.pass(1);
  EXPECT_LT(value, 45);
  driver.letGo();
  const int released = value;
  clock.pass(1);
  EXPECT_EQ(value, released);
  driver.press(Point{place.right() - 5, place.center().y});
  EXPECT_EQ(value, released + 1);
}

TEST(Focus, ComesWithAClickAndIsSeenWithTheNextKey) {
  Log log;
  const auto key = [&](std::string name) { return button(name, [&log, name] { log.push_back(name); }); };
  ViewDriver driver(vstack({}, key("Back"), key("Caches")), {200, 100});
  driver.key("Tab");
  driver.press("Caches");
  const Image clicked = driver.screen();
  driver.key("Space");
  EXPECT_EQ(log, (Log{"Caches", "Caches"}));
  EXPECT_NE(driver.screen(), clicked);
}

TEST(Focus, FindsBackToWhatLedToAnotherPage) {
  bool isOpen = false;
  const char* logs = "Logs, 3 GB";
  const auto page = [&] {
    const auto leads = [](const char* name) { return button(name, [] {}); };
    const View details = group(leads("Back"), leads("Item"));
    const View rows = group(leads("Caches, 2 GB"), leads(logs), leads("Trash"));
    return vstack({}, leads("Sections"), vstack({}, isOpen ? details : rows) | id(isOpen));
  };
  ViewDriver driver(page(), {200, 200});
  driver.press("Logs, 3 GB");
  isOpen = true;
  driver.show(page());
  EXPECT_EQ(driver.focused(), "Back");
  isOpen = false;
  logs = "Logs, 1 GB";
  driver.show(page());
  EXPECT_EQ(driver.focused(), "Logs, 1 GB") << "though some were moved there";

  driver.press("Sections");
  isOpen = true;
  driver.show(page());
  driver.press("Back");
  for (const char* row : {"Caches, 2 GB", "Trash"}) {
    isOpen = false;
    driver.show(page());
    driver.press(row);
    isOpen = true;
    driver.show(page());
    isOpen = false;
    driver.show(page());
    EXPECT_EQ(driver.focused(), row) << "also after a way back that led to no row";
    isOpen = true;
    driver.show(page());
  }
}

TEST(Focus, GoesOnToItsHeirRatherThanToANeighbour) {
  const auto page = [](bool isOver, bool isOff) {
    const auto leads = [](const char* name) { return button(name, [] {}); };
    return vstack({}, leads(isOver ? "Check" : "Delete") | inheritsFocus(isOver) | disabled(isOff),
                  isOver ? View(leads("Agents")) : group(leads("Undo"), leads("Back to start") | id(1)));
  };
  for (const bool isOff : {false, true}) {
    ViewDriver driver(page(false, false), {200, 200});
    driver.press("Back to start");
    driver.show(page(true, isOff));
    EXPECT_EQ(driver.focused(), "Check") << isOff;
  }
}

TEST(Focus, GoesWithWorkThatBeginsAndEnds) {
  enum Page { result, working, after };
  const auto pageOf = [](Page page) {
    const auto leads = [](const char* name) { return button(name, [] {}); };
    const View controls = page == result ? leads("Move")
                          : page == working
                              ? group(leads("Moving") | disabled(true) | inheritsFocus(), leads("Cancel"))
                              : group(leads("Undo") | inheritsFocus(), leads("Start"));
    return vstack({}, leads("Sections"), vstack({}, controls) | id(page));
  };
  ViewDriver driver(pageOf(result), {200, 200});
  const auto move = [&] {
    driver.press("Move");
    driver.show(pageOf(working));
    EXPECT_EQ(driver.focused(), "Moving");
  };
  for (int round = 0; round < 2; ++round) {
    move();
    driver.press("Cancel");
    driver.show(pageOf(result));
    move();
    driver.show(pageOf(after));
    EXPECT_EQ(driver.focused(), "Undo");
    driver.press("Start");
    driver.show(pageOf(result));
  }
}

TEST(Focus, ComesIntoSightWhereItGoesOnWhilePeopleUseTheKeyboard) {
  const auto page = [](bool isMoved) {
    const View text = Color::clear() | frame({.height = 300});
    return scroll(isMoved ? vstack({}, text, button("Undo", [] {}) | inheritsFocus())
                          : vstack({}, button("Move", [] {}) | id(1)));
  };
  for (const bool byKeyboard : {true, false}) {
    ViewDriver driver(page(false), {200, 100});
    if (byKeyboard)
      driver.key("Tab");
    else
      driver.press("Move");
    driver.show(page(true));
    EXPECT_EQ(driver.focused(), "Undo");
    EXPECT_EQ(driver.find("Undo").bounds.y < 100, byKeyboard) << "a page that is clicked stays in its place";
  }
}

TEST(Focus, TakesNoSecondPressThatWasMeantForTheFirst) {
  struct Page {
    struct Local {
      bool isMoved = false;
      int ticks = 0;
    };
    View body(ViewContext& context) const {
      const auto local = context.state<Local>();
      return vstack(
          {},
          button(local->isMoved ? "Undo" : "Move", [=] { local.set(&Local::isMoved, !local->isMoved); })
              | id(local->isMoved),
          button("Ticks: " + std::to_string(local->ticks),
                 [=] { local.set(&Local::ticks, local->ticks + 1); }));
    }
  };
  ViewDriver driver(Page{}, {200, 200});
  driver.key("Tab");
  driver.keyTwice("Return");
  EXPECT_EQ(driver.focused(), "Undo");
  driver.key("Return");
  EXPECT_EQ(driver.focused(), "Move") << "the next one is meant";
  driver.key("Tab");
  driver.keyTwice("Space");
  EXPECT_EQ(driver.focused(), "Ticks: 2") << "and so are two for the same control";
}

TEST(Focus, StaysOnAControlThatStandsInAnotherArrangement) {
  const View choices = group(button("Keep", [] {}), button("Undo", [] {}));
  ViewDriver driver(firstThatFits(Axis::horizontal, hstack({}, text("What is to be done?"), choices),
                                  vstack({}, text("What is to be done?"), choices)),
                    {600, 200});
  driver.press("Undo");
  driver.resize({150, 200});
  EXPECT_EQ(driver.focused(), "Undo");
}

TEST(Focus, StopsOnceAmongChoicesAndMovesThereWithTheArrows) {
  int chosen = 3;
  std::vector<int> days(9);
  std::iota(days.begin(), days.end(), 1);
  const View calendar = grid(ColumnGrid{.columns = 3}, forEach(days, [&](int day) {
                               return button(std::to_string(day), [&chosen, day] { chosen = day; })
                                      | accessibility({.isOn = day == 3, .isOneOfSeveral = true})
                                      | disabled(day == 5);
                             }));
  ViewDriver driver(vstack({}, button("Before", [] {}), calendar | oneTabStop(), button("After", [] {})),
                    {200, 300});
  Log log;
  for (const char* key :
       {"Tab", "Tab", "Left", "Right", "Right", "Right", "Down", "Up", "Up", "Space", "Tab", "Shift+Tab"}) {
    driver.key(key);
    log.push_back(driver.focused());
  }
  EXPECT_EQ(log, (Log{"Before", "3", "2", "3", "4", "6", "9", "6", "3", "3", "After", "3"}));
  EXPECT_EQ(chosen, 3);
}

TEST(Keys, ScrollThePageWhereverTheFocusIs) {
  std::vector<View> lines;
  for (int line = 1; line <= 100; ++line) lines.push_back(text("Line " + std::to_string(line)));
  ViewDriver driver(vstack({}, button("Back", [] {}), scroll(vstack({}, lines))), {200, 300});
  const auto top = [&] { return driver.find("Line 1").bounds.y; };
  const double before = top();
  driver.key("PgDown");
  EXPECT_LT(top(), before - 100);
  driver.key("Tab");
  driver.key("Home");
  EXPECT_EQ(top(), before);
  driver.key("Down");
  EXPECT_LT(top(), before);
}

TEST(Menu, RunsTheChosenItem) {
  Log log;
  const std::vector<MenuItem> items = {{"Show & hide", [&] { log.push_back("hide"); }},
                                       MenuItem::divider(),
                                       {"Later", [&] { log.push_back("later"); }}};
  ViewDriver driver(menu("More", items), {200, 100});
  driver.press("More");
  driver.choose("Show & hide");
  driver.press("More");
  driver.choose("Later");
  EXPECT_EQ(log, (Log{"hide", "later"}));
}

TEST(Menu, OpensWithTheRightButtonWhereverThatIs) {
  Log log;
  const View row =
      text("Row") | tooltip("All of it")
      | contextMenu({{"Hide", [&] { log.push_back("hide"); }}, MenuItem::divider(), {"Show", [] {}}});
  ViewDriver driver(scroll(vstack({}, Color::clear() | frame({.height = 300}), row)), {200, 100});
  EXPECT_EQ(driver.tooltip("Row"), "All of it");
  driver.openMenu("Row");
  EXPECT_EQ(driver.menuItems(), (Log{"Hide", "", "Show"}));
  driver.choose("Hide");
  EXPECT_EQ(log, (Log{"hide"}));
}

TEST(Sheet, KeepsEverythingBehindItOutOfReach) {
  Log log;
  const auto page = [&](std::optional<std::string> item) {
    return vstack({},
                  button("Behind", [&] { log.push_back("behind"); }) | shortcut(Shortcut::defaultAction()))
           | fill(Alignment::topLeading) | sheet(when(item, [&](const std::string& name) {
               return vstack({}, text(name),
                             button("Close", [&] { log.push_back("close"); })
                                 | shortcut(Shortcut::cancelAction()))
                      | padding(20);
             }));
  };
  ViewDriver driver(page({}), {300, 200});
  driver.key("Return");
  driver.show(page("Sure?"));
  EXPECT_FALSE(driver.has("Behind"));
  driver.press(Point{5, 5});
  driver.key("Tab");
  EXPECT_EQ(driver.focused(), "Close");
  driver.key("Return");
  driver.key("Escape");
  EXPECT_EQ(log, (Log{"behind", "close", "close"}));
  driver.show(page({}));
  EXPECT_TRUE(driver.has("Behind"));
}

TEST(Dialog, AnswersReturnWithItsDefaultElseAsEscape) {
  Log log;
  const auto answer = [&](std::string name) { return [&log, name] { log.push_back(name); }; };
  Dialog question = {.id = "1",
                     .title = "Delete?",
                     .message = "Gone for good.",
                     .buttons = {{"Delete", answer("delete"), Dialog::Button::Role::destructive},
                                 {"Cancel", answer("cancel"), Dialog::Button::Role::cancel}}};
  ViewDriver driver(text("Page") | dialog(question), {500, 300});
  driver.key("Return");
  driver.key("Escape");
  question.buttons[0] = {.title = "Keep", .action = answer("keep"), .isDefault = true};
  question.id = "2";
  driver.show(text("Page") | dialog(question));
  EXPECT_EQ(driver.focused(), "Keep");
  driver.key("Tab");
  driver.key("Tab");
  driver.key("Return");
  EXPECT_EQ(log, (Log{"cancel", "cancel", "keep"}));
}

TEST(Dialog, DeletesNothingUntilPeopleHaveSeenItWithoutPressingAnything) {
  struct Page {
    struct Local {
      bool isAsking = false;
      int deletions = 0;
    };
    View body(ViewContext& context) const {
      const auto local = context.state<Local>();
      const auto remove = [=] { local.set({.deletions = local->deletions + 1}); };
      const auto close = [=] { local.set(&Local::isAsking, false); };
      const Dialog question = {.id = "1",
                               .title = "Delete?",
                               .buttons = {{"Delete", remove, Dialog::Button::Role::destructive},
                                           {"Cancel", close, Dialog::Button::Role::cancel}}};
      return button(Color::clear(), [=] { local.set(&Local::isAsking, true); })
             | accessibility({.label = "Deleted: " + std::to_string(local->deletions)})
             | dialog(local->isAsking ? std::optional(question) : std::nullopt);
    }
  };
  TestClock clock;
  ViewDriver driver(Page{}, {500, 600});
  const Point middle = {250, 300};
  driver.press(middle);
  const auto place = [&] { return driver.find("Delete").bounds.center(); };
  for (int press = 0; press < 8; ++press) {
    clock.pass(0.8);
    driver.press(place());
    ASSERT_TRUE(driver.has("Delete"));
  }
  clock.pass(1.1);
  driver.press(place());
  EXPECT_TRUE(driver.has("Deleted: 1"));
}

TEST(Dialog, DeletesNothingForAPressThatWasMeantForAWindowInFrontOfIt) {
  int deletions = 0;
  const Dialog question = {.id = "1",
                           .title = "Delete?",
                           .buttons = {{"Delete", [&] { ++deletions; }, Dialog::Button::Role::destructive}}};
  TestClock clock;
  ViewDriver driver(Color::clear() | dialog(question), {500, 300});
  const Point place = driver.find("Delete").bounds.center();
  clock.pass(1.2);
  driver.press(place);
  EXPECT_EQ(deletions, 1);
  const ViewDriver inFront(text("Status"), {500, 300});
  clock.pass(0.2);
  driver.press(place);
  EXPECT_EQ(deletions, 1);
}

TEST(Dialog, StandsInTheMiddleUnlessItsAnswersWouldComeUpUnderWhatPeopleHaveJustPressed) {
  const Dialog question = {
      .id = "1", .title = "Delete?", .buttons = {{"Delete", [] {}, Dialog::Button::Role::destructive}}};
  ViewDriver undisturbed(Color::clear() | dialog(question), {500, 600});
  const Rect middle = undisturbed.find("Delete").bounds;
  for (double y = 1; y < 600; y += 10) {
    ViewDriver driver(Color::clear(), {500, 600});
    driver.press({middle.center().x, y});
    driver.show(Color::clear() | dialog(question));
    const Rect answer = driver.find("Delete").bounds;
    EXPECT_FALSE(answer.insetBy(-29).contains({middle.center().x, y})) << y;
    EXPECT_EQ(answer == middle, y < middle.y - 30 || y > middle.bottom() + 30) << y;
    driver.press({middle.center().x, y});
    EXPECT_EQ(driver.find("Delete").bounds, answer) << "and stays where it is";
  }
}

TEST(Dialog, KeepsItsAnswersInSightHoweverLongItsQuestionIs) {
  std::string names;
  for (int number = 0; number < 200; ++number) names += "Folder " + std::to_string(number) + ", ";
  const Dialog question = {.id = "1",
                           .title = "Delete?",
                           .message = names,
                           .buttons = {{"Cancel", [] {}, Dialog::Button::Role::cancel}}};
  ViewDriver driver(text("Page") | dialog(question), {500, 300});
  EXPECT_LT(driver.find("Cancel").bounds.bottom(), 280);
  EXPECT_GT(driver.find(names).bounds.y, 20);
}

TEST(Popover, PointsAtItsViewInWhicheverArrangementThatStands) {
  const View cat = text("Cat") | padding(10)
                   | popover({[] { return true; }, [](bool) {}}, [] { return text("Meow") | padding(30); });
  const auto picture = [](const View& view) {
    return ViewDriver(view | fill(Alignment::topTrailing), {300, 200}).picture();
  };
  EXPECT_EQ(picture(firstThatFits(Axis::horizontal, hstack({}, cat), vstack({}, cat))), picture(cat));
}

TEST(Popover, StaysInTheWindowHoweverMuchItSays) {
  std::string words;
  while (words.size() < 500) words += "many words ";
  const View cat = text("Cat") | popover({[] { return true; }, [](bool) {}}, [=] { return text(words); });
  ViewDriver driver(cat, {300, 300});
  const Rect place = driver.find(words).bounds;
  EXPECT_TRUE(place.x > 0 && place.right() < 300 && place.y > 0 && place.bottom() < 300);
}

TEST(Popover, GoesWithAClickElsewhere) {
  bool isOpen = true;
  const auto page = [&] {
    return button("Animal", [&] { isOpen = true; })
           | popover(boundTo(isOpen), [] { return text("Cat") | padding(20); });
  };
  ViewDriver driver(page(), {300, 300});
  EXPECT_GT(driver.find("Cat").bounds.y, 160);
  driver.press(Point{10, 10});
  EXPECT_FALSE(isOpen);
  driver.show(page());
  EXPECT_FALSE(driver.has("Cat"));
  EXPECT_TRUE(driver.has("Animal"));
}

TEST(SelectionList, FollowsClicksAndArrows) {
  Log log;
  std::string selected = "Clean";
  const Binding<std::string> selection([&] { return selected; },
                                       [&](const std::string& next) { log.push_back(selected = next); });
  const auto list = [&] {
    return selectionList<std::string>({"Clean", "Records", "Settings"}, selection,
                                      [](const std::string& name, bool) { return text(name); });
  };
  ViewDriver driver(list(), {200, 200});
  driver.press("Clean");
  driver.press("Records");
  driver.show(list());
  driver.key("Down");
  driver.show(list());
  driver.key("Down");
  EXPECT_EQ(log, (Log{"Clean", "Records", "Settings"}));
  EXPECT_TRUE(driver.find("Settings").isSelected);
}

TEST(LazyStack, BuildsOnlyWhatComesIntoView) {
  int built = 0;
  std::vector<int> numbers(10000);
  for (int index = 0; index < 10000; ++index) numbers[static_cast<size_t>(index)] = index;
  const auto page = [&] {
    return scroll(lazyVstack({.spacing = 1}, forEachInView(numbers, std::identity(), [&built](int number) {
                               ++built;
                               return text("Row " + std::to_string(number)) | frame({.height = 29})
                                      | accessibility({.children = Accessibility::Children::combined});
                             })));
  };
  ViewDriver driver(page(), {200, 300});
  EXPECT_TRUE(driver.has("Row 9"));
  EXPECT_LT(built, 200);
  driver.key("End");
  EXPECT_TRUE(driver.has("Row 9999"));
  EXPECT_DOUBLE_EQ(driver.find("Row 9999").bounds.bottom(), 300);
  driver.scroll("Row 9990", -60);
  EXPECT_DOUBLE_EQ(driver.find("Row 9999").bounds.bottom(), 360);
  EXPECT_LT(built, 1000);
}

TEST(LazyStack, LetsRowsOutOfViewWaitUntilTheyAreSeen) {
  struct Model : Observable {
    Published<int> chosen{this, 0};
  };
  struct Row {
    const Model* model;
    int number;
    int* built;

    View body(ViewContext& context) const {
      context.observe(*model);
      ++*built;
      const char* mark = *model->chosen == number ? " chosen" : "";
      return button("Row " + std::to_string(number) + mark, [] {}) | frame({.height = 29});
    }
  };
  Model model;
  int made = 0;
  int built = 0;
  std::vector<int> numbers(1000);
  std::iota(numbers.begin(), numbers.end(), 0);
  const auto page = [&] {
    return scroll(lazyVstack({.spacing = 1}, forEachInView(numbers, std::identity(), [&](int number) {
                               ++made;
                               return Row{&model, number, &built};
                             })));
  };
  ViewDriver driver(page(), {200, 300});
  driver.key("Tab");
  for (int step = 0; step < 10; ++step) driver.scroll("Row " + std::to_string(step * 10 + 5), 300);
  made = built = 0;
  model.chosen = 2;
  driver.settle();
  EXPECT_LT(built, 30) << "the model's change";
  numbers.erase(numbers.begin() + 1);
  driver.show(page());
  EXPECT_LT(made, 30) << "the list's change";

  EXPECT_EQ(driver.focused(), "Row 0") << "keys reach it, so it's up to date";
  driver.key("Tab");
  EXPECT_EQ(driver.focused(), "Row 2 chosen");
  EXPECT_FALSE(driver.has("Row 1"));
}

TEST(Disclosure, HasAnArrowAsLargeAsItsLabel) {
  const auto arrowHeight = [](double size) {
    ViewDriver driver(disclosure(text("Details") | font({size}), text("All")) | fill(Alignment::topLeading),
                      {300, 100});
    const Image picture = driver.picture();
    int height = 0;
    for (int y = 0; y < 100; ++y) {
      for (int x = 0; x < static_cast<int>(size / 2); ++x) {
        if (picture.at(x, y).red > 0.5) continue;
        ++height;
        break;
      }
    }
    return height;
  };
  EXPECT_NEAR(arrowHeight(60), 4 * arrowHeight(15), 8);
}

TEST(TimeField, ShowsTheTimeAsEachLanguageWritesIt) {
  const Binding<TimeOfDay> time([] { return TimeOfDay{9, 5}; }, [](TimeOfDay) {});
  for (const auto& [language, shown] : std::map<std::string, std::string>{
           {"en", "9:05 AM"}, {"zh-Hant", "上午9:05"}, {"ko", "오전 9:05"}, {"de", "09:05"}}) {
    ViewDriver driver(timeField("Time", time), {200, 100});
    driver.set(Environment::language, language);
    std::string value = driver.find("Time").value;
    if (const auto narrowBlank = value.find("\u202F"); narrowBlank != std::string::npos)
      value.replace(narrowBlank, 3, " ");  // Newer releases of Qt write it.
    EXPECT_EQ(value, shown);
  }
}

TEST(TimeField, TakesATimeAsPeopleTypeIt) {
  struct Page {
    View body(ViewContext& context) const {
      const auto time = context.state<TimeOfDay>();
      return vstack({}, timeField("Time", time.binding()) | idealSize(),
                    text(std::to_string(time->hour) + "." + std::to_string(time->minute)));
    }
  };
  struct Case {
    std::string language, typed, stored;
  };
  for (const auto& [language, typed, stored] : std::vector<Case>{{"en", "9:30", "9.30"},
                                                                 {"en", "1030", "10.30"},
                                                                 {"en", "9:30 pm", "21.30"},
                                                                 {"en", "930p", "21.30"},
                                                                 {"en", "21:45", "21.45"},
                                                                 {"en", "0005", "0.5"},
                                                                 {"ko", "9:30", "9.30"},
                                                                 {"ko", "2145", "21.45"},
                                                                 {"ko", "12:05", "0.5"},
                                                                 {"de", "9:30", "9.30"},
                                                                 {"de", "2145", "21.45"},
                                                                 {"fr", "0930", "9.30"},
                                                                 {"ja", "10:30", "10.30"}}) {
    ViewDriver driver(Page(), {200, 100});
    driver.set(Environment::language, language);
    const Rect field = driver.find("Time").bounds;
    driver.press({field.x + 12, field.center().y});
    for (const char key : typed) driver.key(std::string(1, key));
    EXPECT_TRUE(driver.has(stored)) << language << ": " << typed << "\n" << driver.readOut();
    driver.key("Tab");
    EXPECT_TRUE(driver.has(stored)) << "after leaving it";
  }

  ViewDriver driver(Page(), {200, 100});
  driver.press(driver.find("Time").bounds.center());
  for (const char* key : {"1", "2", "Left", "Left", "Left", "9", "Right", "Right", "Right", "p"})
    driver.key(key);
  EXPECT_TRUE(driver.has("21.0")) << "The arrows go from part to part, and stay in the field.\n"
                                  << driver.readOut();
}

TEST(TimeField, LetsTheWheelScrollThePage) {
  TimeOfDay time = {9, 5};
  const Binding<TimeOfDay> binding([&] { return time; }, [&](TimeOfDay changed) { time = changed; });
  ViewDriver driver(scroll(vstack({}, timeField("Time", binding), Color::clear() | frame({.height = 400}))),
                    {200, 100});
  const Rect place = driver.find("Time").bounds;
  driver.press(place.center());
  driver.scroll("Time", 20);
  EXPECT_EQ(driver.find("Time").bounds.y, place.y - 20);
  EXPECT_EQ(time, (TimeOfDay{9, 5})) << "also while the field has the focus";
}

TEST(Measuring, LaysAViewOverTheFirstPlaceOfAName) {
  const View hole = Color::clear() | frame({.width = 30, .height = 10});
  ViewDriver driver(
      hstack({.spacing = 0}, text("Title") | frame({.width = 50}), hole | mark("chooser"),
             hole | mark("chooser"))
          | overMark("chooser", button(Color::black(), [] {}) | accessibility({.label = "Choose"})),
      {110, 20});
  EXPECT_EQ(driver.find("Choose").bounds, (Rect{50, 5, 30, 10}));
}

TEST(Animation, MovesOnTheClockAndNotAtAllWithReducedMotion) {
  TestClock clock;
  const auto page = [](double width) {
    return Color::black() | frame({.width = width, .height = 10}) | fill(Alignment::topLeading)
           | animation(Animation::easeInOut(0.2), width);
  };
  const auto widthShown = [](ViewDriver& driver) {
    const Image picture = driver.picture();
    int width = 0;
    while (width < picture.width() && picture.at(width, 5) == Color::black()) ++width;
    return width;
  };
  ViewDriver driver(page(20), {200, 20});
  driver.show(page(100));
  EXPECT_EQ(widthShown(driver), 20);
  clock.pass(0.1);
  EXPECT_NEAR(widthShown(driver), 60, 15);
  clock.pass(0.2);
  EXPECT_EQ(widthShown(driver), 100);

  driver.set(Environment::reducesMotion, true);
  driver.show(page(50));
  EXPECT_EQ(widthShown(driver), 50);
}

TEST(Animation, OfAStateChangeLeavesLaterChangesAlone) {
  struct Page {
    struct Local {
      double opacity = 0;
    };
    View body(ViewContext& context) const {
      const auto local = context.state<Local>();
      return vstack({.spacing = 0},
                    Color::black() | frame({.width = 50, .height = 10}) | opacity(local->opacity),
                    button("Fade in",
                           [=] {
                             withAnimation(Animation::easeOut(0.12), [&] { local.set(&Local::opacity, 1); });
                           }),
                    button("Hide", [=] { local.set(&Local::opacity, 0); }))
             | fill(Alignment::topLeading);
    }
  };
  TestClock clock;
  ViewDriver driver(Page{}, {50, 100});
  const auto shade = [&] { return 1 - driver.picture().at(25, 5).green; };
  const double hidden = shade();
  driver.press("Fade in");
  clock.pass(0.05);
  EXPECT_NEAR(shade(), 0.5, 0.4);
  clock.pass(0.2);
  EXPECT_EQ(shade(), 1);
  driver.press("Hide");
  EXPECT_EQ(shade(), hidden);
}

TEST(Accessibility, LetsSentencesEndWhereTheyAreReadTogether) {
  ViewDriver driver(vstack({}, text("Stopped."), text("Deleted 3 items"), text("1.2 GB"))
                        | accessibility({.children = Accessibility::Children::combined}),
                    {400, 300});
  EXPECT_EQ(driver.readOut(), "text \"Stopped. Deleted 3 items, 1.2 GB\"\n");
}

TEST(Accessibility, TellsReadersWhatTestsFind) {
  ViewDriver driver(
      vstack({}, text("Settings") | accessibility({.isHeader = true}),
             hstack({}, text("Size"), text("12 GB"))
                 | accessibility({.children = Accessibility::Children::combined, .isSelected = true}),
             hstack({}, button("One", [] {}), button("Two", [] {}) | disabled(true))
                 | accessibility({.label = "Choices"}),
             text("decoration") | accessibilityHidden()),
      {400, 300});
  EXPECT_EQ(driver.readOut(),
            "text \"Settings\" header\n"
            "text \"Size, 12 GB\" selected\n"
            "group \"Choices\"\n"
            "  button \"One\"\n"
            "  button \"Two\" disabled\n");
  EXPECT_EQ(driver.readOutByToolkit(),
            "\"Settings\"\n"
            "\"Size, 12 GB\" selected\n"
            "\"Choices\"\n"
            "  \"One\"\n"
            "  \"Two\" disabled\n");
}

TEST(Accessibility, MakesAButtonWhatTheMarkInItShows) {
  const auto row = [](const char* name, const Accessibility& mark) {
    return button(hstack({}, text(name), Color::black() | frame({.width = 9}) | accessibility(mark)), [] {});
  };
  const View page = vstack({}, row("Caches", {.isOn = true}), row("Logs", {.isOn = false}),
                           row("All", {.isOn = false, .isMixed = true}),
                           row("Later", {.isOn = true, .isOneOfSeveral = true}),
                           row("More", {}) | accessibility({.isExpanded = false}));
  ViewDriver driver(page, {400, 300});
  EXPECT_EQ(driver.readOut(),
            "check box \"Caches\" on\n"
            "check box \"Logs\" off\n"
            "check box \"All\" mixed\n"
            "radio button \"Later\" on\n"
            "button \"More\" collapsed\n");
  EXPECT_EQ(driver.readOutByToolkit(),
            "\"Caches\" on\n"
            "\"Logs\" off\n"
            "\"All\" mixed\n"
            "\"Later\" on\n"
            "\"More\" collapsed\n");
}

TEST(Accessibility, LeavesReadersTheControlsOfWhatIsOneElement) {
  using Children = Accessibility::Children;
  Log log;
  const auto key = [&](std::string name) { return button(name, [&log, name] { log.push_back(name); }); };
  ViewDriver driver(
      vstack({}, key("x") | accessibility({.children = Children::ignored, .label = "Close"}),
             hstack({}, text("Caches"), key("Clean")) | accessibility({.children = Children::combined}),
             hstack({}, text("Item"), key("Hide"), key("Show"))
                 | accessibility({.children = Children::ignored, .label = "Logs"})),
      {300, 200});
  EXPECT_EQ(driver.readOut(), "button \"Close\"\nbutton \"Caches, Clean\"\ntext \"Logs\"\n");
  driver.find("Close").press();
  driver.find("Caches, Clean").press();
  driver.act("Logs", "Show");
  EXPECT_EQ(log, (Log{"x", "Clean", "Show"}));
}

TEST(Hover, ShowsARowsActionsWhileThePointerOrTheFocusIsThere) {
  struct Row {
    struct Local {
      bool isHovered = false;
      bool isFocused = false;
    };
    View body(ViewContext& context) const {
      const auto local = context.state<Local>();
      return hstack({}, button("Row", [] {}), spacer(),
                    when(local->isHovered || local->isFocused, [] { return button("Reveal", [] {}); }))
             | frame({.height = 40}) | onHover([=](bool isInside) { local.set(&Local::isHovered, isInside); })
             | focused(local.binding(&Local::isFocused));
    }
  };
  ViewDriver driver(vstack({}, Row{}, text("Elsewhere")), {300, 100});
  EXPECT_FALSE(driver.has("Reveal"));
  driver.press({200, 40});  // An empty part of the row.
  EXPECT_TRUE(driver.has("Reveal"));
  driver.hover("Elsewhere");
  EXPECT_FALSE(driver.has("Reveal"));
  driver.key("Tab");
  driver.key("Tab");
  EXPECT_EQ(driver.focused(), "Reveal");
}

TEST(Tooltip, IsReadOnlyWhereTheViewDoesNotSayTheSame) {
  const auto heard = [](Accessibility known) {
    ViewDriver driver(button("Open", [] {}) | accessibility(std::move(known)) | tooltip("~/code"), {100, 40});
    return driver.elements().front().hint;
  };
  EXPECT_EQ(heard({}), "~/code");
  EXPECT_EQ(heard({.value = "~/code"}), "");
  EXPECT_EQ(heard({.label = "Open ~/code"}), "");
}

TEST(CountingText, ArrivesAtItsNewValueAndIsReadAsThatAtOnce) {
  TestClock clock;
  const auto page = [](const char* size) {
    return countingText(size, Animation::spring(0.35)) | font({40, Weight::bold}) | equalWidthDigits();
  };
  ViewDriver driver(page("10.0 GB"), {300, 100});
  driver.show(page("12.5 GB"));
  clock.pass(0.1);
  EXPECT_TRUE(driver.has("12.5 GB"));
  const Image halfWay = driver.picture();
  clock.pass(2);
  ViewDriver still(page("12.5 GB"), {300, 100});
  EXPECT_EQ(driver.picture(), still.picture());
  EXPECT_FALSE(halfWay == still.picture());
}

TEST(SelectableText, CanBeCopiedIntoAField) {
  std::string typed;
  ViewDriver driver(vstack({}, text("~/Library/<b>x</b>") | selectable(),
                           textField({.label = "Path", .text = boundTo(typed)})),
                    {300, 100});
  driver.press("~/Library/<b>x</b>");
  driver.key("Ctrl+A");
  driver.key("Ctrl+C");
  driver.press("Path");
  driver.key("Ctrl+V");
  EXPECT_EQ(typed, "~/Library/<b>x</b>");
}
