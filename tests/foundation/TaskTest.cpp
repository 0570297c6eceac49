/*
 * Checks coroutine tasks, which run in turns of the main queue, and detached work, which runs on
 * other threads. Calling a coroutine only queues it, so the tests then run MainQueue, or use
 * runUntilEnd when a result comes from a thread or a timer. The coroutine lambdas take what they
 * need as parameters, not captures: parameters are kept in the coroutine's frame, while captures
 * stay in the closure, which may be gone when the body begins. Cancellation, exceptions,
 * priorities, sleeping, forking and the end of the program are covered too.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <semaphore>
#include <stdexcept>
#include <string>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

#include "foundation/Clock.h"
#include "foundation/Descriptor.h"
#include "foundation/MainQueue.h"
#include "foundation/Task.h"
#include "testsupport/Fork.h"
#include "testsupport/TestClock.h"

namespace {

/// Something that notices when it is destroyed twice or never.
class Token {
 public:
  explicit Token(int value) : value_(std::make_unique<int>(value)) { ++alive; }
  // Goes through the constructor above, which counts the copy. The source must not have been moved
  // from, since its value is read through the pointer.
  Token(const Token& other) : Token(*other) {}
  // A token that was moved from still counts until its destructor runs, so alive returns to 0 only
  // if each token is destroyed exactly once.
  Token(Token&& other) noexcept : value_(std::move(other.value_)) { ++alive; }
  Token& operator=(Token&&) = default;
  ~Token() { --alive; }
  int operator*() const { return *value_; }

  static inline std::atomic<int> alive = 0;

 private:
  std::unique_ptr<int> value_;
};

void runUntilEnd(const Task& task) {
  bool ended = false;
  // A plain function can't use co_await, so a small coroutine awaits the task and sets the flag.
  // If the task ends by an exception, the flag stays unset.
  [](Task awaited, bool* end) -> Task {
    co_await awaited;
    *end = true;
  }(task, &ended);
  ASSERT_TRUE(MainQueue::runUntil([&] { return ended; }));
}

// The word is taken by value because the body runs in a later turn, when the caller's temporary is
// gone; the text behind the pointer has to live on.
Task append(std::string* text, std::string word) {
  *text += word;
  co_return;
}

TaskOf<Token> addOne(Token token) {
  co_return Token(*token + 1);
}

// For each token this adds the value copied on a thread, then the value plus one from an awaited
// call, then 100 if that exceeds 2. For 0, 1 and 2 this makes 1 + 3 + 105 = 109. On the way tokens
// are captured, copied and passed as temporaries.
TaskOf<int> sumOnThreads(std::vector<Token> tokens) {
  int sum = 0;
  for (Token& token : tokens) {
    const auto copying = Task::detached(TaskPriority::utility, [token] { return Token(*token); });
    sum += *co_await copying;
    sum += *co_await addOne(token);
    if (*co_await addOne(Token(*token)) > 2) sum += 100;
  }
  co_return sum;
}

}  // namespace

TEST(Task, BeginsInALaterTurnInTheOrderOfCalls) {
  std::string text;
  append(&text, "a");
  append(&text, "b");
  MainQueue::post([&] { text += "c"; });
  EXPECT_EQ(text, "");
  MainQueue::run();
  EXPECT_EQ(text, "abc");
}

TEST(Task, DestroysWhatItTookExactlyOnce) {
  {
    std::vector<Token> tokens;
    for (int i = 0; i < 3; ++i) tokens.emplace_back(i);
    int sum = 0;
    runUntilEnd([](std::vector<Token> given, int* result) -> Task {
      *result = co_await sumOnThreads(std::move(given));
    }(std::move(tokens), &sum));
    EXPECT_EQ(sum, 0 + 1 + 1 + 2 + 2 + 3 + 100);
  }
  // Checked outside the scope, when the vector, the frames and the results all have to be gone.
  // Above 0 means that a token was never destroyed, below 0 that one was destroyed twice.
  EXPECT_EQ(Token::alive, 0);
}

TEST(Task, AwaitedCallIsPartOfTheTaskAndTakesNoTurn) {
  std::string text;
  [](std::string* out) -> Task {
    *out += "1";
    co_await append(out, "2");
    *out += "3";
  }(&text);
  // Already waits in the queue when the task reaches append. If the awaited call took a turn of
  // its own, the text would be "1later23".
  MainQueue::post([&] { text += "later"; });
  MainQueue::run();
  EXPECT_EQ(text, "123later");
}

TEST(Task, ManyAwaitedCallsNeedNoStack) {
  int count = 0;
  [](int* out) -> Task {
    // If each finished call resumed its caller through a nested function call, this many rounds
    // would overflow the stack.
    for (int i = 0; i < 200'000; ++i) *out += *co_await addOne(Token(0));
  }(&count);
  MainQueue::run();
  EXPECT_EQ(count, 200'000);
}

TEST(Task, RunsItsBodyAndReturnsItsValueThoughCancelledBefore) {
  const TaskOf<bool> task = []() -> TaskOf<bool> { co_return Task::isCancelled(); }();
  // The body hasn't begun yet, as it starts in a later turn. Cancelling doesn't keep it from
  // running; it only makes it see isCancelled.
  task.cancel();
  std::optional<bool> sawIt;
  [](TaskOf<bool> awaited, std::optional<bool>* out) -> Task { *out = co_await awaited; }(task, &sawIt);
  MainQueue::run();
  EXPECT_EQ(sawIt, true);
}

TEST(Task, CancelReachesAwaitedCallsButNotDetachedWork) {
  std::string seen;
  const Task task = [](std::string* out) -> Task {
    co_await [](std::string* inner) -> Task {
      co_await Task::sleep(1000);
      *inner += Task::isCancelled() ? "part cancelled, " : "part not cancelled, ";
    }(out);
    // Begun when the task around it is already cancelled, but detached work has a cancellation of
    // its own and starts without it.
    const auto detached = Task::detached(TaskPriority::utility, [] { return Task::isCancelled(); });
    const bool isCancelled = co_await detached;
    *out += isCancelled ? "detached cancelled" : "detached not cancelled";
  }(&seen);
  // Brings the task to its sleep, so that the cancellation meets it inside the awaited call. The
  // sleep of 1000 seconds can then end in time only by being cancelled.
  MainQueue::run();
  task.cancel();
  runUntilEnd(task);
  EXPECT_EQ(seen, "part cancelled, detached not cancelled");
}

TEST(Task, IsCancelledOnlyInsideOfIt) {
  const Task task = []() -> Task {
    Task::cancelCurrent();
    EXPECT_TRUE(Task::isCancelled());
    // This block runs in the nested loop while the task's body is still on the stack, so the
    // current task has to be set aside for it and put back afterwards.
    MainQueue::post([] { EXPECT_FALSE(Task::isCancelled()); });
    MainQueue::run();  // As a nested loop would.
    EXPECT_TRUE(Task::isCancelled());
    co_return;
  }();
  MainQueue::run();
  EXPECT_FALSE(Task::isCancelled());
}

TEST(Task, OnCancelStopsTheDetachedWorkAtOnce) {
  std::atomic<bool> isWorking = false;
  const Task task = [](std::atomic<bool>* working) -> Task {
    const Task worker = Task::detached(TaskPriority::userInitiated, [working] {
      *working = true;
      while (!Task::isCancelled()) std::this_thread::yield();
    });
    // Cancelling the task doesn't reach the detached worker, which spins until it is cancelled
    // itself. Without this handler the task would wait for it forever.
    const OnCancel stopWorker([worker] { worker.cancel(); });
    co_await worker;
  }(&isWorking);
  ASSERT_TRUE(MainQueue::runUntil([&] { return isWorking.load(); }));
  task.cancel();
  runUntilEnd(task);
}

TEST(Task, CancelFromAnyThreadNeverTouchesAHandlerThatIsGone) {
  for (int round = 0; round < 300; ++round) {
    const Task task = []() -> Task {
      for (int i = 0; i < 3; ++i) {
        // Declared before the handler and so destroyed after it. A cancel from the other thread
        // that still called the handler later would write to freed memory. Many rounds with short
        // sleeps vary the moment at which it arrives.
        auto alive = std::make_unique<int>(i);
        const OnCancel handler([value = alive.get()] { ++*value; });
        co_await Task::sleep(0);
      }
    }();
    const Task canceller = Task::detached(TaskPriority::userInitiated, [task] { task.cancel(); });
    runUntilEnd(task);
    runUntilEnd(canceller);
  }
}

TEST(Task, PassesOnExceptionsToWhoeverAwaits) {
  std::string text;
  runUntilEnd([](std::string* out) -> Task {
    const auto failing =
        Task::detached(TaskPriority::utility, [] { throw std::runtime_error("from a thread"); });
    try {
      co_await failing;
    } catch (const std::exception& exception) {
      *out = exception.what();
    }
  }(&text));
  EXPECT_EQ(text, "from a thread");

  // The last thread that knows the task reports it, so the line is waited for, not looked for.
  int ends[2];
  // Standard error is led into a pipe so that the report can be read, and usualErrors keeps the
  // original to be put back below.
  ASSERT_EQ(pipe(ends), 0);
  const Descriptor reading(ends[0]), usualErrors(dup(STDERR_FILENO));
  dup2(Descriptor(ends[1]).get(), STDERR_FILENO);
  []() -> Task {
    co_await Task::sleep(0);
    throw std::runtime_error("unseen");
  }();
  std::string line;
  std::thread reader([&] {
    std::string read;
    for (char next; ::read(reading.get(), &next, 1) == 1 && next != '\n';) read += next;
    // Handed over through the queue, so that only the main thread touches line while the reader
    // collects in a string of its own.
    MainQueue::post([&line, read] { line = read; });
  });
  EXPECT_TRUE(MainQueue::runUntil([&] { return !line.empty(); }));
  dup2(usualErrors.get(), STDERR_FILENO);
  reader.join();
  EXPECT_EQ(line, "Tidewell Task error: ended by an exception that nobody awaited: unseen");
}

TEST(Task, DetachedWorkCanAskTheMainQueue) {
  const auto isOn = [](std::thread::id thread) { return std::this_thread::get_id() == thread; };
  const TaskOf<int> worker =
      Task::detached(TaskPriority::userInitiated, [isOn, main = std::this_thread::get_id()] {
        EXPECT_FALSE(isOn(main));
        // The coroutine runs on the main thread while wait blocks this one. That works because
        // runUntilEnd keeps the main queue going; a main thread that blocked here as well would
        // never run it.
        return [](auto isOn, auto main) -> TaskOf<int> { co_return isOn(main) ? 7 : 0; }(isOn, main).wait();
      });
  int value = 0;
  runUntilEnd([](TaskOf<int> awaited, int* out) -> Task { *out = co_await awaited; }(worker, &value));
  EXPECT_EQ(value, 7);
}

TEST(Task, BlockedWorkHoldsUpNoOther) {
  std::counting_semaphore<> gate(0);
  std::vector<Task> blocked;
  // All twenty wait for a release that comes from a further piece of work. If at most 20 threads
  // served them, that piece would never begin.
  for (int i = 0; i < 20; ++i)
    blocked.push_back(Task::detached(TaskPriority::utility, [&] { gate.acquire(); }));
  runUntilEnd(Task::detached(TaskPriority::utility, [&] { gate.release(20); }));
  for (const Task& task : blocked) runUntilEnd(task);
}

TEST(Task, LeavesTheMachineToOthersWhenNobodyWaits) {
  const auto priorities = [](TaskPriority priority) {
    const auto own = [] {
      // Linux keeps the nice value for each thread, so the question is asked with the thread's own
      // id.
      return std::pair(getpriority(PRIO_PROCESS, static_cast<id_t>(gettid())), syscall(SYS_ioprio_get, 1, 0));
    };
    const auto ofHelper = [own] {
      std::pair<int, long> helper;
      // Measured in a thread that the work starts itself, because such helpers have to inherit the
      // lowered priority.
      std::jthread([&] { helper = own(); }).join();
      return helper;
    };
    return Task::detached(priority, ofHelper).wait();
  };
  const int own = getpriority(PRIO_PROCESS, 0);  // Somebody may have started the tests with "nice".
  // Nice values end at 19: tests started at 12 expect 19, not 22.
  EXPECT_EQ(priorities(TaskPriority::utility), std::pair(std::min(own + 10, 19), long{2 << 13 | 7}));
  EXPECT_EQ(priorities(TaskPriority::userInitiated).first, own);
}

TEST(Task, SleepsFollowTheClockAndEndEarlyWhenCancelled) {
  TestClock clock;
  std::string text;
  const Task task = [](std::string* out) -> Task {
    while (co_await Task::sleep(60)) *out += "tick ";
    *out += "cancelled";
  }(&text);
  clock.pass(59);
  EXPECT_EQ(text, "");
  clock.setDate(Date::now() - 86400);  // Nothing that a sleep cares about.
  // With the 59 seconds before, this makes 180, so the sleeps of 60 seconds end at 60, 120 and
  // 180: three ticks.
  clock.pass(121);
  EXPECT_EQ(text, "tick tick tick ");
  task.cancel();
  MainQueue::run();
  EXPECT_EQ(text, "tick tick tick cancelled");
}

TEST(Task, SleepsEndAsCancelledAlsoWhenTheTimeIsJustOver) {
  bool goesOn = false;
  const Task task = [](bool* out) -> Task { *out = co_await Task::sleep(0); }(&goesOn);
  MainQueue::post([&] {
    // Holds the main thread until a timer set after that of the sleep has fired. The sleep's time
    // is then over, but the task hasn't gone on yet, and a cancellation at this point must still
    // make it return false.
    std::binary_semaphore timeIsOver(0);
    Clock::callAfter(0, [&] { timeIsOver.release(); });  // After that of the task.
    timeIsOver.acquire();
    task.cancel();
  });
  MainQueue::run();
  EXPECT_FALSE(goesOn);
}

TEST(Task, SleepsInRealTime) {
  const std::uint64_t start = Clock::uptime();
  runUntilEnd([]() -> Task { EXPECT_TRUE(co_await Task::sleep(0.02)); }());
  // The uptime counts nanoseconds, so the 0.02 seconds are 20,000,000.
  EXPECT_GE(Clock::uptime() - start, 20'000'000u);
}

TEST(Task, WorksAndSleepsInASplitOffProcess) {
  // Run on both sides of the fork, because the child inherits the memory of a process whose
  // threads it doesn't have, and must still get work and timers going.
  const auto workAndSleep = [] {
    runUntilEnd([]() -> Task {
      EXPECT_EQ(co_await Task::detached(TaskPriority::utility, [] { return 1; }), 1);
      EXPECT_TRUE(co_await Task::sleep(0.001));
    }());
  };
  workAndSleep();  // From here on there are threads, which don't go along.
  EXPECT_TRUE(Fork(workAndSleep).succeeded());
}

TEST(TaskDeathTest, EndOfTheProgramWaitsForNothing) {
  // In this style the statement runs in a freshly started copy of the test program, not in a mere
  // fork of one that may already have threads.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto endWhileWorking = [] {
    // Nobody releases this one, so an end that waited for the work would hang. The other semaphore
    // makes sure that the work is already running when the program ends.
    std::counting_semaphore<> never(0);
    std::counting_semaphore<> started(0);
    Task::detached(TaskPriority::utility, [&] {
      started.release();
      never.acquire();
    });
    started.acquire();
    Task::endProgram(3);
  };
  EXPECT_EXIT(endWhileWorking(), testing::ExitedWithCode(3), "");
}
