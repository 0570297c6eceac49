/*
 * Builds a spinner, a foldable section and a text whose number counts up or down to its new value.
 * Spinner and CountingText ask the context for another drawing after a short time and work out
 * what to show from Clock::uptime, so a late drawing skips ahead rather than slowing them down.
 * Disclosure keeps whether it is open in the context's state and builds its header and content
 * from that. The tint colours the spinner and the fold arrow, and the foreground colour stands in
 * when none is set.
 */
#include "views/Indicators.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "foundation/Clock.h"
#include "views/Accessibility.h"
#include "views/Button.h"
#include "views/Canvas.h"
#include "views/Effects.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Stacks.h"
#include "views/Text.h"
#include "views/tree/Node.h"
#include "views/tree/Semantics.h"
#include "views/tree/TextStyle.h"

namespace views {

namespace {

const EnvironmentKey<std::optional<Color>> tintKey{std::nullopt};

Color tintIn(const ViewContext& context) {
  return context[tintKey].value_or(foregroundIn(context));
}

struct Spinner {
  View body(ViewContext& context) const {
    constexpr int spokes = 8;
    constexpr double secondsPerTurn = 0.8;
    // One drawing for each step of a spoke, here every 0.1 seconds.
    context.redrawAfter(secondsPerTurn / spokes);
    const Color color = tintIn(context);
    const double size = std::round(context[fontKey].size * 1.2);
    // Uptime is in nanoseconds. At 1.25 seconds, 1.25 / 0.8 * 8 gives 12.5, cut to 12, and so step
    // 4. Since nothing is stored, all spinners turn in time with each other.
    const auto step =
        static_cast<int>(static_cast<double>(Clock::uptime()) / 1e9 / secondsPerTurn * spokes) % spokes;
    return canvas([=](Canvas& drawing, Size room) {
             const Point middle = {room.width / 2, room.height / 2};
             for (int spoke = 0; spoke < spokes; ++spoke) {
               const double angle = 2 * std::numbers::pi * spoke / spokes;
               // Angle 0 points up, because y grows downwards, and later spokes follow clockwise.
               const Point way = {std::sin(angle) * size / 2, -std::cos(angle) * size / 2};
               // Steps since the spoke was the leading one; adding `spokes` keeps it from going
               // negative. At step 2, spoke 5 has age 5. Age 0 is drawn at full opacity and age 7
               // at 0.2.
               const int age = (step - spoke + spokes) % spokes;
               Outline line;
               line.moveTo({middle.x + way.x * 0.5, middle.y + way.y * 0.5})
                   .lineTo({middle.x + way.x * 0.85, middle.y + way.y * 0.85});
               drawing.stroke(line, color.withOpacity(1 - 0.8 * age / (spokes - 1)), size / 9);
             }
           })
           | frame({.width = size, .height = size});
  }
};

/// An arrow as high as a line of the label, whatever font that has.
View foldHead(Color color, bool isOpen, View label) {
  const View arrow =
      canvas([=](Canvas& drawing, Size room) {
        // The arrow is drawn on a grid 24 units high and about 14 wide, the proportions that the
        // layout below gives it. Spanning 4 to 10 across and 6 to 18 down, it sits in the middle.
        const double unit = room.height / 24;
        Outline lines;
        lines.moveTo({4 * unit, 6 * unit}).lineTo({10 * unit, 12 * unit}).lineTo({4 * unit, 18 * unit});
        drawing.stroke(lines, color, 1.7 * unit);
      })
      | rotated(isOpen ? 90 : 0);
  return layout(
      [](const ProposedSize& proposal, const std::vector<LayoutChild>& children) {
        // The code below relies on exactly the arrow and the label, in this order; with any other
        // number of children nothing is placed.
        if (children.size() != 2) return LayoutResult{};
        constexpr double heightOfBaseline = 1.24;
        constexpr double gap = 4;
        // The line height is estimated from the label's first baseline, or from 13 if it has none.
        // A baseline at 13 gives 16.12, rounded to 16, and an arrow 10 wide.
        const double height = std::round(children[1].firstBaseline({}).value_or(13) * heightOfBaseline);
        const Size arrow = {std::ceil(height * 14 / 24), height};
        ProposedSize rest = proposal;
        // A missing width stays missing, so the label still gets asked for its ideal one. Of 100
        // offered, a 10 wide arrow and the gap leave 86.
        if (rest.width) rest.width = std::max(0.0, *rest.width - arrow.width - gap);
        const Size label = children[1].size(rest);
        LayoutResult result = {{arrow.width + gap + label.width, std::max(height, label.height)}};
        result.place(children[0], {0, (result.size.height - height) / 2}, arrow);
        result.place(children[1], {arrow.width + gap, (result.size.height - label.height) / 2}, rest);
        return result;
      },
      group(arrow, std::move(label)));
}

struct Disclosure {
  View label;
  View content;
  struct Local {
    bool isOpen = false;
  };

  // The open state lives in the context because a Disclosure is only a value, made anew with each
  // call of `disclosure`. The button's action runs after `body` has returned and so holds its own
  // copy of the state handle.
  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    const View header = foldHead(tintIn(context), local->isOpen, label);
    return vstack({.alignment = Alignment::leading, .spacing = 0},
                  button(header, [=] { local.set(&Local::isOpen, !local->isOpen); })
                      | accessibility({.isExpanded = local->isOpen}),
                  when(local->isOpen, [&] { return content; }));
  }
};

/// The only number in a text, with what stands before and after it.
struct NumberInText {
  std::string before;
  double number = 0;
  std::string after;
  char separator = '.';
  int decimals = 0;

  // Takes everything from the first digit to the last as one number and gives nothing if there are
  // no digits or if anything but a single decimal separator lies between them. A sign isn't read:
  // "-5" has "-" in `before` and 5 as its number.
  static std::optional<NumberInText> in(const std::string& text) {
    const char* digits = "0123456789";
    const size_t start = text.find_first_of(digits);
    if (start == std::string::npos) return {};
    const size_t last = text.find_last_of(digits);
    std::string written = text.substr(start, last - start + 1);
    NumberInText result = {text.substr(0, start), 0, text.substr(last + 1)};
    const size_t point = written.find_first_not_of(digits);
    if (point != std::string::npos) {
      // At most two digits may follow the separator. "3,14" passes, while "1,234" is turned down,
      // so a thousands separator isn't mistaken for a decimal one; "12:30" fails as well.
      const bool isDecimal = (written[point] == '.' || written[point] == ',') && written.size() - point <= 3
                             && written.find_first_not_of(digits, point + 1) == std::string::npos;
      if (!isDecimal) return {};
      result.separator = written[point];
      result.decimals = static_cast<int>(written.size() - point - 1);
      // The loop below skips only '.', so a comma has to become one. "12,5" is then read as 125
      // and divided by 10.
      written[point] = '.';
    }
    for (const char character : written) {
      if (character != '.') result.number = result.number * 10 + (character - '0');
    }
    result.number /= std::pow(10, result.decimals);
    return result;
  }

  std::string with(double value) const {
    const auto scaled = static_cast<long long>(std::llround(value * std::pow(10, decimals)));
    std::string written = std::to_string(scaled);
    if (decimals > 0) {
      // Zeros are put in front until there is a digit before the separator: 0.05 with two decimals
      // is scaled to 5, filled up to "005" and written as "0.05".
      written.insert(0, static_cast<size_t>(std::max(0, decimals + 1 - static_cast<int>(written.size()))),
                     '0');
      written.insert(written.size() - static_cast<size_t>(decimals), 1, separator);
    }
    return before + written + after;
  }
};

struct CountingText {
  std::string text;
  Animation animation;
  struct Count {
    std::string target;
    double from = 0;
    double shown = 0;
    std::uint64_t start = 0;
    bool isRunning = false;
  };

  View body(ViewContext& context) const {
    // The state holds a pointer, so `body` can change the count in place from one frame to the
    // next.
    const auto state = context.state<std::shared_ptr<Count>>(std::make_shared<Count>());
    Count& count = **state;
    const auto now = NumberInText::in(text);
    if (count.target != text) {
      const auto before = NumberInText::in(count.target);
      // Counting needs the same words around both numbers: "3 files" to "12 files" counts, "1
      // file" to "2 files" changes at once. The first text has no number before it and is shown as
      // it is.
      const bool canCount = now && before && now->before == before->before && now->after == before->after;
      // A new target in the middle of a run goes on from the number last shown, so that it doesn't
      // jump.
      count.from = count.isRunning ? count.shown : before ? before->number : 0;
      count.isRunning = canCount && !context[Environment::reducesMotion];
      count.start = Clock::uptime();
      count.target = text;
    }
    const double seconds = static_cast<double>(Clock::uptime() - count.start) / 1e9;
    if (count.isRunning && animation.isOver(seconds)) count.isRunning = false;
    // Once the run is over the given text itself is shown, not a number put together again.
    if (!count.isRunning) return ::text(text);
    context.redrawAfter(secondsPerFrame);
    // `now` has a value here: a run starts only if it had one, and the text hasn't changed since.
    // Going from 10 to 20, a progress of 0.25 gives 12.5, which `with` writes as 13 if the text
    // has no decimals.
    count.shown = count.from + (now->number - count.from) * animation.progress(seconds);
    // The label is the final text, so the numbers in between aren't what is spoken.
    return ::text(now->with(count.shown)) | accessibility({.label = text});
  }
};

}  // namespace

}  // namespace views

Modifier tint(Color color) {
  return environment(views::tintKey, color);
}
View spinner() {
  return views::Spinner{};
}
View disclosure(View label, View content) {
  return views::Disclosure{std::move(label), std::move(content)};
}
View countingText(std::string text, Animation animation) {
  return views::CountingText{std::move(text), animation};
}
