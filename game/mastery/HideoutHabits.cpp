/*
 * Plays the hideout for an automated player. Once the contents are open, the habit starts a visit
 * at most once a minute, and not while the last one still runs. A visit awaits its steps in turn:
 * new buildings, rewards, level-ups, and research at the end.
 */
#include "mastery/AjitoBuildUtils.h"
#include "mastery/AjitoResearchUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include <algorithm>

using namespace AjitoBuildUtils;

static bool CanPay(const Row& row)
{
    const ItemAmounts prices = JoinAmounts(row.levelUpPriceIds, row.levelUpPriceAmounts);
    // A row without prices counts as payable, since all_of holds for an empty list.
    return std::ranges::all_of(prices, [](const ItemAmount& price) { return ItemUtils::HasItem(price.itemId, price.amount); });
}

static void Research()
{
    using namespace AjitoResearchUtils;
    // Finished research counts as in progress until it is completed, so it has to leave its slot
    // before the loop below can start another.
    for (int slot = 0; slot < RESEARCH_SLOT_COUNT; slot++)
        CompleteResearch(slot);
    // The check runs again for each row, so after one successful start the remaining rows are
    // passed over.
    for (const AjitoResearchUtils::Row* row : GetMetaResearchInfos("once"))
        if (!HasResearchInProgress() && CanStartResearch(*row) == StartCheck::Allowed)
            StartResearch(*row);
}

// A plain player looks in now and then: he empties the stores, raises what he can pay, and keeps a research going.
static Task<> Visit()
{
    co_await CreateUnlockedBuildings();
    if (std::ranges::any_of(ServerAjitoBuildInfos(), [](const Building& building) { return CanReceiveReward(&building); }))
        co_await GetAllBuildingReward();
    for (const auto& [name, type] : EnumValues<BuildType>()) {
        const Building* building = GetAjitoBuildServerInfo(type);
        const std::string_view state = ComputeBuildingState(building);
        // Research that only waits to be completed also holds the building back from a level-up.
        const bool isSearching = type == BuildType::Research && AjitoResearchUtils::HasResearchInProgress();
        if (state == "LevelUp")
            co_await AddBuildingLevel(type, Finish::Due);
        else if (state == "LevelUpStart" && !isSearching && CanPay(*CurrentRow(type)))
            co_await StartLevelUp(type);
    }
    Research();
}

static const Habits::Fill visiting{ Habit::Hideout,
    +[] {
        struct Visits {
            Task<> last;
            double next = 0;
        };
        Visits& visits = State<Visits>();
        if (!visits.last.IsDone() || GameTime::RealSeconds() < visits.next || !ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Ajito"))
            return;
        visits.next = GameTime::RealSeconds() + 60;
        visits.last = Visit();
    } };
