/*
 * Turns a window's key events into `KeyPress` values and lets a view's filter swallow them.
 * `filterKeys` wraps the view in a transparent element that holds the function. Asked about an
 * event, that element translates Qt's key code and modifier bits, then returns the function's
 * answer as its own.
 */
#include "views/Keys.h"

#include <Qt>

#include "views/tree/Element.h"

namespace views {

namespace {

KeyPress::Key keyOf(int code) {
  using Key = KeyPress::Key;
  switch (code) {
    case Qt::Key_Return:
      return Key::returnKey;
    case Qt::Key_Enter:
      return Key::enter;
    case Qt::Key_Escape:
      return Key::escape;
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
      return Key::tab;
    case Qt::Key_Space:
      return Key::space;
    case Qt::Key_Up:
      return Key::up;
    case Qt::Key_Down:
      return Key::down;
    case Qt::Key_Left:
      return Key::left;
    case Qt::Key_Right:
      return Key::right;
    case Qt::Key_PageUp:
      return Key::pageUp;
    case Qt::Key_PageDown:
      return Key::pageDown;
    case Qt::Key_Home:
      return Key::home;
    case Qt::Key_End:
      return Key::end;
    default:
      // Qt numbers the keys that stand for characters below `Key_Escape`, so one comparison parts
      // letters and digits from keys such as F1.
      return code < Qt::Key_Escape ? Key::character : Key::other;
  }
}

class KeyFilter final : public TransparentWrapper {
 public:
  KeyFilter(View content, std::function<bool(const KeyPress&)> filter)
      : TransparentWrapper(std::move(content)), filter_(std::move(filter)) {}

  bool swallows(const KeyEvent& event) const override {
    const auto has = [&](int modifier) { return (event.modifiers & modifier) != 0; };
    // The function may do anything, even cause this element to be replaced; the local copy lives
    // until the call returns.
    const std::function<bool(const KeyPress&)> filter = filter_;
    return filter({.key = keyOf(event.key),
                   .code = event.key,
                   .isRelease = event.isRelease,
                   .isRepeat = event.isRepeat,
                   .hasCommand = has(Qt::ControlModifier),
                   .hasControl = has(Qt::MetaModifier),
                   .hasOption = has(Qt::AltModifier),
                   .hasShift = has(Qt::ShiftModifier)});
  }

 private:
  std::function<bool(const KeyPress&)> filter_;
};

}  // namespace

}  // namespace views

Modifier filterKeys(std::function<bool(const KeyPress&)> swallows) {
  return [=](View view) { return views::make<views::KeyFilter>(std::move(view), swallows); };
}
