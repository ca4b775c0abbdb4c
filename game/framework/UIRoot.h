#pragma once
#include "engine/Canvas.h"

// The root of all canvases and depths. Fits them to the screen's shape and hides them while the sleep screen is up.
class UIRoot : public Component {
public:
    static bool IsSleepModeOn();

    void RefreshMatchWidthOrHeight(); // a screen wider than 9:16 is fitted by its height
    void SleepModeStart();
    void SleepModeEnd();

    void OnSetUp() override; // all canvases below it are fitted, unless the template names some
    void OnCreated() override;
    void OnFrame() override { RefreshMatchWidthOrHeight(); } // the window may have another size
    FIELDS(Component, canvasScaler, sleepModeObjects, sleepModeCanvases)

private:
    std::vector<Ref<Canvas>> canvasScaler;
    std::vector<Ref<GameObject>> sleepModeObjects;
    std::vector<Ref<Canvas>> sleepModeCanvases;
};
