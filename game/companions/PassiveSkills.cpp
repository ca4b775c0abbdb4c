#include "companions/PassiveSkills.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "companions/CompanionShot.h"
#include "engine/DeveloperCommand.h"
#include "engine/Figure.h"
#include "engine/Template.h"
#include "framework/EventUtils.h"
#include "framework/SettingUtils.h"
#include "start/GameStart.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleUtils.h"
#include <cmath>

COMPONENT(PassiveSkillBase)
COMPONENT(PassiveSkillManager)
COMPONENT(MythSkillPassiveStatManager)

static const StartSteps::Fill myths{ StartStep::MythStats,
    +[]() -> Task<> {
        MythSkillPassiveStatManager::Instance();
        co_return;
    } };
static const StartSteps::Fill passives{ StartStep::Passives,
    +[]() -> Task<> {
        PassiveSkillManager::Instance()->Refresh();
        co_return;
    } };
static const FightStarts::Fill fight{ FightStart::PassiveSkills, +[] { PassiveSkillManager::Instance()->BeginFight(); } };

static const NeededTemplates templates{ [] {
    std::vector<NeededTemplate> needed;
    for (const MetaPassiveSkillInfo* row : MetaInfoManager::metaPassiveSkillInfos1) {
        needed.push_back(NeededTemplate::With<PassiveSkillBase>(row->prefabPath));
        for (const Name shot : { row->prefabPath2, row->prefabPath4 })
            if (shot.Text().starts_with("templates/passives/"))
                needed.push_back(NeededTemplate::With<CompanionShot>(shot));
    }
    return needed;
} };

void PassiveSkillBase::OnCreated()
{
    for (Component* component : Object().Components())
        if (auto* part = dynamic_cast<PassivePart*>(component))
            parts.push_back(part);
    figures = Object().GetAllInChildren<Figure>(GameObject::Hidden::Include);
}

void PassiveSkillBase::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshStat, { this, &PassiveSkillBase::Refresh }); }

void PassiveSkillBase::SetInfo(const MetaPassiveSkillInfo& row, int)
{
    MetaInfo = &row;
    Refresh();
    OnLateFrame();
    Replay();
}

void PassiveSkillBase::Refresh()
{
    if (MetaInfo)
        for (PassivePart* part : parts)
            part->OnRefresh(*this);
}

double PassiveSkillBase::LevelValue(int parameter) const { return PassiveSkillUtils.GetLevelParam(Row(), static_cast<std::size_t>(parameter) - 1); }
double PassiveSkillBase::AwakeValue(int parameter) const { return PassiveSkillUtils.GetAwakeParam(Row(), static_cast<std::size_t>(parameter) - 1); }
void PassiveSkillBase::RollSteleDmgMultiplier() { SteleDmgMultiplier = SteleUtils.RollPassiveSkillDmgMultiplier(Row().dataId); }

void PassiveSkillBase::OnLateFrame()
{
    if (const PlayerController* hero = State<PlayerValues>().playerController.Get())
        Object().SetPosition(hero->Object().Position());
    for (const Figure* figure : figures)
        figure->Object().SetActive(!State<SettingUtils>().simpleEffectOn);
}

void PassiveSkillBase::Replay()
{
    static const Name cast = "cast"; // comes with what it releases: until then it is over
    const float share = orbit > 0 ? std::fmod(static_cast<float>(GameTime::RealSeconds()), orbit) / orbit : 0;
    for (Figure* figure : figures)
        if (figure->IsActive() && figure->Playing())
            figure->Play(figure->Playing(), { .share = figure->Playing() == cast ? 1 : share });
}

// --- myth skills ------------------------------------------------------------------------------------------------------

void MythSkillPassiveStatManager::OnFrame()
{
    auto& rates = State<PlayerStats>().dmgRates_byMythSkill;
    rates.fill(0);
    if (!PlayerUtils::IsServerInfo())
        return;
    const int preset = PlayerUtils::GetCurrentPresetId();
    constexpr std::size_t bonus = 4;
    for (int place = 0; place < SkillUtils.Kind().places; place++)
        if (const MetaSkillInfo* row = SkillUtils.GetEquipMetaInfo(place, preset); row && row->rarityType == static_cast<int>(RarityType::Myth))
            rates[static_cast<std::size_t>(row->mainElement.value)] += SkillUtils.GetLevelParam(*row, bonus) + SkillUtils.GetAwakeParam(*row, 0);
}
