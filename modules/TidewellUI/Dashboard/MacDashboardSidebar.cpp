#include "TidewellUI/Dashboard/MacDashboardSidebar.h"

#include "TidewellUI/Check/MacCheckFreeSpace.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellFlatBar.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "views/Views.h"

namespace {

std::string sectionTitle(MacDashboardSection section, const TidewellCopy& copy) {
  switch (section) {
    case MacDashboardSection::dashboard:
      return copy.text("비우기", "Clean");
    case MacDashboardSection::agents:
      return copy.text("에이전트", "Agents");
    case MacDashboardSection::reviewEvidence:
      return copy.text("기록", "Records");
    case MacDashboardSection::settings:
      return copy.text("설정", "Settings");
  }
  return {};
}

TidewellSymbol sectionSymbol(MacDashboardSection section) {
  switch (section) {
    case MacDashboardSection::dashboard:
      return TidewellSymbol::sparkles;
    case MacDashboardSection::agents:
      return TidewellSymbol::terminal;
    case MacDashboardSection::reviewEvidence:
      return TidewellSymbol::clockArrowCirclepath;
    case MacDashboardSection::settings:
      return TidewellSymbol::gearshape;
  }
  return {};
}

struct SidebarRow {
  MacDashboardSection section;
  bool isSelected;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const auto isHovered = context.state(false);
    const auto& palette = TidewellDesign::palette(context);
    const auto shape = roundedRectangle(8);
    const View fill = shape.filled(TidewellDesign::subtleFill(context[Environment::colorScheme]));
    const View ring = shape.border(palette.controlBorder, 2) | seenInFocus();
    const View ground = isSelected ? fill | overlay(ring) : when(*isHovered, [&] { return fill; });
    return hstack({.spacing = 8}, symbol(sectionSymbol(section)), text(sectionTitle(section, copy)))
           | tidewellFont({14, isSelected ? Weight::semibold : Weight::regular})
           | foreground(palette.ink)
           // At the end there's just enough for the longest name in the largest text.
           | padding({.leading = 10, .trailing = 4, .top = 7, .bottom = 7}) | fillWidth(Alignment::leading)
           | background(ground) | padding({.horizontal = 10})
           | onHover([isHovered](bool isInside) { isHovered.set(isInside); });
  }
};

/// "120 GB free of 500 GB", below a bar.
struct DiskFooter {
  std::optional<DiskCapacitySnapshot> disk;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const std::optional<double> used = diskUsage(disk).used;
    const std::string line = used ? freeOfTotalText(disk->freeBytes, disk->totalBytes, copy) : "—";
    return vstack({.alignment = Alignment::leading, .spacing = 6},
                  when(used, [](double share) { return TidewellFlatBar{share} | accessibilityHidden(); }),
                  text(line) | tidewellFont({12}) | equalWidthDigits()
                      | foreground(TidewellDesign::palette(context).secondaryText))
           | padding(14) | fillWidth(Alignment::leading);
  }
};

}  // namespace

View MacDashboardSidebar::body(ViewContext&) const {
  const View list = selectionList<MacDashboardSection>(
      entries, selectedSection,
      [&](MacDashboardSection section, bool isSelected) { return SidebarRow{section, isSelected, copy}; });
  return vstack({.alignment = Alignment::leading, .spacing = 0},
                list | accessibility({.label = copy.text("탐색", "Navigation")}) | withoutFocusRing()
                    | padding({.top = 12}),
                spacer(), DiskFooter{disk, copy})
         | frame({.width = width, .maxHeight = unlimited});
}
