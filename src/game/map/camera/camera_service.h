// Immediate access to the map's camera. For an animated move, use the requests in camera_records.h.
#pragma once

#include "base/math/math.h"
#include "game/map/camera/camera_rules.h"

class Camera;
struct CameraSettingsData;

inline constexpr const char* MapCameraTemplate = "Trovara Camera";  // in content/things

const CameraSettingsData& CurrentCameraSettings();  // the current mode's, or the default
Camera& MapCamera();

// Places the camera over the first area of a newly loaded map and zooms in.
void SetupCamera();
void ShowPostEffect();  // applies the current mode's effect; none without a map
// Extends the camera's bounds after an area was unlocked.
void UpdateMoveAreaBounds();
void SetMoveArea(const Rect& area);  // also computes the zoom limits for it
void ResetZoomLimits();
// Keeps the zoom inside this range until RestoreZoomLimits, also when the screen is resized or an area opens.
void NarrowZoomLimits(ZoomLimits range);
void RestoreZoomLimits();

// The screen size and its currently covered edges.
MapSight CurrentSight();
Rect SeenByPlayer();

void PlaceCamera(Vec2 at);  // clamped to the unlocked areas

// On a landscape screen the HUD's panel covers the left of the map. LookAt brings a place to the middle of the part
// beside it, while PlaceCamera brings it to the middle of the screen.
void LookAt(Vec2 place);
Vec2 LookedAt();
Vec2 BesidePanel(Vec2 viewport);  // scales a point of the screen, from 0 to 1, into that part

float CurrentZoom();
ZoomLimits CurrentZoomLimits();
void SetZoom(float zoom);               // clamped to the limits
void SetZoom(float zoom, Vec2 screen);  // zooms around this screen pixel

// While any CameraLock exists, touches do not move the camera.
class CameraLock {
public:
    CameraLock() { Change(1); }
    ~CameraLock() { Change(-1); }
    CameraLock(const CameraLock&) = delete;
    CameraLock& operator=(const CameraLock&) = delete;

private:
    static void Change(int by);
};
bool IsCameraLocked();
