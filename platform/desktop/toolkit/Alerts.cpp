/*
 * Stacks dialogs over a window's content: `add` puts each into the published list, its buttons
 * take it out, and `WithAlerts` observes the list to draw what is left.
 */
#include "desktop/toolkit/Alerts.h"

#include "foundation/Uuid.h"
#include "views/Color.h"
#include "views/Layout.h"

void Alerts::add(const std::shared_ptr<Alerts>& alerts, Dialog dialog, const Modifier& look) {
  dialog.id = Uuid::random().text();
  for (Dialog::Button& button : dialog.buttons) {
    // Wraps the button's own action, which runs last and so can add another alert.
    button.action = [alerts, id = dialog.id, action = std::move(button.action)] {
      std::erase_if(alerts->shown.edit(), [&](const Shown& each) { return each.id == id; });
      if (action) action();
    };
  }
  const std::string id = dialog.id;
  alerts->shown.edit().push_back({id, View(Color::clear()) | ::dialog(std::move(dialog)) | look});
}

View WithAlerts::body(ViewContext& context) const {
  context.observe(*alerts);
  const View above =
      forEach(*alerts->shown, &Alerts::Shown::id, [](const Alerts::Shown& alert) { return alert.view; });
  return content | overlay(above);
}
