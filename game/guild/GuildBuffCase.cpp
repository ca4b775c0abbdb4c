#include "data/GameConstantUtils.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SuccessMotion.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "growth/PaidReset.h"
#include "guild/GuildBuffUtils.h"
#include "guild/GuildPopup.h"
#include "guild/GuildUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"

// One of the guild's drums.
class GuildBuffSlot : public Component {
public:
    void SetInfo(const MetaGuildBuffInfo* next, Handler<const MetaGuildBuffInfo*> onActive, Handler<const MetaGuildBuffInfo*> onLevelUp);
    void ClickActive() { onClickActive(row); }
    void ClickLevelUp() { onClickLevelUp(row); }
    const MetaGuildBuffInfo* Row() const { return row; }
    void ShowPlaying(); // it has just begun
    void ShowRaised() { success->Play("+1"); }
    void OnFrame() override
    {
        if (row && activeButton->IsRefusing() && !GuildBuffUtils::IsMaxTimeGuildBuff(row->id)) // so much has run off meanwhile
            activeButton->SetRefusing(false);
    }
    FIELDS(Component, ground, success, buffSprite, buffNameText, buffLevelText, buffDescText, buffRemainTimeGbj, buffRemainTimer, levelUpButton,
        levelUpPriceDispaly, activeButton, activePriceDisplay, activeTimeText)
    OPERATIONS(GuildBuffSlot, Component, ClickActive, ClickLevelUp)

private:
    const MetaGuildBuffInfo* row = nullptr;
    Handler<const MetaGuildBuffInfo*> onClickActive, onClickLevelUp;
    Needed<Image> ground;
    Needed<SuccessMotion> success;
    Tween swinging;
    Needed<SpriteChanger> buffSprite;
    Needed<Label> buffNameText, buffLevelText, buffDescText, activeTimeText;
    Needed<GameObject> buffRemainTimeGbj;
    Needed<UIButton> levelUpButton, activeButton;
    Needed<RemainTimer> buffRemainTimer;
    Needed<PriceDisplay> levelUpPriceDispaly, activePriceDisplay;
};
COMPONENT(GuildBuffSlot)

static constexpr Color32 grounds[] = { { 0x2F, 0x6F, 0xA8 }, { 0x8A, 0x3B, 0x2E }, { 0x2E, 0x6B, 0x52 }, { 0x8A, 0x6A, 0x22 } }; // blue, red, green, gold

void GuildBuffSlot::SetInfo(const MetaGuildBuffInfo* next, Handler<const MetaGuildBuffInfo*> onActive, Handler<const MetaGuildBuffInfo*> onLevelUp)
{
    row = next;
    onClickActive = std::move(onActive);
    onClickLevelUp = std::move(onLevelUp);
    const DateTime end = GuildBuffUtils::GetBuffEndDateTime(row->id);
    const bool isPlaying = end > GameUtils::GetTime();
    ground->color = grounds[static_cast<std::size_t>(row->id) % std::size(grounds)];
    buffSprite->ChangeSprite(row);
    buffNameText->SetText(Text(row->localId));
    buffLevelText->SetText(Format("Lv.{0}", GuildBuffUtils::GetBuffLevel(row->id)));
    buffDescText->SetText(Format(Text(row->descId), GuildBuffUtils::ComputeGuildBuffStatDisplayValue(*row)));
    buffRemainTimeGbj->SetActive(isPlaying);
    buffRemainTimer->SetInfo(end.ticks);
    levelUpButton->Object().SetActive(GuildUtils::IsGuildMaster());
    levelUpButton->SetRefusing(GuildBuffUtils::IsMaxLevel(*row));
    activeButton->SetRefusing(GuildBuffUtils::IsMaxTimeGuildBuff(row->id));
    levelUpPriceDispaly->SetInfo(ItemUtils::ITEM_ID_GUILD_BUFF_ENHANCE, 1);
    activeButton->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(makesStronger, GuildBuffUtils::CanPlay(*row));
    activePriceDisplay->SetInfo(row->priceId, row->priceAmount);
    const std::string time = TimerUtils::GetTimeString(TimeSpan::Seconds(row->durationSecond), TIME_TYPE::MORE_SIMPLE_TIME);
    activeTimeText->SetText(Format("{0} +{1}", Text(isPlaying ? "ui_playDrumOn" : "ui_playDrum"), time));
}

void GuildBuffSlot::ShowPlaying()
{
    constexpr float degrees = 8, seconds = 0.12f;
    success->Play();
    swinging.Kill();
    swinging = Tween::Start(Alive());
    for (const float angle : { degrees, -degrees, degrees, -degrees, 0.0f })
        swinging.Append(To::Rotation(buffSprite->Object(), angle, seconds, Ease::InOutSine));
}

class GuildBuffCase : public CaseInitializer {
public:
    void OnEnabled() override { EventUtils::Listen(Shown(), EventName::RefreshGuildBuff, { this, &GuildBuffCase::RefreshBuffSlots }); } // one has ended
    void Init(std::string) override { RefreshBuffSlots(); }
    void ClickReset();
    FIELDS(CaseInitializer, buffSlotGenerator, freePointsText, resetButton, resetPriceDispaly)
    OPERATIONS(GuildBuffCase, CaseInitializer, ClickReset)

private:
    void RefreshBuffSlots();
    void ClickActive(const MetaGuildBuffInfo* row);
    void ClickLevelUp(const MetaGuildBuffInfo* row)
    {
        if (GuildBuffUtils::IsMaxLevel(*row))
            ToastPopup::CreatePopup(LocalString::ThisIsMaxLevel).Forget();
        else
            LevelUp(row);
    }
    LifeTask LevelUp(const MetaGuildBuffInfo* row)
    {
        const int before = GuildBuffUtils::GetBuffLevel(row->id);
        if (areLevelsUnsure) { // the last one may have been raised, and only the answer was lost
            areLevelsUnsure = !co_await GuildBuffUtils::GetGuildBuffMasterInfo();
            RefreshBuffSlots();
            if (areLevelsUnsure || GuildBuffUtils::GetBuffLevel(row->id) != before)
                co_return;
        }
        areLevelsUnsure = !co_await GuildBuffUtils::AddGuildBuffMasterLevel(row->id);
        if (areLevelsUnsure)
            co_return;
        RefreshBuffSlots();
        if (GuildBuffSlot* slot = SlotOf(row))
            slot->ShowRaised();
    }
    GuildBuffSlot* SlotOf(const MetaGuildBuffInfo* row) const
    {
        for (const auto& slot : buffSlotGenerator->GetSlots())
            if (GuildBuffSlot* shown = slot->Get<GuildBuffSlot>(); shown && shown->Row() == row)
                return shown;
        return nullptr;
    }
    LifeTask Reset();

    bool areLevelsUnsure = false;
    Needed<SlotGenerator> buffSlotGenerator;
    Needed<Label> freePointsText;
    Needed<UIButton> resetButton;
    Needed<PriceDisplay> resetPriceDispaly;
};
COMPONENT(GuildBuffCase)
TAB_PAGE(GuildPages, GuildTab::GuildBuff, GuildBuffCase, "templates/guild/GuildBuffPage")

static bool HasLevels() { return GuildBuffUtils::ComputeGuildBuffLevel() > 0; }

void GuildBuffCase::RefreshBuffSlots()
{
    resetButton->Object().SetActive(GuildUtils::IsGuildMaster());
    resetButton->SetRefusing(!HasLevels());
    resetPriceDispaly->SetInfo(ItemUtils::ITEM_ID_DIA, GameConstantUtils::GuildConstantInfo().guildBuffResetPriceAmount);
    freePointsText->SetText(Format(Text("ui_freePoints"), GuildUtils::ComputeGuildBuffEnhanceAmount()));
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
    if (!GuildBuffUtils::BuyGuildBuff(*row))
        return;
    RefreshBuffSlots();
    if (GuildBuffSlot* slot = SlotOf(row))
        slot->ShowPlaying();
}

void GuildBuffCase::ClickReset()
{
    AskForReset({ .question = "guildBuffResetDesc",
        .price = GameConstantUtils::GuildConstantInfo().guildBuffResetPriceAmount,
        .hasLevels = &HasLevels,
        .reset = [this] { Reset(); },
        .paysItself = true });
}
LifeTask GuildBuffCase::Reset()
{
    if (co_await GuildBuffUtils::ResetGuildBuffMasterLevel())
        RefreshBuffSlots();
}

// In the window of the other blessings: which of the guild's drums play, how long still, and the way to them.
class GuildDrumMark : public Component {
public:
    void SetInfo(const MetaGuildBuffInfo& row)
    {
        const bool isPlaying = GuildBuffUtils::IsGuildBuffActive(row.id);
        icon->SetPicture(row.imgPath);
        icon->color = isPlaying ? Color32{ 255, 255, 255, 255 } : Color32{ 0x50, 0x54, 0x58, 255 };
        time->Object().SetActive(isPlaying);
        time->SetInfo(GuildBuffUtils::GetBuffEndDateTime(row.id).ticks);
    }
    FIELDS(Component, icon, time)

private:
    Needed<Image> icon;
    Needed<RemainTimer> time;
};
COMPONENT(GuildDrumMark)

class GuildBuffSummary : public Component {
public:
    void Refresh();
    void OnClickOpen() { Open(); }
    void OnCreated() override
    {
        EventUtils::Listen(Alive(), EventName::RefreshContentLock, { this, &GuildBuffSummary::ShowOpen });
        ShowOpen();
    }
    void OnEnabled() override
    {
        EventUtils::Listen(Shown(), EventName::RefreshGuildBuff, { this, &GuildBuffSummary::Refresh });
        Refresh();
    }
    FIELDS(Component, countText, drums)
    OPERATIONS(GuildBuffSummary, Component, OnClickOpen)

private:
    LifeTask Open()
    {
        if (co_await GuildUtils::OpenGuildContents("GuildBuff"))
            PopupManager::Instance()->HidePopup(Object().GetInParents<CommonPopup>()); // else it would lie over a raid
    }
    void ShowOpen() { Object().SetActive(ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Guild")); }

    Needed<Label> countText;
    Needed<SlotGenerator> drums;
};
COMPONENT(GuildBuffSummary)

void GuildBuffSummary::Refresh()
{
    countText->SetText(Format(Text("guild_buff_active_count"), GuildBuffUtils::GuildBuffActiveCount(), MetaInfoManager::metaGuildBuffInfos.Count()));
    drums->Show<GuildDrumMark>(MetaInfoManager::metaGuildBuffInfos.Rows(), [](GuildDrumMark& mark, const MetaGuildBuffInfo* row) { mark.SetInfo(*row); });
}
