// Theme values for code: Config<ThemeConfig>().CameraBackgroundColor. All widgets, backgrounds, labels, popups and
// screens have their looks in theme.ui instead. content/config/Theme.json refers to the values of theme.json by name,
// so they follow the player's theme.
#pragma once

#include <string>
#include <vector>

#include "base/math/math.h"
#include "base/records/asset_ref.h"

struct AudioClip;

// A colour or the duration of a transition, by its name in the theme.
template <class T>
class FromTheme {
public:
    operator T() const;

    friend std::string ToText(const FromTheme& value) { return value.name; }
    friend bool FromText(std::string_view text, FromTheme& value) { return value.Take(text); }

private:
    bool Take(std::string_view text);  // false if the theme has no such value

    std::string name;
};
using ThemeColor = FromTheme<Color>;
using ThemeDuration = FromTheme<float>;

struct UiBottomUiButtonStyleContent {
    AssetRef<AudioClip> Sound;
    ThemeColor BorderColor, IconColor, LabelColor;
    float AlphaOnPress = 1, AlphaOnDisable = 1;
};
struct UiLabelFontOverwrite {
    std::string Font, Language;
};

struct ThemeConfig {
    AssetRef<AudioClip> Music;
    ThemeColor CameraBackgroundColor, BannerBackgroundColor;
    UiBottomUiButtonStyleContent BottomUiButton;
    ThemeDuration AsyncLoadingFadeInDuration;
    std::vector<UiLabelFontOverwrite> FontOverwrite;  // fallback fonts for missing glyphs, by language
};

template <class F>
void Fields(F& f, UiBottomUiButtonStyleContent& s) {
    f("Sound", s.Sound);
    f("BorderColor", s.BorderColor);
    f("IconColor", s.IconColor);
    f("LabelColor", s.LabelColor);
    f("AlphaOnPress", s.AlphaOnPress);
    f("AlphaOnDisable", s.AlphaOnDisable);
}
template <class F>
void Fields(F& f, UiLabelFontOverwrite& o) {
    f("Font", o.Font);
    f("Language", o.Language);
}
template <class F>
void Fields(F& f, ThemeConfig& c) {
    f("Music", c.Music).Under("Music");
    f("CameraBackgroundColor", c.CameraBackgroundColor);
    f("BannerBackgroundColor", c.BannerBackgroundColor);
    f("BottomUiButton", c.BottomUiButton).Under("Bottom Ui");
    f("AsyncLoadingFadeInDuration", c.AsyncLoadingFadeInDuration).Under("Async Loading");
    f("FontOverwrite", c.FontOverwrite).Under("Label");
}
