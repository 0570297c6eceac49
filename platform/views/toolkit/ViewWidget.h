#pragma once

#include <QWidget>
#include <memory>

#include "views/Environment.h"
#include "views/toolkit/Fingers.h"
#include "views/toolkit/ScreenReader.h"
#include "views/tree/ViewTree.h"

/// A window, or a part of one, that shows a view. This is where views and the toolkit meet: only
/// `platform` may include it.
///
/// Changes of state are gathered and shown once in a turn of the main queue. A hidden widget does
/// nothing, and its views count as gone from the screen.
class ViewWidget : public QWidget {
 public:
  explicit ViewWidget(View content, QWidget* parent = nullptr);
  ~ViewWidget() override;

  void show(View content);
  using QWidget::show;

  /// Hands a value down to all views: the desktop's colour scheme, text size, reduced motion.
  template <class Value>
  void set(const EnvironmentKey<Value>& key, std::type_identity_t<Value> value) {
    setValue(&key, views::AnyValue::of(std::move(value)));
  }
  void setValue(const void* key, const views::AnyValue& value);

  /// The size that the content would take: its ideal one for an open proposal, the least for 0.
  Size sizeFor(const ProposedSize& proposal);
  QSize sizeHint() const override;

  /// Shows all changes that wait, now.
  void bringUpToDate();
  views::ViewTree& tree() { return tree_; }
  views::ScreenReader& reader() { return reader_; }

 protected:
  bool event(QEvent* event) override;
  void paintEvent(QPaintEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void showEvent(QShowEvent* event) override;
  void hideEvent(QHideEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void contextMenuEvent(QContextMenuEvent* event) override;
  void leaveEvent(QEvent* event) override;
  void wheelEvent(QWheelEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void keyReleaseEvent(QKeyEvent* event) override;
  bool focusNextPrevChild(bool isForward) override;

 private:
  void updateLater();
  void showTooltip(const QPoint& position);

  std::shared_ptr<ViewWidget*> life_ = std::make_shared<ViewWidget*>(this);
  std::shared_ptr<const views::Values> values_ = std::make_shared<const views::Values>();
  bool isFrameDue_ = false;
  /// Hidden, but its views haven't been told yet.
  bool isLeaving_ = false;
  struct {
    int key = 0;
    std::uint64_t time = 0;
  } released_;  ///< The latest key.
  mutable views::ViewTree tree_;
  views::ScreenReader reader_{*this};
  views::Fingers fingers_{*this, tree_.interaction()};
};
