#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "views/Binding.h"
#include "views/Color.h"
#include "views/View.h"

// What comes up over the rest of the window. While it is there, nothing behind it can be reached.

/// The colours of panels and their buttons. Without it, those of the colour scheme.
struct PanelStyle {
  Color ground;
  Color text;
  Color secondaryText;
  Color border;
  Color accent;
  Color textOnAccent;
  Color destructive;
  /// For users who want larger texts.
  double textScale = 1;
  bool operator==(const PanelStyle&) const = default;
};
Modifier panelStyle(PanelStyle style);

/// Shows `content` on a panel in the middle of the window for as long as it isn't nothing. Nobody
/// but the one who says so closes it: Escape and Return press the buttons in it that ask for them.
/// With another `id`, it is a new sheet with new state.
///
///     page | sheet(when(model->pendingChange(), [&](const Change& change) {
///       return ConsentSheet{change} | id(change.id);
///     }))
Modifier sheet(View content);

struct Dialog {
  struct Button {
    /// It is seen in the button's colour: what can't be undone is `destructive`.
    enum class Role { normal, destructive, cancel };
    std::string title;
    std::function<void()> action;
    Role role = Role::normal;
    /// Return presses it. Escape always presses the one that cancels.
    bool isDefault = false;
  };
  /// A dialog with another id takes the place of the one that is shown.
  std::string id;
  std::string title;
  std::string message;
  std::vector<Button> buttons;
};
/// Asks or tells something for as long as there is a dialog. Every button has to make it go, by
/// what its action changes.
Modifier dialog(std::optional<Dialog> dialog);

/// Shows `content` below the view, with an arrow that points at it, while `isShown` says so. A click
/// elsewhere, or Escape, sets `isShown` to false. The panel's ground fills the arrow as well.
Modifier popover(Binding<bool> isShown, std::function<View()> content);

/// Makes the view the only one in the window that can be reached, for pages that cover others.
Modifier modal();
