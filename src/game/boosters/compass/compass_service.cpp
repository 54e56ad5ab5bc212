/*
 * Picks the item that the compass points at and records the choice as a CompassTarget flag on the
 * item itself. The search goes from the high-priority hint targets to a map's own rule, then to
 * the partner of a selected pair half, and last to the nearest booster target or fallback target.
 * Refreshing only takes the flag off a distant item; the system that reacts to the removal makes
 * the new choice.
 */
#include "game/boosters/compass/compass_service.h"

#include "app/config/config.h"
#include "app/tracking/tracking.h"
#include "engine/scene/camera.h"
#include "game/boosters/activation/booster_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_service.h"
#include "game/map/nearest_items.h"
#include "game/model/config/compass_config.h"

namespace {

// An item nearer than this lies under the compass, where the needle cannot show the way to it.
constexpr float CoveredRadius = 1.5f;

constexpr auto FallbackTargetsMatcher =
    All<Collectable, FallbackHintTarget>().None<Destroyed, GenericCollectable, Collected>();

float DistanceTo(GameEntity item, Vec2 position) { return Distance(item.Get<Position3>().Value.XY(), position); }

// The nearest accepted item in an unlocked area that is at least `minRadius` away, or else the nearest of all. It runs
// several times a second while the player pans, so it builds no lists.
template <class Matcher, class Accepts>
GameEntity Nearest(Matcher matcher, Vec2 position, float minRadius, const Accepts& accepts) {
    GameEntity best;
    std::pair<bool, float> bestRank;
    for (const GameEntity item : Game().Group(matcher)) {
        const float distance = DistanceTo(item, position);
        // False sorts before true, so any item outside the radius beats any inside it. With a
        // radius of 1.5, an item at 4 ranks {false, 4} and wins over one at 1 with {true, 1}.
        const std::pair rank{distance < minRadius, distance};
        // The rank is compared first, so that the area and `accepts` are asked only for items that
        // would win. On a tie the earlier item stays.
        if ((best && rank >= bestRank) || !IsOnUnlockedArea(item) || !accepts(item)) continue;
        best = item;
        bestRank = rank;
    }
    return best;
}

GameEntity PartnerOfSelected() {
    const GameEntity selected = Game().Group(All<Collectable, PairModeSelected>().None<Destroyed>()).First();
    return selected ? FindMatchingCollectable(selected) : GameEntity();
}

void TrackSanityAlert(std::string parameter, std::string value) {
    The<Tracking>().TrackEvent("ChooseCompassTarget", "sanity_alert", {{std::move(parameter), std::move(value)}});
}

}  // namespace

Vec2 GetCompassWorldPos() {
    return MapCamera().ViewportToWorld(BesidePanel(Config<CompassConfig>().CompassViewportPosition));
}

GameEntity FindCompassTarget() {
    const std::vector<GameEntity> preferred = HighPriorityHintTargets();
    return preferred.empty() ? GetNearestCollectable(GetCompassWorldPos()) : preferred.front();
}

GameEntity GetNearestCollectable(Vec2 position) {
    if (!IsPlayingMap()) return {};
    if (const CompassTargetRule* rule = Game().Find<CompassTargetRule>()) {
        // A rule has the last word: if it accepts nothing the result is null, with no fallback.
        // The radius of 0 lets items under the compass compete by distance alone.
        return Nearest(UncollectedItemsMatcher, position, 0, rule->Accepts);
    }
    if (Game().Has<PairModeSelectedGroup>()) return PartnerOfSelected();
    const GameEntity nearest = Nearest(BoosterTargetsMatcher, position, CoveredRadius, Always);
    return nearest ? nearest : Nearest(FallbackTargetsMatcher, position, CoveredRadius, Always);
}

void ChooseCompassTarget(GameEntity item) {
    // Null is a permitted argument, so callers can pass on a search result unchecked.
    if (!item) return TrackSanityAlert("compass_no_target_found", "");
    // A position of exactly zero is reported, but the item is flagged all the same.
    if (item.Has<Position3>() && item.Get<Position3>().Value.XY() == Vec2{}) {
        TrackSanityAlert("compass_target_at_zero", item.Has<ItemId>() ? item.Get<ItemId>().Value : "missing_item_id");
    }
    item.Set<CompassTarget>(true);
}

void ClearCompassTargets() {
    for (const GameEntity item : Game().Group(All<CompassTarget>().None<Destroyed>())) item.Set<CompassTarget>(false);
}

bool TryRefreshingTarget(Vec2 currentPos, GameEntity target) {
    // The partner of the selected half stays the target however far away it is.
    if (Game().Has<PairModeSelectedGroup>()) return false;
    const float distance = DistanceTo(target, currentPos);
    if (distance <= Config<CompassConfig>().CompassTargetMaxDistance) return false;
    const GameEntity nearest = GetNearestCollectable(currentPos);
    // The other item must be strictly nearer. With a maximum distance of 10, a target at 12 is
    // dropped for an item at 7 but kept if the nearest is also at 12.
    if (!nearest || nearest == target || distance <= DistanceTo(nearest, currentPos)) return false;
    target.Set<CompassTarget>(false);
    return true;
}
