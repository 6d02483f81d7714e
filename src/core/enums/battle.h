// Battle modes and results, attacks, terrain, the computer player and the show.
#pragma once

#include "core/enum.h"

namespace EnumData {

// Battle modes, results and missions.
ENUM(BattleMode, Scenario, Siege, Instance, Sham, DefenseDeck, Tutorial, AnnihilationWar, ThousandBattle,
     BattleField, BattleFieldDefenseDeck, Raid, GuildSiegeWar, GuildSiegeWarDefenceDeck, GuildSiegeWarSham,
     Competition_Annihilation, Competition_Brawl, WorldBoss, Relation, GuildWar, Arena,
     InstanceExpeditionDeck, None)
ENUM(BattleOption, None, UserSpell, Tag)
ENUM(BattleMapType, Scenario, PVP, Instance, Prologue, Hardship, Union, AnnihilationWar, CompetitionBrawl,
     Relation, Arena)
ENUM(BattleResult, NONE, WIN, LOSE)
ENUM(CauseOfDefeat, annihilated, turnLimitationExceed, leaderDeath, byEvent)
ENUM(OnLosingBattlePopupResult, None, UndoAction, UndoTurn, ExtendTurn, GiveUp)
ENUM(BattleMissionType, Win, EntryCount, DuelCount, Duel, Meet, Kill, KillTarget, KillCount, KillAll, Survive,
     SurviveAll, SurviveCount, unused_GetItem, NoPocket, NoConsumables, NoTreasure, LessCost, ExcludeJob,
     NoTreasureItemType, NA)

// Actions, attacks, damage and experience.
ENUM(ActionType, ATTACK, CHECK_ATK, CHECK_ART, HURT, DEF, CHECK_DEAD, SET_CONDITION, DEAD, RETREAT, USEITEM,
     HEAL_HP, LEVEL_UP, CRITICAL_ATK, SET_MARKER, PINCER)
ENUM(AttackType, preemptiveAttack, normalAttack, postAttack, counterAttack, recounterAttack, pincerAttack,
     supportAttack)
ENUM(AtkType, ATK, ART)
ENUM(AttackOrder, FIRST, SECOND)
ENUM(DamageEffectType, None, slashed, bashed, beShotBy, magical, explosive, blunt, bluedragonHit,
     vermilionbirdHit)
ENUM(damageType, NO_DAMAGE, NORMAL_DAMAGE, RATE_DAMAGE, OCTAL, DRAGON_BIRD, FRIEND_PERCENT_DAMAGE,
     PHYSICAL_DAMAGE, FIXED_DAMAGE)
ENUM(healType, NO_HEAL, WHITE_TIGER, SMALL_HEAL, BIG_HEAL, MP_HEAL)
ENUM(damagePopUpType, HP, MP, EXP, HP_MP, HP_EXP, MP_EXP, WEAPON_EXP, ARMOR_EXP, ALL)
ENUM(gainingExpType, UNIT, ARMOR, WAEPON)
ENUM(valueType, INTEGER, PCT, BITFLAG)
ENUM(accuType, ABSOLUTE_NORMAL, ABSOLUTE_WAKEUP, RELATIVE_NORMAL, RELATIVE_EXCEPT_LEADER,
     RELATIVE_GRAND_WAKEUP, NOT_OPERATE, MUSTBE, PHYSIC, PHYSIC_EXCEPT_LEADER)
ENUM(cancelType, BASIC, MAXIMUM, PARAMETER, NONE, FIXED, MAINTAIN, HIT, NOTINFIRE, TROOP_TURN)

// Tiles and terrain.
ENUM(TileStatus, None, AvailableToMove, AvailableToUseItem, AvailableToAttack, AvailableToPincer,
     AvailableToUseArtificaial)
ENUM(MultiTileStatus, NormalRange, Center, Enemy)
ENUM(MaskType, None, PoisonWater, Forest, WetLand, Water, Snow, Desert, Ice, ShallowWater, Marsh, SnowyForest,
     PeachForest, NightForest)
// The blocked sides of a tile, as bits.
ENUM(NoPass, None = 0, East = 1, West = 2, South = 4, North = 8, All = 15)
ENUM(TargetDirection, None, Left, Right, Down, Up)
ENUM(WeaknessType, Fan = 0, Knife = 1, Club = 2, Sword = 3, Spear = 4, Bow = 5, Crossbow = 6, Cannon = 7,
     Fire = 8, Water = 9, Earth = 10, WInd = 11, Poison = 12, START = 0, SIZE = 13, None = 99)

// Computer player.
ENUM(aiType, TARGETATTACK, RECOVER_HP, RECOVER_HP2, RECOVER_MP, MOVE_TO_DESTINATION, WAIT, SHORTEST_ATTACK,
     OPTIMUM_ATTACK, RELATIONAL_ATTACK, DEFENCE, ESCORT_LEADER, NONE)
ENUM(aiTypeChangeTo, ORIGIN_AITYPE, RECOVER_HP, RECOVER_HP2, RECOVER_MP, NOCHANGE)
ENUM(aiMovableAreaType, Whole, Specific, AttackRange1, AttackRange2)
ENUM(aiFrequencyType, FIRE, WATER, WIND, GROUND, INTELLIGENCE, FALSE_REPORT, POISON, NONE_MOVE, NONE_ARTIFICE,
     SUPPLY, SALVATION, TRANSPORT, ADVICE, WAKE_UP, RETURN, ABIL_UP, ABIL_DOWN, LOW_PROBABILITY, CAN_NOT_USE)

// Presentation of units in battle.
ENUM(BattleUnitAnimFsmState, Ready, Buff, Block, Damage, Tired, Prepare, Attack, DoubleAttack, Frustrate,
     CriticalCondition, Frighten, UnitLevelup, Rotate, Dodge, Withdraw, WarpStart, WarpMove, WarpEnd,
     Metamorphosis, TOTAL_COUNT)
ENUM_DESCRIPTIONS(BattleUnitAnimFsmState, "없음", "무기 들기:Buff", "방어:Block", "피격:Damage", "지침:Tired",
                  "공격 준비:Prepare", "공격:Attack", "연속 공격:DoubleAttack", "당황:Frustrated",
                  "빈사:CriticalCondition", "놀람:Frighten", "레벨업:UnitLevelup", "회전:Rotate",
                  "회피동작:Dodge", "후퇴:Withdraw", "워프시작:WarpStart", "워프이동:WarpMove",
                  "워프완료:WarpEnd", "변신:Metamorphosis", "[!!지정불가!!]")
ENUM(UnitScreenFx, None, Crit, Mana, Groggy, Poison, KeepState)
ENUM(ActionMessageType, Fire, Water, Wind, Earth, Normal)
// Text ids of the guide messages.
ENUM(ActionGuideType, NeedMove = 9001000, Start = 9001000, NeedAttack = 9001001, ConfirmAttack = 9001002,
     NeedPincer = 9001003, NeedArtifice = 9001004, ConfirmArtifice = 9001005, NeedItem = 9001006,
     ConfirmItem = 9001007, End = 9001007)
ENUM(UnitMaterialType, Default, ColorBlind, Count)
ENUM(AtkSound, SWORD, BOW, ETC)
ENUM(MoveSound, HORSE, GUN, INFANTRY, TANK, MUTE, SPC1, SPC2)

}  // namespace EnumData
