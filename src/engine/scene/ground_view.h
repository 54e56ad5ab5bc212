// The ground of an area: an opaque picture that is drawn before everything else.
#pragma once

#include <string_view>
#include <vector>

#include "engine/draw/quad.h"
#include "engine/scene/object.h"

struct Picture;

class GroundView : public Component {
public:
    explicit GroundView(std::string_view picture);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnMoved() override { isStale = true; }

private:
    friend class Stage;
    void AddTo(std::vector<Quad>& ground, const Rect& seen);

    const Picture* picture;
    std::vector<Quad> quads;
    Rect bounds;
    bool isStale = true;
};
