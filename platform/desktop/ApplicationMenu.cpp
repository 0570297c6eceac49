#include "desktop/ApplicationMenu.h"

#include <QMenu>

#include "desktop/toolkit/Commands.h"
#include "views/toolkit/MenuPopup.h"

namespace {

std::vector<QWidget*>& windows() {
  static std::vector<QWidget*> all;
  return all;
}

}  // namespace

void ApplicationMenu::show(const std::vector<Command>& commands) {
  QMenu& menu = statusMenu();
  for (QAction* old : menu.actions()) {
    for (QWidget* window : windows()) window->removeAction(old);
    commandMenu().removeAction(old);
    menu.removeAction(old);
    old->deleteLater();  // It may be the one that runs just now.
  }
  for (const Command& command : commands) {
    views::addItems(menu, {{command.title, command.action}});
    QAction* added = menu.actions().back();
    if (command.key) added->setShortcut(QKeySequence(QString("Ctrl+") + command.key));
    if (!command.isForStatusItem) commandMenu().addAction(added);
  }
  for (QWidget* window : windows()) window->addActions(commandMenu().actions());
}

QMenu& commandMenu() {
  static QMenu& menu = *new QMenu;
  return menu;
}

QMenu& statusMenu() {
  static QMenu& menu = *new QMenu;
  return menu;
}

void giveCommands(QWidget& window) {
  windows().push_back(&window);
  QObject::connect(&window, &QObject::destroyed, [&window] { std::erase(windows(), &window); });
  window.addActions(commandMenu().actions());

  auto* close = new QAction(&window);
  close->setShortcut(Qt::CTRL | Qt::Key_W);
  QObject::connect(close, &QAction::triggered, &window, &QWidget::close);
  window.addAction(close);

  auto* open = new QAction(&window);
  open->setShortcut(Qt::Key_F10);
  QObject::connect(open, &QAction::triggered, [&window] {
    if (!commandMenu().isEmpty()) commandMenu().popup(window.mapToGlobal(QPoint()));
  });
  window.addAction(open);
}
