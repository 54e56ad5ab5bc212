/*
 * Gives extra things a place on the map and takes that place back later. Candidates are collected
 * items whose place is empty and the generic spots of the level, narrowed by locked areas and
 * shuffled. Placing creates a new entity where the spot's view stands, ties the two together and
 * makes the view at once. ResetUnavailableForRespawnSystem then releases spots whose thing is
 * gone, which makes them available to the next search.
 */
#include "game/boosters/spots/spots.h"

#include "base/core/log.h"
#include "base/math/random.h"
#include "engine/scene/sprite_view.h"
#include "game/map/items/collectable_view.h"
#include "game/map/loading/custom_level_provider.h"
#include "game/map/map_queries.h"
#include "game/map/map_service.h"
#include "game/map/pickup_records.h"
#include "game/map/placement/map_objects.h"
#include "game/model/items/item_data.h"
#include "game/model/modes/game_mode_data.h"
#include "ui/views/views.h"

namespace {

const Logger logger{"Generic Reusable Spawners"};

std::vector<GameEntity> ReusableItems() {
    const GameModeData* mode = GetCurrentMode();
    // Where found items stay visible their places are not empty, so only generic spots are left to
    // use.
    if (!mode || mode->KeepItemsVisibleAfterCollected) return {};
    return Game().Group(ItemsAvailableToBeUsedForRespawnMatcher).Entities();
}

std::vector<GameEntity> WithGenericSpots(std::vector<GameEntity> spots) {
    // Generic spots go behind the reusable ones, so their number is the growth of the list.
    for (const GameEntity spot : Game().Group(GenericCollectableItemsMatcher)) spots.push_back(spot);
    return spots;
}

std::vector<GameEntity> InReach(std::vector<GameEntity> spots, bool unlockedAreasOnly) {
    return Filtered(std::move(spots), unlockedAreasOnly ? LockedAreas::Exclude : LockedAreas::Include);
}

std::string PlaceText(Vec3 place) { return fmt::format("({:.2f}, {:.2f}, {:.2f})", place.X, place.Y, place.Z); }

void FreeSpots(std::span<const GameEntity>) {
    // Goes through all taken spots instead of the entities that triggered it, because the link
    // leads from the spot to its thing.
    for (const GameEntity spot : Game().Group(All<UnavailableForRespawn>())) {
        const GameEntity thing = spot.Get<UnavailableForRespawn>().RespawnedEntityAboveCollected;
        // The spot stays taken only while its thing still carries the marker and is uncollected;
        // losing either one frees it.
        if (thing.Has<SpawnedAboveExistingCollectItem>() && !thing.Has<Collected>()) continue;
        logger.Debug(
            "Collected/Destroyed item spawned about collectable. Resetting spawner to be available for respawn");
        spot.Remove<UnavailableForRespawn>();
    }
}

}  // namespace

std::vector<GameEntity> GetAllGenericOrReusableSpawners(bool unlockedAreasOnly) {
    std::vector<GameEntity> spots = ReusableItems();
    // Noted before the generic spots are appended: with 3 reusable and 2 generic spots the log
    // reads 3, 2 and 5. These numbers still include locked areas, which the second log line may
    // not.
    const std::size_t reusable = spots.size();
    spots = WithGenericSpots(std::move(spots));
    logger.Debug("empty spawners: {} + generic spawners: {}, total: {}", reusable, spots.size() - reusable,
                 spots.size());
    spots = InReach(std::move(spots), unlockedAreasOnly);
    Shuffle(spots, The<RandomServices>().Game);
    logger.Debug("spawners available {}, only unlocked areas: {}", spots.size(), unlockedAreasOnly);
    return spots;
}

int FreeSpotsCount(bool unlockedAreasOnly) {
    // Uses the same sources and area filter as the list above, so both agree on the number.
    return static_cast<int>(InReach(WithGenericSpots(ReusableItems()), unlockedAreasOnly).size());
}

GameEntity RandomFreeSpot() {
    const std::vector<GameEntity> spots = GetAllGenericOrReusableSpawners(true);
    // The empty check must come first, as there would be no element to pick.
    return spots.empty() ? GameEntity() : The<RandomServices>().Game.Element(spots);
}

GameEntity TrySpawnCollectableOnGenericOrReusableSpawner(const std::string& templateName, GameEntity spot,
                                                         HintRole hints) {
    // Both early returns come before an entity is created, so a failed attempt leaves no half-made
    // thing behind.
    if (!spot) {
        logger.Info("spawner is null");
        return {};
    }
    spot.Set<CollectableSkipShuffle>(true);
    const CollectableView* spotView = ViewOf<CollectableView>(spot);
    if (!spotView) {
        const Position3* place = spot.Find<Position3>();
        logger.Info("cannot get view from spawner at {}", place ? PlaceText(place->Value) : "");
        return {};
    }
    // The position comes from the object of the view; the Position3 record serves only the log
    // message above.
    const Object& place = spotView->Owner();
    logger.Debug("spawn collectable item on a empty spawner {}, is generic spawner: {} info: {}",
                 PlaceText(place.WorldPosition()), spot.Has<GenericCollectable>(), ToString(spot));
    const GameEntity thing = CreateBaseCollectableEntity(place.WorldPosition(), place.LocalPosition().XY());
    PutInPlaceOf(spot, thing);
    thing.Replace(Flipped{false});
    thing.Set<HighPriorityHintTarget>(hints.IsHighPriority);
    thing.Set<IgnoredByHints>(hints.IsIgnored);
    thing.Add(Asset{templateName});
    // The asset and the flags are set by now, and the view is made here directly, so callers can
    // use it on return.
    The<Views>().MakeFor(thing);
    return thing;
}

GameEntity TrySpawnCollectableOnGenericOrReusableSpawner(const std::string& templateName, HintRole hints) {
    const GameEntity spot = RandomFreeSpot();
    // Returns quietly when no spot is free, without the log entry that a null spot would cause.
    return spot ? TrySpawnCollectableOnGenericOrReusableSpawner(templateName, spot, hints) : GameEntity();
}

GameEntity TrySpawnCollectableOnGenericOrReusableSpawner(const ItemData& item, GameEntity spot, HintRole hints) {
    const GameEntity thing = TrySpawnCollectableOnGenericOrReusableSpawner(item.Template.Key, spot, hints);
    const CollectableView* view = ViewOf<CollectableView>(thing);
    // Covers both a null thing and one without a view; neither gets an ItemDataRecord.
    if (!view) return thing;
    // Added after the view is linked, which would otherwise make the item's template once more inside itself.
    thing.Add(ItemDataRecord{&item});
    const std::vector<SpriteView*> sprites = view->Sprites();
    if (!sprites.empty() && !sprites.front()->Shown().Picture) sprites.front()->SetPicture(item.Icon.Key);
    return thing;
}

std::vector<GameEntity> PlaceQuestThings(const ItemData& item, int count) {
    std::vector<GameEntity> things;
    // Needed because the loop compares only after placing: with a count of 0 the first thing would
    // make the size 1, and the loop would run on through all spots.
    if (count <= 0) return things;
    for (const GameEntity spot : GetAllGenericOrReusableSpawners(true)) {
        const GameEntity thing = TrySpawnCollectableOnGenericOrReusableSpawner(item, spot, {.IsIgnored = true});
        // A spot that fails does not use up the count. For a count of 2, if the first spot fails,
        // the second and third are used and the loop ends.
        if (thing) things.push_back(thing);
        if (std::ssize(things) == count) break;
    }
    return things;
}

void RemoveFoundThing(GameEntity thing) {
    constexpr double EffectSeconds = 1;
    Later(MapLife(), EffectSeconds, [thing] {
        // The entity may have gone during the delay, so it is checked again.
        if (thing) thing.Set<Destroyed>(true);
    });
}

std::vector<GameEntity> ExtraThingsOnMap() {
    return Game().Group(All<SpawnedAboveExistingCollectItem>().None<Collected, Destroyed>()).Entities();
}

// Listens for finds and for lost markers, the two events that can free a spot.
ResetUnavailableForRespawnSystem::ResetUnavailableForRespawnSystem()
    : Reactive(Added<Collected>() | Removed<SpawnedAboveExistingCollectItem>(), Always, FreeSpots) {}
