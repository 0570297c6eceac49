#include "testsupport/Fork.h"

#include <algorithm>
#include <csignal>
#include <elf.h>
#include <fcntl.h>
#include <functional>
#include <gtest/gtest.h>
#include <iterator>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/prctl.h>
#include <sys/ptrace.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <sys/uio.h>
#include <sys/user.h>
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

void takeAwayCall(unsigned number, unsigned error) {
  sock_filter filter[] = {
      BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
      BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, number, 0, 1),
      BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ERRNO | error),
      BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW),
  };
  const sock_fprog program = {std::size(filter), filter};
  ASSERT_EQ(prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0), 0);
  ASSERT_EQ(prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program), 0);
}

void limitFileSize(unsigned long bytes) {
  std::signal(SIGXFSZ, SIG_IGN);
  const rlimit limit = {bytes, bytes};
  ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &limit), 0);
}

namespace {

/// Calls that change nothing which outlives the process. There are far more of them than of others.
constexpr long lookingCalls[] = {
    SYS_statx,    SYS_read,  SYS_getdents64, SYS_lseek,  SYS_close,   SYS_openat2,     SYS_fstatfs,
    SYS_getpid,   SYS_mmap,  SYS_munmap,     SYS_getuid, SYS_geteuid, SYS_brk,         SYS_newfstatat,
    SYS_fcntl,    SYS_futex, SYS_getrandom,  SYS_flock,  SYS_fsync,   SYS_sigaltstack,
#ifdef SYS_readlink  // Newer processors have none of the older calls.
    SYS_readlink, SYS_poll,
#endif
};

/// Whether the process is halted before a call that may change something.
bool isAboutToChangeSomething(pid_t process) {
  __ptrace_syscall_info call;
  if (ptrace(PTRACE_GET_SYSCALL_INFO, process, sizeof call, &call) <= 0) return true;
  if (call.op == PTRACE_SYSCALL_INFO_EXIT) return false;
  if (call.op == PTRACE_SYSCALL_INFO_ENTRY && call.entry.nr == SYS_openat)
    return (call.entry.args[2] & (O_CREAT | O_TRUNC)) != 0;
  return call.op != PTRACE_SYSCALL_INFO_ENTRY
         || std::ranges::find(lookingCalls, static_cast<long>(call.entry.nr)) == std::end(lookingCalls);
}

/// Lets a halted process go on to its next call that may change something. False when it ended.
bool reachesNextCall(pid_t process) {
  int status = 0;
  do {
    if (ptrace(PTRACE_SYSCALL, process, nullptr, nullptr) != 0 || waitpid(process, &status, 0) != process
        || !WIFSTOPPED(status))
      return false;
  } while (!isAboutToChangeSomething(process));
  return true;
}

/// Runs `body` in one process after another. Each is halted one call further, and `interrupt` brings it to
/// its end.
void haltAtEveryMoment(const std::function<void()>& body, const std::function<void(pid_t)>& interrupt,
                       const std::function<void()>& check) {
  for (int moment = 0;; ++moment) {
    const pid_t process = fork();
    if (process == 0) {
      if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0) _exit(1);
      raise(SIGSTOP);
      body();
      _exit(testing::Test::HasFailure() ? 1 : 0);
    }
    int status = 0;
    waitpid(process, &status, 0);
    ASSERT_TRUE(WIFSTOPPED(status) && ptrace(PTRACE_SETOPTIONS, process, nullptr, PTRACE_O_TRACESYSGOOD) == 0)
        << "this machine lets no process halt another";
    int passed = 0;
    while (passed < moment && reachesNextCall(process)) ++passed;
    const bool hasEnded = passed < moment;
    if (!hasEnded) interrupt(process);
    check();
    if (hasEnded || testing::Test::HasFailure()) return;
  }
}

/// Lets a process that is about to make a call make it, and puts `error` in the place of the answer.
void loseAnswer(pid_t process, unsigned error) {
  __ptrace_syscall_info call;
  if (ptrace(PTRACE_GET_SYSCALL_INFO, process, sizeof call, &call) <= 0
      || call.op != PTRACE_SYSCALL_INFO_ENTRY || call.entry.nr == SYS_prctl
      || call.entry.nr == SYS_exit_group)
    return;  // No server is asked.
  int status = 0;
  ptrace(PTRACE_SYSCALL, process, nullptr, nullptr);
  waitpid(process, &status, 0);
  user_regs_struct registers;
  iovec area = {&registers, sizeof registers};
  if (!WIFSTOPPED(status) || ptrace(PTRACE_GETREGSET, process, NT_PRSTATUS, &area) != 0) return;
#ifdef __x86_64__
  auto& answer = registers.rax;
#else
  auto& answer = registers.regs[0];
#endif
  if (static_cast<long>(answer) >= 0) answer = static_cast<unsigned long>(-static_cast<long>(error));
  ptrace(PTRACE_SETREGSET, process, NT_PRSTATUS, &area);
}

void letGoOn(pid_t process) {
  int status = -1;
  ptrace(PTRACE_DETACH, process, nullptr, nullptr);
  waitpid(process, &status, 0);
  EXPECT_EQ(status, 0) << "a check in it failed";
}

}  // namespace

void killAtEveryMoment(const std::function<void()>& body, const std::function<void()>& check) {
  const auto end = [](pid_t process) {
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
  };
  haltAtEveryMoment(body, end, check);
}

void interruptAtEveryMoment(const std::function<void()>& body, const std::function<void()>& meanwhile,
                            const std::function<void()>& check) {
  const auto interrupt = [&](pid_t process) {
    meanwhile();
    letGoOn(process);
  };
  haltAtEveryMoment(body, interrupt, check);
}

void loseAnswerAtEveryMoment(const std::function<void()>& body, unsigned error,
                             const std::function<void()>& check) {
  const auto interrupt = [&](pid_t process) {
    loseAnswer(process, error);
    letGoOn(process);
  };
  haltAtEveryMoment(body, interrupt, check);
}
