// The view of an area. The loader builds the scenery under Background and Props before the view is linked. An area gets
// a derived view by naming its class among the Components of its scenery.
#pragma once

#include "game/map/areas/scenery_objects.h"
#include "ui/views/world_view.h"

class MapAreaView : public WorldView {
public:
    Object* Background = nullptr;  // covers the area
    Object* Lights = nullptr;      // only under a post effect that shows them
    Object* Props = nullptr;
    Object* CloudsFX = nullptr;       // the shadows of passing clouds
    std::vector<Landmark> Landmarks;  // shown between the clouds while locked

    void OnLinked() override;  // an override must call it

    // The part of the world that is played. It is asked for once, when the view is linked.
    virtual Rect Bounds() const;
    void SetCloudsFxActive(bool isActive);  // they stay off in a mode with DisableCloudsFx

private:
    void Cover();
    void PartClouds();

    ObjectRef clouds;  // exist until the unlocked area is first shown
};

// Adds the area's components, view and lights. Its Background and Props must be there already, because a component may
// act on all of them.
MapAreaView& AddAreaView(Object& area, const AreaScenery& scenery);
