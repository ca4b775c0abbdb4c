#include "battle/Debuffs.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/HitUtils.h"
#include "data/HeroTables.h"
#include "engine/Log.h"
#include <algorithm>

namespace {
enum class Kind { Burn, Damage, Slow };
struct DebuffKind {
    Kind kind;
    bool hasTableDuration = false; // whatever the caller says
    float fadeSeconds = 0;         // in which a slowing wears off
};
constexpr DebuffKind kinds[] = {
    // by DebuffId
    { Kind::Burn },
    { Kind::Burn },
    { Kind::Burn },
    { Kind::Burn, true },
    { Kind::Damage },
    { Kind::Damage },
    { Kind::Damage },
    { Kind::Damage },
    { Kind::Damage },
    { Kind::Slow, false, 0.5f },
    { Kind::Slow },
    { Kind::Slow, true },
    { Kind::Slow },
};
static_assert(std::size(kinds) == enumCount<DebuffId>);

MetaDebuffInfo OwnRow(const char* dataId, float duration)
{
    MetaDebuffInfo row;
    row.dataId = dataId;
    row.maxStackCount = 1;
    row.duration = duration;
    return row;
}

struct DebuffRows {
    const MetaDebuffInfo* byId[std::size(kinds)]{};
    bool isRead = false;
};
}

// The rows are looked for once; three debuffs work without one.
const MetaDebuffInfo* DebuffUtils::FindMetaDebuffInfo(DebuffId id)
{
    DebuffRows& rows = State<DebuffRows>();
    if (!std::exchange(rows.isRead, true)) {
        static const MetaDebuffInfo own[] = { OwnRow("dmgRateCheonpungYeolgongbu", 5), OwnRow("dmgRateStelePungsingyeolgye", 1),
            OwnRow("reduceAtkSpeedSteleDaejimyeoljin", 3) };
        const auto take = [&](const MetaDebuffInfo& row) {
            if (const auto known = EnumFromName<DebuffId>(row.dataId.Text()))
                if (auto& place = rows.byId[static_cast<int>(*known)]; !place)
                    place = &row;
        };
        for (const MetaDebuffInfo* row : MetaInfoManager::metaDebuffInfos)
            take(*row);
        std::ranges::for_each(own, take);
    }
    const MetaDebuffInfo* row = rows.byId[static_cast<int>(id)];
    if (!row)
        Log::ErrorOnce("[DebuffUtils] There is no row for " + EnumName(id));
    return row;
}

void DebuffController::ApplyDebuff(EnemyControllerBase& target, DebuffId id, int count, const DebuffParameters& parameters)
{
    const MetaDebuffInfo* row = DebuffUtils::FindMetaDebuffInfo(id);
    if (!row)
        return;
    Debuff& debuff = debuffs[static_cast<int>(id)];
    const bool wasOn = debuff.stack > 0;
    debuff.stack = std::clamp(debuff.stack + count, 0, std::max(0, row->maxStackCount));
    if (debuff.stack < 1)
        return wasOn ? End(debuff) : void();
    debuff.parameters = parameters;
    debuff.left = kinds[static_cast<int>(id)].hasTableDuration || parameters.duration <= 0 ? row->duration : parameters.duration;
    debuff.isEndless = debuff.left <= 0;
    if (!wasOn) {
        activeCount++;
        debuff.nextTick = row->tick;
        if (row->prefabPath)
            debuff.effect = EffectUtils::ShowOn(target, row->prefabPath);
    }
    FindFactors();
}

void DebuffController::Tick(EnemyControllerBase& target, float seconds)
{
    if (!activeCount)
        return;
    bool isFading = false;
    for (std::size_t i = 0; i < debuffs.size(); i++) {
        Debuff& debuff = debuffs[i];
        if (debuff.stack < 1)
            continue;
        debuff.left -= seconds;
        isFading |= kinds[i].fadeSeconds > 0 && debuff.left < kinds[i].fadeSeconds;
        if (kinds[i].kind == Kind::Burn && (debuff.nextTick -= seconds) <= 0)
            if (const float tick = DebuffUtils::FindMetaDebuffInfo(static_cast<DebuffId>(i))->tick; tick > 0) {
                debuff.nextTick += tick;
                static constexpr ElementType fire[] = { ElementType::Fire };
                const DebuffParameters& by = debuff.parameters;
                HitUtils::Strike(target, { by.attackMethod, fire, by.skillDataId, (by.dmgRate + 1) * debuff.stack });
                if (!activeCount) // it was his last one
                    return;
            }
        if (debuff.left <= 0 && !debuff.isEndless)
            End(debuff);
    }
    if (isFading)
        FindFactors();
}

void DebuffController::End(Debuff& debuff)
{
    debuff.stack = 0;
    activeCount--;
    if (debuff.effect)
        debuff.effect->Object().SetActive(false);
    debuff.effect = nullptr;
    FindFactors();
}

void DebuffController::Reset()
{
    for (Debuff& debuff : debuffs)
        if (debuff.stack > 0)
            End(debuff);
}

void DebuffController::FindFactors()
{
    damageFactor = 1;
    moveFactor = attackFactor = 1;
    for (std::size_t i = 0; i < debuffs.size(); i++) {
        const auto& [stack, left, isEndless, nextTick, by, effect] = debuffs[i];
        if (stack < 1)
            continue;
        if (kinds[i].kind == Kind::Damage)
            damageFactor *= 1 + by.dmgRate;
        else if (kinds[i].kind == Kind::Slow) {
            const float strength = kinds[i].fadeSeconds > 0 && !isEndless ? std::clamp(left / kinds[i].fadeSeconds, 0.0f, 1.0f) : 1;
            moveFactor *= 1 - by.reduceMoveSpeedRate * strength;
            attackFactor *= 1 - by.reduceAtkSpeedRate * strength;
        }
    }
}
