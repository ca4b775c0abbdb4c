/*
 * Raises neidan, origins and spirit in small steps, with one habit for each. The neidan habit
 * tries the neidan itself, then its base options, then the options that depend on luck, and stops
 * after the first stage that gets something done. The origins habit works through the panels
 * before the nodes. The spirit habit sets its locks first and then makes one try.
 */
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
        // The |= calls the level-up for each row even after one has succeeded, which || would not.
        for (const auto* row : MetaInfoManager::metaNeidanBaseOptionInfosWithId)
            isRaised |= NeidanUtils::NeidanBaseOptionLevelUp(row);
        // After a raised base option this returns at the first row; otherwise the first row on
        // which a try was made ends the run.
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
            // A panel is reinforced only when at least one of its elements is no longer asleep.
            const bool isAwake = row && !IsPanelMaxLevel(panelType) && CountElements(panelType, Asleep) < ElementCount;
            if (isAwake && ItemUtils::HasItem(row->nextLevelPriceItemId, row->nextLevelPriceItemAmount))
                ReinforcePanel(panelType);
        }
        constexpr int atOnce = 10; // levels, as by a hold
        // The node is sought anew in each round, since the raise before it can change the choice.
        for (int i = 0; i < atOnce; i++)
            if (const Node* node = FindNodeToRaise()) {
                IsNodeMaxLevel(*node) ? AddNodeAwakeLevel(*node) : AddNodeLevel(*node);
                EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
            }
    } };

static const Habits::Fill spirit{ Habit::Spirit,
    +[] {
        using namespace SpiritUtils;
        const auto type = FindToRaise();
        if (!type)
            return;
        for (const StatRow* row : GetStatRows(*type, GetSpiritLevel(*type)))
            GetOrCreateSlotInfo(row->slot, *type).is_lock = IsToKeep(*type, row->slot);
        Try(*type);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    } };
