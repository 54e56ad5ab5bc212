/*
 * Starts the ad kit with the feature and puts one board at a time into the HUD once a map has
 * loaded. Init settles consent before it starts the kit; a spawn that comes due earlier is
 * remembered and made up for at the end of Init. Waiting spawns share one scope, so a new request,
 * a load or the way home ends the one before. Boards are entities, and a switch reads their flags
 * to ask for the other shape. Impressions come back from the kit through a URI hook and go on to
 * event and revenue tracking.
 */
#include "game/level/ad_boards/ambro_ads.h"

#include "app/config/config.h"
#include "app/hub/fendral_service.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "ecs/reactive.h"
#include "engine/canvas/interface.h"
#include "game/level/navigation/home_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/config/trovara_config.h"
#include "game/model/worlds/world_data.h"
#include "level_loop/level_records.h"
#include "services/ads/ad_service.h"
#include "services/publisher/adapters/attribution_adapter.h"
#include "services/publisher/consent/consent_manager.h"
#include "services/publisher/device_facts.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "ui/modals/modal_service.h"
#include "ui/views/create_view.h"
#include "ui/views/ui_view.h"

static const Logger logger{"AmbroAds"};

namespace {

constexpr std::string_view LogTag = "AMBRO_ADS";
// A replaced board is only marked as destroyed, so it has to be left out here for First to find
// the new one.
constexpr auto Boards = All<AmbroAd>().None<Destroyed>();

const AmbroAdsLevelPlacements& Placements() { return Config<AmbroAdsConfig>().LevelPlacements; }

// A forced remote value wins over the country. Otherwise consent is needed only in the EEA, and
// there unless it is switched off remotely.
bool IsConsentNeeded() {
    const RemoteValues& remote = The<RemoteValues>();
    return remote.Get("consent_forced", false) ||
           (IsEeaCountry(The<OrrivantCore>().GetOpenResponse().UserCountry) && remote.Get("consent_enabled", true));
}

// 0 without a map, and -1 for a map of no listed world.
int IndexOfCurrentWorld() {
    const MapData* map = CurrentMap();
    if (!map) return 0;
    const auto& worlds = Config<TrovaraConfig>().Worlds;
    const auto found = std::ranges::find(worlds, map->WorldData.Get(), &AssetRef<WorldData>::Get);
    return found == worlds.end() ? -1 : static_cast<int>(found - worlds.begin());
}

}  // namespace

bool AmbroAdsService::AreAmbroAdsEnabled() {
    const AdService& ads = The<AdService>();
    return Config<AmbroAdsConfig>().AmbroAdsEnabled && !ads.AdsDisabled() && ads.IsAnyFormatEnabled();
}

GameEntity AmbroAdsService::GetAmbroGameEntity() { return Game().Group(Boards).First(); }

Task<> AmbroAdsService::Init() {
    if (isInit || !AreAmbroAdsEnabled()) co_return;
    // Where consent is needed but its string never comes, the kit stays off and isInit stays
    // false.
    if (!co_await TrySetGdprConsent()) co_return;

    const AmbroAdsConfig& config = Config<AmbroAdsConfig>();
    The<AmbroKit>().Initialize({.AppKey = config.AmbroAdsAppKeyAndroid, .AppId = config.AmbroAdsAppBundleIdAndroid});
    The<AmbroKit>().RegisterUriHook(config.AmbroUriSchema, UriSchemaCallback);
    isInit = true;
    // Only the wish for a board was kept, not its orientation or pop-in, so those are chosen
    // afresh.
    if (std::exchange(shouldSpawnAdAfterInit, false)) SpawnAmbroAd(0);
}

void AmbroAdsService::Uninit() {
    Life.Reopen();  // an Init that still waits for consent never finishes
    CancelAmbroAdsSpawn();
    if (std::exchange(isInit, false)) The<AmbroKit>().Uninitialize();
}

bool AmbroAdsService::AmbroConsent() {
    constexpr std::string_view AmbroConsentTemplateId = "KWDizwCvI";
    return The<OrrivantConsentManager>().ConsentFor(AmbroConsentTemplateId).value_or(true);
}

Task<std::string> AmbroAdsService::WaitForTcString() {
    constexpr int TcStringPollIntervalMs = 500, TcStringWaitTimeoutMs = 300'000;
    const auto tcString = [] { return The<OrrivantCore>().GetTcString().value_or(""); };
    // Looks twice a second for at most five minutes: 300000 / 500 gives 600 waits. The string is
    // read once more afterwards, so one that comes during the last wait still counts.
    for (int waited = 0; tcString().empty() && waited < TcStringWaitTimeoutMs; waited += TcStringPollIntervalMs) {
        co_await Seconds(TcStringPollIntervalMs / 1000.0, Time::Real);
    }
    co_return tcString();
}

Task<bool> AmbroAdsService::TrySetGdprConsent() {
    if (!IsConsentNeeded()) co_return true;
    const std::string tcString = co_await WaitForTcString();
    if (tcString.empty()) {
        OrrivantLog::Log(LogTag, "TCF string is not available, skipping Ambro init");
        co_return false;
    }
    const bool consent = AmbroConsent();
    logger.Debug("Set Ambro GDPR Consent: {}, TCF: {}", consent, tcString);
    // Init starts the kit only after this, so the kit has the answer beforehand. A refusal is
    // passed on as well and does not stop the start.
    The<AmbroKit>().SetGdprConsent(consent, tcString);
    co_return true;
}

void AmbroAdsService::SpawnAmbroAd(float delay, std::optional<bool> isHorizontal, std::optional<bool> isPopIn) {
    spawning.Reopen();
    SpawnAmbroAdAsync(spawning, delay, isHorizontal, isPopIn).Forget();
}

void AmbroAdsService::CancelAmbroAdsSpawn() {
    spawning.Reopen();
    shouldSpawnAdAfterInit = false;
}

Task<> AmbroAdsService::SpawnAmbroAdAsync(Scope&, float delay, std::optional<bool> isHorizontal,
                                          std::optional<bool> isPopIn) {
    // Only frames without an open modal count, and in unscaled time. With a delay of 0 no frame is
    // awaited.
    while (delay > 0) {
        co_await NextFrame();
        if (!The<ModalService>().HasAnyModalUi()) delay -= The<Clock>().UnscaledDelta();
    }
    // Before Init is done, this leaves a note for it; afterwards it clears an old one.
    shouldSpawnAdAfterInit = !isInit;
    if (!isInit || !AreAmbroAdsEnabled() || !IsPlayingMap()) co_return;
    // The jumble's cloth cannot be moved, so a board would hide things for good.
    if (IsPlayerOnMapOfMode(GameMode::Jumble)) co_return;
    for (const GameEntity board : Game().Group(Boards)) board.Set<Destroyed>(true);

    const AmbroAdsConfig& config = Config<AmbroAdsConfig>();
    const bool popsIn = isPopIn.value_or(Placements().IsPopInAnim);
    // Pop-in goes before orientation: a tall board that is asked for with pop-in still comes out
    // wide.
    const bool isWide = popsIn || (isHorizontal ? *isHorizontal : The<RandomServices>().Looks.Bool(0.5f));
    const Widget target = The<Interface>().FindById(Placements().SpawnUITargetId);
    // The board is hung on an entity, so the target widget has to belong to a UiView.
    const UiView* hud = target ? dynamic_cast<const UiView*>(target.Owner()) : nullptr;
    if (!hud) {
        logger.Error("Can't find Ambro ad target position");
        co_return;
    }
    const GameEntity board =
        CreateView((isWide ? config.AmbroAdsHorizontalBoardTemplate : config.AmbroAdsVerticalBoardTemplate).Key,
                   Parent{hud->LinkedEntity(), std::string(target.Name())}, AmbroAd{}, CleanUpWithLevel{});
    // The board's view and the switches read its shape and entrance from these flags.
    board.Set<AmbroHorizontalAd>(isWide);
    board.Set<AmbroAdPopIn>(popsIn);
    lastAdViewSpawnTime = The<Clock>().UnscaledTime();
}

bool AmbroAdsService::TrySwitchAdChannel() {
    const float horizontalShare = Placements().HorizontalRatioPerc;
    const float share = GetAmbroGameEntity().Has<AmbroHorizontalAd>() ? horizontalShare : 1 - horizontalShare;
    // The period is twice AlternateInterval. With 30 seconds and a share of 0.6, a horizontal
    // board gets 36 seconds and a vertical one 24.
    return SwitchAdChannel(Placements().AlternateInterval * 2 * share);
}

bool AmbroAdsService::SwitchAdChannel(float minInterval) {
    const GameEntity board = GetAmbroGameEntity();
    if (!board || The<Clock>().UnscaledTime() - lastAdViewSpawnTime <= minInterval) return false;
    // Keeps the old board's pop-in instead of the configured one. As any spawn does, this also
    // drops one that still waits.
    SpawnAmbroAd(0, !board.Has<AmbroHorizontalAd>(), board.Has<AmbroAdPopIn>());
    return true;
}

AmbroAdImpressionData::AmbroAdImpressionData(const AmbroKit::Arguments& arguments) {
    // A missing key reads as empty text, so a call with few arguments still gives a whole record.
    const auto argument = [&](std::string_view key) {
        const auto found = arguments.find(key);
        return found == arguments.end() ? std::string() : found->second;
    };
    FromText(Trimmed(argument("ecpm")), Ecpm);
    FromText(Trimmed(argument("price")), Price);
    Currency = argument("cur");
    Country = argument("country");
    AdvertiserDomain = argument("adv_domain");
    CampaignId = argument("campaign_id");
    Channel = argument("channel");
}

void AmbroAdsService::UriSchemaCallback(const AmbroKit::Arguments& arguments) {
    TrackImpression(AmbroAdImpressionData(arguments));
}

void AmbroAdsService::TrackImpression(const AmbroAdImpressionData& impression) {
    // Sent for each impression, even for one without revenue, which goes no further than the check
    // below.
    Orrivant::Event("ambro_ad_impression", IndexOfCurrentWorld(),
                    Params()
                        .Set("ecpm", impression.Ecpm)
                        .Set("currency", impression.Currency)
                        .Set("country", impression.Country)
                        .Set("campaign_id", impression.CampaignId));
    // Written as a negation so that NaN is turned away together with zero and negative values.
    if (!(impression.Ecpm > 0)) return OrrivantLog::Log(LogTag, "Paid event revenue is zero");

    // Ecpm is the revenue of a thousand impressions, so 2.5 is reported as 0.0025 for this one.
    The<Attribution>().TrackAdRevenue(
        {.Source = std::string(OrrivantAttributionManager::MediationRevenueSource),
         .Revenue = {impression.Ecpm / 1000, impression.Currency},
         .Network = "ambro",
         .Unit = {},
         .Placement = "Banner",
         .CallbackParameters = {{"ad_format", "Banner"}},
         .PartnerParameters = {{"ad_format", "Banner"}, {"campaign_id", impression.CampaignId}}});
}

// --- Systems

namespace {

struct InitAmbroAdsSystem {
    void Initialise(AmbroAdsService& boards) { boards.Init().Forget(); }
    void TearDown(AmbroAdsService& boards) { boards.Uninit(); }
};

struct SpawnAmbroAdOnLevelStartSystem : Reactive {
    SpawnAmbroAdOnLevelStartSystem()
        : Reactive(
              Added<MapLoadFinished>(), [](GameEntity) { return AmbroAdsService::AreAmbroAdsEnabled(); },
              [this](GameEntity) { The<AmbroAdsService>().SpawnAmbroAd(Delay()); }) {}

    // The first-session delay runs from here, not from the loading of a map.
    void Initialise(const Clock& clock) { startTime = clock.Time(); }

    // Say the first-session delay is 60 and the map has loaded 20 seconds after the start: 40 are
    // left, which beats an InitialPopInDelay of 5, and a spawn delay of 0.5 makes 40.5. In later
    // sessions nothing is left, so InitialPopInDelay decides.
    float Delay() const {
        const AmbroAdsLevelPlacements& placements = Placements();
        if (!placements.IsPopInAnim) return placements.LevelStartAdSpawnDelay;
        const int initialDelay =
            The<FendralService>().IsFirstSession ? Config<AmbroAdsConfig>().AmbroAdsFirstSessionInitialDelay : 0;
        const auto left = static_cast<float>(startTime + initialDelay - The<Clock>().Time());
        return placements.LevelStartAdSpawnDelay + std::max(left, placements.InitialPopInDelay);
    }

    double startTime = 0;
};

// Without this, a spawn still counting down in one map could go off in the next.
struct CancelAmbroAdSpawnSystem : Reactive {
    CancelAmbroAdSpawnSystem()
        : Reactive(Added<HomeRequest>() | Added<LevelLoading>(), Always,
                   [](GameEntity) { The<AmbroAdsService>().CancelAmbroAdsSpawn(); }) {}
};

// Passes the modal state on at each run, so the kit resumes by itself once the last modal is gone.
struct PauseAmbroAdsOnModalSystem {
    void Execute(const AmbroAdsService& boards) {
        if (boards.IsInit()) The<AmbroKit>().SetPaused(The<ModalService>().HasAnyModalUi());
    }
};

}  // namespace

AmbroAdsFeature::AmbroAdsFeature() : Feature("AmbroAdsFeature") {
    Add<InitAmbroAdsSystem>();
    Add<CancelAmbroAdSpawnSystem>();  // first, because a load may begin and finish between two runs
    Add<SpawnAmbroAdOnLevelStartSystem>();
    Add<PauseAmbroAdsOnModalSystem>();
}
