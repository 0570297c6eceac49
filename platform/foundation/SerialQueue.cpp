/*
 * Gives callers numbered turns: each waits until the count of ended turns reaches its own number.
 */
#include "foundation/SerialQueue.h"

SerialQueue::Turn::Turn(SerialQueue& ofQueue) : queue(ofQueue) {
  std::unique_lock lock(queue.mutex_);
  const std::uint64_t ticket = queue.lastTicket_++;
  queue.turnCame_.wait(lock, [&] { return queue.served_ == ticket; });
}

SerialQueue::Turn::~Turn() {
  const std::lock_guard lock(queue.mutex_);
  ++queue.served_;
  // Wakes all, since a single wake could reach a thread whose number isn't due.
  queue.turnCame_.notify_all();
}
