/*
 * Drives the page of duplicates without the rest of the dashboard and times opening, ticking and
 * scrolling. Toggling ids edits the observed selection, upon which the page makes its body anew,
 * and settling the driver brings the work to an end within the measured time. The review itself
 * stays the same throughout.
 */
#include <benchmark/benchmark.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Insights/InsightSectionPage.h"
#include "foundation/Observable.h"
#include "samples/Insights/InsightsSamples.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

struct Selection : Observable {
  Published<std::set<std::string>> ids{this};

  // Each id flips by itself: erasing returns zero for one that wasn't there, which is then
  // inserted. An id given twice ends as it began.
  void toggle(const std::vector<std::string>& toggled) {
    for (const std::string& id : toggled)
      if (!ids.edit().erase(id)) ids.edit().insert(id);
  }
};

/// The page of duplicates as the dashboard has it: made anew with each change of the selection.
struct Page {
  // Not owned: the selection has to outlive the page and the callbacks made in its body, which
  // keep this pointer.
  Selection* selection;
  std::shared_ptr<const InsightReview> review;

  View body(ViewContext& context) const {
    context.observe(*selection);
    const auto nothing = [] {};
    // The page gets its own copy of the selected ids, so a later toggle can't change what this
    // body was made from. Copying the set is part of each measured change.
    return InsightSectionPage{
        .section = MacInsightFileSection::duplicates,
        .review = review,
        .selectedIDs = std::make_shared<const std::set<std::string>>(*selection->ids),
        .actions = {.onBack = nothing,
                    .onMove = nothing,
                    .onUndo = nothing,
                    .onOpenTrash = nothing,
                    .file = {.onToggle = [selection = selection](const auto& ids) { selection->toggle(ids); },
                             .onReveal = [](const Path&) {}}},
        .copy = {AppLanguage::german}};
  }
};

std::vector<std::string> extraIDs(const DuplicateFileGroup& group) {
  std::vector<std::string> ids;
  for (const FileInsight& file : group.extraFiles()) ids.push_back(file.id);
  return ids;
}

/// The page of these duplicates. The extra copies of every second group are chosen.
struct Duplicates {
  // The members, driver included, are made before this body runs, so the driver already exists
  // when these groups are chosen. Groups 0, 2, 4 and so on start ticked.
  explicit Duplicates(std::shared_ptr<const InsightReview> found) : review(std::move(found)) {
    const auto& groups = review->report().duplicateGroups;
    for (size_t index = 0; index < groups.size(); index += 2) selection.toggle(extraIDs(groups[index]));
  }

  // The order matters: the driver's page uses the review and the address of the selection, so both
  // must be made before it and destroyed after it. For the same reason this object must stay where
  // it is.
  const std::shared_ptr<const InsightReview> review;
  Selection selection;
  ViewDriver driver{Page{&selection, review} | tidewellLook({}), {780, 652}};
};

constexpr int copies = 2000;

/// Until the first picture: at most 50 ms.
void openingALargeGroup(benchmark::State& state) {
  const auto review = manyCopies(copies);
  // The temporary lives for one iteration, so making the selection and taking everything down are
  // timed as well.
  for (auto _ : state) Duplicates(review).driver.screen();
}
BENCHMARK(openingALargeGroup)->Unit(benchmark::kMillisecond);

/// From the press to the painted frame: at most 16 ms.
void ticking(benchmark::State& state, const std::vector<std::string>& ids, Duplicates& duplicates) {
  // The ids flip back and forth. Those of group 0 start ticked, so the first turn unticks them and
  // the second ticks them again; the result is a mean of both.
  for (auto _ : state) {
    duplicates.selection.toggle(ids);
    duplicates.driver.settle();
  }
}

void tickingAGroup(benchmark::State& state) {
  Duplicates duplicates(manyDuplicates(static_cast<int>(state.range(0))));
  ticking(state, extraIDs(duplicates.review->report().duplicateGroups[0]), duplicates);
}
BENCHMARK(tickingAGroup)->Arg(10)->Arg(1000)->Unit(benchmark::kMillisecond);

void tickingALargeGroup(benchmark::State& state) {
  Duplicates duplicates(manyCopies(copies));
  ticking(state, extraIDs(duplicates.review->report().duplicateGroups[0]), duplicates);
}
BENCHMARK(tickingALargeGroup)->Unit(benchmark::kMillisecond);

void tickingOneOfALargeGroup(benchmark::State& state) {
  Duplicates duplicates(manyCopies(copies));
  // There must be at least one extra copy, as taking the front of an empty list is undefined.
  ticking(state, {extraIDs(duplicates.review->report().duplicateGroups[0]).front()}, duplicates);
}
BENCHMARK(tickingOneOfALargeGroup)->Unit(benchmark::kMillisecond);

/// At most 16 ms a page.
void scrolling(benchmark::State& state, const std::shared_ptr<const InsightReview>& review) {
  Duplicates duplicates(review);
  for (auto _ : state) duplicates.driver.key("PgDown");
}
// The macro puts its arguments into the function it registers, so the review is made when the
// benchmark runs, not at the start of the program. A fixed count makes every run scroll equally
// far.
BENCHMARK_CAPTURE(scrolling, manyGroups, manyDuplicates(1000))
    ->Iterations(100)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(scrolling, aLargeGroup, manyCopies(copies))->Iterations(100)->Unit(benchmark::kMillisecond);

}  // namespace
