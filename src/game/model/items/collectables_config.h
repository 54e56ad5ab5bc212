// How hidden items look, sound and take taps. A section of content/config/Trovara.json.
#pragma once

#include <string>

#include "base/records/asset_ref.h"

// Declarations are enough here, as the struct holds only AssetRef handles to these types.
struct AudioClip;
class Object;

// The zeros and false values are what a member holds until a visitor passed to Fields writes to
// it.
struct CollectablesConfig {
    AssetRef<Object> DefaultCollectableViewTemplate;
    float CollectableColliderMinSizeMultiplier = 0;
    float CollectableColliderMaxSizeMultiplier = 0;
    float CollectableColliderMinSizeCameraZoom = 0;
    float CollectableColliderMaxSizeCameraZoom = 0;
    float CollectableColliderMinRadius = 0;
    AssetRef<AudioClip> CollectedElementAudioClip;

    bool AdaptiveItemsCollider = false;

    bool ShowOnlyUnlockedAreaItemsOnProgressView = false;

    // Read and shown, but without an effect.
    std::string CollectableShiningMaterial;
};

// Hands each member to f together with its key, so one list serves any visitor that can take these
// calls. A new member must be added here as well, or it keeps its default.
template <class F>
void Fields(F& f, CollectablesConfig& c) {
    f("DefaultCollectableViewTemplate", c.DefaultCollectableViewTemplate).Under("Collectables");
    f("CollectableColliderMinSizeMultiplier", c.CollectableColliderMinSizeMultiplier);
    f("CollectableColliderMaxSizeMultiplier", c.CollectableColliderMaxSizeMultiplier);
    f("CollectableColliderMinSizeCameraZoom", c.CollectableColliderMinSizeCameraZoom);
    f("CollectableColliderMaxSizeCameraZoom", c.CollectableColliderMaxSizeCameraZoom);
    // The calls do not follow the order of the members; the key ties a value to its member.
    f("CollectableShiningMaterial", c.CollectableShiningMaterial);
    f("CollectableColliderMinRadius", c.CollectableColliderMinRadius);
    f("CollectedElementAudioClip", c.CollectedElementAudioClip);
    // In this section only this switch and the next are marked Remote.
    f("AdaptiveItemsCollider", c.AdaptiveItemsCollider).Under("Old Experiments").Remote();
    f("ShowOnlyUnlockedAreaItemsOnProgressView", c.ShowOnlyUnlockedAreaItemsOnProgressView)
        .Under("Experiments")
        .Remote();
}
