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

  void toggle(const std::vector<std::string>& toggled) {
    for (const std::string& id : toggled)
      if (!ids.edit().erase(id)) ids.edit().insert(id);
  }
};

/// The page of duplicates as the dashboard has it: made anew with each change of the selection.
struct Page {
  Selection* selection;
  std::shared_ptr<const InsightReview> review;

  View body(ViewContext& context) const {
    context.observe(*selection);
    const auto nothing = [] {};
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

/// Groups of five files, of which every second is chosen.
struct Duplicates {
  explicit Duplicates(int groupCount) : review(manyDuplicates(groupCount)) {
    const auto& groups = review->report().duplicateGroups;
    for (size_t index = 0; index < groups.size(); index += 2) selection.toggle(extraIDs(groups[index]));
  }

  const std::shared_ptr<const InsightReview> review;
  Selection selection;
  ViewDriver driver{Page{&selection, review} | tidewellLook({}), {780, 652}};
};

/// From the press to the painted frame.
void tickingAGroup(benchmark::State& state) {
  Duplicates duplicates(static_cast<int>(state.range(0)));
  const std::vector<std::string> ids = extraIDs(duplicates.review->report().duplicateGroups[0]);
  for (auto _ : state) {
    duplicates.selection.toggle(ids);
    duplicates.driver.settle();
  }
}
BENCHMARK(tickingAGroup)->Arg(10)->Arg(1000)->Unit(benchmark::kMillisecond);

void scrollingAPage(benchmark::State& state) {
  Duplicates duplicates(static_cast<int>(state.range(0)));
  for (auto _ : state) duplicates.driver.key("PgDown");
}
BENCHMARK(scrollingAPage)->Arg(1000)->Iterations(100)->Unit(benchmark::kMillisecond);

}  // namespace
