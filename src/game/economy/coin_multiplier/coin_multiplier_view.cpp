/*
 * Shows one offer to multiply a coin reward, and pays it once. Setup creates an entity whose
 * position and state the systems of the feature update, and the view draws the marker and the
 * pieces from it. The player's choice leads through an optional video to Finish and Pay, while an
 * offer that ends undecided pays the plain reward. The stage guards these paths against each
 * other. Setup reads the Multipliers record, so ask IsCoinMultiplierAvailable first.
 */
#include "game/economy/coin_multiplier/coin_multiplier_view.h"

#include "app/startup/registry.h"
#include "base/core/enums.h"
#include "engine/tween/tween.h"
#include "game/economy/coin_multiplier/coin_multiplier.h"
#include "game/economy/coin_multiplier/register.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/map/daily_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/world_progress.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/ad_service.h"

using namespace InteractiveCoinMultiplier;

namespace {

struct HostRow {
    std::string_view TrackingName;
    std::string_view AdLocation;  // "_coin_multiplier" is appended
    bool FadesOut = false;        // once it has paid
};

// In the order of CoinMultiplierHost. A daily challenge has the ad location "Daily".
constexpr HostRow HostRows[] = {
    {.TrackingName = "currencies", .AdLocation = "Challenge"},
    {.TrackingName = "progress_chest", .AdLocation = "progress_chest"},
    {.TrackingName = "area_unlock", .AdLocation = "area_unlock", .FadesOut = true},
    {.TrackingName = "currencies", .AdLocation = "hidden_coins"},
};
// RowOf indexes the table without a check, so a new host needs its row here.
static_assert(std::size(HostRows) == ValuesOf<CoinMultiplierHost>().size());
const HostRow& RowOf(CoinMultiplierHost host) { return HostRows[static_cast<std::size_t>(host)]; }

// The theme's colours from left to right. They repeat on a longer strip.
constexpr std::string_view PieceColors[] = {"lagoon", "leaf", "coral", "leaf", "lagoon"};

std::vector<InteractiveCoinMultiplierPiece> PiecesOf(const std::vector<int>& multipliers) {
    std::vector<InteractiveCoinMultiplierPiece> pieces;
    for (const int multiplier : multipliers) {
        // The size before the push is the index of the new piece, so a sixth piece takes the first
        // colour again.
        pieces.push_back({multiplier, std::string(PieceColors[pieces.size() % std::size(PieceColors)])});
    }
    return pieces;
}

}  // namespace

bool IsCoinMultiplierAvailable() { return Game().Has<Multipliers>(); }

// For a map "m1" with 7 completed and the kind "special", the ad details are "m1_7_1_special".
// Without a map the id and the count stay empty, and the progression id is just "_1".
CoinMultiplierTracking TrackingFor(CoinMultiplierHost host) {
    const GameContext& game = Game();
    const MapData* map = CurrentMap();
    const std::string mapId = map ? map->Id : "";
    const std::string progressionId = (map ? ToText(CompletedCount(*map)) : "") + "_1";
    std::string kindOfLevel(map ? NameOf(ModeOf(*map).Type) : "");
    std::string adLocation(RowOf(host).AdLocation);

    CoinMultiplierTracking tracking;
    tracking.TrackEndParams = {{"progression_id", progressionId}, {"map_name", mapId}, {"type", "coins"}};
    if (host == CoinMultiplierHost::ChallengeResult) {
        const bool isDaily = game.Has<DailyEventMonthDataRecord>();
        if (isDaily) adLocation = "Daily";
        // The reports expect the two words this way round, and "special" for every map outside the calendar.
        kindOfLevel = isDaily && !IsPlayerOnMapOfMode(GameMode::Hard) ? "hard" : "special";
        const CurrentWorldData* world = game.Find<CurrentWorldData>();
        tracking.LevelType = adLocation;
        tracking.SecondaryLevelType = kindOfLevel;
        tracking.CurrentLevelValue = world && world->Value ? world->Value->TrackingId : 0;
    } else if (host == CoinMultiplierHost::HiddenCoins) {
        tracking.TrackEndParams.emplace_back("progression", "Normal");
        tracking.TrackEndParams.emplace_back("level_type", kindOfLevel);
    }
    tracking.CustomTracking = RowOf(host).TrackingName;
    tracking.CustomTrackingAdLocationForRV = adLocation + "_coin_multiplier";
    tracking.AdTrackingDetails = fmt::format("{}_{}_{}", mapId, progressionId, kindOfLevel);
    return tracking;
}

void InteractiveCoinMultiplierView::Describe(Names& names) {
    names("Pieces", Pieces)("Multiplier", Multiplier)("MultipliedReward", MultipliedReward)("BaseReward", BaseReward);
    names("CanChoose", CanChoose)("CanCancel", CanCancel);
    names("Strip", strip)("Marker", marker)("RvButton", rvButton)("CancelButton", cancelButton);
    names("Watch", &InteractiveCoinMultiplierView::OnRvButtonClicked);
    names("TakePlain", &InteractiveCoinMultiplierView::Cancel);
}

void InteractiveCoinMultiplierView::Setup(Scope& popup, CoinMultiplierOffer given) {
    whileOffered.Reopen(popup);
    offer = std::move(given);
    tracking = TrackingFor(offer.Host);
    BaseReward = offer.BaseReward;

    GameContext& game = Game();
    const std::vector<int>& multipliers = game.Get<Multipliers>().Value;
    Pieces.Show(PiecesOf(multipliers));
    // Starts on the first piece, which exists because Multipliers is not set for an empty list.
    // UpdateStateSystem sees no change there, so Setup has to call ShowState itself.
    entity = game.Create(NormalizedPosition{}, State{multipliers.front(), 0});
    listeners.emplace().On<SelfAdded<State>>(entity, [this] { ShowState(); });
    // Needs the entity, on which it sets Moving.
    SetStage(Stage::Choosing);
    ShowState();
    ShowCancelButtonLater();
    Root().SetAlpha(0);
    The<Tweens>().To<WidgetAlpha>({whileOffered, Root()}, 1, 0.15).On(Time::Real);

    // Runs however the offer ends. If the popup closes during the choice or the video, the player
    // still gets the plain reward, without a place for the coins to fly from. The entity goes
    // last, because Pay still changes it.
    whileOffered.Defer([this] {
        // Without the service the game is ending, and nothing could be saved any more.
        if (!Maybe<CurrenciesService>()) return;
        if (stage != Stage::Paid) Pay(1, tracking.CustomTrackingAdLocationForRV, {});
        if (entity) entity.Set<Destroyed>(true);
    });
}

// The stage must change before the scope ends, as that runs the block deferred in Setup. It then
// only removes the entity.
void InteractiveCoinMultiplierView::OnDestroyed() {
    stage = Stage::Paid;  // the popup's class may be gone already, so OnPaying must not run
    whileOffered.End();
}

// Keeps the marker in step with the stage: without Moving, LoopedMoveSystem passes over the
// entity, so its position and multiplier stay as they were when the player pressed.
void InteractiveCoinMultiplierView::SetStage(Stage next) {
    stage = next;
    CanChoose = stage == Stage::Choosing;
    if (entity) entity.Set<Moving>(stage == Stage::Choosing);
}

// The button starts to appear after 3.5 seconds, and CanCancel turns on when the fade is over, at
// 4.5.
void InteractiveCoinMultiplierView::ShowCancelButtonLater() {
    constexpr double CancelDelay = 3.5, FadeSeconds = 1;
    CanCancel = false;
    cancelButton.SetAlpha(0);
    The<Tweens>()
        .To<WidgetAlpha>({whileOffered, cancelButton}, 1, FadeSeconds)
        .Delay(CancelDelay)
        .On(Time::Real)
        .OnDone([this] { CanCancel = true; });
}

void InteractiveCoinMultiplierView::OnFrame() {
    if (!entity.Has<Moving>()) return;
    // The shift counts from the middle of the strip: on a width of 400, position 0.25 gives -100
    // and 0.5 gives 0.
    marker.SetShift({(entity.Get<NormalizedPosition>().Value - 0.5f) * strip.Bounds().Width(), 0});
}

// Called for each new piece under the marker. It clears the overlay of that piece, dims the others
// and updates the amount, so 3 on a base reward of 50 shows 150.
void InteractiveCoinMultiplierView::ShowState() {
    constexpr float DimmedAlpha = 0.5f;
    const State state = entity.Get<State>();
    Multiplier = state.MultiplierValue;
    MultipliedReward = state.MultiplierValue * offer.BaseReward;

    Tweens& tweens = The<Tweens>();
    for (int i = 0; i < Pieces.Count(); ++i) {
        tweens.To<WidgetAlpha>({whileOffered, Pieces.Row(i).Find("Overlay")}, i == state.Index ? 0 : DimmedAlpha, 0.1);
        // On the last piece no edge is lit, since no row has the next index.
        Pieces.Row(i).Find("Edge").SetAlpha(i == state.Index + 1 ? 1 : 0);  // the boundary that the marker crosses next
    }
    const Widget label = Pieces.Row(state.Index).Find("Text");
    // A punch that is still running may have left the label scaled, and the next one should start
    // from its normal size.
    label.SetScale(1);
    tweens.Punch<WidgetScale>({whileOffered, label}, {0.275f, 0.3125f}, 0.3, 2, 0.5f);
}

// Leaving Choosing at once stops the marker and makes further presses do nothing while the video
// is on its way.
void InteractiveCoinMultiplierView::OnRvButtonClicked() {
    if (stage != Stage::Choosing) return;
    SetStage(Stage::WaitingForVideo);
    WatchVideo(whileOffered).Forget();
}

Task<> InteractiveCoinMultiplierView::WatchVideo(Scope& scope) {
    co_await Seconds(0.5, Time::Real);  // so that the player sees where the marker stopped
    const AdCallParameters where{"coin_multiplier", tracking.CustomTrackingAdLocationForRV, tracking.AdTrackingDetails};
    if (co_await The<AdService>().ShowRewardedVideo(scope, where)) {
        Finish(true);
    } else {
        // Without a completed video nothing is paid. The marker moves on from where it stopped,
        // and the player can choose again.
        SetStage(Stage::Choosing);
    }
}

// Does nothing during a video or after the payment.
void InteractiveCoinMultiplierView::Cancel() {
    if (stage == Stage::Choosing) Finish(false);
}

void InteractiveCoinMultiplierView::Finish(bool isAccepted) {
    constexpr double FadeSeconds = 0.2, SecondsToWatchCoins = 1.5;
    if (isAccepted) {
        TrackCoinMultiplierEnd("accept");
        // Pays the multiplier that ShowState last put on the screen, so the coins match the amount
        // the player saw.
        Pay(*Multiplier, "currencies", OriginAt(rvButton));
    } else {
        Pay(1, tracking.CustomTrackingAdLocationForRV, OriginAt(cancelButton));
        TrackCoinMultiplierEnd("reject");
    }
    const bool fadesOut = RowOf(offer.Host).FadesOut;
    if (fadesOut) The<Tweens>().To<WidgetAlpha>({whileOffered, Root()}, 0, FadeSeconds).On(Time::Real);
    if (const auto& next = isAccepted ? offer.OnSuccess : offer.OnCancel) {
        // The callback waits 1.5 seconds, or 1.7 where the widget fades out. It is bound to the
        // offer's scope, so it does not run once the popup has ended.
        Later(whileOffered, SecondsToWatchCoins + (fadesOut ? FadeSeconds : 0), next);
    }
}

void InteractiveCoinMultiplierView::Pay(int multiplier, std::string location,
                                        std::optional<FlyingCurrencyOrigin> from) {
    // Set before anything is paid, so that the block deferred in Setup does not pay again. This
    // holds even if OnPaying returns false, which means that no coins are paid here.
    SetStage(Stage::Paid);
    if (offer.OnPaying && !offer.OnPaying()) return;
    const CurrencyTransactionRequest request(std::move(location), "coin_multiplier", GetAdditionalTrackingParameters());
    const int amount = offer.BaseReward * multiplier;
    The<CurrenciesService>().CollectCurrencyAtPosition(from, amount, MainCurrency(), request);
}

// The multiplier is the one under the marker, for a rejected offer too, although that pays the
// plain reward.
void InteractiveCoinMultiplierView::TrackCoinMultiplierEnd(std::string_view result) const {
    FendralParameters parameters = {
        {"progression", tracking.LevelType},   {"level_type", tracking.SecondaryLevelType},
        {"location", tracking.CustomTracking}, {"result", std::string(result)},
        {"level", tracking.CurrentLevelValue}, {"level_real_index", tracking.CurrentLevelValue},
        {"currency_types", "Coins"},           {"multiplier", *Multiplier}};
    std::string debugLine = "TrackCoinMultiplierEnd";
    // Built before the map's parameters are added, so those are in the event but not in the debug
    // line.
    for (const FendralParameter& parameter : parameters) debugLine += ":" + parameter.ValueText();
    parameters.insert(parameters.end(), tracking.TrackEndParams.begin(), tracking.TrackEndParams.end());
    The<Tracking>().TrackEvent(std::move(debugLine), "coin_multiplier_end", std::move(parameters));
}

// Looks the widget up by its id and prints "{}" if it is not shown or has no offer yet. "moving"
// is true only while the player can choose.
std::string InteractiveCoinMultiplierView::Print() {
    const Widget root = The<Interface>().FindById("CoinMultiplier");
    const auto* view = root ? dynamic_cast<const InteractiveCoinMultiplierView*>(root.Owner()) : nullptr;
    if (!view || !view->entity) return "{}";
    return fmt::format(R"({{"index":{},"multiplier":{},"baseReward":{},"moving":{}}})", view->entity.Get<State>().Index,
                       *view->Multiplier, view->offer.BaseReward, view->entity.Has<Moving>());
}

void RegisterCoinMultiplier(Registry& registry) {
    registry.AddConfig<InteractiveCoinMultiplierConfig>("InteractiveCoinMultiplierConfig");
    registry.AddView<InteractiveCoinMultiplierView>();
    registry.AddPrint("multiplier", InteractiveCoinMultiplierView::Print);
}
