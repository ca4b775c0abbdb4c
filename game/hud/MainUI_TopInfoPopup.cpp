#include "hud/MainUI_TopInfoPopup.h"
#include "battle/PlayerStatUtils.h"
#include "displays/ProfileDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Task.h"
#include "engine/Widgets.h"
#include "framework/EventUtils.h"
#include "framework/ItemDisplayBase.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/ObjectPoolManager.h"
#include "framework/ToastPopup.h"
#include "player/ItemIds.h"
#include "player/PlayerUtils.h"
#include "player/ProfileUtils.h"
#include "player/UserUtils.h"
#include "social/AccountInfoPopup.h"

POPUP(MainUI_TopInfoPopup)

Task<Ref<MainUI_TopInfoPopup>> MainUI_TopInfoPopup::CreatePopup() { return PopupManager::ShowPopup<MainUI_TopInfoPopup>(); }

void MainUI_TopInfoPopup::OnCreated()
{
    CommonPopup::OnCreated();
    using Self = MainUI_TopInfoPopup;
    EventUtils::Listen(Alive(), EventName::RefreshNickname, { this, &Self::RefreshNickname });
    EventUtils::Listen(Alive(), EventName::RefreshProfile, { this, &Self::RefreshProfile });
    EventUtils::Listen(Alive(), EventName::RefreshStat, { this, &Self::RefreshCombatPoint });
    EventUtils::Listen(Alive(), EventName::LevelUp, { this, &Self::RefreshLevel });
    EventUtils::Listen(Alive(), EventName::RefreshExp, { this, &Self::RefreshExp });
    EventUtils::Listen(Alive(), EventName::DropExpGain, { this, &Self::SpawnExpEffect });
    spoken = LocalUtils::OnComplete([this] { SetInfo(); });
}

void MainUI_TopInfoPopup::SetInfo()
{
    RefreshProfile();
    RefreshCombatPoint();
    RefreshLevel();
    RefreshExp();
    _goldItemDisplay->SetInfo(ItemUtils::ITEM_ID_GOLD, 0);
    _diaItemDisplay->SetInfo(ItemUtils::ITEM_ID_DIA, 0);
}

void MainUI_TopInfoPopup::RefreshProfile()
{
    _profileDisplay->SetInfo(PlayerUtils::GetEquipFrameId(), PlayerUtils::GetEquipIconId());
    RefreshNickname();
}

void MainUI_TopInfoPopup::RefreshNickname()
{
    const MetaProfileInfo* title = ProfileUtils::FindProfileInfo(ProfileType::Title, PlayerUtils::GetEquipTitleId());
    _nicknameText->SetText((title ? title->GetProfileLocalText_1() : "") + Label::Plain(UserUtils::GetUserNickname()));
}

void MainUI_TopInfoPopup::RefreshCombatPoint() { combatPointText->SetText(NumberUtils::ComputeNumberString(PlayerStatUtils::CombatPoint.ComputeValue(), 2)); }

void MainUI_TopInfoPopup::RefreshLevel() { _levelText->SetText(FormatNumber(PlayerUtils::ComputeLevel(), "N0")); }

void MainUI_TopInfoPopup::RefreshExp()
{
    const PlayerValues& player = State<PlayerValues>();
    _expGauge->SetValue(player.MaxExp > 0 ? static_cast<float>(player.Exp / player.MaxExp) : 0);
}

void MainUI_TopInfoPopup::SpawnExpEffect(Name, double addExp)
{
    static const Name key = "MainUI_TopInfoPopup_FloatingText";
    if (!Object().IsActive()) // in a dungeon nobody sees it
        return;
    unseenExp += addExp;
    if (shownGain) // two can't be read over each other, also when the game stood still meanwhile
        return;
    if (auto* text = ObjectPoolManager::Instance()->CreateObject<FloatingText>(key, _levelTextEff.Get(), _levelTextEffParent.Get())) {
        text->Object().SetActive(true);
        text->SetInfo("+" + NumberUtils::ComputeNumberString(std::exchange(unseenExp, 0), 1));
        text->Object().Rect()->SetAnchoredPosition({});
        shownGain = text;
    }
}

void MainUI_TopInfoPopup::OnClickProfileBtn() { AccountInfoPopup::CreatePopup().Forget(); }
