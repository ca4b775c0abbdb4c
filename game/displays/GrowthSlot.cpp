#include "displays/GrowthSlot.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/ResourceToolTipPopup.h"
#include "framework/SuccessMotion.h"

COMPONENT(GrowthSlot)

void GrowthSlot::OnCreated()
{
    worthColor = worth->color;
    button->onChange.Add({ this, &GrowthSlot::Refresh });
    button->onRaised.Add({ this, &GrowthSlot::ShowGain });
}

void GrowthSlot::Refresh()
{
    constexpr Color faint{ 0.5f, 0.5f, 0.5f }, rising{ 0.07f, 0.41f, 0.31f };
    const Growth growth = button->Read();
    const std::string name = Text(growth.name);
    if (!button->IsHeld())
        presses = 0;
    icon->SetPicture(growth.picture);
    title->SetText(name);
    note->SetText("Lv." + FormatNumber(growth.level, "N0") + (growth.maxLevel > 0 ? " / " + FormatNumber(growth.maxLevel, "N0") : "") + growth.aim);
    if (levelGauge)
        levelGauge->SetInfo(growth.level, growth.maxLevel);
    worth->SetText(growth.worth);
    worth->color = growth.isFaint ? faint : button->IsHeld() ? rising : worthColor;
    next->Object().SetActive(!growth.next.empty() && !growth.IsFull());
    next->SetText(growth.next);
    tooltipButton->SetActive(!growth.tooltip.IsEmpty());
    redDotObject->SetActive(growth.hasRedDot && button->CanPay());
    _lockGbj->SetActive(!growth.lock.empty());
    _lockName->SetText(name);
    _lockText->SetText(growth.lock);
}

void GrowthSlot::ShowGain(double)
{
    constexpr int pressesForEachSpark = 4; // a held button would be one long flash
    if (presses++ % pressesForEachSpark == 0)
        success->Play();
}

void GrowthSlot::ClickTooltip()
{
    const Growth growth = button->Read();
    ResourceToolTipPopup::CreatePopupBeside(growth.name.Text(), growth.tooltip.Text(), *tooltipButton).Forget();
}

void GrowthSlot::ClickLock() { button->Press(); }
