#include "hud/MainUI_TopInfoPopup.h"
#include "battle/PlayerStatUtils.h"
#include "engine/Label.h"
#include "engine/Widgets.h"
#include "framework/EventUtils.h"
#include "framework/ItemDisplayBase.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/ObjectPoolManager.h"
#include "framework/ToastPopup.h"
#include "player/PlayerUtils.h"
#include "player/UserUtils.h"

POPUP(MainUI_TopInfoPopup)

Task<Ref<MainUI_TopInfoPopup>> MainUI_TopInfoPopup::CreatePopup()
{
    return PopupManager::ShowPopup<MainUI_TopInfoPopup>();
}

void MainUI_TopInfoPopup::OnCreated()
{
    CommonPopup::OnCreated();
    using Self = MainUI_TopInfoPopup;
    EventUtils::Listen(Alive(), EventName::RefreshNickname, { this, &Self::RefreshNickname });
    EventUtils::Listen(Alive(), EventName::RefreshProfile, { this, &Self::RefreshNickname });
    EventUtils::Listen(Alive(), EventName::RefreshStat, { this, &Self::RefreshCombatPoint });
    EventUtils::Listen(Alive(), EventName::LevelUp, { this, &Self::RefreshLevel });
    EventUtils::Listen(Alive(), EventName::RefreshExp, { this, &Self::RefreshExp });
    EventUtils::Listen(Alive(), EventName::DropExpGain, { this, &Self::SpawnExpEffect });
    spoken = LocalUtils::OnComplete([this] { SetInfo(); });
}

void MainUI_TopInfoPopup::SetInfo()
{
    RefreshNickname();
    RefreshCombatPoint();
    RefreshLevel();
    RefreshExp();
    if (_goldItemDisplay)
        _goldItemDisplay->SetInfo("item_gold", 0);
    if (_diaItemDisplay)
        _diaItemDisplay->SetInfo("item_dia", 0);
}

void MainUI_TopInfoPopup::RefreshNickname()
{
    if (_nicknameText)
        _nicknameText->SetText(Label::Plain(UserUtils::GetUserNickname()));
}

void MainUI_TopInfoPopup::RefreshCombatPoint()
{
    if (combatPointText)
        combatPointText->SetText(NumberUtils::ComputeNumberString(PlayerStatUtils::CombatPoint.ComputeValue(), 2));
}

void MainUI_TopInfoPopup::RefreshLevel()
{
    if (_levelText)
        _levelText->SetText(std::to_string(PlayerUtils::ComputeLevel()));
}

void MainUI_TopInfoPopup::RefreshExp()
{
    const PlayerValues& player = State<PlayerValues>();
    if (_expGauge)
        _expGauge->SetValue(player.MaxExp > 0 ? static_cast<float>(player.Exp / player.MaxExp) : 0);
}

void MainUI_TopInfoPopup::SpawnExpEffect(Name, double addExp)
{
    static const Name key = "MainUI_TopInfoPopup_FloatingText";
    if (!_levelTextEff || !_levelTextEffParent)
        return;
    if (auto* text = ObjectPoolManager::Instance()->CreateObject<FloatingText>(key, _levelTextEff.Get(), _levelTextEffParent.Get())) {
        text->Object().SetActive(true);
        text->SetInfo("+" + NumberUtils::ComputeNumberString(addExp, 1));
    }
}

void MainUI_TopInfoPopup::OnClickProfileBtn() {}
