#include <benchmark/benchmark.h>

#include "TidewellUI/Check/MacCheckBundleDetailView.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "foundation/Observable.h"
#include "samples/Session/SampleCheck.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

/// Many caches, all in one group.
std::shared_ptr<const ScanReport> report(int count) {
  ScanReport report = SampleCheck::large(count);
  for (CleanupCandidate& candidate : report.candidates)
    candidate.category = CleanupCategory::packageManagerCaches;
  return std::make_shared<const ScanReport>(std::move(report));
}

struct Session : Observable {
  Published<std::set<std::string>> selectedIDs{this};

  void toggle(const std::string& id) {
    if (selectedIDs->contains(id))
      selectedIDs.edit().erase(id);
    else
      selectedIDs.edit().insert(id);
  }
};

/// The page of the group as the dashboard has it: made anew with each change of the session.
struct Page {
  Session* session;
  std::shared_ptr<const MacCheckFindings> findings;

  View body(ViewContext& context) const {
    context.observe(*session);
    const TidewellCopy copy = {AppLanguage::german};
    const MacCheckCandidateActions actions = {
        .onToggle = [session = session](const std::string& id) { session->toggle(id); },
        .onReveal = [](const std::string&) {},
        .ignoreDurations = [](const std::string&) { return std::vector<CleanupIgnoreDuration>(); },
        .onIgnore = [](const std::string&, CleanupIgnoreDuration) {}};
    return MacCheckBundleDetailView{
        MacCheckBundleDetailFacts::of(findings, MacCheckBundle::developerCaches, *session->selectedIDs, copy),
        {.onBack = [] {}, .onToggleAll = [] {}, .onMove = [] {}, .candidate = actions},
        copy};
  }
};

/// From the press to the painted frame, with half of the rows ticked.
void tickingARow(benchmark::State& state) {
  const auto found = report(static_cast<int>(state.range(0)));
  const auto findings =
      std::make_shared<const MacCheckFindings>(found, nullptr, MacAppCacheLookState::looked);
  Session session;
  const MacCheckCandidates& candidates = findings->candidates(MacCheckBundle::developerCaches);
  for (size_t index = 0; index < candidates.size(); index += 2) session.toggle(candidates[index]->id);
  ViewDriver driver(Page{&session, findings} | tidewellLook({}), {780, 900});
  // Rows that were scrolled away live on for a while.
  for (int page = 0; page < state.range(1); ++page) driver.key("PgDown");
  for (auto _ : state) {
    session.toggle(candidates[3]->id);
    driver.settle();
  }
}
BENCHMARK(tickingARow)->Args({20, 0})->Args({2000, 0})->Args({2000, 20})->Unit(benchmark::kMillisecond);

/// What a new report costs, once.
void sortingAReport(benchmark::State& state) {
  const auto found = report(static_cast<int>(state.range(0)));
  for (auto _ : state)
    benchmark::DoNotOptimize(MacCheckFindings(found, nullptr, MacAppCacheLookState::looked));
}
BENCHMARK(sortingAReport)->Arg(2000)->Unit(benchmark::kMillisecond);

}  // namespace
