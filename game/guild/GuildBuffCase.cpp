#include "data/GameConstantUtils.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "guild/GuildBuffUtils.h"
#include "guild/GuildPopup.h"
#include "guild/GuildUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemDisplay.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "player/ToastPopupWithImage.h"

static constexpr const char* diamonds = "item_dia"; // reset the levels

// One of the guild's drums.
class GuildBuffSlot : public Component {
public:
    void SetInfo(const MetaGuildBuffInfo* next, Handler<const MetaGuildBuffInfo*> onActive, Handler<const MetaGuildBuffInfo*> onLevelUp);
    void ClickActive() { onClickActive(row); }
    void ClickLevelUp() { onClickLevelUp(row); }
    FIELDS(Component, buffSprite, buffNameText, buffLevelText, buffDescText, buffRemainTimeGbj, buffRemainTimer, levelUpButton, levelUpPriceDispaly, activePriceDisplay, activeTimeText)
    OPERATIONS(GuildBuffSlot, Component, ClickActive, ClickLevelUp)

private:
    const MetaGuildBuffInfo* row = nullptr;
    Handler<const MetaGuildBuffInfo*> onClickActive, onClickLevelUp;
    Needed<SpriteChanger> buffSprite;
    Needed<Label> buffNameText, buffLevelText, buffDescText, activeTimeText;
    Needed<GameObject> buffRemainTimeGbj, levelUpButton;
    Needed<RemainTimer> buffRemainTimer;
    Needed<PriceDisplay> levelUpPriceDispaly, activePriceDisplay;
};
COMPONENT(GuildBuffSlot)

void GuildBuffSlot::SetInfo(const MetaGuildBuffInfo* next, Handler<const MetaGuildBuffInfo*> onActive, Handler<const MetaGuildBuffInfo*> onLevelUp)
{
    row = next;
    onClickActive = std::move(onActive);
    onClickLevelUp = std::move(onLevelUp);
    const DateTime end = GuildBuffUtils::GetBuffEndDateTime(row->id);
    const bool isPlaying = end > GameUtils::GetTime();
    buffSprite->ChangeSprite(row);
    buffNameText->SetText(LocalUtils::GetLocalText(row->localId.Text()));
    buffLevelText->SetText(Format("Lv.{0}", GuildBuffUtils::GetBuffLevel(row->id)));
    buffDescText->SetText(Format(LocalUtils::GetLocalText(row->descId.Text()), GuildBuffUtils::ComputeGuildBuffStatDisplayValue(*row)));
    buffRemainTimeGbj->SetActive(isPlaying);
    buffRemainTimer->SetInfo(end.ticks);
    levelUpButton->SetActive(GuildUtils::IsGuildMaster());
    levelUpPriceDispaly->SetInfo(ItemUtils::ITEM_ID_GUILD_BUFF_ENHANCE, 1);
    activePriceDisplay->SetInfo(row->priceId, row->priceAmount);
    activeTimeText->SetText(Format("{0} +{1}", LocalUtils::GetLocalText(isPlaying ? "ui_playDrumOn" : "ui_playDrum"), TimerUtils::GetTimeString(TimeSpan::Seconds(row->durationSecond), TIME_TYPE::SIMPLE_TIME)));
}

class GuildBuffCase : public CaseInitializer {
public:
    void Init(std::string) override { RefreshBuffSlots(); }
    void ClickReset();
    FIELDS(CaseInitializer, buffSlotGenerator, freePointsText, resetButton, resetPriceDispaly)
    OPERATIONS(GuildBuffCase, CaseInitializer, ClickReset)

private:
    void RefreshBuffSlots();
    void ClickActive(const MetaGuildBuffInfo* row);
    void ClickLevelUp(const MetaGuildBuffInfo* row) { LevelUp(row->id); }
    LifeTask LevelUp(int buffId)
    {
        if (co_await GuildBuffUtils::AddGuildBuffMasterLevel(buffId))
            RefreshBuffSlots();
    }
    LifeTask Reset(double price);

    Needed<SlotGenerator> buffSlotGenerator;
    Needed<Label> freePointsText;
    Needed<GameObject> resetButton;
    Needed<PriceDisplay> resetPriceDispaly;
};
COMPONENT(GuildBuffCase)
TAB_PAGE(GuildPages, GuildTab::GuildBuff, GuildBuffCase, "templates/guild/GuildBuffPage")

void GuildBuffCase::RefreshBuffSlots()
{
    resetButton->SetActive(GuildUtils::IsGuildMaster());
    resetPriceDispaly->SetInfo(diamonds, GameConstantUtils::GuildConstantInfo().guildBuffResetPriceAmount);
    freePointsText->SetText(Format(LocalUtils::GetLocalText("ui_freePoints"), GuildUtils::ComputeGuildBuffEnhanceAmount()));
    buffSlotGenerator->Show<GuildBuffSlot>(MetaInfoManager::metaGuildBuffInfos.Rows(), [this](GuildBuffSlot& slot, const MetaGuildBuffInfo* row) {
        slot.SetInfo(row, { this, &GuildBuffCase::ClickActive }, { this, &GuildBuffCase::ClickLevelUp });
    });
}

void GuildBuffCase::ClickActive(const MetaGuildBuffInfo* row)
{
    if (GuildBuffUtils::IsMaxTimeGuildBuff(row->id))
        return ToastPopup::CreatePopup("guildBuffMaxTime").Forget();
    if (!ItemUtils::HasItem(row->priceId, row->priceAmount))
        return ToastPopupWithImage::CreatePopupWithLackMsg(row->priceId).Forget();
    ItemUtils::AddItemWithEvent(row->priceId, -row->priceAmount);
    GuildBuffUtils::SetGuildBuffInfo(*row);
    RefreshBuffSlots();
}

void GuildBuffCase::ClickReset()
{
    const double price = GameConstantUtils::GuildConstantInfo().guildBuffResetPriceAmount;
    if (!ItemUtils::HasItem(diamonds, price))
        return ToastPopupWithImage::CreatePopupWithLackMsg(diamonds).Forget();
    YNPopup::CreatePopup(Format(LocalUtils::GetLocalText("guildBuffResetDesc"), ItemUtils::GetItemName(diamonds), price), [this, price] { Reset(price); }).Forget();
}
LifeTask GuildBuffCase::Reset(double price)
{
    if (!co_await GuildBuffUtils::ResetGuildBuffMasterLevel())
        co_return;
    ItemUtils::AddItemWithEvent(diamonds, -price);
    ServerSaveUtils::UpdateServerInfos("GuildBuffReset");
    RefreshBuffSlots();
}

// In the window of the other blessings: which of the guild's drums play, and the way to them.
class GuildBuffSummary : public Component {
public:
    void Refresh();
    void OnClickOpen()
    {
        if (GuildUtils::IsMyGuildExist())
            GuildPopup::CreatePopup("GuildBuff").Forget();
        else
            GuildUtils::OpenGuildContents().Forget();
    }
    void OnCreated() override { Object().SetActive(ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Guild")); }
    void OnEnabled() override
    {
        EventUtils::Listen(Shown(), EventName::RefreshGuildBuff, { this, &GuildBuffSummary::Refresh });
        Refresh();
    }
    FIELDS(Component, countText, effectText)
    OPERATIONS(GuildBuffSummary, Component, OnClickOpen)

private:
    Needed<Label> countText, effectText;
};
COMPONENT(GuildBuffSummary)

void GuildBuffSummary::Refresh()
{
    std::string effects;
    for (const MetaGuildBuffInfo* row : MetaInfoManager::metaGuildBuffInfos)
        if (GuildBuffUtils::IsGuildBuffActive(row->id))
            effects += (effects.empty() ? "" : ", ") + Format(LocalUtils::GetLocalText(row->descId.Text()), GuildBuffUtils::ComputeGuildBuffStatDisplayValue(*row));
    countText->SetText(Format(LocalUtils::GetLocalText("guild_buff_active_count"), GuildBuffUtils::GuildBuffActiveCount(), MetaInfoManager::metaGuildBuffInfos.Count()));
    effectText->SetText(effects);
}
