/*
 * Times the view system on pages made of the same Row: showing a page, changing one row, and
 * scrolling. Page makes the views of all its rows in each call of its body, while the long lists
 * go through lazyVstack and forEachInView. Changes are made by calling the `press` of a button
 * that the driver has found, followed by settle(), so that the work a change causes falls into the
 * measured time.
 */
#include "views/Views.h"

#include <benchmark/benchmark.h>
#include <memory>
#include <numeric>

#include "views/ViewDriver.h"

namespace {

/// A row much like those of the application's lists.
struct Row {
  int number;
  bool isOn;
  std::function<void()> toggle;

  View body(ViewContext&) const {
    const std::string name = "Cache folder " + std::to_string(number);
    // The texts in here make up the name by which oneChangeOnAPage finds a row, so a change of
    // wording or order has to be repeated there.
    return button(hstack({.spacing = 12},
                         roundedRectangle(5).border(Color::hex(0x4A3629), 1.4)
                             | frame({.width = 20, .height = 20}),
                         vstack({.alignment = Alignment::leading, .spacing = 2},
                                text(name) | font({14, Weight::medium}) | foreground(Color::hex(0x4A3629)),
                                text("~/Library/Caches/" + std::to_string(number)) | font({12})
                                    | lineLimit(1, Truncation::middle) | foreground(Color::hex(0x7C6B5E))),
                         spacer(8), text(isOn ? "selected" : std::to_string(number) + " MB") | idealSize()),
                  toggle)
           | padding({.horizontal = 14, .vertical = 10});
  }
};

struct Page {
  size_t count;
  struct Local {
    std::vector<char> isOn;
  };

  View body(ViewContext& context) const {
    // The state starts with `count` zeros, one for each row, so no row is selected at first.
    const auto local = context.state<Local>({std::vector<char>(count)});
    std::vector<View> rows;
    for (size_t index = 0; index < count; ++index) {
      rows.push_back(Row{static_cast<int>(index), local->isOn[index] != 0, [=] {
                           // The state is replaced as a whole: a copy is made, one flag flips
                           // between 0 and 1, and the copy is set. For the page measured here that
                           // is 300 bytes with each press.
                           Local next = *local;
                           next.isOn[index] ^= 1;
                           local.set(std::move(next));
                         }});
    }
    return scroll(vstack({.spacing = 1, .behindEach = Color::white()}, rows)
                  | background(Color::hex(0xE6DDD1)));
  }
};

/// One row of a page changes, whose body builds all of it anew: 300 rows of five elements each.
void oneChangeOnAPage(benchmark::State& state) {
  ViewDriver driver(Page{300}, {800, 900});
  // The button is looked up once, before the loop. After the first press the row says "selected"
  // instead of "3 MB", so the same search inside the loop would fail on every second round.
  const auto press = driver.find("Cache folder 3, ~/Library/Caches/3, 3 MB").press;
  for (auto _ : state) {
    press();
    driver.settle();
  }
}
BENCHMARK(oneChangeOnAPage)->Unit(benchmark::kMillisecond);

void firstShowingOfAPage(benchmark::State& state) {
  // The driver is a temporary, so taking the page down again is part of the measured time.
  for (auto _ : state) ViewDriver(Page{300}, {800, 900});
}
BENCHMARK(firstShowingOfAPage)->Unit(benchmark::kMillisecond);

void scrollingByAPageInALongList(benchmark::State& state) {
  std::vector<int> numbers(10000);
  for (size_t index = 0; index < numbers.size(); ++index) numbers[index] = static_cast<int>(index);
  ViewDriver driver(scroll(lazyVstack({.spacing = 1, .behindEach = Color::white()},
                                      forEachInView(numbers, std::identity(),
                                                    [](int number) { return Row{number, false, [] {}}; }))),
                    {800, 900});
  bool isAtEnd = false;
  int pages = 0;
  for (auto _ : state) {
    // Turns round every 200 pages so that a long run keeps moving instead of pressing against an
    // end: the first 199 presses go down, presses 200 to 399 go up, and press 400 goes down again.
    if (++pages % 200 == 0) isAtEnd = !isAtEnd;
    driver.key(isAtEnd ? "PgUp" : "PgDown");
  }
}
BENCHMARK(scrollingByAPageInALongList)->Unit(benchmark::kMillisecond);

/// A long list of which one row changes, seen at its beginning or after many pages.
struct LongList {
  std::shared_ptr<const std::vector<int>> numbers;
  struct Local {
    // No number in the list is -1, so no row is chosen before the first press, which then chooses
    // row 0.
    int chosen = -1;
  };

  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    // The button stands outside the scrolled part, so it can be found after any number of pages.
    // From the second press on, two rows differ: the one chosen before and the one after it.
    return vstack({}, button("Choose", [=] { local.set(&Local::chosen, local->chosen + 1); }),
                  scroll(lazyVstack({.spacing = 1, .behindEach = Color::white()},
                                    forEachInView(numbers, std::identity(), [=](int number) {
                                      return Row{number, number == local->chosen, [] {}};
                                    }))));
  }
};

void oneChangeInALongList(benchmark::State& state) {
  std::vector<int> numbers(2000);
  std::iota(numbers.begin(), numbers.end(), 0);
  ViewDriver driver(LongList{std::make_shared<const std::vector<int>>(std::move(numbers))}, {800, 900});
  // Scrolling is done before the loop. With 45 pages the first rows chosen lie far above the
  // visible part, with 0 pages they are in it.
  for (int page = 0; page < state.range(0); ++page) driver.key("PgDown");
  const auto press = driver.find("Choose").press;
  for (auto _ : state) {
    press();
    driver.settle();
  }
}
BENCHMARK(oneChangeInALongList)->ArgName("pages")->Arg(0)->Arg(45)->Unit(benchmark::kMillisecond);

}  // namespace
