#include "TidewellUI/Design/TidewellPixelSprite.h"

#include <algorithm>
#include <cmath>

#include "TidewellUI/Design/TidewellTextScale.h"
#include "text/Texts.h"
#include "views/Layout.h"

TidewellPixelSprite::TidewellPixelSprite(std::vector<std::string> rows, Palette palette)
    : rows_(std::move(rows)), palette_(std::move(palette)) {
  for (int row = 0; row < height(); ++row) {
    int column = 0;
    for (const std::string_view character : splitIntoCharacters(rows_[static_cast<size_t>(row)])) {
      const auto color = palette_.find(character);
      if (color != palette_.end()) cells_.push_back({column, row, color->second});
      ++column;
    }
    width_ = std::max(width_, column);
  }
}

void TidewellPixelSprite::draw(Canvas& canvas, Point origin, double pixelSize, TidewellTheme theme) const {
  for (const Cell& cell : cells_) {
    // The night sky is lit: it shows the light colours.
    const auto hex = theme == TidewellTheme::dark ? cell.color.darkHex : cell.color.lightHex;
    canvas.fill({origin.x + cell.column * pixelSize, origin.y + cell.row * pixelSize, pixelSize, pixelSize},
                Color::hex(hex));
  }
}

View TidewellPixelSpriteView::body(ViewContext& context) const {
  return canvas([sprite = sprite, pixelSize = pixelSize, theme = tidewellTheme(context)](
                    Canvas& canvas, Size) { sprite.draw(canvas, {}, pixelSize, theme); })
         | frame({.width = sprite.width() * pixelSize, .height = sprite.height() * pixelSize});
}

double scaledPixelLength(double length, const ViewContext& context) {
  return std::max(1.0, std::round(length * scaledFontSize(100, context) / 100));
}
