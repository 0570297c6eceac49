/*
 * Times the Trash screen with a list of 20,000 rows: opening it, selecting with Ctrl+A, ticking
 * one row and paging down. Moved builds the rows once and publishes the selection, which Page
 * observes and hands to MacTrashScreen along with the shared list. Each benchmark makes its Moved
 * before the timed loop, so filling the list costs nothing in the result. Page holds a bare
 * pointer to Moved, so Moved must be declared before the driver and outlive it.
 */
#include <benchmark/benchmark.h>
#include <stdexcept>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Session/Choosing.h"
#include "TidewellUI/Trash/MacTrashScreen.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

constexpr int rowCount = 20'000;

/// What the user has moved to the Trash, and what of it is selected.
struct Moved : Observable {
  Moved() {
    MacTrashListProjection all;
    for (int number = 0; number < rowCount; ++number) {
      const std::string name = "cache " + std::to_string(number);
      // The sizes are computed as int: the last row has 4096 * 19,999 = 81,915,904 bytes. A
      // rowCount above 524,288 would overflow.
      all.thisRunRows.push_back(
          {.id = name,
           .item = {.candidate = CleanupCandidate::make({.url = Path("/home/anna/.cache") / name}),
                    .destinationURL = Path("/home/anna/.local/share/Trash/files") / name},
           .bytes = 4096 * number,
           .place = "~/.cache/" + name});
    }
    all.restorableCount = rowCount;
    list = std::make_shared<const MacTrashListProjection>(std::move(all));
  }

  std::shared_ptr<const MacTrashListProjection> list;
  Published<std::set<std::string>> selected{this};
};

/// The page as the dashboard has it: made anew with each change of the selection.
struct Page {
  Moved* moved;

  View body(ViewContext& context) const {
    context.observe(*moved);
    const auto nothing = [] {};
    const auto toggle = [moved = moved](const auto& ids) { toggleAll(moved->selected.edit(), ids); };
    // The selection is passed as a shared_ptr with an empty owner: it points into Moved and keeps
    // nothing alive, which spares a copy of up to 20,000 names.
    return scroll(
        MacTrashScreen{.state = {.movedByYou = {.kind = MacTrashSizeState::measured, .itemCount = rowCount},
                                 .list = moved->list,
                                 .selectedRowIDs = {std::shared_ptr<void>(), &*moved->selected}},
                       .actions = {toggle, nothing, nothing, nothing, nothing, nothing, [](const Path&) {}},
                       .copy = {AppLanguage::german}});
  }
};

ViewDriver shown(Moved& moved) {
  return ViewDriver(Page{&moved} | tidewellLook({}), {780, 652});
}

/// Until the first picture: at most 50 ms.
void openTrashPage(benchmark::State& state) {
  Moved moved;
  for (auto _ : state) {
    ViewDriver driver = shown(moved);
    driver.screen();
  }
}
BENCHMARK(openTrashPage)->Unit(benchmark::kMillisecond);

/// At most 16 ms.
void selectAllRows(benchmark::State& state) {
  Moved moved;
  ViewDriver driver = shown(moved);
  for (auto _ : state) driver.key("Ctrl+A");
}
BENCHMARK(selectAllRows)->Unit(benchmark::kMillisecond);

/// At most 16 ms, whatever is selected already.
void tickARow(benchmark::State& state) {
  Moved moved;
  ViewDriver driver = shown(moved);
  driver.key("Ctrl+A");
  // Without this check, a Ctrl+A that selects too little would make the ticks look faster than
  // they are with a full selection.
  if (moved.selected->size() != rowCount) throw std::runtime_error("not all rows were selected");
  for (auto _ : state) {
    toggleAll(moved.selected.edit(), {moved.list->thisRunRows.front().id});
    driver.settle();
  }
}
BENCHMARK(tickARow)->Unit(benchmark::kMillisecond);

/// At most 16 ms.
void scrollTrashPage(benchmark::State& state) {
  Moved moved;
  ViewDriver driver = shown(moved);
  for (auto _ : state) driver.key("PgDown");
}
// The scroll position carries over from press to press, so the number of presses is fixed to bound
// how far down the list the run gets.
BENCHMARK(scrollTrashPage)->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace
