// The clouds over an area that is still locked. They lie in rows, the lower ones in front, over its lower border and a
// little over the upper one, and its landmarks peek out between them. When the area opens they part.
#pragma once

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
    Color Mist;
    float MistTop = 0, MistBottom = 0;
    std::vector<CloudRow> Back, Front;  // of the landmarks; from the upper to the lower ones
    RandomMovementSettings Drift;
    float LandmarksY = 0, LandmarksHeight = 0;  // at most so high
};

class LockedAreaClouds : public Component {
public:
    explicit LockedAreaClouds(CloudsLayout layout) : layout(std::move(layout)) {}

    void Cover(const std::vector<Landmark>& landmarks);
    void Gather();  // sweep in from all sides
    Task<> Part();  // drift apart and thin out; then it ends

private:
    struct Cloud {
        Object* Thing;
        Vec2 Place;
    };

    void AddMist();
    void AddRow(const CloudRow& row, int order);
    void AddLandmark(const Landmark& landmark, int order);
    void Fade(SpriteView& sprite, float alpha, double seconds, double delay = 0);

    CloudsLayout layout;
    std::vector<Cloud> clouds;
    std::vector<SpriteView*> others;  // mist and landmarks
};

void AddLockedAreaClouds(Registry& registry);
