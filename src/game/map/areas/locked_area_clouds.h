// The clouds over a locked area. They lie in rows, the lower ones in front, and overlap the area's borders. Landmarks
// show between them. The clouds part when the area is unlocked.
#pragma once

#include <string>
#include <vector>

#include "base/tasks/task.h"
#include "engine/scene/object.h"
#include "game/map/areas/ambient_motion.h"
#include "game/map/areas/scenery_objects.h"

class SpriteView;
class Registry;

// In world units; heights are counted from the middle of the area.
struct CloudRow {
    float Y = 0, Size = 1, Step = 1, Wave = 0;
};
struct CloudsLayout {
    // For the side of a map: the rows run upwards, and heights are distances from the edge.
    bool RunsUpwards = false;
    Color Mist;
    float MistTop = 0, MistBottom = 0;
    std::vector<CloudRow> Back, Front;  // behind and in front of the landmarks, top to bottom
    RandomMovementConfig Drift;
    float LandmarksY = 0, LandmarksHeight = 0;  // the height is a maximum
};

class LockedAreaClouds : public Component {
public:
    explicit LockedAreaClouds(CloudsLayout layout) : layout(std::move(layout)) {}

    void Cover(const std::vector<Landmark>& landmarks);
    void Gather();  // sweep in from all sides
    Task<> Part();  // the clouds drift apart and fade, then the object is destroyed

private:
    struct Cloud {
        Object* Thing;
        Vec2 Place;
    };

    Vec2 Turned(Vec2 place) const;
    void AddMist();
    void AddRow(const CloudRow& row, int order);
    void AddLandmark(const Landmark& landmark, int order);
    void Fade(SpriteView& sprite, float alpha, double seconds, double delay = 0);

    CloudsLayout layout;
    std::vector<Cloud> clouds;
    std::vector<SpriteView*> others;  // mist and landmarks
};

// Makes clouds from a template. One that is missing or has no clouds is reported, and gives null.
LockedAreaClouds* MakeClouds(const std::string& thing, Object& parent);

void AddLockedAreaClouds(Registry& registry);
