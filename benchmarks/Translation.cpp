#include "TidewellUI/Language/Translation.h"

#include <benchmark/benchmark.h>

namespace {

constexpr AppLanguage language = AppLanguage::french;

std::string textFullOfCommas() {
  std::string text;
  while (text.size() < 4000) text += ", ";
  return text;
}

// At most 1 µs for each of these.
void textThatWasSeen(benchmark::State& state, const char* text) {
  for (auto _ : state) benchmark::DoNotOptimize(translateCopy(text, language));
}
BENCHMARK_CAPTURE(textThatWasSeen, whole, "Full Disk Access");
BENCHMARK_CAPTURE(textThatWasSeen, sentence, "Restores all 12 moved items.");
BENCHMARK_CAPTURE(textThatWasSeen, unknown, "Nothing in the catalog fits this");

/// Each round asks with another number, so that no answer is remembered.
void newText(benchmark::State& state, const std::string& start, const std::string& end) {
  int number = 0;
  for (auto _ : state)
    benchmark::DoNotOptimize(translateCopy(start + std::to_string(++number) + end, language));
}
// At most 50 µs.
BENCHMARK_CAPTURE(newText, sentence, "Restores all ", " moved items.");
BENCHMARK_CAPTURE(newText, unknown, "Nothing in the catalog fits this text, number ", "of many");
// At most 5 ms.
BENCHMARK_CAPTURE(newText, commas, textFullOfCommas(), "");
BENCHMARK_CAPTURE(newText, nearMiss, textFullOfCommas() + " succeeded, ", " failed\nat all");

}  // namespace
