/*
 * Turns the device's notch sizes and the screen size into two app records and resizes the
 * interface with the same numbers. UpdateSafeArea can be repeated, since it replaces the records;
 * MeasureSafeArea wraps it as a start-up step.
 */
#include "app/systems/safe_area.h"

#include "ecs/contexts.h"
#include "engine/canvas/interface.h"
#include "engine/device/device.h"
#include "engine/scene/stage.h"

SafeAreaFactor SafeAreaFactor::For(const SafeAreaRecord& area, Vec2 screen, Vec2 reference) {
    const Vec2 border{static_cast<float>(area.Left + area.Right), static_cast<float>(area.Top + area.Bottom)};
    const Vec2 share{border.X / screen.X, border.Y / screen.Y};
    const Vec2 required = (share + Vec2{1, 1}) * reference;
    return {.BorderScreenSize = border, .BorderCanvasSize = share * required, .RequiredCanvasSize = required};
}

int SafeAreaFactor::CalculatePhysicalHeight(float pixels) const {
    // Without a vertical border the ratio would be 0 / 0, so pixels pass unchanged. With a border
    // of 150 pixels and 127.5 units, 100 pixels give 85; fractions are cut off.
    return static_cast<int>(BorderScreenSize.Y > 0 ? pixels * BorderCanvasSize.Y / BorderScreenSize.Y : pixels);
}

void UpdateSafeArea() {
    constexpr int HighestNotch = 300;  // some phones report implausible values
    const Device& phone = The<Device>();
    // A top notch of 300 is kept, 301 counts as none.
    const SafeAreaRecord area{.Top = phone.NotchTop > HighestNotch ? 0 : phone.NotchTop, .Bottom = phone.NotchBottom};
    const Vec2 screen = The<Stage>().Screen();

    AppContext& app = The<AppContext>();
    app.Replace(area);
    app.Replace(SafeAreaFactor::For(area, screen, Scaler().Reference));
    The<Interface>().Resize(screen, {.Top = static_cast<float>(area.Top), .Bottom = static_cast<float>(area.Bottom)});
}

void MeasureSafeArea(Loading&) { UpdateSafeArea(); }
