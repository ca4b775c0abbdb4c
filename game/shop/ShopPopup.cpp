#include "shop/ShopPopup.h"
#include "framework/UITabGroup.h"
#include "quests/TutorialEffect.h"

POPUP(ShopPopup)

void ShopPopup::OnCreated()
{
    CommonPopup::OnCreated();
    _categoryTabGroup->SetOnSetTab({ this, &ShopPopup::ClickCategoryTab });
    TutorialEffectGenerator::LeadToTabs(*_categoryTabGroup, "ShopPopup");
}

void ShopPopup::SetInfo(const std::string& key, const std::string& nextSubKey)
{
    subKey = nextSubKey;
    for (int category = 0; category < enumCount<ShopCategory>; category++)
        _categoryTabGroup->SetTabVisible(EnumName(static_cast<ShopCategory>(category)), ShopPages::At(static_cast<ShopCategory>(category)));
    _categoryTabGroup->InitAt(key);
}

void ShopPopup::ClickCategoryTab(const std::string& key)
{
    const auto category = EnumFromName<ShopCategory>(key);
    if (const auto path = category ? ShopPages::At(*category) : nullptr)
        pages->Show(path(), std::exchange(subKey, {}));
}
