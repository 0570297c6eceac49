#include "desktop/StatusItem.h"

#include <QCursor>
#include <QGuiApplication>
#include <QPainter>
#include <QScreen>
#include <QSystemTrayIcon>

#include "desktop/DesktopAppearance.h"
#include "desktop/toolkit/Commands.h"
#include "desktop/toolkit/Popover.h"
#include "views/Canvas.h"
#include "views/tree/Pixels.h"

class StatusItem::Icon {
 public:
  Icon(const std::string& name, QSize popoverSize, View content)
      : popover(popoverSize, std::move(content)),
        appearance_(DesktopAppearance::shared().observe([this] { tint(); })) {
    tray.setToolTip(QString::fromStdString(name));
    tray.setContextMenu(&statusMenu());
    QObject::connect(&tray, &QSystemTrayIcon::activated, [this](QSystemTrayIcon::ActivationReason reason) {
      if (reason == QSystemTrayIcon::Trigger) popover.toggle(place());
    });
  }

  /// Some desktops don't say where the icon is. Then the pointer is on it; but Wayland doesn't say where that
  /// is either, and most icons are in the upper right corner.
  QRect place() const {
    const QRect known = tray.geometry();
    if (known.isValid()) return known;
    const bool isPointerKnown = qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY");
    const QPoint corner = QGuiApplication::primaryScreen()->availableGeometry().topRight();
    return QRect(isPointerKnown ? QCursor::pos() : corner, QSize(1, 1));
  }

  void tint() {
    if (shape.isNull()) return;
    // Bars with status icons are dark nearly everywhere; KDE's follows the colour scheme.
    const bool isOnLight = qgetenv("XDG_CURRENT_DESKTOP").contains("KDE")
                           && *DesktopAppearance::shared().colorScheme == ColorScheme::light;
    QImage tinted = shape;
    QPainter painter(&tinted);
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(tinted.rect(), isOnLight ? QColor(0x23, 0x26, 0x29) : Qt::white);
    painter.end();
    tray.setIcon(QPixmap::fromImage(tinted));
    tray.show();
  }

  Popover popover;
  QSystemTrayIcon tray;
  QImage shape;

 private:
  Observation appearance_;
};

StatusItem::StatusItem(const std::string& name, Size popoverSize, View popover)
    : icon_(std::make_unique<Icon>(name, QSizeF(popoverSize.width, popoverSize.height).toSize(),
                                   std::move(popover))) {}
StatusItem::~StatusItem() = default;

void StatusItem::setImage(const Image& shape) {
  icon_->shape = shape.pixels().image;
  icon_->tint();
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
