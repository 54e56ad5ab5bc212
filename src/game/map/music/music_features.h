// Music and ambience of the map that is played, and the music of home. They fade in when a map is loaded and out when
// it is left.
#pragma once

#include <memory>

#include "ecs/feature.h"

class MusicFeatures : public Feature {
public:
    MusicFeatures();
    ~MusicFeatures();

private:
    struct State;
    const std::unique_ptr<State> state;
};
