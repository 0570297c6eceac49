#include "testsupport/Fork.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/ptrace.h>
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

void Fork::signal(int number) {
  if (process_ > 0) ::kill(process_, number);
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

namespace {

/// Lets a halted process go on to its next call to the system, or back from it. False when it ended.
bool reachesNextCall(pid_t process) {
  int status = 0;
  return ptrace(PTRACE_SYSCALL, process, nullptr, nullptr) == 0 && waitpid(process, &status, 0) == process &&
         WIFSTOPPED(status);
}

}  // namespace

void killAtEveryMoment(const std::function<void()>& body, const std::function<void()>& check) {
  for (int moment = 0;; ++moment) {
    const pid_t process = fork();
    if (process == 0) {
      if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0) _exit(1);
      raise(SIGSTOP);
      body();
      _exit(0);
    }
    int status = 0;
    waitpid(process, &status, 0);
    ASSERT_TRUE(WIFSTOPPED(status)) << "this machine lets no process halt another";
    int passed = 0;
    while (passed < moment && reachesNextCall(process)) ++passed;
    const bool hasEnded = passed < moment;
    if (!hasEnded) {
      kill(process, SIGKILL);
      waitpid(process, &status, 0);
    }
    check();
    if (hasEnded || testing::Test::HasFailure()) return;
  }
}
