/*
 * Both kinds of confetti go through Throw, which fits the effect to the zoom and marks it
 * Destroyed when the map ends.
 */
#include "game/level/flow/confetti.h"

#include "app/config/config.h"
#include "engine/scene/camera.h"
#include "game/map/camera/camera_config.h"
#include "game/map/camera/camera_service.h"
#include "game/map/loading/custom_level_provider.h"
#include "ui/effects/effect_view.h"

static GameEntity Throw(const char* effect, Vec2 from, float size) {
    // The scale grows with the zoom: at twice WorldUiCameraZoom, a size of 1.5 gives a scale of 3.
    const float scale = size * CurrentZoom() / Config<CameraConfig>().WorldUiCameraZoom;
    const GameEntity thrown = CreateEffect(effect, EffectPosition{Vec3(from)}, EffectScale{{scale, scale, 1}});

    // It would fall on over the home screen.
    Scope& map = MapLife();
    if (map.HasEnded()) return thrown;
    map.Defer([thrown] {
        // The effect may be gone before the map ends, hence the check.
        if (thrown) thrown.Set<Destroyed>(true);
    });
    return thrown;
}

void ThrowConfetti() { Throw("Confetti", MapCamera().Owner().WorldPosition().XY() + Vec2{0, CurrentZoom()}, 1); }

GameEntity BurstConfetti(Vec2 onScreen) { return Throw("GroupConfetti", MapCamera().ToWorld(onScreen), 1.5f); }
