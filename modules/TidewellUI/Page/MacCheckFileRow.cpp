/*
 * Lays out a row with a name, a path, a size and a button that reveals the item. With a
 * `selection`, `body` takes the line whose information is itself a button for choosing; without
 * one, it takes plain information with a bordered button. Both lines get their texts from
 * `information`. `selectableLine` reads `selection` unchecked, so it may be called only when there
 * is one, as `body` does.
 */
#include "TidewellUI/Page/MacCheckFileRow.h"

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellCheckboxMark.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/RevealButton.h"
#include "views/Views.h"

View MacCheckFileRow::body(ViewContext& context) const {
  const View line = selection ? selectableLine(context) : revealOnlyLine(context);
  // Lets `whyHere` start where the row's texts start: 20 for the mark, scaled with the text, and
  // the 12 of spacing in `selectableLine`. If that spacing changes, this has to change with it.
  // Without a mark the texts start at 0.
  const double textStart = selection ? scaledFontSize(20, context) + 12 : 0;
  return vstack({.alignment = Alignment::leading, .spacing = 6}, hstack({.spacing = 10}, line, accessory),
                whyHere | padding({.leading = textStart}))
         | padding({.horizontal = 14, .vertical = 10}) | fillWidth(Alignment::leading);
}

View MacCheckFileRow::information(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const View name = text(title) | tidewellFont({14, Weight::medium}) | foreground(palette.ink)
                    | lineLimit(1, Truncation::middle);
  const View word = when(titleNote, [&](const std::string& words) {
    return text(words) | tidewellFont({12}) | foreground(palette.secondaryText) | lineLimit(1);
  });
  // The word goes below the name when both don't fit on one line. The size keeps its ideal size,
  // so it's the name and the path that get shortened in a narrow row.
  return hstack(
      {.spacing = 12},
      vstack({.alignment = Alignment::leading, .spacing = 2},
             firstThatFits(Axis::horizontal, hstack({}, name, word),
                           vstack({.alignment = Alignment::leading, .spacing = 2}, name, word)),
             text(subtitle) | tidewellFont({11, Weight::regular, FontDesign::monospaced})
                 | foreground(palette.secondaryText) | lineLimit(1, Truncation::middle),
             when(note,
                  [&](const std::string& words) {
                    return text(words) | tidewellFont({12}) | foreground(palette.secondaryText);
                  })),
      spacer(8),
      text(sizeText) | tidewellFont({14}) | equalWidthDigits() | foreground(palette.ink) | idealSize());
}

View MacCheckFileRow::selectableLine(ViewContext& context) const {
  const View mark = TidewellCheckboxMark{.isOn = selection->isOn, .isEnabled = selection->isEnabled};
  // The style leaves the words of a row that can't be chosen as clear as those of the others.
  const View choice =
      button(hstack({.spacing = 12}, mark, information(context) | accessibilityHidden()), selection->onToggle)
      | buttonStyle(MacCheckBundlePressableStyle()) | withoutFocusRing() | disabled(!selection->isEnabled)
      | accessibility({.label = selection->accessibilityLabel, .hint = selection->accessibilityHint});
  // The reveal button stands beside the choice and not within it, so it isn't disabled along with
  // a row that can't be chosen.
  return group(choice, RevealButton{revealTitle, title, onReveal});
}

View MacCheckFileRow::revealOnlyLine(ViewContext& context) const {
  const View words = information(context);
  const double enough = scaledFontSize(200, context);
  // The title is added to the label, as the buttons of several rows would otherwise be read out
  // alike.
  const View reveal = button(revealTitle, onReveal)
                      | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
                      | accessibility({.label = revealTitle + ", " + title});
  // In the first layout the words ask for 200 points, scaled with the text, whatever their real
  // length. A long name is thus shortened beside the button, and the button goes below only when
  // even that width isn't there.
  return firstThatFits(
      Axis::horizontal,
      hstack({.spacing = 12},
             words | frame({.minWidth = enough, .idealWidth = enough, .maxWidth = unlimited}),
             reveal | idealWidth()),
      vstack({.alignment = Alignment::leading, .spacing = 6}, words, reveal));
}
