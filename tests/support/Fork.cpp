#include "testsupport/Fork.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

/// Read by the thread checks, which else end a split-off process that starts threads of its own.
extern "C" const char* __tsan_default_options() {
  return "die_after_fork=0";
}

Fork::Fork(const std::function<void()>& body) : process_(fork()) {
  if (process_ != 0) return;
  body();
  _exit(testing::Test::HasFailure() ? 1 : 0);
}

Fork::~Fork() {
  kill();
}

void Fork::pause() {
  ::kill(process_, SIGSTOP);
  // Returns for an end, too, and leaves that to be collected later.
  siginfo_t state;
  waitid(P_PID, static_cast<id_t>(process_), &state, WSTOPPED | WEXITED | WNOWAIT);
}

void Fork::resume() {
  ::kill(process_, SIGCONT);
}

void Fork::kill() {
  if (process_ <= 0) return;
  ::kill(process_, SIGKILL);
  succeeded();
}

bool Fork::succeeded() {
  int status = -1;
  const int process = std::exchange(process_, -1);
  return process > 0 && waitpid(process, &status, 0) == process && status == 0;
}
