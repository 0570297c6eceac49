#pragma once

#include <functional>

/// A second process that runs `body` and then ends at once, for tests of what happens between
/// processes. One that still runs is killed with this object.
class Fork {
 public:
  explicit Fork(const std::function<void()>& body);
  ~Fork();
  Fork(const Fork&) = delete;
  Fork& operator=(const Fork&) = delete;

  /// Halts it wherever it stands, until `resume`. Nothing happens when it has ended.
  void pause();
  void resume();
  /// Kills it wherever it stands.
  void kill();
  /// Waits for its end; true when `body` returned and no check in it failed.
  bool succeeded();

 private:
  int process_;
};
