#pragma once
#include "engine/GameObject.h"

// Hides what belongs to contents that the server has switched off, whoever else shows it.
class ContentsBlocker : public Component {
public:
    void OnSetUp() override;
    void OnEnabled() override;
    FIELDS(Component, contenstObject, contentsId)

private:
    Ref<GameObject> contenstObject; // its own, unless the template names another
    std::string contentsId = "Sacred";
};
