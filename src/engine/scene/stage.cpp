/*
 * Decides what each camera sees and which colliders a point or circle hits. Cull first writes the
 * noted sprites, then repeats the culling only if a view, a sprite or a ground has changed since
 * the last time. Hit tests can run between two culls, so they refresh stale collider bounds
 * themselves and write pending sprites before they sort by draw order.
 */
#include "engine/scene/stage.h"

#include <algorithm>

#include "engine/draw/picture.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "engine/scene/ground_view.h"
#include "engine/scene/sprite_view.h"

Rect Stage::Seen() const {
    if (cameras.empty()) return {};
    Rect all = cameras.front()->Seen();
    for (const Camera* camera : Cameras().subspan(1)) all = all.Joined(camera->Seen());
    return all;
}

void Stage::Cull() {
    if (const Pictures* pictures = Maybe<Pictures>(); pictures && picturesVersion != pictures->Version()) {
        picturesVersion = pictures->Version();
        sprites.Refresh();
        for (GroundView* ground : grounds) ground->isStale = true;
    }
    // Must come before the versions are compared, or this frame's moves would be missed.
    WriteSprites();
    // Kept in a variable because the loop below overwrites the views that it compares, while the
    // signal is raised only after the loop, when the results are complete.
    const bool haveViewsChanged = HaveViewsChanged();
    const bool isAsCulled =
        !haveViewsChanged && spritesVersion == sprites.Version() && std::ranges::none_of(grounds, &GroundView::isStale);
    if (isAsCulled) return;
    spritesVersion = sprites.Version();
    isNew = false;

    sprites.StartCulling();
    for (Camera* camera : cameras) {
        const Rect seen = camera->Seen();
        camera->culled = {seen, camera->ObjectLayers};
        sprites.Cull(seen, camera->ObjectLayers, camera->visible);
        camera->ground.clear();
        for (GroundView* ground : grounds) {
            if (OnlyLayer(ground->Owner().Layer()) & camera->ObjectLayers) ground->AddTo(camera->ground, seen);
        }
    }
    if (haveViewsChanged) ViewsChanged.Raise();
}

bool Stage::HaveViewsChanged() const {
    return isNew || std::ranges::any_of(cameras, [](const Camera* camera) {
               return camera->culled != Camera::View{camera->Seen(), camera->ObjectLayers};
           });
}

void Stage::WriteSprites() {
    for (SpriteView* view : changed) {
        if (!view) continue;
        view->noted = false;
        view->Write();
    }
    changed.clear();
}

void Stage::Join(Camera& camera) {
    // Keeps the cameras sorted by depth. Among equals the newcomer goes last: depth 0 joining {0,
    // 1} lands between them.
    cameras.insert(std::ranges::upper_bound(cameras, camera.Depth(), {}, &Camera::Depth), &camera);
    isNew = true;
}

void Stage::Leave(Camera& camera) {
    std::erase(cameras, &camera);
    isNew = true;
}

const std::vector<Collider*>& Stage::CollidersAt(Vec2 world, std::uint32_t objectLayers) {
    return CollidersTouching(world, 0, objectLayers);
}

// The result is a shared buffer that the next query overwrites, so copy it to keep it.
const std::vector<Collider*>& Stage::CollidersTouching(Vec2 centre, float radius, std::uint32_t objectLayers) {
    found.clear();
    const Rect wanted = Rect::Around(centre, {2 * radius, 2 * radius});
    for (std::size_t i = 0; i < colliders.size(); ++i) {
        Collider& collider = *colliders[i];
        if (collider.boundsStale) {
            // `bounds` runs parallel to `colliders`: the same index must mean the same collider in
            // both.
            bounds[i] = collider.Bounds();
            collider.boundsStale = false;
        }
        const Rect& has = bounds[i];
        // Rectangles that merely share an edge pass on to the exact test.
        if (has.Min.X > wanted.Max.X || has.Max.X < wanted.Min.X || has.Min.Y > wanted.Max.Y ||
            has.Max.Y < wanted.Min.Y) {
            continue;
        }
        if (!(OnlyLayer(collider.Owner().Layer()) & objectLayers) || !collider.CanBeHit()) continue;
        if (collider.Touches(centre, radius)) found.push_back(&collider);
    }
    if (found.size() > 1) SortFound();
    return found;
}

void Stage::SortFound() {
    WriteSprites();
    struct Ranked {
        Collider* Found;
        const SpriteView* Sprite;
        std::size_t Place;
    };
    std::vector<Ranked> ranked;
    for (Collider* collider : found) {
        const SpriteView* sprite = collider->Sprite();
        // A sprite that is switched off counts as none, so its id is never compared.
        ranked.push_back({collider, sprite && sprite->IsOn() ? sprite : nullptr, ranked.size()});
    }
    std::ranges::sort(ranked, [this](const Ranked& a, const Ranked& b) {
        // Colliders that share a sprite, or have none, keep the order in which they were found.
        // The sort is not stable, so it needs this explicit place.
        if (a.Sprite == b.Sprite) return a.Place < b.Place;
        if (!a.Sprite || !b.Sprite) return a.Sprite != nullptr;
        return sprites.IsInFront(a.Sprite->id, b.Sprite->id);
    });
    std::ranges::transform(ranked, found.begin(), &Ranked::Found);
}
