#include "battle/StageClearPopup.h"
#include "battle/EnemyUtils.h"
#include "battle/MapUtils.h"
#include "battle/StageUtils.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "framework/SoundManager.h"

POPUP(StageClearPopup)
POPUP(BossAppearPopup)

Task<> StageClearPopup::CreatePopup(int stageLevel)
{
    PopupManager::Instance()->HidePopup<BossAppearPopup>(); // he fell that quickly
    const Ref<StageClearPopup> popup = co_await PopupManager::CreatePopup<StageClearPopup>();
    if (popup)
        popup->SetInfo(stageLevel);
}

void StageClearPopup::SetInfo(int stageLevel)
{
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(stageLevel);
    if (!stage)
        return;
    if (_chapterNumAndNameText)
        _chapterNumAndNameText->SetText(StageUtils::GetChapterString(stage->_chapter) + " " + MapUtils::GetMapName(EnemyUtils::ComputeEnemyMapId(stage->_level)));
    if (_stageText)
        _stageText->SetText(StageUtils::GetStageString(stage->_stage));
    if (_uiParticle)
        _uiParticle->Restart();
    SoundManager::PlayUI("Sfx_UI_StageClearPopup");
}

Task<> BossAppearPopup::CreatePopup(std::string bossName)
{
    const Ref<BossAppearPopup> popup = co_await PopupManager::CreatePopup<BossAppearPopup>();
    if (popup && popup->_nameText)
        popup->_nameText->SetText(bossName);
}

void BossAppearPopup::Show()
{
    CommonPopup::Show();
    SoundManager::PlayUI("Sfx_UI_BossAppearPopup");
    HideLater().Forget();
}

LifeTask BossAppearPopup::HideLater()
{
    co_await GameTime::Delay(2.5);
    PopupManager::Instance()->HidePopup(this);
}
