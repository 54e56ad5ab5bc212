/*
 * Once a second of device time is reported, the countdown of each active pass that may get a token
 * on the current map runs down, and at its end a token is placed and linked to the pass by
 * BattlePassBridge. Collecting that token sets off two systems: one grants its worth to the pass,
 * the other adds one to the saved counts of the day and shows a message. Those counts, together
 * with the tokens still lying on the map, decide whether the countdown may go on. TokensFoundToday
 * caches them on the pass, so whatever changes the saved counts must also drop that record.
 */
#include "game/liveops/farm_pass/map_tokens.h"

#include <algorithm>

#include "app/data/persistent.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "base/records/fields.h"
#include "base/text/text.h"
#include "ecs/reactive.h"
#include "game/boosters/spots/spots.h"
#include "game/liveops/battle_pass/battle_pass_levels.h"
#include "game/liveops/farm_pass/farm_pass_config.h"
#include "game/map/device_time/day_rule.h"
#include "game/map/device_time/device_time.h"
#include "game/map/item_records.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/map/sessions/game_sessions.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/products/consumable_data.h"
#include "game/model/worlds/world_data.h"
#include "ui/sound/sounds.h"
#include "ui/texts/localization.h"

using namespace BattlePassService;
using namespace BattlePassTokensDailyLimitService;
using namespace TrovaraBattlePassService;

namespace {

const Logger logger{"BattlePass"};

// A count that holds only on the day whose date is saved with it.
struct DailyCount {
    // Keeps its old value after midnight. Get hides it by comparing dates, and the next Add
    // overwrites it.
    Persistent<int> Count;
    Persistent<std::string> Date;

    // The time part is constant, so the text stays equal for the whole day. Get compares it as a
    // whole: with another format, counts already saved would read as zero.
    static std::string Today() { return FormatValue(DateOfCurrentDay(), "MM/dd/yyyy") + " 00:00:00"; }

    int Get() const { return Date.Get() == Today() ? std::max(Count.Get(), 0) : 0; }
    // The count must be written before the date, because Get looks at the old date. With 7 saved
    // yesterday, Add(1) reads 0 and saves 1; with the date written first it would revive the 7 and
    // save 8.
    void Add(int amount) const {
        Count.Set(Get() + amount);
        Date.Set(Today());
    }
};

DailyCount CountOf(std::string_view passId) {
    return {Persistent<int>(fmt::format("BattlePass_{}_CollectedTokensToday", passId)),
            Persistent<std::string>(fmt::format("BattlePass_{}_LastCollectedTokenDate", passId))};
}

// Each pair of pass and world has its own date as well as its own count, so a token found on one
// world doesn't renew yesterday's count of another.
DailyCount CountOf(std::string_view passId, std::string_view worldId) {
    return {Persistent<int>(fmt::format("BattlePass_{}_{}_CollectedTokensOnWorldToday", passId, worldId)),
            Persistent<std::string>(fmt::format("BattlePass_{}_{}_LastCollectedTokenOnWorldDate", passId, worldId))};
}

// A cache of the saved counts on a pass, so that the check of each second allocates nothing.
struct TokensFoundToday {
    static constexpr ecs::Row Row{.Context = In::BattlePass, .Name = "TokensFoundToday"};
    int Day = 0;
    const WorldData* World = nullptr;
    // OnWorld belongs to World and stays 0 when there is none.
    int InAll = 0, OnWorld = 0;
};

const WorldData* CurrentWorld() { return CurrentMap() ? CurrentMap()->WorldData.Get() : nullptr; }

// Reads the saved counts again when the day or the world has changed. A newly found token changes
// neither, which is why SaveCollectedTokensAmount removes the record.
TokensFoundToday FoundToday(BattlePassEntity pass) {
    const WorldData* world = CurrentWorld();
    const auto* cached = pass.Find<TokensFoundToday>();
    if (!cached || cached->Day != CurrentDayNumber() || cached->World != world) {
        pass.Replace(TokensFoundToday{CurrentDayNumber(), world, GetCollectedTokensAmountToday(IdOf(pass)),
                                      world ? GetCollectedTokensOnWorldToday(IdOf(pass), world->Id) : 0});
    }
    return pass.Get<TokensFoundToday>();
}

// The cast is to a reference, so a theme of another type throws std::bad_cast instead of giving
// null.
const TrovaraBattlePassThemeConfiguration& TokenThemeOf(BattlePassEntity pass) {
    return dynamic_cast<const TrovaraBattlePassThemeConfiguration&>(ThemeOf(pass));
}

class SpawnBattlePassTokensInMapsSystem : public Reactive {
public:
    SpawnBattlePassTokensInMapsSystem() : Reactive(Added<DeviceTimeSeconds>(), SpawnTokens) {}

private:
    static void SpawnTokens(GameEntity tick) {
        if (!IsTokenSpawningCountdownActive()) return;
        // A negative step counts as zero, since subtracting it would lengthen the countdowns.
        const double passed = std::max(std::chrono::duration<double>(tick.Get<DeviceTimeSeconds>().Delta).count(), 0.0);
        for (const BattlePassEntity pass : GetAllActiveBattlePasses()) {
            // A pass that may not get a token now keeps its countdown as it stands and later goes
            // on from there.
            if (CanSpawnTokensOnCurrentMap(pass)) TrySpawnBattlePassToken(pass, passed);
        }
    }

    static void TrySpawnBattlePassToken(BattlePassEntity pass, double passed) {
        // A pass without a countdown only gets one here, so its first token comes after a full
        // interval.
        if (auto* countdown = pass.Find<BattlePassSpawnTokenCountdown>()) {
            countdown->Value -= passed;
            // Exactly zero still waits. With 0.4 left and 1 second passed the value is -0.6, so
            // one token is placed; the 0.6 is not carried over, and a long step gives no second
            // token.
            if (countdown->Value >= 0) return;
            SpawnBattlePassToken(pass);
        }
        // Also reached when no token could be placed, so the next try comes after a new interval
        // and not on the next tick.
        ResetTokenSpawningCountdown(pass);
    }

    static void ResetTokenSpawningCountdown(BattlePassEntity pass) {
        // The rules can't be null here: CanSpawnTokensOnCurrentMap has already turned away passes
        // without them.
        const ITrovaraBattlePassConfig& rules = *TokenRulesOf(pass);
        const float offset = The<RandomServices>().Game.Float(0, rules.TokenSpawningIntervalRandomOffsetSeconds);
        // An interval of 60 with an offset of 12.5 gives 72.5 seconds. The floor of 1 keeps a tiny
        // or zero interval from placing a token on nearly every tick.
        pass.Replace(BattlePassSpawnTokenCountdown{
            std::max(static_cast<float>(rules.TokenSpawningIntervalSeconds) + offset, 1.0f)});
    }
};

struct AddBattlePassTokensOnCollectedMapTokensSystem : Reactive {
    AddBattlePassTokensOnCollectedMapTokensSystem()
        : Reactive(Added<Collected, CollectableConsumable, BattlePassBridge>(), Grant) {}

    static void Grant(GameEntity token) {
        const BattlePassEntity pass = token.Get<BattlePassBridge>().Value;
        const CollectableConsumable& found = token.Get<CollectableConsumable>();
        if (!pass) return logger.Error("Can't find BattlePass for collected token: {}", found.Data->Name);
        // With a multiplier of 3, a token of amount 1 grants 3, while Count still saves 1.
        AddBattlePassTokens(IdOf(pass), found.Amount * BoosterMultiplierOf(pass));
        CreateAppAudio("pass-token");
    }
};

// A token counts as one against the limits, whatever it is worth.
struct SaveCollectedBattlePassTokensSystem : Reactive {
    SaveCollectedBattlePassTokensSystem()
        : Reactive(Added<Collected, CollectableConsumable, BattlePassBridge>(), Count) {}

    static void Count(GameEntity token) {
        const BattlePassEntity pass = token.Get<BattlePassBridge>().Value;
        if (!pass) return;
        const WorldData* world = CurrentWorld();
        // Must come before FoundToday below: it drops the cache, so the message includes this
        // token.
        SaveCollectedTokensAmount(pass, world ? world->Id : "", 1);

        const ITrovaraBattlePassConfig& rules = *TokenRulesOf(pass);
        const TrovaraBattlePassThemeConfiguration& theme = TokenThemeOf(pass);
        const TokensFoundToday found = FoundToday(pass);
        std::string message;
        // The limit of the day goes before the world's progress: at 10 of 10 the player is told
        // that the day is complete, even if this world has tokens left.
        if (found.InAll >= rules.MaxSpawnedTokensPerDay) {
            message = FormatText(Localized(theme.NotificationStringDailyCompleted),
                                 {std::int64_t{found.InAll}, std::int64_t{rules.MaxSpawnedTokensPerDay}});
        } else if (world) {
            message = FormatText(Localized(theme.NotificationStringDailyInProgress),
                                 {std::int64_t{found.OnWorld}, std::int64_t{rules.MaxSpawnedTokensPerWorldPerDay},
                                  Localized(TextKey(*world))});
        } else {
            return;
        }
        Game().Replace(BattlePassCollectionNotification{std::move(message), theme.NotificationBorderColor});
    }
};

// The end of any season removes the tokens of all passes.
struct RemoveBattlePassCollectablesOnBattlePassEndSystem : Reactive {
    RemoveBattlePassCollectablesOnBattlePassEndSystem()
        : Reactive(Removed<BattlePassActive>() | Added<BattlePassLastChance>(), [](std::span<const BattlePassEntity>) {
              // Takes collected tokens too, unlike TokensToFind. The group doesn't exclude
              // Destroyed, so marking a token doesn't take it out of the group being walked.
              for (const GameEntity token : Game().Group(All<CollectableConsumable, BattlePassBridge>()))
                  token.Set<Destroyed>(true);
          }) {}
};

}  // namespace

namespace TrovaraBattlePassService {

// Casts a pointer, so a config of another type gives null and callers can test for it.
const ITrovaraBattlePassConfig* TokenRulesOf(BattlePassEntity pass) {
    return dynamic_cast<const ITrovaraBattlePassConfig*>(&ConfigOf(pass));
}

bool IsBattlePassEnabledInMode(BattlePassEntity pass, const GameModeData& mode) {
    const ITrovaraBattlePassConfig* rules = TokenRulesOf(pass);
    return rules && std::ranges::any_of(rules->TokenSpawningSupportedGameModes,
                                        [&](const auto& each) { return each->Id == mode.Id; });
}

bool IsTokenSpawningCountdownActive() {
    return IsPlayingMap() && Game().Has<MapPopulated>() && !IsSessionInterrupted(true);
}

bool CanSpawnTokensOnCurrentMap(BattlePassEntity pass) {
    const ITrovaraBattlePassConfig* rules = TokenRulesOf(pass);
    if (!IsPlayingMap() || IsLastLevelUnlocked(pass) || !rules || !rules->CanTokensSpawnInMaps) return false;
    if (pass.Has<BattlePassLastChance>()) return false;  // the season is over, and more days of it are on sale
    if (!IsBattlePassEnabledInMode(pass, *GetCurrentMode())) return false;
    // Tokens on the map are counted as if already found, so the limits hold even if the player
    // collects them all. With a limit of 10, 8 found and 2 lying there, 2 + 8 is not below 10 and
    // no more appear.
    const int onMap = GetSpawnedCollectableTokensCount(pass);
    const TokensFoundToday found = FoundToday(pass);
    return onMap < rules->MaxCoexistingTokensPerMap && onMap + found.InAll < rules->MaxSpawnedTokensPerDay &&
           onMap + found.OnWorld < rules->MaxSpawnedTokensPerWorldPerDay;
}

// A token needs no tint by night: the mode's post effect darkens it together with the map.
void SpawnBattlePassToken(BattlePassEntity pass) {
    const TrovaraBattlePassThemeConfiguration& theme = TokenThemeOf(pass);
    const GameEntity token =
        TrySpawnCollectableOnGenericOrReusableSpawner(theme.TokenCollectableTemplate.Key, {.IsIgnored = true});
    if (!token) return logger.Warn("Couldn't spawn token collectable for battle pass: {}", IdOf(pass));
    // The bridge and the CollectableConsumable below together make this a token for TokensToFind
    // and for both systems that react to collecting.
    token.Add(BattlePassBridge{pass});
    token.Set<CollectableConsumableIgnoredInUi>(true);
    token.Add(CollectableConsumable{theme.TokenConsumableCurrencyData.Get(), 1});
}

// A collected token leaves at once, or it would count against the limits twice: as lying on the
// map and as found.
ecs::Group<In::Game> TokensToFind() {
    return Game().Group(All<CollectableConsumable, BattlePassBridge>().None<Collected, Destroyed>());
}

int GetSpawnedCollectableTokensCount(BattlePassEntity pass) {
    int count = 0;
    for (const GameEntity token : TokensToFind())
        count += HasValidConsumableTokenForGivenBattlePassId(token, IdOf(pass));
    return count;
}

// Accepts any entity. The bridge may hold an empty pass, so that is tested before its id is read.
bool HasValidConsumableTokenForGivenBattlePassId(GameEntity thing, std::string_view passId) {
    const auto* bridge = thing.Find<BattlePassBridge>();
    return bridge && bridge->Value && IdOf(bridge->Value) == passId && thing.Has<CollectableConsumable>();
}

}  // namespace TrovaraBattlePassService

namespace BattlePassTokensDailyLimitService {

// Reads the saved values and builds their keys on each call; FoundToday serves the checks made on
// every tick.
int GetCollectedTokensAmountToday(std::string_view passId) { return CountOf(passId).Get(); }

int GetCollectedTokensOnWorldToday(std::string_view passId, std::string_view worldId) {
    return CountOf(passId, worldId).Get();
}

void SaveCollectedTokensAmount(BattlePassEntity pass, std::string_view worldId, int amount) {
    CountOf(IdOf(pass)).Add(amount);
    // A blank world id adds to the day's total alone.
    if (!Trimmed(worldId).empty()) CountOf(IdOf(pass), worldId).Add(amount);
    pass.RemoveIfPresent<TokensFoundToday>();
}

}  // namespace BattlePassTokensDailyLimitService

BattlePassMapTokensFeature::BattlePassMapTokensFeature() : Feature("BattlePassMapTokensFeature") {
    Add<AddBattlePassTokensOnCollectedMapTokensSystem>();
    Add<SaveCollectedBattlePassTokensSystem>();
    Add<SpawnBattlePassTokensInMapsSystem>();  // after counting: a token found in this frame is no longer on the map
    Add<RemoveBattlePassCollectablesOnBattlePassEndSystem>();
}
