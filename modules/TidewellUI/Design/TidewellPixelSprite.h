#pragma once

#include <map>
#include <string>
#include <vector>

#include "TidewellUI/Design/TidewellSceneDesign.h"
#include "TidewellUI/Design/TidewellTheme.h"
#include "views/Canvas.h"

/// A small picture written as text, a character for each pixel:
///
///     const TidewellPixelSprite eye({".##.", "#oo#", ".##."}, {{"#", {0x4A3629, 0xF3E9DA}}, {"o", {…}}});
///
/// Characters without a colour leave the ground as it is.
class TidewellPixelSprite {
 public:
  using Palette = std::map<std::string, TidewellSceneDesign::SceneColor, std::less<>>;
  struct Cell {
    int column;
    int row;
    TidewellSceneDesign::SceneColor color;
    bool operator==(const Cell&) const = default;
  };

  TidewellPixelSprite() = default;
  TidewellPixelSprite(std::vector<std::string> rows, Palette palette);

  const std::vector<std::string>& rows() const { return rows_; }
  const Palette& palette() const { return palette_; }
  /// The coloured pixels, row by row from the left.
  const std::vector<Cell>& cells() const { return cells_; }
  /// Of the longest row, in pixels.
  int width() const { return width_; }
  int height() const { return static_cast<int>(rows_.size()); }

  /// Paints the sprite with its top left corner at `origin`.
  void draw(Canvas& canvas, Point origin, double pixelSize, TidewellTheme theme) const;

  bool operator==(const TidewellPixelSprite&) const = default;

 private:
  std::vector<std::string> rows_;
  Palette palette_;
  std::vector<Cell> cells_;
  int width_ = 0;
};

/// Shows a sprite in the colours of the theme. Decoration: it isn't read out.
struct TidewellPixelSpriteView {
  TidewellPixelSprite sprite;
  double pixelSize;

  View body(ViewContext& context) const;
};

/// A length of a picture made of pixels, which grows with the texts. In whole points, so that edges stay
/// sharp.
double scaledPixelLength(double length, const ViewContext& context);
