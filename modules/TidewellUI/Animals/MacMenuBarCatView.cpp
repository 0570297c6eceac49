#include "TidewellUI/Animals/MacMenuBarCatView.h"

#include "TidewellUI/Animals/MacNowSprites.h"

View MacMenuBarCatView::body(ViewContext&) const {
  return TidewellPixelSpriteView{MacNowSprites::sprite(animal, MacNowSprites::Mood::idle), 3};
}

Image MacMenuBarCatView::statusItemImage(MacNowAnimal animal) {
  const TidewellPixelSprite& sprite = MacNowSprites::sprite(animal, MacNowSprites::Mood::idle);
  constexpr double cellSize = 4;  // Desktops make it smaller, which looks better than making it larger.
  const double edge = sprite.width() * cellSize;
  const int rowsAbove = (sprite.width() - sprite.height()) / 2;
  return Image::drawn({edge, edge}, [&](Canvas& canvas) {
    sprite.draw(canvas, {0, rowsAbove * cellSize}, cellSize, TidewellTheme::light);
  });
}
