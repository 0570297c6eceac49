#include "views/Events.h"

#include "foundation/Observable.h"
#include "foundation/Task.h"
#include "views/tree/Node.h"
#include "views/tree/Semantics.h"

namespace views {

namespace {

/// An action may take away the very element that holds it.
template <class... Arguments>
void callCopy(std::function<void(Arguments...)> action, std::type_identity_t<Arguments>... arguments) {
  action(arguments...);
}

class Following : public TransparentWrapper {
 public:
  using TransparentWrapper::TransparentWrapper;
  bool followsLife() const override { return true; }
};

class OnAppear final : public Following {
 public:
  OnAppear(View content, std::function<void()> action)
      : Following(std::move(content)), action_(std::move(action)) {}
  void appeared(Node&) const override { callCopy(action_); }

 private:
  std::function<void()> action_;
};

class OnDisappear final : public Following {
 public:
  OnDisappear(View content, std::function<void()> action)
      : Following(std::move(content)), action_(std::move(action)) {}
  std::function<void()> farewell(Node&) const override { return action_; }

 private:
  std::function<void()> action_;
};

class OnEvent final : public Following {
 public:
  OnEvent(View content, const Observable& source, std::function<void()> action)
      : Following(std::move(content)), source_(source), action_(std::move(action)) {}

  void appeared(Node& node) const override {
    const auto listening = std::make_shared<Listening>();
    listening->action = action_;
    listening->observation = source_.observe([weak = std::weak_ptr(listening)] {
      if (const auto still = weak.lock()) callCopy(still->action);
    });
    node.data<std::shared_ptr<Listening>>() = listening;
  }
  void painted(Node& node) const override { node.data<std::shared_ptr<Listening>>()->action = action_; }
  std::function<void()> farewell(Node& node) const override {
    return [listening = node.data<std::shared_ptr<Listening>>()] { listening->observation = {}; };
  }

 private:
  struct Listening {
    std::function<void()> action;
    Observation observation;
  };
  const Observable& source_;
  std::function<void()> action_;
};

class OnChange final : public Following {
 public:
  using Action = std::function<void(const AnyValue&, const AnyValue&)>;
  OnChange(View content, AnyValue value, Action action)
      : Following(std::move(content)), value_(std::move(value)), action_(std::move(action)) {}

  void appeared(Node& node) const override { node.data<Seen>().value = value_; }
  void painted(Node& node) const override {
    const AnyValue now = value_;
    const auto before = std::exchange(node.data<Seen>().value, now);
    if (before && *before != now) callCopy(action_, *before, now);
  }

 private:
  struct Seen {
    std::optional<AnyValue> value;
  };
  AnyValue value_;
  Action action_;
};

class TaskHolder final : public Following {
 public:
  TaskHolder(View content, AnyValue key, std::function<Task()> start)
      : Following(std::move(content)), key_(std::move(key)), start_(std::move(start)) {}

  void appeared(Node& node) const override { restart(node); }
  void painted(Node& node) const override {
    if (node.data<Running>().key != key_) restart(node);
  }
  std::function<void()> farewell(Node& node) const override {
    return [task = node.data<Running>().task] { task.cancel(); };
  }

 private:
  struct Running {
    std::optional<AnyValue> key;
    Task task;
  };
  void restart(Node& node) const {
    Running& running = node.data<Running>();
    running.task.cancel();
    running = {key_, start_()};
  }

  AnyValue key_;
  std::function<Task()> start_;
};

class HoverArea final : public Wrapper {
 public:
  HoverArea(View content, std::function<void(bool)> action)
      : Wrapper(std::move(content)), action_(std::move(action)) {}
  Difference differenceFrom(const Element&) const override { return Difference::none; }
  bool wantsHover() const override { return true; }
  void hover(Node&, bool isInside) const override { callCopy(action_, isInside); }

 private:
  std::function<void(bool)> action_;
};

class WithTooltip final : public Wrapper {
 public:
  WithTooltip(View content, std::string text) : Wrapper(std::move(content)), text_(std::move(text)) {}
  Difference differenceFrom(const Element&) const override { return Difference::none; }
  const std::string* tooltip() const override { return text_.empty() ? nullptr : &text_; }
  /// Readers hear it, too, unless the view says the same already.
  void describe(Node&, std::vector<Semantics>& elements) const override {
    if (elements.size() != 1 || !elements[0].hint.empty()) return;
    if (elements[0].label.find(text_) == std::string::npos && elements[0].value != text_)
      elements[0].hint = text_;
  }

 private:
  std::string text_;
};

class ClickShield final : public Wrapper {
 public:
  using Wrapper::Wrapper;
  Difference differenceFrom(const Element&) const override { return Difference::none; }
  bool takesPointer(const Node&, Point) const override { return true; }
};

class ClickThrough final : public TransparentWrapper {
 public:
  using TransparentWrapper::TransparentWrapper;
  bool ignoresPointer() const override { return true; }
};

}  // namespace

Modifier onChangeOf(AnyValue value, std::function<void(const AnyValue&, const AnyValue&)> action) {
  return [=](View view) { return make<OnChange>(std::move(view), value, action); };
}

Modifier taskFor(AnyValue key, std::function<Task()> start) {
  return [=](View view) { return make<TaskHolder>(std::move(view), key, start); };
}

}  // namespace views

Modifier onAppear(std::function<void()> action) {
  return [=](View view) { return views::make<views::OnAppear>(std::move(view), action); };
}

Modifier onDisappear(std::function<void()> action) {
  return [=](View view) { return views::make<views::OnDisappear>(std::move(view), action); };
}

Modifier onEvent(const Observable& source, std::function<void()> action) {
  return [=, &source](View view) { return views::make<views::OnEvent>(std::move(view), source, action); };
}

Modifier task(std::function<Task()> start) {
  return views::taskFor(views::AnyValue::of(0), std::move(start));
}

Modifier onHover(std::function<void(bool)> action) {
  return [=](View view) { return views::make<views::HoverArea>(std::move(view), action); };
}

Modifier tooltip(std::string text) {
  return [=](View view) { return views::make<views::WithTooltip>(std::move(view), text); };
}

Modifier blocksClicks() {
  return [](View view) { return views::make<views::ClickShield>(std::move(view)); };
}

Modifier ignoresClicks() {
  return [](View view) { return views::make<views::ClickThrough>(std::move(view)); };
}
