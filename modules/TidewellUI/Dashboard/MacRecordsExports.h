#pragma once

#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"
#include "TidewellUI/Dashboard/MacDashboardState.h"

enum class MacRecordsExportTarget;
struct MacRecordsExport;

/// Writes the history and what the last check has found into files that the user chooses.
class MacRecordsExports {
 public:
  MacRecordsExports(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state)
      : models_(std::move(models)), state_(std::move(state)) {}

  /// What there is to export now.
  std::vector<MacRecordsExportTarget> targets() const;
  /// Asks for the place, writes the file, and shows it in the file manager. It begins in a later turn, so
  /// that a sheet has gone before the panel for the file comes up.
  void run(const MacRecordsExport& chosen) const;

 private:
  MacCleanerDashboardDependencies models_;
  std::shared_ptr<MacDashboardState> state_;
};
