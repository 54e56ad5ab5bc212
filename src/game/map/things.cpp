/*
 * Registers the component classes of map things with a Templates, four of them directly and the
 * rest through the Add functions of their own headers.
 */
#include "game/map/things.h"

#include "engine/scene/templates.h"
#include "game/map/areas/ambient_motion.h"
#include "game/map/areas/locked_area_clouds.h"
#include "game/map/areas/mask_view.h"
#include "game/map/areas/mode_scenery.h"
#include "game/map/items/collect_effect.h"
#include "game/map/items/collectable_marks.h"
#include "game/map/items/collectable_view.h"
#include "game/map/taps/wrong_taps.h"

void AddMapThings(Templates& templates) {
    // Content refers to the string, so it must stay the same if the class is renamed.
    templates.AddClass<CollectableMarks>("CollectableMarks");
    templates.AddClass<CollectableView>("CollectableView");
    templates.AddClass<MaskView>("MaskView");
    templates.AddClass<WrongTapView>("WrongTapView");
    AddAmbientMotions(templates);
    AddCollectEffect(templates);
    AddLockedAreaClouds(templates);
    AddModeScenery(templates);
}
