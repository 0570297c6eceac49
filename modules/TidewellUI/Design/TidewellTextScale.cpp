#include "TidewellUI/Design/TidewellTextScale.h"

#include <algorithm>
#include <cmath>

#include "views/Text.h"
#include "views/ViewContext.h"

namespace {

const EnvironmentKey<TidewellTextScale> textScaleKey{TidewellTextScale::large};

double sizeFactor(TidewellTextScale scale) {
  switch (scale) {
    case TidewellTextScale::standard:
      return 1.0;
    case TidewellTextScale::large:
      return 1.16;
    case TidewellTextScale::extraLarge:
      return 1.38;
  }
  return 1.0;
}

struct ScaledFont {
  View content;
  TidewellFontSpec spec;

  View body(ViewContext& context) const {
    Font scaled = spec;
    scaled.size = scaledFontSize(spec.size, context);
    return content | font(scaled);
  }
};

}  // namespace

double scaledFontSize(double size, TidewellTextScale scale, DynamicTypeSize dynamicTypeSize) {
  return std::max(1.0, std::round(size * sizeFactor(scale) * dynamicTypeFactor(dynamicTypeSize)));
}

double scaledFontSize(double size, const ViewContext& context) {
  return scaledFontSize(size, context[textScaleKey], context[Environment::dynamicTypeSize]);
}

TidewellTextScale tidewellTextScale(const ViewContext& context) {
  return context[textScaleKey];
}

Modifier tidewellTextScale(TidewellTextScale scale) {
  return environment(textScaleKey, scale);
}

Modifier tidewellFont(TidewellFontSpec spec) {
  return [=](View content) { return ScaledFont{std::move(content), spec}; };
}
