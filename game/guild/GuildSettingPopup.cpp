#include "guild/GuildSettingPopup.h"
#include "battle/StageUtils.h"
#include "data/GuildRules.h"
#include "displays/ItemDisplay.h"
#include "displays/ProfileDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "guild/GuildInfoPanel.h"
#include "guild/GuildPopup.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"
#include "player/ItemUtils.h"

POPUP(GuildSettingPopup)

Task<> GuildSettingPopup::CreatePopup()
{
    co_await GuildUtils::RefreshGuildWaitMemberInfos();
    co_await PopupManager::ShowPopup<GuildSettingPopup>();
}
void GuildSettingPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabGroup->SetOnSetTab({ this, &GuildSettingPopup::OnClickTab });
    tabGroup->SetCallbackDisableTab([](const std::string& key) { ToastPopup::CreatePopup(key == "Flag" ? "guild_flag_lock" : "guild_shape_lock").Forget(); });
}
static bool IsAlone() { return GuildUtils::MyGuildInfo() && GuildUtils::MyGuildInfo()->member_count <= 1; }

void GuildSettingPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, { this, &GuildSettingPopup::ShowWhoMayDisband });
}
void GuildSettingPopup::ShowWhoMayDisband() { guildDestroyBtn->SetRefusing(!GuildUtils::IsGuildMaster() || !IsAlone()); }

void GuildSettingPopup::SetInfo()
{
    for (const char* key : { "Flag", "Shape" })
        tabGroup->SetDisableKey(key, !GuildUtils::IsGuildMaster());
    ShowWhoMayDisband();
    tabGroup->Init({ .needFirstKeyInit = true });
}
void GuildSettingPopup::OnClickTab(const std::string& key)
{
    guildBuffEnhanceItemDisplay->Object().SetActive(GuildUtils::IsGuildMaster());
    guildBuffEnhanceItemDisplay->SetInfo(ItemUtils::ITEM_ID_GUILD_BUFF_ENHANCE);
    pages->SetCase(key);
}
void GuildSettingPopup::OnClickGuildDestroyBtn()
{
    if (!GuildUtils::IsGuildMaster())
        return ToastPopup::CreatePopup("guild_destroy_lock").Forget();
    if (!IsAlone())
        return ToastPopup::CreatePopup("ERROR_GUILD_DESTROY_MEMBER_REMAIN").Forget();
    GuildUtils::Ask({ .question = "askGuildDestroy", .done = "guildDestroySuccess", .isWarning = true, .isFarewell = true },
        [](const BigInteger& uid, const OnReply& onReply) { return NetworkAPI::GuildDestroy(uid, onReply); });
}

// --- who wants to join -----------------------------------------------------------------------------------------------

class GuildAppSlot : public Component {
public:
    void SetInfo(const ServerGuildWaitMemberInfo& request, Handler<> onAccept, Handler<> onReject)
    {
        onClickAccept = std::move(onAccept);
        onClickReject = std::move(onReject);
        profileDisplay->SetInfo(request.equipFrameId, request.equipIconId);
        nameText->SetText(Label::Plain(request.nickname));
        stageText->SetText(StageUtils::GetStageMoveString(request.currentHighLevel));
        lastSaveTimeText->SetText(GuildUtils::GetLastSaveTimeString(request.lastSaveTime));
        const ServerGuildInfo* guild = GuildUtils::MyGuildInfo();
        acceptButton->SetRefusing(guild && guild->member_count >= GuildRules::ComputeMaxMembers(guild->guild_exp));
    }
    void OnClickAccept() { onClickAccept(); }
    void OnClickReject() { onClickReject(); }
    FIELDS(Component, profileDisplay, nameText, stageText, lastSaveTimeText, acceptButton)
    OPERATIONS(GuildAppSlot, Component, OnClickAccept, OnClickReject)

private:
    Handler<> onClickAccept, onClickReject;
    Needed<ProfileDisplay> profileDisplay;
    Needed<Label> nameText, stageText, lastSaveTimeText;
    Needed<UIButton> acceptButton;
};
COMPONENT(GuildAppSlot)

class GuildAppCase : public CaseInitializer {
public:
    void Init(std::string) override
    {
        joinTabs->InitAt(JoinKey());
        Refresh();
        Reload();
    }
    void OnCreated() override { joinTabs->SetOnSetTab({ this, &GuildAppCase::OnChangeJoinOption }); }
    void OnEnabled() override { EventUtils::Listen(Shown(), EventName::RefreshGuildInfo, { this, &GuildAppCase::Refresh }); }
    FIELDS(CaseInitializer, joinTabs, applicants, emptyObject)

private:
    static const char* JoinKey() { return GuildUtils::MyGuildInfo() && !GuildUtils::MyGuildInfo()->is_auto_join ? "ConfirmJoin" : "FreeJoin"; }
    void Refresh();
    LifeTask Reload()
    {
        isKnown = co_await GuildUtils::RefreshGuildWaitMemberInfos();
        Refresh();
    }
    void OnChangeJoinOption(const std::string& key);

    Needed<UITabGroupBase> joinTabs;
    Needed<LongList> applicants;
    Needed<GameObject> emptyObject;
    bool isKnown = false; // the server has told
};
COMPONENT(GuildAppCase)

void GuildAppCase::Refresh()
{
    joinTabs->SetTab(JoinKey(), { .isForceRefresh = true, .isNotify = false });
    const auto& requests = State<GuildState>().myGuildWaitMemberInfos;
    emptyObject->SetActive(requests.empty() && isKnown);
    applicants->Show<GuildAppSlot>(requests, [this](GuildAppSlot& slot, const ServerGuildWaitMemberInfo& request) {
        const auto answer = [this, request](bool isAccepted) {
            GuildUtils::Ask(
                {},
                [request, isAccepted](const BigInteger& uid, const OnReply& onReply) {
                    return isAccepted ? NetworkAPI::GuildMemberAcceptSubmit(uid, request.playerId, request.nickname, onReply)
                                      : NetworkAPI::GuildMemberRejectSubmit(uid, request.playerId, onReply);
                },
                [this] { Reload(); });
        };
        slot.SetInfo(request, [answer] { answer(true); }, [answer] { answer(false); });
    });
}

// The choice stands as it was until the server has agreed.
void GuildAppCase::OnChangeJoinOption(const std::string& key)
{
    const ServerGuildInfo* guild = GuildUtils::MyGuildInfo();
    const bool isFree = key == "FreeJoin";
    if (!guild || guild->is_auto_join == isFree)
        return;
    joinTabs->SetTab(JoinKey(), { .isForceRefresh = true, .isNotify = false });
    if (!GuildUtils::IsGuildMaster())
        return ToastPopup::CreatePopup("guild_join_type_lock").Forget();
    GuildUtils::Ask(
        { isFree ? "guildJoinConditionFreeChange" : "guildJoinConditionAcceptChange" },
        [isFree](const BigInteger& uid, const OnReply& onReply) { return NetworkAPI::ChangeGuildJoinCondition(uid, isFree, onReply); },
        [this] { Reload(); }); // whoever waited may be in by now
}

// --- the emblem ------------------------------------------------------------------------------------------------------

// A flag or a sign as the guild's emblem would look with it.
class GuildFlagSlot : public Component {
public:
    void SetInfo(const MetaGuildFlagInfo& row, int flagId, int shapeId, bool isChosen, Handler<> onClick)
    {
        const ServerGuildInfo* guild = GuildUtils::MyGuildInfo();
        onClickSlot = std::move(onClick);
        guildStick->SetInfo(flagId, shapeId);
        hideObject->SetActive(GuildUtils::IsGuildFlagForSale(row));
        equippedObject->SetActive(guild && row.id == (row.flagType == FlagType::Flag ? guild->flag_id : guild->shape_id));
        focusObject->SetActive(isChosen);
    }
    void ClickSlot() { onClickSlot(); }
    FIELDS(Component, guildStick, hideObject, equippedObject, focusObject)
    OPERATIONS(GuildFlagSlot, Component, ClickSlot)

private:
    Handler<> onClickSlot;
    Needed<GuildStick> guildStick;
    Needed<GameObject> hideObject, equippedObject, focusObject;
};
COMPONENT(GuildFlagSlot)

// All flags, or all signs.
class GuildFlagCase : public CaseInitializer {
public:
    void Init(std::string) override
    {
        selectedFlagInfo = GuildUtils::FindGuildFlagInfo(WornId(flagType), flagType);
        Refresh();
        Load();
    }
    void ClickBuyButton();
    void ClickEquipButton() { Equip(); }
    FIELDS(CaseInitializer, flagType, flagSlotGenerator, guildStick, nameText, switchBuyEquip, priceDisplay)
    OPERATIONS(GuildFlagCase, CaseInitializer, ClickBuyButton, ClickEquipButton)

private:
    static int WornId(FlagType type)
    {
        const ServerGuildInfo* guild = GuildUtils::MyGuildInfo();
        return !guild ? -1 : type == FlagType::Flag ? guild->flag_id : guild->shape_id;
    }
    int ShownId(FlagType type) const { return type == flagType && selectedFlagInfo ? selectedFlagInfo->id : WornId(type); }
    void Refresh();
    LifeTask Load()
    {
        if (co_await GuildUtils::RefreshGuildFlagInfos())
            Refresh();
    }
    LifeTask Buy(const MetaGuildFlagInfo* row);
    LifeTask Equip()
    {
        const bool isOwn = selectedFlagInfo && GuildUtils::IsOwnGuildFlag(*selectedFlagInfo);
        if (isOwn && co_await GuildUtils::SetGuildFlagInfo(ShownId(FlagType::Flag), ShownId(FlagType::Shape)))
            Refresh();
    }

    FlagType flagType{};
    const MetaGuildFlagInfo* selectedFlagInfo = nullptr;
    Needed<SlotGenerator> flagSlotGenerator;
    Needed<GuildStick> guildStick;
    Needed<Label> nameText;
    Needed<SwitchComponent> switchBuyEquip;
    Needed<PriceDisplay> priceDisplay;
};
COMPONENT(GuildFlagCase)

void GuildFlagCase::Refresh()
{
    if (!selectedFlagInfo)
        return;
    std::vector<const MetaGuildFlagInfo*> rows;
    for (const MetaGuildFlagInfo* row : MetaInfoManager::metaGuildFlagInfos)
        if (row->flagType == flagType)
            rows.push_back(row);
    flagSlotGenerator->Show<GuildFlagSlot>(rows, [this](GuildFlagSlot& slot, const MetaGuildFlagInfo* row) {
        const bool isFlag = flagType == FlagType::Flag;
        slot.SetInfo(*row, isFlag ? row->id : WornId(FlagType::Flag), isFlag ? WornId(FlagType::Shape) : row->id, row == selectedFlagInfo, [this, row] {
            selectedFlagInfo = row;
            Refresh();
            if (!State<GuildState>().guildFlagInfos) // the connection may be back
                Load();
        });
    });
    guildStick->SetInfo(ShownId(FlagType::Flag), ShownId(FlagType::Shape));
    nameText->SetText(Text(selectedFlagInfo->localId));
    const bool isForSale = GuildUtils::IsGuildFlagForSale(*selectedFlagInfo), isOwn = GuildUtils::IsOwnGuildFlag(*selectedFlagInfo);
    const bool isWorn = selectedFlagInfo->id == WornId(flagType);
    switchBuyEquip->SetCase(isForSale ? "NotBuy" : isWorn ? "Equip" : isOwn ? "NotEquip" : "Unknown");
    priceDisplay->SetInfo(selectedFlagInfo->priceId, selectedFlagInfo->priceAmount);
}

void GuildFlagCase::ClickBuyButton()
{
    if (!selectedFlagInfo || !GuildUtils::IsGuildFlagForSale(*selectedFlagInfo))
        return;
    if (ItemUtils::HasItem(selectedFlagInfo->priceId, selectedFlagInfo->priceAmount))
        Buy(selectedFlagInfo);
    else
        ToastPopupWithImage::CreatePopupWithLackMsg(selectedFlagInfo->priceId).Forget();
}
LifeTask GuildFlagCase::Buy(const MetaGuildFlagInfo* row)
{
    if (co_await GuildUtils::BuyFlag(row))
        Refresh();
}
