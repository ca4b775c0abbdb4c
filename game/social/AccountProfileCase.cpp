#include "social/AccountProfileCase.h"
#include "battle/StatKeyUtils.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SuccessMotion.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

COMPONENT(ProfileButton)
COMPONENT(ProfileOtherSlot)
COMPONENT(ProfileTitleSlot)
COMPONENT(AccountProfileCase)
using namespace ProfileUtils;

static std::string StatText(const MetaProfileInfo& row)
{
    return row.ownStat ? Text("ui_whileOwned") + ": " + StatKeyUtils::GetDescWithParam(row.ownStat, row.ownValue) : Text("no_own_effect");
}

void ProfileButton::SetInfo(const MetaProfileInfo& row)
{
    const bool isOwn = IsOwnProfile(row), isWorn = isOwn && IsEquipped(row), isReady = IsReady(row);
    wear->SetActive(isOwn && !isWorn);
    takeOff->SetActive(isWorn);
    claim->SetActive(isReady);
    notYet->SetActive(!isOwn && !isReady);
}

void ProfileOtherSlot::SetInfo(const MetaProfileInfo& info, bool isChosen, Handler<const MetaProfileInfo&> clicked)
{
    row = &info;
    onClick = std::move(clicked);
    const bool isOwn = IsOwnProfile(info);
    picture->ChangeSprite(info.imgPath);
    conditionText->SetText(isOwn ? "" : ConditionText(info));
    lockObject->SetActive(!IsConditionComplete(info));
    equippedObject->SetActive(isOwn && IsEquipped(info));
    redDotObject->SetActive(IsReady(info));
    chosenObject->SetActive(isChosen);
}

void ProfileTitleSlot::SetInfo(const MetaProfileInfo& info, Handler<const MetaProfileInfo&> clicked)
{
    row = &info;
    onClick = std::move(clicked);
    titleText->SetText(info.GetProfileLocalText_2());
    titleText->color.a = IsConditionComplete(info) ? 1 : 0.55f;
    conditionText->SetText(ConditionText(info));
    statText->SetText(StatText(info));
    redDotObject->SetActive(IsReady(info));
    readyObject->SetActive(IsReady(info));
    wornObject->SetActive(IsOwnProfile(info) && IsEquipped(info));
    button->SetInfo(info);
}

// --- the page ---------------------------------------------------------------------------------------------------------

void AccountProfileCase::OnCreated() { ownership->SetOnSetTab({ this, &AccountProfileCase::Fill }); }

void AccountProfileCase::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshProfile, { this, &AccountProfileCase::Refresh }); }

void AccountProfileCase::Init(std::string key)
{
    type = key == "ProfileFrame" ? ProfileType::Frame : key == "ProfileTitle" ? ProfileType::Title : ProfileType::Icon;
    ownership->Init({ .needFirstKeyInit = true });
}

void AccountProfileCase::Fill(const std::string& which)
{
    std::vector<const MetaProfileInfo*> rows;
    for (const MetaProfileInfo* row : FindProfileInfos(type))
        if (which == "All" || IsOwnProfile(*row) == (which == "Own"))
            rows.push_back(row);
    chosen = rows.empty() ? nullptr : rows.front();
    const auto place = [](const MetaProfileInfo& row) { return IsOwnProfile(row) ? IsEquipped(row) ? 0 : 2 : IsReady(row) ? 1 : 3; };
    shown.clear();
    for (int next = 0; next < 4; next++)
        std::ranges::copy_if(rows, std::back_inserter(shown), [&](const MetaProfileInfo* row) { return place(*row) == next; });
    emptyObject->SetActive(shown.empty());
    emptyText->SetText(Text(which == "NotOwn" ? "ui_ownAll" : "titles_empty")); // nobody is without a portrait and a frame
    Refresh();
    ScrollRectUtils::ScrollToStart(*slots);
}

void AccountProfileCase::Refresh()
{
    if (type == ProfileType::Title)
        slots->Show<ProfileTitleSlot>(
            shown, [this](ProfileTitleSlot& slot, const MetaProfileInfo* row) { slot.SetInfo(*row, { this, &AccountProfileCase::Use }); });
    else
        slots->Show<ProfileOtherSlot>(shown, [this](ProfileOtherSlot& slot, const MetaProfileInfo* row) {
            slot.SetInfo(*row, row == chosen, { this, &AccountProfileCase::Choose });
            slot.Get<TutorialEffectGenerator>()->SetLeads(makesStronger, IsReady(*row) && !IsReady(*chosen));
        });
    RefreshPanel();
}

void AccountProfileCase::RefreshPanel()
{
    if (!panel)
        return;
    panel->SetActive(chosen);
    if (!chosen)
        return;
    chosenPicture->ChangeSprite(chosen->imgPath);
    chosenName->SetText(Text(chosen->localId));
    chosenDesc->SetText(Text(chosen->descId));
    chosenStat->SetText(StatText(*chosen));
    chosenCondition->SetText(IsOwnProfile(*chosen) ? "" : ConditionText(*chosen));
    chosenButton->SetInfo(*chosen);
}

void AccountProfileCase::Choose(const MetaProfileInfo& row)
{
    chosen = &row;
    Refresh();
}
void AccountProfileCase::OnClickChosen() { Use(*chosen); }

void AccountProfileCase::Use(const MetaProfileInfo& row)
{
    if (IsOwnProfile(row))
        IsEquipped(row) ? UnEquippedProfile(row) : EquipProfile(row);
    else if (!IsConditionComplete(row))
        return ToastPopup::CreatePopup("titleNotCondition").Forget();
    else
        AddProfile(row, true);
    Refresh();
    if (type == ProfileType::Title && IsOwnProfile(row) && IsEquipped(row))
        slots->GetSlots()[static_cast<std::size_t>(std::ranges::find(shown, &row) - shown.begin())]->GetInChildren<SuccessMotion>()->Play();
}
