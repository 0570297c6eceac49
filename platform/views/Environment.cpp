#include "views/Environment.h"

#include "views/tree/Element.h"
#include "views/tree/Values.h"

const EnvironmentKey<ColorScheme> Environment::colorScheme{ColorScheme::light};
const EnvironmentKey<DynamicTypeSize> Environment::dynamicTypeSize{DynamicTypeSize::large};
const EnvironmentKey<bool> Environment::reducesMotion{false};
const EnvironmentKey<bool> Environment::increasesContrast{false};
const EnvironmentKey<std::string> Environment::language{"en"};
const EnvironmentKey<bool> Environment::isEnabled{true};

namespace views {

namespace {

class Schemed final : public TransparentWrapper {
 public:
  Schemed(View content, std::optional<ColorScheme> scheme)
      : TransparentWrapper(std::move(content)), scheme_(scheme) {}
  std::shared_ptr<const Values> valuesForChildren(const Node& node) const override {
    const auto values = TransparentWrapper::valuesForChildren(node);
    return scheme_ ? Values::with(values, &Environment::colorScheme, AnyValue::of(*scheme_)) : values;
  }

 private:
  std::optional<ColorScheme> scheme_;
};

}  // namespace

}  // namespace views

double dynamicTypeFactor(DynamicTypeSize size) {
  switch (size) {
    case DynamicTypeSize::xSmall:
      return 0.90;
    case DynamicTypeSize::small:
      return 0.95;
    case DynamicTypeSize::medium:
      return 0.98;
    case DynamicTypeSize::large:
      return 1.00;
    case DynamicTypeSize::xLarge:
      return 1.08;
    case DynamicTypeSize::xxLarge:
      return 1.16;
    case DynamicTypeSize::xxxLarge:
      return 1.24;
    case DynamicTypeSize::accessibility1:
      return 1.32;
    case DynamicTypeSize::accessibility2:
      return 1.45;
    case DynamicTypeSize::accessibility3:
      return 1.58;
    case DynamicTypeSize::accessibility4:
      return 1.72;
    case DynamicTypeSize::accessibility5:
      return 1.85;
  }
  return 1.0;
}

Modifier preferredColorScheme(std::optional<ColorScheme> scheme) {
  return [=](View view) { return views::make<views::Schemed>(std::move(view), scheme); };
}
