#include "views/Menu.h"

#include <QMenu>

#include "views/Accessibility.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Stacks.h"
#include "views/Text.h"
#include "views/toolkit/MenuPopup.h"
#include "views/tree/Pressable.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

class MenuButton final : public Pressable {
 public:
  MenuButton(View label, std::vector<MenuItem> items)
      : Pressable(std::move(label)), items_(std::move(items)) {}

 private:
  void act(Node& node) const override {
    const Rect& bounds = node.bounds();
    openMenu(items_, node.tree(), {bounds.x, bounds.bottom()});
  }
  Role role() const override { return Role::menuButton; }

  std::vector<MenuItem> items_;
};

class WithContextMenu final : public Wrapper {
 public:
  WithContextMenu(View content, std::vector<MenuItem> items)
      : Wrapper(std::move(content)), items_(std::move(items)) {}
  Difference differenceFrom(const Element&) const override { return Difference::none; }
  const std::vector<MenuItem>* contextMenu() const override { return &items_; }

 private:
  std::vector<MenuItem> items_;
};

/// The two small arrows that say that there is more to choose from.
View pickerArrows() {
  const Shape arrows([](const Rect& room) {
    const Point middle = room.center();
    Outline outline;
    for (const double side : {-1.0, 1.0}) {
      outline.moveTo({middle.x - 3, middle.y + side * 2.5})
          .lineTo({middle.x, middle.y + side * 5.5})
          .lineTo({middle.x + 3, middle.y + side * 2.5});
    }
    return outline;
  });
  return arrows.stroked(1.4) | frame({.width = 8, .height = 14});
}

}  // namespace

View pickerOf(const std::string& label, const std::string& shown, std::vector<MenuItem> items) {
  return menu(hstack({.spacing = 8}, text(shown), pickerArrows()), std::move(items)) |
         accessibility({.label = label, .value = shown});
}

}  // namespace views

View menu(View label, std::vector<MenuItem> items) {
  return views::make<views::MenuButton>(std::move(label), std::move(items));
}

View menu(std::string title, std::vector<MenuItem> items) {
  return menu(text(std::move(title)), std::move(items));
}

Modifier contextMenu(std::vector<MenuItem> items) {
  return [=](View view) { return views::make<views::WithContextMenu>(std::move(view), items); };
}
