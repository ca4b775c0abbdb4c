#pragma once
#include "engine/GameObject.h"
#include <vector>

class Figure;

// The pets of the road's preset as they are, on a screen: as many as there are figures.
class PetDisplay : public Component {
public:
    void Refresh();

    void OnEnabled() override;
    FIELDS(Component, figures)

private:
    std::vector<Ref<Figure>> figures;
};
