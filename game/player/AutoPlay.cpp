#include "player/AutoPlay.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageUtils.h"
#include "companions/GuardianInfo.h"
#include "conquest/ConquestClearPopup.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "engine/Task.h"
#include "equipment/CostumeUtils.h"
#include "equipment/EquipUtils.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/InputBlockers.h"
#include "growth/PromotionUtils.h"
#include "hud/TouchEffectUpdate.h"
#include "player/PlayerUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialDialogPopup.h"
#include "social/OwnProfiles.h"
#include "tactics/TacticsRules.h"
#include <map>
#include <stdexcept>
#include <vector>

namespace {
constexpr const char* later = "-"; // what he pays when the server has answered belongs to no habit

struct AutoPlayer {
    std::vector<Habit> habits;
    double secondsLeft = 0;
    std::string habit = later;                            // that he follows now
    std::map<std::pair<std::string, Name>, double> spent; // by habit and thing, in this run

    AutoPlayer() { EventUtils::AddEventListener(EventName::ItemGain, Handler<Name, double>(this, &AutoPlayer::Note)); }
    void Note(Name dataId, double amount)
    {
        if (amount < 0)
            spent[{ habit, dataId }] -= amount;
    }
};
}

// He reads what comes up and closes it. Only a fort is a yes to him.
static const Habits::Fill windows{ Habit::Windows,
    +[] {
        bool isAnyOpen = false;
        for (const Ref<CommonPopup>& popup : std::vector(PopupManager::Instance()->Popups())) {
            if (!popup || !popup->Object().IsActive())
                continue;
            if (auto* dialog = dynamic_cast<TutorialDialogPopup*>(popup.Get()))
                return dialog->OnClickNextBtn();
            if (auto* message = dynamic_cast<ConfirmPopup*>(popup.Get()))
                return message->OnClickConfirm();
            if (auto* record = dynamic_cast<ConquestAskUploadNewRecord*>(popup.Get()))
                return record->OnClickConfirm();
            isAnyOpen |= popup->CanHideUseBackButton();
        }
        if (isAnyOpen)
            PopupManager::Instance()->ClickBackButton();
    } };

static Task<> Play()
{
    AutoPlayer& player = State<AutoPlayer>();
    for (; player.secondsLeft > 0; player.secondsLeft--) {
        TouchEffectUpdate::CurrSleepTime() = 0; // his finger keeps the screen awake
        for (const Habit habit : player.habits) {
            if (IndicatorUtils::GetIndicatorCount() > 0) // while the game waits for the server, nobody reaches a button
                break;
            if (const auto act = Habits::At(habit)) {
                player.habit = EnumName(habit);
                act();
            }
        }
        player.habit = later;
        co_await GameTime::DelayReal(1); // a dialog stops the fight
    }
}

static const DeveloperCommand autoplay{ "autoplay",
    "MINUTES [HABIT...]: a plain player spends, equips and claims for so long, or does only this: "
    "autoplay 60 Training Boss",
    [](const Arguments& arguments) {
        const double minutes = arguments.Number(0);
        std::vector<Habit> habits;
        for (std::size_t i = 1; i < arguments.Count(); i++) {
            const auto habit = EnumFromName<Habit>(arguments.Text(i));
            if (!habit)
                throw std::runtime_error("no such habit: " + arguments.Text(i) + ". There are " + NamesOf(Habit()));
            habits.push_back(*habit);
        }
        if (habits.empty())
            for (const auto& [name, habit] : EnumValues<Habit>())
                habits.push_back(habit);
        AutoPlayer& player = State<AutoPlayer>();
        player.habits = std::move(habits);
        const bool isPlaying = player.secondsLeft > 0;
        player.secondsLeft = minutes * 60;
        if (!isPlaying)
            Play().Forget();
    } };

static const DeveloperCommand spent{ "spent", "what the plain player has paid in this run: habit, thing, amount",
    [](const Arguments&) {
        std::string text;
        for (const auto& [what, amount] : State<AutoPlayer>().spent)
            text += Format("{0} {1} {2}\n", what.first, what.second.Text(), PlainNumber(amount));
        return text;
    } };

// Whatever can be owned once, be it worn or not.
static double CountPieces()
{
    double pieces = static_cast<double>(
        EquipmentItemInfoManager::Instance()->CurrServerInfos().Count() + CostumeInfoManager::Instance()->CurrServerInfos().Count()
        + GuardianInfoManager::Instance()->CurrServerInfos().Count());
    TacticsKinds::ForEach([&pieces](TacticsType, auto kind) { pieces += (*kind()).GetSkillCount(); });
    return pieces;
}
static const DeveloperCommand standing{ "standing",
    "how far the player is: stage, level, strength, rewards of guide quests taken, rank, "
    "pieces owned, titles and the like",
    [](const Arguments&) {
        const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
        return Format("{0} {1} {2} {3} {4} {5} {6}", StageUtils::GetCurrentStageHighLevel(), PlayerUtils::ComputeLevel(),
            PlainNumber(PlayerStatUtils::CombatPoint.ComputeValue()), quest ? quest->id - 1 : static_cast<int>(MetaInfoManager::metaGuideQuestInfos.Count()),
            PromotionUtils::GetMaxPromotionId(), CountPieces(), ProfileInfoManager::Instance()->CurrServerInfos().Count());
    } };
