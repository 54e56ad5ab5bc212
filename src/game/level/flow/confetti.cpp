#include "game/level/flow/confetti.h"

#include "app/config/config.h"
#include "engine/scene/camera.h"
#include "game/map/camera/camera_config.h"
#include "game/map/camera/camera_service.h"
#include "ui/effects/effect_view.h"

void ThrowConfetti() {
    const float zoom = CurrentZoom(), scale = zoom / Config<CameraConfig>().WorldUiCameraZoom;
    const Vec3 top = MapCamera().Owner().WorldPosition() + Vec3{0, zoom, 0};
    CreateEffect("Confetti", EffectPosition{{top.X, top.Y, 0}}, EffectScale{{scale, scale, 1}});
}
