#pragma once
#include "engine/GameObject.h"
#include <vector>

class Figure;

// The pets of a preset as they are, on a screen: as many as there are figures.
class PetDisplay : public Component {
public:
    void SetInfo(int presetId);
    FIELDS(Component, figures)

private:
    std::vector<Ref<Figure>> figures;
};
