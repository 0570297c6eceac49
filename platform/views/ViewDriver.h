#pragma once

#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "views/Canvas.h"
#include "views/Environment.h"
#include "views/tree/Semantics.h"

class QMenu;
class ViewWidget;

/// Uses a view as a person would, without a display. Views are found by what a screen reader calls
/// them:
///
///     ViewDriver driver(SettingsPage{...}, {800, 600});
///     driver.press("Check every day");
///     driver.type("Free space", "42");
///     EXPECT_EQ(driver.find("Status").value, "On");
///
/// Each call first lets everything that waits on the main queue run. What can't be found, seen or
/// used throws, with the test's line and all that is there in the message. Time passes with `TestClock`.
class ViewDriver {
 public:
  using Line = std::source_location;

  ViewDriver(View view, Size size);
  ~ViewDriver();

  /// Hands a value down to the view, as a window would.
  template <class Value>
  void set(const EnvironmentKey<Value>& key, std::type_identity_t<Value> value) {
    setValue(&key, views::AnyValue::of(std::move(value)));
  }
  /// Shows another view in the place of the first.
  void show(View view);
  void resize(Size size);
  /// Makes it as high as the view would like to be in its present width.
  void fitHeight();
  /// As when the window is hidden and shown again.
  void setShown(bool isShown);

  /// The element with this label.
  views::Semantics find(std::string_view label, Line line = Line::current());
  bool has(std::string_view label);
  /// All that a reader finds; what stands in a group is among its `children`.
  std::vector<views::Semantics> elements();
  /// One line for each element, indented below its group: role, label, value, states.
  std::string readOut();
  /// The label of the element in keyboard focus, "" without one.
  std::string focused();

  /// What was announced to readers so far.
  std::vector<std::string> announced();
  /// As `readOut`, but as the toolkit hands it to assistive technologies: name and states.
  std::string readOutByToolkit();
  /// What shows while the pointer rests on the element, "" for nothing.
  std::string tooltip(std::string_view label, Line line = Line::current());

  /// Clicks it in its middle, scrolling there first if need be.
  void press(std::string_view label, Line line = Line::current());
  void press(Point position);
  /// Does it again at once, as hasty people do, or after a `pause` in which a `TestClock` lets time pass.
  void pressTwice(Point position, const std::function<void()>& pause = [] {});
  /// Presses there until `letGo`.
  void hold(Point position);
  void letGo();
  /// With a finger.
  void tap(std::string_view label, Line line = Line::current());
  /// Moves a finger up by so much, from the element on.
  void swipe(std::string_view label, double distance, Line line = Line::current());
  void hover(std::string_view label, Line line = Line::current());
  /// Takes the pointer out of the window.
  void leave();
  /// Turns the wheel over the element.
  void scroll(std::string_view label, double distance, Line line = Line::current());
  /// Replaces what stands in a text field.
  void type(std::string_view label, std::string_view text, Line line = Line::current());
  /// "Tab", "Return", "Escape", "Space", "Ctrl+Q", …
  void key(std::string_view keys, Line line = Line::current());
  void keyTwice(std::string_view keys, Line line = Line::current());
  /// Until it has repeated, of which the toolkit says nothing.
  void hold(std::string_view keys, Line line = Line::current());
  /// Clicks the element with the right button, for its menu.
  void openMenu(std::string_view label, Line line = Line::current());
  /// The titles in the menu that is open, "" for a divider.
  std::vector<std::string> menuItems(Line line = Line::current());
  /// Picks an item of the menu that is open.
  void choose(std::string_view item, Line line = Line::current());
  /// Runs one of the named actions of an element.
  void act(std::string_view label, std::string_view action, Line line = Line::current());

  /// The whole view, painted anew.
  Image picture(double scale = 1);
  /// What stands on the screen: painted bit by bit, as the changes came.
  Image screen();
  void savePicture(const std::string& file, double scale = 2);

  /// Lets everything that waits run.
  void settle();
  ViewWidget& widget() { return *widget_; }

 private:
  void setValue(const void* key, const views::AnyValue& value);
  [[noreturn]] void fail(const std::string& what, const Line& line);
  /// Scrolls there if need be.
  views::Semantics findInSight(std::string_view label, const Line& line);
  const QMenu& openedMenu(const Line& line);
  /// Whoever isn't hasty sees what is there before the next press.
  void lookFirst();
  void click(Point position, std::uint64_t time = 0);
  void touch(Point from, double distance);
  void keyAtOnce(std::string_view keys, const Line& line, int repetitions = 0);

  std::unique_ptr<ViewWidget> widget_;
  std::uint64_t time_ = 0;  ///< Milliseconds, as people's presses say when they were.
};
