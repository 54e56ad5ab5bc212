/*
 * Carries one race from the fee to the prize. StartSkelvarFestBeingPlayed spends the fee, notes it
 * as a debt, makes the opponents and opens a lobby that loads the map. CountDownOpponents and
 * CountPlayerFinds then raise the finds and let UpdateRanks place the entrants, until
 * FinishSkelvarFestGameplay records the prize. ClearRace pays it and removes the race's records.
 * These records live in Game(), while the two OwedCoins are stored, so PayAfterKill can settle at
 * the next start what a killed game left open.
 */
#include "game/liveops/skelvar_fest/fest_race.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/math/random.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/coins/owed_coins.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/level/navigation/going_home.h"
#include "game/liveops/skelvar_fest/fest_events.h"
#include "game/liveops/skelvar_fest/fest_service.h"
#include "game/map/map_records.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/items/item_data.h"
#include "game/model/items/items.h"
#include "game/model/levels/level_design.h"
#include "game/model/worlds/level_variants.h"
#include "game/modes/pvp/pvp_service.h"
#include "services/ads/ad_service.h"
#include "ui/modals/modal_queries.h"
#include "ui/views/create_view.h"

using namespace SkelvarFestService;

namespace {

const OwedCoins PrizeOwed{SaveKey("PrizeOwed")};
// Set when the fee is spent and back to 0 once the race is finished or forfeited, so an amount
// found when the game starts belongs to a race that was cut short.
const OwedCoins FeeOfUnfinishedRace{SaveKey("FeeOfUnfinishedRace")};

// Opponents that are marked for removal drop out at once, so new ones can be made in the same
// frame without the old ones being ranked.
constexpr auto OpponentsMatcher = All<SkelvarFestAICollectedItem>().None<Destroyed>();

RandomService& Random() { return The<RandomServices>().Game; }
CurrencyTransactionRequest Transaction() { return CurrencyTransactionRequest::Tracked("trv_fest"); }

// The opponents, then the player. On equal finds this order decides.
std::vector<Standing> Entrants() {
    std::vector<Standing> entrants;
    for (const GameEntity opponent : Game().Group(OpponentsMatcher)) {
        const auto& collected = opponent.Get<SkelvarFestAICollectedItem>();
        entrants.push_back({opponent, collected.CollectedItemCount, collected.Rank});
    }
    if (const auto* own = Game().Find<SkelvarFestPlayerCollectedItem>()) {
        entrants.push_back({{}, own->CollectedItemCount, own->Rank});
    }
    return entrants;
}

// The debug line repeats the values: "Tracking EventSkelvarFestEnd: Space Trip, 25, 15, 2".
void TrackRace(std::string_view label, std::string name, const SkelvarFestEventData& event,
               const FendralParameters& more = {}) {
    // In the example above 25 is the fee, 15 the goal and 2 the place, which `more` adds at the
    // end.
    FendralParameters parameters{{"map_name", event.ItemConfig().FriendlyName},
                                 {"entry_fee", GetCoinCostForTier(event.CostTier)},
                                 {"goal", std::to_string(Settings().MaxItemCountPerMap)}};
    parameters.insert(parameters.end(), more.begin(), more.end());
    std::string values;
    for (const FendralParameter& each : parameters) values += (values.empty() ? "" : ", ") + each.ValueText();
    The<Tracking>().TrackEvent(fmt::format("Tracking {}: {}", label, values), std::move(name), std::move(parameters),
                               0);
}

}  // namespace

AreaContentData LevelGeneratorSkelvarFest::Generate(const AreaContentData& drawn, const AreaData&,
                                                    const ItemListData& items) const {
    const std::vector<const ItemData*> theme = AllItems(items);
    AreaContentData made = drawn;
    for (BatchContentData& batch : made.Batches) {
        Shuffle(batch.Collectables, Random());
        for (CollectableItemInfo& place : batch.Collectables) {
            place.Id = Random().Element(theme)->Id;
            // The picture belongs to the item that was drawn before, not to the new Id.
            place.Picture.clear();
            place.Flipped = Random().Int(0, 2) == 1;
        }
    }
    return made;
}

namespace SkelvarFestService {

const SkelvarFestEventData* EventBeingPlayed() {
    const auto* played = Game().Find<SkelvarFestBeingPlayed>();
    return played ? &played->Value : nullptr;
}

bool StartSkelvarFestBeingPlayed(const SkelvarFestEventData& eventData) {
    if (EventBeingPlayed()) return true;  // a second tap while the lobby slides in must not pay again
    const int fee = GetCoinCostForTier(eventData.CostTier);
    // Spending comes first: if it fails, nothing has been created or noted yet and there is
    // nothing to undo.
    if (!The<CurrenciesService>().TrySpendCurrency(fee, MainCurrency(), Transaction())) return false;

    // From here on a kill leaves the fee on record, and the next start returns it.
    FeeOfUnfinishedRace.Set(fee);
    Game().Replace(SkelvarFestBeingPlayed{eventData});
    CreateAndGetDataForOpponents(eventData);
    // A provisional order until the first find: the player is first and the opponents follow from
    // 2.
    Game().Replace(SkelvarFestPlayerCollectedItem{.Rank = 1});
    PvpService::OpenLobbyFor({.Title = "@" + eventData.ItemConfig().NameKey,
                              .Hint = "@SkelvarFest.Lobby.Hint",
                              .Opponents = [] { return Game().Group(OpponentsMatcher).Entities(); },
                              .FindPlayerDuration = GetRandomFindPlayerDuration,
                              .LoadMap = [] { LoadCurrentSkelvarFestBeingPlayedMap("main_menu"); },
                              .OnCancelled = ClearRace});
    TrackRace("EventSkelvarFestStart", "trv_fest_start", eventData);
    return true;
}

std::vector<GameEntity> CreateAndGetDataForOpponents(const SkelvarFestEventData& eventData) {
    ClearOpponentData();
    const SkelvarFestConfig& config = Settings();
    const int total = TotalItemsCount(*eventData.MapConfig().MapData);
    std::vector<GameEntity> opponents;
    for (int i = 0; i < SkelvarFestOpponentCount; ++i) {
        const GameEntity ai = PvpService::CreateRandomPvpAIEntity(fmt::format("AI{}", i), i + 1);
        const float strength = Random().Float(config.AIStrengthMinMultiplier, config.AIStrengthMaxMultiplier);
        // A strength of 2 turns 15 seconds into 7, since fractions are cut off, so a stronger
        // opponent finds faster.
        const auto scaled = [strength](int seconds) {
            return static_cast<int>(static_cast<float>(seconds) / strength);
        };
        // Must be added before the next line, where GetNextCollectionSecondsForAI reads it. That
        // call finds no count yet and takes 0.
        ai.Add(SkelvarFestAIBehavior{i, scaled(config.AICollectionMinSeconds), scaled(config.AICollectionMaxSeconds)});
        ai.Add(SkelvarFestAICollectedItem{0, GetNextCollectionSecondsForAI(ai, total, 0), i + 2});
        opponents.push_back(ai);
    }
    return opponents;
}

void ClearOpponentData() {
    for (const GameEntity opponent : Game().Group(OpponentsMatcher)) {
        opponent.Remove<SkelvarFestAIBehavior>();  // frees its Id for a new opponent in this frame
        opponent.Set<Destroyed>(true);
    }
}

float GetRandomFindPlayerDuration() {
    return Random().Float(Settings().MatchmakingMinPlayerFindSeconds, Settings().MatchmakingMaxPlayerFindSeconds);
}

void LoadCurrentSkelvarFestBeingPlayedMap(std::string location) {
    const SkelvarFestEventData* event = EventBeingPlayed();
    if (!event) return;
    Game().Create(LoadMapRequest{.MapData = event->MapConfig().MapData.Get(),
                                 .Options = {.ItemsAmount = Settings().MaxItemCountPerMap,
                                             .GameModeOverride = Settings().SkelvarFestGameModeData.Get(),
                                             .ItemListDataOverride = event->ItemConfig().ItemListDataRef},
                                 .TrackingInfo = {std::move(location), LevelTrackingInfo::UnlockTypeCoins}});
}

int GetNextCollectionSecondsForAI(GameEntity ai, int totalItemsOnMap, int playerCollectedItemsCount) {
    // A curve value of 0 or less counts as 1, which leaves the time unchanged and prevents a
    // division by 0.
    const auto speed = [](const Curve& curve, float at) { return curve(at) > 0 ? curve(at) : 1.0f; };
    const auto* collected = ai.Find<SkelvarFestAICollectedItem>();
    const float found = static_cast<float>(collected ? collected->CollectedItemCount : 0);
    const SkelvarFestAIBehavior& behavior = ai.Get<SkelvarFestAIBehavior>();
    const int base = Random().Int(behavior.CollectDurationMinSeconds, behavior.CollectDurationMaxSeconds);
    // The curve is read above 0 when the opponent is ahead of the player: 5 finds against 3 read
    // it at 2.
    const float lead = speed(Settings().AICollectionSpeedChangeAccordingToPlayer,
                             found - static_cast<float>(playerCollectedItemsCount));
    const float share = speed(Settings().AICollectionSpeedChangeAccordingToMapProgress,
                              found / static_cast<float>(std::max(totalItemsOnMap, 1)));
    // With a base of 12 seconds, a lead speed of 1.5 and a share speed of 0.8, the wait is 12 /
    // 1.2 = 10 seconds.
    return static_cast<int>(std::nearbyint(static_cast<float>(base) / (lead * share)));
}

bool CountDownOpponents(int goal) {
    const int playerFinds = Game().Get<SkelvarFestPlayerCollectedItem>().CollectedItemCount;
    int mostFound = 0;  // among those who find an item now
    for (const GameEntity opponent : Game().Group(OpponentsMatcher)) {
        auto& collected = opponent.Get<SkelvarFestAICollectedItem>();
        // A wait of 2 goes to 1 and then to 0, and the find comes on the third tick.
        if (collected.NextItemCollectSecondsLeft > 0) {
            --collected.NextItemCollectSecondsLeft;
            continue;
        }
        const int found = collected.CollectedItemCount + 1;
        opponent.Replace(SkelvarFestAICollectedItem{found, GetNextCollectionSecondsForAI(opponent, goal, playerFinds)});
        mostFound = std::max(mostFound, found);
    }
    // The records replaced above carry no rank, so the ranks must be set again after a find.
    if (mostFound > 0) UpdateRanks();
    return mostFound >= goal;
}

bool CountPlayerFinds(int finds, int goal) {
    const int found = Game().Get<SkelvarFestPlayerCollectedItem>().CollectedItemCount + finds;
    Game().Replace(SkelvarFestPlayerCollectedItem{found});
    UpdateRanks();
    return found >= goal;
}

void UpdateRanks() {
    std::vector<Standing> entrants = Entrants();
    // Equal finds keep the order of Entrants, so with 4 and 6 for two opponents and 6 for the
    // player, the ranks are 3, 1 and 2. Ties still get different ranks.
    std::ranges::stable_sort(entrants, std::greater{}, &Standing::Found);
    for (int rank = 1; const Standing& entrant : entrants) {
        if (entrant.Opponent) {
            // Replace writes the whole record, so the running countdown is carried over.
            const int secondsLeft = entrant.Opponent.Get<SkelvarFestAICollectedItem>().NextItemCollectSecondsLeft;
            entrant.Opponent.Replace(SkelvarFestAICollectedItem{entrant.Found, secondsLeft, rank});
        } else {
            Game().Replace(SkelvarFestPlayerCollectedItem{entrant.Found, rank});
        }
        ++rank;
    }
}

std::vector<Standing> Standings() {
    std::vector<Standing> entrants = Entrants();
    std::ranges::stable_sort(entrants, {}, &Standing::Rank);
    return entrants;
}

void FinishSkelvarFestGameplay() {
    // Both sides can report the goal, and the first report clears the flag below, so the prize is
    // recorded once.
    if (!Game().Has<SkelvarFestGameplayInProgress>()) return;
    TrackSkelvarFestEnd();
    // Recorded before the popup opens, so a kill while it is shown still leaves the prize to be
    // paid.
    RecordPrize();
    DestroyModal("HomeConfirmPopup");
    CreateGamePopup("SkelvarFestRaceConcludedPopupView");
    Game().Set<SkelvarFestGameplayInProgress>(false);
}

void TrackSkelvarFestEnd() {
    if (const SkelvarFestEventData* event = EventBeingPlayed()) {
        TrackRace("EventSkelvarFestEnd", "trv_fest_end", *event,
                  {{"place", Game().Get<SkelvarFestPlayerCollectedItem>().Rank}});
    }
    if (auto* level = Game().Find<LevelTrackingInfo>()) {
        level->Progression = "Trv_fest";
        level->LevelType = "trv_fest";
    }
}

int RecordPrize() {
    const SkelvarFestEventData* event = EventBeingPlayed();
    if (!event) return 0;
    const int rank = Game().Get<SkelvarFestPlayerCollectedItem>().Rank;
    // The reward function also gives coins for ranks past the end of its list, so the limit on
    // places is applied here.
    const int coins = rank <= WinningPlaces ? GetCoinRewardForTierAndRank(event->CostTier, rank) : 0;
    PrizeOwed.Set(coins);
    // The race was run to its end, so the fee is gone even when the prize is 0.
    FeeOfUnfinishedRace.Set(0);
    return coins;
}

void PayOwedPrize(std::optional<FlyingCurrencyOrigin> from) {
    const int coins = PrizeOwed.Take();
    if (coins <= 0) return;
    The<CurrenciesService>().CollectCurrencyAtPosition(from, coins, MainCurrency(), Transaction());
}

void ForfeitFee() {
    // Before the map is populated the flag is not set, and the fee stays owed.
    if (Game().Has<SkelvarFestGameplayInProgress>()) FeeOfUnfinishedRace.Set(0);
}

void PayAfterKill() {
    PayOwedPrize();
    FeeOfUnfinishedRace.Pay(Transaction());
}

void RaceConcludedPopupClosed() {
    const SkelvarFestEventData* event = EventBeingPlayed();
    if (!event) return;
    // Without a product to offer, or with the world open already, the race is cleaned up here.
    // Otherwise its records stay in place when the offer opens.
    if (!event->MapConfig().ProductData || IsWorldUnlocked(event->MapConfig())) return CleanupSkelvarFestBeingPlayed();
    ShowMapOfferPopup();
}

void ShowMapOfferPopup() { CreateGamePopup("SkelvarFestOneTimeOfferPopupView"); }

void ClearRace() {
    if (!EventBeingPlayed()) return;
    PayOwedPrize();
    // Must run before the next line and before the flag is cleared: a race under way loses its fee
    // of 10, while one left in the lobby gets it back.
    ForfeitFee();
    FeeOfUnfinishedRace.Pay(Transaction());  // if the race never began
    Game().Remove<SkelvarFestBeingPlayed>();
    ClearOpponentData();
    Game().Remove<SkelvarFestPlayerCollectedItem>();
    Game().Set<SkelvarFestGameplayInProgress>(false);
}

void CleanupSkelvarFestBeingPlayed() {
    ClearRace();
    ShowExitInterstitial();
}

// The parameters name the map, so they are taken before it is left.
void ShowExitInterstitial() {
    AdCallParameters parameters = GetAdCallParameters("trv_fest", "trv_fest_exit", "exitmode");
    GoBackHome();
    // Not waited for: the ad is tied to the service's Life, and the way home has already been
    // taken.
    The<AdService>().ShowInterstitial(The<AdService>().Life, std::move(parameters)).Forget();
}

}  // namespace SkelvarFestService
