#include "displays/HeroDisplay.h"
#include "battle/PlayerSpawn.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/SlotGenerator.h"
#include "tactics/ElementSlot.h"

COMPONENT(HeroDisplay)
COMPONENT(BossDisplay)

void HeroDisplay::OnCreated()
{
    SetLight(light);
    hero->onEnd.Add({ this, &HeroDisplay::Stand });
}

void HeroDisplay::Strike() { hero->Play("attack_01", { .loop = Figure::PlayOptions::Once }); }
void HeroDisplay::Stand(const Figure::Happening&)
{
    if (hero->HasEnded()) // not replaced by the next blow
        hero->Play("idle_01", { .loop = Figure::PlayOptions::Looping });
}

void HeroDisplay::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshSkin, { this, &HeroDisplay::WearNew });
    WearNew();
}

void HeroDisplay::WearNew()
{
    if (showsOther)
        return;
    if (showsOwnWeapon)
        PlayerUtils::SetupSkeletonForEquipment(hero.Get());
    else
        PlayerUtils::SetupSkeletonForCostume(hero.Get());
}

void HeroDisplay::ShowCostume(int armorCostumeId, Name weaponSkin)
{
    showsOther = true;
    PlayerUtils::SetupSkeletonForCostume(hero.Get(), armorCostumeId, weaponSkin);
}

void HeroDisplay::ShowPromotion(int promotionId)
{
    showsOther = true;
    PlayerUtils::SetupSkeletonForPromotion(hero.Get(), promotionId);
}

void HeroDisplay::SetLight(HeroLight next)
{
    constexpr Color dark{ 0.3f, 0.3f, 0.3f };
    light = next;
    const bool isOutOfReach = light == HeroLight::OutOfReach || light == HeroLight::ChosenOutOfReach;
    rays->SetActive(light == HeroLight::Chosen || light == HeroLight::ChosenOutOfReach);
    lock->SetActive(isOutOfReach);
    hero->color = isOutOfReach ? dark : Color{};
}

void BossDisplay::SetInfo(Name figure, const std::string& name, const std::string& note, const std::vector<ElementType>& weaknesses)
{
    boss->SetFigure(figure);
    boss->Play("idle_01", { .loop = Figure::PlayOptions::Looping });
    bossName->SetText(name);
    bossNote->SetText(note);
    bossNote->Object().SetActive(!note.empty());
    weakness->SetActive(!weaknesses.empty());
    _weaknesses->Show<ElementSlot>(weaknesses, [](ElementSlot& slot, ElementType element) { slot.SetInfo(element); });
}
