#pragma once
#include "data/SharedEnums.h"
#include "engine/Figure.h"

class Label;
class SlotGenerator;

NAMED_ENUM(HeroLight, Usual, Chosen, OutOfReach, ChosenOutOfReach)

// The hero on a screen, standing on his pedestal: in what he wears, unless he is to show something else.
class HeroDisplay : public Component {
public:
    void ShowCostume(int armorCostumeId, Name weaponSkin);
    void ShowPromotion(int promotionId);
    void SetLight(HeroLight next);
    void Strike(); // once
    void SetStill(bool isStill) { hero->speed = isStill ? 0 : 1; }

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, hero, rays, lock, light, showsOwnWeapon)

private:
    void WearNew();
    void Stand(const Figure::Happening&);
    Needed<Figure> hero;
    Needed<GameObject> rays, lock;
    HeroLight light{};
    bool showsOwnWeapon = false; // not a costume's that lies over it
    bool showsOther = false;     // than what he wears
};

// A foe on his stage, with his name on a plate and what he is weak against.
class BossDisplay : public Component {
public:
    void SetInfo(Name figure, const std::string& name, const std::string& note, const std::vector<ElementType>& weaknesses);
    FIELDS(Component, boss, bossName, bossNote, weakness, _weaknesses)

private:
    Needed<Figure> boss;
    Needed<Label> bossName, bossNote;
    Needed<GameObject> weakness;
    Needed<SlotGenerator> _weaknesses;
};
