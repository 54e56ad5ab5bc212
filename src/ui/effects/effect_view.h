// Short-lived things in the world: rings, bursts. Their view goes back to its pool when they are over:
//
//     CreateEffect("RingEffect", EffectPosition{place}, EffectColor{color});
#pragma once

#include "base/math/math.h"
#include "ui/views/create_view.h"
#include "ui/views/world_view.h"

class Templates;

// Within its parent. What is not said is as the template has it.
struct EffectPosition {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "EffectPosition"};
    Vec3 Value;
};
struct EffectRotation {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "EffectRotation"};
    float Degrees = 0;
};
struct EffectScale {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "EffectScale"};
    Vec3 Value{1, 1, 1};
};
// Of its sprites, which keep their alpha.
struct EffectColor {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "EffectColor"};
    Color Value;
};

// Logs an error if the template has no EffectView: nothing would ever end such an effect.
void CheckEffectTemplate(std::string_view asset);

template <class... Records>
GameEntity CreateEffect(std::string asset, Records... records) {
    CheckEffectTemplate(asset);
    return CreateView(std::move(asset), Pooled{}, std::move(records)...);
}

class EffectView : public WorldView {
public:
    explicit EffectView(float seconds) : seconds(seconds) {}
    void OnDestroyed() override;

private:
    void Connect() override;

    const float seconds;       // of the game's time
    std::vector<Color> tints;  // as authored, of all sprites
};

void AddEffects(Templates& templates);
