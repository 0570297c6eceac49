#pragma once

#include <cstdint>
#include <vector>

#include "TidewellUI/Animals/MacNowAnimal.h"
#include "views/Canvas.h"

/// The main animal on its cushion, as a scene of squares.
namespace MacMainAnimalIconScene {

struct Cell {
  int column = 0;
  int row = 0;  ///< Tall animals begin above the grid, at -1.
  std::uint32_t hex = 0;
  bool operator==(const Cell&) const = default;
};

/// In the order in which they are painted: the animal covers the cushion.
std::vector<Cell> cells(MacNowAnimal animal);

/// Where the grid of squares lies in a square room, in whole points so that its edges are sharp.
struct Layout {
  int cellSize = 0;
  int x = 0;
  int y = 0;
  bool operator==(const Layout&) const = default;
};
Layout layout(const Rect& room);

void draw(MacNowAnimal animal, Canvas& canvas, const Rect& room);

}  // namespace MacMainAnimalIconScene

/// The program's icon with that animal, so many pixels wide. What lies around its rounded ground is clear.
Image mainAnimalAppIconImage(MacNowAnimal animal, int width = 1024);
