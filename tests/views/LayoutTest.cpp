#include <gtest/gtest.h>
#include <map>

#include "views/ViewDriver.h"
#include "views/Views.h"
#include "views/tree/ViewTree.h"

namespace {

Modifier named(std::string name) {
  return accessibility({.label = std::move(name)});
}
View box(std::string name, double width, double height) {
  return Color::black() | frame({.width = width, .height = height}) | named(std::move(name));
}
View stretching(std::string name, Frame limits) {
  return Color::black() | frame(limits) | named(std::move(name));
}

using Frames = std::map<std::string, Rect>;

Frames framesIn(View view, Size size) {
  ViewDriver driver(std::move(view), size);
  Frames frames;
  for (const char* name : {"a", "b", "c"}) {
    if (driver.has(name)) frames[name] = driver.find(name).bounds;
  }
  return frames;
}

struct LayoutCase {
  const char* says;
  View view;
  Size size;
  Frames expected;
};

}  // namespace

void PrintTo(const Rect& rect, std::ostream* out) {
  *out << "{" << rect.x << ", " << rect.y << ", " << rect.width << ", " << rect.height << "}";
}

TEST(Layout, GivesEveryViewItsPlace) {
  const std::vector<LayoutCase> cases = {
      {"a fixed view stands in the middle", box("a", 20, 10), {100, 50}, {{"a", {40, 20, 20, 10}}}},
      {"a row lines up its views with gaps between them",
       hstack({.alignment = Alignment::top, .spacing = 5}, box("a", 20, 10), box("b", 30, 20)),
       {55, 20},
       {{"a", {0, 0, 20, 10}}, {"b", {25, 0, 30, 20}}}},
      {"what shows nothing leaves no gap, modified or not",
       hstack({.spacing = 5}, box("a", 20, 10), View(), View() | padding(9) | background(Color::black()),
              group(), box("b", 20, 10)),
       {45, 10},
       {{"a", {0, 0, 20, 10}}, {"b", {25, 0, 20, 10}}}},
      {"a spacer pushes the others apart",
       hstack({.spacing = 0}, box("a", 20, 10), spacer(8), box("b", 20, 10)),
       {100, 10},
       {{"a", {0, 0, 20, 10}}, {"b", {80, 0, 20, 10}}}},
      {"a spacer keeps its least length, and the views that can give way do",
       hstack({.spacing = 0}, stretching("a", {.minWidth = 10, .maxWidth = 60, .maxHeight = 10}), spacer(20),
              box("b", 50, 10)),
       {100, 10},
       {{"a", {0, 0, 30, 10}}, {"b", {50, 0, 50, 10}}}},
      {"stretching views share what fixed ones leave",
       hstack({.spacing = 10}, stretching("a", {.maxWidth = unlimited}), box("b", 20, 10),
              stretching("c", {.maxWidth = unlimited})),
       {100, 10},
       {{"a", {0, 0, 30, 10}}, {"b", {40, 0, 20, 10}}, {"c", {70, 0, 30, 10}}}},
      {"one that reaches its limit leaves the rest to the other",
       hstack({.spacing = 0}, stretching("a", {.maxWidth = unlimited}), stretching("b", {.maxWidth = 20})),
       {100, 10},
       {{"a", {0, 0, 80, 10}}, {"b", {80, 0, 20, 10}}}},
      {"one that would take its half leaves the other what it can't do without",
       hstack({.spacing = 0}, stretching("a", {.maxWidth = 60}),
              stretching("b", {.minWidth = 70, .maxWidth = unlimited})),
       {100, 10},
       {{"a", {0, 0, 30, 10}}, {"b", {30, 0, 70, 10}}}},
      {"a higher priority is served first, down to the least of the others",
       hstack({.spacing = 0}, stretching("a", {.minWidth = 15, .maxWidth = unlimited}),
              stretching("b", {.maxWidth = unlimited}) | layoutPriority(1)),
       {100, 10},
       {{"a", {0, 0, 15, 10}}, {"b", {15, 0, 85, 10}}}},
      {"negative gaps overlap",
       vstack({.alignment = Alignment::leading, .spacing = -3}, box("a", 10, 10), box("b", 10, 10)),
       {10, 17},
       {{"a", {0, 0, 10, 10}}, {"b", {0, 7, 10, 10}}}},
      {"a column aligns by its widest view",
       vstack({.alignment = Alignment::trailing, .spacing = 0}, box("a", 10, 10), box("b", 40, 10)),
       {40, 20},
       {{"a", {30, 0, 10, 10}}, {"b", {0, 10, 40, 10}}}},
      {"a negative inset reaches past the edge",
       vstack({.alignment = Alignment::leading, .spacing = 0}, box("a", 50, 10),
              box("b", 30, 10) | padding({.leading = -8})),
       {50, 20},
       {{"a", {0, 0, 50, 10}}, {"b", {-8, 10, 30, 10}}}},
      {"a frame with only a least width takes no more than its content",
       box("a", 30, 10) | frame({.minWidth = 20}) | background(stretching("b", {})),
       {100, 10},
       {{"a", {35, 0, 30, 10}}, {"b", {35, 0, 30, 10}}}},
      {"a column of a largest width stands in the middle of a wider room",
       stretching("a", {.maxWidth = 70}) | fillWidth(),
       {100, 10},
       {{"a", {15, 0, 70, 10}}}},
      {"a background is as large as what it lies behind",
       box("a", 30, 10) | padding(5) | background(stretching("b", {})),
       {100, 50},
       {{"a", {35, 20, 30, 10}}, {"b", {30, 15, 40, 20}}}},
      {"an overlay sits where it is aligned",
       box("a", 30, 30) | overlay(box("b", 10, 10), Alignment::bottomTrailing),
       {30, 30},
       {{"a", {0, 0, 30, 30}}, {"b", {20, 20, 10, 10}}}},
      {"layers are as large as the largest, hidden ones included",
       zstack(Alignment::topLeading, box("c", 60, 30) | invisible(), box("a", 10, 10))
           | background(stretching("b", {})),
       {100, 50},
       {{"a", {20, 10, 10, 10}}, {"b", {20, 10, 60, 30}}}},
      {"columns of equal width, as many as fit",
       grid(AdaptiveGrid{.minimumColumnWidth = 40, .spacing = 10},
            group(box("a", 10, 10), box("b", 10, 20), box("c", 10, 10))),
       {100, 40},
       {{"a", {17.5, 5, 10, 10}}, {"b", {72.5, 0, 10, 20}}, {"c", {17.5, 30, 10, 10}}}},
  };
  for (const LayoutCase& each : cases) EXPECT_EQ(framesIn(each.view, each.size), each.expected) << each.says;
}

TEST(Layout, TakesTheFirstArrangementWhoseIdealSizeFits) {
  // A frame with an ideal width claims that much, whatever it holds.
  const View inner = firstThatFits(Axis::horizontal, box("a", 60, 10), box("b", 30, 10));
  const View view = firstThatFits(Axis::horizontal, hstack({.spacing = 0}, inner, box("c", 40, 10)),
                                  stretching("c", {.idealWidth = 80, .maxWidth = unlimited}), inner);
  // Asked for its ideal size, the inner one answers with its first arrangement: 60 + 40.
  EXPECT_EQ(framesIn(view, {100, 10}), (Frames{{"a", {0, 0, 60, 10}}, {"c", {60, 0, 40, 10}}}));
  EXPECT_EQ(framesIn(view, {99, 10}), (Frames{{"c", {0, 0, 99, 10}}}));
  EXPECT_EQ(framesIn(view, {79, 10}), (Frames{{"a", {9.5, 0, 60, 10}}}));
  EXPECT_EQ(framesIn(view, {40, 10}), (Frames{{"b", {5, 0, 30, 10}}}));
}

TEST(Layout, LinesUpFirstLinesOfText) {
  ViewDriver driver(hstack({.alignment = Alignment::firstTextBaseline}, text("Small") | font({10}),
                           text("Large") | font({40}), text("Padded") | font({10}) | padding({.top = 30})),
                    {400, 100});
  const double small = driver.find("Small").bounds.y;
  EXPECT_GT(small, driver.find("Large").bounds.y + 10);
  EXPECT_DOUBLE_EQ(driver.find("Padded").bounds.y, small);
}

TEST(Layout, DoesNotAskTwiceAsOftenForEachLevel) {
  const auto questions = [](int depth) {
    View view = text("Deep inside");
    for (int level = 0; level < depth; ++level) {
      const View row = hstack({}, text("beside"), view, spacer(4), text("beside")) | fillWidth();
      view = firstThatFits(Axis::vertical, vstack({}, text("above"), row), text("too high"));
    }
    views::ViewTree tree([] {});
    tree.show(view);
    tree.resize({2000, 2000});
    tree.update();
    return static_cast<double>(tree.questions);
  };
  EXPECT_LT(questions(16) / questions(8), 3);
}

TEST(Layout, KnowsAGroupOfNothingAsNothing) {
  EXPECT_TRUE(group(View(), group()).isNothing());
  EXPECT_FALSE(group(View(), box("a", 1, 1)).isNothing());
}
