#include "battle/StageClearPopup.h"
#include "battle/EnemyUtils.h"
#include "battle/FightPanel.h"
#include "battle/MapUtils.h"
#include "battle/StageUtils.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "framework/SoundManager.h"

POPUP(StageClearPopup)
POPUP(BossAppearPopup)

Task<> StageClearPopup::CreatePopup(int stageLevel)
{
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(stageLevel);
    if (!stage)
        co_return;
    const std::string place = MapUtils::GetMapName(EnemyUtils::ComputeEnemyMapId(stage->_level));
    co_await CreatePopup(StageUtils::GetChapterString(stage->_chapter) + " " + place, StageUtils::GetStageString(stage->_stage));
}

Task<> StageClearPopup::CreatePopup(std::string name, std::string part)
{
    PopupManager::Instance()->HidePopup<BossAppearPopup>(); // he fell that quickly
    const Ref<StageClearPopup> popup = co_await PopupManager::CreatePopup<StageClearPopup>();
    if (!popup)
        co_return;
    popup->_chapterNumAndNameText->SetText(name);
    popup->_stageText->SetText(part);
    popup->_uiParticle->Restart();
    SoundManager::PlayBattle("Sfx_UI_StageClearPopup");
}

Task<> BossAppearPopup::CreatePopup(std::string bossName, Name face, bool isFirst)
{
    const Ref<BossAppearPopup> popup = co_await PopupManager::CreatePopup<BossAppearPopup>();
    if (!popup)
        co_return;
    popup->_nameText->SetText(bossName);
    popup->face->SetPicture(face);
    popup->dark->SetActive(isFirst);
    const FightPanel* panel = FightPanel::Open();
    popup->stroke->Rect()->SetAnchoredPosition({ 0, panel ? -panel->bannerDrop : 0 });
    SoundManager::PlayBattle("Sfx_UI_BossAppearPopup"); // not as the start opens it once, unseen
}

void BossAppearPopup::Show()
{
    CommonPopup::Show();
    HideLater().Forget();
}

LifeTask BossAppearPopup::HideLater()
{
    co_await GameTime::Delay(2.5);
    PopupManager::Instance()->HidePopup(this);
}
