/*
 * Draws the cameras in the stage's order and the interface with them. The order of calls shapes
 * the picture: sprites of the Ui layers come after grading and blur, and overlay canvases come
 * last of all.
 */
#include "engine/frame/draw_frame.h"

#include "engine/canvas/interface.h"
#include "engine/scene/camera.h"
#include "engine/scene/stage.h"

namespace {

void DrawCanvases(Renderer& renderer, const Interface& interface, CanvasMode mode, const Affine& worldEye) {
    for (const Canvas* canvas : interface.Canvases()) {
        if (canvas->Settings().Mode != mode) continue;
        // Only world canvases use worldEye; the others are seen through their own size, so callers
        // may pass an empty one.
        const Affine eye = mode == CanvasMode::World ? worldEye * canvas->Placement() : Eye({{0, 0}, canvas->Size()});
        renderer.DrawCanvas(canvas->Quads(), eye);
    }
}

}  // namespace

void DrawFrame(Renderer& renderer, const Stage& stage, const Interface& interface) {
    const std::span<Camera* const> cameras = stage.Cameras();
    for (const Camera* camera : cameras) {
        const Affine eye = Eye(camera->Seen());
        renderer.DrawGround(camera->Ground(), eye);
        renderer.DrawSprites(camera->Sprites(), eye, SortingLayerOrder[0], SortingLayer::AboveAll);
        if (camera->Light) renderer.DrawDaylight(*camera->Light);
        renderer.Grade(camera->Grade);
        renderer.DrawLights(camera->Sprites(), eye);
        renderer.Blur(camera->Blur);
        // Canvases are drawn once, with the last camera, but still below its Ui sprites.
        if (camera == cameras.back()) {
            DrawCanvases(renderer, interface, CanvasMode::World, eye);
            DrawCanvases(renderer, interface, CanvasMode::Camera, eye);
        }
        renderer.DrawSprites(camera->Sprites(), eye, SortingLayer::Ui, SortingLayer::AboveUi);
    }
    // Without a camera the loop above draws nothing, so the camera canvases get their turn here.
    if (cameras.empty()) DrawCanvases(renderer, interface, CanvasMode::Camera, {});
    DrawCanvases(renderer, interface, CanvasMode::Overlay, {});
}
