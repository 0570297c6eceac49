#include <benchmark/benchmark.h>
#include <cstdio>
#include <memory>
#include <stdexcept>
#include <sys/resource.h>
#include <unistd.h>

#include "KnownTool.h"
#include "desktop/Application.h"
#include "desktop/Window.h"
#include "foundation/ChildProcess.h"
#include "foundation/Task.h"
#include "views/Views.h"

// This program measures copies of itself that show a window.

namespace {

constexpr const char* endsWhenShown = "--ends-when-shown";
constexpr const char* idles = "--idles";

double processorSeconds() {
  rusage usage = {};
  getrusage(RUSAGE_SELF, &usage);
  const auto seconds = [](const timeval& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
  };
  return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

/// Says how much processor time the program has used in a second in which nothing happens.
Task measureIdling() {
  co_await Task::sleep(1);  // What belongs to the start has ended by then.
  const double before = processorSeconds();
  co_await Task::sleep(1);
  std::printf("%f\n", processorSeconds() - before);
  std::fflush(stdout);
  _exit(0);
}

class Program final : public ApplicationDelegate {
 public:
  explicit Program(bool isIdling) : isIdling_(isIdling) {}

  void applicationDidFinishLaunching() override {
    std::vector<View> rows;
    for (int number = 0; number < 100; ++number)
      rows.push_back(button("Cache folder " + std::to_string(number), [] {}) | padding(8));
    window_ = std::make_unique<Window>(Window::Options{.title = "Window", .size = {1240, 820}},
                                       scroll(vstack({}, rows)) | onAppear([this] {
                                         if (!isIdling_) _exit(0);
                                         measureIdling();
                                       }));
    window_->reveal();
  }

 private:
  bool isIdling_;
  std::unique_ptr<Window> window_;
};

std::string outputOf(const char* argument) {
  const auto result = ChildProcess{.program = Path("/proc/self/exe"), .arguments = {argument}}.run();
  if (!result || result->status != 0) throw std::runtime_error("no window can be shown here");
  return result->output;
}

/// From the start of a program until its window has been painted: at most 300 ms.
void firstWindow(benchmark::State& state) {
  outputOf(endsWhenShown);  // So that its files are in memory.
  for (auto _ : state) state.SetIterationTime(secondsOf([] { outputOf(endsWhenShown); }));
}
BENCHMARK(firstWindow)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);

/// The processor time that a window takes in a second without any event: none but for the measuring itself.
void idleWindow(benchmark::State& state) {
  for (auto _ : state) state.SetIterationTime(std::stod(outputOf(idles)));
}
BENCHMARK(idleWindow)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace

int main(int count, char** values) {
  setenv("QT_QPA_PLATFORM", "offscreen", 0);
  const std::string argument = count > 1 ? values[1] : "";
  if (argument == endsWhenShown || argument == idles) {
    Program program(argument == idles);
    Application::run({.name = "Window"}, program);
  }
  benchmark::Initialize(&count, values);
  benchmark::RunSpecifiedBenchmarks();
}
