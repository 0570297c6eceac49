#pragma once

#include "TidewellUI/Session/CleanerViewModel.h"

constexpr auto enumNames(CleanerViewModel::Phase) {
  return caseNames("idle", "scanning", "ready", "cleaning", "restoring", "finished");
}

/// For those who test the program from outside: two variables of its environment have it scan a folder that
/// they prepared, in place of the home folder, and write down what it saw. It should lie in the home folder:
/// what lies elsewhere is never offered. Nothing is cleaned up by itself meanwhile.
namespace TidewellLaunchScanProbe {

inline constexpr const char* rootVariable = "TIDEWELL_LAUNCH_SCAN_PROBE_ROOT";
inline constexpr const char* reportVariable = "TIDEWELL_LAUNCH_SCAN_PROBE_REPORT";

struct Configuration {
  Path root = {};
  Path reportURL = {};  ///< Right beside the root, so never among what is scanned.

  bool operator==(const Configuration&) const = default;
};
/// Nothing unless both variables hold together.
std::optional<Configuration> configuration();

struct Report {
  bool didCompleteScan = false;
  std::int64_t candidateCount = 0;
  std::string scannedRootPath = {};
  std::int64_t skippedItemCount = 0;
  std::string observedPhase = {};
  bool wasCancelled = false;

  static Report of(const CleanerViewModel& session, const Configuration& configuration);
  /// Never takes the place of a file that is there.
  std::expected<void, FileError> write(const Path& file) const;

  static constexpr auto fields() {
    return recordFields(
        field("didCompleteScan", &Report::didCompleteScan), field("candidateCount", &Report::candidateCount),
        field("scannedRootPath", &Report::scannedRootPath),
        field("skippedItemCount", &Report::skippedItemCount), field("observedPhase", &Report::observedPhase),
        field("wasCancelled", &Report::wasCancelled));
  }
  bool operator==(const Report&) const = default;
};

/// Scans once the program has settled, and writes the report within some twenty seconds.
Task run(std::shared_ptr<CleanerViewModel> session, Configuration configuration);

}  // namespace TidewellLaunchScanProbe
