/*
 * Matches new descriptions with the nodes that stand already, then keeps and renews their layout.
 * An update runs from parent to child, and each level reports back whether remembered sizes no
 * longer hold, so that the parent forgets its own too. Layout is asked through `answer` and fixed
 * by `place`, which goes down again through the boxes, where transparent views are replaced by
 * what is in them. The flags for boxes, placing and painting let untouched parts be skipped, so
 * whatever alters a node has to set the right ones.
 */
#include "views/tree/Node.h"

#include <algorithm>
#include <typeinfo>
#include <unordered_map>

#include "views/tree/ViewTree.h"

namespace views {

Node::Node(ViewTree& tree, Node* parent) : tree_(tree), number_(tree.nextNumber()), parent_(parent) {}

Node::~Node() {
  // The children go first, so that each reports its leaving while its parent still stands.
  children_.clear();
  tree_.isLeaving(*this);
}

// Matching

namespace {

// An id on one side alone prevents a match, as do two different ids. Without this, a view could
// inherit the kept data of another.
bool canTakeOver(const Element& next, const Element& standing) {
  const ViewId* id = next.id();
  const ViewId* standingId = standing.id();
  return typeid(next) == typeid(standing) && (id ? standingId && *id == *standingId : !standingId)
         && next.isSameKindAs(standing);
}

/// The nodes that stood below a view before an update, to be taken over by its new children.
class FormerChildren {
 public:
  explicit FormerChildren(std::vector<std::unique_ptr<Node>> nodes) : nodes_(std::move(nodes)) {}

  size_t size() const { return nodes_.size(); }
  // False also for a node that was taken already, as moving it out leaves null behind.
  bool has(size_t index) const { return index < size() && nodes_[index]; }

  std::unique_ptr<Node> takeAt(size_t index, const Element& element) {
    if (!has(index) || !canTakeOver(element, nodes_[index]->element())) return nullptr;
    return std::move(nodes_[index]);
  }

  /// The node with the id of `element`, wherever it stood.
  std::unique_ptr<Node> takeMoved(const Element& element) {
    if (!element.id()) return nullptr;
    // The index is built at the first need, from the nodes not yet taken. Of two with the same id
    // the first is kept. `takeAt` checks the find once more, since it may have been taken in the
    // meantime.
    if (indexes_.empty()) {
      for (size_t index = 0; index < size(); ++index) {
        const ViewId* id = has(index) ? nodes_[index]->element().id() : nullptr;
        if (id) indexes_.emplace(id->text(), index);
      }
    }
    const auto found = indexes_.find(element.id()->text());
    return found == indexes_.end() ? nullptr : takeAt(found->second, element);
  }

 private:
  std::vector<std::unique_ptr<Node>> nodes_;
  std::unordered_map<std::string, size_t> indexes_;
};

}  // namespace

bool Node::update(const std::shared_ptr<const Element>& element,
                  const std::shared_ptr<const Values>& values) {
  // Pointers are compared first because that is cheap. When nothing differs, the old element stays
  // and nothing below is visited.
  if (element_ && !needsRebuild_ && (values == values_ || *values == *values_)
      && (element == element_ || element_->showsSameAs(*element))) {
    return false;
  }
  const std::shared_ptr<const Element> previous = std::exchange(element_, element);
  values_ = values;
  needsRebuild_ = false;
  // `previous` is null for a new node, and otherwise keeps the old element alive during the
  // comparison.
  const Difference difference = element_->update(*this, previous.get());
  if (difference != Difference::none) needsPainting_ = true;
  const bool haveChildrenChanged = updateChildren();
  // A change of looks alone ends here: it is painted again, but the sizes above remain valid.
  if (difference != Difference::layout && !haveChildrenChanged) return false;
  forget();
  return true;
}

bool Node::updateChildren() {
  const std::span<const View> views = element_->children(*this);
  std::shared_ptr<const Values> values = element_->valuesForChildren(*this);
  for (const auto& child : children_) {
    // The same values in a new place would look like a change to all that read them.
    if (child && *child->values_ == *values) {
      values = child->values_;
      break;
    }
  }
  const ViewTree::Animating animating(tree_, element_->animationBelow(*this));
  // Nodes that nobody takes over are destroyed when this goes out of scope, after the new children
  // have been updated.
  FormerChildren former(std::exchange(children_, {}));
  children_.reserve(views.size());
  bool hasChanged = former.size() != views.size();
  for (size_t index = 0; index < views.size(); ++index) {
    const auto& element = views[index].element();
    if (!element) {
      hasChanged |= former.has(index);
      children_.push_back(nullptr);
      continue;
    }
    std::unique_ptr<Node> node = former.takeAt(index, *element);
    if (!node) {
      // With ids a, b becoming b, a, the first place finds b at index 1. The second place is empty
      // by then, so a is found at index 0. Both nodes survive, but their order counts as a change.
      node = former.takeMoved(*element);
      hasChanged = true;
    }
    if (!node) node = std::make_unique<Node>(tree_, this);
    node->isPresented_ = element_->presents(index);
    node->isAsleep_ = element_->sleeps(*this, index);
    // `|=` runs the update even if a change is known already.
    hasChanged |= node->update(element, values);
    children_.push_back(std::move(node));
  }
  return hasChanged;
}

void Node::rebuild() {
  needsRebuild_ = false;
  const Difference difference = element_->update(*this, element_.get());
  if (difference != Difference::none) needsPainting_ = true;
  // `updateChildren` has to stand first, or a layout difference would skip it. No parent waits for
  // the result here, so the ancestors are told through `layoutChanged`.
  if (updateChildren() || difference == Difference::layout) layoutChanged();
}

void Node::rebuildInPlace() {
  needsRebuild_ = false;
  updateChildren();
  // Lists of boxes reach through transparent views, so they are dropped up to and including the
  // first view that isn't transparent. Answers are kept.
  for (Node* node = this; node; node = node->parent_) {
    node->hasBoxes_ = false;
    if (!node->element_->isTransparent()) break;
  }
}

void Node::rebuildLater() {
  tree_.mustRebuild(*this);
}

std::weak_ptr<Node*> Node::life() {
  // The node holds the one lasting owner, so the pointers handed out expire with it.
  if (!life_) life_ = std::make_shared<Node*>(this);
  return life_;
}

std::function<void()> Node::rebuilder() {
  return [life = life()] {
    if (auto node = life.lock()) (*node)->rebuildLater();
  };
}

std::shared_ptr<void>& Node::slot(const std::type_info& type) {
  for (auto& [kept, value] : data_) {
    if (kept == type) return value;
  }
  // The reference points into a vector: asking for a new type may move the entries and make it
  // invalid.
  return data_.emplace_back(type, nullptr).second;
}

// Layout

const std::vector<Node*>& Node::boxes() {
  if (!hasBoxes_) {
    boxes_.clear();
    for (const auto& child : children_) {
      if (child && !child->isPresented_) child->collectBoxes(boxes_);
    }
    hasBoxes_ = true;
  }
  return boxes_;
}

std::vector<Node*> Node::boxesOf(size_t index) {
  std::vector<Node*> boxes;
  // Not remembered, and unlike `boxes` it accepts a child that is presented.
  if (index < children_.size() && children_[index]) children_[index]->collectBoxes(boxes);
  return boxes;
}

void Node::collectBoxes(std::vector<Node*>& boxes) {
  if (element_->isTransparent()) {
    for (const auto& child : children_) {
      if (child && !child->isPresented_) child->collectBoxes(boxes);
    }
  } else if (element_->isThere(*this)) {
    boxes.push_back(this);
  } else {
    isPlaced_ = false;  // It may have been there before.
  }
}

Answer Node::answer(const ProposedSize& proposal) {
  for (const Remembered& remembered : answers_) {
    if (remembered.proposal == proposal) return remembered.answer;
  }
  ++tree_.questions;
  // The answer alone is remembered, so `place` has to arrange again to learn where the children
  // go.
  return answers_.emplace_back(proposal, element_->arrange(*this, proposal)).answer;
}

void Node::place(const Rect& frame, const ProposedSize& proposal) {
  if (frame != frame_) {
    if (isShown_ && tree_.animation()) {
      // Starts from where the view appears now, so an interrupted motion goes on without a jump.
      // This needs the old `frame_`, hence it comes before the assignment.
      motion_ = std::make_unique<Motion>(presentedFrame(), Clock::uptime(), *tree_.animation());
    } else {
      motion_.reset();
    }
  }
  const bool keepsSize = frame.size() == frame_.size();
  frame_ = frame;
  isPlaced_ = true;
  // Children stand relative to this view, so a mere move leaves them right.
  if (!needsPlacing_ && keepsSize && proposal == placedProposal_) return;
  placedProposal_ = proposal;

  const Rect visibleOutside = tree_.visibleArea;
  // Turned into this view's coordinates: what begins at y 100 outside begins at 60 in a view
  // placed at y 40. It is put back below for the siblings.
  tree_.visibleArea = visibleOutside.movedBy({-frame.x, -frame.y});
  element_->prepareToPlace(*this, frame.size());
  needsPlacing_ = false;
  const ViewTree::Animating animating(tree_, element_->animationBelow(*this));
  // The boxes are read after `prepareToPlace`, so that children built there are included.
  placeAll(boxes(), element_->arrange(*this, proposal));
  tree_.visibleArea = visibleOutside;
}

void Node::placeAll(const std::vector<Node*>& boxes, const Arrangement& arrangement) {
  // `place` sets this again, so boxes that the arrangement leaves out remain unplaced.
  for (Node* box : boxes) box->isPlaced_ = false;
  for (const Placement& placement : arrangement.children) {
    const Size size = placement.child->answer(placement.proposal).size;
    const Point inset = alignedOrigin(placement.alignment, size, placement.area.size());
    placement.child->place(Rect::at(placement.area.origin() + inset, size), placement.proposal);
  }
}

void Node::placePresented(Size window) {
  for (size_t index = 0; index < children_.size(); ++index) {
    if (!children_[index] || !children_[index]->isPresented_) continue;
    const std::vector<Node*> boxes = boxesOf(index);
    placeAll(boxes, element_->arrangePresented(*this, boxes, window));
  }
}

Rect Node::placeInWindow() const {
  if (element_->isTransparent()) {
    Rect place;
    for (const auto& child : children_) {
      if (child && !child->isPresented_) place = place.united(child->placeInWindow());
    }
    return place;
  }
  Rect place = frame_;
  // Transparent views add nothing, as they get no frame. The climb ends at a presented view, whose
  // boxes are placed in the window itself.
  for (const Node* node = this; node->parent_ && !node->isPresented_;) {
    node = node->parent_;
    if (!node->element_->isTransparent()) place = place.movedBy(node->frame_.origin());
  }
  return place;
}

void Node::forget() {
  answers_.clear();
  hasBoxes_ = false;
  needsPlacing_ = true;
}

void Node::layoutChanged() {
  // Every ancestor may have based its size on this one; the siblings keep their answers.
  for (Node* node = this; node; node = node->parent_) node->forget();
  tree_.changed();
}

void Node::placementChanged() {
  // Without the mark on all ancestors, `place` would return early above and never get here.
  for (Node* node = this; node; node = node->parent_) node->needsPlacing_ = true;
  tree_.changed();
}

void Node::lookChanged() {
  needsPainting_ = true;
  tree_.changed();
}

Rect Node::presentedFrame() const {
  if (!motion_) return frame_;
  const double part = motion_->progress();
  const auto between = [&](double from, double to) { return from + (to - from) * part; };
  return {between(motion_->from.x, frame_.x), between(motion_->from.y, frame_.y),
          std::max(0.0, between(motion_->from.width, frame_.width)),
          std::max(0.0, between(motion_->from.height, frame_.height))};
}

}  // namespace views
