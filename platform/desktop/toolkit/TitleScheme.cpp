#include "desktop/toolkit/TitleScheme.h"

#include "desktop/toolkit/X11.h"

void setTitleScheme(QWidget& window, std::optional<ColorScheme> scheme) {
  std::optional<std::string_view> name;
  if (scheme) name = *scheme == ColorScheme::dark ? "dark" : "light";
  x11::setProperty(window, "_GTK_THEME_VARIANT", name);
}
