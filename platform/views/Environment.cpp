#include "views/Environment.h"

const EnvironmentKey<ColorScheme> Environment::colorScheme{ColorScheme::light};
const EnvironmentKey<DynamicTypeSize> Environment::dynamicTypeSize{DynamicTypeSize::large};
const EnvironmentKey<bool> Environment::reducesMotion{false};
const EnvironmentKey<std::string> Environment::language{"en"};
const EnvironmentKey<bool> Environment::isEnabled{true};
