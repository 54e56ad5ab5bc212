/*
 * Fits the two confetti emitters to the camera when the effect is linked; without a camera record
 * they keep the template's placement.
 */
#include "level_loop/level_complete_particles_view.h"

#include "base/core/error.h"
#include "engine/scene/camera.h"
#include "ui/views/camera_record.h"

void LevelCompleteParticlesView::OnLinked() {
    const CameraRecord* camera = Game().Find<CameraRecord>();
    if (!camera) return;
    // A HalfHeight of 10 gives scale 5 and emitters at x -5 and 5, y -10.
    const float halfHeight = camera->Value->HalfHeight, scale = halfHeight / 2;
    const auto place = [&](const std::string& name, float x) {
        Object* const emitter = Owner().Find(name);
        if (!emitter) Fail("{} has no emitter '{}'", Path(), name);
        emitter->SetLocalPosition({x, -halfHeight, 2});
        emitter->SetLocalScale({scale, scale, scale});
    };
    place(settings.ConfettiLeft, -halfHeight / 2);
    place(settings.ConfettiRight, halfHeight / 2);
}
