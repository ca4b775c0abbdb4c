#pragma once
#include "engine/GameObject.h"
#include "engine/Task.h"

// Lets the first entries of a list appear one after the other each time the list is shown.
class ListEntrance : public Component {
public:
    void OnEnabled() override { Play(); }
    void OnDisabled() override; // whoever is half there is wholly there the next time

private:
    LifeTask Play();
    std::vector<Ref<GameObject>> entering;
};
