// What a find looks like: a template with an animation of its own, in the item's colours. Its part "Found" shows the
// item.
#pragma once

#include <string>
#include <vector>

#include "base/math/curve.h"
#include "engine/scene/object.h"

class CollectableView;
class SpriteView;
class Registry;

// Its particles by their paths.
struct CollectEffectParts {
    std::vector<std::string> InOneColor, InManyColors, BelowItem;
};

class CollectEffect : public Component {
public:
    explicit CollectEffect(CollectEffectParts parts) : parts(std::move(parts)) {}

    void SetColors(const Gradient& many, Color one);
    void SetSortingLayer(const SpriteView& item);

private:
    CollectEffectParts parts;
};

void AddCollectEffect(Registry& registry);

// That of the item, else that of the mode.
void PlayCollectEffect(const CollectableView& item);
