// An area as the player sees it. The loader builds what stands there below these two before it is linked.
#pragma once

#include "game/map/areas/scenery_objects.h"
#include "ui/views/world_view.h"

class LockedAreaClouds;

class MapAreaView : public WorldView {
public:
    Object* Background = nullptr;  // covers the area
    Object* Props = nullptr;
    std::vector<Landmark> Landmarks;  // peek out of its clouds

    void OnLinked() override;

private:
    LockedAreaClouds& Cover();
    void PartClouds();

    ObjectRef clouds;  // as long as it is locked, and until the player comes to look
};
