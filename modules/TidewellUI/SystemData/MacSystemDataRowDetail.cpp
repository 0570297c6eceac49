#include "TidewellUI/SystemData/MacSystemDataRowDetail.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/OffBecause.h"
#include "views/Views.h"

namespace {

constexpr StackOptions onOneLine = {.alignment = Alignment::firstTextBaseline, .spacing = 12};

View line(const std::string& words) {
  return text(words) | idealHeight();
}

View quietLine(const std::string& words, ViewContext& context) {
  return line(words) | foreground(TidewellDesign::palette(context).secondaryText);
}

double labelWidth(const ViewContext& context) {
  return scaledFontSize(96, context);
}

/// Lines with what they are about in front of them.
View labelled(const std::string& label, const View& lines, ViewContext& context) {
  if (lines.isNothing()) return {};
  return hstack(
      onOneLine,
      quietLine(label, context) | frame({.width = labelWidth(context), .alignment = Alignment::leading}),
      vstack({.alignment = Alignment::leading, .spacing = 4}, lines) | fillWidth(Alignment::leading));
}

}  // namespace

View MacSystemDataRowDetail::body(ViewContext& context) const {
  const View link = when(row.guide, [&](const WebPage& page) {
    return button(text(copy.text("공식 안내 보기", "Official guide")) | underlined(), [page] { page.open(); })
           | buttonStyle(PlainButtonStyle()) | tooltip(page.address())
           | padding({.leading = labelWidth(context) + onOneLine.spacing});
  });
  return vstack({.alignment = Alignment::leading, .spacing = 12}, line(row.summary),
                labelled(copy.text("큰 폴더", "Largest folders"), folders(context), context),
                labelled(copy.text("줄이는 법", "How to reduce"), waysToReduce(context), context),
                labelled(copy.text("주의", "Caution"), forEach(row.cautions, line), context), link)
         | tidewellFont({12}) | foreground(TidewellDesign::palette(context).ink)
         | fillWidth(Alignment::leading);
}

View MacSystemDataRowDetail::folders(ViewContext& context) const {
  return forEach(row.largestFolders, [&](const MacSystemDataRow::Folder& folder) {
    return hstack(onOneLine, text(folder.name) | lineLimit(1, Truncation::middle) | tooltip(folder.name),
                  spacer(8), quietLine(folder.sizeText, context) | equalWidthDigits() | idealSize())
           | frame({.maxWidth = scaledFontSize(360, context)})
           | accessibility({.children = Accessibility::Children::combined});
  });
}

View MacSystemDataRowDetail::waysToReduce(ViewContext& context) const {
  const View commands = forEach(row.commands, [&](const MacSystemDataRow::Command& command) {
    return vstack({.alignment = Alignment::leading, .spacing = 2},
                  hstack(onOneLine, quietLine(command.tool, context),
                         line(command.command) | tidewellFont({12, Weight::regular, FontDesign::monospaced})
                             | selectable()),
                  when(command.note, [&](const std::string& note) { return quietLine(note, context); }));
  });
  const View check = when(row.showsCheckButton, [&] {
    const std::string title = copy.text("점검하기", "Run a check");
    return button(title, onCheck) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
           | offBecause(checkObstacle) | accessibility({.label = title + ", " + row.title}) | idealSize()
           | padding({.top = 4});
  });
  return group(when(row.howTo, line), commands,
               when(row.checkCoverageNote, [&](const std::string& note) { return quietLine(note, context); }),
               check);
}
