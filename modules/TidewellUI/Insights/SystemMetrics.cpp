/*
 * Passes snapshots on to the display and the history, and puts off saving until samples pause.
 * `shown_` and `recorded_` hold the last snapshot that counted for each, so slow changes add up
 * until they reach a step.
 */
#include "TidewellUI/Insights/SystemMetrics.h"

SystemMetrics::SystemMetrics(Settings& settings) : settings_(settings) {
  history = SystemMetricHistory::load(settings, Date::now());
}

void SystemMetrics::take(const SystemResourceSnapshot& snapshot) {
  current = snapshot;
  shown_ = snapshot;
  record(snapshot);
}

void SystemMetrics::refresh() {
  if (capturing_.isRunning()) return;
  capturing_.start(SystemResourceSnapshot::capture, [this](const SystemResourceSnapshot& snapshot) {
    if (differsForDisplay(snapshot, shown_)) {
      current = snapshot;
      shown_ = snapshot;
    }
    if (differsForHistory(snapshot, recorded_)) record(snapshot);
  });
}

void SystemMetrics::record(const SystemResourceSnapshot& snapshot) {
  recorded_ = snapshot;
  history.edit().append(snapshot, Date::now());
  saveSoon();
}

void SystemMetrics::saveSoon() {
  constexpr std::uint64_t longestDelay = 120'000'000'000;
  const std::uint64_t now = Clock::uptime();
  if (!unsavedSince_) unsavedSince_ = now;
  // Checked before the pause starts anew; otherwise samples that keep coming could put off saving
  // forever.
  if (now - *unsavedSince_ >= longestDelay) return flush();
  saving_.cancel();
  saving_ = saveAfterPause(weak_from_this());
}

// Holds a weak pointer while it sleeps, so a waiting save doesn't keep the object alive.
Task SystemMetrics::saveAfterPause(std::weak_ptr<SystemMetrics> metrics) {
  constexpr double pause = 30;
  if (!co_await Task::sleep(pause)) co_return;
  const auto self = metrics.lock();
  if (self && !Task::isCancelled()) self->flush();
}

void SystemMetrics::flush() {
  saving_.cancel();
  unsavedSince_ = std::nullopt;
  history->save(settings_);
}
