/*
 * Stacks rows vertically and builds those of long lists only near the visible part. `LazyItems`
 * keeps its rows and measured heights in its node, where they outlast the element; `LazyStack`
 * reads and changes them. `arrange` adds up real heights of built rows and remembered or guessed
 * ones of the others. `prepareToPlace` then finds the rows in view, wakes or builds them, measures
 * them and, if a height turns out different, reports a changed layout. Outside a lazy stack, the
 * items are built in full.
 */
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <unordered_map>

#include "views/Stacks.h"
#include "views/tree/Arranging.h"
#include "views/tree/Painting.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

/// Until a row has been measured, it counts as high as the others are on average, or so high.
constexpr double guessedHeight = 44;
/// So many rows that were scrolled away keep their state.
constexpr size_t mostSleeping = 200;

/// The items of a long list. In a lazy stack only those exist that it has asked for, and those out of view
/// sleep: they keep their state and are as good as gone.
class LazyItems final : public Element {
 public:
  struct Row {
    size_t index;
    std::string id = {};
    View view = {};
    bool isInView = true;
    bool isStale = true;  ///< The list has changed since the view was made.
  };
  // `rows`, `views` and the node's children share one order, so a place in one is a place in the
  // others. `heights` goes by the item's index in the whole list instead.
  struct Built {
    std::vector<Row> rows;  ///< In the order of their indexes.
    std::vector<View> views;
    std::vector<double> heights;  ///< Of all items, negative until measured.
    double knownHeight = 0;
    size_t knownCount = 0;
    double width = -1;

    double heightOf(size_t index) const {
      if (heights[index] >= 0) return heights[index];
      return knownCount ? knownHeight / static_cast<double>(knownCount) : guessedHeight;
    }
    void measured(size_t index, double height) {
      if (heights[index] >= 0) {
        knownHeight -= heights[index];
      } else {
        ++knownCount;
      }
      knownHeight += height;
      heights[index] = height;
    }
    void forgetHeights() {
      std::ranges::fill(heights, -1);
      knownHeight = 0;
      knownCount = 0;
    }
    /// What was measured stays a good guess for the same places of a changed list.
    void resize(size_t count) {
      // The heights of dropped items leave the sum and the count first, or they would go on
      // shifting the average. When the list grows, this loop doesn't run and the new items start
      // unmeasured.
      for (size_t index = count; index < heights.size(); ++index) {
        if (heights[index] < 0) continue;
        knownHeight -= heights[index];
        --knownCount;
      }
      heights.resize(count, -1);
    }
  };

  LazyItems(size_t count, std::function<ViewId(size_t)> idAt, std::function<View(size_t)> viewAt)
      : count_(count), idAt_(std::move(idAt)), viewAt_(std::move(viewAt)) {}

  bool isTransparent() const override { return true; }
  size_t count() const { return count_; }

  Difference update(Node& node, const Element* previous) const override {
    Built& built = node.data<Built>();
    built.resize(count_);
    if (previous && previous != this) followIds(built);
    return Difference::layout;
  }

  std::span<const View> children(Node& node) const override {
    Built& built = node.data<Built>();
    // Without a lazy stack above, nothing would ask for single rows, so there is one for each
    // item. Inside one, `showOnly` decides which rows exist.
    if (!isInLazyStack(node) && built.rows.size() != count_) {
      built.rows.clear();
      for (size_t index = 0; index < count_; ++index) built.rows.push_back({index});
    }
    built.views.clear();
    for (Row& row : built.rows) {
      // A sleeping row keeps its old view and stays stale until it is in view again; the order of
      // the two conditions sees to that. The text is read before `id` is moved from.
      if (row.isInView && std::exchange(row.isStale, false)) {
        ViewId id = idAt_(row.index);
        row.id = id.text();
        row.view = viewAt_(row.index) | ::id(std::move(id));
      }
      built.views.push_back(row.view);
    }
    return built.views;
  }
  bool sleeps(Node& node, size_t index) const override { return !node.data<Built>().rows[index].isInView; }

 private:
  static bool isInLazyStack(const Node& node) {
    const Node* parent = node.parent();
    while (parent && parent->element().isTransparent()) parent = parent->parent();
    return parent && parent->element().isLazy();
  }

  /// Keeps what was built for items that now stand elsewhere in the list.
  void followIds(Built& built) const {
    std::unordered_map<std::string, Row> former;
    for (Row& row : built.rows) former.emplace(row.id, std::move(row));
    built.rows.clear();
    // Going through the new list in order keeps the rows sorted by index. If a, b, c at 0, 1, 2
    // get x put before them, they move to 1, 2, 3 and x gets no row yet. Rows whose id is gone are
    // dropped. The search ends once the former rows are used up.
    for (size_t index = 0; index < count_ && !former.empty(); ++index) {
      auto known = former.extract(idAt_(index).text());
      if (!known) continue;
      Row& row = built.rows.emplace_back(std::move(known.mapped()));
      row.index = index;
      row.isStale = true;
    }
  }

  size_t count_;
  std::function<ViewId(size_t)> idAt_;
  std::function<View(size_t)> viewAt_;
};

class LazyStack final : public Element {
 public:
  LazyStack(StackOptions options, std::vector<View> children)
      : options_(options), children_(std::move(children)) {}

  std::span<const View> children(Node&) const override { return children_; }
  bool isLazy() const override { return true; }
  std::optional<Axis> axis() const override { return Axis::vertical; }
  Difference differenceFrom(const Element&) const override { return Difference::layout; }

  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    Arrangement arrangement;
    double width = proposal.width && std::isfinite(*proposal.width) ? *proposal.width : 0;
    double top = 0;
    forEachRow(node, [&](const Row& row) {
      const ProposedSize offer = {proposal.width, {}};
      double height = row.guessed;
      if (!row.boxes.empty()) {
        Arrangement inside = arrangeAsOne(row.boxes, offer);
        height = inside.size.height;
        width = std::max(width, inside.size.width);
        for (Placement& placement : inside.children) {
          placement.area.y += top;
          arrangement.children.push_back(placement);
        }
      }
      // Rows without height get no spacing, so an empty one leaves no double gap. Heights of 40, 0
      // and 30 with a spacing of 8 bring `top` to 86; taking off the last spacing leaves 78.
      top += height + (height > 0 ? options_.spacing : 0);
    });
    arrangement.size = {width, std::max(0.0, top - options_.spacing)};
    for (Placement& placement : arrangement.children) {
      placement.area.x = alignedOrigin(options_.alignment, placement.area.size(), arrangement.size).x;
    }
    return arrangement;
  }

  void prepareToPlace(Node& node, Size size) const override {
    node.tree().followVisiblePart(node);
    const Rect visible = node.tree().visibleArea;
    // Some more than can be seen, so that small steps find their rows built.
    const double margin = std::min(visible.height, 1000.0) / 2;
    // With a visible part from 1000 to 1800, the margin is 400 and rows between 600 and 2200 are
    // built. The margin doesn't exceed 500.
    const double from = visible.y - margin;
    const double to = visible.bottom() + margin;

    // A stack may hold several lists, so the indexes are gathered for each node, in rising order
    // as `showOnly` needs them. Building waits until the walk is over, because it changes the
    // children being walked.
    std::map<Node*, std::vector<size_t>> inView;
    double top = 0;
    bool hasNews = false;
    forEachRow(node, [&](const Row& row) {
      const double height =
          row.boxes.empty() ? row.guessed : arrangeAsOne(row.boxes, {size.width, {}}).size.height;
      if (row.items && top <= to && top + height >= from) inView[row.items].push_back(row.index);
      top += height + (height > 0 ? options_.spacing : 0);
    });
    for (auto& [items, indexes] : inView) {
      addFocused(*items, indexes);
      hasNews |= build(*items, indexes, size.width);
    }
    // Reported just when a height differs from the remembered one, so that laying out and
    // measuring come to rest.
    if (hasNews) node.layoutChanged();
  }

  bool paints() const override { return options_.behindEach.has_value(); }
  bool paintsAroundChildren() const override { return paints(); }
  void paint(Node& node, Painting& painting) const override {
    if (options_.behindEach) {
      for (const Node* box : node.boxes()) {
        if (!box->isShown() || !box->bounds().intersects(node.clip())) continue;
        painting.painter().fillRect(toQt(onPixels(painting.painter(), box->bounds())),
                                    toQt(*options_.behindEach));
      }
    }
    painting.paintChildren(node);
  }

 private:
  struct Row {
    std::vector<Node*> boxes;  ///< Empty for an item that isn't built or sleeps.
    double guessed = 0;
    Node* items = nullptr;
    size_t index = 0;
  };

  template <class Visit>
  static void forEachRow(Node& node, Visit&& visit) {
    for (const auto& child : node.children()) {
      if (!child) continue;
      // This has to come before the check for transparent elements. `LazyItems` is one too, and
      // walking its children would miss the items that aren't built.
      if (const auto* items = dynamic_cast<const LazyItems*>(&child->element())) {
        visitItems(*child, items->count(), visit);
      } else if (child->element().isTransparent()) {
        forEachRow(*child, visit);
      } else if (child->element().isThere(*child)) {
        visit(Row{.boxes = {child.get()}});
      }
    }
  }

  template <class Visit>
  static void visitItems(Node& items, size_t count, Visit& visit) {
    const auto& built = items.data<LazyItems::Built>();
    size_t place = 0;
    for (size_t index = 0; index < count; ++index) {
      Row row = {.items = &items, .index = index};
      // `place` advances through the sorted rows in step with the index: with rows for 4, 5 and 9
      // it stays at 0 until index 4. A sleeping row moves it on as well, but has no boxes to
      // offer.
      const bool isBuilt = place < built.rows.size() && built.rows[place].index == index;
      if (isBuilt && built.rows[place].isInView)
        row.boxes = items.boxesOf(place);
      else
        row.guessed = built.heightOf(index);
      place += isBuilt;
      visit(row);
    }
  }

  /// Keys reach the row with the focus wherever it is, and Tab those beside it, so these don't sleep.
  static void addFocused(Node& items, std::vector<size_t>& inView) {
    const Node* row = items.tree().interaction().focused();
    while (row && row->parent() != &items) row = row->parent();
    const auto place = std::ranges::find(items.children(), row, &std::unique_ptr<Node>::get);
    if (!row || place == items.children().end()) return;
    const auto& rows = items.data<LazyItems::Built>().rows;
    const size_t index = rows[static_cast<size_t>(place - items.children().begin())].index;
    const size_t count = static_cast<const LazyItems&>(items.element()).count();
    // Covers the focused row and its neighbours: 6, 7 and 8 for index 7, but 0 and 1 for index 0,
    // where subtracting would wrap around. Inserting at the lower bound keeps the indexes sorted
    // and without duplicates.
    for (size_t each = index - (index > 0); each <= index + 1 && each < count; ++each) {
      const auto next = std::ranges::lower_bound(inView, each);
      if (next == inView.end() || *next != each) inView.insert(next, each);
    }
  }

  /// Builds the rows that have come into view. True when that changes any height.
  static bool build(Node& items, const std::vector<size_t>& inView, double width) {
    auto& built = items.data<LazyItems::Built>();
    // Heights depend on the width, so those measured at another one are worthless, including for
    // the average.
    if (std::exchange(built.width, width) != width) built.forgetHeights();
    // Rows that have just come have no boxes until the rebuild, so it must precede the measuring
    // below.
    if (showOnly(inView, built.rows)) {
      items.rebuildInPlace();
      items.tree().rebuildAwakened();
    }
    bool hasNews = false;
    for (size_t place = 0; place < built.rows.size(); ++place) {
      if (!built.rows[place].isInView) continue;
      const size_t index = built.rows[place].index;
      const double height = arrangeAsOne(items.boxesOf(place), {width, {}}).size.height;
      // An unmeasured height is negative, so a first measurement counts as news even if it equals
      // the guess.
      if (height == built.heights[index]) continue;
      hasNews = true;
      built.measured(index, height);
    }
    return hasNews;
  }

  /// Lets the rows that have left the view sleep, as far as they are kept. True when others have come.
  static bool showOnly(const std::vector<size_t>& inView, std::vector<LazyItems::Row>& rows) {
    std::vector<LazyItems::Row> next;
    size_t sleeping = 0;
    bool haveCome = false;
    auto wanted = inView.begin();
    const auto addNewUpTo = [&](size_t index) {
      for (; wanted != inView.end() && *wanted < index; ++wanted) {
        next.push_back({*wanted});
        haveCome = true;
      }
    };
    // Merges two lists sorted by index: wanted items without a row are slipped in before the next
    // row. Sleeping rows are counted from the top of the list, so beyond the limit those with the
    // highest indexes are dropped with their state.
    for (LazyItems::Row& row : rows) {
      addNewUpTo(row.index);
      const bool isInView = wanted != inView.end() && *wanted == row.index;
      if (isInView) ++wanted;
      if (!isInView && ++sleeping > mostSleeping) continue;
      haveCome |= isInView && !row.isInView;
      row.isInView = isInView;
      next.push_back(std::move(row));
    }
    addNewUpTo(SIZE_MAX);
    // Compared before `rows` is replaced. Dropped rows call for a rebuild even if none has come;
    // rows that merely fall asleep don't.
    const bool haveGone = next.size() < rows.size();
    rows = std::move(next);
    return haveCome || haveGone;
  }

  StackOptions options_;
  std::vector<View> children_;
};

}  // namespace

View lazyStack(StackOptions options, std::vector<View> children) {
  return make<LazyStack>(options, std::move(children));
}

}  // namespace views

View forEachInView(size_t count, std::function<ViewId(size_t)> idAt, std::function<View(size_t)> viewAt) {
  return views::make<views::LazyItems>(count, std::move(idAt), std::move(viewAt));
}
