/*
 * Times one round trip of a large JSON history: read the file, parse it, put one more entry at the
 * front, print it prettily and write it back. The text is built once, and each round starts from
 * that same text. Parsing and printing it with nlohmann-json, without any file access, gives the
 * second sum that the ratio at the end is taken from.
 */
#include "foundation/Json.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>
#include <unistd.h>

#include "KnownTool.h"
#include "foundation/Date.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/Uuid.h"

namespace {

/// A cleanup history as it looks after years of use, about 5 MB.
std::string history() {
  Json::Array entries;
  for (int index = 0; index < 4000; ++index) {
    Json::Array items;
    for (int item = 0; item < 4; ++item) {
      // Ten numbers are set aside for each entry and four used, so no name comes twice: entry 2
      // has 20 to 23.
      const std::string name = "Entwürfe " + std::to_string(index * 10 + item);
      items.push_back(JsonObject{{"displayName", name},
                                 {"originalURL", "file:///home/ann/Library/Caches/com.example.app/" + name},
                                 {"sizeBytes", index * 4096 + item},
                                 {"modificationDate", 700000000.123456 + index}});
    }
    // The dates advance by sevenths of a second, so most have long fractions to print and parse.
    entries.push_back(JsonObject{{"id", Uuid::random().text()},
                                 {"occurredAt", Date::now().seconds + index / 7.0},
                                 {"operation", "clean"},
                                 {"wasCancelled", index % 7 == 0},
                                 {"affectedBytes", index * 123456789LL},
                                 {"cleanedItems", std::move(items)}});
  }
  const Json document = JsonObject{{"schemaVersion", 3}, {"entries", std::move(entries)}};
  return document.write({.pretty = true}).value();
}

}  // namespace

/// Reading a history file, adding an entry and writing it back safely, against nlohmann-json only
/// parsing and printing the same text.
static void historyFile(benchmark::State& state) {
  const std::string text = history();
  const Path file = HostFolders::temporary() / ("pebblo-history-" + Uuid::random().text());
  double ours = 0, theirs = 0;
  for (auto _ : state) {
    // Outside the timed part: it undoes the last round's insertion, so the file doesn't grow from
    // round to round.
    files::write(file, text).value();
    const double seconds = secondsOf([&] {
      Json json = Json::parse(files::read(file).value()).value();
      Json::Array& entries = *json.object()->find("entries")->array();
      entries.insert(entries.begin(), entries.back());
      files::write(file, json.write({.pretty = true}).value()).value();
    });
    theirs += secondsOf([&] { benchmark::DoNotOptimize(nlohmann::json::parse(text).dump(2)); });
    ours += seconds;
    state.SetIterationTime(seconds);
  }
  unlink(file.c_str());
  state.counters["megabytes"] = static_cast<double>(text.size()) / 1e6;
  // Both sums cover the same rounds, so 2 would mean twice the time of nlohmann-json.
  state.counters["of nlohmann-json"] = ours / theirs;
}
BENCHMARK(historyFile)->UseManualTime()->Unit(benchmark::kMillisecond)->MinTime(2);
