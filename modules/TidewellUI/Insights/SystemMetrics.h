#pragma once

#include "TidewellUI/Insights/SystemMetricHistory.h"
#include "foundation/LatestWork.h"

/// How busy, full and warm the machine is, and was. The history outlives a restart of the program.
class SystemMetrics : public Observable, public std::enable_shared_from_this<SystemMetrics> {
 public:
  /// The history is kept in `settings`.
  explicit SystemMetrics(Settings& settings);
  ~SystemMetrics() { saving_.cancel(); }

  Published<SystemResourceSnapshot> current{this};
  Published<SystemMetricHistory> history{this};

  /// Takes over a snapshot that was taken for something else.
  void take(const SystemResourceSnapshot& snapshot);
  /// Takes one anew. It only counts where it differs enough from the last.
  void refresh();
  /// Saves the history now, not once it has been quiet for a while.
  void flush();

 private:
  void record(const SystemResourceSnapshot& snapshot);
  void saveSoon();
  static Task saveAfterPause(std::weak_ptr<SystemMetrics> metrics);

  Settings& settings_;
  std::optional<SystemResourceSnapshot> shown_, recorded_;
  std::optional<std::uint64_t> unsavedSince_;  ///< As `Clock::uptime` tells it.
  LatestWork capturing_{TaskPriority::utility};
  Task saving_;
};
