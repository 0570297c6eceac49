#include <numeric>

#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGroupedList.h"
#include "TidewellUI/Design/TidewellGroupedRow.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Views.h"

namespace {

struct Size14 {
  std::string words;

  View body(ViewContext& context) const {
    return text(words) | tidewellFont({14}) | equalWidthDigits()
           | foreground(TidewellDesign::palette(context).secondaryText);
  }
};

/// Rows that can be chosen.
struct Choices {
  TidewellCopy copy;

  struct Local {
    bool hasCaches = true;
    bool hasBuilds = false;
  };

  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    const auto row = [&](std::string title, std::string detail, bool Local::* isOn) {
      return button(TidewellGroupedRow{.title = std::move(title),
                                       .detail = std::move(detail),
                                       .accessory = TidewellRowAccessory::checkbox((*local).*isOn),
                                       .trailing = Size14{"1.2 GB"}},
                    [=] { local.set(isOn, !((*local).*isOn)); });
    };
    return TidewellGroupedList{
        .title = copy.text("선택", "Selected"),
        .rows = group(row(copy.text("캐시와 로그", "Caches and logs"),
                          copy.text("앱이 다시 만드는 캐시와 지난 로그예요.",
                                    "Temporarily hidden from cleanup review on this device."),
                          &Local::hasCaches),
                      row(copy.text("개발 도구 캐시·빌드", "Developer caches and builds"),
                          copy.text("지금 쓰는 빌드를 먼저 멈추세요.",
                                    "Developer tool caches are intermediate files created during builds, "
                                    "indexing, and test preparation."),
                          &Local::hasBuilds))};
  }
};

}  // namespace

View listsPage(AppLanguage language) {
  const TidewellCopy copy{language};
  const auto opens = [&](std::string title) {
    return button(TidewellGroupedRow{.title = std::move(title), .accessory = TidewellRowAccessory::chevron()},
                  [] {});
  };
  std::vector<int> numbers(10000);
  std::iota(numbers.begin(), numbers.end(), 1);
  return vstack(
      {.alignment = Alignment::leading}, section("Rows that can be chosen", Choices{language}),
      section("Rows that open something",
              TidewellGroupedList{.rows = group(opens(copy.text("대용량 파일", "Large Files")),
                                                opens(copy.text("다운로드", "Downloads")),
                                                opens(copy.text("휴지통", "Trash")))}),
      section("Ten thousand rows",
              scroll(TidewellGroupedList{
                  .isLazy = true,
                  .rows = forEachInView(numbers, std::identity(),
                                        [](int number) {
                                          return TidewellGroupedRow{
                                              .title = std::to_string(number),
                                              .trailing = Size14{std::to_string(number * 37 % 900) + " MB"}};
                                        })})
                  | frame({.height = 200})));
}
