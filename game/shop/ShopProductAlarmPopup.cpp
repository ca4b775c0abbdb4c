#include "shop/ShopProductAlarmPopup.h"
#include "data/ShopTables.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "events/EventSummonAlarmPopup.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "framework/UIToggle.h"
#include "missions/PurchaseAttendancePopup.h"
#include "player/ContentsLockUtils.h"
#include "player/ContentsTimerUtils.h"
#include "quests/GuideQuestUtils.h"
#include "shop/ShopPopup.h"
#include "shop/ShopUtils.h"
#include "shop/SpecialShopUtils.h"
#include "shop/Store.h"
#include "start/LoadingLayer.h"
#include <algorithm>

POPUP(ShopProductAlarmPopup)

static std::string SwitchOf(const MetaShopProductAlarmInfo& row)
{
    return std::string(SaveUtils::EVENT_PRODUCT_ALARM_KEY) + "_" + currentPlayerId() + "_" + row.productKey.Text();
}

static const DailyResets::Fill newDay{ DailyReset::ProductAlarms,
    +[] {
        for (const MetaShopProductAlarmInfo* row : MetaInfoManager::metaShopProductAlarmInfos)
            SaveUtils::DeleteKey(SwitchOf(*row));
    } };

static bool IsDue(const MetaShopProductAlarmInfo& row)
{
    return (!row.contentsLockDataId || ContentsLockUtils::CanEnterContents(row.contentsLockDataId))
        && !(row.dontShowIfBuy && ShopUtils::IsBuyProductKey(row.productKey)) && !ShopUtils::IsTimeOutProduct(ShopUtils::FindMetaProductInfo(row.productKey))
        && !SaveUtils::Get(SwitchOf(row), false);
}

// False once the player has gone where one leads.
static Task<bool> Remind(const MetaShopProductAlarmInfo* row)
{
    if (!row || !IsDue(*row) || !SpecialShopUtils::CanComeUnasked())
        co_return true;
    SpecialShopUtils::NoteUnasked();
    const Ref<ShopProductAlarmPopup> popup = co_await ShopProductAlarmPopup::CreatePopup(row);
    co_await PopupManager::UntilHidden(popup);
    co_return popup && !popup->HasLedAway() && !PopupManager::Instance()->IsOnPopup<ShopPopup>();
}

// Another one each day, and after all of them none: that day is left to the favoured summons. What frees of adverts has a place of its own at
// the start.
static const MetaShopProductAlarmInfo* FindToday(bool isAdFree)
{
    if (EventSummonAlarmManager::HasNews())
        return nullptr;
    std::vector<const MetaShopProductAlarmInfo*> due;
    std::ranges::copy_if(MetaInfoManager::metaShopProductAlarmInfos, std::back_inserter(due), [](const auto* row) { return IsDue(*row); });
    due.push_back(nullptr);
    const auto* today = due[static_cast<std::size_t>(GameUtils::GetTime().DayNumber()) % due.size()];
    return today && (today->productKey == ShopUtils::ProductKeySkipAd) == isAdFree ? today : nullptr;
}
static const WelcomeSteps::Fill adFree{ WelcomeStep::AdFree,
    +[]() -> Task<> {
        Store::TakeUpPayments();
        co_await Remind(FindToday(true));
    } };
static const WelcomeSteps::Fill reminders{ WelcomeStep::ProductAlarm, +[]() -> Task<> { co_await Remind(FindToday(false)); } };

// The quest that opens the refunds tells of them, and of the market that pays with them.
static const QuestRewardSteps::Fill refunds{ QuestRewardStep::ProductAlarms,
    +[](int receivedQuestId) -> Task<bool> {
        const Name lock = "MainUI_Payback";
        if (receivedQuestId == ContentsLockUtils::GetCondition(lock))
            for (const MetaShopProductAlarmInfo* row : MetaInfoManager::metaShopProductAlarmInfos)
                if (row->contentsLockDataId == lock && (!IsDue(*row) || !co_await Remind(row)))
                    co_return false;
        co_return true;
    } };

Task<> ShopProductAlarmPopup::OpenSample() { co_await CreatePopup(*MetaInfoManager::metaShopProductAlarmInfos.begin()); }

void ShopProductAlarmPopup::OnCreated()
{
    CommonPopup::OnCreated();
    dontShowToggle->Init(0, { this, &ShopProductAlarmPopup::OnDontShowToggle });
}

void ShopProductAlarmPopup::SetInfo(const MetaShopProductAlarmInfo* row)
{
    productAlarmInfo = row;
    hasLedAway = false;
    nameText->SetText(Text(row->title));
    desc1Text->SetText(Text(row->desc1));
    desc2Text->SetText(row->desc2 ? Text(row->desc2) : "");
    mainImage->SetPicture(row->imgPath);
    dontShowToggle->SetIsOn(false);
}

void ShopProductAlarmPopup::OnDontShowToggle(UIToggle& toggle)
{
    SaveUtils::Set(SwitchOf(*productAlarmInfo), toggle.IsOn());
    PopupManager::Instance()->HidePopup(this);
}

void ShopProductAlarmPopup::OnShortcutBtn()
{
    hasLedAway = true;
    const MetaProductInfo* product = ShopUtils::FindMetaProductInfo(productAlarmInfo->productKey);
    if (productAlarmInfo->productKey.Text() == "RefundAttendance")
        RefundAttendancePopup::CreatePopup().Forget();
    else if (product)
        PopupManager::Instance()->LeadTo("ShopPopup", product->shopType.Text(), product->subShopType.Text());
    PopupManager::Instance()->HidePopup(this);
}
