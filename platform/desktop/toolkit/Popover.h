#pragma once

#include <QRect>
#include <QWidget>
#include <cstdint>

#include "foundation/Observable.h"
#include "views/toolkit/ViewWidget.h"

/// A small window that belongs to an icon outside of the program's windows. It stays above them, and
/// goes when the user turns to something else.
class Popover final : public QWidget {
 public:
  Popover(QSize size, View content);

  /// Opens it beside the icon, or closes it when it's open.
  void toggle(const QRect& icon);
  void dismiss();

  /// Where a popover goes: below the icon, or above it when the icon lies at the lower edge, and never
  /// beyond the room that the screen leaves.
  static QRect placeFor(QSize size, const QRect& icon, const QRect& room);

 protected:
  bool event(QEvent* event) override;
  void paintEvent(QPaintEvent* event) override;

 private:
  ViewWidget view_;
  Observation appearance_;
  std::uint64_t leftAt_ = 0;
};
