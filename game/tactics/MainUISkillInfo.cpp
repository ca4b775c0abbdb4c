#include "tactics/MainUISkillInfo.h"
#include "battle/PlayerController.h"
#include "battle/StageManager.h"
#include "battle/skills/ActiveSkillManager.h"
#include "displays/Presets.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UIToggle.h"
#include "framework/Windows.h"
#include "hud/MainUIButtonPopup.h"
#include "player/ContentsLockUtils.h"
#include "tactics/SkillUtils.h"
#include "tactics/TacticsPopup.h"
#include <algorithm>
#include <cmath>

COMPONENT(SkillEquipCoolTimeSlot)
COMPONENT(MainUISkillInfo)
COMPONENT(MainUIPresetInfo)

// --- a skill ----------------------------------------------------------------------------------------------------------

static constexpr const char* menu = "TacticsPopup"; // where skills are put into their places, those of the road's preset
static constexpr int nothingShown = 0, wordShown = -1;

void SkillEquipCoolTimeSlot::OnCreated()
{
    Get<UIButton>()->onClick.Add([this] { onClick(); });
}

void SkillEquipCoolTimeSlot::SetInfo(int place, int preset)
{
    row = SkillUtils.GetEquipMetaInfo(place, preset);
    const bool isOpen = SkillUtils.IsPlaceOpen(place),
               canFill = isOpen && preset == PlayerUtils::GetCurrentStagePresetId() && !MainUIButtonPopup::IsLocked(menu);
    icon->Object().SetActive(row || !isOpen || canFill);
    icon->SetPicture(row ? row->imgPath : Name(canFill ? "pictures/ui/plus" : "icon/padlock"));
    icon->color = row || canFill ? Color() : Color(0.56f, 0.6f, 0.62f);
    icon->Object().SetLocalScale(row ? Vec3{ 1, 1, 1 } : Vec3{ 0.5f, 0.5f, 1 });
    coolTimeImage->fillAmount = 0;
    coolTimeText->SetText("");
    shownTenths = nothingShown;
    ready->SetActive(false);
}

// One myth at a time: the next is refused until the last one's effect is over.
static bool IsLocked(const MetaSkillInfo& row)
{
    return row.rarityType == static_cast<int>(RarityType::Myth) && ActiveSkillManager::Instance()->IsMythSkillUseLock();
}

// After a defeat, or a victory, the next fight begins without anything that was asked for before.
static bool IsResting()
{
    const auto& hero = State<PlayerValues>().playerController;
    return StageManager::Instance()->IsOver() || !hero || hero->GetIsDeath();
}

void SkillEquipCoolTimeSlot::UpdateCoolTime()
{
    if (!row)
        return;
    const ActiveSkillManager& skills = *ActiveSkillManager::Instance();
    const float own = std::max(skills.GetRemainCoolTime(row->dataId), 0.0f), shared = std::max(skills.GetGlobalCoolTime(), 0.0f);
    const bool isLocked = IsLocked(*row);
    coolTimeImage->fillAmount = own > shared ? own / SkillUtils.GetCoolTime(row) : isLocked ? 1 : shared > 0 ? shared / skills.GetGlobalCoolTimeMax() : 0;
    ready->SetActive(own <= 0 && shared <= 0 && !isLocked && !IsResting());
    const auto& hero = State<PlayerValues>().playerController;
    const bool isQueued = PlayerUtils::ContainsReservedSkillInfo(row->id) || (hero && hero->WaitsWith(*row));
    const int tenths = isQueued ? wordShown : static_cast<int>(std::round(own * 10));
    if (std::exchange(shownTenths, tenths) != tenths)
        coolTimeText->SetText(tenths == wordShown ? Text("reserve") : tenths > 0 ? CacheText::GetCacheCoolTimeText(own) : "");
}

// --- all of them ------------------------------------------------------------------------------------------------------

void MainUISkillInfo::OnCreated()
{
    for (std::size_t place = 0; place < _slots.size(); place++)
        _slots[place]->onClick.Add([this, place] {
            if (const MetaSkillInfo* row = _slots[place]->Row())
                OnUseSkill(row);
            else
                OnClickEmpty(static_cast<int>(place));
        });
    _autoSkillToggle->Init(0, { this, &MainUISkillInfo::OnClickAutoHuntToggle });
}

void MainUISkillInfo::OnEnabled()
{
    for (const EventName changed :
        { EventName::RefreshStagePreset, EventName::RefreshStage, EventName::RefreshSkillEquip, EventName::RefreshContentLock, EventName::RefreshAutoHunt })
        EventUtils::Listen(Shown(), changed, { this, &MainUISkillInfo::Refresh });
    Refresh();
}

void MainUISkillInfo::Refresh()
{
    for (std::size_t place = 0; place < _slots.size(); place++)
        _slots[place]->SetInfo(static_cast<int>(place), PlayerUtils::GetCurrentPresetId());
    _autoSkillToggle->SetIsOn(State<PlayerValues>().IsAutoSkillOn);
}

void MainUISkillInfo::OnFrame()
{
    for (const auto& slot : _slots)
        slot->UpdateCoolTime();
}

void MainUISkillInfo::OnClickAutoHuntToggle(UIToggle& toggle) { PlayerUtils::SetAutoSkill(toggle.IsOn()); }

// What opens it, or where a skill is put there.
void MainUISkillInfo::OnClickEmpty(int place)
{
    if (!SkillUtils.IsPlaceOpen(place)) // opens later than the menu
        return ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(SkillUtils.Kind().placeLocks[static_cast<std::size_t>(place)])).Forget();
    if (refusesLocked(menu))
        return;
    if (PlayerUtils::GetCurrentPresetId() != PlayerUtils::GetCurrentStagePresetId())
        ToastPopup::CreatePopup("dont_change_preset_desc").Forget();
    else
        TacticsPopup::CreatePopup(EnumName(TacticsTab::Skill)).Forget();
}

// One that only waits for the others, or for one tapped just before, is cast as soon as it can be.
void MainUISkillInfo::OnUseSkill(const MetaSkillInfo* row)
{
    if (IsResting())
        return;
    PlayerController* hero = State<PlayerValues>().playerController.Get();
    const ActiveSkillManager& skills = *ActiveSkillManager::Instance();
    const bool isAnotherNext = (hero->useMetaSkillInfo && hero->useMetaSkillInfo != row) || !State<PlayerValues>()._reservedSkillInfos.empty();
    if (skills.GetRemainCoolTime(row->dataId) > 0)
        ToastPopup::CreatePopup("skillOnCoolTime").Forget();
    else if (IsLocked(*row))
        ToastPopup::CreatePopup("myth_activeSkill_coolTime").Forget();
    else if (!skills.IsExpirationSkillGlobalCoolTime() || isAnotherNext)
        PlayerUtils::AddReservedSkillInfo(row->id);
    else
        hero->OnClickSkill(row);
}

// --- presets ----------------------------------------------------------------------------------------------------------

void MainUIPresetInfo::OnCreated()
{
    constexpr void (MainUIPresetInfo::* steps[])() = { &MainUIPresetInfo::OnClickSkillPreset, &MainUIPresetInfo::OnClickContentsOptionPreset,
        &MainUIPresetInfo::OnClickPerkPreset };
    for (std::size_t i = 0; i < std::size(steps); i++)
        _presetButtonList[i]->onClick.Add([this, step = steps[i]] {
            (this->*step)();
            RefreshPresetTexts();
        });
}

void MainUIPresetInfo::OnEnabled()
{
    for (const EventName changed : { EventName::RefreshStagePreset, EventName::RefreshStage, EventName::RefreshContentLock })
        EventUtils::Listen(Shown(), changed, { this, &MainUIPresetInfo::RefreshPresetTexts });
    RefreshPresetTexts();
}

void MainUIPresetInfo::RefreshPresetTexts()
{
    for (const PresetKind kind : { PresetKind::Tactics, PresetKind::Options, PresetKind::Perks }) {
        const auto cell = static_cast<std::size_t>(kind);
        _presetButtonList[cell]->Object().SetActive(Presets::Next(kind) != Presets::Current(kind));
        _presetTextList[cell]->SetText(std::to_string(Presets::Current(kind)));
    }
    _challengeDimObject->SetActive(StageManager::Instance()->CurrentStageType() == StageManager::Type::Boss && PlayerUtils::IsStageChallengePresetOn());
}

void MainUIPresetInfo::OnClickSkillPreset() { Presets::ChooseNext(PresetKind::Tactics); }
void MainUIPresetInfo::OnClickContentsOptionPreset() { Presets::ChooseNext(PresetKind::Options); }
void MainUIPresetInfo::OnClickPerkPreset() { Presets::ChooseNext(PresetKind::Perks); }
