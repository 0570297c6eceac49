#include "TidewellUI/Design/TidewellLook.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "foundation/Settings.h"
#include "text/PreferredLanguages.h"
#include "views/Indicators.h"
#include "views/Presentation.h"
#include "views/Text.h"
#include "views/ViewContext.h"

namespace {

/// Gives what the toolkit draws by itself the colours of the theme.
struct Themed {
  View content;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    return content | foreground(palette.ink) | tint(palette.ink)
           | panelStyle({.ground = palette.background,
                         .text = palette.ink,
                         .secondaryText = palette.secondaryText,
                         .border = palette.controlBorder,
                         .accent = palette.primaryButton,
                         .textOnAccent = palette.primaryButtonText,
                         .destructive = palette.destructive,
                         .textScale = scaledFontSize(100, context) / 100});
  }
};

}  // namespace

TidewellLook storedLook(ViewContext& context) {
  const Settings& settings = Settings::standard();
  context.observe(settings);
  const TidewellLook usual;
  return {settings.choice(appearanceModeStorageKey, usual.appearanceMode),
          settings.choice(textScaleStorageKey, usual.textScale),
          resolvedLanguage(settings.text(appLanguageStorageKey), preferredLanguages())};
}

TidewellCopy tidewellCopy(const ViewContext& context) {
  const auto language = fromRawValue<AppLanguage>(context[Environment::language]);
  return {language.value_or(AppLanguage::english)};
}

Modifier tidewellLook(TidewellLook look) {
  return [=](View content) {
    return Themed{std::move(content)} | tidewellNightSky(look.appearanceMode)
           | preferredColorScheme(preferredColorScheme(look.appearanceMode))
           | tidewellTextScale(look.textScale)
           | environment(Environment::language, std::string(rawValue(look.language)));
  };
}
