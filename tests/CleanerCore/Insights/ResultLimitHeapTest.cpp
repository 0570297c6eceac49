/*
 * Checks a heap that keeps up to a fixed number of the best items and reports whether anything
 * offered was left out. Items go in one at a time, and the sorted list is taken from the heap as
 * an rvalue, so that comes last.
 */
#include <gmock/gmock.h>

#include "CleanerCore/Insights/ResultLimitHeap.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Ranked = std::pair<int, char>;
struct IsHigher {
  bool operator()(const Ranked& left, const Ranked& right) const { return left.first > right.first; }
};
using Heap = ResultLimitHeap<Ranked, IsHigher>;

}  // namespace

TEST(ResultLimitHeap, KeepsTheBestAndSaysWhenThereWereMore) {
  Heap heap(3);
  for (const Ranked& item : {Ranked(2, 'a'), {5, 'b'}, {1, 'c'}}) heap.offer(item);
  EXPECT_FALSE(heap.isTrimmed());
  heap.offer({1, 'd'});  // Equal to the lowest: the one that was there first stays.
  EXPECT_TRUE(heap.isTrimmed());
  // 9 pushes out the 1 that was lowest, which leaves 9, 5 and 2.
  heap.offer({9, 'e'});
  EXPECT_THAT(std::move(heap).bestFirst(), ElementsAre(Ranked(9, 'e'), Ranked(5, 'b'), Ranked(2, 'a')));
}

TEST(ResultLimitHeap, KeepsNothingWithoutRoom) {
  // A negative capacity acts like zero.
  for (const int capacity : {0, -1}) {
    Heap heap(capacity);
    EXPECT_FALSE(heap.isTrimmed());
    heap.offer({1, 'a'});
    EXPECT_TRUE(heap.isTrimmed());
    EXPECT_THAT(std::move(heap).bestFirst(), IsEmpty());
  }
}
