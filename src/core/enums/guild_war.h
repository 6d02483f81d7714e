// The guild war. These numbers travel and stand in its tables; numbers without a name are kept as they come.
#pragma once

#include "core/enum.h"

namespace GuildWar {

// Gives names to the numbers of the guild war: its board, corps, buildings, users, technology,
// passives, constants and action log. An entry without a number takes the one before it plus one,
// so an insertion in the middle renumbers those behind it: UnlockEmployee comes out as 15410008,
// 15410009 has no name, and AddCorpsStatPercent is pinned at 15410010. EGuildWarConstantsId ends
// out of order, and an unnumbered entry after tresureMaxPoint (15280133) would share 15280134 with
// tresureMaxCount. Zero is often None, but it is Attend in EGuildWarAttendStatus and nameless in
// EPassiveId. Lists that look alike differ: 5 is MoveTrigger in ActionCauses, Trigger in
// AttackTypes.
ENUM(EGuildWarGuildPositionType, None, Attacker, Defender)
ENUM(EGuildWarUserHistory, None, TotalUserExp, TotalBaseOccupationCount, TotalCreateCorpsCount,
     TotalDestroyCorpsCount, OneCorpsDestroyCorpsMaxCount, TotalCreateMilitaryPowerCount,
     TotalHarvestFoodCount, TotalHarvestSwordCount, TotalHarvestSpearCount, TotalHarvestBowCount,
     TotalHarvestHorseCount, TotalOtherBuildingOccupationCount, TotalDamageValue, OneCorpsDamageMaxValue,
     TotalHealValue, TotalPlunderTaxValue, TotalCorpsDeathCount, UseTradingPost_CreateCorps,
     UseTradingPost_MountSiegeWeapon)
ENUM(EGuildWarBattleDeckType, None, Barracks = 2)
ENUM(EGuildWarUserPassiveId, None, ActivateSpecificCorpsJob = 15410001, ActivateSpecificCorpsJobRank,
     AddCorpsFunctionOnCreate, AddCorpsPassiveListOnCreate, AddCorpsMaxActionPoint, AddCorpsMaxMilitaryPower,
     AddCorpsTransportMaxValue, UnlockEmployee, AddCorpsStatPercent = 15410010)
ENUM(EFacilityTypes, None, GoodsProduction, CorpsProduction, SkillProduction, ArmyFacility)
ENUM(EFunctionCategory, None, Move, Attack, Skill, Corps, Trigger, ETC = 99)
ENUM(EBuildingFunctionCategory, None, Management, User, ETC = 99)
ENUM(EBattleFieldObjectType, None, Corps, Place, Tile)
ENUM(EBattleFieldFactionType, None, All, Ally, Enemy)
ENUM(EFunctionTargetType, None, Tile, AllEnemies, AllAlly, MySelf, OnlyCorpsEnemies, OnlyCorpsAlly,
     OnlyBuildingEnemies, OnlyBuildingAlly, OnlyCorpsAllyExcludeMySelf, All, EmptyTile, MySelfNotMaxHP,
     OnlyCorpsAllyNotMaxHP, OnlyCorpsAllyWithDebuff, TileWithEffect)
ENUM(ECorpsCustomActionType, None, Move, Dismiss, MountSiegeWeapon, DismountSiegeWeapon, GlobalCool)
ENUM(EBuildingCustomActionType, None, Trigger)
ENUM(EUserCustomActionType, None)
ENUM(EGuildCustomActionType, None)
ENUM(EEmployeeEventTypes, None, Plunder, Repaired, LoseTown, Finished)
ENUM(EPassiveType, None, Buff, DeBuff)
ENUM(EGuildWarWorldStatus, None, Playing, End = 98, Close)
ENUM(EGuildWarAttendStatus, Attend, Cancel, Complete)
ENUM(CommandTypes, None, CreateUnit)
ENUM(ActionCauses, None, Attack, AttackDouble, AttackCounter, AttackCounterDouble, MoveTrigger,
     MoveTriggerDouble)
ENUM(DirectionTypes, None, CombatAction, CombatActionCounter, ChangeBuildingOwner, VanishCorps, DismissCorps,
     CorpsLevelUp, AddUserGoods, ApplyCorpsHp, ApplyBuildingHp)
ENUM(AttackTypes, None, Attack, AttackDouble, AttackCounter, AttackCounterDouble, Trigger, TriggerDouble,
     AutoAttack, AutoAttackDouble)
ENUM(LogTypes, None, PlunderTownBuildingOnDefeat, ChangeBuildingOwner, EndSieges, AddSiege)
ENUM(PlaceTypes, None, Town, Gate, TownFacility, NeutralFacility)
ENUM(BuildingTypes, None, Town, Gate, TownFacility, NeutralFacility)
ENUM(UnitUsage, None, CorpsUnit = 100, CorpsCommander, GoodsManagement = 200)
ENUM(UnitCooldownType, None, UserAction = 1000, CorpsAction = 2000, GoodsManagement = 3000,
     CorpsReturn = 4000)
ENUM(GuildWarTechCategory, None, Common, Sword, Spear, Bow, Horse)
ENUM(GuildWarTechGrowthType, None, Tech, Growth)
ENUM(GuildWarTechLevelType, None, User, Guild)
ENUM(GuildWarTechRenderType, Tech, UserLevelEffect, GuildLevelEffect)
ENUM(HexDirection, RIGHT, RIGHTDOWN, LEFTDOWN, LEFT, LEFTUP, RIGHTUP)
ENUM(GuildWarUserAction, None, Command, Court, Corps, Etc)
ENUM(GuildWarGoods, None, Food, Sword, Spear, Bow, Horse, MilitaryCommand, FamiliarPoint = 10, GuildFood,
     TechPoint = 15)
ENUM(GuildWarBarracksType, None, ATK, DEF, INT, AGI, MOR)
ENUM(GuildWarMilitaryStrategyType, None, BattleTraining, ArcheryTraining, DefenseTraining, StrategyTraining,
     ManagementTraining)
ENUM(GuildWarTownFilterType, None, Entire, OnlyMyGuild)
ENUM(GuildWarProductionSortType, None, ProductionFood, ProductionSword, ProductionSpear, ProductionBow,
     ProductionHorse)
ENUM(GuildWarUserJobGrade, None, Commander, Adviser, General, Admiral)
ENUM(GuildWarPingCommentLocalizationType, Custom, Default)
ENUM(GuildWarValueDisplayType, None, TenThousandRate, Raw, TenRate)
ENUM(GuildWarEffectDataType, None, CombatSource, CombatTarget, Vanish, LevelUp, ChangeHP, AttackCheck)
ENUM(GuildWarCorpsDefType, None, Corps, SiegeWeapon)
ENUM(GuildWarCorpsInfoState, Create, Info)
ENUM(GuildWarCorpsJobType, None, Defense, Spear, Horse, Bow, SiegeWeapon, Length)
ENUM(GuildWarScheduleDetailDateType, None, adjacent_town, normal, first_come, combat_wait, combat, armistice)
ENUM(EGuildWarTownUIStatus, None, Attend, Battle)
ENUM(PassiveMarkerType, None, disturb, confuse, buff, debuff, movelock, defense)
ENUM(EGuildWarConstantsId, None, guildWarNPCGuildMinId = 15280001, corpsMaxStatGauge, corpsSizeGrade1,
     corpsSizeGrade2, corpsFreeLimitCreateCount, corpsLimitCreateCount, doubleAttackDamageRatio,
     doubleSkillDamageRatio, doubleCounterAttackDamageRatio, doubleTriggerAttackDamageRatio,
     counterAttackDamageRatio, triggerAttackDamageRatio, minWoundedDamageRatio, maxWoundedDamageRatio,
     siegeWeaponRegenerationCoolTime, corpsDismissCoolTime, corpsRegenerationCoolTime, hpDmgMaxRate,
     hpDmgConst, corpsLevelUpRecoveryHpRate, siegeWeaponSizeGrade1, siegeWeaponSizeGrade2,
     siegeWeaponFreeUseCount, corpsChargeCreate1, corpsChargeCreate2, corpsChargeCreate3,
     guildRankingPointForKillCorps, exchangeMaxGuildWarGold = 15280036, exchangeGuildWarGoldRate,
     s_userStatRuneLevelPoint1, s_userStatRuneLevelPoint2, s_userStatRuneLevelPoint3,
     s_userStatRuneLevelPoint4, s_userStatRuneLevelPoint5, s_userStatTreasureEnhancePoint7,
     s_userStatTreasureEnhancePoint8, s_userStatTreasureEnhancePoint9, s_userStatTreasureEnhancePoint10,
     s_userStatTreasureEnhancePoint11, s_userStatTreasureEnhancePoint12,
     strongAttackBounsDamagePer = 15280110, passiveDamageIntervalTime = 15280127,
     corpsMaxMoveGauge = 15280132, battleJoinSilverCost = 15280137, battleJoinFoodCost,
     tresureMaxPoint = 15280133, siegeWeaponCost = 15280135, tresureMaxCount = 15280134)
ENUM(EPassiveId, AddStatPercentAtk = 15240001, AddStatPercentDef, AddStatPercentInte, AddStatPercentAgi,
     AddStatPercentMor, AddDamagePercentMeleeAttack, ReduceDamageTakenPercentMeleeAttack,
     ImmuneDamageTakenMeleeAttack, AddDamagePercentProjectileAttack, ReduceDamageTakenPercentProjectileAttack,
     ImmuneDamageTakenProjectileAttack, AddDamagePercentAttack, ReduceDamageTakenPercentAttack,
     ImmuneDamageTakenAttack, AddDamagePercentSkill, ReduceDamageTakenPercentSkill, ImmuneDamageTakenSkill,
     AddDamagePercent, ReduceDamageTakenPercent, ImmuneDamageTaken, AddCounterAttackDamagePercent,
     ImmuneCounterAttackDamageTaken, AddTriggerAttackDamagePercent, ImmuneTriggerAttackDamageTaken,
     DoubleAttack, AddDoubleAttackDamagePercent, ImmuneDoubleAttackDamageTaken, DoubleSkill,
     AddDoubleSkillDamagePercent, ImmuneDoubleSkillDamageTaken, DoubleCounterAttack,
     AddDoubleCounterAttackDamagePercent, ImmuneDoubleCounterAttackDamageTaken, DoubleTriggerAttack,
     AddDoubleTriggerAttackDamagePercent, ImmuneDoubleTriggerAttackDamageTaken, IgnoreJobRelationValue,
     AddDamagePercentToCorps, AddDamagePercentToBuilding, ImmuneInjureUnit, AddDamagePercentElementalAttack,
     AddDamagePercentElementalSkill, AddDamagePercentElemental, ReduceDamageTakenPercentElemental,
     AddDamageTakenPercentElemental, ImmuneDamageTakenElementalAttack, ImmuneDamageTakenElementalSkill,
     ImmuneDamageTakenElemental, AddDamagePercentFireAttack, AddDamagePercentFireSkill, AddDamagePercentFire,
     ReduceDamageTakenPercentFire, AddDamageTakenPercentFire, ImmuneDamageTakenFireAttack,
     ImmuneDamageTakenFireSkill, ImmuneDamageTakenFire, AddDamagePercentWaterAttack,
     AddDamagePercentWaterSkill, AddDamagePercentWater, ReduceDamageTakenPercentWater,
     AddDamageTakenPercentWater, ImmuneDamageTakenWaterAttack, ImmuneDamageTakenWaterSkill,
     ImmuneDamageTakenWater, AddDamagePercentWindAttack, AddDamagePercentWindSkill, AddDamagePercentWind,
     ReduceDamageTakenPercentWind, AddDamageTakenPercentWind, ImmuneDamageTakenWindAttack,
     ImmuneDamageTakenWindSkill, ImmuneDamageTakenWind, AddDamagePercentEarthAttack,
     AddDamagePercentEarthSkill, AddDamagePercentEarth, ReduceDamageTakenPercentEarth,
     AddDamageTakenPercentEarth, ImmuneDamageTakenEarthAttack, ImmuneDamageTakenEarthSkill,
     ImmuneDamageTakenEarth, AddHealPercent, RestrictMove, RestrictAttack, RestrictSkill,
     RestrictCounterAttack, RestrictTriggerAttack, TriggerPassive, AddDamageTakenPercent, AddTargetSkillPower,
     ReduceTargetTileMovePoint, ReduceTargetTileFatigue, ReduceTargetTileEffectCount, PercentFireDamage,
     ReduceStatPercentAtk, ReduceStatPercentDef, ReduceStatPercentInte, ReduceStatPercentAgi,
     ReduceStatPercentMor, ReduceMovePoint, AddMovePoint, RestrictAll, Escort, PercentPoisonDamage,
     AddActionFatigue, ImmuneDeBuff, AddTargetHorseDamagePercent, AddTargetBowDamagePercent,
     AddTargetSpearDamagePercent, ReduceDamagePercent, AddAttackRange, AssistanceWaterTile,
     AssistanceMountainTile, AssistanceDesertTile, SiegeWeaponMount, SiegeWeaponComplete,
     ReduceTargetHorseDamagePercent, ReduceTargetBowDamagePercent, ReduceTargetSpearDamagePercent,
     MoveWithoutFatigue, ImmuneForcedMove, ChangeAttackRange, ChangeCounterAttackDamageRatio,
     DefenseFormationComplete, FormationMount, ReduceTargetDefenseDamagePercent,
     AddDamageTakenPercentFromCorps)
ENUM(ActionTypes, None, CreateWorld, CreateCorps, MoveCorps, AttackCorpsToCorps, CounterAttackCorpsToCorps,
     VanishCorps, AttackCorpsToBuilding, CounterAttackCorpsToBuilding, AttackBuildingToCorps,
     CounterAttackBuildingToCorps, ConsumeCorpsActionResource, ChangeBuildingOwner, MoveEndCorps,
     UpdateVisionCorps, OwnerChangeVisionBuilding, SetVisibleCorps, SetVisibleBuilding, MoveUserFoodToCorps,
     MoveLord, ConsumeUserActionResource, CollectUserFood, CreateUser, GainOccupationPointTimer,
     UpdateVisionBuilding, UpdateVision, UpdateGuildVisibles, AddExp, LoadWorld, StartGoodsManagement,
     HarvestGoodsManagement, CancelGoodsManagement, TriggerAttackCorpsToCorps, TriggerAttackBuildingToCorps,
     AddCorpsFatigueWithActiveFunction, HealCorpsToCorps, HealCorpsSelf, DismissCorps, AddPassiveListsToCorps,
     AddPassiveListsToBuilding, UpdateCorpsPassiveList, UpdateBuildingPassiveList,
     ConsumeCorpsPassiveListDurationCount, ConsumeBuildingPassiveListDurationCount,
     RemovePassiveListFromCorps, RemovePassiveListFromBuilding, ConsumeCorpsCustomActionResource,
     AddCorpsFatigueWithCustomAction, UpdateTileEffect, AttackCorpsSelfPercent, AttackBuildingSelfPercent,
     CorpsAddTileEffect, RecoverFatigueSelf, RecoverMilitaryPowerSelf, AttackCorpsSelf, AttackBuildingSelf,
     ConsumeGuildCustomActionResource, AddSiege, AddTotalUserHistory, AddOneUserHistoryCorpsKill,
     AddSiegeManually, RemoveSiegeManually, UpdateUserGoodsManually, AddUserExpManually, AddGuildExpManually,
     ConsumeBuildingCustomActionResource, AddPassiveListsToUser, RemovePassiveListFromUser,
     UpdateUserPassiveList, ConsumeUserPassiveListDurationCount, CorpsLevelUp, AddUserExp, AddCorpsExp,
     AddUserMaxLevel, AddUserTech, UpdateUser, UpdateCombatCustomActionCooltimeForCorps, CorpsPromote,
     RepairBuildingFromDeath, ConsumeUserCustomActionResource, TakeSalary, SetEmployeeSlot,
     StartEmployeeSlotJob, FinishEmployeeSlotJob, CancelEmployeeSlotJob, AddUserEmployeeTimeeventToPlaces,
     ForcedMovementCorpsToCorps, AttackCorpsToMultiTarget, PlunderTownBuildingOnAttack,
     PlunderTownBuildingOnDefeat, AttackCorpsPassiveSelf, AttackBuildingPassiveSelf, EndSieges, AddGuildExp,
     GuildDataTimer, CompleteEmployeeSlotJob, ChangeUserFace, AddCombatActiveFunctionFromCorps,
     RemoveCombatActiveFunctionFromCorps, UpdateUserCustomActionResource, AddUserGoods, StartCraftSiegeWeapon,
     CancelCraftSiegeWeapon, FinishCraftSiegeWeapon, CorpsPassiveDamage, MountSiegeWeapon,
     DismountSiegeWeapon, AddDefaultFunctionsAndPassivesToCorps, TaxPayment, ApplyTileEffectToCorps,
     AddActionPoint = 10001, SetActionPoint, SetFatigue, SetMilitaryPower, AddTileEffect, RemoveTileEffect,
     UpdateGuildCustomActionResource, UpdateUserActionResource, UpdateCorpsActionResource,
     UpdateCorpsCustomActionResource, UpdateBuildingCustomActionResource, UpdateUserCorpsCooltime,
     SetWoundedMilitaryPower, SetUserPing)

}  // namespace GuildWar
