/*
 * Shows small views in a ViewDriver and checks what carries over from one description to the next:
 * state, watched values, running tasks and the focus. A test acts by button name or key, then
 * often shows a changed description in the same driver, so that the outcome depends on how new
 * views are matched with old ones. Results are read from the driver by name, through a bound
 * value, or from a log that handlers append to. Some steps exist only to bring the focus or a
 * counter to a known place, so their order matters.
 */
#include <gmock/gmock.h>

#include "foundation/Observable.h"
#include "foundation/Task.h"
#include "testsupport/TestClock.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

using Log = std::vector<std::string>;

/// Counts its presses in state of its own.
struct Counter {
  std::string name;
  struct Local {
    int presses = 0;
  };

  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    // The handler captures `local` by copy because it runs after body has returned. The count goes
    // out as the accessibility value, which is what the tests read as `find(name).value`.
    return button(name, [=] { local.set(&Local::presses, local->presses + 1); })
           | accessibility({.value = std::to_string(local->presses)});
  }
};

// Each name is its own key, which is what lets a counter be recognised at another position.
View counters(std::vector<std::string> names) {
  return vstack({}, forEach(names, std::identity(), [](const std::string& name) { return Counter{name}; }));
}

struct Model : Observable {
  Published<int> number{this, 1};
};

// Holds plain pointers, so the model and the log have to outlive every driver that shows this
// view.
struct NumberView {
  Model* model;
  Log* log;

  View body(ViewContext& context) const {
    // Ties the view to the model, so that a change leads to a new run of body when the driver
    // settles.
    context.observe(*model);
    const int number = *model->number;
    // `[log = log]` copies the pointer instead of capturing `this`, so the handlers don't depend
    // on this NumberView still existing. The name is copied into the returned handler for the same
    // reason.
    const auto noted = [log = log](std::string name) {
      return [log, name](const int& before, const int& now) {
        log->push_back(name + " " + std::to_string(before) + " to " + std::to_string(now));
      };
    };
    // Two watchers sit on one text, and the one applied first reports first: a step from 1 to 3
    // logs "inner 1 to 3", then "outer 10 to 30".
    return text(std::to_string(number)) | onChange(number, noted("inner"))
           | onChange(number * 10, noted("outer")) | onAppear([log = log] { log->push_back("appears"); })
           | onDisappear([log = log] { log->push_back("disappears"); });
  }
};

}  // namespace

TEST(State, FollowsItsViewWhenTheOrderChanges) {
  ViewDriver driver(counters({"a", "b", "c"}), {200, 200});
  driver.press("b");
  driver.press("b");
  driver.press("c");
  // "new" takes the middle place that "b" had. State kept by position would give "c" 0, "new" 2
  // and "b" 1; kept by name it stays 1, 0 and 2.
  driver.show(counters({"c", "new", "b"}));
  EXPECT_EQ(driver.find("b").value, "2");
  EXPECT_EQ(driver.find("c").value, "1");
  EXPECT_EQ(driver.find("new").value, "0");
}

TEST(State, StartsAfreshWithAnotherIdentity) {
  ViewDriver driver(Counter{"a"} | id("first"), {200, 200});
  driver.press("a");
  // Label and place are the same throughout, so the id alone decides: the same one keeps the count
  // of 1, another one starts again at 0.
  driver.show(Counter{"a"} | id("first"));
  EXPECT_EQ(driver.find("a").value, "1");
  driver.show(Counter{"a"} | id("second"));
  EXPECT_EQ(driver.find("a").value, "0");
}

TEST(State, SaysSoWhenTwoWouldBeOne) {
  struct Twice {
    View body(ViewContext& context) const {
      // Both calls ask for the same type with nothing to tell them apart, so they would share one
      // value. The error is expected from the driver's constructor, which means body already runs
      // there.
      const auto isOpen = context.state<bool>();
      const auto isHidden = context.state<bool>();
      return text(*isOpen == *isHidden ? "same" : "different");
    }
  };
  EXPECT_THROW(ViewDriver(Twice{}, {100, 100}), std::logic_error);
}

TEST(Events, TellChangesAsTheyWerePaintedAndNeverTheFirstValue) {
  Model model;
  Log log;
  ViewDriver driver(NumberView{&model, &log}, {100, 100});
  EXPECT_EQ(log, (Log{"appears"}));
  log.clear();

  // Both values are set before one settle, so 2 is never painted and the handlers get 1 as the old
  // value and 3 as the new one.
  model.number = 2;
  model.number = 3;
  EXPECT_TRUE(log.empty()) << "a setter must not call handlers";
  driver.settle();
  EXPECT_EQ(log, (Log{"inner 1 to 3", "outer 10 to 30"}));
  log.clear();

  // The change to 4 happens while the view is hidden. It is painted on return, but the log holds
  // only the appearances, with no entry from onChange.
  driver.setShown(false);
  model.number = 4;
  driver.settle();
  driver.setShown(true);
  EXPECT_TRUE(driver.has("4"));
  driver.show(View());
  EXPECT_EQ(log, (Log{"disappears", "appears", "disappears"}));
}

TEST(Events, FromOutsideAreHeardOnlyWhileTheViewIsShown) {
  // Being const, it shows that listening and `changed()` need no write access. The number stays
  // the same; only the announcement counts.
  const Model outside;
  Log log;
  const auto shown = [&](std::string name) {
    return text(name) | onEvent(outside, [&log, name] { log.push_back(name); });
  };
  ViewDriver driver(shown("first"), {200, 200});
  driver.settle();
  outside.changed();
  driver.settle();
  // Replaces the handler on a text in the same place. The next announcement must be logged once,
  // as "second", and the one made while hidden not at all.
  driver.show(shown("second"));
  driver.settle();
  outside.changed();
  driver.settle();
  driver.setShown(false);
  outside.changed();
  driver.settle();
  EXPECT_THAT(log, testing::ElementsAre("first", "second"));
}

TEST(Events, RestartATaskOnlyForAnotherKey) {
  TestClock clock;
  // Static, so that the lambdas below can use it without a capture. It keeps its content if the
  // test is repeated in one process, hence the clear.
  static Log log;
  log.clear();
  const auto page = [](int key) {
    return text("Page") | task(key, [key]() -> Task {
             // The key goes in as a parameter because a coroutine copies parameters into its own
             // frame. A capture would stay in the lambda object, which may be gone when the task
             // resumes.
             return [](int number) -> Task {
               log.push_back("starts " + std::to_string(number));
               const bool isOver = co_await Task::sleep(10);
               log.push_back((isOver ? "ends " : "is cancelled ") + std::to_string(number));
             }(key);
           });
  };
  ViewDriver driver(page(1), {100, 100});
  // The same key must leave task 1 running, key 2 cancels it and starts another, and the empty
  // view cancels that one.
  driver.show(page(1));
  driver.show(page(2));
  driver.show(View());
  // Passes the 10 that the tasks sleep for, so a task that was wrongly left running would log
  // "ends".
  clock.pass(20);
  EXPECT_THAT(log, testing::UnorderedElementsAre("starts 1", "is cancelled 1", "starts 2", "is cancelled 2"));
}

TEST(Focus, BeginsAPageThatWasCoveredFromTheStart) {
  struct Welcoming {
    View body(ViewContext& context) const {
      const auto isOver = context.state<bool>();
      // "Start" comes second on purpose: when the sheet has gone, reading order would choose
      // "Help", so the focus must follow the default action.
      return hstack({}, button("Help", [] {}), button("Start", [] {}) | shortcut(Shortcut::defaultAction()))
             | sheet(when(!*isOver, [&] { return button("Welcome", [=] { isOver.set(true); }); }));
    }
  };
  ViewDriver driver(Welcoming{}, {300, 100});
  EXPECT_EQ(driver.focused(), "Welcome");
  driver.key("Return");
  EXPECT_EQ(driver.focused(), "Start");
}

TEST(Focus, IsSeenWhilePeopleUseTheKeyboard) {
  ViewDriver driver(hstack({.spacing = 20}, button("One", [] {}), button("Two", [] {})), {200, 60});
  const Image plain = driver.screen();
  driver.key("Tab");
  const Image onOne = driver.screen();
  EXPECT_NE(onOne, plain);
  // The pointer hides the focus mark but doesn't take the focus away: the screen is plain again
  // while "One" is still focused.
  driver.press(Point{2, 2});
  EXPECT_EQ(driver.screen(), plain);
  EXPECT_EQ(driver.focused(), "One");
  // The first Tab goes on to "Two", the second wraps round to "One", where the mark must look as
  // before.
  driver.key("Tab");
  driver.key("Tab");
  EXPECT_EQ(driver.focused(), "One");
  EXPECT_EQ(driver.screen(), onOne);
}

TEST(Focus, GoesInReadingOrderPastWhatCannotBeUsed) {
  Log log;
  const auto key = [&](std::string name) { return button(name, [&log, name] { log.push_back(name); }); };
  // Only three of these can be reached. The button 900 wide doesn't fit into 300, so "second"
  // stands in for it.
  ViewDriver driver(
      vstack({}, key("first"), key("disabled") | disabled(true),
             firstThatFits(Axis::horizontal, key("too wide") | frame({.width = 900}), key("second")),
             key("hidden") | invisible(), key("skipped") | notFocusable(), key("third")),
      {300, 300});
  Log order;
  // One step more than there are stops, to show that Tab wraps from "third" to "first".
  for (int step = 0; step < 4; ++step) {
    driver.key("Tab");
    order.push_back(driver.focused());
  }
  EXPECT_EQ(order, (Log{"first", "second", "third", "first"}));
  // Goes back over the start to "third". The single log entry also proves that moving the focus
  // pressed nothing.
  driver.key("Shift+Tab");
  driver.key("Space");
  EXPECT_EQ(log, (Log{"third"}));
}

TEST(Focus, FollowsAndLeadsTheValueItIsTiedTo) {
  enum class Field { name, size };
  std::optional<Field> focus;
  // An empty optional stands for neither button having the focus.
  const Binding<std::optional<Field>> binding([&] { return focus; }, [&](auto field) { focus = field; });
  const auto page = [&] {
    return hstack({}, button("Name", [] {}) | focused(binding, Field::name),
                  button("Size", [] {}) | focused(binding, Field::size));
  };
  ViewDriver driver(page(), {300, 100});
  driver.key("Tab");
  driver.key("Tab");
  EXPECT_EQ(focus, Field::size);
  // The variable is changed behind the driver's back, so the page has to be shown again before the
  // focus can follow.
  focus = Field::name;
  driver.show(page());
  EXPECT_EQ(driver.focused(), "Name");
  focus = std::nullopt;
  driver.show(page());
  EXPECT_EQ(driver.focused(), "");
}

TEST(Focus, ComesIntoSightWhereItsValueSendsIt) {
  struct Page {
    View body(ViewContext& context) const {
      const auto isLast = context.state(false);
      // "Last" lies below a text 900 high in a window of 300, so its bottom edge can only be
      // within 300 once the page has scrolled.
      return scroll(vstack({}, button("Go", [=] { isLast.set(true); }), text("Far") | frame({.height = 900}),
                           button("Last", [] {}) | focused(isLast.binding())));
    }
  };
  ViewDriver driver(Page{}, {200, 300});
  driver.press("Go");
  EXPECT_EQ(driver.focused(), "Last");
  EXPECT_LE(driver.find("Last").bounds.bottom(), 300);
}

TEST(Focus, IsLostWithItsViewAndReturnsFromBehindASheet) {
  bool isInside = false;
  const Binding<bool> binding([&] { return isInside; }, [&](bool now) { isInside = now; });
  const auto page = [&](bool hasButton, const View& panel) {
    // The binding is tied to the whole row, so it is true while anything inside has the focus.
    // Without the button only plain text is left, and it turns false.
    return hstack({}, text("Row"), when(hasButton, [] { return button("Reveal", [] {}); })) | focused(binding)
           | sheet(panel);
  };
  ViewDriver driver(page(true, {}), {300, 200});
  driver.key("Tab");
  driver.show(page(true, button("Close", [] {})));
  EXPECT_FALSE(isInside);
  driver.show(page(true, {}));
  EXPECT_EQ(driver.focused(), "Reveal");
  EXPECT_TRUE(isInside);
  driver.show(page(false, {}));
  EXPECT_FALSE(isInside);

  std::string name;
  const auto form = [&](const View& panel) {
    const Binding<std::string> typed([&] { return name; }, [&](std::string next) { name = std::move(next); });
    return textField({.label = "Name", .text = typed}) | sheet(panel);
  };
  driver.show(form({}));
  driver.key("Tab");
  // This sheet has nothing to focus. The field must still get the focus back, which the typed
  // letter proves.
  driver.show(form(text("Wait")));
  driver.show(form({}));
  driver.key("X");
  EXPECT_EQ(name, "x");
}

TEST(Focus, StaysWithTheSameButtonWhenRowsGo) {
  const auto page = [](const Log& rows) {
    return vstack({},
                  forEach(rows, std::identity(),
                          [](const std::string& row) {
                            return hstack({}, button("Show, " + row, [] {}), button("Remove, " + row, [] {}));
                          }),
                  button("Add", [] {}), button("End", [] {}));
  };
  ViewDriver driver(page({"a", "b", "c", "d"}), {300, 400});
  // Two buttons a row: the fourth Tab lands on the second button of the second row.
  for (int step = 0; step < 4; ++step) driver.key("Tab");
  ASSERT_EQ(driver.focused(), "Remove, b");
  // Row "c" moves up into the gap, and the focus goes to its matching button, not to its first.
  driver.show(page({"a", "c", "d"}));
  EXPECT_EQ(driver.focused(), "Remove, c");
}

TEST(Focus, StaysWhereItWasOrGoesOnToTheNeighbour) {
  Log rows = {"a", "b", "c"};
  bool isBusy = false, isConnected = false, hasSheet = false, hasDialog = false;
  const auto page = [&] {
    // The differing ids make these two separate buttons in one place, not one button with a new
    // label.
    const View connect = isConnected ? button("Disconnect", [] {}) | id(1) : button("Connect", [] {}) | id(0);
    const View content = vstack({}, button("Top", [] {}),
                                forEach(rows, std::identity(), [](auto row) { return button(row, [] {}); }),
                                connect, button("Check", [] {}) | disabled(isBusy), button("End", [] {}));
    const View panel =
        vstack({}, button("One", [] {}), button("Two", [] {}) | shortcut(Shortcut::cancelAction()));
    return content | sheet(when(hasSheet, [&] {
             return panel
                    | dialog(hasDialog ? std::optional(Dialog{"1", "Sure?", "", {{"Yes", [] {}}}})
                                       : std::nullopt);
           }));
  };
  ViewDriver driver(page(), {300, 400});
  // What has the focus once `change` is made.
  const auto after = [&](const std::function<void()>& change) {
    change();
    driver.show(page());
    return driver.focused();
  };
  for (int step = 0; step < 3; ++step) driver.key("Tab");
  EXPECT_EQ(driver.focused(), "b");
  EXPECT_EQ(after([&] { rows = {"a", "c"}; }), "c");
  // No row follows any more, so the focus goes on to the next button below instead of back to "a".
  EXPECT_EQ(after([&] { rows = {"a"}; }), "Connect");
  EXPECT_EQ(after([&] { isConnected = true; }), "Disconnect");
  driver.key("Tab");
  // A button disabled while it has the focus keeps it, so the place isn't lost during a short
  // wait.
  EXPECT_EQ(after([&] { isBusy = true; }), "Check");
  EXPECT_EQ(after([&] { isBusy = false; }), "Check");

  // "Two" is focused first, though it comes second, because it carries the cancel action.
  EXPECT_EQ(after([&] { hasSheet = true; }), "Two");
  // Moves off the initial choice, so that "One" after the dialog and after hiding must have been
  // remembered.
  driver.key("Shift+Tab");
  EXPECT_EQ(after([&] { hasDialog = true; }), "Yes");
  EXPECT_EQ(after([&] { hasDialog = false; }), "One");
  driver.setShown(false);
  driver.setShown(true);
  EXPECT_EQ(driver.focused(), "One");
  EXPECT_EQ(after([&] { hasSheet = false; }), "Check");

  // Leaves and returns, so that "Check" has the focus by way of the keyboard when it is disabled.
  // Tab must still go on from there.
  driver.key("Tab");
  driver.key("Shift+Tab");
  EXPECT_EQ(after([&] { isBusy = true; }), "Check");
  driver.key("Tab");
  EXPECT_EQ(driver.focused(), "End");
}

TEST(Shortcuts, PressOnlyWhatIsShownAndEnabled) {
  Log log;
  const auto key = [&](std::string name, Shortcut keys) {
    return button(name, [&log, name] { log.push_back(name); }) | shortcut(keys);
  };
  // The disabled button holds the default action, so Return logs nothing. "quit" has no size and
  // is transparent, yet its shortcut still has to work.
  ViewDriver driver(vstack({}, key("disabled", Shortcut::defaultAction()) | disabled(true),
                           key("cancel", Shortcut::cancelAction()), key("delete", Shortcut::commandDelete()),
                           key("quit", Shortcut::command('q')) | frame({.width = 0, .height = 0}) | opacity(0)
                               | accessibilityHidden()),
                    {300, 300});
  for (const char* keys : {"Return", "Escape", "Ctrl+Backspace", "Delete", "Backspace", "Ctrl+Q", "Q"})
    driver.key(keys);
  EXPECT_EQ(log, (Log{"cancel", "delete", "delete", "quit"}));
}

TEST(Texts, AreNeverReadAsMarkup) {
  const std::string name = "<b>x</b> & y";
  ViewDriver driver(text(name) | tooltip(name), {300, 100});
  EXPECT_EQ(driver.readOut(), "text \"<b>x</b> & y\"\n");
  ViewDriver shorter(text("x & y"), {300, 100});
  // Read as markup, the name would shrink to the five characters of "x & y". Taken literally it
  // has twelve, hence well over 1.5 times the width.
  EXPECT_GT(driver.find(name).bounds.width, 1.5 * shorter.find("x & y").bounds.width);
}
