#pragma once
#include "engine/GameObject.h"

// Hides what belongs to contents that the server has switched off.
class ContentsBlocker : public Component {
public:
    void OnSetUp() override;
    void OnCreated() override;
    FIELDS(Component, contenstObject, contentsId)

private:
    Ref<GameObject> contenstObject; // its own, unless the template names another
    std::string contentsId = "Sacred";
};
