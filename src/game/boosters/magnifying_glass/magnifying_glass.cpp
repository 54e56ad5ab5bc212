/*
 * Answers a use of the magnifying glass by pointing at one item. The current mode's own behaviour
 * chooses it, or else the default one, which prefers high-priority targets, then the other half of
 * a selected pair in pair modes, then the nearest item. The chosen item is marked with HintTarget,
 * and a second system reacts to that mark by counting the hint for the session and in total.
 */
#include "game/boosters/magnifying_glass/magnifying_glass.h"

#include "app/data/persistent.h"
#include "base/core/log.h"
#include "engine/scene/camera.h"
#include "game/boosters/activation/booster_triggers.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_records.h"
#include "game/map/map_service.h"
#include "game/map/nearest_items.h"
#include "game/model/modes/game_mode_data.h"

namespace {

const Logger logger{"MagnifyingGlass"};
const Persistent<int> TotalUsedHints{"Game.Trovara.TotalUsedHints"};

GameEntity GetNearestItemTarget() {
    // Items that are already hinted at are left out, so a second use points at a different one.
    const auto isNotHinted = [](GameEntity item) { return !item.Has<HintTarget>(); };
    const std::vector<GameEntity> nearest =
        GetNearestCollectables(MapCamera().Owner().WorldPosition(), {.Filter = isNotHinted}, BoosterTargetsMatcher);
    if (!nearest.empty()) return nearest.front();
    logger.Info("No item left to hint at.");
    return {};
}

// The other half of the selected pair, even in a locked area.
GameEntity GetNearestItemTargetPairs() {
    const PairModeSelectedGroup* group = Game().Find<PairModeSelectedGroup>();
    if (!group) return GetNearestItemTarget();
    const std::vector<GameEntity> others = GetUncollectedCollectablesByGroup(
        group->Value, LockedAreas::Include, [](GameEntity item) { return !item.Has<PairModeSelected>(); });
    // If the other half is already hinted at, the result is null and nothing new is shown. No
    // unrelated item is offered while a group is selected.
    if (!others.empty()) return others.front().Has<HintTarget>() ? GameEntity() : others.front();
    logger.Error("Can't find pair for group: {}", group->Value);
    return {};
}

struct UseMagnifyingGlassSystem : Reactive {
    UseMagnifyingGlassSystem()
        : Reactive(Added<BoosterUsed>(), IsUseOf<ConsumableType::MagnifyingGlass>, [](GameEntity) {
              if (const GameModeData* mode = GetCurrentMode()) MagnifyingGlassBehaviorOf(*mode).Execute();
          }) {}
};

// Several items that are hinted at in one frame count as one hint.
struct UpdateHintUsageMetadataSystem : Reactive {
    UpdateHintUsageMetadataSystem()
        : Reactive(Added<HintTarget>(), [](std::span<const GameEntity>) {
              const HintUsageMetadata used = Game().Get<HintUsageMetadata>();
              // From 2 in the session and 40 in total, three items marked in one frame lead to 3
              // and 41.
              Game().Replace(HintUsageMetadata{used.UsedInCurrentSession + 1, used.UsedInTotal + 1});
              TotalUsedHints.Set(used.UsedInTotal + 1);
          }) {}

    // The session starts at 0, while the total goes on from the saved value.
    void Initialise(GameContext& game) { game.Replace(HintUsageMetadata{.UsedInTotal = TotalUsedHints.Get()}); }
};

}  // namespace

void BaseMagnifyingGlassBehavior::Execute() const {
    if (const GameEntity target = FindHintTargetEntity()) ShowHintTarget(target);
}

void BaseMagnifyingGlassBehavior::ShowHintTarget(GameEntity target) const {
    target.Set<HintTarget>(false);  // so that the camera also moves to an item that was shown before
    target.Set<HintTarget>(true);
    target.Set<CollectableHintCircle>(true);
    // The system that counts the map's hints has already run in this frame.
    Game().NextFrame([] { Game().Create(HintRequest{}); });
}

GameEntity DefaultMagnifyingGlassBehavior::FindHintTargetEntity() const {
    const std::vector<GameEntity> preferred = HighPriorityHintTargets();
    if (!preferred.empty()) return preferred.front();
    const GameModeData* mode = GetCurrentMode();
    // In a pair mode with nothing selected, this too ends at the nearest item.
    return mode && mode->HasPairGameplay ? GetNearestItemTargetPairs() : GetNearestItemTarget();
}

// The result refers to the mode's own behaviour or to a static default, so use it only while the
// mode exists.
const IMagnifyingGlassBehavior& MagnifyingGlassBehaviorOf(const GameModeData& mode) {
    static const DefaultMagnifyingGlassBehavior Default;
    if (mode.MagnifyingGlassBehavior) return *mode.MagnifyingGlassBehavior;
    return Default;
}

MagnifyingGlassFeature::MagnifyingGlassFeature() : Feature("MagnifyingGlassFeature") {
    Add<UseMagnifyingGlassSystem>();
    Add<UpdateHintUsageMetadataSystem>();
}
