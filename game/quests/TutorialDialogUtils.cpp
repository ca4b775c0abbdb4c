#include "quests/TutorialDialogUtils.h"
#include "companions/GuardianInfo.h"
#include "engine/Context.h"
#include "events/EventCollectionUtils.h"
#include "framework/EventUtils.h"
#include "framework/Windows.h"
#include "growth/CollectionUtils.h"
#include "growth/PerkUtils.h"
#include "hud/MainUIButtonPopup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "mastery/NeidanUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialDialogPopup.h"
#include "start/GameStart.h"
#include "start/LoadingLayer.h"
#include "summons/SummonResultPopup.h"
#include "tactics/TacticsBuildUtils.h"
#include <algorithm>
#include <span>

SERVER_TABLE(TutorialDialogInfoManager)

// --- what was read ----------------------------------------------------------------------------------------------------

bool TutorialDialogUtils::GetIsClear(int id)
{
    const TutorialDialogInfo* record = TutorialDialogInfoManager::Instance()->Find(id);
    return record && record->isClear == 1;
}
bool TutorialDialogUtils::GetIsClear(Name dataId)
{
    const auto lines = MetaInfoManager::metaTutorialDialogInfosDic.Find(dataId);
    return !lines.IsEmpty() && GetIsClear(lines[0]->id);
}

void TutorialDialogUtils::SetIsClear(int id)
{
    TutorialDialogInfoManager::Instance()->FindOrAdd(id).isClear = 1;
    EventUtils::TriggerEventListener(EventName::ClearTutorialDialog);
    ServerSaveUtils::UpdateServerInfos("TutorialDialog");
}

bool TutorialDialogUtils::IsAllClear()
{
    return std::ranges::all_of(MetaInfoManager::metaTutorialDialogInfos, [](const MetaTutorialDialogInfo* line) { return GetIsClear(line->dataId); });
}

// --- when they come ---------------------------------------------------------------------------------------------------

namespace {
struct Moment {
    const char* of; // the class of a popup
    Name dialog;
    bool (*isMet)() = nullptr;
};
// Whoever has used a page before it was explained knows it.
template<class Manager> bool IsNew() { return !Manager::Instance()->First(); }
bool IsFestivalNew() { return EventCollectionUtils::GetExp() == 0 && IsNew<CollectionPieceInfoManager>(); } // it comes again

const Moment shown[] = {
    { "ContentsPopup", "VisitContentsPage" },
    { "AjitoPopup", "VisitAjitoPage" },
    { "RankPopup", "VisitRanking" },
    { "AdBuffPopup", "VisitAdBuffPage" },
    { "GuildJoinPopup", "VisitGuild" },
    { "TacticsBuildInfoPopup", "VisitBuilds", &IsNew<TacticsBuildInfoManager> },
    { "EventCollectionPopup", "VisitFestival", &IsFestivalNew },
};
bool HasSkillQuestBegun()
{
    return GuideQuestUtils::GetGuideQuestProgress(GuideQuestUtils::FindMetaGuideQuestInfo(GuideQuestUtils::GUIDE_QUEST_ID_AUTO_EQUIP_ACTIVE_SKILL)) > 0;
}
bool AreTacticsShown() // equipment comes in the same window
{
    const SummonKind& kind = PopupManager::Instance()->FindPopup<SummonResultPopup>()->Present()->kind;
    return !MainUIButtonPopup::IsLocked("TacticsPopup")
        && std::ranges::any_of(Summons::Tactics(), [&kind](const AnySummon& one) { return &one->kind == &kind; });
}
const Moment hidden[] = {
    { "TacticsPopup", "ActiveSkillEquip", &HasSkillQuestBegun },
    { "SummonResultPopup", "SummonActiveSkillDone", &AreTacticsShown },
};
bool AreEquipmentSummonsOpen() { return ContentsLockUtils::CanEnterContents("Summon_Equip_Weapon"); }
const struct {
    EventName selected;
    Moment moment;
} tabs[] = {
    { EventName::SelectedTrainingTab, { "", "Training" } },
    { EventName::SelectedTemperingTab, { "", "TrainingLevelUp" } },
    { EventName::SelectedBloodTab, { "", "Blood" } },
    { EventName::SelectedPassiveSkillTab, { "", "VisitPassiveSkill" } },
    { EventName::SelectedPetTab, { "", "VisitPet" } },
    { EventName::SelectedSteleTab, { "", "VisitStele" } },
    { EventName::SelectedGuardianTab, { "", "VisitGuardians", &IsNew<GuardianInfoManager> } },
    { EventName::SelectedPerkTab, { "", "VisitPerks", &IsNew<PerkInfoManager> } },
    { EventName::SelectedNeidanTab, { "", "VisitNeidan", &IsNew<NeidanInfoManager> } },
    { EventName::SelectedArtifactTab, { "", "MakeArtifact" } },
    { EventName::SelectedContentsChallengeTab, { "", "VisitContentsChallengePage" } },
    { EventName::SelectedSummonCommonTab, { "", "VisitSummonEquip", &AreEquipmentSummonsOpen } },
    { EventName::SelectedSummonSkillTab, { "", "VisitSummonSkill" } },
};

struct TutorialMoments {
    Scope listening;
};

void Open(const Moment& moment)
{
    if (!TutorialDialogUtils::GetIsClear(moment.dialog) && (!moment.isMet || moment.isMet()))
        TutorialDialogPopup::CreatePopup(moment.dialog).Forget();
}

void OpenFor(std::span<const Moment> moments, const CommonPopup& popup)
{
    const auto moment = std::ranges::find_if(moments, [&](const Moment& each) { return popup.KindName() == each.of; });
    if (moment != moments.end())
        Open(*moment);
}

// Broken artifacts that lie in the open inventory are spoken of before anything else.
bool AreShardsNew()
{
    return !TutorialDialogUtils::GetIsClear("DisassembleArtifact") && ItemUtils::GetItemAmount("Item_artifactShard") > 0
        && PopupManager::Instance()->IsOnPopup("ArtifactInventoryPopup");
}

// One that has waited behind a page or a window, unless the next one opens.
Task<> SpeakOnRoad()
{
    constexpr float closing = 0.3f;
    co_await GameTime::DelayReal(closing);
    TutorialDialogManager::StartGuideQuestTutorialDialog();
}

void OnPopupHide(CommonPopup& popup)
{
    const bool isReward = popup.KindName() == "GainItemPopup";
    if (!isReward)
        OpenFor(hidden, popup);
    if (isReward && AreShardsNew())
        Open({ "", "DisassembleArtifact" });
    else if (isReward)
        TutorialDialogManager::StartGuideQuestTutorialDialog();
    else if (IsWindow(popup))
        SpeakOnRoad().Forget();
}
}

void TutorialDialogManager::Init()
{
    Scope& listening = State<TutorialMoments>().listening;
    listening.End();
    if (TutorialDialogUtils::IsAllClear())
        return;
    EventUtils::Listen(listening, EventName::PopupShow, Handler<CommonPopup&>([](CommonPopup& popup) { OpenFor(shown, popup); }));
    EventUtils::Listen(listening, EventName::PopupHide, Handler<CommonPopup&>(&OnPopupHide));
    for (const auto& tab : tabs)
        EventUtils::Listen(listening, tab.selected, Handler<>([&tab] { Open(tab.moment); }));
    EventUtils::Listen(listening, EventName::ClearTutorialDialog, Handler<>([&listening] {
        if (TutorialDialogUtils::IsAllClear())
            listening.End();
    }));
}
static const StartSteps::Fill init{ StartStep::Tutorial,
    +[]() -> Task<> {
        TutorialDialogManager::Init();
        co_return;
    } };

// Null for one that was read, or speaks of a menu that isn't there yet.
static const MetaTutorialDialogInfo* FindGuideQuestDialog()
{
    const MetaGuideQuestInfo* next = GuideQuestUtils::GetCurrentQuestInfo();
    const int received = next ? next->id - 1 : 0;
    const auto lines = MetaInfoManager::metaTutorialDialogInfosDicForGuideQuestId.Find(received);
    const bool isNew = !lines.IsEmpty() && !TutorialDialogUtils::GetIsClear(lines[0]->dataId) && GuideQuestUtils::IsReceivedGuideQuest(received);
    return isNew && TutorialDialogPopup::CanShow(*lines[0]) ? lines[0] : nullptr;
}

bool TutorialDialogManager::StartGuideQuestTutorialDialog()
{
    const MetaTutorialDialogInfo* dialog = FindGuideQuestDialog();
    if (!dialog || PopupManager::Instance()->IsPageOpen()) {
        if (dialog && TutorialDialogPopup::IsFound(*dialog)) // by himself: nobody has to tell him later
            TutorialDialogUtils::SetIsClear(dialog->id);
        return false;
    }
    Open({ "", dialog->dataId });
    if (auto* menu = PopupManager::Instance()->FindPopup<MainUI_RightMenuPopup>(); menu && dialog->dataId == Name("Guild"))
        menu->HideSubMenu(); // its button is what the dialog speaks of
    return true;
}

void TutorialDialogManager::OnGameStarted()
{
    if (!TutorialDialogUtils::GetIsClear("Start"))
        Open({ "", "Start" });
    else
        StartGuideQuestTutorialDialog();
}
static const WelcomeSteps::Fill welcome{ WelcomeStep::Tutorial,
    +[]() -> Task<> {
        TutorialDialogManager::OnGameStarted();
        co_return;
    } };
