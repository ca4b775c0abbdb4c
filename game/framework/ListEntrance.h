#pragma once
#include "engine/GameObject.h"
#include "engine/Task.h"

// Each time a list is shown, what can be claimed in it comes into view, and its first entries appear one after the other.
class ListEntrance : public Component {
public:
    void OnEnabled() override { Play(); }
    void OnDisabled() override; // whoever is half there is wholly there the next time

private:
    LifeTask Play();
    std::vector<Ref<GameObject>> entering;
};
