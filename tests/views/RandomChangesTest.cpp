#include <gtest/gtest.h>
#include <random>

#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

/// Makes views of all kinds, always the same ones for two seeds: one for the structure, one for what
/// changes in it.
class ViewMaker {
 public:
  ViewMaker(unsigned structure, unsigned details) : structure_(structure), details_(details) {}

  View make(int depth) {
    View view = depth == 0 ? leaf() : container(depth);
    for (int count = number(3); count > 0; --count) view = modified(std::move(view));
    return view;
  }

 private:
  int number(int below) { return static_cast<int>(structure_() % static_cast<unsigned>(below)); }
  /// Mostly 0, so that much stays as it was.
  int detail(int below) {
    const bool changes = details_() % 4 == 0;
    return changes ? static_cast<int>(details_() % static_cast<unsigned>(below)) : 0;
  }

  View leaf() {
    switch (number(6)) {
      case 0:
        return View();
      case 1:
        return spacer(number(10));
      case 2:
        return Color::hex(0x498FE4) | frame({.width = 5.0 + detail(40), .height = 5.0 + number(20)});
      case 3:
        return button("Press " + std::to_string(detail(3)), [] {});
      default:
        return text(std::string(static_cast<size_t>(1 + detail(12)), 'w') + " " + std::to_string(number(50)));
    }
  }

  View container(int depth) {
    std::vector<View> views;
    for (int index = number(4); index >= 0; --index) {
      View child = make(depth - 1);
      if (detail(2)) child = View();
      views.push_back(number(2) ? child | id(index + detail(3)) : child);
    }
    const double spacing = number(8);
    switch (number(7)) {
      case 0:
        return hstack({.alignment = Alignment::firstTextBaseline, .spacing = spacing}, views);
      case 1:
        return hstack({.spacing = spacing}, views);
      case 2:
        return zstack(Alignment::topLeading, views);
      case 3:
        return firstThatFits(Axis::horizontal, hstack({.spacing = spacing}, views), vstack({}, views));
      case 4:
        return scroll(vstack({.spacing = spacing}, views)) | frame({.maxHeight = 60});
      case 5:
        return group(views);
      default:
        return vstack(
            {.alignment = Alignment::leading, .spacing = spacing, .behindEach = Color::hex(0xE6DDD1)}, views);
    }
  }

  View modified(View view) {
    switch (number(9)) {
      case 0:
        return view | padding(number(10));
      case 1:
        return view | frame({.minWidth = 10.0 * number(8), .maxWidth = unlimited});
      case 2:
        return view | background(roundedRectangle(6).filled(Color::hex(0xFBF4E8)));
      case 3:
        return view | foreground(Color::hex(detail(2) ? 0xC4281C : 0x4A3629));
      case 4:
        return view | font({.size = 9.0 + detail(12)});
      case 5:
        return view | opacity(detail(2) ? 0.5 : 1);
      case 6:
        return view | clipped(roundedRectangle(5));
      case 7:
        return view | disabled(detail(2));
      default:
        return view | layoutPriority(detail(2));
    }
  }

  std::mt19937 structure_;
  std::mt19937 details_;
};

}  // namespace

TEST(RandomChanges, ShowTheSameAfterAnyChangeAsFromTheStart) {
  ViewDriver changing(View(), {240, 200});
  for (unsigned seed = 0; seed < 250; ++seed) {
    const View view = ViewMaker(seed / 10, seed).make(3);
    changing.show(view);
    ViewDriver fresh(view, {240, 200});
    ASSERT_EQ(changing.readOut(), fresh.readOut()) << seed;
    ASSERT_EQ(changing.screen(), fresh.picture()) << seed;
  }
}
