#include "TidewellUI/Animals/MacNowAnimalChooser.h"

#include "TidewellUI/Animals/MacNowSprites.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "views/Views.h"

namespace {

/// The animal on the lower edge of a square, in which the tallest has room.
View portrait(MacNowAnimal animal, double pixelSize) {
  constexpr int pixels = 16;
  return TidewellPixelSpriteView{MacNowSprites::sprite(animal, MacNowSprites::Mood::idle), pixelSize}
         | frame({.width = pixels * pixelSize, .height = pixels * pixelSize, .alignment = Alignment::bottom});
}

struct AnimalCell {
  MacNowAnimal animal;
  bool isSelected;
  std::function<void()> choose;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const Color fill =
        isSelected ? TidewellDesign::subtleFill(context[Environment::colorScheme]) : Color::clear();
    const View picture = portrait(animal, scaledPixelLength(3, context))
                         | padding(scaledPixelLength(6, context)) | background(fill)
                         | background(palette.groupedBackground) | padding(scaledPixelLength(2, context))
                         | background(isSelected ? palette.controlBorder : Color::clear());
    return button(picture, choose) | buttonStyle(PlainButtonStyle())
           | accessibility({.label = displayName(animal, copy), .isOn = isSelected, .isOneOfSeveral = true})
           | tooltip(displayName(animal, copy));
  }
};

struct AnimalGrid {
  Binding<MacNowAnimal> animal;
  std::function<void()> close;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const double spacing = scaledPixelLength(4, context);
    const MacNowAnimal selected = animal.get();
    const auto cell = [&](MacNowAnimal choice) {
      return AnimalCell{choice, choice == selected,
                        [animal = animal, close = close, choice] {
                          animal.set(choice);
                          close();
                        },
                        copy};
    };
    return grid(ColumnGrid{.columns = 4, .columnSpacing = spacing, .rowSpacing = spacing},
                forEach(allCases<MacNowAnimal>(), cell))
           | oneTabStop() | padding(scaledPixelLength(12, context))
           | background(TidewellDesign::palette(context).groupedBackground);
  }
};

}  // namespace

View MacNowAnimalChooser::body(ViewContext& context) const {
  const auto isChoosing = context.state(false);
  return button(label, [isChoosing] { isChoosing.set(true); })
         | accessibility({.label = title, .value = displayName(animal.get(), copy)}) | tooltip(title)
         | popover(isChoosing.binding(), [animal = animal, copy = copy, isChoosing] {
             return AnimalGrid{animal, [isChoosing] { isChoosing.set(false); }, copy};
           });
}

View MacMainAnimalChooser::body(ViewContext& context) const {
  return MacNowAnimalChooser{portrait(animal.get(), scaledPixelLength(2, context)), title, animal, copy}
         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered}) | idealSize();
}
