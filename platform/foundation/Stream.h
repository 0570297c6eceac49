#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <optional>

#include "foundation/TaskState.h"

/// Values on their way from any thread to one task on the main queue:
///
///     const auto progress = Stream<ScanProgress>::ofNewest();
///     ... progress.send(value); ... progress.finish();           // in the scan's thread
///     while (auto value = co_await progress.next()) show(*value);  // in a task
///
/// Copies are handles of the same stream. Whoever sends must finish it in the end: the reading task
/// waits until then.
template <class T>
class Stream {
 public:
  /// Keeps only the newest value that hasn't been read.
  static Stream ofNewest() { return Stream(true); }
  /// Keeps every value, in order.
  static Stream ofAll() { return Stream(false); }

  /// Does nothing once the stream is finished.
  void send(T value) const {
    const std::lock_guard lock(shared_->mutex);
    if (shared_->isFinished) return;
    if (shared_->keepsNewestOnly) shared_->values.clear();
    shared_->values.push_back(std::move(value));
    shared_->continueReader();
  }

  /// What was sent before can still be read.
  void finish() const {
    const std::lock_guard lock(shared_->mutex);
    shared_->isFinished = true;
    shared_->continueReader();
  }

  class Next;
  /// `co_await stream.next()` gives the next value as soon as there is one; nothing when the stream
  /// has come to its end, or the waiting task is cancelled.
  Next next() const { return Next(shared_); }

 private:
  struct Shared {
    explicit Shared(bool newestOnly) : keepsNewestOnly(newestOnly) {}

    const bool keepsNewestOnly;
    std::mutex mutex;
    std::deque<T> values;
    bool isFinished = false;
    std::optional<Continuation> reader;

    void continueReader() {
      if (reader) std::exchange(reader, std::nullopt)->resumeLater();
    }
  };

  explicit Stream(bool newestOnly) : shared_(std::make_shared<Shared>(newestOnly)) {}
  std::shared_ptr<Shared> shared_;
};

template <class T>
class Stream<T>::Next {
 public:
  explicit Next(std::shared_ptr<Shared> shared) : shared_(std::move(shared)) {}

  bool await_ready() const { return false; }

  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> coroutine) {
    std::unique_lock lock(shared_->mutex);
    if (!shared_->values.empty() || shared_->isFinished) return false;
    shared_->reader.emplace(coroutine);
    lock.unlock();
    onCancel_.emplace([shared = shared_] {
      const std::lock_guard relock(shared->mutex);
      shared->continueReader();
    });
    return true;
  }

  std::optional<T> await_resume() {
    onCancel_.reset();
    const auto& cancellation = Cancellation::current();
    const std::lock_guard lock(shared_->mutex);
    if ((cancellation && cancellation->isRequested()) || shared_->values.empty()) return std::nullopt;
    std::optional<T> value(std::move(shared_->values.front()));
    shared_->values.pop_front();
    return value;
  }

 private:
  std::shared_ptr<Shared> shared_;
  std::optional<OnCancel> onCancel_;
};
