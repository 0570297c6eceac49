#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "foundation/Clock.h"
#include "views/Animation.h"
#include "views/tree/Interaction.h"
#include "views/tree/Node.h"

class QPainter;
class QWidget;

namespace views {

/// Something that moves: where it comes from, and since when.
struct Motion {
  Rect from;
  std::uint64_t start;
  Animation animation;

  double seconds() const { return static_cast<double>(Clock::uptime() - start) / 1e9; }
  double progress() const { return animation.progress(seconds()); }
  bool isOver() const { return animation.isOver(seconds()); }
};

/// All nodes of a window. Changes are gathered until `update`, which rebuilds, lays out and says
/// what has to be painted; `afterPainting` then runs the handlers that wait for it.
class ViewTree {
 public:
  /// `wake` is called when a change waits and none waited before. `surface` is the widget that
  /// shows the tree, for elements that put widgets of the toolkit on it.
  explicit ViewTree(std::function<void()> wake, QWidget* surface = nullptr);
  ~ViewTree();

  void show(View root);
  void setValues(std::shared_ptr<const Values> values);
  void resize(Size size);
  /// While hidden, no view is on the screen.
  void setShown(bool isShown);

  /// Brings everything up to date. What is returned must be painted.
  std::vector<Rect> update();
  void paint(QPainter& painter, const Rect& area) const;
  /// Runs the handlers for what has come, changed or gone. They may change anything.
  void afterPainting();

  /// The size that the content would take.
  Size sizeFor(const ProposedSize& proposal);
  Size size() const { return size_; }
  Node& root() { return *root_; }

  QWidget* surface() const { return surface_; }
  Interaction& interaction() { return interaction_; }
  /// The foremost modal view, if any is shown.
  Node* modal() const { return modal_; }
  /// Scrolls until the view can be seen.
  void reveal(Node& node);

  /// True while an animation needs further frames.
  bool isMoving() const { return isMoving_; }

  // For nodes

  std::uint64_t nextNumber() { return ++lastNumber_; }
  /// Something has to be laid out or painted.
  void changed();
  void mustRebuild(Node& node);
  /// Rows of a long list have come into view: what waited for that is rebuilt.
  void rebuildAwakened();
  void isLeaving(Node& node);

  /// A lazy view wants to be placed again whenever another part of it can be seen.
  void followVisiblePart(Node& lazy);
  void visiblePartChanged(const Node& scrolling);

  /// For elements that present some of their children over the window.
  void addPresenter(Node& node);
  /// Calls the element's `placed` once this pass has placed everything.
  void checkPlaced(Node& node) { toCheck_.push_back(&node); }

  /// What the changes that are being made now are animated with.
  const std::optional<Animation>& animation() const { return animation_; }
  class Animating {
   public:
    Animating(ViewTree& tree, std::optional<Animation> animation);
    ~Animating() { tree_.animation_ = outer_; }
    Animating(const Animating&) = delete;
    Animating& operator=(const Animating&) = delete;

   private:
    ViewTree& tree_;
    std::optional<Animation> outer_;
  };

  /// While placing: the part of the window's room that can be seen, as the node being placed sees it.
  Rect visibleArea;
  /// Counts the updates.
  std::uint64_t turn() const { return turn_; }
  /// How often a view was asked for its size; tests watch it.
  std::uint64_t questions = 0;

 private:
  struct Waiting {
    std::weak_ptr<Node*> node;
    int depth;
    std::optional<Animation> animation;
  };
  struct Surroundings {
    Point origin;
    Rect clip;
    bool isShown;
  };

  std::optional<Animation> rebuildWaiting();
  void placeEverything();
  void sayFarewell(Node& node);
  Rect survey(Node& node, const Surroundings& surroundings, std::vector<Rect>& changes);
  void notePainting(Node& node, const Rect& area, bool hasChangedInside, std::vector<Rect>& changes);

  std::function<void()> wake_;
  QWidget* surface_;
  bool isWaking_ = false;
  bool isShown_ = true;
  bool needsLayout_ = false;
  bool isMoving_ = false;
  std::uint64_t turn_ = 0;
  std::uint64_t lastNumber_ = 0;
  std::shared_ptr<const Values> values_ = std::make_shared<const Values>();
  Size size_;
  std::vector<Waiting> waiting_;
  std::vector<Waiting> asleep_;
  std::optional<Animation> animation_;
  /// Those that follow their life, in the order of their modifiers, as shown now.
  std::vector<Node*> following_;
  std::deque<Node*> toCall_;
  std::vector<std::function<void()>> farewells_;
  std::vector<Rect> left_;
  std::vector<Node*> lazy_;
  std::vector<Node*> presenters_;
  std::vector<Node*> toCheck_;
  Node* modal_ = nullptr;
  Interaction interaction_{*this};
  std::unique_ptr<Node> root_;
};

}  // namespace views
