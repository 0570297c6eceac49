#include <memory>

#include "OwnCopy.h"
#include "desktop/Window.h"
#include "views/Views.h"

// This program measures copies of itself that show a window.

namespace {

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
                                         tellOfIdling();
                                       }));
    window_->reveal();
  }

 private:
  bool isIdling_;
  std::unique_ptr<Window> window_;
};

/// From the start of a program until its window has been painted: at most 300 ms.
BENCHMARK(measureStart)->Name("firstWindow")->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);

/// The processor time that a window takes in a second without any event: none but for the measuring itself.
void idleWindow(benchmark::State& state) {
  for (auto _ : state) state.SetIterationTime(std::stod(outputOfCopy({idles})));
}
BENCHMARK(idleWindow)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace

int main(int count, char** values) {
  return measureOrRun<Program>("Window", count, values);
}
