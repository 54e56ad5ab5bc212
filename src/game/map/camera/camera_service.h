// The camera over the map, for all who move it or ask what is seen. What asks for a motion instead of a place makes a
// record: see camera_records.h.
#pragma once

#include "base/math/math.h"
#include "game/map/camera/camera_rules.h"

class Camera;
struct CameraSettingsData;

inline constexpr const char* MapCameraTemplate = "Trovara Camera";  // in content/things

const CameraSettingsData& CurrentCameraSettings();  // of the mode that is played, else the usual ones
Camera& MapCamera();

// Over the first area of a map that has just been loaded, coming nearer.
void SetupCamera();
void ShowPostEffect();  // of the mode that is played; none without a map
// After an area has opened: the camera may go there, too.
void UpdateMoveArea();
void ResetZoomLimits();

// What covers the map's edges now.
MapSight CurrentSight();
Rect SeenByPlayer();

void PlaceCamera(Vec2 at);  // as near there as the open areas allow
float CurrentZoom();
ZoomLimits CurrentZoomLimits();
void SetZoom(float zoom);               // within the limits
void SetZoom(float zoom, Vec2 screen);  // what lies under this pixel of the screen stays there

// As long as one of these lives, fingers do not move the camera.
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
