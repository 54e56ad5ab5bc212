// Ad boards: a framed surface in the HUD of a map, on which the Ambro kit plays ads. At most one board exists. They are
// off unless a remote value turns them on.
#pragma once

#include <optional>
#include <string>

#include "base/containers/ordered_map.h"
#include "base/records/asset_ref.h"
#include "base/tasks/task.h"
#include "ecs/entity.h"
#include "ecs/feature.h"
#include "services/ads/ambro_kit.h"

class View;

struct AmbroAdsLevelPlacement {
    enum class Placement : std::uint8_t { Left, Right, Hidden };
    enum class Format : std::uint8_t { Default, Landscape, Portrait };

    Placement PlacementType = Placement::Left;
    Format FormatType = Format::Default;
};
template <class F>
void Fields(F& f, AmbroAdsLevelPlacement& p) {
    f("PlacementType", p.PlacementType);
    f("FormatType", p.FormatType);
}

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

    // Read and shown, but without an effect.
    std::string HorizontalChannel, VerticalChannel;
    OrderedMap<std::string, AmbroAdsLevelPlacement> SpecificLevelPlacements;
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
    f("HorizontalChannel", p.HorizontalChannel);
    f("VerticalChannel", p.VerticalChannel);
    f("SpecificLevelPlacements", p.SpecificLevelPlacements);
}

struct AmbroAdsConfig {
    bool AmbroAdsEnabled = false;
    int AmbroAdsFirstSessionInitialDelay = 0;  // from the start to the first board that pops in
    std::string AmbroAdsAppBundleIdAndroid, AmbroAdsAppKeyAndroid, AmbroUriSchema;
    AssetRef<View> AmbroAdsHorizontalBoardTemplate, AmbroAdsVerticalBoardTemplate;
    AmbroAdsLevelPlacements LevelPlacements;

    // Read and shown, but without an effect.
    int AmbroAdsMinLevel = 0;
    std::string AmbroAdsAppBundleIdIOS, AmbroAdsAppKeyIOS;
};
template <class F>
void Fields(F& f, AmbroAdsConfig& c) {
    f("AmbroAdsEnabled", c.AmbroAdsEnabled).Remote();
    f("AmbroAdsMinLevel", c.AmbroAdsMinLevel).Remote().WithoutEffect();
    f("AmbroAdsFirstSessionInitialDelay", c.AmbroAdsFirstSessionInitialDelay).Remote();
    f("AmbroAdsAppBundleIdAndroid", c.AmbroAdsAppBundleIdAndroid);
    f("AmbroAdsAppKeyAndroid", c.AmbroAdsAppKeyAndroid);
    f("AmbroAdsAppBundleIdIOS", c.AmbroAdsAppBundleIdIOS);
    f("AmbroAdsAppKeyIOS", c.AmbroAdsAppKeyIOS);
    f("AmbroUriSchema", c.AmbroUriSchema);
    f("AmbroAdsHorizontalBoardTemplate", c.AmbroAdsHorizontalBoardTemplate);
    f("AmbroAdsVerticalBoardTemplate", c.AmbroAdsVerticalBoardTemplate);
    f("LevelPlacements", c.LevelPlacements);
    f("IsPopInAnim", c.LevelPlacements.IsPopInAnim).Remote();  // remote values reach only top-level fields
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

struct AmbroAdImpressionData {
    explicit AmbroAdImpressionData(const AmbroKit::Arguments& arguments);

    double Ecpm = 0, Price = 0;  // 0 if the argument is not a number
    std::string Currency, Country, AdvertiserDomain, CampaignId, Channel;
};

class AmbroAdsService {
public:
    static bool AreAmbroAdsEnabled();
    static bool AmbroConsent();              // true if the answer cannot be read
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
    Task<std::string> WaitForTcString();  // empty if the time is up
    Task<> SpawnAmbroAdAsync(Scope& scope, float delay, std::optional<bool> isHorizontal, std::optional<bool> isPopIn);
    static void UriSchemaCallback(const AmbroKit::Arguments& arguments);
    static void TrackImpression(const AmbroAdImpressionData& impression);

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
