/*
 * Connects a running body with its node: state and environment values are read from there, and
 * whatever should make the body run again is stored there as a `Renewal`. Each new context drops
 * the previous renewal, so a body has to observe and set its alarm on every run.
 */
#include "views/ViewContext.h"

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "foundation/Clock.h"
#include "foundation/MainQueue.h"
#include "foundation/Observable.h"
#include "views/tree/Node.h"

namespace {

/// What makes a body run again. The next run asks anew.
struct Renewal {
  std::vector<Observation> observations;
  std::optional<Clock::Alarm> alarm;

  ~Renewal() {
    if (alarm) Clock::cancel(*alarm);
  }
};

}  // namespace

void views::checkStatePlace(const std::source_location& first, const std::source_location& now) {
  // The same place asking again is the usual case, a body that runs anew.
  if (first.line() == now.line() && first.column() == now.column()) return;
  if (std::string_view(first.function_name()) != now.function_name()) return;
  throw std::logic_error(std::string(now.file_name()) + ":" + std::to_string(now.line())
                         + ": This is the same state as in line " + std::to_string(first.line())
                         + ". Make one struct of both.");
}

ViewContext::ViewContext(views::Node& node) : node_(node) {
  // Destroying the old renewal also cancels its pending alarm.
  if (node.existingData<Renewal>()) node.slot(typeid(Renewal)).reset();
}

const void* ViewContext::environmentValue(const void* key) const {
  return node_.values()->find(key);
}
std::shared_ptr<void>& ViewContext::stateSlot(const std::type_info& type) {
  return node_.slot(type);
}
std::function<void()> ViewContext::redraw() const {
  return node_.rebuilder();
}

void ViewContext::observe(const Observable& model) {
  node_.data<Renewal>().observations.push_back(model.observe(redraw()));
}

void ViewContext::redrawAfter(double seconds) {
  auto& alarm = node_.data<Renewal>().alarm;
  // One alarm per node: the latest call replaces an earlier one.
  if (alarm) Clock::cancel(*alarm);
  alarm = Clock::callAfter(seconds, [redraw = redraw()] { MainQueue::post(redraw); });
}
