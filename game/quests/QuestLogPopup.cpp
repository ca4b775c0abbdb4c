#include "quests/QuestLogPopup.h"
#include "framework/UITabGroup.h"
#include "quests/TutorialEffect.h"

POPUP(QuestLogPopup)

Task<Ref<QuestLogPopup>> QuestLogPopup::CreatePopup(std::string tabKey, std::string subTabKey)
{
    return PopupManager::ShowPopup<QuestLogPopup>(std::move(tabKey), std::move(subTabKey));
}

void QuestLogPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabs->SetOnSetTab({ this, &QuestLogPopup::OnClickTab });
    TutorialEffectGenerator::LeadToTabs(*tabs, "QuestLogPopup");
}

void QuestLogPopup::SetInfo(const std::string& tabKey, const std::string& subTabKey)
{
    for (const auto& [name, tab] : EnumValues<QuestLogTab>())
        tabs->SetTabVisible(std::string(name), QuestLogPages::At(tab) != nullptr);
    subTab = subTabKey;
    tabs->SetKey(tabKey);
    tabs->Init();
}

void QuestLogPopup::OnClickTab(const std::string& key)
{
    const auto tab = EnumFromName<QuestLogTab>(key);
    if (const auto path = tab ? QuestLogPages::At(*tab) : nullptr)
        pages->Show(path(), std::exchange(subTab, {}));
}
