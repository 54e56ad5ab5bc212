/*
 * Turns the flags that boosters put on an item into calls on the CollectableMarks of the same
 * object. OnLinked subscribes to the arrival and the removal of the flags, so a mark follows the
 * record. Collecting the item clears the compass and dart flags, and their removal then runs the
 * listeners that hide the marks.
 */
#include "game/boosters/marks/booster_marks.h"

#include "app/config/config.h"
#include "engine/scene/camera.h"
#include "game/boosters/activation/booster_queries.h"
#include "game/boosters/activation/booster_records.h"
#include "game/boosters/lantern/lantern_config.h"
#include "game/map/camera/camera_service.h"
#include "game/map/item_records.h"
#include "game/map/items/collectable_marks.h"
#include "game/model/products/consumable_data.h"

static const std::string DartCircle = "DartsTargetCircleView";

void BoosterMarks::OnLinked() {
    const GameEntity item = LinkedEntity();
    Listeners.On<SelfAdded<DartTarget>>(item, [this] { Marks().Show(DartCircle); });
    Listeners.On<SelfRemoved<DartTarget>>(item, [this] { Marks().Hide(DartCircle); });
    Listeners.On<SelfAdded<CompassTarget>>(item, [this] {
        // The darts set this flag only in their tutorial.
        if (Game().Has<CompassTutorialActive>() || IsBoosterActive(ConsumableType::Darts)) {
            Marks().Show(CollectableMarks::Arrow);
        }
    });
    Listeners.On<SelfRemoved<CompassTarget>>(item, [this] { Marks().Hide(CollectableMarks::Arrow); });
    // No listener waits for the removal here, because GlowWhile gets a condition that asks the
    // item itself whether it still has the flag.
    Listeners.On<SelfAdded<LanternAffectedCollectable>>(item, [this, item] {
        const TrovaraLanternBoosterConfig& lantern = Config<TrovaraLanternBoosterConfig>();
        // Read once when the flag arrives: a later change of the saturation does not recolour a
        // glow that has begun.
        const bool isGrey = MapCamera().Grade.Saturation <= 0;
        Marks().GlowWhile([item] { return item.Has<LanternAffectedCollectable>(); },
                          {.Shine = lantern.LanternCollectableHighlightColor,
                           .Peak = lantern.LanternCollectableHighlightShine,
                           .Outline = isGrey ? lantern.LanternOutlineColorOnGreyMaps : lantern.LanternOutlineColor});
    });
    Listeners.On<SelfAdded<Collected>>(item, [item] {
        item.Set<CompassTarget>(false);
        item.Set<DartTarget>(false);
    });
}

CollectableMarks& BoosterMarks::Marks() const { return *Owner().Get<CollectableMarks>(); }
