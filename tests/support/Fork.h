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
  void signal(int number);
  /// Kills it wherever it stands.
  void kill();
  /// Waits for its end; true when `body` returned and no check in it failed.
  bool succeeded();

 private:
  int process_;
};

/// From here on a call to the system (SYS_…) fails with `error` in the running process, as it does on systems
/// that don't know it. To be used in a `Fork`.
void takeAwayCall(unsigned number, unsigned error);

/// From here on no file of the running process grows beyond `bytes`, as on a full disk. To be used in a
/// `Fork`.
void limitFileSize(unsigned long bytes);

/// Finds out what is left when `body` is killed, at whatever moment.
///
/// Runs it in one process after another. Each gets one call to the system further that may change something
/// and is killed then, and `check` looks at what it left, until one comes to its end. Between two such calls
/// nothing changes that outlives a process, so these are all the moments there are. `check` also puts back
/// what `body` begins with: if each process had more to do than the one before, there would be no end.
void killAtEveryMoment(const std::function<void()>& body, const std::function<void()>& check);

/// Finds out what comes of `body` when something happens at the same time, at whatever moment.
///
/// Runs it in one process after another. Each is halted at another one of the moments above, for as long as
/// `meanwhile` takes, and goes on to its end before `check` looks.
void interruptAtEveryMoment(const std::function<void()>& body, const std::function<void()>& meanwhile,
                            const std::function<void()>& check);

/// Finds out what comes of `body` when the system does one thing and says that it couldn't, for each thing it
/// does: a server can have done what it was asked, and its answer is lost. `error` is what the system says.
void loseAnswerAtEveryMoment(const std::function<void()>& body, unsigned error,
                             const std::function<void()>& check);
