/*
 * Keeps the authored shape of a circle, box or polygon and sets the collider to a scaled copy of
 * it for each zoom.
 */
#include "game/map/items/collectable_collider.h"

#include "app/config/config.h"
#include "engine/scene/collider.h"
#include "game/model/items/collectables_config.h"

float TouchAreaFactor(float zoom, const CollectablesConfig& config) {
    const float from = config.CollectableColliderMinSizeCameraZoom, to = config.CollectableColliderMaxSizeCameraZoom;
    // With zooms 2 to 10 and multipliers 1 to 2, zoom 6 is halfway and gives 1.5.
    const float way = InverseLerp(from, to, zoom);
    return Lerp(config.CollectableColliderMinSizeMultiplier, config.CollectableColliderMaxSizeMultiplier, way);
}

// Wrap the collider before anything scales it, as its present shape is taken as the authored one.
CollectableCollider::CollectableCollider(Collider& collider) : collider(collider) {
    if (const auto* circle = dynamic_cast<CircleCollider*>(&collider)) radius = circle->Radius();
    if (const auto* box = dynamic_cast<BoxCollider*>(&collider)) size = box->Size();
    if (const auto* polygon = dynamic_cast<PolygonCollider*>(&collider)) points = polygon->Points();
}

void CollectableCollider::FitTo(float zoom) {
    const CollectablesConfig& config = Config<CollectablesConfig>();
    if (!config.AdaptiveItemsCollider) return;
    const float factor = TouchAreaFactor(zoom, config);
    if (auto* circle = dynamic_cast<CircleCollider*>(&collider)) {
        // The minimum applies before the factor: radius 0.2 with a minimum of 0.3 and factor 2
        // gives 0.6.
        circle->SetRadius(std::max(radius, config.CollectableColliderMinRadius) * factor);
    } else if (auto* box = dynamic_cast<BoxCollider*>(&collider)) {
        box->SetSize(size * factor);
    } else if (auto* polygon = dynamic_cast<PolygonCollider*>(&collider)) {
        // Scaling starts from the authored points, so repeated calls do not add up.
        std::vector<Vec2> scaled = points;
        for (Vec2& point : scaled) point *= factor;
        polygon->SetPoints(std::move(scaled));
    }
}
