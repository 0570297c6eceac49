#include "TidewellUI/Animals/MacMenuBarCatView.h"

#include "TidewellUI/Animals/MacNowSprites.h"

View MacMenuBarCatView::body(ViewContext&) const {
  return TidewellPixelSpriteView{MacNowSprites::sprite(animal, MacNowSprites::Mood::idle), 3};
}

Image MacMenuBarCatView::statusItemImage(MacNowAnimal animal) {
  const TidewellPixelSprite& sprite = MacNowSprites::sprite(animal, MacNowSprites::Mood::idle);
  const Size size(sprite.width(), sprite.height());
  return Image::drawn(size, [&](Canvas& canvas) {
    for (const auto& cell : sprite.cells())
      canvas.fill(Rect{double(cell.column), double(cell.row), 1, 1}, Color::black());
  });
}
