#include "views/Menu.h"

#include <QMenu>

#include "views/Accessibility.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Stacks.h"
#include "views/Symbol.h"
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
  void act(Node& node) const override { openMenu(items_, node, node.bounds()); }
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
  Outline arrows;
  arrows.moveTo({2, 9}).lineTo({6, 5}).lineTo({10, 9});
  arrows.moveTo({2, 15}).lineTo({6, 19}).lineTo({10, 15});
  return symbol({.lines = arrows, .width = 12});
}

}  // namespace

View pickerOf(const std::string& label, const std::string& shown, std::vector<MenuItem> items) {
  return menu(hstack({.spacing = 8}, text(shown), pickerArrows()), std::move(items))
         | accessibility({.label = label, .value = shown});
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
