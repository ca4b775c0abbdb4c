#include "growth/BookCaseInitializer.h"
#include "battle/EnemyUtils.h"
#include "battle/StageUtils.h"
#include "battle/StatKeyUtils.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "framework/ClaimDisplay.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ResourceToolTipPopup.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SpriteChanger.h"
#include "framework/SuccessMotion.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "framework/UIUtils.h"
#include "growth/BookUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/QuestLogPopup.h"
#include "quests/TutorialEffect.h"

COMPONENT(BookSetSlot)
COMPONENT(BookStatSlot)
COMPONENT(BookSlot)
COMPONENT(BookCaseInitializer)
TAB_PAGE(QuestLogPages, QuestLogTab::Book, BookCaseInitializer, "templates/growth/BookPage")

using Row = MetaBookInfo;

// --- an entry ---------------------------------------------------------------------------------------------------------

void BookSetSlot::OnCreated()
{
    Get<UIButton>()->onClick.Add([this] {
        if (const MetaEnemyThemeInfo* enemy = EnemyUtils::FindEnemyThemeInfo(thing))
            ResourceToolTipPopup::CreatePopupBeside(Text(enemy->localId), "", Object()).Forget();
        else
            ItemUtils::ShowInfo(thing, Object());
    });
}

static bool ShowsCounts(const Row& row) { return row.requireAmount > 0 && !BookUtils::IsMaxLevel(row.id); }

void BookSetSlot::SetInfo(const Row& row, Name id)
{
    thing = id;
    const Color reached = Color32{ 134, 235, 189 }, missing = Color32{ 255, 154, 130 }, dark{ 0.35f, 0.35f, 0.35f };
    const bool isEnemy = row.bookType == BookType::MonsterKill;
    const MetaEnemyThemeInfo* enemy = isEnemy ? EnemyUtils::FindEnemyThemeInfo(id) : nullptr;
    const MetaImageInfo* shown = isEnemy ? enemy : ItemUtils::FindImageInfo(id);
    const double has = enemy ? BookUtils::GetBookMissionProgress(enemy->id) : BookUtils::GetAwakeLevel(id);
    icon->SetPicture(shown ? shown->imgPath : Name());
    icon->color = (isEnemy ? BookUtils::GetBookLevel(row.id) < 1 && has < row.requireAmount : has < 0) ? dark : Color{};
    if (const auto* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, isEnemy ? RarityType::Common : ItemUtils::GetItemRarityType(id)))
        Get<Image>()->SetPicture(rarity->rarityBackImgPath);
    progressText->SetText(ShowsCounts(row) ? FormatNumber(std::max(has, 0.0), "N0") + "/" + FormatNumber(row.requireAmount, "N0") : "");
    progressText->color = has >= row.requireAmount ? reached : has < 0 ? missing : Color{};
}

void BookSetSlot::ShowLevel() { success->Play(); }

void BookStatSlot::SetInfo(const Row& row, StatId stat)
{
    const int level = BookUtils::GetBookLevel(row.id);
    const auto worth = [&](int at) { return "+" + StatKeyUtils::GetDescValueWithParam(stat, BookUtils::GetStatValue(row.id, stat, at)); };
    statName->SetText(StatKeyUtils::GetDescName(stat));
    now->SetText(level > 0 ? worth(level) : "");
    next->SetText(BookUtils::IsMaxLevel(row.id) ? "" : "› " + worth(level + 1));
}

void BookSlot::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshBookMonsterKill, { this, &BookSlot::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshEquipment, Handler<int>([this](int) { Refresh(); }));
}

void BookSlot::SetInfo(int bookId)
{
    id = bookId;
    Refresh();
}

void BookSlot::Refresh()
{
    if (id < 0)
        return;
    const Row& row = *BookUtils::FindBookCurrentLevelInfo(id);
    const int level = BookUtils::GetBookLevel(id);
    const bool isFull = BookUtils::IsMaxLevel(id), canRise = BookUtils::CanLevelUp(row);
    levelText->SetText((level > 0 ? "Lv." + std::to_string(level) + "  " : "") + Format(Text(row.localId), StageUtils::GetStageSimpleString(row.chapterLimit)));
    const bool isOfEnemies = row.bookType == BookType::MonsterKill;
    countedText->SetText(!isOfEnemies && ShowsCounts(row) ? Text("ui_awakening") : "");
    setSlotGenerator->Get<RowLayout>()->SetSpacing(isOfEnemies ? 80 : 24); // their counts are long
    setSlotGenerator->Show<BookSetSlot>(row.setIds, [&](BookSetSlot& slot, Name thing) { slot.SetInfo(row, thing); });
    stats->Show<BookStatSlot>(row.statIds, [&](BookStatSlot& slot, StatId stat) { slot.SetInfo(row, stat); });
    levelUpButton->GetInChildren<Label>()->SetText(Text(isFull ? "ui_max" : level > 0 ? "ui_levelUp" : "ui_claim"));
    levelUpButton->Get<UIButton>()->SetEnable(canRise);
    Get<ClaimDisplay>()->SetState(canRise ? ClaimState::Claimable : ClaimState::UnderWay);
    levelUpButton->Get<TutorialEffectGenerator>()->SetLeads(GuideQuestType::bookActivate, canRise);
}

void BookSlot::ClickLevelUpButton()
{
    if (!BookUtils::AddBookLevel(BookUtils::FindBookCurrentLevelInfo(id)))
        return ToastPopup::CreatePopup("require_awake_level_warning", { ToastPlace::underTitle }).Forget();
    ServerSaveUtils::UpdateServerInfos("BookLevelUp");
    SoundManager::PlayUI("Sfx_UI_LevelUp");
    UIUtils::Jump(levelText->Object());
    Refresh();
    for (const auto& slot : setSlotGenerator->GetSlots())
        slot->Get<BookSetSlot>()->ShowLevel();
}

// --- the book ---------------------------------------------------------------------------------------------------------

void BookCaseInitializer::OnCreated() { presetTypeUiTabGroupBase->SetOnSetTab({ this, &BookCaseInitializer::ClickTab }); }

void BookCaseInitializer::Init(std::string key)
{
    presetTypeUiTabGroupBase->SetKey(std::move(key));
    presetTypeUiTabGroupBase->Init();
    BookUtils::RefreshRedDot();
}

// An entry that belongs to another isn't listed before that one can be taken.
static bool IsListed(const Row& entry)
{
    const MetaBookInfo* before = nullptr;
    for (const Row* row : MetaInfoManager::metaBookInfos)
        if (!entry.appearDataId.IsEmpty() && row->dataId == entry.appearDataId) {
            before = row;
            break;
        }
    return entry.bookType == BookType::MonsterKill || !before || BookUtils::CanOwn(*before);
}

void BookCaseInitializer::ClickTab(const std::string& key)
{
    std::vector<const Row*> rows = BookUtils::GetEntries(EnumFromName<BookType>(key).value_or(BookType::Equip));
    std::erase_if(rows, [](const Row* row) { return !IsListed(*row); });
    entries->Show<BookSlot>(rows, [](BookSlot& slot, const Row* row) { slot.SetInfo(row->id); });
    ScrollRectUtils::ScrollToStart(*entries);
    for (const auto& tab : presetTypeUiTabGroupBase->Tabs()) {
        const auto behind = BookUtils::GetEntries(EnumFromName<BookType>(tab->GetKey()).value_or(BookType::Equip));
        const auto canRaise = [](const Row* row) { return BookUtils::CanLevelUp(*BookUtils::FindBookCurrentLevelInfo(row->id)); };
        const bool isNext = tab->GetKey() != key && std::ranges::any_of(behind, canRaise);
        tab->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(GuideQuestType::bookActivate, isNext);
    }
}
