// Short-lived visual effects in the world, such as rings and bursts. Their views are pooled:
//
//   CreateEffect("RingEffect", EffectPosition{place}, EffectColor{color});
#pragma once

#include "base/math/math.h"
#include "ui/views/create_view.h"
#include "ui/views/world_view.h"

class Templates;

// Position, rotation and scale are relative to the parent. Without the record, the template's value is used.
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
// Tints the effect's sprites, which keep their alpha.
struct EffectColor {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "EffectColor"};
    Color Value;
};
// The effect comes out of a popup, so it lies over it even if its template stays below popups.
struct EffectOfPopup {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "EffectOfPopup"};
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
    explicit EffectView(float seconds, bool staysBelowPopups = false)
        : seconds(seconds), staysBelowPopups(staysBelowPopups) {}
    void OnDestroyed() override;

private:
    void Connect() override;

    const float seconds;          // the lifetime, in game time
    const bool staysBelowPopups;  // its particles, which lie over the game UI
    std::vector<Color> tints;     // the authored colour of each sprite
};

void AddEffects(Templates& templates);
