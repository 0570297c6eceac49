#include "desktop/StatusItem.h"

#include <QCursor>
#include <QGuiApplication>
#include <QScreen>
#include <QSystemTrayIcon>

#include "desktop/toolkit/Commands.h"
#include "desktop/toolkit/Popover.h"
#include "desktop/toolkit/Session.h"
#include "views/Canvas.h"
#include "views/tree/Pixels.h"

class StatusItem::Icon {
 public:
  Icon(const std::string& name, QSize popoverSize, View content) : popover(popoverSize, std::move(content)) {
    tray.setToolTip(QString::fromStdString(name));
    tray.setContextMenu(&statusMenu());
    QObject::connect(&tray, &QSystemTrayIcon::activated, [this](QSystemTrayIcon::ActivationReason reason) {
      if (reason == QSystemTrayIcon::Trigger) popover.toggle(place());
    });
  }

  /// Some desktops don't say where the icon is. Then the pointer is on it; but Wayland doesn't say where that
  /// is either, and most icons are at the right end of the bar.
  QRect place() const {
    const QRect known = tray.geometry();
    if (known.isValid()) return known;
    if (qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY")) return QRect(QCursor::pos(), QSize(1, 1));
    const QRect all = QGuiApplication::primaryScreen()->geometry();
    const QRect room = QGuiApplication::primaryScreen()->availableGeometry();
    // With several screens, the toolkit doesn't know what the bar leaves free.
    const bool isBarBelow = room == all ? isKde() : room.top() == all.top();
    return QRect(isBarBelow ? room.bottomRight() : room.topRight(), QSize(1, 1));
  }

  Popover popover;
  QSystemTrayIcon tray;
};

StatusItem::StatusItem(const std::string& name, Size popoverSize, View popover)
    : icon_(std::make_unique<Icon>(name, QSizeF(popoverSize.width, popoverSize.height).toSize(),
                                   std::move(popover))) {}
StatusItem::~StatusItem() = default;

void StatusItem::setImage(const Image& image) {
  icon_->tray.setIcon(QPixmap::fromImage(image.pixels().image));
  icon_->tray.show();
}

bool StatusItem::isShown() const {
  return QSystemTrayIcon::isSystemTrayAvailable();
}

bool StatusItem::isPopoverShown() const {
  return icon_->popover.isVisible();
}
void StatusItem::closePopover() {
  icon_->popover.dismiss();
}
void StatusItem::press() {
  icon_->popover.toggle(icon_->place());
}
