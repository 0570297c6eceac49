#include "foundation/Cancellation.h"

#include <algorithm>

namespace {

thread_local std::shared_ptr<Cancellation> currentCancellation;

}  // namespace

void Cancellation::request() {
  std::unique_lock lock(mutex_);
  if (isRequested_.exchange(true)) return;
  runner_ = pthread_self();
  while (!handlers_.empty()) {
    const Handler* handler = handlers_.front();
    handlers_.pop_front();
    running_ = handler;
    lock.unlock();
    (*handler)();
    running_ = nullptr;
    running_.notify_all();
    lock.lock();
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

OnCancel::OnCancel(std::shared_ptr<Cancellation> cancellation, std::function<void()> handler)
    : cancellation_(std::move(cancellation)), handler_(std::move(handler)) {
  if (!cancellation_) return;
  std::unique_lock lock(cancellation_->mutex_);
  if (!cancellation_->isRequested_) {
    cancellation_->handlers_.push_back(&handler_);
    return;
  }
  lock.unlock();
  handler_();
}

void OnCancel::end() const {
  if (!cancellation_) return;
  std::unique_lock lock(cancellation_->mutex_);
  std::erase(cancellation_->handlers_, &handler_);
  if (pthread_equal(cancellation_->runner_, pthread_self())) return;
  lock.unlock();
  cancellation_->running_.wait(&handler_);
}
