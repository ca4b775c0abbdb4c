#include "data/ArtifactRules.h"
#include "data/EquipmentTables.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Context.h"
#include "engine/FirstOf.h"
#include "engine/Loop.h"
#include "equipment/ArtifactUtils.h"
#include "framework/EventUtils.h"
#include "network/GrowthRequests.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "start/GameStart.h"
#include <algorithm>
#include <cmath>

using namespace ArtifactUtils;

SERVER_TABLE(ArtifactMakeInfoManager)
static const StartSteps::Fill making{ StartStep::Artifacts,
    +[]() -> Task<> {
        UpdateMake().Forget();
        co_return;
    } };

static const Name ticket = ItemUtils::ITEM_ID_ARTIFACT_SUMMON_TICKET;

void ArtifactMakeInfoManager::Refreshed()
{
    ArtifactMakeInfo& queue = FindOrAdd();
    if (!ItemUtils::HasItem(ticket, queue.reservedMakeCount))
        queue.reservedMakeCount = 0;
}

// --- the queue --------------------------------------------------------------------------------------------------------

static Saved<int>& Reserved() { return ArtifactMakeInfoManager::Instance()->FindOrAdd().reservedMakeCount; }
int ArtifactUtils::GetReservedMakeCount() { return Reserved(); }

static int RoomLeft() { return MAX_ARTIFACT_INVENTORY_COUNT - GetReservedMakeCount() - static_cast<int>(ServerArtifactInfos().Count()); }

MakeCheck ArtifactUtils::CanMake(int makeCount)
{
    if (makeCount > RoomLeft())
        return MakeCheck::BagFull;
    return ItemUtils::HasItem(ticket, makeCount + GetReservedMakeCount()) ? MakeCheck::Allowed : MakeCheck::Lacking;
}
int ArtifactUtils::GetMakeableCount()
{
    const double paid = std::floor(ItemUtils::GetItemAmount(ticket)) - GetReservedMakeCount();
    return static_cast<int>(std::clamp<double>(paid, 0, std::max(RoomLeft(), 0)));
}

bool ArtifactUtils::ReserveMakeArtifact(int makeCount)
{
    const int count = std::max(std::min(makeCount, GetMakeableCount()), 1);
    switch (CanMake(count)) {
    case MakeCheck::Lacking: return ToastPopupWithImage::CreatePopupWithLackMsg(ticket, { ToastPlace::overMaker }).Forget(), false;
    case MakeCheck::BagFull: return ToastPopup::CreatePopup("artifact_inventory_full", { ToastPlace::overMaker }).Forget(), false;
    case MakeCheck::Allowed: break;
    }
    Reserved() += count;
    RefreshRedDots_Makeable();
    Deeds::Report(Deed::ArtifactReserved);
    return true;
}

// --- the maker --------------------------------------------------------------------------------------------------------

namespace {
struct Making {
    double elapsedMakeTime = 0;
    bool isAnswered = true; // by the server, when it was last asked
};

void TakeMade(const NetworkReturnObject& reply)
{
    State<Making>().isAnswered = true;
    if (!reply.isSuccess)
        return;
    // The server has booked these three with the artifact. The ticket tells the page, so it comes last.
    ++ArtifactLevelInfoManager::Instance()->FindOrAdd().makeLevelExp;
    Reserved() -= 1;
    ItemUtils::AddItemWithEvent(ticket, -1);
    State<Making>().elapsedMakeTime = 0;
    ServerArtifactInfo& made = AddArtifact(reply.returnValue["artifactInfo"]);
    EventUtils::TriggerEventListener(EventName::ArtifactMakeComplete, made);
    RefreshRedDots_Makeable();
}

// One artifact, or the end of the queue. Without a connection the queue waits, and he is told once.
Task<> MakeNext()
{
    auto& [elapsed, isAnswered] = State<Making>();
    EventUtils::TriggerEventListener(EventName::ArtifactMakeStart);
    while (elapsed < maxMakeTime) {
        elapsed += GameTime::Delta();
        co_await GameTime::NextFrame();
    }
    if (!ItemUtils::HasItem(ticket)) {
        Reserved() = 0;
        elapsed = 0;
        ToastPopup::CreatePopup("artifact_make_cancel", { ToastPlace::overMaker }).Forget();
        co_return;
    }
    const bool wasAnswered = std::exchange(isAnswered, false);
    if (co_await NetworkAPI::MakeArtifact(ComputeCurrentMakeLevel(), &TakeMade))
        co_return;
    elapsed = 0;
    if (isAnswered)
        Reserved() = 0;
    else if (wasAnswered)
        connectionMissing();
}
}

Task<> ArtifactUtils::UpdateMake()
{
    State<Making>().elapsedMakeTime = 0;
    while (!Loop::IsQuitting()) {
        co_await GameTime::Until([] { return GetReservedMakeCount() > 0; });
        co_await MakeNext();
    }
}
float ArtifactUtils::GetElapsedMakeTime() { return static_cast<float>(State<Making>().elapsedMakeTime); }

// --- what the maker has learnt ----------------------------------------------------------------------------------------

const MetaArtifactLevelInfo* ArtifactUtils::FindMetaArtifactLevelInfo(int makeLevel)
{
    return FirstOf(MetaInfoManager::metaArtifactLevelInfos, makeLevel, &MetaArtifactLevelInfo::level);
}

int ArtifactUtils::GetCurrentMakeLevelExp() { return ArtifactLevelInfoManager::Instance()->FindOrAdd().makeLevelExp; }
int ArtifactUtils::ComputeCurrentMakeLevel() { return ComputeMakeLevel(GetCurrentMakeLevelExp()); }
int ArtifactUtils::ComputeMakeLevel(int makeLevelExp) { return ArtifactRules::ComputeMakeLevel(makeLevelExp); }

MakeProgress ArtifactUtils::GetMakeProgress()
{
    const int exp = GetCurrentMakeLevelExp(), level = ComputeMakeLevel(exp);
    const MetaArtifactLevelInfo *now = FindMetaArtifactLevelInfo(level), *before = FindMetaArtifactLevelInfo(level - 1);
    const auto& levels = MetaInfoManager::metaArtifactLevelInfos;
    const int begin = before ? before->require_exp : 0;
    return { .level = level,
        .gained = exp - begin,
        .needed = now ? now->require_exp - begin : 0,
        .isMax = levels.Count() > 1 && exp >= levels[levels.Count() - 2]->require_exp };
}

int ArtifactUtils::ComputeMaxEquipLevel()
{
    const MetaArtifactLevelInfo* row = FindMetaArtifactLevelInfo(ComputeCurrentMakeLevel());
    return row ? row->artifactLevel : 0;
}
