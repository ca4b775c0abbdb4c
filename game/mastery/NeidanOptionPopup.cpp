/*
 * Shows the neidan options with their tries, and in a second popup the list of all neidans. A
 * click in an option's slot goes through its event to NeidanOptionPopup, which asks NeidanUtils to
 * try or reset and then tells the result by sound, toast and popping marks. Slots redraw
 * themselves from NeidanUtils on RefreshNeidan. The quick reinforce target is shared state: it
 * decides the price a slot shows, how many tries a click makes and whether a reset asks first.
 */
#include "mastery/NeidanOptionPopup.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/UIButton.h"
#include "mastery/NeidanUtils.h"
#include <algorithm>

COMPONENT(NeidanPath)
COMPONENT(TryMark)
COMPONENT(NeidanOptionSlot)
POPUP(NeidanOptionPopup)
COMPONENT(NeidanDescSlot)
POPUP(NeidanDescPopup)

using namespace NeidanUtils;

void NeidanPath::OnEnabled()
{
    // Puts the current neidan in the middle: with 5 stages and id 7 the stages show ids 5 to 9.
    // Ids without a row, such as those past the last neidan, leave their stage hidden, so the
    // others keep their places.
    const int first = CurNeidanId() - static_cast<int>(stages.size() / 2);
    for (std::size_t i = 0; i < stages.size(); i++) {
        const NeidanUtils::Row* row = FindMetaNeidanInfoWithId(first + static_cast<int>(i));
        stages[i]->Object().SetActive(row);
        if (row)
            stages[i]->SetPicture(row->imgPath);
    }
}

// --- an option --------------------------------------------------------------------------------------------------------

void TryMark::Show(State next)
{
    constexpr const char* pictures[] = { "pictures/ui/step-off", "pictures/ui/step-on", "pictures/growth/step-failed" };
    // The pictures are picked by the number of the state, so their order has to follow the enum. A
    // pop stopped halfway would leave the mark at an odd size, hence the reset of the scale.
    state = next;
    popping.Kill();
    mark->Object().SetLocalScale({ 1, 1, 1 });
    mark->SetPicture(pictures[static_cast<std::size_t>(next)]);
}

void TryMark::Pop(float delay)
{
    // The mark shrinks at once and stays small until its delay is over, so a row of marks pops one
    // after another.
    mark->Object().SetLocalScale({ 0.2f, 0.2f, 1 });
    popping =
        Tween::Start(Shown())
            .Interval(delay)
            .Append(To::Scale(mark->Object(), 1.2f, 0.12f, Ease::OutCubic))
            .Append(To::Scale(mark->Object(), 1, 0.12f))
            .OnComplete([this] {
                if (state == State::Success)
                    success->Play();
            });
}

void NeidanOptionSlot::SetInfo(const Option* row)
{
    metaNeidanOptionInfo = row;
    RefreshCellView();
}

void NeidanOptionSlot::RefreshCellView()
{
    const Option* row = metaNeidanOptionInfo;
    // An empty slot, or an option whose neidan has no row, leaves the cell as it was.
    const NeidanUtils::Row* neidan = row ? FindMetaNeidanInfoWithId(row->requireNeidanId) : nullptr;
    if (!neidan)
        return;
    const std::string neidanName = Text(neidan->localId);
    neidanSprite->SetPicture(neidan->imgPath);
    neidanOptionNameText->SetText(neidanName);
    statText->SetText(GetNeidanOptionStatText(row));

    const std::vector<bool> tries = GetNeidanOptionLevelUpResult(row);
    // Marks past the recorded tries are open: after a success and a failure, the first two marks
    // show these and the rest stay open.
    for (std::size_t i = 0; i < levelToggles.size(); i++)
        levelToggles[i]->Show(i >= tries.size() ? TryMark::State::Open : tries[i] ? TryMark::State::Success : TryMark::State::Failure);

    // Just one of three things shows: the mark for the highest level, the level-up button while
    // tries remain, or the reset button once they are used up below that level.
    const bool isMax = GetNeidanOptionLevel(row) >= GetNeidanOptionLevelMax(), hasTries = GetRemainNeidanOptionLevelUpCount(row) > 0;
    const int target = NeidanOptionPopup::CurrentBatchTargetTryCount();
    // With a quick target the price covers the tries still to be made up to the batch count;
    // otherwise it is that of a single try.
    const double each = GetNeidanOptionLevelUpPriceAmount(row), price = target > 0 ? GetNeidanOptionLevelUpPriceAmountForRemaining(row, target) : each;
    levelUpChanceText->SetText(isMax || !hasTries ? "" : Format(Text("chance_rate"), FormatNumber(GetNeidanOptionLevelUpChance(row) * 100, "0.###")));
    levelUpBtn->Object().SetActive(!isMax && hasTries);
    levelUpPriceDisplay->SetInfo(row->levelUpPriceItemId, price, each);
    levelResetBtn->SetActive(!isMax && !hasTries);
    maxGbj->SetActive(isMax);

    const bool isLocked = CurNeidanId() < row->requireNeidanId;
    openGbj->SetActive(!isLocked);
    lockGbj->SetActive(isLocked);
    // Copies the text set above, so the stat text has to be filled first.
    lockNameText->SetText(statText->Text());
    lockMsgText->SetText(Format(Text("neidanOptUnlock"), neidanName));
}

void NeidanOptionSlot::PlayTries(int count)
{
    constexpr float apart = 0.05f;
    // Pops the newest marks, so the tries must already be recorded. With 7 recorded and a count of
    // 3, marks 4, 5 and 6 pop after 0, 0.05 and 0.1 seconds. The bounds cover a count above the
    // recorded tries and more tries than marks.
    const int end = static_cast<int>(GetNeidanOptionLevelUpResult(metaNeidanOptionInfo).size());
    for (int i = std::max(end - count, 0), n = 0; i < std::min(end, static_cast<int>(levelToggles.size())); i++, n++)
        levelToggles[static_cast<std::size_t>(i)]->Pop(apart * static_cast<float>(n));
}

void NeidanOptionSlot::OnClickLevelUpBtn()
{
    // Clicks within 0.2 seconds of the last accepted one are dropped.
    if (isResting)
        return;
    onClickLevelUp();
    Rest();
}
LifeTask NeidanOptionSlot::Rest()
{
    isResting = true;
    co_await GameTime::Delay(0.2f);
    isResting = false;
}

// --- all of them ------------------------------------------------------------------------------------------------------

namespace {
// The level for which a player tries: below it an option is reset without a question. It holds for the whole run.
struct QuickReinforce {
    std::size_t _quickReinforceOptionIndex = 0;
};
// -1 turns quick reinforce off; the other entries are the levels to aim for.
constexpr int _quickReinforceOptionCycle[] = { -1, 7, 8, 9 };
constexpr int BATCH_TARGET_TRY_COUNT = 10;
int QuickTarget() { return _quickReinforceOptionCycle[State<QuickReinforce>()._quickReinforceOptionIndex]; }

const ToastOptions refused{};
const ToastOptions done{ .isDone = true };
void TellLack(const Option& row) { ToastPopupWithImage::CreatePopupWithLackMsg(row.levelUpPriceItemId).Forget(); }
}

int NeidanOptionPopup::CurrentBatchTargetTryCount() { return QuickTarget() < 0 ? 0 : BATCH_TARGET_TRY_COUNT; }

void NeidanOptionPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshNeidan, Handler<>([this] { slotScroller->Refresh(); }));
}

void NeidanOptionPopup::SetInfo()
{
    ShowQuickReinforce();
    const auto& options = MetaInfoManager::metaNeidanOptionInfos;
    slotScroller->Show<NeidanOptionSlot>(std::vector<const Option*>(options.begin(), options.end()), [this](NeidanOptionSlot& slot, const Option* row) {
        slot.SetInfo(row);
        // The handlers are cleared first, because a slot filled a second time would otherwise
        // answer one click with two tries.
        slot.onClickLevelUp.Clear();
        slot.onClickLevelUp.Add([this, &slot] { OnClickNeidanOptionLevelUp(slot); });
        slot.onClickLevelReset.Clear();
        slot.onClickLevelReset.Add([this, &slot] { OnClickNeidanOptionLevelReset(slot); });
    });
    // The newest that are open.
    const auto isOpen = [](const Option* row) { return row->requireNeidanId <= CurNeidanId(); };
    // Leaves up to five open options in view from the top: 12 open ones give index 7, fewer than 5
    // give 0. This counts on options being listed in the order they open. The difference is
    // clamped while still signed, as a negative one would become a huge index.
    slotScroller->JumpTo(static_cast<std::size_t>(std::max<std::ptrdiff_t>(std::ranges::count_if(options, isOpen) - 5, 0)));
}

void NeidanOptionPopup::ShowQuickReinforce()
{
    _quickReinforceOptionText->SetText(
        QuickTarget() < 0 ? Text("neidan_option_quick_reinforce_release") : Format(Text("neidan_option_quick_reinforce_option"), QuickTarget()));
}

void NeidanOptionPopup::OnClickQuickReinforceOption()
{
    std::size_t& index = State<QuickReinforce>()._quickReinforceOptionIndex;
    index = (index + 1) % std::size(_quickReinforceOptionCycle);
    ShowQuickReinforce();
    // The slots follow the target too, since it changes the price on their buttons.
    slotScroller->Refresh();
}

void NeidanOptionPopup::OnClickNeidanOptionLevelUp(NeidanOptionSlot& slot)
{
    const Option& row = *slot.Row();
    // The target is the total number of tries, not how many to add. Without quick reinforce, 3
    // recorded tries give a target of 4, which is one more; with it, the same option goes on
    // towards 10.
    const int target = CurrentBatchTargetTryCount() > 0 ? CurrentBatchTargetTryCount() : static_cast<int>(GetNeidanOptionLevelUpResult(&row).size()) + 1;
    const Tries tries = NeidanOptionLevelUpBatch(&row, target);
    if (tries.made > 0) {
        // One success in the batch is enough for the sound and toast of success.
        const bool isSuccess = tries.successes > 0;
        SoundManager::PlayUI(isSuccess ? "Sfx_UI_NeidanOptionSuccess" : "Sfx_UI_NeidanOptionFail");
        ToastPopup::CreatePopup(isSuccess ? "neidanOpt_success" : "neidanOpt_fail", isSuccess ? done : refused).Forget();
        slot.PlayTries(tries.made);
    }
    // Can follow a result toast, when the price could no longer be paid partway through the batch.
    if (tries.last == OptionCheck::TooDear)
        TellLack(row);
}

void NeidanOptionPopup::OnClickNeidanOptionLevelReset(NeidanOptionSlot& slot)
{
    // Keeps the row rather than the slot, since the answer to the question comes later and the
    // slot may show another option by then.
    const auto reset = [row = slot.Row()] {
        if (NeidanOptionLevelReset(row))
            ToastPopup::CreatePopup("neidan_init", done).Forget();
    };
    // With a target of 8, an option at level 6 is reset at once, while one at level 8 asks first.
    // With quick reinforce off, the question always comes.
    if (QuickTarget() > 0 && GetNeidanOptionLevel(slot.Row()) < QuickTarget())
        reset();
    else
        YNPopup::CreatePopup("neidanOpt_reset_ask", reset).Forget();
}

// --- all neidans ------------------------------------------------------------------------------------------------------

void NeidanDescSlot::SetInfo(const NeidanUtils::Row& row)
{
    neidanSprite->SetPicture(row.imgPath);
    neidanNameText->SetText(Text(row.localId));
    statText->SetText(GetNeidanStatText(&row));
    optionCountText->SetText(Format(Text("option_count"), row.optionCount));
    curNeidanEquipIconGbj->SetActive(row.id == CurNeidanId());
    shade->SetActive(row.id > CurNeidanId());
}

void NeidanDescPopup::SetInfo()
{
    const auto& neidans = MetaInfoManager::metaNeidanInfos;
    const std::vector<const NeidanUtils::Row*> rows(neidans.begin(), neidans.end());
    slotScroller->Show<NeidanDescSlot>(rows, [](NeidanDescSlot& slot, const NeidanUtils::Row* row) { slot.SetInfo(*row); });
    // With ids counted from 1 in list order, id 7 stands at index 6 and the list jumps to 4, so
    // two earlier neidans stay visible above it.
    slotScroller->JumpTo(static_cast<std::size_t>(std::max(CurNeidanId() - 3, 0)));
}
