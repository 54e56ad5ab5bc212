/*
 * Keeps the space for a banner in step with the app, whose context and ad service decide its
 * height and whether it shows.
 */
#include "services/ads/ui_banner.h"

#include "app/systems/game_records.h"
#include "app/systems/safe_area.h"
#include "ecs/contexts.h"
#include "services/ads/ad_service.h"

void UiBanner::OnCreated() {
    AppContext& app = The<AppContext>();
    heard.On<Added<ActiveGame>>(app, [this] { UpdateVisible(); });
    heard.On<Removed<ActiveGame>>(app, [this] { UpdateVisible(); });
    heard.On<Added<SafeAreaRecord>>(app, [this] { Fit(); });
    The<AdService>().AdsDisabledChanged.Connect(Life, [this](bool) { UpdateVisible(); });
    // Both steps also run here, so the state at creation counts even if no event follows.
    Fit();
    UpdateVisible();
}

void UiBanner::UpdateVisible() { SetOn(!AreAdsDisabled() && The<AppContext>().Has<ActiveGame>()); }

// Banners are as high on every phone, so they take more of a small canvas.
void UiBanner::Fit() {
    constexpr float Pixels = 150;
    const SafeAreaFactor* factor = The<AppContext>().Find<SafeAreaFactor>();
    // Without a factor the height stays at 150.
    Root().SetSize({-1, factor ? static_cast<float>(factor->CalculatePhysicalHeight(Pixels)) : Pixels});
}
