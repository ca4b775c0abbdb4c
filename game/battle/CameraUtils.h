#pragma once
#include "engine/GameObject.h"

// The camera of the fight: it shakes when something heavy lands, and looks from three distances.
namespace CameraUtils {
void StartShake(float duration, float power);                 // takes the place of one that still runs
void LookAt(GameObject& there, float seconds, Vec2 aim = {}); // at that place, seen from him; then back to whom it follows

int ZoomDepth(); // 0 to 2, kept on this device
void SetCameraZoomDepth(int depth, bool isAnim);
void ChangeCameraZoomDepth(); // the next one
float GetCameraOrthographicSize(int zoomDepth);
}

// What the camera follows, on a child of the hero: it lies between him and his bosses, so that both are seen whole.
class CameraTarget : public Component {
public:
    void OnLateFrame() override;
    FIELDS(Component)

private:
    float lean = 0; // units to the right
};
