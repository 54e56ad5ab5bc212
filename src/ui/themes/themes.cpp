#include "ui/themes/themes.h"

#include <algorithm>

#include "base/the.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/theme.h"
#include "engine/store/store.h"

static constexpr std::string_view Key = "Fendral.Theme.Id", Default = "Default";

void UseSavedTheme() { ChooseTheme(The<Store>().GetText(Key, Default)); }

void ChooseTheme(std::string_view id) {
    Interface& interface = The<Interface>();
    const auto themes = interface.CurrentTheme().PaletteNames();
    if (std::ranges::find(themes, id) == themes.end()) id = Default;
    interface.SetTheme(id);
    The<Store>().SetText(Key, id);
}
