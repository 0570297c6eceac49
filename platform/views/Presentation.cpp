#include "views/Presentation.h"

#include <algorithm>
#include <array>

#include "views/Accessibility.h"
#include "views/Button.h"
#include "views/Effects.h"
#include "views/Events.h"
#include "views/Focus.h"
#include "views/Layout.h"
#include "views/Scroll.h"
#include "views/Shape.h"
#include "views/Stacks.h"
#include "views/Text.h"
#include "views/tree/Arranging.h"
#include "views/tree/PanelColors.h"
#include "views/tree/Semantics.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

constexpr double margin = 24;
constexpr double cornerRadius = 12;
constexpr double arrowHeight = 8;
constexpr double edgeDistance = 8;
const Shadow panelShadow = {Color::black().withOpacity(0.3), 24, {0, 8}};

PanelStyle panelStyleOf(const ViewContext& context) {
  return panelColors(context[panelStyleKey], context[Environment::colorScheme]);
}

const Semantics* firstHeader(const std::vector<Semantics>& elements) {
  for (const Semantics& element : elements) {
    const Semantics* header = element.isHeader ? &element : firstHeader(element.children);
    if (header) return header;
  }
  return nullptr;
}

class Modal final : public TransparentWrapper {
 public:
  using TransparentWrapper::TransparentWrapper;
  bool isModal() const override { return true; }
  void describe(Node& node, std::vector<Semantics>& elements) const override {
    Semantics dialog = {.node = &node, .role = Role::dialog, .bounds = node.bounds()};
    if (const Semantics* title = firstHeader(elements)) dialog.label = title->label;
    dialog.children = std::exchange(elements, {});
    elements.push_back(std::move(dialog));
  }
};

/// A view with something that comes up over the window.
class Presenter : public Element {
 public:
  Presenter(View content, View presented) : views_{std::move(content), std::move(presented)} {}

  std::span<const View> children(Node&) const override { return views_; }
  bool isTransparent() const override { return true; }
  bool presents(size_t index) const override { return index == 1; }
  Difference update(Node& node, const Element*) const override {
    node.tree().addPresenter(node);
    return Difference::none;
  }
  Arrangement arrangePresented(Node&, const std::vector<Node*>& boxes, Size window) const override {
    Arrangement arrangement;
    for (Node* box : boxes) {
      const Size size = box->answer(window).size;
      arrangement.children.push_back({box, Rect::at(placeFor(*box, size, window), size), window});
    }
    return arrangement;
  }

 private:
  /// In the middle. Where its buttons would come up under what people have just pressed, it stands higher by
  /// as much: a second press there answers nothing, however slowly it follows.
  static Point placeFor(Node& panel, Size size, Size window) {
    struct Beginning {
      std::optional<double> rise;
    };
    std::optional<double>& rise = panel.data<Beginning>().rise;
    const Point middle = alignedOrigin(Alignment::center, size, window);
    if (!rise) {
      panel.place(Rect::at(middle, size), window);
      rise = riseOf(panel, middle.y);
    }
    return {middle.x, std::max(0.0, middle.y - *rise)};
  }

  static double riseOf(const Node& panel, double room) {
    constexpr double reach = 30;  // Of a finger, or a hand that trembles.
    const auto pressed = panel.tree().interaction().haste().place();
    const Rect buttons = controlsIn(panel);
    if (!pressed || !buttons.insetBy(-reach).contains(*pressed)) return 0;
    const double rise = std::min(buttons.height + 2 * reach, room);
    return buttons.movedBy({0, -rise}).contains(*pressed) ? 0 : rise;
  }

  static Rect controlsIn(const Node& node) {
    if (!node.element().isTransparent() && !node.isPlaced()) return {};
    if (node.element().takesFocus(node)) return node.placeInWindow();
    Rect all;
    for (const auto& child : node.children()) {
      if (child) all = all.united(controlsIn(*child));
    }
    return all;
  }

  std::array<View, 2> views_;
};

/// As large as the content would like to be, as far as there is room.
View atIdealSizeWithin(View content) {
  return offering(
      [](const ProposedSize& room, const LayoutChild& child) {
        const double width = std::min(child.size({}).width, room.width.value_or(unlimited));
        return ProposedSize{width, std::min(child.size({width, {}}).height, room.height.value_or(unlimited))};
      },
      std::move(content));
}

struct SheetPanel {
  View content;

  View body(ViewContext& context) const {
    const PanelStyle colors = panelStyleOf(context);
    return group(Color::black().withOpacity(0.3) | blocksClicks(),
                 atIdealSizeWithin(content) | background(colors.ground)
                     | clipped(roundedRectangle(cornerRadius))
                     | overlay(roundedRectangle(cornerRadius).border(colors.border.withOpacity(0.5), 1))
                     | background(roundedRectangle(cornerRadius).filled(colors.ground, panelShadow))
                     | padding(margin))
           | modal();
  }
};

/// The colour says what a button does, not which one Return presses: the ring around it does that.
struct DialogButtonStyle {
  PanelStyle colors;
  Dialog::Button::Role role;

  View body(ViewContext&, const ButtonLook& look) const {
    using Role = Dialog::Button::Role;
    const Shape shape = roundedRectangle(8);
    const Color ink = role == Role::cancel   ? colors.text
                      : role == Role::normal ? colors.textOnAccent
                                             : colors.ground;
    const View fill = role == Role::cancel
                          ? shape.border(colors.border, 1)
                          : shape.filled(role == Role::normal ? colors.accent : colors.destructive);
    const Color shade = role == Role::cancel ? colors.text : Color::black();
    const View veil = when(look.isHovered, [&] { return shape.filled(shade.withOpacity(0.1)); });
    return look.label | foreground(ink) | padding({.horizontal = 16, .vertical = 6})
           | frame({.minWidth = 80, .minHeight = 32}) | background(group(fill, veil))
           | opacity(look.isPressed ? 0.7 : 1);
  }
  bool operator==(const DialogButtonStyle&) const = default;
};

struct DialogPanel {
  Dialog dialog;

  View body(ViewContext& context) const {
    const PanelStyle colors = panelStyleOf(context);
    const auto buttonFor = [&](const Dialog::Button& each) {
      View result = button(text(each.title) | font({14 * colors.textScale, Weight::medium}), each.action)
                    | buttonStyle(DialogButtonStyle{colors, each.role});
      if (each.role == Dialog::Button::Role::cancel) result = result | shortcut(Shortcut::cancelAction());
      if (each.isDefault) result = result | shortcut(Shortcut::defaultAction());
      if (each.role == Dialog::Button::Role::destructive) result = result | offUntilCalm();
      return result;
    };
    const View buttons = forEach(dialog.buttons, buttonFor);
    const View answers = firstThatFits(Axis::horizontal, hstack({.spacing = 10}, buttons),
                                       vstack({.alignment = Alignment::trailing}, buttons))
                         | fillWidth(Alignment::trailing);
    const View question = vstack({.alignment = Alignment::leading, .spacing = 8},
                                 text(dialog.title) | font({16 * colors.textScale, Weight::semibold})
                                     | foreground(colors.text) | accessibility({.isHeader = true}),
                                 when(!dialog.message.empty(), [&] {
                                   return text(dialog.message) | font({14 * colors.textScale})
                                          | foreground(colors.secondaryText);
                                 }));
    const StackOptions column = {.alignment = Alignment::leading, .spacing = 20};
    // The answers stay in sight, however long the question is.
    return firstThatFits(
               Axis::vertical, vstack(column, question, answers),
               vstack(column, scroll(question | padding({.trailing = 12}) | fillWidth(Alignment::leading)),
                      answers))
           | padding(20) | frame({.idealWidth = 440 * colors.textScale, .maxWidth = 440 * colors.textScale});
  }
};

/// A rounded panel with an arrow whose tip touches the middle of `anchor`'s edge, larger by `rim`.
Shape bubble(std::shared_ptr<Rect> anchor, double rim) {
  return Shape([anchor = std::move(anchor), rim](const Rect& area) {
    const Rect room = area.insetBy(-rim);
    const Rect panel = {room.x, room.y + arrowHeight, room.width, room.height - 2 * arrowHeight};
    const double reach = cornerRadius + arrowHeight;
    const double tip =
        std::clamp(anchor->center().x, room.x + reach, std::max(room.x + reach, room.right() - reach));
    const bool isBelow = room.center().y > anchor->center().y;
    const double edge = isBelow ? panel.y + 0.5 : panel.bottom() - 0.5;
    Outline outline;
    outline.addRoundedRect(panel, cornerRadius);
    outline.moveTo({tip - arrowHeight, edge}).lineTo({tip, isBelow ? room.y : room.bottom()});
    outline.lineTo({tip + arrowHeight, edge}).close();
    return outline;
  });
}

/// For what is pressed without being seen.
struct UnseenStyle {
  View body(ViewContext&, const ButtonLook& look) const { return look.label; }
  bool operator==(const UnseenStyle&) const = default;
};

struct PopoverPanel {
  std::function<View()> content;
  Binding<bool> isShown;
  std::shared_ptr<Rect> anchor;

  View body(ViewContext& context) const {
    const PanelStyle colors = panelStyleOf(context);
    const auto close = [isShown = isShown] { isShown.set(false); };
    const View behind = button(Color::clear(), close) | shortcut(Shortcut::cancelAction()) | notFocusable()
                        | accessibilityHidden() | buttonStyle(UnseenStyle{});
    const View ground = group(bubble(anchor, 1).filled(colors.border.withOpacity(0.5), panelShadow),
                              bubble(anchor, 0).filled(colors.ground));
    return group(behind, atIdealSizeWithin(content() | background(colors.ground)
                                           | clipped(roundedRectangle(cornerRadius))
                                           | padding({.vertical = arrowHeight}) | background(ground)))
           | modal();
  }
};

class PopoverPresenter final : public Presenter {
 public:
  PopoverPresenter(View content, std::function<View()> panel, Binding<bool> isShown)
      : Presenter(std::move(content), {}), panel_(std::move(panel)), isShown_(std::move(isShown)) {}

  std::span<const View> children(Node& node) const override {
    Standing& standing = node.data<Standing>();
    standing.views = {Presenter::children(node).front(),
                      isShown_.get() ? View(PopoverPanel{panel_, isShown_, standing.anchor}) : View()};
    return standing.views;
  }

  /// The first box lies behind everything, the second is the popover itself.
  Arrangement arrangePresented(Node& node, const std::vector<Node*>& boxes, Size window) const override {
    Arrangement arrangement;
    if (boxes.size() != 2) return arrangement;
    const Rect anchor = *node.data<Standing>().anchor = node.placeInWindow();
    const ProposedSize room = {window.width - 2 * edgeDistance, window.height};
    const Size size = boxes[1]->answer(room).size;
    const bool fitsBelow = anchor.bottom() + size.height <= window.height || anchor.y < size.height;
    const double rightmost = std::max(edgeDistance, window.width - size.width - edgeDistance);
    const Point origin = {std::clamp(anchor.center().x - size.width / 2, edgeDistance, rightmost),
                          fitsBelow ? std::min(anchor.bottom(), std::max(0.0, window.height - size.height))
                                    : anchor.y - size.height};
    arrangement.children = {{boxes[0], Rect::at({}, window), window},
                            {boxes[1], Rect::at(origin, size), room}};
    return arrangement;
  }

 private:
  /// One view may stand in several arrangements, each with a place of its own.
  struct Standing {
    std::shared_ptr<Rect> anchor = std::make_shared<Rect>();
    std::array<View, 2> views;
  };
  std::function<View()> panel_;
  Binding<bool> isShown_;
};

}  // namespace

PanelStyle panelColors(const std::optional<PanelStyle>& wanted, ColorScheme scheme) {
  if (wanted) return *wanted;
  if (scheme == ColorScheme::dark) {
    return {.ground = Color::hex(0x2E2E30),
            .text = Color::white(),
            .secondaryText = Color::hex(0xB5B5BA),
            .border = Color::hex(0x6E6E73),
            .accent = Color::hex(0x3E7BD6),
            .textOnAccent = Color::white(),
            .destructive = Color::hex(0xFF6B64)};
  }
  return {.ground = Color::hex(0xF6F6F6),
          .text = Color::hex(0x1D1D1F),
          .secondaryText = Color::hex(0x5F5F64),
          .border = Color::hex(0x8E8E93),
          .accent = Color::hex(0x2F6BC4),
          .textOnAccent = Color::white(),
          .destructive = Color::hex(0xC4281C)};
}

}  // namespace views

Modifier panelStyle(PanelStyle style) {
  return environment(views::panelStyleKey, style);
}

Modifier modal() {
  return [](View view) { return views::make<views::Modal>(std::move(view)); };
}

Modifier sheet(View content) {
  return [=](View view) {
    const View panel = content.isNothing() ? View() : View(views::SheetPanel{content});
    return views::make<views::Presenter>(std::move(view), panel);
  };
}

Modifier dialog(std::optional<Dialog> dialog) {
  return sheet(when(dialog, [](const Dialog& shown) { return views::DialogPanel{shown} | id(shown.id); }));
}

Modifier popover(Binding<bool> isShown, std::function<View()> content) {
  return [=](View view) { return views::make<views::PopoverPresenter>(std::move(view), content, isShown); };
}
