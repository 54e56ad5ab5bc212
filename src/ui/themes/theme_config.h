// Theme values for code: Config<ThemeConfig>().CameraBackgroundColor. Widgets are styled by theme.ui instead.
// content/config/Theme.json refers to the values of theme.json by name, so they follow the player's theme.
#pragma once

#include <string>
#include <vector>

#include "base/math/math.h"
#include "base/records/asset_ref.h"

struct AudioClip;
struct Picture;

// A named theme value: a colour, an animation's duration or easing, or a font size.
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
using ThemeNumber = FromTheme<float>;
using ThemeEase = FromTheme<std::string>;

enum class UiLabelStyle {
    Copy,
    Title,
    PopupCopy,
    PopupTitle,
    GdprCopy,
    GdprTitle,
    ButtonText,
    AccentButtonText,
    DeclineButtonText,
    SubtleButtonText,
    LightButtonText,
    InputFieldPopup,
    InputFieldPlaceholderPopup,
    CurrentLevelInGame,
    SkinnedTitle = 100,
};

struct UiButtonStyleContent {
    AssetRef<Picture> Sprite;
    ThemeColor UpColor, DownColor, DisabledColor;
    UiLabelStyle LabelStyle = UiLabelStyle::ButtonText;
    AssetRef<AudioClip> Sound;
    float Pitch = 0;
};
struct UiImageButtonStyleContent {
    ThemeColor UpColor, DownColor, DisabledColor;
    AssetRef<AudioClip> Sound;
    float Pitch = 0;
};
struct UiLabelStyleContent {
    std::string Font;
    ThemeColor Color;
    ThemeNumber MaxSize;
};
struct UiBackgroundStyleContent {
    AssetRef<Picture> Sprite;
    ThemeColor Color;
};
struct UiThemeableImageStyleContent {
    ThemeColor Color;
};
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
    ThemeColor AsyncLoadingInnerColor, AsyncLoadingOuterColor;
    ThemeNumber AsyncLoadingFadeInDuration;

    UiBackgroundStyleContent Background, GdprBackground, PopupBackground, AsyncLoadingBackground;
    UiButtonStyleContent Button, Accent1Button, DeclineButton, SubtleButton, LightButton, Accent2Button, RewardButton,
        ChallengeButton, SkinnedButton, IapButton, Accent3Button, Button3dButton, Button3dBlueButton;
    UiThemeableImageStyleContent UiThemeableImage;
    UiImageButtonStyleContent UiImageButton, PlayButton, SkinnedUiButton;
    UiLabelStyleContent Copy, Title, PopupCopy, PopupTitle, GdprCopy, GdprTitle, ButtonText, AccentButtonText,
        DeclineButtonText, SubtleButtonText, LightButtonText, InputFieldPopup, InputFieldPlaceholderPopup, SkinnedTitle,
        CurrentLevelInGame;
    std::vector<UiLabelFontOverwrite> FontOverwrite;  // fallback fonts for missing glyphs, by language

    AssetRef<Picture> PopupSprite;
    ThemeColor PopupColor;
    float PopupAnimationBlur = 0;
    ThemeNumber PopupAnimationDuration;
    ThemeEase PopupAnimationEase;
    ThemeNumber ScreenAnimationDuration;
    ThemeEase ScreenAnimationEase;

    AssetRef<Picture> ScrollbarSprite;
    ThemeColor ScrollbarColor;
    AssetRef<Picture> SwitchOuterSprite, SwitchInnerSprite, SwitchKnobSprite;
    ThemeColor SwitchOuterColor, SwitchInnerOnColor, SwitchInnerOffColor, SwitchKnobColor, SwitchOuterDisabledColor,
        SwitchInnerDisabledOnColor, SwitchInnerDisabledOffColor, SwitchKnobDisabledColor;
    UiLabelStyleContent WorldText;
    std::vector<UiLabelFontOverwrite> WorldFontOverwrite;
};

template <class F>
void Fields(F& f, UiButtonStyleContent& s) {
    f("Sprite", s.Sprite);
    f("UpColor", s.UpColor);
    f("DownColor", s.DownColor);
    f("DisabledColor", s.DisabledColor);
    f("LabelStyle", s.LabelStyle);
    f("Sound", s.Sound);
    f("Pitch", s.Pitch);
}
template <class F>
void Fields(F& f, UiImageButtonStyleContent& s) {
    f("UpColor", s.UpColor);
    f("DownColor", s.DownColor);
    f("DisabledColor", s.DisabledColor);
    f("Sound", s.Sound);
    f("Pitch", s.Pitch);
}
template <class F>
void Fields(F& f, UiLabelStyleContent& s) {
    f("Font", s.Font);
    f("Color", s.Color);
    f("MaxSize", s.MaxSize);
}
template <class F>
void Fields(F& f, UiBackgroundStyleContent& s) {
    f("Sprite", s.Sprite);
    f("Color", s.Color);
}
template <class F>
void Fields(F& f, UiThemeableImageStyleContent& s) {
    f("Color", s.Color);
}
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
    f("AsyncLoadingInnerColor", c.AsyncLoadingInnerColor).Under("Async Loading");
    f("AsyncLoadingOuterColor", c.AsyncLoadingOuterColor);
    f("AsyncLoadingFadeInDuration", c.AsyncLoadingFadeInDuration);
    f("Background", c.Background).Under("Background");
    f("GdprBackground", c.GdprBackground);
    f("PopupBackground", c.PopupBackground);
    f("AsyncLoadingBackground", c.AsyncLoadingBackground);
    f("Button", c.Button).Under("Button");
    f("Accent1Button", c.Accent1Button);
    f("DeclineButton", c.DeclineButton);
    f("SubtleButton", c.SubtleButton);
    f("LightButton", c.LightButton);
    f("Accent2Button", c.Accent2Button);
    f("RewardButton", c.RewardButton);
    f("ChallengeButton", c.ChallengeButton);
    f("SkinnedButton", c.SkinnedButton);
    f("IapButton", c.IapButton);
    f("Accent3Button", c.Accent3Button);
    f("Button3dButton", c.Button3dButton);
    f("Button3dBlueButton", c.Button3dBlueButton);
    f("UiThemeableImage", c.UiThemeableImage).Under("ThemeableImage");
    f("UiImageButton", c.UiImageButton).Under("Image Button");
    f("PlayButton", c.PlayButton);
    f("SkinnedUiButton", c.SkinnedUiButton);
    f("Copy", c.Copy).Under("Label");
    f("Title", c.Title);
    f("PopupCopy", c.PopupCopy);
    f("PopupTitle", c.PopupTitle);
    f("GdprCopy", c.GdprCopy);
    f("GdprTitle", c.GdprTitle);
    f("ButtonText", c.ButtonText);
    f("AccentButtonText", c.AccentButtonText);
    f("DeclineButtonText", c.DeclineButtonText);
    f("SubtleButtonText", c.SubtleButtonText);
    f("LightButtonText", c.LightButtonText);
    f("InputFieldPopup", c.InputFieldPopup);
    f("InputFieldPlaceholderPopup", c.InputFieldPlaceholderPopup);
    f("SkinnedTitle", c.SkinnedTitle);
    f("CurrentLevelInGame", c.CurrentLevelInGame);
    f("FontOverwrite", c.FontOverwrite);
    f("PopupSprite", c.PopupSprite).Under("Popup");
    f("PopupColor", c.PopupColor);
    f("PopupAnimationBlur", c.PopupAnimationBlur);
    f("PopupAnimationDuration", c.PopupAnimationDuration);
    f("PopupAnimationEase", c.PopupAnimationEase);
    f("ScreenAnimationDuration", c.ScreenAnimationDuration).Under("Screen");
    f("ScreenAnimationEase", c.ScreenAnimationEase);
    f("ScrollbarSprite", c.ScrollbarSprite).Under("Scroll View");
    f("ScrollbarColor", c.ScrollbarColor);
    f("SwitchOuterSprite", c.SwitchOuterSprite).Under("Switch");
    f("SwitchInnerSprite", c.SwitchInnerSprite);
    f("SwitchKnobSprite", c.SwitchKnobSprite);
    f("SwitchOuterColor", c.SwitchOuterColor);
    f("SwitchInnerOnColor", c.SwitchInnerOnColor);
    f("SwitchInnerOffColor", c.SwitchInnerOffColor);
    f("SwitchKnobColor", c.SwitchKnobColor);
    f("SwitchOuterDisabledColor", c.SwitchOuterDisabledColor);
    f("SwitchInnerDisabledOnColor", c.SwitchInnerDisabledOnColor);
    f("SwitchInnerDisabledOffColor", c.SwitchInnerDisabledOffColor);
    f("SwitchKnobDisabledColor", c.SwitchKnobDisabledColor);
    f("WorldText", c.WorldText);
    f("WorldFontOverwrite", c.WorldFontOverwrite);
}
