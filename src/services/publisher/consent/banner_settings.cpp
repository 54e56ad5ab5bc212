/*
 * Builds the one style value that OrrivantConsentManager passes to ShowSecondLayer, while
 * ShowFirstLayer gets an empty BannerSettings; fields that are not named here keep the defaults of
 * their structs.
 */
#include "services/publisher/consent/banner_settings.h"

static constexpr const char* HeaderImageUrl = "https://orrivant.example/consent-header.png";

static GeneralStyleSettings GetGeneralStyleSettings() {
    return {.DisablesSystemBackButton = true, .StatusBarColor = "#f51d7e", .IsWindowFullscreen = true};
}

static FirstLayerStyleSettings GetFirstLayerStyleSettings() {
    // Both buttons share one look and differ only in their type. IsAllCaps is not set and stays
    // false.
    const auto button = [](BannerButtonType type) {
        return BannerButton{
            .Type = type, .TextSize = 10, .TextColor = "#001d3b", .BackgroundColor = "#00d0fc", .CornerRadius = 12};
    };
    return {
        .HeaderImage = BannerHeaderImage{.Url = HeaderImageUrl, .Height = 100},
        .Title = BannerText{.TextSize = 24, .Alignment = BannerAlignment::Center, .TextColor = "#FFFFFF"},
        .Message = BannerText{.TextSize = 10, .TextColor = "#e8daef", .LinkColor = "#00d0fc", .UnderlinesLinks = true},
        .ButtonRow = {button(BannerButtonType::More), button(BannerButtonType::AcceptAll)},
        .BackgroundColor = "#001d3b",
        .CornerRadius = 30,
        .OverlayColor = "#350aab",
        .OverlayAlpha = 0.5f,
    };
}

// SecondLayer has to be present here for its close button to count, since an absent one is read as
// no button.
BannerSettings GetBannerSettings() {
    return {.General = GetGeneralStyleSettings(),
            .FirstLayer = GetFirstLayerStyleSettings(),
            .SecondLayer = SecondLayerStyleSettings{.ShowsCloseButton = true}};
}
