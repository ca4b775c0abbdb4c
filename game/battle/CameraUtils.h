#pragma once

// The camera of the fight: it shakes when something heavy lands, and looks from three distances.
namespace CameraUtils {
void StartShake(float duration, float power); // takes the place of one that still runs

int ZoomDepth(); // 0 to 2, kept on this device
void SetCameraZoomDepth(int depth, bool isAnim);
void ChangeCameraZoomDepth(); // the next one
float GetCameraOrthographicSize(int zoomDepth);
}
