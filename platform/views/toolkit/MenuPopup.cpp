#include "views/toolkit/MenuPopup.h"

#include <QMenu>
#include <QScreen>
#include <algorithm>

#include "views/tree/Painting.h"
#include "views/tree/PanelColors.h"
#include "views/tree/TextLayout.h"

namespace views {

namespace {

QPalette paletteOf(const PanelStyle& style) {
  QPalette palette(toQt(style.text), toQt(style.ground), toQt(style.ground), toQt(style.border),
                   toQt(style.border), toQt(style.text), toQt(style.text), toQt(style.ground),
                   toQt(style.ground));
  palette.setColor(QPalette::Highlight, toQt(style.accent));
  palette.setColor(QPalette::HighlightedText, toQt(style.textOnAccent));
  for (const auto role : {QPalette::Text, QPalette::WindowText, QPalette::ButtonText})
    palette.setColor(QPalette::Disabled, role, toQt(style.secondaryText.withOpacity(0.6)));
  return palette;
}

}  // namespace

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

void openMenu(const std::vector<MenuItem>& items, const Node& node, const Rect& place) {
  if (items.empty()) return;
  QWidget* window = node.tree().surface();
  auto* menu = new QMenu(window);
  const PanelStyle style = panelColors(node.value(panelStyleKey), node.value(Environment::colorScheme));
  menu->setPalette(paletteOf(style));
  menu->setFont(toolkitFont({13 * style.textScale}, node.value(Environment::language)));
  menu->setAttribute(Qt::WA_DeleteOnClose);
  addItems(*menu, items);
  QObject::connect(menu, &QMenu::triggered, [window, &tree = node.tree()] {
    const QPointF place = window->mapFromGlobal(QPointF(QCursor::pos()));
    tree.interaction().haste().hasUncovered({place.x(), place.y()});
    tree.changed();
  });
  const QPoint below = window->mapToGlobal(QPointF(place.x, place.bottom())).toPoint();
  const QPoint above =
      window->mapToGlobal(QPointF(place.x, place.y)).toPoint() - QPoint(0, menu->sizeHint().height());
  // The toolkit would put it over the place, where a second press chooses what lies there.
  const bool fitsBelow =
      below.y() + menu->sizeHint().height() <= window->screen()->availableGeometry().bottom();
  menu->popup(fitsBelow ? below : above);
  // The arrow keys start from the present choice.
  const QList<QAction*> actions = menu->actions();
  const auto chosen = std::ranges::find_if(actions, &QAction::isChecked);
  if (chosen != actions.end()) menu->setActiveAction(*chosen);
}

}  // namespace views
