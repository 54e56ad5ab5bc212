/*
 * Fits a camera's view to the safe area by changing its half height and shifting it vertically.
 * OnStart keeps the original half height and position, and Fit starts from these each time, so
 * repeated changes do not add up.
 */
#include "app/systems/safe_area_camera.h"

#include "app/systems/safe_area.h"
#include "base/records/fields.h"
#include "engine/scene/camera.h"
#include "engine/scene/templates.h"

namespace {

struct SafeAreaCameraSettings {
    float TargetAspectRatio = 9.0f / 16;
};
template <class F>
void Fields(F& f, SafeAreaCameraSettings& s) {
    f("TargetAspectRatio", s.TargetAspectRatio);
}

}  // namespace

void SafeAreaCamera::OnStart() {
    halfHeight = Owner().Get<Camera>()->HalfHeight;
    position = Owner().WorldPosition();
    const AppContext& app = The<AppContext>();
    listeners.On<Added<SafeAreaRecord>>(app, [this](const SafeAreaRecord& area) { Fit(area); });
    Fit(app.Get<SafeAreaRecord>());
}

void SafeAreaCamera::Fit(const SafeAreaRecord& area) {
    const Vec2 screen = The<Stage>().Screen();
    const float width = screen.X - static_cast<float>(area.Left + area.Right);
    const float height = screen.Y - static_cast<float>(area.Top + area.Bottom);
    // The height in pixels of the largest picture with this aspect that fits the free area. At
    // 9:16, 1080 x 2400 gives 1080 / 0.5625 = 1920, so a half height of 8 becomes 8 * 2400 / 1920
    // = 10.
    const float fitted = width / height > aspect ? height : width / aspect;

    Camera& camera = *Owner().Get<Camera>();
    camera.HalfHeight = halfHeight * screen.Y / fitted;
    // Needs the new half height. A larger top inset moves the camera up, which lowers the picture
    // on the screen.
    const float up = camera.HalfHeight / screen.Y * static_cast<float>(area.Top - area.Bottom);
    Owner().SetWorldPosition(position + Vec3{0, up, 0});
}

void AddSafeAreaCamera(Templates& templates) {
    templates.AddClass<SafeAreaCameraSettings>(
        "SafeAreaCamera", [](Object& to, const auto& s) { to.Add<SafeAreaCamera>(s.TargetAspectRatio); });
}
