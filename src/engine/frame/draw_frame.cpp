#include "engine/frame/draw_frame.h"

#include "engine/scene/camera.h"
#include "engine/scene/stage.h"

void DrawFrame(Renderer& renderer, const Stage& stage) {
    for (const Camera* camera : stage.Cameras()) {
        const Affine eye = Eye(camera->Seen());
        renderer.DrawGround(camera->Ground(), eye);
        renderer.DrawSprites(camera->Sprites(), eye);
        if (camera->Light) renderer.DrawDaylight(*camera->Light);
    }
}
