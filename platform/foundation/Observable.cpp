#include "foundation/Observable.h"

#include <atomic>
#include <map>
#include <vector>

#include "foundation/MainQueue.h"

struct Observable::Observers {
  std::atomic<bool> isNoticeOnItsWay = false;
  std::uint64_t lastNumber = 0;
  std::map<std::uint64_t, std::shared_ptr<const std::function<void()>>> handlers;

  void notify() {
    isNoticeOnItsWay = false;
    std::vector<std::uint64_t> numbers;
    for (const auto& [number, handler] : handlers) numbers.push_back(number);
    for (const std::uint64_t number : numbers) {
      const auto found = handlers.find(number);
      if (found == handlers.end()) continue;  // A handler before it ended this observation.
      const auto handler = found->second;
      (*handler)();
    }
  }
};

Observable::Observable() : observers_(std::make_shared<Observers>()) {}

Observable::~Observable() {
  // The handlers of published members refer to them.
  observers_->handlers.clear();
}

Observation Observable::observe(std::function<void()> handler) const {
  const std::uint64_t number = ++observers_->lastNumber;
  observers_->handlers.emplace(number, std::make_shared<const std::function<void()>>(std::move(handler)));
  return Observation([observers = std::weak_ptr(observers_), number] {
    const auto alive = observers.lock();
    if (!alive) return;
    // The handler goes after it is out of the list: what it holds may end other observations.
    const auto ended = alive->handlers.extract(number);
  });
}

void Observable::changed() const {
  if (observers_->isNoticeOnItsWay.exchange(true)) return;
  MainQueue::post([observers = std::weak_ptr(observers_)] {
    if (const auto alive = observers.lock()) alive->notify();
  });
}
