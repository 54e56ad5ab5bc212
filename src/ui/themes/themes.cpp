/*
 * Switches the palette and the fallback font. The saved id goes through ChooseTheme too, so an id
 * that the theme no longer has is replaced by "Default" in the store as well.
 */
#include "ui/themes/themes.h"

#include <algorithm>

#include "app/config/config_catalog.h"
#include "base/core/the.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "engine/store/store.h"
#include "engine/text/text.h"
#include "ui/themes/theme_config.h"

static constexpr std::string_view Key = "Fendral.Theme.Id", Default = "Default";

void UseSavedTheme() { ChooseTheme(The<Store>().GetText(Key, Default)); }

void ChooseTheme(std::string_view id) {
    Interface& interface = The<Interface>();
    const auto themes = interface.CurrentTheme().PaletteNames();
    if (std::ranges::find(themes, id) == themes.end()) id = Default;
    interface.SetTheme(id);
    // Saved after the fallback, so the store receives the id that was really applied.
    The<Store>().SetText(Key, id);
    // ThemeConfig names values of the palette, so they have changed with it.
    if (ConfigCatalog* configs = Maybe<ConfigCatalog>()) configs->Changed.Raise("Theme");
}

void UseFontFor(std::string_view language) {
    const ThemeConfig* theme = Maybe<const ThemeConfig>();
    if (!theme) return;
    const auto& fonts = theme->FontOverwrite;
    const auto own = std::ranges::find(fonts, language, &UiLabelFontOverwrite::Language);
    // A language without an entry passes an empty name, so that the font of the previous language
    // is not asked for again.
    The<Fonts>().Prefer(own != fonts.end() ? own->Font : "");
}
