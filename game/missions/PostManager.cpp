#include "missions/PostManager.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GlobalTimer.h"
#include "framework/RedDotUtils.h"
#include "network/ReadFields.h"
#include "network/SocialRequests.h"
#include "player/ItemUtils.h"
#include "player/RewardUtils.h"
#include "player/ServerSaveUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>

namespace {
class PostPublicManager : public ServerManager<PostPublicManager, PostPublicInfo, &PostPublicInfo::receiveMailId> {};
class PostPrivateManager : public ServerManager<PostPrivateManager, PostPrivateInfo, &PostPrivateInfo::receiveMailId> {};
SERVER_TABLE(PostPublicManager)
SERVER_TABLE(PostPrivateManager)

struct Mailbox {
    std::vector<PostInfo> posts;
    bool hasGameStarted = false, isUpToDate = false;
};
std::vector<PostInfo>& All() { return State<Mailbox>().posts; }

bool IsReceivedPost(const PostInfo& post)
{
    return post.isPrivate ? PostPrivateManager::Instance()->Find(post.id) != nullptr : PostPublicManager::Instance()->Find(post.id) != nullptr;
}
bool CanReceivePost(const PostInfo& post) { return post.expiration_time > GameUtils::GetKstTime() && !IsReceivedPost(post); }

void Reset(const Json& rows, bool isPrivate)
{
    if (!rows.IsArray())
        return;
    std::erase_if(All(), [isPrivate](const PostInfo& post) { return post.isPrivate == isPrivate; });
    for (const Json& row : rows.Items())
        All().emplace_back(row, isPrivate);
    std::ranges::stable_partition(All(), [](const PostInfo& post) { return !post.isPrivate; });
}

// Notes them and gives their goods, with one save. What they take away is no more than there is.
ItemAmounts Receive(const std::vector<PostInfo>& posts)
{
    ItemAmounts goods;
    for (const PostInfo& post : posts) {
        if (!CanReceivePost(post))
            continue;
        if (post.isPrivate)
            PostPrivateManager::Instance()->FindOrAdd(post.id);
        else
            PostPublicManager::Instance()->FindOrAdd(post.id);
        for (const ItemAmount& item : post.Goods())
            if (item.itemId != PostManager::SHUT_DOWN_POST)
                AddAmount(goods, item);
    }
    for (ItemAmount& item : goods)
        item.amount = std::max(item.amount, -ItemUtils::GetItemAmount(item.itemId));
    const ItemAmounts added = RewardUtils::Add(goods, "Mail");
    PostManager::RefreshCanReceivePosts();
    return added;
}

bool EndsGame(const PostInfo& post) { return std::ranges::find(post.itemIds, Name(PostManager::SHUT_DOWN_POST)) != post.itemIds.end(); }

// What takes something away is received without the player, who reads why.
void ReceiveAllMinusPost()
{
    std::vector<PostInfo> deductions;
    std::ranges::copy_if(All(), std::back_inserter(deductions),
        [](const PostInfo& post) { return !EndsGame(post) && std::ranges::any_of(post.itemAmounts, [](double amount) { return amount < 0; }); });
    if (!deductions.empty())
        Receive(deductions);
    for (const PostInfo& post : deductions)
        ConfirmPopup::CreatePopup(post.body.empty() ? post.title : post.body).Forget();
}

// Whoever has read one of these letters leaves the game.
Task<> ShutDownProcess()
{
    std::vector<PostInfo> endings;
    std::ranges::copy_if(All(), std::back_inserter(endings), &EndsGame);
    for (const PostInfo& post : endings) {
        Receive({ post });
        co_await ConfirmPopup::CreatePopup(post.body, [] { ServerSaveUtils::UpdateServerInfos("Mail", { .onEnd = [](bool) { Loop::Quit(); } }); });
    }
}

// Not while the game still loads: there is nobody yet who could read them.
Task<> ReceiveOrders()
{
    if (!State<Mailbox>().hasGameStarted)
        co_return;
    ReceiveAllMinusPost();
    co_await ShutDownProcess();
}

const RedDotSources::Fill redDot{ RedDotSource::Mail, &PostManager::RefreshRedDots };
const LoadSteps::Fill load{ LoadStep::Mail, +[]() -> Task<> { return PostManager::RefreshPostInfos({}); } }; // he waits for it
const WelcomeSteps::Fill start{ WelcomeStep::Mail,
    +[]() -> Task<> {
        State<Mailbox>().hasGameStarted = true;
        return ReceiveOrders();
    } };
}

PostInfo::PostInfo(const Json& row, bool isPrivate) : isPrivate(isPrivate) { ReadFields(row, *this); }
DateTime PostInfo::NextChange() const { return PostManager::CanReceivePostCondition(*this) ? expiration_time : possible_receive_time; }

const std::vector<PostInfo>& PostManager::Posts() { return All(); }
bool PostManager::IsUpToDate() { return State<Mailbox>().isUpToDate; }
bool PostManager::CanReceivePostCondition(const PostInfo& post) { return post.possible_receive_time < GameUtils::GetKstTime(); }

Task<> PostManager::RefreshPostInfos(RequestOptions options)
{
    State<Mailbox>().isUpToDate =
        co_await NetworkAPI::GetInbox([](const NetworkReturnObject& reply) { Reset(reply.returnValue, false); }, options)
        && co_await NetworkAPI::GetPrivateInbox([](const NetworkReturnObject& reply) { Reset(reply.returnValue, true); }, options);
    PostManager::RefreshCanReceivePosts();
    co_await ReceiveOrders();
}

ItemAmounts PostManager::ReceivePost(const PostInfo& post) { return Receive({ post }); }
ItemAmounts PostManager::ReceiveAllPost()
{
    std::vector<PostInfo> open;
    std::ranges::copy_if(All(), std::back_inserter(open), &CanReceivePostCondition);
    return Receive(open);
}

void PostManager::RefreshCanReceivePosts()
{
    std::erase_if(All(), [](const PostInfo& post) { return !CanReceivePost(post); });
    RefreshRedDots();
    EventUtils::TriggerEventListener(EventName::RefreshPost);
}

void PostManager::RefreshRedDots()
{
    RedDotUtils::ChangeValue(RedDotUtils::MAIL_ANI, std::ranges::any_of(All(), &CanReceivePostCondition));
    std::int64_t next = 0; // when one of them opens or expires
    for (const PostInfo& post : All())
        if (const std::int64_t change = post.NextChange().ticks; next == 0 || change < next)
            next = change;
    if (next > 0)
        GlobalTimer::Instance()->AddTimer("LetterChanges", next, &PostManager::RefreshCanReceivePosts);
}
