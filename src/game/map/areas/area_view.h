// The view of an area. The loader builds the scenery under Background and Props before the view is linked.
#pragma once

#include "game/map/areas/scenery_objects.h"
#include "ui/views/world_view.h"

class LockedAreaClouds;

class MapAreaView : public WorldView {
public:
    Object* Background = nullptr;  // covers the area
    Object* Props = nullptr;
    std::vector<Landmark> Landmarks;  // shown between the clouds while locked

    void OnLinked() override;

private:
    LockedAreaClouds& Cover();
    void PartClouds();

    ObjectRef clouds;  // exist until the unlocked area is first shown
};
