// The effect of a find: an animated template, tinted with the item's colours. Its part "Found" shows the item.
#pragma once

#include <string>
#include <vector>

#include "base/math/curve.h"
#include "engine/scene/object.h"

class CollectableView;
class SpriteView;
class Registry;

// The paths of the effect's particle emitters.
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

// Plays the item's own effect, or else the mode's.
void PlayCollectEffect(const CollectableView& item);
