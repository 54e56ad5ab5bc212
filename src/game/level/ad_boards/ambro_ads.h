// Ad boards: a framed surface in the HUD of a map, on which the Ambro kit plays ads. At most one board exists. They are
// off unless a remote value turns them on.
#pragma once

#include <optional>
#include <string>

#include "base/records/asset_ref.h"
#include "base/tasks/task.h"
#include "ecs/entity.h"
#include "ecs/feature.h"
#include "services/ads/ambro_kit.h"

class View;

// Times are in seconds.
struct AmbroAdsLevelPlacements {
    float LevelStartAdSpawnDelay = 0.5f;
    bool AutoAlternateChannels = false;  // between horizontal and vertical boards
    float HorizontalRatioPerc = 0.6f;    // the share of the period that horizontal ones get
    float AlternateInterval = 30;        // half the period
    bool IsPopInAnim = false;            // such a board is always horizontal
    bool IsTopPopInAnim = false;         // otherwise it comes from the left
    float InitialPopInDelay = 5;
    std::string SpawnUITargetId;  // the widget of the HUD in which boards appear
};
template <class F>
void Fields(F& f, AmbroAdsLevelPlacements& p) {
    f("LevelStartAdSpawnDelay", p.LevelStartAdSpawnDelay);
    f("AutoAlternateChannels", p.AutoAlternateChannels);
    f("HorizontalRatioPerc", p.HorizontalRatioPerc);
    f("AlternateInterval", p.AlternateInterval);
    f("IsPopInAnim", p.IsPopInAnim);
    f("IsTopPopInAnim", p.IsTopPopInAnim);
    f("InitialPopInDelay", p.InitialPopInDelay);
    f("SpawnUITargetId", p.SpawnUITargetId);
}

struct AmbroAdsConfig {
    bool AmbroAdsEnabled = false;
    int AmbroAdsMinLevel = 0;                  // not used
    int AmbroAdsFirstSessionInitialDelay = 0;  // from the start to the first board that pops in
    std::string AmbroAdsAppBundleIdAndroid, AmbroAdsAppKeyAndroid, AmbroUriSchema;
    AssetRef<View> AmbroAdsHorizontalBoardTemplate, AmbroAdsVerticalBoardTemplate;
    AmbroAdsLevelPlacements LevelPlacements;
};
template <class F>
void Fields(F& f, AmbroAdsConfig& c) {
    f("AmbroAdsEnabled", c.AmbroAdsEnabled).Remote();
    f("AmbroAdsMinLevel", c.AmbroAdsMinLevel).Remote();
    f("AmbroAdsFirstSessionInitialDelay", c.AmbroAdsFirstSessionInitialDelay).Remote();
    f("AmbroAdsAppBundleIdAndroid", c.AmbroAdsAppBundleIdAndroid);
    f("AmbroAdsAppKeyAndroid", c.AmbroAdsAppKeyAndroid);
    f("AmbroUriSchema", c.AmbroUriSchema);
    f("AmbroAdsHorizontalBoardTemplate", c.AmbroAdsHorizontalBoardTemplate);
    f("AmbroAdsVerticalBoardTemplate", c.AmbroAdsVerticalBoardTemplate);
    f("LevelPlacements", c.LevelPlacements);
}

// The flags of a board's entity.
struct AmbroAd {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AmbroAd"};
};
struct AmbroHorizontalAd {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AmbroHorizontalAd"};
};
struct AmbroAdPopIn {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "AmbroAdPopIn"};
};

class AmbroAdsService {
public:
    static bool AreAmbroAdsEnabled();
    static GameEntity GetAmbroGameEntity();  // null without a board

    Task<> Init();  // waits for the player's consent where that is needed
    void Uninit();
    bool IsInit() const { return isInit; }

    // The delay does not run while a screen or popup is open. An orientation that is not given is drawn at random, and
    // the pop-in is as configured. It replaces a spawn that still waits.
    void SpawnAmbroAd(float delay, std::optional<bool> isHorizontal = {}, std::optional<bool> isPopIn = {});
    void CancelAmbroAdsSpawn();

    // These replace the board by one of the other orientation: when its share of the period is over, or once it is that
    // many seconds old.
    bool TrySwitchAdChannel();
    bool SwitchAdChannel(float minInterval);

    Scope Life{"ad boards"};

private:
    Task<bool> TrySetGdprConsent();
    Task<> SpawnAmbroAdAsync(Scope& scope, float delay, std::optional<bool> isHorizontal, std::optional<bool> isPopIn);
    static void TrackImpression(const AmbroKit::Arguments& arguments);

    bool isInit = false, shouldSpawnAdAfterInit = false;
    double lastAdViewSpawnTime = 0;
    Scope spawning{"spawn of an ad board"};
};

class AmbroAdsFeature : public Feature {
public:
    AmbroAdsFeature();

private:
    Provided<AmbroAdsService> service;
};
