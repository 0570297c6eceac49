#include "TidewellUI/Animals/MacMainAnimalIcon.h"

#include <cmath>

#include "TidewellUI/Animals/MacNowSprites.h"

namespace {

constexpr int columns = 22, rows = 19;
/// The row of the grid on which animals stand: the upper edge of the cushion.
constexpr int floorRow = 14;

const TidewellPixelSprite& cushion() {
  static const TidewellPixelSprite sprite(
      {".kkkkkkkkkkkkkkkkkkkk.", "kssssssssssssssssssssk", "kssssssssssssssssslssk", "kssssssssssssssssssssk",
       ".kkkkkkkkkkkkkkkkkkkk."},
      {{"k", {0x3A2A20, 0x3A2A20}}, {"s", {0xDCD2C3, 0xDCD2C3}}, {"l", {0xE39A4A, 0xE39A4A}}});
  return sprite;
}

/// With corners that are parts of circles, unlike those of views.
Outline ground(const Rect& room) {
  const double radius = room.width * 0.21875;
  const double left = room.x + radius, right = room.right() - radius;
  const double top = room.y + radius, bottom = room.bottom() - radius;
  return Outline()
      .arc({right, top}, radius, -90, 0)
      .arc({right, bottom}, radius, 0, 90)
      .arc({left, bottom}, radius, 90, 180)
      .arc({left, top}, radius, 180, 270)
      .close();
}

}  // namespace

namespace MacMainAnimalIconScene {

std::vector<Cell> cells(MacNowAnimal animal) {
  std::vector<Cell> cells;
  const auto add = [&](const TidewellPixelSprite& sprite, int column, int row) {
    for (const auto& cell : sprite.cells())
      cells.push_back({cell.column + column, cell.row + row, cell.color.lightHex});
  };
  const TidewellPixelSprite& sprite = MacNowSprites::sprite(animal, MacNowSprites::Mood::idle);
  add(cushion(), 0, floorRow);
  add(sprite, (columns - sprite.width()) / 2, floorRow + 1 - sprite.height());
  return cells;
}

Layout layout(const Rect& room) {
  const int width = static_cast<int>(room.width);
  const int cellSize = static_cast<int>(width * 0.78 / columns);
  return {cellSize, static_cast<int>(room.x) + (width - columns * cellSize) / 2,
          static_cast<int>(room.y) + (width - rows * cellSize) / 2};
}

void draw(MacNowAnimal animal, Canvas& canvas, const Rect& room) {
  const auto [cellSize, x, y] = layout(room);
  const double size = cellSize;
  for (const Cell& cell : cells(animal))
    canvas.fill(Rect{x + size * cell.column, y + size * cell.row, size, size}, Color::hex(cell.hex));
}

}  // namespace MacMainAnimalIconScene

Image mainAnimalAppIconImage(MacNowAnimal animal, int width) {
  const double edge = std::round(width * 100 / 1024.0);
  const Rect room = {edge, edge, width - 2 * edge, width - 2 * edge};
  return Image::drawn({double(width), double(width)}, [&](Canvas& canvas) {
    canvas.fill(ground(room), Color::hex(0xFBF4E8));
    MacMainAnimalIconScene::draw(animal, canvas, room);
  });
}
