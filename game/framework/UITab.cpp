#include "framework/UITab.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotActive.h"
#include "framework/RemainTimer.h"
#include "framework/SlideMotion.h"
#include "framework/SpriteChanger.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"

COMPONENT(UITabBase)
COMPONENT(UITab)
COMPONENT(UITabRedDot)
COMPONENT(UITabSmooth)

// Its button's click comes here, unless the template binds it to something else.
void UITabBase::OnSetUp()
{
    if (!button)
        button = Get<UIButton>();
    if (!tabImage)
        tabImage = Get<Image>();
    if (!redDotActive)
        redDotActive = Get<RedDotActive>();
    if (button && button->onClick.boundCalls.empty())
        button->onClick.boundCalls.push_back({ this, KindOf<UITabBase>().FindOperation("OnClickTab"), "" });
}

void UITabBase::OnClickTab()
{
    if (onCheckCondition && !onCheckCondition()) {
        if (!checkConditionLocalId.empty())
            ToastPopup::CreatePopup(checkConditionLocalId).Forget();
    } else if (tabGroup)
        tabGroup->SetTab(key, { .isForceRefresh = true });
}

void UITabBase::SetTitle(const std::string& title) { titleText->SetText(LocalUtils::GetLocalText(title)); }

void UITabBase::SetTitle(const std::string& title, double arg) { titleText->SetText(Format(LocalUtils::GetLocalText(title), arg)); }

void UITabBase::SetTitleColor(Color color) { titleText->color = color; }

void UITabBase::SetRemainTimer(std::int64_t endTime)
{
    if (remainTimer)
        remainTimer->SetInfo(endTime);
}

void UITabBase::ChangeRedDotTag(Name tag)
{
    if (redDotActive)
        redDotActive->ChangeTag(tag);
}

void UITabBase::SetRedDotOn(bool isOn)
{
    if (onOffRedDot)
        onOffRedDot->SetActive(isOn);
}

void UITabBase::SetImageFrame(Name imgPath)
{
    if (tabImageFrameSpriteChanger)
        tabImageFrameSpriteChanger->ChangeSprite(imgPath);
}

void UITabBase::ShowLock()
{
    if (padlock)
        padlock->SetActive(isDisable || (tabGroup && tabGroup->IsDisableKey(key)));
}

Color32 UITab::Darkened(Color32 color)
{
    const auto darker = [](std::uint8_t part) { return static_cast<std::uint8_t>(part * ColorPressRatio); };
    return { darker(color.r), darker(color.g), darker(color.b), 255 };
}

void UITab::SetTab(bool isSelected)
{
    UITabBase::SetTab(isSelected);
    ShowLock();
    selectOnOffObject->SetActive(isSelect);
    if (!tabImage || !button)
        return;
    const PictureRef& sprite = isDisable ? (disableSprite ? disableSprite : unSelectSprite) : isSelect ? selectSprite : unSelectSprite;
    if (sprite)
        tabImage->picture = sprite;
    if (isDisable) {
        if (useColorOption)
            button->SetDisabledColor(disableColor);
    } else {
        if (useColorOption) {
            const Color32 color = isSelect ? selectColor : unSelectColor;
            button->SetNormalColor(color);
            button->SetPressedColor(Darkened(color));
        }
        if (useColorOptionSub) {
            const Color32 color = isSelect ? selectSubColor : unSelectSubColor;
            SetTitleColor(color);
            for (const auto& graphic : subGraphics)
                if (graphic)
                    graphic->color = color;
        }
    }
    button->SetBaseSprite(tabImage->picture); // a press keeps it
}

void UITab::SlideMarkFrom(const UITabBase& before)
{
    const Box own = Object().Rect()->World();
    if (auto* slide = selectOnOffObject->Get<SlideMotion>(); slide && own.width > 0)
        slide->From((before.Object().Rect()->World().x - own.x) * Object().Rect()->Size().x / own.width);
}

void UITab::SetImage(Name imgPath)
{
    if (iconSpriteChanger)
        iconSpriteChanger->ChangeSprite(imgPath);
}
