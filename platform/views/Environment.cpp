#include "views/Environment.h"

#include "views/tree/Element.h"
#include "views/tree/Values.h"

const EnvironmentKey<ColorScheme> Environment::colorScheme{ColorScheme::light};
const EnvironmentKey<DynamicTypeSize> Environment::dynamicTypeSize{DynamicTypeSize::large};
const EnvironmentKey<bool> Environment::reducesMotion{false};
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

Modifier preferredColorScheme(std::optional<ColorScheme> scheme) {
  return [=](View view) { return views::make<views::Schemed>(std::move(view), scheme); };
}
