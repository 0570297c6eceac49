#include "views/tree/ViewTree.h"

#include <algorithm>

#include "views/tree/Painting.h"

namespace views {

namespace {

/// Shows what a window is given in its middle.
class Root final : public Wrapper {
 public:
  using Wrapper::Wrapper;

  bool isThere(Node&) const override { return true; }
  Difference differenceFrom(const Element&) const override { return Difference::none; }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    Arrangement arrangement = Wrapper::arrange(node, proposal);
    const Size room = {proposal.width.value_or(arrangement.size.width),
                       proposal.height.value_or(arrangement.size.height)};
    for (Placement& placement : arrangement.children) {
      placement.area = Rect::at({}, room);
      placement.alignment = Alignment::center;
    }
    return arrangement;
  }
};

/// The animation asked for by the change that is being made.
std::optional<Animation>& wantedAnimation() {
  static std::optional<Animation> animation;
  return animation;
}

size_t hashOfPlaces(const std::vector<Node*>& nodes) {
  size_t hash = 0;
  for (const Node* node : nodes) {
    const Rect place = node->isShown() ? node->bounds() : Rect();
    for (const double length : {place.x, place.y, place.width, place.height}) {
      hash = hash * 31 + std::hash<double>{}(length);
    }
  }
  return hash;
}

bool isInSleepingRow(const Node* node) {
  while (node && !node->isAsleep()) node = node->parent();
  return node;
}

int depth(const Node* node) {
  int depth = 0;
  for (; node; node = node->parent()) ++depth;
  return depth;
}

}  // namespace

ViewTree::Animating::Animating(ViewTree& tree, std::optional<Animation> animation)
    : tree_(tree), outer_(tree.animation_) {
  if (animation && !tree.values_->get(Environment::reducesMotion)) tree_.animation_ = animation;
}

ViewTree::ViewTree(std::function<void()> wake, QWidget* surface)
    : wake_(std::move(wake)), surface_(surface), root_(std::make_unique<Node>(*this, nullptr)) {
  show(View());
}

ViewTree::~ViewTree() {
  root_.reset();
  for (const auto& farewell : farewells_) farewell();
}

void ViewTree::show(View root) {
  if (root_->update(std::make_shared<const Root>(std::move(root)), values_)) needsLayout_ = true;
  changed();
}

void ViewTree::setValues(std::shared_ptr<const Values> values) {
  values_ = std::move(values);
  const auto element = root_->element_;
  if (root_->update(element, values_)) needsLayout_ = true;
  changed();
}

void ViewTree::resize(Size size) {
  if (size == size_) return;
  size_ = size;
  root_->placementChanged();
}

void ViewTree::setShown(bool isShown) {
  if (std::exchange(isShown_, isShown) != isShown) changed();
}

void ViewTree::reveal(Node& node) {
  for (Node* outer = node.parent(); outer; outer = outer->parent())
    outer->element().reveal(*outer, node.bounds());
}

void ViewTree::followVisiblePart(Node& lazy) {
  if (std::ranges::find(lazy_, &lazy) == lazy_.end()) lazy_.push_back(&lazy);
}

void ViewTree::visiblePartChanged(const Node& scrolling) {
  for (Node* lazy : lazy_) {
    for (const Node* outer = lazy; outer; outer = outer->parent()) {
      if (outer == &scrolling) lazy->placementChanged();
    }
  }
}

void ViewTree::addPresenter(Node& node) {
  if (std::ranges::find(presenters_, &node) == presenters_.end()) presenters_.push_back(&node);
}

Size ViewTree::sizeFor(const ProposedSize& proposal) {
  rebuildWaiting();
  return root_->answer(proposal).size;
}

void ViewTree::changed() {
  needsLayout_ = true;
  if (!std::exchange(isWaking_, true)) wake_();
}

void ViewTree::mustRebuild(Node& node) {
  if (node.needsRebuild_ && (!wantedAnimation() || isInSleepingRow(&node))) return;
  node.needsRebuild_ = true;
  waiting_.push_back({node.life(), depth(&node), wantedAnimation()});
  changed();
}

void ViewTree::rebuildAwakened() {
  if (asleep_.empty()) return;
  for (Waiting& waiting : std::exchange(asleep_, {})) waiting_.push_back({waiting.node, waiting.depth, {}});
  changed();
}

void ViewTree::isLeaving(Node& node) {
  interaction_.isLeaving(node);
  if (modal_ == &node) modal_ = nullptr;
  std::erase(lazy_, &node);
  std::erase(presenters_, &node);
  std::ranges::replace(toCheck_, &node, nullptr);
  if (!node.ownPaint_.isEmpty()) left_.push_back(node.ownPaint_);
  if (!node.element_ || !node.element_->followsLife()) return;
  std::ranges::replace(following_, &node, nullptr);
  std::ranges::replace(toCall_, &node, nullptr);
  sayFarewell(node);
}

void ViewTree::sayFarewell(Node& node) {
  if (!std::exchange(node.hasAppeared_, false)) return;
  if (auto farewell = node.element().farewell(node)) farewells_.push_back(std::move(farewell));
}

std::vector<Rect> ViewTree::update() {
  // A body that always asks for another one must not stop the window.
  constexpr int mostPasses = 8;
  for (int pass = 0; pass < mostPasses && needsLayout_; ++pass) {
    const Animating animating(*this, rebuildWaiting());
    needsLayout_ = !waiting_.empty();
    placeEverything();
  }
  ++turn_;
  isMoving_ = false;
  following_.clear();
  modal_ = nullptr;
  std::vector<Rect> changes = std::exchange(left_, {});
  const Surroundings window = {{}, Rect::at({}, size_), isShown_};
  survey(*root_, window, changes);
  for (Node* presenter : presenters_) {
    for (const auto& child : presenter->children_) {
      if (!child || !child->isPresented_) continue;
      survey(*child, {{}, window.clip, presenter->isShown_}, changes);
    }
  }
  interaction_.treeChanged();
  isWaking_ = false;
  if (needsLayout_) changed();
  return changes;
}

void ViewTree::placeEverything() {
  visibleArea = Rect::at({}, size_);
  root_->place(visibleArea, size_);
  for (Node* presenter : presenters_) presenter->placePresented(size_);
  for (Node* node : std::exchange(toCheck_, {})) {
    if (node) node->element().placed(*node);
  }
}

/// Says how the changes want to be animated.
std::optional<Animation> ViewTree::rebuildWaiting() {
  // From the root down, since an ancestor may rebuild those below it.
  std::ranges::stable_sort(waiting_, {}, &Waiting::depth);
  std::optional<Animation> animation;
  const size_t count = waiting_.size();
  for (size_t index = 0; index < count; ++index) {
    const Waiting next = waiting_[index];
    if (next.animation) animation = next.animation;
    const auto node = next.node.lock();
    if (!node || !(*node)->needsRebuild_) continue;
    if (isInSleepingRow(*node)) {
      asleep_.push_back(next);
      continue;
    }
    const Animating animating(*this, next.animation);
    (*node)->rebuild();
  }
  waiting_.erase(waiting_.begin(), waiting_.begin() + static_cast<std::ptrdiff_t>(count));
  return animation;
}

/// Finds out where everything stands in the window, what has to be painted again, and who follows
/// its life. Returns the area that the view and those in it paint.
Rect ViewTree::survey(Node& node, const Surroundings& around, std::vector<Rect>& changes) {
  const Element& element = node.element();
  const bool wasShown = node.isShown_;
  const Rect formerBounds = node.bounds_;
  Surroundings inside = around;
  if (!element.isTransparent()) {
    inside.isShown = around.isShown && node.isPlaced_;
    if (!inside.isShown && !wasShown) return {};
    node.bounds_ = node.presentedFrame().movedBy(around.origin);
    inside.origin = node.bounds_.origin();
    if (element.clips()) inside.clip = around.clip.intersected(node.bounds_);
    if (node.motion_ && node.motion_->isOver()) node.motion_.reset();
    if (node.motion_) isMoving_ = true;
  }
  node.clip_ = inside.clip;

  std::vector<Rect> changesInside;
  const bool transforms = element.transformsPainting();
  Rect area;
  Rect childBounds;
  bool isAnyShown = false;
  for (const auto& child : node.children_) {
    if (!child || child->isPresented_) continue;
    area = area.united(survey(*child, inside, transforms ? changesInside : changes));
    if (!child->isShown_) continue;
    isAnyShown = true;
    childBounds = childBounds.united(child->bounds_);
  }
  if (element.paintsAroundChildren()) {
    const size_t places = hashOfPlaces(node.boxes());
    if (std::exchange(node.childPlaces_, places) != places) node.needsPainting_ = true;
  }
  if (element.isTransparent()) node.bounds_ = childBounds;
  node.isShown_ = element.isTransparent() ? isAnyShown : inside.isShown;

  area = node.isShown_ ? element.paintedArea(node, node.bounds_, area).intersected(inside.clip) : Rect();
  // Of a view that reaches out of sight, another part may show although the area is the same.
  if (node.bounds_ != formerBounds) node.needsPainting_ = true;
  notePainting(node, area, !changesInside.empty(), changes);
  if (node.isShown_ && element.isModal()) modal_ = &node;
  if (element.followsLife()) {
    if (node.isShown_) {
      following_.push_back(&node);
    } else {
      sayFarewell(node);
    }
  }
  return area;
}

/// Adds what the view itself paints to the changes, where it was and where it is, if it has to be painted
/// again.
void ViewTree::notePainting(Node& node, const Rect& area, bool hasChangedInside, std::vector<Rect>& changes) {
  const Element& element = node.element();
  const bool transforms = element.transformsPainting();
  Rect own;
  if (node.isShown_ && transforms) own = area;
  if (node.isShown_ && !transforms && element.paints()) {
    own = element.paintedArea(node, node.bounds_, {}).intersected(node.clip_);
  }
  const bool isMoving = transforms && node.isShown_ && element.isMoving(node);
  isMoving_ |= isMoving;
  if (own != node.ownPaint_ || hasChangedInside || isMoving || (node.needsPainting_ && !own.isEmpty())) {
    changes.push_back(node.ownPaint_);
    changes.push_back(own);
  }
  node.ownPaint_ = own;
  node.paintedArea_ = area;
  node.needsPainting_ = false;
}

void ViewTree::paint(QPainter& painter, const Rect& area) const {
  Painting painting(painter, area);
  painting.paint(*root_);
  for (const Node* presenter : presenters_) {
    for (const auto& child : presenter->children_) {
      if (child && child->isPresented_) painting.paint(*child);
    }
  }
}

void ViewTree::afterPainting() {
  toCall_.insert(toCall_.end(), following_.begin(), following_.end());
  for (const auto& farewell : std::exchange(farewells_, {})) farewell();
  // A handler may open a dialog whose event loop updates and paints this very tree.
  while (!toCall_.empty()) {
    Node* node = toCall_.front();
    toCall_.pop_front();
    if (!node) continue;
    if (std::exchange(node->hasAppeared_, true)) {
      node->element().painted(*node);
    } else {
      node->element().appeared(*node);
    }
  }
}

}  // namespace views

void withAnimation(Animation animation, const std::function<void()>& change) {
  const auto outer = std::exchange(views::wantedAnimation(), animation);
  change();
  views::wantedAnimation() = outer;
}
