#include "guild/GuildFoundPopup.h"
#include "data/GameConstantUtils.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/TextField.h"
#include "engine/Utf8.h"
#include "framework/ConfirmPopup.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "guild/GuildJoinPopup.h"
#include "guild/GuildUtils.h"
#include "network/GuildRequests.h"
#include "player/ItemUtils.h"
#include "social/NameRules.h"

POPUP(GuildFoundPopup)
POPUP(GuildNameChangePopup)
static const Name& diamonds = ItemUtils::ITEM_ID_DIA;

// And says what is wrong with it.
static bool Refuses(const std::string& name, const NameRule& rule, double price)
{
    static constexpr const char* faults[] = { "", "guildNameEmpty", "cantSpecialCharacterInNickname", "cantBadWordFilter" };
    if (!ItemUtils::HasItem(diamonds, price)) {
        ToastPopupWithImage::CreatePopupWithLackMsg(diamonds).Forget();
        return true;
    }
    const NameFault fault = NameRules::Check(name, rule);
    const char* text = faults[static_cast<int>(fault)];
    if (fault == NameFault::TooShort && rule.fewestLetters > 1)
        text = "guildnameNeedMoreThreeLetter";
    else if (Utf8::Length(name) > GameConstantUtils::GuildConstantInfo().guildNameMaxLength)
        text = "guildNameTooLong";
    if (*text)
        ToastPopup::CreatePopup(text).Forget();
    return *text;
}

void GuildFoundPopup::Show()
{
    CommonPopup::Show();
    nameField->SetText("");
    joinTabs->Init({ .needFirstKeyInit = true });
    priceDisplay->SetInfo(diamonds, GameConstantUtils::GuildConstantInfo().guildCreatePriceAmount);
}
void GuildFoundPopup::ClickGuildFoundButton()
{
    if (!Refuses(nameField->Text(), NameRules::guildFounding, GameConstantUtils::GuildConstantInfo().guildCreatePriceAmount))
        Found(nameField->Text(), joinTabs->GetKey() == "FreeJoin").Forget();
}
Task<> GuildFoundPopup::Found(std::string name, bool isAutoJoin)
{
    bool isFounded = false;
    co_await NetworkAPI::CreateGuild(name, isAutoJoin, [&isFounded](const NetworkReturnObject& reply) {
        GuildUtils::ProcessErrorGuildAPI(reply);
        if (!reply.isSuccess || GuildUtils::MustWaitAfterLeaving(reply))
            return;
        isFounded = true;
        GuildUtils::Pay(diamonds, GameConstantUtils::GuildConstantInfo().guildCreatePriceAmount, "GuildCreate");
    });
    if (isFounded)
        co_await GuildUtils::EnterNewGuild("success_guild_create");
}

void GuildNameChangePopup::Show()
{
    CommonPopup::Show();
    priceDisplay->SetInfo(diamonds, GameConstantUtils::GuildConstantInfo().guildNameChangePriceAmount);
}
void GuildNameChangePopup::ClickChangeGuildname()
{
    if (!Refuses(nameField->Text(), NameRules::guildRename, GameConstantUtils::GuildConstantInfo().guildNameChangePriceAmount))
        Change(nameField->Text()).Forget();
}
Task<> GuildNameChangePopup::Change(std::string name)
{
    if (!co_await GuildUtils::SetGuildNameInfo(name))
        co_return;
    GuildUtils::Pay(diamonds, GameConstantUtils::GuildConstantInfo().guildNameChangePriceAmount, "GuildnameChange");
    PopupManager::Instance()->HidePopup<GuildNameChangePopup>();
    ConfirmPopup::CreatePopup("GuildnameChangeSuccess").Forget();
}
