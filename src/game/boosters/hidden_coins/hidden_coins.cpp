/*
 * Hides coins on a map once it is populated and pays a random treasure for each one found. A find
 * creates an UnpaidTreasure, which is saved at once and then waits its turn for a popup. Popup,
 * map end and program start may all try to pay the same treasure; each payment goes through
 * TakeTreasure, which yields the amount only once. The saved list is rewritten from the living
 * treasures whenever one is added or taken, so an unpaid one survives the end of the game.
 */
#include "game/boosters/hidden_coins/hidden_coins.h"

#include <algorithm>

#include "app/assets/asset_files.h"
#include "app/config/config.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/math/random.h"
#include "base/records/fields.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/boosters/spots/spots.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/map/sessions/interruption_records.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/modals/modal_service.h"
#include "ui/sound/sounds.h"
#include "ui/views/create_view.h"

using namespace HiddenCoinsService;

namespace {

const Logger logger{"HiddenCoins"};

constexpr double SecondsBeforePopup = 1;
// A taken treasure stays in the game for a while, marked Destroyed. Leaving it out here keeps it
// from being saved, shown or paid again.
constexpr auto UnpaidTreasures = All<UnpaidTreasure>().None<Destroyed>();

struct TreasureList {
    std::vector<int> Amounts;
};
template <class F>
void Fields(F& f, TreasureList& list) {
    f("Amounts", list.Amounts);
}
const Persistent<TreasureList> SavedTreasures{"Trovara.HiddenCoins.Unpaid"};

// Finds are counted for each pair of world and mode, so the same world starts from zero in another
// mode.
Persistent<int> FoundCounter(std::string_view worldId, std::string_view type) {
    return Persistent<int>(fmt::format("Trovara.HiddenCoins.CollectedInMap.{}.{}", worldId, type));
}

// Null while no world is played.
const std::string* CurrentWorldId() {
    const CurrentWorldData* world = Game().Find<CurrentWorldData>();
    return world && IsPlayingMap() ? &world->Value->Id : nullptr;
}
// To be called only while a map is played, as the mode is not checked. The callers here ask
// CurrentWorldId first.
std::string_view CurrentModeName() { return NameOf(GetCurrentMode()->Type); }

struct CoinRange {
    int First = 0, End = 0;
};
// Accepts two whole numbers, with or without spaces around them: "2,4" gives 2 and 4, and "3,3" is
// valid. "4,2", "-1,3" and "3" give nothing.
std::optional<CoinRange> ParseRange(std::string_view text) {
    const std::vector<std::string_view> parts = Split(text);
    CoinRange range;
    if (parts.size() != 2 || !FromText(Trimmed(parts[0]), range.First) || !FromText(Trimmed(parts[1]), range.End))
        return {};
    if (range.First < 0 || range.First > range.End) return {};
    return range;
}

int DrawAmount() {
    const HiddenCoinsConfig& config = Config<HiddenCoinsConfig>();
    RandomService& random = The<RandomServices>().Game;
    // Separates common from rare amounts. With an Amount of 20, a MaxCoinAmount of 100 and a
    // Possibility of 0.1, a draw above 0.9 picks between 20 and 100, and any other between 1 and
    // 20. Both limits are raised where needed, so that the ranges never run backwards.
    const int boundary = std::max(config.DropPossibility.Amount, 1);
    const bool isRare = random.Float() > 1 - config.DropPossibility.Possibility;
    return isRare ? random.Int(boundary, std::max(config.MaxCoinAmount, boundary)) : random.Int(1, boundary);
}

void SaveTreasures() {
    TreasureList list;
    for (const GameEntity treasure : Game().Group(UnpaidTreasures)) {
        list.Amounts.push_back(treasure.Get<UnpaidTreasure>().Amount);
    }
    list.Amounts.empty() ? SavedTreasures.Delete() : SavedTreasures.Set(list);
}

void PayAllTreasures() {
    for (const GameEntity treasure : Game().Group(UnpaidTreasures)) PayTreasure(treasure);
}

// Popups open one at a time, oldest treasure first, and never over a tutorial.
bool IsTurnOf(GameEntity treasure) {
    GameContext& game = Game();
    return game.Group(UnpaidTreasures).First() == treasure && game.Group(All<ShownTreasure>()).IsEmpty() &&
           !The<ModalService>().HasAnyModalUi() && !game.Has<ActiveTutorial>();
}

// Bound to the life of the map. If that ends first, the treasure stays unpaid and
// PayUnpaidTreasuresSystem takes care of it.
Task<> Reveal(Scope&, GameEntity coin, GameEntity treasure) {
    co_await Seconds(SecondsBeforePopup, Time::Real);
    if (coin) coin.Set<Destroyed>(true);
    while (treasure && !IsTurnOf(treasure)) co_await NextFrame();
    // It may have been paid during the wait, for instance because the map was completed.
    if (!treasure) co_return;
    const GameEntity popup = ShowHiddenCoinCollectedPopup(treasure);
    while (popup) co_await NextFrame();
    PayTreasure(treasure);  // in case the popup was closed without a claim
}

struct HiddenCoinCollectedSystem : Reactive {
    HiddenCoinCollectedSystem()
        : Reactive(Added<Collected>(), [](GameEntity thing) { return thing.Has<HiddenCoin>(); }, Count) {}

    static void Count(GameEntity coin) {
        if (!IsFeatureEnabledAndActive()) return;
        if (const std::string* world = CurrentWorldId()) OnHiddenCoinCollected(*world, CurrentModeName());
        GameContext& game = Game();
        const int amount = DrawAmount();
        game.Replace(HiddenCoinCollected{amount});
        const GameEntity treasure = game.Create(UnpaidTreasure{amount});
        // Saved before any waiting begins, so that ending the game now does not lose the treasure.
        SaveTreasures();
        CreateAppAudio("coin");
        // Where no map is in play that could show the popup, the treasure is paid without one.
        if (!game.Has<MapPopulated>() || game.Has<MapComplete>() || game.Has<LevelLoading>())
            return PayTreasure(treasure);
        Reveal(MapLife(), coin, treasure).Forget();
    }
};

struct SpawnHiddenCoinsSystem : Reactive {
    SpawnHiddenCoinsSystem() : Reactive(Added<MapPopulated>(), Hide) {}

    static void Hide(GameEntity) {
        const std::string* world = CurrentWorldId();
        if (world && IsFeatureEnabledAndActive()) SpawnCollectables(*world, CurrentModeName());
    }
};

// Takes the mark off again, so that boosters do not aim at hidden coins.
struct RemoveHiddenCoinBoosterTargetsSystem : Reactive {
    RemoveHiddenCoinBoosterTargetsSystem()
        : Reactive(Added<BoosterTarget, HiddenCoin>(), [](GameEntity coin) { coin.Set<BoosterTarget>(false); }) {}
};

// Pays what has lost its popup, because the map was left, replayed or completed, or the game was ended.
struct PayUnpaidTreasuresSystem : Reactive {
    PayUnpaidTreasuresSystem()
        : Reactive(MapExited() | Added<MapComplete>(), Always, [](std::span<const GameEntity>) { PayAllTreasures(); }) {
    }

    void Initialise(GameContext& game) {
        for (const int amount : SavedTreasures.Get().Amounts) game.Create(UnpaidTreasure{amount});
        // Paid only after all of them exist again, because each payment rewrites the saved list
        // from the treasures in the game. With 5 and 8 saved, paying the 5 leaves 8 in the list;
        // had the 8 not been created yet, it would be dropped.
        PayAllTreasures();
    }
};

}  // namespace

GameEntity ConsumableCollectableHiddenCoinsSpawnerData::Spawn() const {
    const GameModeData* mode = GetCurrentMode();
    if (!mode || !IsMainMode(mode->Type)) return {};
    return TrySpawnCollectableOnGenericOrReusableSpawner(ConsumableTemplate.Key, HintRole{});
}

bool ConsumableCollectableHiddenCoinsSpawnerData::CanStartConsumableSpawningTimer() const {
    return IsFeatureEnabledAndActive();
}

namespace HiddenCoinsService {

bool IsFeatureEnabledAndActive() {
    const HiddenCoinsConfig& config = Config<HiddenCoinsConfig>();
    return config.IsEnabled && TotalFinds() >= config.MinTotalCoinCollectedToActivate;
}

int GetNumberOfHiddenCoinsToSpawn() {
    const std::string& text = Config<HiddenCoinsConfig>().NumberOfCoinsPerMapToSpawn;
    if (const auto range = ParseRange(text)) return The<RandomServices>().Game.Int(range->First, range->End);
    logger.Error("NumberOfCoinsPerMapToSpawn: '{}' is not a range such as 2,4", text);
    // An unreadable range hides no coins instead of stopping the map.
    return 0;
}

int GetNumberOfHiddenCoinsCollectedInMap(std::string_view worldId, std::string_view type) {
    return FoundCounter(worldId, type).Get();
}

void OnHiddenCoinCollected(std::string_view worldId, std::string_view type) {
    FoundCounter(worldId, type).Set(GetNumberOfHiddenCoinsCollectedInMap(worldId, type) + 1);
}

int CoinsFoundOnCurrentMap() {
    const std::string* world = CurrentWorldId();
    return world ? GetNumberOfHiddenCoinsCollectedInMap(*world, CurrentModeName()) : 0;
}

void SpawnCollectables(std::string_view worldId, std::string_view type) {
    // Coins already found here count against a fresh draw: a draw of 3 with 1 found places 2, and
    // with 4 found the result is -1 and the loop does not run.
    const int missing = GetNumberOfHiddenCoinsToSpawn() - GetNumberOfHiddenCoinsCollectedInMap(worldId, type);
    for (int i = 0; i < missing; ++i) {
        // Spawn can return no entity, for example outside the main modes. It is not tried again,
        // so fewer coins may appear.
        if (const GameEntity coin = Config<HiddenCoinsConfig>().HiddenCoinsSpawnerData->Spawn())
            coin.Set<HiddenCoin>(true);
    }
}

GameEntity ShowHiddenCoinCollectedPopup(GameEntity treasure) {
    return CreateGamePopup("HiddenCoinsTreasureFoundPopup", ShownTreasure{treasure});
}

int TakeTreasure(GameEntity treasure) {
    if (!treasure.Has<UnpaidTreasure>() || treasure.Has<Destroyed>()) return 0;
    // Marked before saving, so that the new list no longer contains it. Every later call for the
    // same treasure gets 0.
    treasure.Set<Destroyed>(true);
    SaveTreasures();
    return treasure.Get<UnpaidTreasure>().Amount;
}

void PayTreasure(GameEntity treasure, std::optional<FlyingCurrencyOrigin> from) {
    const int amount = TakeTreasure(treasure);
    // Zero means that someone else has already taken it, which makes a second payment harmless.
    if (amount <= 0) return;
    const CurrencyTransactionRequest request = CoinTransaction("hidden_coins");
    The<CurrenciesService>().CollectCurrencyAtPosition(from, amount, MainCurrency(), request);
}

}  // namespace HiddenCoinsService

void CheckHiddenCoins(const std::string& file, Problems& problems) {
    const HiddenCoinsConfig& config = Config<HiddenCoinsConfig>();
    const std::string text = ReadFile(file).value_or("");
    if (!ParseRange(config.NumberOfCoinsPerMapToSpawn)) {
        problems.Add(file, LineOf(text, {"NumberOfCoinsPerMapToSpawn"}),
                     "NumberOfCoinsPerMapToSpawn: '{}' is not a range such as 2,4", config.NumberOfCoinsPerMapToSpawn);
    }
    // Stricter than DrawAmount, which would quietly raise such values; here they are reported with
    // their line in the config.
    if (config.DropPossibility.Amount < 1 || config.DropPossibility.Amount > config.MaxCoinAmount) {
        problems.Add(file, LineOf(text, {"DropPossibility"}),
                     "DropPossibility: the Amount must lie between 1 and MaxCoinAmount");
    }
}

HiddenCoinsFeature::HiddenCoinsFeature() : Feature("HiddenCoinsFeature") {
    Add<HiddenCoinCollectedSystem>();
    Add<SpawnHiddenCoinsSystem>();
    Add<RemoveHiddenCoinBoosterTargetsSystem>();
    Add<PayUnpaidTreasuresSystem>();
}
