#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "foundation/Stream.h"

/// Keeps an observer listening. When it goes, the observer hears nothing more.
class [[nodiscard]] Observation {
 public:
  Observation() = default;
  explicit Observation(std::function<void()> stop) : stop_(std::move(stop)) {}
  Observation(Observation&& other) noexcept : stop_(std::exchange(other.stop_, nullptr)) {}
  Observation& operator=(Observation&& other) noexcept {
    std::swap(stop_, other.stop_);
    return *this;
  }
  ~Observation() {
    if (stop_) stop_();
  }

 private:
  std::function<void()> stop_;
};

/// An object that others watch, such as a model behind a window:
///
///     class SessionModel : public Observable {
///      public:
///       Published<Phase> phase{this, Phase::idle};
///       Published<std::set<std::string>> selectedIds{this};
///     };
///
///     phase = Phase::scanning;                     // A setter calls nobody.
///     selectedIds.edit().insert(id);
///     if (*model->phase == Phase::ready) ...
///
/// Observers hear of all changes of one turn of the main queue together, in a later turn, and find
/// the object as it is then. All of this belongs to the main thread, `changed` excepted.
class Observable {
 public:
  Observable();
  Observable(const Observable&) = delete;
  Observable& operator=(const Observable&) = delete;

  /// Calls `handler` after changes, for as long as the result and this object live.
  Observation observe(std::function<void()> handler) const;

  /// Tells the observers in a later turn. `Published` members do this by themselves. From any thread.
  void changed() const;

 protected:
  ~Observable();

 private:
  struct Observers;
  std::shared_ptr<Observers> observers_;
};

/// The values of a published property, for a task:
///
///     auto phases = model->phase.values();
///     while (auto phase = co_await phases.next())
///       if (*phase != Phase::scanning) break;
///
/// The task goes on only after the code that made the change has finished. The values end with the
/// object, or when the task is cancelled.
template <class T>
class PublishedValues {
 public:
  PublishedValues(Stream<T> stream, Observation observation)
      : stream_(std::move(stream)), observation_(std::move(observation)) {}

  typename Stream<T>::Next next() const { return stream_.next(); }

 private:
  Stream<T> stream_;
  Observation observation_;
};

/// A property whose changes its object makes known.
template <class T>
class Published {
 public:
  explicit Published(const Observable* owner, T value = {}) : owner_(owner), value_(std::move(value)) {}
  Published(const Published&) = delete;

  const T& operator*() const { return value_; }
  const T* operator->() const { return &value_; }

  Published& operator=(T value) {
    edit() = std::move(value);
    return *this;
  }
  /// For a change in place. The reference is good for this one statement.
  T& edit() {
    ++revision_;
    owner_->changed();
    return value_;
  }

  /// Calls `handler` with the values before and after the changes of a turn.
  Observation observe(std::function<void(const T& before, const T& after)> handler) const {
    return owner_->observe([this, handler = std::move(handler), seen = revision_, before = value_]() mutable {
      if (std::exchange(seen, revision_) == revision_) return;
      const T last = std::exchange(before, value_);
      handler(last, before);
    });
  }

  /// The value of now, then that after each turn with a change.
  PublishedValues<T> values() const {
    const auto stream = Stream<T>::ofAll();
    stream.send(value_);
    // Goes with the handler, be it with this object or with the reader.
    const std::shared_ptr<void> end(nullptr, [stream](void*) { stream.finish(); });
    return {stream, observe([stream, end](const T&, const T& value) { stream.send(value); })};
  }

 private:
  const Observable* owner_;
  T value_;
  std::uint64_t revision_ = 0;
};
