// The camera's bounds and zoom limits. A zoom is half the visible height, in world units.
#pragma once

#include <string>

struct CameraSettingsData {
    float PosZ = 0;
    // Margins around the unlocked areas that the camera may also show.
    float MoveAreaMarginTop = 0, MoveAreaMarginRight = 0, MoveAreaMarginLeft = 0, MoveAreaMarginBottom = 0;
    float MoveAreaMarginBottomWithBanner = 0;

    // The camera stands still and shows all unlocked areas with their margins, between two strips for the HUD. The zoom
    // settings then have no effect.
    bool ShowsWholeArea = false;
    float HudHeightTop = 0, HudHeightBottom = 0;  // in units of the canvas

    bool IsZoomAllowed = false;
    bool StartLevelWithInitialZoom = false;  // otherwise a map starts zoomed out and zooms in
    float InitialZoom = 0, InitialZoomDuration = 0.8f;
    float ZoomNextArea = 0;
    float MaxZoomIn = 0, MaxZoomOut = 0;
    bool ZoomInverseDirection = true;  // for the mouse wheel
    bool UseCustomMaxZoomOutForDeviceSizeWh = false;
    float WhRateMinIfCustomMaxZoom = 0, MaxZoomOutIfDeviceWh = 0;  // for screens with at least this aspect ratio

    bool HasLevelEditorOverride = false;
    float AdditionalLevelEditorBounds = 0;
    bool DrawMapBorders = true;

    // Read, but without an effect.
    float CameraOutOfBoundsRubberSmoothTime = 0, ZoomRubberSmoothTime = 0, PlaneDistance = 0;
    std::string SortingLayerId;
};

template <class F>
void Fields(F& f, CameraSettingsData& c) {
    f("PosZ", c.PosZ);
    f("MoveAreaMarginTop", c.MoveAreaMarginTop).Under("Bounds");
    f("MoveAreaMarginRight", c.MoveAreaMarginRight);
    f("MoveAreaMarginLeft", c.MoveAreaMarginLeft);
    f("MoveAreaMarginBottom", c.MoveAreaMarginBottom);
    f("MoveAreaMarginBottomWithBanner", c.MoveAreaMarginBottomWithBanner);
    f("CameraOutOfBoundsRubberSmoothTime", c.CameraOutOfBoundsRubberSmoothTime);
    f("ShowsWholeArea", c.ShowsWholeArea);
    f("HudHeightTop", c.HudHeightTop);
    f("HudHeightBottom", c.HudHeightBottom);
    f("IsZoomAllowed", c.IsZoomAllowed).Under("Zoom");
    f("StartLevelWithInitialZoom", c.StartLevelWithInitialZoom);
    f("InitialZoom", c.InitialZoom);
    f("InitialZoomDuration", c.InitialZoomDuration);
    f("ZoomNextArea", c.ZoomNextArea);
    f("MaxZoomIn", c.MaxZoomIn);
    f("MaxZoomOut", c.MaxZoomOut);
    f("ZoomRubberSmoothTime", c.ZoomRubberSmoothTime);
    f("ZoomInverseDirection", c.ZoomInverseDirection);
    f("UseCustomMaxZoomOutForDeviceSizeWh", c.UseCustomMaxZoomOutForDeviceSizeWh);
    f("WhRateMinIfCustomMaxZoom", c.WhRateMinIfCustomMaxZoom);
    f("MaxZoomOutIfDeviceWh", c.MaxZoomOutIfDeviceWh);
    f("SortingLayerId", c.SortingLayerId).Under("Camera Canvas");
    f("PlaneDistance", c.PlaneDistance);
    f("HasLevelEditorOverride", c.HasLevelEditorOverride).Under("Level Editor Override");
    f("AdditionalLevelEditorBounds", c.AdditionalLevelEditorBounds);
    f("DrawMapBorders", c.DrawMapBorders);
}
