#include "Gallery.h"

#include "Pages.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSegmentedControl.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "views/Views.h"

namespace {

struct Shown {
  size_t page = 0;
};

template <class Value>
std::vector<std::pair<Value, std::string>> options() {
  std::vector<std::pair<Value, std::string>> named;
  for (const Value value : allCases<Value>()) named.emplace_back(value, rawValue(value));
  return named;
}

struct PageRow {
  std::string name;
  bool isSelected;

  View body(ViewContext& context) const {
    const Color fill = TidewellDesign::subtleFill(context[Environment::colorScheme]);
    return text(name) | tidewellFont({14, isSelected ? Weight::semibold : Weight::regular})
           | padding({.horizontal = 12, .vertical = 8}) | fillWidth(Alignment::leading)
           | background(when(isSelected, [&] { return roundedRectangle(8).filled(fill); }));
  }
};

}  // namespace

View Gallery::body(ViewContext& context) const {
  const auto shown = context.state<Shown>();
  const auto look = context.state<TidewellLook>();

  std::vector<std::pair<AppLanguage, std::string>> languages;
  for (const AppLanguage language : allCases<AppLanguage>())
    languages.emplace_back(language, nativeName(language));
  const View choices =
      hstack({.spacing = 16},
             TidewellSegmentedControl<TidewellAppearanceMode>{look.binding(&TidewellLook::appearanceMode),
                                                              options<TidewellAppearanceMode>()},
             TidewellSegmentedControl<TidewellTextScale>{look.binding(&TidewellLook::textScale),
                                                         options<TidewellTextScale>()},
             picker("Language", look.binding(&TidewellLook::language), languages) | tidewellFont({14})
                 | idealSize());

  const std::vector<Sample> all = pages();
  std::vector<size_t> numbers;
  for (size_t number = 0; number < all.size(); ++number) numbers.push_back(number);
  const View sidebar = selectionList<size_t>(
      numbers, shown.binding(&Shown::page),
      [=](size_t number, bool isSelected) { return PageRow{all[number].name, isSelected}; });

  return hstack({.alignment = Alignment::top, .spacing = 0},
                sidebar | accessibility({.label = "Pages"}) | padding(12)
                    | frame({.width = 200, .maxHeight = unlimited, .alignment = Alignment::top})
                    | tidewellSurface(TidewellSurfaceLevel::grouped),
                vstack({.alignment = Alignment::leading, .spacing = 0}, choices | padding(16),
                       scroll(all[shown->page].content(look->language) | fillWidth(Alignment::topLeading)
                              | padding(24))
                           | id(shown->page)))
         | tidewellSurface(TidewellSurfaceLevel::base) | tidewellLook(*look);
}
