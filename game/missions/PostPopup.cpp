#include "missions/PostPopup.h"
#include "displays/BuyItemSlot.h"
#include "displays/GainItemPopup.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/OneAtATime.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "network/NetworkAPI.h"
#include <algorithm>

COMPONENT(PostSlot)
POPUP(PostPopup)
static const RightMenu::Fill button{ RightMenuButton::Mail, +[] { PostPopup::CreatePopup().Forget(); } };

void PostSlot::SetInfo(const PostInfo& post, Handler<const PostInfo&> onReceive)
{
    onClickReceive = std::move(onReceive);
    postInfo = post;
    std::string title = LocalUtils::GetLocalText(post.title);
    std::erase(title, '\r');
    std::ranges::replace(title, '\n', ' ');
    nameText->SetText(title);
    descriptionText->SetText(LocalUtils::GetLocalText(post.body));
    BuyItemSlot::ShowAll(*itemSlotGenerator, post.Goods());
    switchComponent->SetCase(PostManager::CanReceivePostCondition(post) ? "NoLimit" : "Limit");
    remainTimer->SetInfo(post.NextChange().ticks);
}

Task<Ref<PostPopup>> PostPopup::CreatePopup()
{
    co_await PostManager::RefreshPostInfos(NetworkHelper::casual);
    const Ref<PostPopup> popup = co_await PopupManager::CreatePopup<PostPopup>();
    if (popup)
        popup->RefreshPostSlots();
    co_return popup;
}

void PostPopup::OnCreated()
{
    CommonPopup::OnCreated();
    EventUtils::Listen(Alive(), EventName::RefreshPost, { this, &PostPopup::RefreshPostSlots });
}

// Only while the server can be reached: goods that could never be saved would be gone with the program. One touch at a time: a second one
// would find the letter gone and say so.
static Task<> Receive(std::function<ItemAmounts()> take)
{
    const OneAtATime<struct Receiving> turn;
    if (!turn)
        co_return;
    if (!co_await NetworkAPI::CanReachServer())
        co_return ToastPopup::CreatePopup("IsNotValidDeviceId").Forget();
    const std::size_t letters = PostManager::Posts().size();
    ItemAmounts goods = take();
    std::erase_if(goods, [](const ItemAmount& item) { return item.amount <= 0; });
    if (!goods.empty())
        co_await GainItemPopup::CreatePopup(std::move(goods));
    else if (PostManager::Posts().size() == letters) // else it brought nothing but words
        ToastPopup::CreatePopup(letters ? "ui_notYet" : "empty_post").Forget();
}

void PostPopup::RefreshPostSlots()
{
    const auto& posts = PostManager::Posts();
    switchHasPost->SetCase(!posts.empty() ? "HavePost" : PostManager::IsUpToDate() ? "NoPost" : "Untold");
    claimAllButton->SetRefusing(std::ranges::none_of(posts, &PostManager::CanReceivePostCondition));
    slots->Show<PostSlot>(posts, [](PostSlot& slot, const PostInfo& post) {
        slot.SetInfo(post, [](const PostInfo& taken) { Receive([taken] { return PostManager::ReceivePost(taken); }).Forget(); });
    });
}

void PostPopup::OnClickReceiveAll() { Receive(&PostManager::ReceiveAllPost).Forget(); }
