#include "data/MasteryTables.h"
#include "framework/EventUtils.h"
#include "mastery/NeidanUtils.h"
#include "mastery/OriginsUtils.h"
#include "mastery/SpiritUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"

// What a plain player does with herbs, origin stones and dew.

static const Habits::Fill neidan{ Habit::Neidan,
    +[] {
        if (!ContentsLockUtils::CanEnterContents("CharacterTraining_Neidan") || NeidanUtils::NeidanLevelUp())
            return;
        bool isRaised = false;
        for (const auto* row : MetaInfoManager::metaNeidanBaseOptionInfosWithId)
            isRaised |= NeidanUtils::NeidanBaseOptionLevelUp(row);
        for (const auto* row : MetaInfoManager::metaNeidanOptionInfos) // luck gets what the lines leave; he takes what comes
            if (isRaised || NeidanUtils::NeidanOptionLevelUpBatch(row, NeidanUtils::GetNeidanOptionLevelMax()).made > 0)
                return;
    } };

static const Habits::Fill origins{ Habit::Origins,
    +[] {
        using namespace OriginsUtils;
        if (!ContentsLockUtils::CanEnterContents("CharacterTraining_Origins"))
            return;
        for (int panelType = 1; panelType <= PanelCount && IsPanelOpen(panelType); panelType++) {
            for (int element = 1; element <= ElementCount; element++)
                if (CanWakeElement(panelType, element) == WakeCheck::Allowed)
                    WakeElement(panelType, element);
            const Panel* row = FindPanelInForce(panelType);
            const bool isAwake = row && !IsPanelMaxLevel(panelType) && CountElements(panelType, Asleep) < ElementCount;
            if (isAwake && ItemUtils::HasItem(row->nextLevelPriceItemId, row->nextLevelPriceItemAmount))
                ReinforcePanel(panelType);
            for (const Node* node : FindMetaNodeInfos(panelType)) {
                if (!IsNodeUnlocked(*node) || IsNodeComplete(*node))
                    continue;
                if (IsNodeMaxLevel(*node)) {
                    if (ItemUtils::HasItem(node->priceItemId, ComputeAwakePrice(*node)))
                        AddNodeAwakeLevel(*node);
                } else if (ItemUtils::HasItem(node->priceItemId, ComputeRequirePrice(*node))) {
                    AddNodeLevel(*node);
                    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
                }
            }
        }
    } };

// In a new grade all stats begin at their lowest, so he wants to be able to pay for a draw after a success. What came out well he keeps.
static const Habits::Fill spirit{ Habit::Spirit,
    +[] {
        using namespace SpiritUtils;
        for (const SpiritType type : { SpiritType::Mountain, SpiritType::DarkAltar }) {
            if (!ContentsLockUtils::CanEnterContents(GetLockId(type)))
                continue;
            const int grade = GetSpiritLevel(type);
            const LevelRow *present = FindMetaLevelInfo(type, grade), *next = FindMetaLevelInfo(type, grade + 1);
            bool isNew = true;
            for (const auto* row : GetStatRows(type, grade)) {
                const int drawn = GetSlotStatLevel(type, row->slot);
                isNew &= drawn == 0;
                if (GetSpiritGradeByProbValue(drawn) >= (next ? 4 : 6))
                    GetOrCreateSlotInfo(row->slot, type).is_lock = true;
            }
            const double price = present->priceValue + (isNew || !next ? 0 : next->priceValue);
            if (CanTry(type) == TryCheck::Allowed && ItemUtils::HasItem(present->priceItemId, price)) {
                Try(type);
                EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
            }
        }
    } };
