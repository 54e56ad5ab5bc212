/*
 * Fits scenery to the mode being played, once, when its components start. One component hides what
 * it sits on, the other activates the children of its object, and neither does anything in other
 * modes.
 */
#include "game/map/areas/mode_scenery.h"

#include "app/startup/registry.h"
#include "base/records/fields.h"
#include "engine/scene/particle_view.h"
#include "engine/scene/sprite_view.h"
#include "game/map/editor_records.h"
#include "game/map/items/collectable_view.h"
#include "game/map/map_service.h"

template <class F>
void Fields(F& f, ForModeSettings& s) {
    f("Mode", s.Mode);
}

namespace {

void Hide(Object& thing) {
    if (SpriteView* sprite = thing.Get<SpriteView>()) {
        // Only the sprite is switched off and the walk goes on, because an item to find may lie
        // further down and deactivating the object would hide it too. Particles are deactivated
        // together with all their children.
        sprite->SetEnabled(false);
    } else if (thing.Get<ParticleView>()) {
        return thing.SetActive(false);
    }
    for (Object* child : thing.Children()) {
        if (!child->Get<CollectableView>()) Hide(*child);
    }
}

}  // namespace

void DisableForMode::OnStart() {
    if (IsPlayerOnMapOfMode(mode)) Hide(Owner());
}

void EnableChildrenForGameMode::OnStart() {
    if (!IsPlayerOnMapOfMode(mode) || Game().Has<TrovaraLevelEditor>()) return;
    for (Object* child : Owner().Children()) child->SetActive(true);
}

void AddModeScenery(Registry& registry) {
    registry.AddThing<DisableForMode, ForModeSettings>("DisableForMode");
    registry.AddThing<EnableChildrenForGameMode, ForModeSettings>("EnableChildrenForGameMode");
}
