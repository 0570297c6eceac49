#pragma once

#include <functional>

/// The one queue on which models and views live. Blocks run on the main thread, one after another,
/// strictly in the order in which they were posted.
class MainQueue {
 public:
  using Block = std::move_only_function<void()>;

  /// Runs `block` in a later turn, never inside this call. From any thread.
  static void post(Block block);

  // Without an event loop, as in tests and tools:

  /// Runs what waits, and what that posts, until nothing is left.
  static void run();
  /// Runs blocks, waiting for new ones, until `done` says yes. False when `seconds` went by first.
  static bool runUntil(const std::function<bool()>& done, double seconds = 10);

  // For the event loop of a toolkit:

  /// `wake` is called, on any thread, when blocks wait; the loop then calls `runNext` on the main
  /// thread. One call of `wake` is good for one block, so that blocks go on while another one is
  /// inside a nested loop, such as a dialog's.
  static void setWakeUp(std::function<void()> wake);
  /// Runs the block that has waited longest. False when there was none.
  static bool runNext();
  /// Whether people see a window stand still for as long as the caller waits.
  static bool holdsWindow();
};
