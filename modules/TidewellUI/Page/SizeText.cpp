#include "TidewellUI/Page/SizeText.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

View SizeText::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const TidewellFontSpec number = {20, Weight::bold, FontDesign::rounded};
  return ::text(text) | tidewellFont(isNumber ? number : TidewellFontSpec{14}) | equalWidthDigits()
         | foreground(isNumber ? palette.ink : palette.secondaryText) | idealHeight();
}

View TotalText::body(ViewContext& context) const {
  const FontDesign design = isNumber ? FontDesign::rounded : FontDesign::standard;
  return ::text(text) | tidewellFont({28, Weight::bold, design}) | equalWidthDigits()
         | foreground(TidewellDesign::palette(context).ink) | idealHeight();
}
