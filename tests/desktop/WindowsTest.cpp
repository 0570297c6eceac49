/*
 * Drives the program's windows, alerts, menus, popovers and file panels through the real toolkit,
 * with the screen and the bus replaced by private ones. A test usually builds a window, reveals
 * it, lets events settle, then sends keys or clicks and checks what changed. File panels block
 * inside `choose()`, so their tests first queue steps with `meanwhile()`, which the panel's own
 * event loop then runs. The desktop's panel is played by a `FakeService` whose answers `respond()`
 * sends as signals.
 */
#include <QApplication>
#include <QDBusArgument>
#include <QFileDialog>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QMenu>
#include <QPointer>
#include <QScreen>
#include <QTest>
#include <QTimer>
#include <gmock/gmock.h>
#include <set>

#include "TestBus.h"
#include "desktop/Alert.h"
#include "desktop/Application.h"
#include "desktop/ApplicationMenu.h"
#include "desktop/FilePanels.h"
#include "desktop/StatusItem.h"
#include "desktop/Window.h"
#include "desktop/toolkit/Commands.h"
#include "desktop/toolkit/Popover.h"
#include "foundation/MainQueue.h"
#include "testsupport/TestFolder.h"
#include "views/Views.h"
#include "views/toolkit/ViewWidget.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

namespace {

const Modifier asItIs = [](View view) { return view; };

class Windows : public testing::Test {
 protected:
  // Runs before each test of the fixture, but only the first call starts anything.
  Windows() { TestBus::start(); }

  // Finds hidden windows too, so tests can reach one before it is revealed or after it was closed.
  static QWidget* widgetTitled(const char* title) {
    for (QWidget* widget : QApplication::topLevelWidgets()) {
      if (widget->windowTitle() == title) return widget;
    }
    return nullptr;
  }

  // Sends the events straight to the focused widget, or to the window if nothing in it has the
  // focus. This bypasses Qt's shortcut handling, so keys of menu commands need `QTest::keyClick`
  // instead.
  static void press(QWidget* window, int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier) {
    QWidget* target = window->focusWidget() ? window->focusWidget() : window;
    for (const auto kind : {QEvent::KeyPress, QEvent::KeyRelease}) {
      QKeyEvent event(kind, key, modifiers);
      QApplication::sendEvent(target, &event);
    }
    settle();
  }

  // Events can queue work on the main queue and that work can post events again, so both are
  // served in turns. One pass could stop halfway.
  static void settle() {
    for (int turn = 0; turn < 5; ++turn) {
      QCoreApplication::processEvents();
      MainQueue::run();
    }
  }

  /// What the desktop's own panel says at its end.
  static void respond(FakeService& portal, unsigned outcome, const QStringList& urls) {
    // The third argument of the portal's call holds the options, among them the token that the
    // caller chose for its request.
    const auto options = qdbus_cast<QVariantMap>(portal.calls.back().second[2]);
    // The request's path contains the caller's bus name without its colon and with underscores for
    // dots: ":1.42" becomes "1_42". A signal from another path wouldn't belong to the request.
    const QString sender = QDBusConnection::sessionBus().baseService().mid(1).replace('.', '_');
    portal.send(
        "/org/freedesktop/portal/desktop/request/" + sender + "/" + options["handle_token"].toString(),
        "org.freedesktop.portal.Request", "Response", {outcome, QVariantMap{{"uris", urls}}});
  }

  /// The program's own question that is open.
  static views::ScreenReader* question() {
    // A file panel is modal as well but contains no `ViewWidget`, so null here also means that the
    // panel is still in front. Tests use that to wait for the question.
    const QWidget* window = QApplication::activeModalWidget();
    if (!window) return nullptr;
    for (QWidget* child : window->findChildren<QWidget*>())
      if (auto* shown = dynamic_cast<ViewWidget*>(child)) return &shown->reader();
    return nullptr;
  }
  // Needs an open question, so call it only after `question()` was seen to be non-null.
  static void answerQuestion(const std::string& title) {
    for (const views::Semantics& element : question()->elements().front().children)
      if (element.label == title) return element.press();
    FAIL() << "no answer is called " << title;
  }

  /// Runs the steps one after the other, each as soon as `isReady` lets it, while a panel is open.
  static void meanwhile(std::function<bool()> isReady, std::function<void()> step) {
    // Must be queued before the blocking `choose()`, whose event loop fires the timer. The lambda
    // copies both functions, because the caller's scope may be gone by then. It tries again every
    // 5 ms without a limit, so a condition that never comes true keeps the test waiting.
    QTimer::singleShot(5, [=] {
      MainQueue::run();
      if (!isReady()) return meanwhile(isReady, step);
      step();
    });
  }
};

TEST_F(Windows, ClosingOnlyHidesAndTheSameStateComesBack) {
  int appeared = 0;
  bool isClosed = false;
  Window window({.title = "Main", .size = {400, 300}, .onClose = [&] { isClosed = true; }},
                text("Hello") | onAppear([&] { ++appeared; }));
  window.reveal();
  settle();
  EXPECT_EQ(appeared, 1);
  widgetTitled("Main")->close();
  settle();
  EXPECT_TRUE(isClosed);
  EXPECT_FALSE(window.isVisible());
  // Closing hides the window but keeps it in the list, which is why the same object can be
  // revealed again below.
  EXPECT_THAT(Window::all(), ElementsAre(&window));

  window.reveal();
  settle();
  EXPECT_TRUE(window.isVisible());
  // Revealing again counts as a new appearance of the content.
  EXPECT_EQ(appeared, 2);
}

TEST_F(Windows, OpensWhereItWasAndNeverSmallerThanItsLeast) {
  const Window::Options options = {
      .title = "Frame", .size = {400, 300}, .minimumSize = {200, 150}, .identifier = "frame"};
  {
    Window window(options, View());
    window.reveal();
    // The width of 10 is below the least width of 200. The next window with the same identifier is
    // therefore expected at 40, 50 with a width of 200, while the height of 320 comes back
    // unchanged.
    widgetTitled("Frame")->setGeometry(40, 50, 10, 320);
    window.orderOut();
  }
  Window window(options, View());
  EXPECT_EQ(widgetTitled("Frame")->geometry(), QRect(40, 50, 200, 320));
}

TEST_F(Windows, FitsOnItsScreenHoweverLargeItWantsToBe) {
  Window window({.title = "Large", .size = {3000, 3000}, .minimumSize = {1024, 2000}}, View());
  QWidget* widget = widgetTitled("Large");
  const QRect room = widget->screen()->availableGeometry();
  // The content has to leave at least 30 pixels of the available height for the title bar. The
  // minimum size is checked too, since a minimum of 2000 could otherwise force the window off the
  // screen.
  const auto expectFits = [&](const QSize& size) {
    constexpr int leastTitle = 30;
    EXPECT_LE(size.width(), room.width());
    EXPECT_LE(size.height(), room.height() - leastTitle);
  };
  expectFits(widget->size());
  expectFits(widget->minimumSize());
  widget->resize(3000, 3000);  // On a larger screen, which is no longer there.
  window.reveal();
  expectFits(widget->size());
}

TEST_F(Windows, BeginAtTheirMainButton) {
  std::string pressed;
  const auto key = [&](const char* name) { return button(name, [&pressed, name] { pressed = name; }); };
  Window window({.title = "Start", .size = {400, 300}},
                vstack({}, key("Back"), key("Check") | shortcut(Shortcut::defaultAction())));
  window.reveal();
  settle();
  // Space presses whichever button has the focus. "Check" is the second one, so this shows that
  // the default action wins over the order of the buttons.
  press(widgetTitled("Start"), Qt::Key_Space);
  EXPECT_EQ(pressed, "Check");
}

TEST_F(Windows, AskNoDisplayForATitlesColourWhereThereIsNone) {
  Window window({.title = "Main", .size = {400, 300}}, View());
  window.reveal();
  // There is nothing to compare: the test passes when both calls return on the offscreen platform.
  window.setTitleScheme(ColorScheme::dark);
  window.setTitleScheme(std::nullopt);
}

TEST_F(Windows, AMenuLeavesItsButtonFree) {
  const std::vector<MenuItem> items(5, MenuItem{"Item", [] {}});
  Window window({.title = "Main", .size = {400, 300}}, menu("Choose", items));
  window.reveal();
  QWidget* widget = widgetTitled("Main");
  const QRect screen = widget->screen()->availableGeometry();
  // The second place puts the window's centre, 150 pixels below its top, about 20 pixels above the
  // screen's lower edge. Five items don't fit there, so the menu has to open elsewhere without
  // covering the button.
  for (const int top : {screen.top(), screen.bottom() - 170}) {
    widget->move(0, top);
    settle();
    press(widget, Qt::Key_Tab);
    press(widget, Qt::Key_Space);
    QWidget* opened = QApplication::activePopupWidget();
    ASSERT_TRUE(opened);
    EXPECT_TRUE(screen.contains(opened->geometry()));
    EXPECT_FALSE(opened->geometry().contains(widget->geometry().center()));
    // Otherwise the next round could find this popup instead of its own.
    opened->close();
  }
}

TEST_F(Windows, AnAlertCoversTheWindowUntilAButtonIsPressed) {
  Window window({.title = "Main", .size = {600, 400}}, text("Hello"));
  window.reveal();
  settle();
  std::vector<std::string> pressed;
  // With a window the alert becomes its sheet. With null it gets a window of its own.
  const auto ask = [&](Window* place) {
    const Dialog question = {
        .title = "Delete?",
        .buttons = {{"Cancel", [&] { pressed.push_back("Cancel"); }, Dialog::Button::Role::cancel, true},
                    {"Delete", [&] { pressed.push_back("Delete"); }, Dialog::Button::Role::destructive}}};
    Alert::show(question, place, asItIs);
    settle();
  };
  ask(&window);
  EXPECT_TRUE(window.hasSheet());
  // Return and Escape both lead to "Cancel" here, so neither key can delete by accident.
  press(widgetTitled("Main"), Qt::Key_Return);
  EXPECT_FALSE(window.hasSheet());
  ask(&window);
  press(widgetTitled("Main"), Qt::Key_Escape);
  EXPECT_THAT(pressed, ElementsAre("Cancel", "Cancel"));

  ask(nullptr);
  // The alert counts as a second window while it is open and leaves the list once it is answered.
  ASSERT_EQ(Window::all().size(), 2u);
  press(QApplication::activeModalWidget(), Qt::Key_Escape);
  EXPECT_EQ(pressed.size(), 3u);
  EXPECT_EQ(Window::all().size(), 1u);
}

TEST_F(Windows, CommandsFollowTheLanguageAndTheirKeysWorkUnlessAPageKeepsThem) {
  std::vector<std::string> run;
  bool isCovered = false;
  ApplicationMenu::show({{"Settings…", [&] { run.push_back("Settings"); }, ','}});
  const Window window({.title = "Main", .size = {400, 300}},
                      text("Page") | filterKeys([&](const KeyPress&) { return isCovered; }));
  // The window already exists when the commands are replaced, so its keys must follow the new
  // list: only "설정" may run. The first entry belongs to the status item and is therefore missing
  // from `commandMenu()`, which holds one action.
  ApplicationMenu::show({{.title = "열기", .action = [] {}, .isForStatusItem = true},
                         {"설정…", [&] { run.push_back("설정"); }, ','}});
  QWidget* widget = widgetTitled("Main");
  widget->show();
  widget->activateWindow();
  settle();
  // `QTest::keyClick` offers the key to Qt's shortcuts first, as a real key press would. Shortcuts
  // also need the active window, hence the activation above.
  const auto pressKeys = [&] { QTest::keyClick(widget->focusWidget(), Qt::Key_Comma, Qt::ControlModifier); };
  pressKeys();
  EXPECT_THAT(run, ElementsAre("설정"));
  // From here the page's filter claims each key, so the command must not run a second time.
  isCovered = true;
  pressKeys();
  EXPECT_EQ(run.size(), 1u);
  EXPECT_EQ(commandMenu().actions().size(), 1);
  EXPECT_EQ(statusMenu().actions().value(0)->text(), "열기");
  isCovered = false;
  QTest::keyClick(widget->focusWidget(), Qt::Key_W, Qt::ControlModifier);
  EXPECT_FALSE(window.isVisible());
  // The actions refer to local variables of this test, so they must not stay in the menu after it.
  ApplicationMenu::show({});
}

TEST_F(Windows, APopoverComesAndGoesOnceForEachClick) {
  int appeared = 0;
  int left = 0;
  StatusItem item("Test", {300, 352},
                  text("Free") | onAppear([&] { ++appeared; }) | onDisappear([&] { ++left; }));
  EXPECT_FALSE(item.isShown());
  // Clicks 0 and 2 open the popover, 1 and 3 close it, which makes two appearances and two
  // departures.
  for (int click = 0; click < 4; ++click) {
    item.press();
    settle();
    EXPECT_EQ(item.isPopoverShown(), click % 2 == 0);
  }
  EXPECT_EQ(appeared, 2);
  EXPECT_EQ(left, 2);
}

TEST_F(Windows, APopoverStandsInTheCornerWhenNobodyKnowsWhereItsIconIs) {
  qputenv("WAYLAND_DISPLAY", "wayland-0");
  StatusItem item("Test", {300, 352}, text("Free"));
  item.press();
  // Unset before the checks, so that a failed one can't leave the variable to later tests.
  qunsetenv("WAYLAND_DISPLAY");
  const auto widgets = QApplication::topLevelWidgets();
  const auto isPopover = [](const QWidget* each) {
    return each->isVisible() && dynamic_cast<const Popover*>(each);
  };
  const auto popover = std::ranges::find_if(widgets, isPopover);
  ASSERT_NE(popover, widgets.end());
  const QPoint corner = (*popover)->screen()->availableGeometry().topRight();
  EXPECT_LE((corner - (*popover)->geometry().topRight()).manhattanLength(), 1);
}

// Pure arithmetic on rectangles, so it does without the fixture and its application.
TEST(Popover, StaysBesideItsIconAndOnTheScreen) {
  const QRect room(0, 30, 1000, 700);
  const QSize size(300, 352);
  // The icon's centre is at 514 in whole pixels, and half the width of 300 less gives 364. The top
  // is right below the icon, at 30.
  EXPECT_EQ(Popover::placeFor(size, QRect(500, 0, 30, 30), room).topLeft(), QPoint(364, 30));
  // Centred, it would begin at 844 and end at 1143, so it is pushed back to the room's right edge
  // at 999.
  EXPECT_EQ(Popover::placeFor(size, QRect(980, 0, 30, 30), room).right(), room.right());
  // An icon below the room puts the popover above it, with its last row at 729. Centring would
  // give a negative left edge, so that becomes 0.
  EXPECT_EQ(Popover::placeFor(size, QRect(0, 730, 30, 30), room).bottomLeft(), QPoint(0, 729));
}

TEST_F(Windows, ANewFileGetsItsExtensionBeforeTheQuestionAboutReplacing) {
  const TestFolder folder;
  folder.write("<b>x<b>.csv", "old");
  const auto panel = [] { return qobject_cast<QFileDialog*>(QApplication::activeModalWidget()); };
  int questions = 0;
  const auto answer = [&](const char* title) {
    // The name looks like markup, so finding it whole shows that the question treats it as plain
    // text.
    EXPECT_THAT(question()->elements().front().label, HasSubstr("<b>x<b>.csv"));
    ++questions;
    answerQuestion(title);
  };
  // `accept()` is protected in `QFileDialog` but public in `QDialog`. The call is virtual, so the
  // file panel's own version still runs.
  const auto save = [&] { static_cast<QDialog*>(panel())->accept(); };
  // The steps run as follows: type a name without its extension, save, answer "No", save again
  // from the panel that returns, answer "Yes". Each wait is queued before the `save()` that leads
  // to it, since that call may not return until the question is answered.
  meanwhile([=] { return panel() != nullptr; },
            [&] {
              panel()->setDirectory(folder.path().c_str());
              EXPECT_EQ(panel()->findChild<QLineEdit*>("fileNameEdit")->text(), "report.csv");
              panel()->findChild<QLineEdit*>("fileNameEdit")->setText("<b>x<b>");
              meanwhile([=] { return question() != nullptr; },
                        [&] {
                          answer("No");
                          meanwhile([=] { return panel() != nullptr; },
                                    [&] {
                                      meanwhile([=] { return question() != nullptr; },
                                                [&] { answer("Yes"); });
                                      save();
                                    });
                        });
              save();
            });
  const SavePanel ask = {.message = "Where?", .suggestedName = "report.csv", .extension = "csv"};
  EXPECT_EQ(ask.choose(), folder / "<b>x<b>.csv");
  EXPECT_EQ(questions, 2);
  // Agreeing to replace only returns the path. The panel leaves the file's content alone.
  EXPECT_EQ(contentOf(folder / "<b>x<b>.csv"), "old");
}

TEST_F(Windows, TheDesktopsOwnPanelsAreAskedFirst) {
  FakeService portal("org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop");
  // The reply to the call only acknowledges the request. The actual choice follows later as the
  // signal that `respond()` sends.
  portal.answers["OpenFile"] = portal.answers["SaveFile"] = {QVariant::fromValue(QDBusObjectPath("/"))};
  const auto answer = [&](unsigned outcome, const QStringList& urls) {
    // The number of calls is taken when the answer is queued, so the step waits for the next call
    // and doesn't answer an earlier one again.
    meanwhile([&portal, known = portal.calls.size()] { return portal.calls.size() > known; },
              [&portal, outcome, urls] { respond(portal, outcome, urls); });
  };
  const TestFolder folder;
  const FolderPanel folders = {"Which?", "Add Folder", folder.path(), true};
  // "%20" becomes a space and "%FF" the single byte 0xFF, which isn't valid UTF-8. Paths must
  // survive as bytes, without a detour through text.
  answer(0, {"file:///a%20b", "file:///c%FF"});
  EXPECT_THAT(folders.choose(), ElementsAre(Path("/a b"), Path("/c\xFF")));
  for (const unsigned cancelled : {1, 2}) {
    answer(cancelled, {});
    EXPECT_THAT(folders.choose(), ElementsAre());
  }

  // Without its extension the panel didn't know the name, and so didn't ask.
  folder.write("report.csv", "old");
  const SavePanel file = {.message = "Where?", .suggestedName = "report.csv", .extension = "csv"};
  // "report" becomes "report.csv", which exists, so the program asks its own question. After "No"
  // the portal is called a second time, and "other" becomes "other.csv", which is free.
  answer(0, {QString::fromStdString((folder / "report").fileUrl())});
  meanwhile([=] { return question() != nullptr; },
            [&] {
              // Queued before "No" is pressed, because that press leads to the next call, which
              // would otherwise already be in the count.
              answer(0, {QString::fromStdString((folder / "other").fileUrl())});
              answerQuestion("No");
            });
  EXPECT_EQ(file.choose(), folder / "other.csv");
}

TEST_F(Windows, WaitForTheDesktopsPanelAndKeepTheKeyboard) {
  FakeService portal("org.freedesktop.portal.Desktop", "/org/freedesktop/portal/desktop");
  portal.answers["OpenFile"] = {QVariant::fromValue(QDBusObjectPath("/"))};
  int presses = 0;
  Window window({.title = "Main", .size = {400, 300}}, button("Press", [&] { ++presses; }));
  window.reveal();
  settle();
  QWidget* widget = widgetTitled("Main");
  press(widget, Qt::Key_Tab);
  meanwhile([&] { return !portal.calls.empty(); },
            [&] {
              // While the panel is open, the window must swallow both the key and the attempt to
              // close it. The checks after `choose()` confirm that.
              press(widget, Qt::Key_Space);
              widget->close();
              EXPECT_EQ(QApplication::activeModalWidget(), nullptr) << "it would draw the keyboard to itself";
              respond(portal, 1, {});
            });
  const int doubleClick = QApplication::doubleClickInterval();
  QApplication::setDoubleClickInterval(2000);  // Also for a busy machine.
  (void)FolderPanel{.message = "Which?", .prompt = "Add Folder"}.choose();
  // Put back before the clicks below, so the pause they run into has to be fixed by the time
  // `choose()` returns.
  QApplication::setDoubleClickInterval(doubleClick);
  EXPECT_EQ(presses, 0);
  EXPECT_TRUE(window.isVisible());
  // The pause concerns only the mouse: a key works at once.
  press(widget, Qt::Key_Space);
  EXPECT_EQ(presses, 1);

  const auto click = [&] {
    QTest::mouseClick(widget->windowHandle(), Qt::LeftButton, {}, widget->rect().center());
  };
  click();
  EXPECT_EQ(presses, 1) << "it may be the second half of a double click in the panel";
  // Clicks until one gets through. The default limit of five seconds leaves room for the
  // two-second pause.
  EXPECT_TRUE(QTest::qWaitFor([&] {
    click();
    return presses > 1;
  }));
}

TEST_F(Windows, PanelsSpeakTheLanguageOfTheInterface) {
  std::set<QString> texts;
  for (const char* tag : {"en", "ko", "ja", "zh-Hans", "zh-Hant", "es", "fr", "de"}) {
    Application::setLanguage(tag);
    texts.insert(QFileDialog::tr("%1 already exists.\nDo you want to replace it?"));
  }
  // A set drops duplicates, so eight texts mean that no language fell back to another's, not even
  // between the two Chinese ones.
  EXPECT_EQ(texts.size(), 8u);
  // The language applies to the whole program and would otherwise stay German for later tests.
  Application::setLanguage("en");
}

TEST_F(Windows, SeveralFoldersCanBeChosenAtOnceAndNothingIsChosenByCancelling) {
  const TestFolder folder;
  const Path first = folder.makeFolder("first");
  const Path second = folder.makeFolder("second one");
  const auto panel = [] { return qobject_cast<QFileDialog*>(QApplication::activeModalWidget()); };
  const auto list = [=] { return panel()->findChild<QListView*>("listView"); };
  const FolderPanel ask = {"Which?", "Add Folder", folder.path(), true};
  // The panel lists its folder in the background. Selecting before both rows are there would miss
  // a folder.
  const auto isFilled = [=] { return panel() && list()->model()->rowCount(list()->rootIndex()) == 2; };

  meanwhile(isFilled, [=] {
    list()->selectAll();
    static_cast<QDialog*>(panel())->accept();
  });
  EXPECT_THAT(ask.choose(), UnorderedElementsAre(first, second));

  meanwhile(isFilled, [=] {
    // Something is selected before cancelling, so the empty result comes from the cancelling and
    // not from an empty selection.
    list()->selectAll();
    panel()->reject();
  });
  EXPECT_THAT(ask.choose(), ElementsAre());
}

TEST_F(Windows, PanelsEndOnceTheyHaveSeenAllThatTheyLookAt) {
  const TestFolder folder;
  const auto panel = [] { return qobject_cast<QFileDialog*>(QApplication::activeModalWidget()); };
  const auto ask = [&](const auto& question) {
    QPointer<QFileDialog> shown;
    meanwhile([=] { return panel() != nullptr; },
              [&] {
                // A `QPointer` turns null when its dialog is deleted. That may happen after
                // `choose()` has returned, so the check below keeps serving events for up to ten
                // seconds.
                shown = panel();
                // No events are served between naming the folder and rejecting, so the panel has
                // to end with whatever this started still open.
                shown->findChild<QLineEdit*>("fileNameEdit")->setText("/usr/");
                shown->reject();
              });
    (void)question.choose();
    EXPECT_TRUE(TestBus::runUntil([&] { return shown.isNull(); }));
  };
  ask(FolderPanel{"Which?", "Add Folder", folder.path()});
  ask(SavePanel{"Where?", "report.csv", "csv"});
}

}  // namespace
