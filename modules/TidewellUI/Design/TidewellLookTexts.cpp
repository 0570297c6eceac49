#include "TidewellUI/Design/TidewellLookTexts.h"

std::string appearanceModeName(TidewellAppearanceMode mode, const TidewellCopy& copy) {
  switch (mode) {
    case TidewellAppearanceMode::system:
      return copy.text("시스템", "System");
    case TidewellAppearanceMode::light:
      return copy.text("라이트", "Light");
    case TidewellAppearanceMode::dark:
      return copy.text("다크", "Dark");
    case TidewellAppearanceMode::nightSky:
      return copy.text("우주", "Night sky");
  }
  return {};
}

std::string textScaleName(TidewellTextScale scale, const TidewellCopy& copy) {
  switch (scale) {
    case TidewellTextScale::standard:
      return copy.text("표준", "Standard");
    case TidewellTextScale::large:
      return copy.text("크게", "Large");
    case TidewellTextScale::extraLarge:
      return copy.text("아주 크게", "Extra Large");
  }
  return {};
}

std::string sizePreviewLabel(TidewellTextScale scale, const TidewellCopy& copy) {
  return copy.text("{} 크기 미리보기", "Preview at {} size", textScaleName(scale, copy));
}
