/*
 * Fills the dungeon cards of the road and answers their buttons. The table of places gives each
 * one a name and a template, and SetInfo then ties a card to its dungeon row. A ContentsSlot
 * redraws progress, sweep and challenge in Refresh, which runs again when its tickets change; a
 * ContentsElementSlot is drawn once per SetInfo. The buttons work on the row kept by SetInfo, so
 * that call has to come first.
 */
#include "dungeons/ContentsSlot.h"
#include "battle/ContentsRuns.h"
#include "battle/DamageRace.h"
#include "conquest/RankPopup.h"
#include "conquest/RankUtils.h"
#include "data/ResetRules.h"
#include "displays/ItemDisplay.h"
#include "displays/LockCover.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsSwitches.h"
#include "dungeons/ContentsUtils.h"
#include "dungeons/ElementContentsPopup.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "quests/NextDungeon.h"
#include "quests/TutorialEffect.h"
#include "tactics/ElementSlot.h"

COMPONENT(ContentsSlot)
COMPONENT(ContentsElementSlot)

static constexpr const char *dungeonCard = "templates/dungeons/DungeonCard", *elementsCard = "templates/dungeons/ElementsCard",
                            *abyssCard = "templates/dungeons/AbyssCard";
static const ContentsCards::Fill cards[] = {
    { ContentsPlace::Tower, +[] { return ContentsCardInfo{ "dungeon_tower", dungeonCard }; } },
    { ContentsPlace::Tower2, +[] { return ContentsCardInfo{ "dungeon_tower2", dungeonCard }; } },
    { ContentsPlace::DragonPlace, +[] { return ContentsCardInfo{ "dungeon_Boss", dungeonCard }; } },
    { ContentsPlace::ElementTower, +[] { return ContentsCardInfo{ "dungeon_element", elementsCard }; } },
    { ContentsPlace::Abyss, +[] { return ContentsCardInfo{ "dungeon_abyss", abyssCard }; } },
};
// The element towers and the abyss have templates of their own but share one class, so
// ContentsElementSlot has to cope with both layouts.
static const NeededTemplates templates{ [] {
    return std::vector{ NeededTemplate::With<ContentsSlot>(dungeonCard), NeededTemplate::With<ContentsElementSlot>(elementsCard),
        NeededTemplate::With<ContentsElementSlot>(abyssCard) };
} };

// --- fought again and again -------------------------------------------------------------------------------------------

void ContentsSlot::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshItemAmount, { this, &ContentsSlot::OnEventItemGain }); }

void ContentsSlot::SetInfo(const MetaContentsInfo& row)
{
    // Only the address is kept, so the row must outlive the card. Refresh and the buttons read it
    // without a check.
    _metaInfo = &row;
    scene->SetPicture(row.imgPath3);
    _icon->ChangeSprite(row.imgPath);
    _name->SetText(Text(row.localId));
    NextDungeon::LeadInto(row, _sweepBtn->Object(), _challengeBtn->Object());
    const Name lockId = ContentsUtils::GetLockId(row);
    // Without a lock id the cover gets an empty text instead of a lock.
    lockId ? _lockGbj->SetLock(lockId) : _lockGbj->SetText("");
    Refresh();
}

// Shows one reward of a list, or hides its display when the list is too short: with a single
// reward, index 1 shows nothing. The amount includes the player's gain rate, so it can differ from
// the one in the row.
static void Show(PriceDisplay& display, const ItemAmounts& rewards, std::size_t index)
{
    display.Object().SetActive(index < rewards.size());
    if (index < rewards.size())
        display.SetInfo(rewards[index].itemId, ItemUtils::WithGainRate(rewards[index].itemId, rewards[index].amount));
}

// An empty text also switches the label's object off, so callers pass "" for whatever doesn't
// apply to their dungeon.
static void Say(Label& label, const std::string& text)
{
    label.SetText(text);
    label.Object().SetActive(!text.empty());
}
static std::string StageText(const MetaContentsInfo& row, int stage) { return Format(Text(row.stageLocalId), stage); }
static bool IsDragon(const MetaContentsInfo& row) { return row.contentsType == ContentsType::DragonPlace; }

void ContentsSlot::Refresh()
{
    ShowProgress();
    preset->SetInfo(*_metaInfo);
    // The dragon's card has no switch for automatic runs, though the switch still gets its row
    // below.
    autoChallenge->Object().SetActive(!IsDragon(*_metaInfo));
    autoChallenge->SetInfo(*_metaInfo);
    ShowSweep();
    ShowChallenge();
}

// A tower's floor and the dragon's level stand below the name, stages over the buttons.
void ContentsSlot::ShowProgress()
{
    const MetaContentsInfo& row = *_metaInfo;
    const auto tower = ContentsChallenge::FindTower(row);
    const int level = ContentsChallenge::GetNextLevel(row);
    // Stays 0 for all but the dragon, and also until the server's player info is there. A 0 hides
    // the high score further down.
    const double best = IsDragon(row) && PlayerUtils::IsServerInfo() ? PlayerUtils::CurrServerInfo()->dealRankHighScore.Get() : 0;
    // The dragon's level isn't stored but looked up from the best damage. Null means that no level
    // is reached, and the line below the name is then hidden.
    const auto* dragon = IsDragon(row) ? BossLevels(MetaInfoManager::metaContentsDragonPlaceInfos).FindReached(best) : nullptr;
    Say(*progressText, tower ? StageText(row, level) : dragon ? StageText(row, dragon->level) : "");
    Say(*_highScore, best > 0 ? Format(Text("ui_best"), NumberUtils::ComputeNumberString(best, 2)) : "");
    const std::vector<ElementType>& weaknesses = ContentsChallenge::GetWeaknesses(row);
    _weaknesses->Show<ElementSlot>(weaknesses, [](ElementSlot& slot, ElementType element) { slot.SetInfo(element); });
    // The caption is left out for towers, even when the slots above show weaknesses.
    weaknessText->Object().SetActive(!weaknesses.empty() && !tower);
}

void ContentsSlot::ShowSweep()
{
    const MetaContentsInfo& row = *_metaInfo;
    const auto sweep = ContentsChallenge::FindSweep(row);
    // The dragon and the normal tower have a ranking, and for them the rank button replaces the
    // sweep button.
    const bool isTower = ContentsChallenge::FindTower(row).has_value(), isRanked = IsDragon(row) || row.contentsType == ContentsType::NormalTower;
    _rankBtn->Object().SetActive(isRanked);
    _sweepBtn->Object().SetActive(!isRanked && (sweep || isTower)); // a tower says what is missing
    // Without a sweep the first test decides, so the ticket of an empty result is never read. A
    // tower that can't be swept thus keeps a visible button that refuses.
    _sweepBtn->SetRefusing(!sweep || !ItemUtils::HasItem(sweep->ticket));
    // Stage and reward of the sweep are for dungeons with stages; a tower shows its button alone.
    _sweepGbj->SetActive(sweep && !isTower);
    if (sweep && !isTower) {
        _sweepStageNum->SetText(StageText(row, ContentsUtils::GetSweptStage(row)));
        Show(*_sweepReward, sweep->rewards, 0);
    }
}

void ContentsSlot::ShowChallenge()
{
    const MetaContentsInfo& row = *_metaInfo;
    const bool isTower = ContentsChallenge::FindTower(row).has_value();
    const ItemAmounts rewards = ContentsChallenge::GetRewards(row);
    challengeInfo->SetActive(!rewards.empty());
    // Towers and the dragon have their level below the name already, so it isn't repeated here.
    Say(*_challengeStageNum, isTower || IsDragon(row) ? "" : StageText(row, ContentsChallenge::GetNextLevel(row)));
    Show(*_challengeReward, rewards, 0);
    // Only a tower shows a second reward. Others pass an empty list, in which index 1 doesn't
    // exist, and so the display is hidden.
    Show(*_challengeReward2, isTower ? rewards : ItemAmounts(), 1);

    // An empty name means that entry costs no ticket: the button gets its other text, the price is
    // hidden, and a lack of tickets can't make the button refuse.
    const Name ticket = ContentsRuns::FindTicket(row);
    _enterBtnName->SetText(Text(ticket ? "challenge" : "challenge_tower"));
    _enterPrice->Object().SetActive(static_cast<bool>(ticket));
    _enterPrice->SetInfo(ticket, 1);
    _challengeBtn->SetRefusing(ContentsChallenge::IsDone(row) || (ticket && !ItemUtils::HasItem(ticket)));
}

void ContentsSlot::OnEventItemGain(Name itemId)
{
    // Listening starts when the card is enabled, which may be before SetInfo, hence the test for
    // null. Other items change nothing that the card shows, apart from the ticket id that counts
    // here for each dungeon.
    if (_metaInfo && (itemId == _metaInfo->enterItemId || itemId == ItemUtils::ITEM_ID_ALL_ENTER_TICKET))
        Refresh();
}

void ContentsSlot::OnClickSweep() { ContentsChallenge::OfferSweep(*_metaInfo); }
void ContentsSlot::OnClickRank()
{
    // The rank button is shown for two kinds only, so whatever isn't the dragon is the normal
    // tower.
    const bool isDragon = _metaInfo->contentsType == ContentsType::DragonPlace;
    RankPopup::CreatePopup(isDragon ? RankUtils::RankDailyDealName : RankUtils::RankWeeklyNormalTowerName).Forget();
}
void ContentsSlot::OnClickChallenge() { ContentsChallenge::StartFromRoad(*_metaInfo); }

// --- one for each element ---------------------------------------------------------------------------------------------

void ContentsElementSlot::SetInfo(const MetaContentsInfo& row)
{
    // Kept for OnClickChallenge, which picks the screen by the row's type.
    _metaInfo = &row;
    _name->SetText(Text(row.localId));
    _lockGbj->SetLock(ContentsUtils::GetLockId(row));
    NextDungeon::LeadToCard(row, Object().GetInChildren<TutorialEffectGenerator>()->Object());
    const bool isAbyss = row.contentsType == ContentsType::Abyss;
    int highest = 0;
    for (std::size_t i = 0; i < stageNumTexts.size(); i++) {
        // Labels are matched to elements by position: the label at index 0 belongs to the element
        // with value 1. The order in the template must therefore follow the enum.
        const auto element = static_cast<ElementType>(i + 1);
        // Abyss stages count from 0, so stage 4 is shown as 5, and -1 for none yet becomes 0.
        // Towers count from 1 and show the floor that is played next, not the last one cleared.
        const int reached = isAbyss ? ContentsAbyssUtils::GetCurrentStage(element) + 1 : ContentsTowerUtils::GetCurFloor(ContentsTowerUtils::TowerOf(element));
        stageNumTexts[i]->SetText(std::to_string(reached));
        highest = std::max(highest, reached);
    }
    highestStageNumText->SetText(Format(Text(isAbyss ? "dungeon_abyss_level_2" : "dungeon_level_tower"), highest));
    // The timer is optional, unlike the Needed fields, so a template may do without it.
    if (resetRemainTimer)
        resetRemainTimer->SetInfo(ResetRules::NextWeek(GameUtils::GetKstTime()).ticks);
}

// Both screens cover all elements, so neither is told which one to open with.
void ContentsElementSlot::OnClickChallenge()
{
    if (_metaInfo->contentsType == ContentsType::Abyss)
        ContentsAbyssDetailPopup::CreatePopup().Forget();
    else
        ContentsElementTowerPopup::CreatePopup().Forget();
}
