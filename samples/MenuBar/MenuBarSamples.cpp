#include "samples/MenuBar/MenuBarSamples.h"

#include "TidewellUI/MenuBar/TidewellMenuBarStatusContent.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStatusView.h"
#include "views/Scroll.h"

namespace {

constexpr std::int64_t gigabyte = 1 << 30;

Sample popover(const std::string& name, MacNowAnimal animal, const TidewellMenuBarStatusSnapshot& snapshot) {
  const auto content = [=](AppLanguage language) {
    return scroll(TidewellMenuBarStatusContent{.snapshot = snapshot,
                                               .strings = {language},
                                               .mainAnimal = animal,
                                               .onOpenDashboard = [] {},
                                               .onQuit = [] {}});
  };
  return {name, content, TidewellMenuBarStatusView::popoverContentSize};
}

}  // namespace

std::vector<Sample> menuBarSamples() {
  const SystemResourceSnapshot machine = {
      .physicalMemoryBytes = 16'642'998'272, .usedMemoryBytes = 12'562'998'272, .normalizedCPULoad = 0.12};
  const SystemResourceSnapshot silent = {.normalizedCPULoad = std::numeric_limits<double>::quiet_NaN()};
  return {
      popover("Status popover", MacNowAnimal::cat,
              {.diskTotalBytes = 500 * gigabyte, .diskFreeBytes = 183 * gigabyte, .systemSnapshot = machine}),
      popover("Status popover, nothing known", MacNowAnimal::fox, {.systemSnapshot = silent})};
}
