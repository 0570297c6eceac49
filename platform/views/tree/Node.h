#pragma once

#include <cstdint>
#include <memory>
#include <typeindex>
#include <utility>
#include <vector>

#include "views/Environment.h"
#include "views/tree/Element.h"
#include "views/tree/Values.h"

namespace views {

class ViewTree;
struct Motion;

/// A view's place on the screen: what lasts while its description is made anew.
///
/// A change runs down the tree as `update`, which matches new descriptions with the nodes that
/// stand there. Whatever a change touches forgets its layout answers, and so do its ancestors; all
/// others keep theirs, and are neither asked nor placed again.
class Node {
 public:
  Node(ViewTree& tree, Node* parent);
  ~Node();
  Node(const Node&) = delete;
  Node& operator=(const Node&) = delete;

  ViewTree& tree() const { return tree_; }
  /// Of this node alone, while another may come to stand at the same address.
  std::uint64_t number() const { return number_; }
  Node* parent() const { return parent_; }
  const Element& element() const { return *element_; }
  const std::vector<std::unique_ptr<Node>>& children() const { return children_; }

  /// Asks for a new body in the next update.
  void rebuildLater();
  /// Points here as long as this node stands.
  std::weak_ptr<Node*> life();
  /// Calls `rebuildLater` as long as this node stands; does nothing afterwards.
  std::function<void()> rebuilder();
  /// Builds the children of a view that needs to know its size first. Nothing above is laid out
  /// again.
  void rebuildInPlace();

  /// The values handed down to this view.
  const std::shared_ptr<const Values>& values() const { return values_; }
  template <class Value>
  const Value& value(const EnvironmentKey<Value>& key) const {
    return values_->get(key);
  }

  /// What lasts as long as this node, one object for each type.
  std::shared_ptr<void>& slot(const std::type_info& type);
  template <class Data>
  Data& data() {
    auto& kept = slot(typeid(Data));
    if (!kept) kept = std::make_shared<Data>();
    return *static_cast<Data*>(kept.get());
  }
  /// As `data`, or null when there is none yet.
  template <class Data>
  const Data* existingData() const {
    for (const auto& [type, kept] : data_) {
      if (type == typeid(Data)) return static_cast<const Data*>(kept.get());
    }
    return nullptr;
  }

  // Layout

  /// The views that this one lays out: its children, with the transparent ones and those that show
  /// nothing left out and what is in them put in their place.
  const std::vector<Node*>& boxes();
  /// The same for what comes from the child view at `index` alone.
  std::vector<Node*> boxesOf(size_t index);

  /// How large the view would be. Remembered for each proposal.
  Answer answer(const ProposedSize& proposal);
  void place(const Rect& frame, const ProposedSize& proposal);

  /// False for what its parent has left out.
  bool isPlaced() const { return isPlaced_; }
  /// Where the view stands in the window once all motion has ended.
  Rect placeInWindow() const;

  /// Forgets the answers here and above.
  void layoutChanged();
  /// The children must be placed again although all sizes are right.
  void placementChanged();
  /// The view must be painted again where it stands.
  void lookChanged();

  /// What the parent offered when it placed the view.
  const ProposedSize& placedFor() const { return placedProposal_; }
  /// In the parent box; while it moves there, where it will be.
  const Rect& frame() const { return frame_; }

  // What the last survey of the tree has found

  /// In the window, as shown now.
  const Rect& bounds() const { return bounds_; }
  /// All that this view and those in it paint.
  const Rect& paintedArea() const { return paintedArea_; }
  /// The part of the window through which this view can be seen.
  const Rect& clip() const { return clip_; }
  bool isShown() const { return isShown_; }
  /// Comes up over the window instead of standing in its parent.
  bool isPresented() const { return isPresented_; }
  /// A row of a long list that is out of view, and changes when it's seen.
  bool isAsleep() const { return isAsleep_; }

 private:
  friend class ViewTree;

  /// Takes over `element` with the values handed down, and updates everything below. True when
  /// layout answers have changed.
  bool update(const std::shared_ptr<const Element>& element, const std::shared_ptr<const Values>& values);
  bool updateChildren();
  void rebuild();
  static void placeAll(const std::vector<Node*>& boxes, const Arrangement& arrangement);
  void placePresented(Size window);
  void forget();
  void collectBoxes(std::vector<Node*>& boxes);
  Rect presentedFrame() const;

  ViewTree& tree_;
  std::uint64_t number_;
  Node* parent_;
  std::shared_ptr<const Element> element_;
  std::shared_ptr<const Values> values_;
  /// One for each child view; null for nothing.
  std::vector<std::unique_ptr<Node>> children_;
  std::vector<std::pair<std::type_index, std::shared_ptr<void>>> data_;
  std::shared_ptr<Node*> life_;

  struct Remembered {
    ProposedSize proposal;
    Answer answer;
  };
  std::vector<Remembered> answers_;
  std::vector<Node*> boxes_;
  bool hasBoxes_ = false;
  bool needsRebuild_ = false;
  bool needsPlacing_ = true;
  bool needsPainting_ = true;
  bool isPlaced_ = false;
  bool isPresented_ = false;
  bool isAsleep_ = false;
  bool isShown_ = false;
  bool hasAppeared_ = false;
  ProposedSize placedProposal_;
  Rect frame_;
  std::unique_ptr<Motion> motion_;

  Rect bounds_;
  Rect ownPaint_;
  size_t childPlaces_ = 0;  ///< A hash, for elements that paint around their children.
  Rect paintedArea_;
  Rect clip_;
};

}  // namespace views
