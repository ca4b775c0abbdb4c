#include "shop/SpecialShopUtils.h"
#include "battle/StageManager.h"
#include "data/ShopTables.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "equipment/ArtifactUtils.h"
#include "equipment/EquipUtils.h"
#include "equipment/EquipmentPopup.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RandomUtils.h"
#include "framework/SaveUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/PromotionUtils.h"
#include "hud/MainUI_LeftMenuPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include "quests/GuideQuestUtils.h"
#include "shop/ShopInfo.h"
#include "shop/ShopUtils.h"
#include "shop/SpecialShopPopup.h"
#include "shop/Store.h"
#include "start/LoadingLayer.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsPopup.h"
#include <algorithm>
#include <set>

using enum SpecialShopCondition;
using OfferRow = MetaSpecialShopInfo;

static const Fill pending{ checkFirstAcquisitionShop, &SpecialShopUtils::CheckFirstAcquisitionShop };
static const LevelUpSteps::Fill levelUp{ LevelUpStep::SpecialShop, +[] { SpecialShopUtils::CheckConditionInfo(ReachCharLevel); } };
static const LoadSteps::Fill loaded{ LoadStep::ShopConditions,
    +[]() -> Task<> {
        SpecialShopUtils::CheckAllCondition();
        co_return;
    } };

// --- what must be reached ---------------------------------------------------------------------------------------------

namespace {
int NumberOf(const OfferRow& row)
{
    int number = 0;
    return ReadNumber(row.value, number) ? number : 0;
}

bool IsOwned(const OfferRow& row)
{
    const Name piece = row.value;
    const MetaEquipmentInfo* equipment = EquipUtils::FindEquipmentInfo(piece);
    bool isOwned = equipment && EquipUtils::IsOwnEquipment(*equipment);
    TacticsKinds::ForEach([&](TacticsType, auto kind) {
        const MetaTacticsInfo* found = kind()->FindMetaInfo(piece);
        isOwned |= found && kind()->IsOwn(found->id);
    });
    const MetaSteleInfo* stele = SteleUtils.FindMetaInfo(piece);
    return isOwned || (stele && SteleUtils.IsOwn(stele->id));
}

bool IsDungeonReached(const OfferRow& row)
{
    const MetaContentsInfo* dungeon = ContentsUtils::FindAskedMetaInfo(row.conditionKey.Text());
    return dungeon && ContentsUtils::GetContentsStage(dungeon->id) > NumberOf(row);
}

bool IsQuestReceived(const OfferRow& row) { return GuideQuestUtils::IsReceivedGuideQuest(NumberOf(row)); }
bool IsStageReached(const OfferRow& row) { return PlayerUtils::CurrServerInfo()->currentStageLevel >= NumberOf(row); }
bool IsJumpOpen(const OfferRow& row) // for accounts made since it was thought of
{
    const auto& account = UserUtils::AccountInfo();
    return account && account->create_date.Date() >= DateTime::Of(2026, 4, 27) && IsQuestReceived(row);
}

struct Condition {
    bool (*isMet)(const OfferRow& row) = nullptr; // null: by chance; its value is the percentage that fails
    bool isAlwaysWatched = true;                  // else only when the game comes to it
    bool opensOne = false;                        // at a time
};
const Condition& ConditionOf(SpecialShopCondition condition)
{
    static constexpr auto never = +[](const OfferRow&) { return false; };
    static const std::array<Condition, enumCount<SpecialShopCondition>> all = [] {
        std::array<Condition, enumCount<SpecialShopCondition>> all;
        const auto set = [&](std::initializer_list<SpecialShopCondition> places, Condition condition) {
            for (const SpecialShopCondition place : places)
                all[static_cast<std::size_t>(place)] = condition;
        };
        set({ None, BuyProduct }, { never });
        set({ ReachCharLevel }, { +[](const OfferRow& row) { return PlayerUtils::ComputeLevel() >= NumberOf(row); } });
        set({ ReachPromotionLevel }, { +[](const OfferRow& row) { return PromotionUtils::GetMaxPromotionId() >= NumberOf(row); } });
        set({ OnFirstActiveSkillAcquired, OnFirstPassiveSkillAcquired, OnFirstPetAcquired, OnFirstEquipmentAcquired, OnFirstSteleAcquired }, { &IsOwned });
        set({ ReachArtifactSummonLevel }, { +[](const OfferRow& row) { return ArtifactUtils::ComputeCurrentMakeLevel() >= NumberOf(row); } });
        for (const auto& [name, condition] : EnumValues<SpecialShopCondition>())
            if (name.starts_with("ReachDungeon"))
                set({ condition }, { &IsDungeonReached, condition <= ReachDungeon5Level });
        set({ ReachDungeonTowerLevel }, { +[](const OfferRow& row) { return ContentsTowerUtils::GetClearFloor(ContentsTowerType::Normal) > NumberOf(row); } });
        set({ GuideQusetOpen_Tutorial, GuideQusetOpen }, { &IsQuestReceived }), set({ GuideQusetOpen_JumpProduct }, { &IsJumpOpen });
        set({ OnPopupCloseChance_Alchemy, OnPopupCloseChance_Origin }, { &IsStageReached, false });
        set({ OnPopupCloseChance_Costume }, { nullptr, true, true });
        set({ OnPopupCloseChance_ActiveSkill, OnPopupCloseChance_Equipment, OnPopupCloseChance_PassiveSkill, OnPopupCloseChance_Blood, OnPopupCloseChance_Pet,
                OnPopupCloseChance_Neidan, OnPopupCloseChance_Spirit, OnPopupCloseChance_Stele },
            { nullptr, false });
        return all;
    }();
    return all[static_cast<std::size_t>(condition)];
}

struct NewOffers {
    std::set<int> shopTypes; // in which one waits to be shown
};

// --- how an offer stands ----------------------------------------------------------------------------------------------

bool IsShowable(const MetaProductInfo* product) { return product && ShopUtils::IsClearStageProduct(product) && ShopUtils::IsBoughtRequiredProdctKey(product); }

std::vector<const OfferRow*> RowsOf(SpecialShopCondition condition)
{
    std::vector<const OfferRow*> rows;
    for (const OfferRow* row : MetaInfoManager::metaSpecialShopInfos)
        if (row->conditionKey.Text() == EnumName(condition) && IsShowable(ShopUtils::FindMetaProductInfo(row->productKeys)))
            rows.push_back(row);
    return rows;
}

// Paid for in one of both ways, it is over.
bool IsLeft(const OfferRow& row)
{
    const bool isPaidWithCash = !row.cashProductKeys.empty() && (ShopUtils::IsBuyProductKey(row.cashProductKeys) || Store::IsUnderWay(row.cashProductKeys));
    return !isPaidWithCash && ShopUtils::IsRemainBuyCount(ShopUtils::FindMetaProductInfo(row.productKeys));
}

DateTime EndOf(const SpecialShopInfo& record)
{
    constexpr int startHours = 12, usualDays = 3;
    return record.open_special_shop_time.Get()
         + (record.shop_type == SpecialShopUtils::SHOP_TYPE_START ? TimeSpan{ startHours * TimeSpan::hour } : TimeSpan::Days(usualDays));
}

void Open(const OfferRow& row, SpecialShopCondition condition)
{
    SpecialShopInfo& record = SpecialShopInfoManager::Instance()->FindOrAdd(static_cast<int>(condition), row.conditionValue);
    record.open_special_shop_time = GameUtils::GetTime();
    record.is_again_popup = row.popupAgainIfNotBuy;
    record.shop_type = row.specialShopType;
    State<NewOffers>().shopTypes.insert(record.shop_type);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshContentLock);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshSpecialShop);
}

const SpecialShopInfo* FindRecord(const OfferRow& row, SpecialShopCondition condition)
{
    return SpecialShopInfoManager::Instance()->Find(static_cast<int>(condition), row.conditionValue);
}

bool IsDueAgain(const OfferRow& row, const SpecialShopInfo& record)
{
    const DateTime now = GameUtils::GetTime(), end = EndOf(record);
    return (row.popupAgainIfNotBuy || record.is_again_popup) && IsLeft(row) && now > end && now >= end.AddDays(row.popupAgainDay);
}
void BringBack(SpecialShopCondition condition)
{
    for (const OfferRow* row : RowsOf(condition))
        if (const SpecialShopInfo* record = FindRecord(*row, condition); record && IsDueAgain(*row, *record))
            Open(*row, condition);
}
}

void SpecialShopUtils::CheckConditionInfo(SpecialShopCondition condition)
{
    BringBack(condition);
    const Condition& rule = ConditionOf(condition);
    const bool isChanceFree = State<NewOffers>().shopTypes.empty();
    const float chance = rule.isMet ? 0 : RandomUtils::Value();
    for (const OfferRow* row : RowsOf(condition)) {
        if (FindRecord(*row, condition) || (rule.isMet ? !rule.isMet(*row) : !isChanceFree || chance < static_cast<float>(NumberOf(*row)) * 0.01f))
            continue;
        Open(*row, condition);
        if (rule.opensOne)
            return;
    }
}

void SpecialShopUtils::CheckAllCondition()
{
    for (int place = 1; place < enumCount<SpecialShopCondition>; place++) {
        const auto condition = static_cast<SpecialShopCondition>(place);
        ConditionOf(condition).isAlwaysWatched ? CheckConditionInfo(condition) : BringBack(condition);
    }
}

void SpecialShopUtils::CheckConditionBuyProduct(Name productKey)
{
    for (const OfferRow* row : RowsOf(BuyProduct))
        if (row->value == productKey.Text() && !FindRecord(*row, BuyProduct))
            return Open(*row, BuyProduct);
}

void SpecialShopUtils::CheckConditionContentsInfo(Name contentsId)
{
    if (contentsId == "dungeon_tower")
        return CheckConditionInfo(ReachDungeonTowerLevel);
    for (const auto& [name, condition] : EnumValues<SpecialShopCondition>())
        if (const MetaContentsInfo* dungeon = ContentsUtils::FindAskedMetaInfo(std::string(name)); dungeon && dungeon->dataId == contentsId)
            CheckConditionInfo(condition);
}

void SpecialShopUtils::CheckConditionPopupCloseChance()
{
    const PopupManager& popups = *PopupManager::Instance();
    if (popups.IsOnPopup<CharacterTrainingPopup>())
        switch (popups.FindPopup<CharacterTrainingPopup>()->CurrentTrainingType()) {
        case CharacterTrainingType::Blood: CheckConditionInfo(OnPopupCloseChance_Blood); break;
        case CharacterTrainingType::Neidan: CheckConditionInfo(OnPopupCloseChance_Neidan); break;
        case CharacterTrainingType::Alchemy: CheckConditionInfo(OnPopupCloseChance_Alchemy); break;
        case CharacterTrainingType::Origins: CheckConditionInfo(OnPopupCloseChance_Origin); break;
        case CharacterTrainingType::Spirit: CheckConditionInfo(OnPopupCloseChance_Spirit); break;
        default: break;
        }
    if (popups.IsOnPopup<EquipmentPopup>() && popups.FindPopup<EquipmentPopup>()->GetCurrentTabType() != EquipmentPopup::CASE_KEY_ARTIFACT)
        CheckConditionInfo(OnPopupCloseChance_Equipment);
    if (popups.IsOnPopup<TacticsPopup>())
        switch (EnumFromName<TacticsTab>(popups.FindPopup<TacticsPopup>()->GetCategoryKey()).value_or(TacticsTab::Guardian)) {
        case TacticsTab::Skill: CheckConditionInfo(OnPopupCloseChance_ActiveSkill); break;
        case TacticsTab::PassiveSkill: CheckConditionInfo(OnPopupCloseChance_PassiveSkill); break;
        case TacticsTab::Pet: CheckConditionInfo(OnPopupCloseChance_Pet); break;
        case TacticsTab::Costume: CheckConditionInfo(OnPopupCloseChance_Costume); break;
        case TacticsTab::Stele: CheckConditionInfo(OnPopupCloseChance_Stele); break;
        default: break;
        }
}

// --- showing them -----------------------------------------------------------------------------------------------------

bool SpecialShopUtils::IsShowOpenInfo(const Offer& offer) { return IsShowable(offer.product) && IsLeft(*offer.row) && GameUtils::GetTime() <= offer.endTime; }

std::vector<SpecialShopUtils::Offer> SpecialShopUtils::GetActivateSpecialShopInfos(int shopType)
{
    std::vector<Offer> open;
    for (const OfferRow* row : MetaInfoManager::metaSpecialShopInfos) {
        const auto condition = EnumFromName<SpecialShopCondition>(row->conditionKey.Text());
        const SpecialShopInfo* record = condition ? SpecialShopInfoManager::Instance()->Find(static_cast<int>(*condition), row->conditionValue) : nullptr;
        if (!record || record->shop_type != shopType)
            continue;
        const Offer offer{ row, ShopUtils::FindMetaProductInfo(row->productKeys), ShopUtils::FindMetaProductInfo(row->cashProductKeys), EndOf(*record) };
        if (IsShowOpenInfo(offer))
            open.push_back(offer);
    }
    // Those of the first quests come first, then the older ones.
    std::ranges::stable_sort(
        open, {}, [](const Offer& offer) { return std::pair(!offer.row->conditionKey.Text().starts_with("GuideQusetOpen_"), offer.endTime); });
    return open;
}

static bool IsInDungeon()
{
    const StageManager* stages = StageManager::ExistingInstance();
    return stages && stages->CurrentStageType() == StageManager::Type::Contents;
}

// The day of the last one.
static constexpr std::string_view unaskedKey = "UnaskedOfferKey";
static int Today() { return static_cast<int>(GameUtils::GetTime().DayNumber()); }
static bool IsNoneYetToday() { return SaveUtils::GetPrefixPlayerId(unaskedKey, 0) != Today(); }
void SpecialShopUtils::NoteUnasked() { SaveUtils::SetPrefixPlayerId(unaskedKey, Today()); }

void SpecialShopUtils::NoteSeen(int shopType) { State<NewOffers>().shopTypes.erase(shopType); }

static bool AreNewOnesWaiting() { return !State<NewOffers>().shopTypes.empty() && ContentsLockUtils::CanEnterContents("MainUI_LeftMenu_SpecialShop"); }
bool SpecialShopUtils::CanComeUnasked() { return IsNoneYetToday() && !AreNewOnesWaiting(); }

bool SpecialShopUtils::IsPlayerBusy()
{
    const PopupManager& popups = *PopupManager::Instance();
    return IsInDungeon() || PlayerManager::Instance()->IsAway() || WindowsInTurn::IsUnderWay() || popups.IsPageOpen() || popups.IsOnPopup("SleepPopup")
        || popups.IsOnPopup("TutorialDialogPopup") || popups.IsOnPopup("SummonResultPopup") || popups.IsOnPopup("FadePopup");
}

void SpecialShopUtils::CheckFirstAcquisitionShop()
{
    if (!AreNewOnesWaiting() || IsPlayerBusy())
        return;
    const std::set<int> shopTypes = std::exchange(State<NewOffers>().shopTypes, {});
    EventUtils::TriggerEventListener(EventName::RefreshSpecialShop);
    ServerSaveUtils::UpdateServerInfos("SpecislShop");
    if (!IsNoneYetToday())
        return;
    for (const int type : { SHOP_TYPE_START, SHOP_TYPE_OFFER })
        if (shopTypes.contains(type) && !GetActivateSpecialShopInfos(type).empty()) {
            NoteUnasked();
            return SpecialShopPopup::CreatePopup(type, SpecialShopPopup::First::Latest).Forget();
        }
}

template<int type>
static LeftMenuInfo TellOffers()
{
    const auto open = SpecialShopUtils::GetActivateSpecialShopInfos(type);
    if (open.empty())
        return {};
    constexpr bool isStart = type == SpecialShopUtils::SHOP_TYPE_START;
    return { .isOpen = true,
        .picture = isStart ? "pictures/items/gift_red" : "pictures/items/chest_legend",
        .name = Text(isStart ? "ui_flashOffers" : "ui_offers"),
        .endTime = std::ranges::min_element(open, {}, &SpecialShopUtils::Offer::endTime)->endTime,
        .count = static_cast<int>(open.size()),
        .open = [] { SpecialShopPopup::CreatePopup(type, SpecialShopPopup::First::Oldest).Forget(); } };
}
static const LeftMenu::Fill buttons[] = {
    { LeftMenuButton::SpecialShop, &TellOffers<SpecialShopUtils::SHOP_TYPE_OFFER> },
    { LeftMenuButton::StartSpecialShop, &TellOffers<SpecialShopUtils::SHOP_TYPE_START> },
};
