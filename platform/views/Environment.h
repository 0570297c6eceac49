#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>

#include "views/AnyValue.h"
#include "views/View.h"

/// Names a value that is handed down to all views below the one that sets it. One object for each
/// key, with static lifetime:
///
///     inline const EnvironmentKey<TidewellTextScale> textScaleKey{TidewellTextScale::large};
///
///     content | environment(textScaleKey, scale)   // set it
///     context[textScaleKey]                        // read it
template <std::equality_comparable Value>
class EnvironmentKey {
 public:
  explicit EnvironmentKey(Value fallback) : fallback_(std::move(fallback)) {}
  EnvironmentKey(const EnvironmentKey&) = delete;
  EnvironmentKey& operator=(const EnvironmentKey&) = delete;

  const Value& fallback() const { return fallback_; }

 private:
  Value fallback_;
};

enum class ColorScheme { light, dark };

enum class DynamicTypeSize {
  xSmall,
  small,
  medium,
  large,
  xLarge,
  xxLarge,
  xxxLarge,
  accessibility1,
  accessibility2,
  accessibility3,
  accessibility4,
  accessibility5,
};
/// How many times larger a text is than at the size `large`.
double dynamicTypeFactor(DynamicTypeSize size);

/// What every view can ask. The window sets the first five from the desktop and follows it live.
struct Environment {
  /// The scheme in force, whether asked for by `preferredColorScheme` or taken from the desktop.
  static const EnvironmentKey<ColorScheme> colorScheme;
  static const EnvironmentKey<DynamicTypeSize> dynamicTypeSize;
  static const EnvironmentKey<bool> reducesMotion;
  static const EnvironmentKey<bool> increasesContrast;
  /// The interface language as a tag ("zh-Hant"): Han characters take its forms.
  static const EnvironmentKey<std::string> language;
  /// False below a view that is `disabled`.
  static const EnvironmentKey<bool> isEnabled;
};

/// Asks for the light or the dark scheme in the view, or for none: then it follows the desktop.
Modifier preferredColorScheme(std::optional<ColorScheme> scheme);

namespace views {
Modifier setEnvironment(const void* key, AnyValue value);
}

template <class Value>
Modifier environment(const EnvironmentKey<Value>& key, std::type_identity_t<Value> value) {
  return views::setEnvironment(&key, views::AnyValue::of(std::move(value)));
}
