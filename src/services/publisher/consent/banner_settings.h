// How the consent kit is asked to draw its layers. What is empty or absent is left to the kit.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Plain data that describes the look of the consent dialog, nested by layer, with one
// BannerSettings holding the whole. A group in a std::optional can be absent, which differs from a
// group that is present with default values. The structs check nothing, so their users interpret
// empty strings and zero sizes.
enum class BannerLayout : std::uint8_t { PopupCenter = 4 };
enum class BannerAlignment : std::uint8_t { Start, Center };
enum class BannerButtonType : std::uint8_t { AcceptAll = 0, More = 2 };

struct GeneralStyleSettings {
    bool DisablesSystemBackButton = false;
    std::string StatusBarColor = {};
    bool IsWindowFullscreen = false;
};

struct BannerHeaderImage {
    std::string Url;
    BannerAlignment Alignment = BannerAlignment::Center;
    float Height = 0;
};

struct BannerText {
    float TextSize = 0;
    BannerAlignment Alignment = BannerAlignment::Start;
    std::string TextColor = {}, LinkColor = {};
    bool UnderlinesLinks = false;
};

struct BannerButton {
    BannerButtonType Type = BannerButtonType::AcceptAll;
    float TextSize = 0;
    std::string TextColor, BackgroundColor;
    float CornerRadius = 0;
    bool IsAllCaps = false;
};

struct FirstLayerStyleSettings {
    // The default is spelled out because PopupCenter is 4, and a zeroed layout would match no
    // enumerator.
    BannerLayout Layout = BannerLayout::PopupCenter;
    std::optional<BannerHeaderImage> HeaderImage = {};
    std::optional<BannerText> Title = {}, Message = {};
    std::vector<BannerButton> ButtonRow = {};
    std::string BackgroundColor = {};
    float CornerRadius = 0;
    std::string OverlayColor = {};
    float OverlayAlpha = 0;
};

struct SecondLayerStyleSettings {
    bool ShowsCloseButton = false;
};

struct BannerSettings {
    // An empty BannerSettings has neither General nor SecondLayer, so a reader has to test them
    // before use, as ConsentKitOnDesk does with SecondLayer.
    std::optional<GeneralStyleSettings> General = {};
    FirstLayerStyleSettings FirstLayer = {};
    std::optional<SecondLayerStyleSettings> SecondLayer = {};
    std::string VariantName = {};
};

// The publisher's own style, for the detail layer.
BannerSettings GetBannerSettings();
