#include "foundation/Cancellation.h"

#include <algorithm>

namespace {

thread_local std::shared_ptr<Cancellation> currentCancellation;

}  // namespace

void Cancellation::request() {
  std::unique_lock lock(mutex_);
  if (isRequested_.exchange(true)) return;
  runner_ = std::this_thread::get_id();
  while (!handlers_.empty()) {
    running_ = handlers_.front();
    handlers_.pop_front();
    lock.unlock();
    (*running_)();
    lock.lock();
    running_ = nullptr;
    handlerEnded_.notify_all();
  }
}

const std::shared_ptr<Cancellation>& Cancellation::current() {
  return currentCancellation;
}

Cancellation::Scope::Scope(std::shared_ptr<Cancellation> cancellation)
    : outer_(std::exchange(currentCancellation, std::move(cancellation))) {}

Cancellation::Scope::~Scope() {
  currentCancellation = std::move(outer_);
}

OnCancel::OnCancel(std::function<void()> handler)
    : cancellation_(Cancellation::current()), handler_(std::move(handler)) {
  if (!cancellation_) return;
  std::unique_lock lock(cancellation_->mutex_);
  if (!cancellation_->isRequested_) {
    cancellation_->handlers_.push_back(&handler_);
    return;
  }
  lock.unlock();
  handler_();
}

OnCancel::~OnCancel() {
  if (!cancellation_) return;
  std::unique_lock lock(cancellation_->mutex_);
  std::erase(cancellation_->handlers_, &handler_);
  if (cancellation_->runner_ == std::this_thread::get_id()) return;
  cancellation_->handlerEnded_.wait(lock, [this] { return cancellation_->running_ != &handler_; });
}
