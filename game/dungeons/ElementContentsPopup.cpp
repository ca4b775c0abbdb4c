#include "dungeons/ElementContentsPopup.h"
#include "battle/ElementUtils.h"
#include "battle/EnemyUtils.h"
#include "displays/BuyItemSlot.h"
#include "displays/HeroDisplay.h"
#include "displays/ItemDisplay.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsSwitches.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Figure.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "quests/NextDungeon.h"
#include "quests/TutorialEffect.h"
#include "tactics/ElementSlot.h"

POPUP(ContentsAbyssDetailPopup)
POPUP(ContentsElementTowerPopup)

void ElementContentsPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabGroup->SetOnSetTab({ this, &ElementContentsPopup::OnClickTab });
}

void ElementContentsPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name) { Lead(); })); // a sweep spends what it was for
    ContentsTimerUtils::FollowDays(*this, [this] { OnClickTab(tabGroup->GetKey()); }).Forget();         // the abyss forgets on Mondays
}

void ElementContentsPopup::SetInfo(ElementType element) { tabGroup->InitAt(EnumName(std::max(element, ElementType::Physical))); }

static ElementType ElementOf(const UITabBase& tab) { return EnumFromName<ElementType>(tab.GetKey()).value_or(ElementType::None); }

void ElementContentsPopup::OnClickTab(const std::string& key)
{
    const ElementType element = EnumFromName<ElementType>(key).value_or(ElementType::None);
    curMetaContentInfo = FindRow(element);
    if (!curMetaContentInfo || !ShowFoes(*curMetaContentInfo, element))
        return PopupManager::Instance()->HidePopup(this);
    titleText->SetText(Text(curMetaContentInfo->localId));
    scene->SetPicture(curMetaContentInfo->imgPath3);
    preset->SetInfo(*curMetaContentInfo);
    sweepBtn->SetRefusing(!ContentsChallenge::FindSweep(*curMetaContentInfo)); // its price follows the tickets
    challengeBtn->SetRefusing(ContentsChallenge::IsDone(*curMetaContentInfo));
    for (const auto& tab : tabGroup->Tabs())
        tab->SetTitle(std::to_string(GetReached(ElementOf(*tab))));
    Lead();
}

void ElementContentsPopup::Lead()
{
    if (!curMetaContentInfo)
        return;
    const MetaContentsInfo* next = NextDungeon::FindOther(curMetaContentInfo->category);
    for (const auto& tab : tabGroup->Tabs())
        tab->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, next && next != curMetaContentInfo && FindRow(ElementOf(*tab)) == next);
    NextDungeon::LeadInto(*curMetaContentInfo, sweepBtn->Object(), challengeBtn->Object());
}

void ElementContentsPopup::ShowRewards(const ItemAmounts& rewards)
{
    rewardInfoSlotGenerator->Show<BuyItemSlot>(
        rewards, [](BuyItemSlot& slot, const ItemAmount& reward) { slot.SetInfo(reward.itemId, ItemUtils::WithGainRate(reward.itemId, reward.amount)); });
}

void ElementContentsPopup::OnClickSweep() { ContentsChallenge::OfferSweep(*curMetaContentInfo); }
void ElementContentsPopup::OnClickChallenge()
{
    if (ContentsChallenge::StartFromRoad(*curMetaContentInfo))
        PopupManager::Instance()->HidePopup(this);
}

// --- the abyss --------------------------------------------------------------------------------------------------------

const MetaContentsInfo* ContentsAbyssDetailPopup::FindRow(ElementType element) const { return ContentsUtils::FindAbyssMetaInfo(element); }
int ContentsAbyssDetailPopup::GetReached(ElementType element) const { return ContentsAbyssUtils::GetCurrentStage(element) + 1; }

bool ContentsAbyssDetailPopup::ShowFoes(const MetaContentsInfo& row, ElementType element)
{
    const int reached = GetReached(element);
    stageNumText->SetText(Format(Text("dungeon_abyss_reachedlevel"), reached));
    elementSprite->ChangeSprite(ElementUtils::FindElementalInfo(element));
    for (std::size_t i = 0; i < enemies.size(); i++) {
        const MetaEnemyThemeInfo* theme = i < row.enemyIds.size() ? EnemyUtils::FindEnemyThemeInfo(row.enemyIds[i]) : nullptr;
        enemies[i]->Object().SetActive(theme);
        if (theme)
            enemies[i]->SetFigure(theme->spineDataPath);
    }

    const auto sweep = ContentsChallenge::FindSweep(row);
    ShowRewards(sweep ? sweep->rewards : ItemAmounts());
    rewardItemEmptyGbj->SetActive(!sweep);
    rewardNote->SetText(sweep ? Format(Text("ui_abyssSweep_desc"), reached) : "");
    sweepPrice->SetInfo("item_dungeon_AbyssSweep", 1);
    return true;
}

// --- the towers -------------------------------------------------------------------------------------------------------

const MetaContentsInfo* ContentsElementTowerPopup::FindRow(ElementType element) const { return ContentsUtils::FindElementTowerMetaInfo(element); }
int ContentsElementTowerPopup::GetReached(ElementType element) const { return ContentsTowerUtils::GetCurFloor(ContentsTowerUtils::TowerOf(element)); }

bool ContentsElementTowerPopup::ShowFoes(const MetaContentsInfo& row, ElementType element)
{
    const MetaContentsTowerInfo* floor = ContentsTowerUtils::GetMetaInfo(ContentsTowerUtils::TowerOf(element), GetReached(element));
    if (!floor)
        return false;
    if (const MetaEnemyThemeInfo* theme = floor->enemyThemeIds.empty() ? nullptr : EnemyUtils::FindEnemyThemeInfo(floor->enemyThemeIds.front()))
        lord->SetInfo(theme->spineDataPath, Format("Lv.{0} {1}", floor->floor, Text(theme->localId)), Text(theme->descId), { element });
    floorText->SetText(Format(Text(row.stageLocalId), floor->floor));
    ShowRewards(ContentsChallenge::GetRewards(row));
    rewardNote->SetText(Text(ContentsChallenge::IsDone(row) ? "contents_tower_max_floor_clear" : "ui_firstClimb"));
    autoChallenge->SetInfo(row);

    bool isAnyCleared = false;
    for (int other = static_cast<int>(ElementType::Physical); other <= static_cast<int>(ElementType::Earth); other++)
        isAnyCleared |= GetReached(static_cast<ElementType>(other)) > 1;
    sweepBtn->Object().SetActive(isAnyCleared);
    sweepPrice->SetInfo("item_dungeon_ElementTowerSweep", 1);
    return true;
}
