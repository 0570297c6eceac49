/*
 * Builds the content of the menu bar window from a snapshot: the animal before a night sky, the
 * free space, the load of the machine and the buttons. `body` has `strings` turn the snapshot into
 * words and hands them to the small views above it, which leave out what has no value. It changes
 * nothing itself; clicks go out through `onOpenDashboard` and `onQuit`.
 */
#include "TidewellUI/MenuBar/TidewellMenuBarStatusContent.h"

#include "TidewellUI/Animals/MacMenuBarCatView.h"
#include "TidewellUI/Design/MacNightSkyStarsView.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellHeroButtonStyle.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/MacCleanBar.h"
#include "views/Views.h"

namespace {

struct FreeSpaceCard {
  TidewellMenuBarFreeSpaceCard words;

  // Screen readers get the one label of the card instead of its parts, so a line that is added
  // here is heard only if `accessibilityLabel` has it too.
  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const auto smallText = [&](const std::string& line, Weight weight = Weight::regular) {
      return text(line) | tidewellFont({12, weight}) | foreground(palette.secondaryText);
    };
    // The label and the detail are always there, while the big value and the bar appear only when
    // they are known.
    return vstack({.alignment = Alignment::leading, .spacing = 6}, smallText(words.label, Weight::semibold),
                  when(words.value,
                       [&](const std::string& value) {
                         // A long value stays on one line and shrinks to half its size at most,
                         // from 28 to 14. Digits of equal width keep it from jittering when the
                         // number changes.
                         return text(value) | tidewellFont({28, Weight::bold, FontDesign::rounded})
                                | equalWidthDigits() | lineLimit(1) | shrinkingTo(0.5)
                                | foreground(palette.ink);
                       }),
                  smallText(words.detail),
                  when(words.usedFraction,
                       [](double used) { return MacCleanBarView{MacCleanRingUsage{.used = used}, 8}; }))
           | padding(14) | fillWidth(Alignment::leading)
           | tidewellSurface(TidewellSurfaceLevel::grouped, RowCard::cornerRadius)
           | accessibility({.children = Accessibility::Children::ignored, .label = words.accessibilityLabel});
  }
};

/// How busy the machine is, as far as it says so.
struct MachineLines {
  std::optional<std::string> processor, memory;

  View body(ViewContext& context) const {
    // Leaves before the padding is added, so that no empty row with margins is made.
    if (!processor && !memory) return {};
    const auto line = [](const std::string& words) { return View(text(words)); };
    // At least one of them is set here, so `*memory` is there whenever `processor` isn't. Two
    // lines stand 12 apart side by side or 4 apart below each other; a single one needs no such
    // choice.
    const View lines = processor && memory
                           ? besideOrBelow({.beside = 12, .below = 4}, line(*processor), line(*memory))
                           : line(processor ? *processor : *memory);
    return lines | tidewellFont({12}) | equalWidthDigits()
           | foreground(TidewellDesign::palette(context).secondaryText) | padding({.horizontal = 4});
  }
};

// What stands beside the title is hidden from screen readers, so the title alone has to say what
// the button does.
View quietButton(const std::string& title, const View& beside, const std::function<void()>& action) {
  return button(hstack({.alignment = Alignment::firstTextBaseline, .spacing = 6},
                       text(title) | tidewellFont({14, Weight::medium}), beside | accessibilityHidden()),
                action)
         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet});
}

}  // namespace

View TidewellMenuBarStatusContent::body(ViewContext& context) const {
  const TidewellCopy& copy = strings.copy;
  // The width is filled before the background is set, so the sky spans the row and not just the
  // animal. The stars begin at 76 and the animal at 14, which keeps the first 62 points of the
  // animal's side free of them.
  const View animal = MacMenuBarCatView{mainAnimal} | padding({.leading = 14}) | fillWidth(Alignment::leading)
                      | background(MacNightSkyStarsView{tidewellTheme(context)} | padding({.leading = 76}));
  const View openButton = quietButton(
      strings.openTitle(), symbol(TidewellSymbol::chevronRight) | tidewellFont({12}), onOpenDashboard);
  // The words "Ctrl+Q" are only a hint and don't bind the key; `shortcut` does. Both have to
  // change together.
  const View quitButton = quietButton(copy.text("종료", "Quit"),
                                      text("Ctrl+Q") | tidewellFont({14})
                                          | foreground(TidewellDesign::palette(context).secondaryText),
                                      onQuit)
                          | shortcut(Shortcut::command('q'));
  // The last row has room of its own below its words, and all of it fits without scrolling.
  constexpr Padding inset = {.horizontal = 16, .top = 16, .bottom = 4};
  // The animal and the card have a stack of their own, because their spacing of -3 moves the card
  // up into the animal's row, while the other rows stay 12 apart. The big button and the quiet one
  // both call `onOpenDashboard`.
  return vstack(
             {.alignment = Alignment::leading, .spacing = 12},
             vstack({.alignment = Alignment::leading, .spacing = -3}, animal,
                    FreeSpaceCard{strings.freeSpaceCard(snapshot)}),
             MachineLines{strings.cpuText(snapshot), strings.memoryText(snapshot)},
             button(text(copy.text("{}…", "{}…", copy.text("저장공간 점검하기", "Check Storage")))
                        | tidewellFont({16, Weight::bold}) | textAlignment(Alignment::center) | fillWidth(),
                    onOpenDashboard)
                 | buttonStyle(TidewellHeroButtonStyle{}),
             besideOrBelow({.beside = 12, .below = 0}, openButton, quitButton))
         | fillWidth(Alignment::leading) | padding(inset);
}
