#pragma once
#include "engine/Fields.h"

// What can be told to the whole game. The numbers are the places in this list.
NAMED_ENUM(EventName, GameStarted, PopupShow, PopupHide, StageTransition, RefreshStagePreset, RefreshStat, RefreshContentsOption, RefreshCostumeInfo,
    RefreshCostumeAwakeInfo, RefreshSkin, EnemyDeath, RefreshMission, ItemGain, DropItemGain, DropExpGain, RefreshItemAmount, RefreshSkillInfo,
    RefreshSkillRedDots, RefreshSkillEquip, RefreshPassiveSkillInfo, RefreshPassiveSkillRedDots, RefreshPassiveSkillEquip, RefreshPetInfo, RefreshPetEquip,
    RefreshPetRedDots, RefreshCostumeEquip, RefreshBloodInfo, RefreshEquipment, RefreshEquipSlotFocus, RefreshRank, ArtifactMakeStart, ArtifactMakeComplete,
    RefreshArtifact, ArtifactLevelUpEnd, RefreshGuildInfo, RefreshGuildBuff, RefreshAdBuff, RefreshStage, RefreshResetMaxAndHP, RefreshEquipmentSummon,
    RefreshTacticsSummon, RefreshAltar, RefreshDps, BuyProduct, PurchaseSuccess, RefreshNickname, RefreshProfile, LevelUp, PlayerDashStart, PlayerDashEnd,
    PlayerForceMoveStart, PlayerForceMoveEnd, PlayerNormalAttack, PlayerNormalDashAttack, RefreshEventCashBack, RefreshRefundAttendance, RefreshQuestReceive,
    RefreshEventPass, RefreshEventCostumePass, RefreshEventCollection, RefreshEventPassMission, RefreshInventory, SleepModeStart, SleepModeEnd, PlayerDeath,
    RefreshExp, KillContentsEnemy, RefreshPost, RefreshNotice, RefreshQuest, RefreshPromotion, RefreshGuideQuest, RefreshGuideQuestEffect, RefreshGoldAmount,
    RefreshAutoHunt, RefreshAdTimer, RefreshLevelStat, RefreshEvent, RefreshChat, RefreshEquipmentItemOption, ShopPopupClose, RefreshContentLock,
    RefreshAjitoBuild, RefreshAjitoBuildReward, RefreshEnemyTakeDamage, SetEquip, RefreshBookMonsterKill, RefreshEventGame, SelectedArtifactTab,
    SelectedContentsChallengeTab, ClearTutorialDialog, RefreshSpecialShop, RefreshDailyTicketPackage, RefreshDailyTimeReward, SelectedTrainingTab,
    SelectedTemperingTab, SelectedBloodTab, SelectedPassiveSkillTab, SelectedPetTab, SelectedSteleTab, SelectedSummonSkillTab, SelectedSummonCommonTab,
    RefreshNewbieMission, RefreshEventSeason, RefreshEventSeasonExchange, RefreshEventSeasonExchangeUI, RefreshGuardianInfo, RefreshGuardianEquip,
    RefreshGuardianStatInfo, RefreshNeidan, RefreshOffering, RefrechChangeLanguage, RefreshConquest, RefreshWorldBoss, RefreshPerkUI, HidePerkInfoPopup,
    RefreshConquestMission, RefreshAlchemyInfo, RefreshOrigins, RefreshOriginsPanel, RefreshOriginsNode, RefreshSpirit, RefreshAjitoResearch,
    RefreshBoostingMission, RefreshBoostingBuff, RefreshEventNewbieStage, RefreshSteleInfo, RefreshSteleEquip, SelectedPerkTab, SelectedNeidanTab,
    SelectedGuardianTab)
