#include "GeneratedTree.h"
#include "OwnCopy.h"
#include "TidewellApplication/TidewellMacApplicationDelegate.h"
#include "views/Events.h"
#include "views/Text.h"

// This program measures copies of itself that are Pebblo, with a home folder of their own.

namespace {

constexpr const char* hasNoWindow = "--at-login";

class Program final : public ApplicationDelegate {
 public:
  explicit Program(bool isIdling) : isIdling_(isIdling) {}

  void applicationDidFinishLaunching() override {
    pebblo_.applicationDidFinishLaunching();
    if (isIdling_) {
      tellOfIdling();
      return;
    }
    // It opens after the dashboard, so it's painted after it.
    MainQueue::post([this] {
      last_.emplace(Window::Options{.title = "Last", .size = {50, 50}},
                    text("") | onAppear([] { _exit(0); }));
      last_->reveal();
    });
  }

 private:
  const bool isIdling_;
  TidewellMacApplicationDelegate pebblo_;
  std::optional<Window> last_;
};

/// From the program's start until the dashboard has been painted: at most 300 ms.
void dashboardStands(benchmark::State& state) {
  const GeneratedTree home(0);
  setenv("HOME", home.path().c_str(), 1);
  measureStart(state);
}
BENCHMARK(dashboardStands)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);

/// The processor time that it takes in a second without any event, next to none, and its memory: at most 150
/// MB.
void idle(benchmark::State& state, const std::vector<std::string>& arguments) {
  const GeneratedTree home(0);
  setenv("HOME", home.path().c_str(), 1);
  double megabytes = 0;
  for (auto _ : state) {
    const std::string output = outputOfCopy(arguments);
    state.SetIterationTime(std::stod(output));
    megabytes = std::max(megabytes, std::stod(output.substr(output.find(' '))));
  }
  state.counters["MB"] = megabytes;
}
BENCHMARK_CAPTURE(idle, withWindow, {idles})->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(idle, withoutWindow, {idles, hasNoWindow})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3);

}  // namespace

int main(int count, char** values) {
  return measureOrRun<Program>("Pebblo", count, values);
}
