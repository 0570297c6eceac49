#include "views/toolkit/MenuPopup.h"

#include <QMenu>

namespace views {

void addItems(QMenu& menu, const std::vector<MenuItem>& items) {
  for (const MenuItem& item : items) {
    if (item.isDivider()) {
      menu.addSeparator();
      continue;
    }
    // A single "&" would mark a letter of the title as its key.
    QAction* action = menu.addAction(QString::fromStdString(item.title).replace("&", "&&"));
    action->setEnabled(item.isEnabled);
    action->setCheckable(item.isChecked);
    action->setChecked(item.isChecked);
    QObject::connect(action, &QAction::triggered, [run = item.action] {
      if (run) run();
    });
  }
}

void openMenu(const std::vector<MenuItem>& items, const ViewTree& tree, Point position) {
  if (items.empty()) return;
  auto* menu = new QMenu(tree.surface());
  menu->setAttribute(Qt::WA_DeleteOnClose);
  addItems(*menu, items);
  menu->popup(tree.surface()->mapToGlobal(QPointF(position.x, position.y)).toPoint());
}

}  // namespace views
