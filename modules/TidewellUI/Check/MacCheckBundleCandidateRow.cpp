#include "TidewellUI/Check/MacCheckBundleCandidateRow.h"

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellCheckboxMark.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

std::vector<MenuItem> MacCheckCandidateActions::ignoreItems(const std::string& id,
                                                            const TidewellCopy& copy) const {
  std::vector<MenuItem> items;
  for (const CleanupIgnoreDuration duration : ignoreDurations(id))
    items.push_back(
        {copy.ignoreDurationTitle(duration), [ignore = onIgnore, id, duration] { ignore(id, duration); }});
  return items;
}

std::string candidateToggleHint(bool isOn, const TidewellCopy& copy) {
  return isOn ? copy.text("이 정리 후보 선택을 해제합니다.", "Deselect this cleanup candidate.")
              : copy.text("이 정리 후보를 선택합니다.", "Select this cleanup candidate.");
}

View MacCheckBundleCandidateRow::body(ViewContext& context) const {
  struct Local {
    bool isHovered = false;
    bool hasFocus = false;
  };
  const auto local = context.state<Local>();
  const bool isInHand = local->isHovered || local->hasFocus;
  std::vector<MenuItem> menu = {revealItem()};
  const std::vector<MenuItem> ignoring = actions.ignoreItems(line.id, copy);
  if (!ignoring.empty()) menu.push_back(MenuItem::divider());
  menu.insert(menu.end(), ignoring.begin(), ignoring.end());

  return hstack({.spacing = 8}, toggle(context), when(isInHand, [&] { return buttons(); }),
                text(line.sizeText) | tidewellFont({14}) | equalWidthDigits()
                    | foreground(TidewellDesign::palette(context).ink) | idealSize() | accessibilityHidden())
         | frame({.minHeight = 36}) | padding({.horizontal = 14, .vertical = 2})
         | fillWidth(Alignment::leading) | focused(local.binding(&Local::hasFocus))
         | onHover([=](bool isInside) { local.set(&Local::isHovered, isInside); }) | tooltip(line.path)
         | contextMenu(std::move(menu));
}

View MacCheckBundleCandidateRow::toggle(ViewContext& context) const {
  const View note = when(line.note, [&](const std::string& words) {
    return text(words) | tidewellFont({12}) | foreground(TidewellDesign::palette(context).secondaryText);
  });
  const View words = firstThatFits(
      Axis::horizontal, hstack({.spacing = 10}, title(context), note | lineLimit(1) | idealSize()),
      vstack({.alignment = Alignment::leading, .spacing = 2}, title(context), note | idealHeight()));

  std::vector<Accessibility::Action> more;
  for (const MenuItem& item : actions.ignoreItems(line.id, copy)) more.push_back({item.title, item.action});
  more.insert(more.begin(), {revealItem().title, revealItem().action});
  // As high as the row, but for the line around it in focus.
  return button(hstack({.spacing = 10}, TidewellCheckboxMark{.isOn = line.isOn}, words, spacer(8))
                    | frame({.minHeight = 32}),
                [toggle = actions.onToggle, id = line.id] { toggle(id); })
         | buttonStyle(MacCheckBundlePressableStyle()) | withoutFocusRing()
         | accessibility({.label = spokenName(),
                          .value = line.path,
                          .hint = candidateToggleHint(line.isOn, copy),
                          .actions = std::move(more)});
}

View MacCheckBundleCandidateRow::title(ViewContext& context) const {
  // What stands behind the title stays whole, so the title gives way at its end.
  const View behind = when(line.trailingTitle, [](const std::string& words) {
    return text(" · " + words) | lineLimit(1) | idealSize() | layoutPriority(1);
  });
  const Truncation cut = line.trailingTitle ? Truncation::end : Truncation::middle;
  return hstack({.spacing = 0}, text(line.title) | lineLimit(1, cut), behind) | tidewellFont({14})
         | foreground(TidewellDesign::palette(context).ink);
}

View MacCheckBundleCandidateRow::buttons() const {
  const auto quiet = [&](View control, const std::string& what) {
    return std::move(control) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet}) | idealSize()
           | accessibility({.label = what + ", " + name()});
  };
  const MenuItem reveal = revealItem();
  const std::vector<MenuItem> ignoring = actions.ignoreItems(line.id, copy);
  std::vector<MenuItem> all = ignoring;
  all.insert(all.begin(), reveal);
  const std::string more = copy.text("더 보기", "More actions");

  const View revealButton = quiet(button(reveal.title, reveal.action), reveal.title);
  if (ignoring.empty()) return firstThatFits(Axis::horizontal, revealButton, quiet(menu("…", all), more));
  return firstThatFits(Axis::horizontal,
                       hstack({.spacing = 0}, revealButton,
                              quiet(menu(copy.ignoreMenuTitle(), ignoring), copy.ignoreMenuTitle())),
                       hstack({.spacing = 0}, revealButton, quiet(menu("…", ignoring), more)),
                       quiet(menu("…", all), more));
}

std::string MacCheckBundleCandidateRow::name() const {
  return line.trailingTitle ? line.title + ", " + *line.trailingTitle : line.title;
}

std::string MacCheckBundleCandidateRow::spokenName() const {
  std::string spoken = name();
  if (line.note) spoken += ", " + *line.note;
  spoken += ", " + line.sizeText;
  return spoken;
}

MenuItem MacCheckBundleCandidateRow::revealItem() const {
  return {copy.showInFinderTitle(), [reveal = actions.onReveal, id = line.id] { reveal(id); }};
}
