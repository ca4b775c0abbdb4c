#include "battle/ContentsGenerator.h"
#include "battle/EnemyUtils.h"
#include "data/GlobalValueUtils.h"
#include "engine/FirstOf.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "hud/ContentsPanel.h"

void ContentsGenerator::StartGenerate(int contentsId, int level)
{
    run = ContentsRun::Find(contentsId, level).value_or(ContentsRun());
    if (!run.row)
        return;
    Begin(run.limitSecond);
    SendFirst();
    ShowPanel();
}

void ContentsGenerator::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefrechChangeLanguage, [this] {
        if (auto* panel = dynamic_cast<ContentsPanel*>(FightPanel::Open()); panel && run.row)
            panel->SetInfo(ContentsRun::Find(run.row->id, run.level)->name);
    });
}

void ContentsGenerator::OnEnd(End end)
{
    if (end == End::PlayerDead)
        ToastPopup::CreatePopup("characterDie_retreat").Forget();
    EndRun(end);
}

EnemyControllerBase* ContentsGenerator::Boss() const
{
    const auto& enemies = GetEnemyList();
    return FirstOf(enemies, &EnemyControllerBase::isBoss);
}

std::vector<ContentsGenerator::Foe> ContentsGenerator::FindFoes() const
{
    std::vector<Foe> foes;
    for (const Name id : run.enemyIds)
        if (const MetaEnemyInfo* enemy = EnemyUtils::FindEnemyInfo(id))
            if (const MetaEnemyThemeInfo* theme = EnemyUtils::FindEnemyThemeInfo(enemy->themeId))
                foes.push_back(MakeFoe(*enemy, theme));
    return foes;
}

ContentsGenerator::Foe ContentsGenerator::MakeFoe(MetaEnemyInfo info, const MetaEnemyThemeInfo* theme) const
{
    info.weaknessTypes = run.weaknessTypes;
    return { std::make_shared<const MetaEnemyInfo>(std::move(info)), theme };
}

std::string ContentsGenerator::NameOf(const Foe& foe) { return Text(foe.theme->localId); }
float ContentsGenerator::RespawnSeconds() { return static_cast<float>(GlobalValueUtils::GetMetaValue("stageRespawnTime", 0)); }
