/*
 * Keeps the picture's quads in world coordinates and adds them to the ground when they overlap the
 * seen area, rebuilding them on first use and after a move.
 */
#include "engine/scene/ground_view.h"

#include "base/core/the.h"
#include "engine/draw/picture.h"
#include "engine/scene/stage.h"

GroundView::GroundView(std::string_view picture) : picture(The<Pictures>().Find(picture)) {}

void GroundView::OnEnabled() {
    The<Stage>().grounds.push_back(this);
    The<Stage>().isNew = true;
}

void GroundView::OnDisabled() {
    std::erase(The<Stage>().grounds, this);
    The<Stage>().isNew = true;
}

void GroundView::AddTo(std::vector<Quad>& ground, const Rect& seen) {
    if (isStale) {
        quads.clear();
        AddPicture(quads, *picture, {-picture->Pivot, picture->Size - picture->Pivot});
        // A hundred picture units make one world unit, so 500 become 5.
        Place(quads, Owner().World() * Affine::Placed({}, 0, {0.01f, 0.01f}));
        bounds = BoundsOf(quads);
        isStale = false;
    }
    if (bounds.Overlaps(seen)) ground.insert(ground.end(), quads.begin(), quads.end());
}
