/*
 * Derives what is open, finished or next from the saved values and the configuration. Map queries
 * read the saved counts and finds; world queries find a map by mode and progression and ask about
 * its completion; the queries along a progression walk the list from WorldsOnProgression and ask
 * about each world. Little is stored beyond the start, the failure and the seed, so a change to
 * the unlock settings or to the order of worlds shows at the next query.
 */
#include "game/model/progression/world_progress.h"

#include <algorithm>
#include <climits>

#include "app/config/config.h"
#include "app/data/persistent_cache.h"
#include "base/containers/lists.h"
#include "base/core/log.h"
#include "base/math/random.h"
#include "ecs/contexts.h"
#include "game/model/config/trovara_config.h"
#include "game/model/levels/level_design.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/progression_data.h"
#include "game/model/progression/progression_records.h"
#include "game/model/progression/progression_service.h"
#include "game/model/progression/unlocks_config.h"
#include "game/model/worlds/level_variants.h"
#include "game/model/worlds/map_loading_options.h"
#include "game/model/worlds/map_user_data.h"
#include "game/model/worlds/premium_map_data.h"
#include "game/model/worlds/sponsorship.h"
#include "game/model/worlds/world_data.h"

static const Logger logger{"WorldProgress"};

namespace {

const UnlocksConfig& UnlockSettings() { return Config<UnlocksConfig>(); }

// Takes null as not completed, so the result of MapByMode can be passed straight in.
bool IsCompleted(const MapData* map) { return map && IsCompleted(*map); }

}  // namespace

const MapData* MapByMode(const WorldData& world, GameMode mode, ProgressionType type) {
    for (const AssetRef<MapData>& map : ActiveMapsOf(world)) {
        // Uses the authored mode and ignores a load's override.
        const GameMode played = map->GameMode->Type;
        // The default progression takes only the exact mode. A night map is therefore not returned
        // as its classic one.
        if (type == ProgressionType::Default) {
            if (played == mode) return map.Get();
            continue;
        }
        const ProgressionPlace place = PlaceOnProgressions(played);
        // The map's mode has to belong to the requested progression, but may be asked for by its
        // own name or by its default equivalent: both ClassicNight and Classic find the night map.
        if (place.Mode && place.Progression->ProgressionType == type &&
            (played == mode || place.Mode->EquivalentOnDefaultProgression == mode)) {
            return map.Get();
        }
    }
    return nullptr;
}

const MapData* ClassicMap(const WorldData& world, ProgressionType type) {
    return MapByMode(world, GameMode::Classic, type);
}

std::vector<const MapData*> PlayableMaps(const WorldData& world, ProgressionType type) {
    std::vector<const MapData*> maps;
    // The elite hunt takes the place of the classic map only between the completion of the classic
    // map and that of the hunt. Afterwards the classic map returns.
    const GameMode main = IsEliteHuntAccessible(world, type) ? GameMode::EliteHunt : GameMode::Classic;
    if (const MapData* map = MapByMode(world, main, type)) maps.push_back(map);

    for (const AssetRef<MapData>& map : ActiveMapsOf(world)) {
        const GameMode mode = ModeOf(*map).Type;
        // Both candidates for the main place are left out here, whichever was chosen above.
        // Otherwise the chosen map would be listed twice, or the other one beside it.
        const bool isMain =
            IsModeOrEquivalent(mode, GameMode::EliteHunt) || IsModeOrEquivalent(mode, GameMode::Classic);
        if (!isMain && ProgressionTypeOrDefault(mode) == type) maps.push_back(map.Get());
    }
    return maps;
}

int CompletedCount(const MapData& map) { return saved::CompletedCount[map.Id].GetAndStore(); }
bool IsStarted(const MapData& map) { return saved::Started[map.Id].GetAndStore(); }

void SetStarted(const MapData& map, bool started) {
    // Has to be asked before Started is written below. Starting a map that is already under way
    // keeps its first start time.
    if (!IsStarted(map)) {
        // The time is stored in 32 bits, which end in 2038.
        const double seconds = static_cast<double>(UnixSeconds(The<Clock>().LocalNow()));
        saved::StartTs[map.Id].Set(static_cast<int>(std::clamp<double>(seconds, INT_MIN, INT_MAX)));
    }
    if (started) SetFailed(map, false);
    saved::Started[map.Id].Set(started);
}

bool IsFailed(const MapData& map) {
    static PersistentCache failed{saved::Failed};
    return failed[map.Id].GetAndStore();
}

void SetFailed(const MapData& map, bool failed) {
    // Clearing a failure goes through for a completed map as well; only setting one is refused.
    if (!failed || !IsCompleted(map)) saved::Failed[map.Id].Set(failed);
}

bool IsClassicMap(const MapData& map) { return IsModeOrEquivalent(ModeOf(map).Type, GameMode::Classic); }

// The world has to be open on the progression of the map's own mode, and then the required mode
// has to be completed in the same world. For pairs that is the classic map of its world.
bool IsUnlocked(const MapData& map) {
    if (The<AppContext>().Has<AllMapsUnlockedCheat>()) return true;
    const GameModeData& mode = ModeOf(map);
    const ProgressionType type = ProgressionTypeOrDefault(mode.Type);
    if (!map.WorldData || !IsUnlocked(*map.WorldData, type)) return false;
    if (!mode.UnlockRequirement) return true;
    const MapData* required = MapByMode(*map.WorldData, mode.UnlockRequirement->Type, type);
    // A world without a map of the required mode does not hold the player back.
    return !required || IsCompleted(*required);
}

int CollectedItemsCount(const MapData& map) {
    int count = 0;
    for (const AssetRef<AreaData>& area : map.Areas) {
        // Finds in areas that are not playable stay out, just as AreAllItemsCollected skips those
        // areas.
        if (area->IsPlayable) count += static_cast<int>(CollectedItems(map.Id, area->Id).size());
    }
    return count;
}

int TotalItemsCollectedInAllSession(const MapData& map) {
    // A completed round counts with the full number of items: 2 finds now and one completed round
    // of 3 items make 5.
    return CollectedItemsCount(map) + CompletedCount(map) * TotalItemsCount(map);
}

bool AreAllItemsCollected(const MapData& map, int variant) {
    const GameModeData& mode = ModeOf(map);
    // Comes before the limits, so an endless mode is never done, even if it has a limit that was
    // reached.
    if (mode.HasInfiniteAmountOfItems) return false;
    if (mode.UseInteractableItemsLimit || mode.UseSpawnItemsLimit) {
        const int placed = mode.UseSpawnItemsLimit ? mode.SpawnItemsLimit : mode.InteractableItemsLimit;
        const int open = mode.UseInteractableItemsLimit ? mode.InteractableItemsLimit : placed;
        // The smaller limit decides: with 30 spawned and 4 interactable items, 4 finds are enough.
        // If only one limit is in use, both values are that one.
        return CollectedItemsCount(map) >= std::min(placed, open);
    }
    // Stands after the limits, so a mode with exclusive groups can still be finished by reaching a
    // limit.
    if (mode.UseExclusiveItemGroupPerLevel) return false;

    const LevelContentData& content = LevelContentOf(map, variant);
    for (const AssetRef<AreaData>& area : map.Areas) {
        if (!area->IsPlayable) continue;
        const AreaContentData* hidden = content.Find(area->Id);
        if (!hidden) {
            logger.Error("Can't find AreaContentData for area: {}", area->Id);
            return false;
        }
        // Each area has to be complete by itself. With 2 items near and 1 far, 3 finds near and
        // none far match the total but do not finish the map.
        if (std::ssize(CollectedItems(map.Id, area->Id)) < PlayedItemsCount(*hidden)) return false;
    }
    return true;
}

float ProgressPercent(const MapData& map, int variant) {
    return Ratio(CollectedItemsCount(map), TotalItemsCount(map, variant));
}

// Without a saved seed the next call of RandomSeed draws a new layout. The completed rounds, the
// start and the failure are kept.
void ResetProgress(const MapData& map) {
    for (const AssetRef<AreaData>& area : map.Areas) ClearCollectedItems(map.Id, area->Id);
    saved::RandomSeed[map.Id].Delete();
}

int RandomSeed(const MapData& map, const MapLoadingOptions* options) {
    // Zero is a valid seed; a negative one means that none was given. A seed from the options is
    // used for this load and not saved.
    if (options && options->RandomSeed >= 0) return options->RandomSeed;
    const Persistent<int> saved = saved::RandomSeed[map.Id];
    if (saved.Get() < 0) saved.Set(The<RandomServices>().Game.Int());
    return saved.Get();
}

bool IsPremium(const WorldData& world) {
    const auto* config = Maybe<const TrovaraPremiumMapsConfig>();
    // Worlds are compared by address, so a copy of a premium world would not count. Without the
    // config no world is premium.
    return config && std::ranges::any_of(config->PremiumMapDatas,
                                         [&](const auto& premium) { return premium->WorldData.Get() == &world; });
}

bool HasAccessToAllMapsOnUserdata() { return saved::AllMapsExpirationDate.Exists(); }

bool IsPurchased(const WorldData& world) {
    static PersistentCache purchased{saved::Purchased};
    return purchased[world.Id].GetAndStore();
}

bool IsUnlocked(const WorldData& world, ProgressionType type) {
    // These open the world whatever the progression and its place in it, premium worlds included.
    if (The<AppContext>().Has<AllMapsUnlockedCheat>() || HasAccessToAllMapsOnUserdata() ||
        saved::EarlierUnlocked[world.Id].GetAndStore() || IsPurchased(world))
        return true;
    // Premium worlds are not part of the default order, so no previous world can open them. One
    // that was begun stays open while its classic map counts as started.
    if (IsPremium(world)) {
        const MapData* classic = ClassicMap(world);
        return classic && IsStarted(*classic);
    }
    // The second condition keeps a world open once its own classic map was completed, even if the
    // world before it no longer qualifies.
    return IsUnlockedByPreviousClassicMapWorld(world, type) || IsModeCompleted(world, GameMode::Classic, type);
}

bool IsUnlockedByPreviousClassicMapWorld(const WorldData& world, ProgressionType type) {
    const WorldData* previous = WorldBehind(world, type, -1);
    // The first world of a progression has none before it and is open from the start.
    if (!previous) return true;
    const MapData* classic = ClassicMap(*previous, type);
    if (IsCompleted(classic)) return true;
    // A completed map has already returned above, so in practice the finds of the current round
    // decide here. With a requirement of 5, the fifth find opens the next world.
    return classic && UnlockSettings().EarlierUnlockNextMapEnabled &&
           TotalItemsCollectedInAllSession(*classic) >= UnlockSettings().EarlierNextMapItemsCollectedRequirement;
}

std::string UnlockMethod(const WorldData& world, ProgressionType type) {
    if (!IsPurchased(world)) return IsUnlocked(world, type) ? "progression" : "unknown_unlock_method";
    // The saved number is the index into this list, so new names belong at the end. A saved 2
    // gives "premium_items", and a number outside the list falls back to the first name.
    constexpr const char* Methods[] = {"unknown_purchase_method", "iap", "premium_items", "battle_pass"};
    const auto* method = At(Methods, saved::PurchaseMethod[world.Id].GetAndStore());
    return method ? *method : Methods[0];
}

bool IsModeCompleted(const WorldData& world, GameMode mode, ProgressionType type) {
    return IsCompleted(MapByMode(world, mode, type));
}

bool AreAdditionalModesAccessibleFromUI(const WorldData& world, ProgressionType type) {
    // Comes before the saved flag, so even a world marked as accessible offers no additional modes
    // here.
    if (type == ProgressionType::Jumble) return false;
    if (saved::AdditionalModesAccessible[world.Id].GetAndStore()) return true;
    const MapData* classic = ClassicMap(world, type);
    if (!classic) return false;
    if (UnlockSettings().EarlierUnlockModesEnabled &&
        TotalItemsCollectedInAllSession(*classic) >= UnlockSettings().EarlierUnlockModesItemsCollectedRequirement) {
        return true;
    }
    return IsCompleted(*classic);
}

bool HasPlayerPlayedAnySideModes(const WorldData& world, ProgressionType type) {
    return std::ranges::any_of(ModesOnProgression(type), [&](GameMode mode) {
        // Looks the map up on the mode's own progression. One find in its current round is enough;
        // rounds that were completed and reset do not count.
        const MapData* map = MapByMode(world, mode, ProgressionTypeOrDefault(mode));
        return map && CollectedItemsCount(*map) > 0;
    });
}

bool IsEliteHuntComplete(const WorldData& world, ProgressionType type) {
    return UnlockSettings().EliteHuntEnabled && IsModeCompleted(world, GameMode::EliteHunt, type);
}

bool IsEliteHuntAccessible(const WorldData& world, ProgressionType type) {
    return UnlockSettings().EliteHuntEnabled && IsModeCompleted(world, GameMode::Classic, type) &&
           !IsEliteHuntComplete(world, type) && MapByMode(world, GameMode::EliteHunt, type);
}

bool IsEliteHuntFeatureUnlocked() {
    return UnlockSettings().EliteHuntEnabled &&
           CompletedWorldsCount(ProgressionType::Default) >= UnlockSettings().EliteHuntUnlockMapsCount;
}

bool IsOptionalEliteHunt() { return UnlockSettings().EliteHuntEnabled && UnlockSettings().EliteHuntVersion == 1; }

const WorldData* WorldBehind(const WorldData& world, ProgressionType type, int places) {
    const std::vector<const WorldData*> worlds = WorldsOnProgression(type);
    // The world is found by its address, so it has to be the configured object and not a copy.
    const auto* found = Neighbour(worlds, &world, places);
    return found ? *found : nullptr;
}

const WorldData* NextUnlockableWorld(const WorldData& world, ProgressionType type) {
    const WorldData* next = WorldBehind(world, type);
    while (next && (IsPremium(*next) || IsUnlocked(*next, type))) next = WorldBehind(*next, type);
    return next;
}

const WorldData* FirstWorldToComplete(ProgressionType type) {
    for (const WorldData* world : WorldsOnProgression(type)) {
        if (IsUnlocked(*world, type) && !IsModeCompleted(*world, GameMode::Classic, type)) return world;
    }
    return nullptr;
}

const WorldData* HighestUnlockedWorld(ProgressionType type) {
    const WorldData* highest = nullptr;
    for (const WorldData* world : WorldsOnProgression(type)) {
        // Does not stop at a locked world, so a bought one further along still counts as the
        // highest.
        if (IsUnlocked(*world, type)) highest = world;
    }
    return highest;
}

int CompletedWorldsCount(ProgressionType type) {
    return static_cast<int>(std::ranges::count_if(WorldsOnProgression(type), [=](const WorldData* world) {
        return IsModeCompleted(*world, GameMode::Classic, type);
    }));
}

bool AreAllWorldsUnlocked(ProgressionType type) {
    // An empty list gives true, which is why HasFinishedAllClassicMaps checks for worlds itself.
    return std::ranges::all_of(WorldsOnProgression(type),
                               [=](const WorldData* world) { return IsUnlocked(*world, type); });
}

bool HasFinishedAllClassicMaps(ProgressionType type) {
    const std::vector<const WorldData*> worlds = WorldsOnProgression(type);
    // Only the last world has to be completed; the others need only be open. The empty check also
    // protects back().
    return !worlds.empty() && AreAllWorldsUnlocked(type) && IsModeCompleted(*worlds.back(), GameMode::Classic, type);
}

bool BeginsOnMap() {
    // A player who has finished every classic map goes to the menu even if it was never marked as
    // discovered.
    return !saved::MenuDiscovered.GetAndStore() && !HasFinishedAllClassicMaps(ProgressionType::Default);
}

const WorldData* WorldOfArea(const AreaData& area) {
    for (const AssetRef<WorldData>& world : Config<TrovaraConfig>().Worlds) {
        // Every progression is tried for one world before the next world, so an area used by
        // several worlds belongs to the first of them in the configuration.
        for (const ProgressionType type : AllProgressionTypes()) {
            const MapData* map = ClassicMap(*world, type);
            if (map &&
                std::ranges::find(map->Areas, &area, [](const auto& ref) { return ref.Get(); }) != map->Areas.end()) {
                return world.Get();
            }
        }
    }
    return nullptr;
}

const WorldData& WorldShownBy(const MapData& map) {
    // A world with a download of its own shows its own pictures. The check for areas also keeps
    // front() below valid.
    const bool hasOwnPictures = map.WorldData->DownloadConfig || map.Areas.empty();
    const WorldData* world = hasOwnPictures ? nullptr : WorldOfArea(*map.Areas.front());
    return world ? *world : *map.WorldData;
}
