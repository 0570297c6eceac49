/*
 * Checks Stream, which hands values from send to a coroutine that awaits next: ofAll keeps each
 * unread value, ofNewest only the last. The collect coroutine stores what it reads and adds -1 at
 * the end. It goes on only while MainQueue runs, so the place of each run decides which values are
 * still unread.
 */
#include <gtest/gtest.h>

#include "foundation/MainQueue.h"
#include "foundation/Stream.h"
#include "foundation/Task.h"

namespace {

Task collect(Stream<int> stream, std::vector<int>* values) {
  while (const auto value = co_await stream.next()) values->push_back(*value);
  values->push_back(-1);
}

}  // namespace

TEST(Stream, KeepsAllOrOnlyTheNewestUntilItsEnd) {
  std::vector<int> all, newest;
  for (const auto& [stream, values] :
       {std::pair(Stream<int>::ofAll(), &all), {Stream<int>::ofNewest(), &newest}}) {
    // The reader begins after three sends, so ofNewest gives it 3. Then 4 and 5 fall into one
    // turn, which leaves 5, and 6 is dropped because it follows finish.
    for (int i = 1; i <= 3; ++i) stream.send(i);
    collect(stream, values);
    MainQueue::run();
    stream.send(4);
    stream.send(5);
    stream.finish();
    stream.send(6);
    MainQueue::run();
  }
  EXPECT_EQ(all, (std::vector{1, 2, 3, 4, 5, -1}));
  EXPECT_EQ(newest, (std::vector{3, 5, -1}));
}

TEST(Stream, EndsForACancelledReader) {
  const auto stream = Stream<int>::ofAll();
  std::vector<int> values;
  const Task reader = collect(stream, &values);
  MainQueue::run();
  reader.cancel();
  // Sent after the cancellation, so the reader ends without it.
  stream.send(1);
  MainQueue::run();
  EXPECT_EQ(values, std::vector{-1});
}

TEST(Stream, LosesNothingOnItsWayFromAThread) {
  const auto stream = Stream<int>::ofAll();
  std::vector<int> values;
  collect(stream, &values);
  Task::detached(TaskPriority::userInitiated, [stream] {
    for (int i = 0; i < 5000; ++i) stream.send(i);
    stream.finish();
  });
  ASSERT_TRUE(MainQueue::runUntil([&] { return !values.empty() && values.back() == -1; }));
  ASSERT_EQ(values.size(), 5001u);
  for (int i = 0; i < 5000; ++i) EXPECT_EQ(values[static_cast<size_t>(i)], i);
}
