#include "views/tree/Interaction.h"

#include <Qt>
#include <algorithm>

#include "views/tree/FocusRing.h"
#include "views/tree/Semantics.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

Node* findIn(Node& node, Point position, const std::function<bool(Node&)>& isWanted) {
  const Element& element = node.element();
  if (!node.isShown() || element.hides() || element.ignoresPointer()) return nullptr;
  if (element.clips() && !node.bounds().contains(position)) return nullptr;
  for (auto child = node.children().rbegin(); child != node.children().rend(); ++child) {
    if (!*child) continue;
    if (Node* found = findIn(**child, position, isWanted)) return found;
  }
  return node.bounds().contains(position) && node.clip().contains(position) && isWanted(node) ? &node
                                                                                              : nullptr;
}

/// In the order of Tab, those that are disabled included.
void collectControls(Node& node, std::vector<Node*>& controls) {
  if (!node.isShown() || node.element().hides()) return;
  if (node.element().takesFocus(node)) controls.push_back(&node);
  for (const auto& child : node.children()) {
    if (child) collectControls(*child, controls);
  }
}

bool isUsable(const Node* node) {
  return isEnabled(*node);
}

Node* firstUsable(const std::vector<Node*>& controls) {
  const auto found = std::ranges::find_if(controls, isUsable);
  return found == controls.end() ? nullptr : *found;
}

bool isInside(const Node* node, const Node& ancestor) {
  for (; node; node = node->parent()) {
    if (node == &ancestor) return true;
  }
  return false;
}

Node* findShortcut(Node& node, const KeyEvent& event) {
  if (!node.isShown() || node.element().hides()) return nullptr;
  if (node.element().answers(event) && isEnabled(node)) return &node;
  for (const auto& child : node.children()) {
    if (!child) continue;
    if (Node* found = findShortcut(*child, event)) return found;
  }
  return nullptr;
}

/// The first view that the key scrolls, wherever the focus is.
bool scrollIn(Node& node, const KeyEvent& event) {
  if (!node.isShown() || node.element().hides()) return false;
  if (node.element().scrollsByKey() && node.element().key(node, event)) return true;
  return std::ranges::any_of(node.children(),
                             [&](const auto& child) { return child && scrollIn(*child, event); });
}

/// The view around a control in which Tab stops once, if there is one.
Node* tabStopAround(const Node& control) {
  Node* outer = control.parent();
  while (outer && !outer->element().isOneTabStop()) outer = outer->parent();
  return outer;
}

/// The control that people have chosen in the view, if that can be said.
const Node* chosenIn(const std::vector<Semantics>& elements) {
  for (const Semantics& element : elements) {
    if (element.isSelected || element.isOn.value_or(false)) return element.node;
    if (const Node* chosen = chosenIn(element.children)) return chosen;
  }
  return nullptr;
}

/// Where Tab stops once, people begin at what is chosen there.
Node& entranceAt(Node& control) {
  Node* stop = tabStopAround(control);
  if (!stop) return control;
  const std::vector<Node*> controls = Interaction::focusOrderIn(*stop);
  const auto chosen = std::ranges::find(controls, chosenIn(semanticsOf(*stop)));
  return chosen == controls.end() ? control : **chosen;
}

bool swallowsIn(const Node& node, const KeyEvent& event) {
  if (!node.isShown()) return false;
  return node.element().swallows(event) || std::ranges::any_of(node.children(), [&](const auto& child) {
           return child && swallowsIn(*child, event);
         });
}

std::string nameOf(Node& control) {
  return joinedLabels(semanticsOf(control));
}

std::string titleIn(const std::string& name) {
  return name.substr(0, name.find(", "));
}

template <class Matches>
Node* onlyOne(const std::vector<Node*>& controls, Matches matches) {
  Node* found = nullptr;
  for (Node* control : controls) {
    if (!isUsable(control) || !matches(nameOf(*control))) continue;
    if (found) return nullptr;
    found = control;
  }
  return found;
}

Node* onlyOneNamed(const std::string& name, const std::vector<Node*>& controls) {
  return onlyOne(controls, [&](const std::string& other) { return other == name; });
}

Node* onlyOneTitled(const std::string& title, const std::vector<Node*>& controls) {
  return onlyOne(controls, [&](const std::string& name) { return titleIn(name) == title; });
}

/// What a control says first. Behind that stand sizes, numbers and what it's for, which change.
std::string titleOf(Node& control) {
  return titleIn(nameOf(control));
}

bool isReturn(const KeyEvent& event) {
  return event.key == Qt::Key_Return || event.key == Qt::Key_Enter;
}

bool pressFirst(Node& node) {
  if (!node.isShown()) return false;
  if (node.element().press(node)) return true;
  return std::ranges::any_of(node.children(), [](const auto& child) { return child && pressFirst(*child); });
}

}  // namespace

bool isEnabled(const Node& node) {
  return node.value(Environment::isEnabled);
}

Node& Interaction::reachable() const {
  return tree_.modal() ? *tree_.modal() : tree_.root();
}

bool Interaction::reaches(const Node& node) const {
  return isInside(&node, reachable());
}

Node* Interaction::find(Point position, const std::function<bool(Node&)>& isWanted) const {
  return findIn(reachable(), position, isWanted);
}

Node* Interaction::targetOf(const Press& press) const {
  if (press.key.key == 0) {
    return find(press.position,
                [&](const Node& node) { return node.element().takesPointer(node, press.position); });
  }
  Node* holder = findShortcut(reachable(), press.key);
  const bool isForFocus = focused_ && showsFocus_ && isReturn(press.key);
  return holder && !isForFocus ? holder : focused_;
}

Node* Interaction::meantBy(const Press& press) {
  Node* target = targetOf(press);
  return haste_.isMeant(press, target) ? target : nullptr;
}

Node* Interaction::withTooltip(Point position) const {
  return find(position, [](Node& node) { return node.element().tooltip() != nullptr; });
}

void Interaction::pointerMoved(Point position) {
  pointer_ = position;
  if (pressed_) {
    const bool isInside = pressed_->bounds().contains(position);
    pressed_->element().pointer(*pressed_, {PointerEvent::Kind::move, position, isInside});
    return;
  }
  std::vector<Node*> under;
  Node* front = find(position, [&](Node& node) {
    return node.element().takesPointer(node, position) || node.element().wantsHover();
  });
  for (Node* node = front; node; node = node->parent()) {
    if (node->element().wantsHover() && node->bounds().contains(position)) under.push_back(node);
  }
  hoverOnly(under);
}

void Interaction::pointerLeft() {
  pointer_.reset();
  if (!pressed_) hoverOnly({});
}

void Interaction::hoverOnly(const std::vector<Node*>& nodes) {
  const std::vector<Node*> former = std::exchange(hovered_, nodes);
  for (Node* node : former) {
    if (std::ranges::find(nodes, node) == nodes.end()) node->element().hover(*node, false);
  }
  for (Node* node : nodes) {
    if (std::ranges::find(former, node) == former.end()) node->element().hover(*node, true);
  }
}

void Interaction::pointerPressed(const Press& press, int clicks, int modifiers) {
  showFocus(false);
  pointerMoved(press.position);
  pressed_ = meantBy(press);
  if (!pressed_) return;
  pressed_->element().pointer(*pressed_, {PointerEvent::Kind::down, press.position, true, clicks, modifiers});
}

void Interaction::pointerReleased(const Press& press) {
  if (Node* node = std::exchange(pressed_, nullptr)) {
    // Something may have come up over it meanwhile.
    node->element().pointer(*node, {PointerEvent::Kind::up, press.position, targetOf(press) == node});
  }
  if (pointer_) pointerMoved(press.position);
}

void Interaction::fingerPressed(const Press& press) {
  pressed_ = meantBy(press);
  if (pressed_) pressed_->element().touched(*pressed_, true);
}

void Interaction::fingerMovedOn() {
  if (Node* node = std::exchange(pressed_, nullptr)) node->element().touched(*node, false);
}

void Interaction::fingerLifted(const Press& press) {
  Node* node = pressed_;
  fingerMovedOn();
  if (!node || targetOf(press) != node) return;
  showFocus(false);
  pressed_ = node;
  node->element().pointer(*node, {PointerEvent::Kind::down, press.position, true});
  if (!std::exchange(pressed_, nullptr)) return;  // It has gone with that.
  node->element().pointer(*node, {PointerEvent::Kind::up, press.position, true});
}

bool Interaction::scroll(Point position, Point distance) {
  return find(position, [&](Node& node) { return node.element().scroll(node, distance); });
}

bool Interaction::swallows(const KeyEvent& event) const {
  return swallowsIn(tree_.root(), event);
}

bool Interaction::key(const Press& press) {
  KeyEvent event = press.key;
  // Who holds a key down presses it once.
  event.isRepeat |= !haste_.isMeant(press, targetOf(press));
  // After a click nobody sees the focus, so Return does what the page is for.
  if (isReturn(event) && !showsFocus_ && pressShortcut(event)) return true;
  showFocus(true);
  for (Node* node = focused_; node; node = node->parent()) {
    if (node->element().key(*node, event)) return true;
    if (node == &reachable()) break;  // What lies behind a panel gets no keys.
  }
  if (event.key == Qt::Key_Tab || event.key == Qt::Key_Backtab) {
    moveFocus(event.key == Qt::Key_Tab && !(event.modifiers & Qt::ShiftModifier));
    return true;
  }
  return pressShortcut(event) || scrollIn(reachable(), event);
}

bool Interaction::pressShortcut(const KeyEvent& event) {
  Node* holder = findShortcut(reachable(), event);
  if (!holder) return false;
  return event.isRepeat || pressFirst(*holder);
}

void Interaction::focus(Node* node) {
  places_.back().focused = node ? node->number() : 0;
  if (node == focused_) return;
  Node* former = std::exchange(focused_, node);
  for (Node* left = former; left; left = left->parent()) {
    if (!isInside(node, *left)) left->element().focus(*left, false);
  }
  for (Node* entered = node; entered; entered = entered->parent()) {
    if (!isInside(former, *entered)) entered->element().focus(*entered, true);
  }
}

void Interaction::showFocus(bool isShown) {
  if (std::exchange(showsFocus_, isShown) == isShown || !focused_) return;
  focused_->lookChanged();
  for (Node* outer = focused_; outer; outer = outer->parent()) outer->element().focusIsSeen(*outer);
}

void Interaction::goTo(Node& node) {
  focus(&node);
  tree_.reveal(node);
}

void Interaction::begin() {
  if (focused_) return;
  showsFocus_ = false;  // Nobody has used the keyboard yet.
  focus(beginningOf(reachable()));
}

void Interaction::moveFocus(bool isForward) {
  haste_.isOver();
  showFocus(true);
  std::vector<Node*> order = controls();
  if (!isForward) std::ranges::reverse(order);
  // What comes after the present one is first.
  const auto present = std::ranges::find(order, focused_);
  if (present != order.end()) std::ranges::rotate(order, present + 1);
  const Node* stop = focused_ ? tabStopAround(*focused_) : nullptr;
  const auto next = std::ranges::find_if(order, [&](const Node* control) {
    return isUsable(control) && (!stop || tabStopAround(*control) != stop);
  });
  if (next != order.end()) goTo(entranceAt(**next));
}

std::vector<Node*> Interaction::controls() const {
  std::vector<Node*> controls;
  collectControls(reachable(), controls);
  return controls;
}

std::vector<Node*> Interaction::focusOrder() const {
  return focusOrderIn(reachable());
}

std::vector<Node*> Interaction::focusOrderIn(Node& node) {
  std::vector<Node*> order;
  collectControls(node, order);
  std::erase_if(order, std::not_fn(isUsable));
  return order;
}

Node* Interaction::firstFocusable(Node& node) {
  const std::vector<Node*> order = focusOrderIn(node);
  return order.empty() ? nullptr : order.front();
}

void Interaction::isLeaving(const Node& node) {
  if (focused_ == &node) {
    focused_ = nullptr;
    bereft_ = node.parent();
  } else if (bereft_ == &node) {
    bereft_ = node.parent();
  }
  if (pressed_ == &node) pressed_ = nullptr;
  std::erase(hovered_, &node);
}

/// Where people type, else what Return presses, else what Escape presses, else the first control. So a second
/// Return doesn't do what the first one asked about, unless the panel says that it may.
Node* Interaction::beginningOf(Node& panel) const {
  for (Node* control : focusOrder()) {
    if (control->element().takesText()) return control;
  }
  for (const int key : {Qt::Key_Return, Qt::Key_Escape}) {
    Node* holder = findShortcut(panel, {.key = key});
    Node* button = holder ? firstFocusable(*holder) : nullptr;
    if (button) return button;
  }
  return firstFocusable(panel);
}

/// The control from which people went to the page that has gone now.
Node* Interaction::returnedOf(Place& place, const std::vector<Node*>& controls) {
  for (auto left = place.left.end(); left != place.left.begin();) {
    const std::string& name = *--left;
    Node* control = onlyOneNamed(name, controls);
    const std::string title = titleIn(name);
    if (!control && title != name) control = onlyOneTitled(title, controls);
    if (!control) continue;
    place.left.erase(left, place.left.end());
    return control;
  }
  return nullptr;
}

/// What a page says is to have the focus next. One that is off keeps it, too, until what it waits for is
/// over.
Node* Interaction::heirOf(const std::vector<Node*>& controls) {
  std::vector<Node*> heirs = controls;
  std::erase_if(heirs, [](const Node* control) { return !control->value(inheritsFocusKey); });
  Node* usable = firstUsable(heirs);
  return usable || heirs.empty() ? usable : heirs.front();
}

/// The control that had the focus. If it has gone, what stands in its place now: the first one behind those
/// that were before it.
Node* Interaction::remainingOf(Place& place, const std::vector<Node*>& controls) {
  const auto present = std::ranges::find(controls, place.focused, &Node::number);
  if (present != controls.end()) return *present;
  auto before = std::ranges::find(place.controls, place.focused);
  if (before == place.controls.end()) return nullptr;  // Nothing, or a text that was only clicked.
  Node* heir = heirOf(controls);
  // Where work begins or has ended by itself, nobody is on a way back.
  const bool isWork = heir && (place.isOff || !isUsable(heir));
  Node* returned = isWork ? nullptr : returnedOf(place, controls);
  constexpr size_t mostRemembered = 8;
  if (place.left.size() == mostRemembered) place.left.erase(place.left.begin());
  // Also on a way back, which can't be told from one to a page where people have been before.
  if (!place.name.empty()) place.left.push_back(place.name);
  if (returned) return returned;
  if (heir) return heir;
  for (std::ptrdiff_t way = 1; before != place.controls.begin(); ++way) {
    const auto stays = std::ranges::find(controls, *--before, &Node::number);
    if (stays == controls.end()) continue;
    // Who does the same to one row after the other stays with the same button in the next one.
    Node* alike = way < controls.end() - stays ? stays[way] : nullptr;
    if (alike && isUsable(alike) && titleOf(*alike) == titleIn(place.name)) return alike;
    const auto next = std::find_if(stays + 1, controls.end(), isUsable);
    if (next != controls.end()) return *next;
    if (isUsable(*stays)) return *stays;
  }
  return firstUsable(controls);
}

void Interaction::treeChanged() {
  if (!tree_.root().isShown()) return;  // All is as it was when the window comes back.
  Node* panel = tree_.modal();
  const auto known = std::ranges::find(places_, panel ? panel->number() : 0, &Place::panel);
  const bool hasComeUp = known == places_.end();
  // A page that was covered from the start begins as a panel does.
  const bool isFirstSeen = !hasComeUp && known + 1 != places_.end() && known->controls.empty();
  if (hasComeUp)
    places_.push_back({.panel = panel->number()});
  else
    places_.erase(known + 1, places_.end());

  const std::vector<Node*> controls = this->controls();
  Place& place = places_.back();
  if (hasComeUp || isFirstSeen) {
    focus(beginningOf(reachable()));
  } else if (!focused_ || !focused_->isShown() || !reaches(*focused_)) {
    // What is there without being shown may stand in another arrangement now, such as below its text.
    Node* twin = focused_ ? onlyOneNamed(place.name, controls) : nullptr;
    focus(twin ? twin : remainingOf(place, controls));
    if (focused_ && showsFocus_) tree_.reveal(*focused_);
  } else if (!place.left.empty()) {
    // Who has come back to a page on another way is not to be led there once more.
    std::vector<Node*> fresh = controls;
    std::erase_if(fresh, [&](const Node* control) {
      return std::ranges::find(place.controls, control->number()) != place.controls.end();
    });
    returnedOf(place, fresh);
  }
  place.name = focused_ ? nameOf(*focused_) : "";
  place.isOff = focused_ && !isUsable(focused_);
  place.controls.clear();
  for (const Node* control : controls) place.controls.push_back(control->number());

  for (Node* outer = std::exchange(bereft_, nullptr); outer; outer = outer->parent()) {
    if (!isInside(focused_, *outer)) outer->element().focus(*outer, false);
  }
  if (pointer_ && !pressed_) pointerMoved(*pointer_);
}

}  // namespace views
