#pragma once

#include <QFont>
#include <QTextLayout>
#include <memory>
#include <string>

#include "views/tree/TextStyle.h"

namespace views {

/// The toolkit's font for `font`, with faces for all scripts of the interface. Han characters take
/// the form of `language`.
const QFont& toolkitFont(const Font& font, const std::string& language);

/// All that decides how a text is laid out, its width aside.
struct TextLook {
  std::string text;
  Font font;
  std::string language;
  LineLimit limit;
  Alignment alignment = Alignment::leading;
  double smallestScale = 1;
  bool hasEqualWidthDigits = false;
  bool isUnderlined = false;

  bool operator==(const TextLook&) const = default;
};

/// A text laid out in a width, ready to be painted.
struct TextLayout {
  QTextLayout lines;
  Size size;
  double firstBaseline = 0;
  bool isCut = false;

  /// Layouts are kept for the texts and widths that were used lately.
  static std::shared_ptr<const TextLayout> of(const TextLook& look, double width);
};

}  // namespace views
