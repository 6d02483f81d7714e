// Enumerations about units: forces, stats, conditions, relations and formations.
#pragma once

#include "core/enum.h"

namespace EnumData {

// Forces, targets and unit kinds.
ENUM(ForceType, OwnForce, AllyForce, EnemyForce, RescueForce, OwnAllyForce, EnemyRescueForce, AllForce,
     TOTAL_COUNT)
ENUM_DESCRIPTIONS(ForceType, "아군", "우군NPC", "적군", "적군NPC", "아군 및 우군", "적군 및 원군", "모든부대",
                  "[!!지정불가!!]")
ENUM(TargetType, ENEMY, OWN, NONE, ME, ALL, RANDOM, OWN_OTHERS, EMPTY_TILE)
ENUM(CampLocation, Left, Right)
ENUM(unitType, Almighty = 0, militaryOfficial = 1, civilOfficial = 2, building = 3, obj = 4, All = 99)
ENUM(JobTypeGroup, Cavalry, Facility)
// Rows of the job table: the sacred beasts and their awakened forms.
ENUM(JobTypes, BLUE_DRAGON = 1210061, AWAKEN_BLUE_DRAGON = 1210065, VERMILION_BIRD = 1210072,
     AWAKEN_VERMILION_BIRD = 1210074, WHITE_TIGER = 1210080, AWAKEN_WHITE_TIGER = 1210082)

// Stats.
ENUM(Attribution, ATT, DEF, SPR, CRI, MOR, HP, MP, HP_CUR, MP_CUR, LV, POWER, LEADERSHIP, INTELLIGENCE,
     AGILITY, LUCK, FACE, EP, EP_CUR, TOTAL_COUNT)
ENUM_DESCRIPTIONS(Attribution, "공격력", "방어력", "정신력", "순발력", "사기", "HP 최대치", "MP 최대치",
                  "현재 HP", "현재 MP", "레벨", "무력", "통솔력", "지력", "민첩", "행운", "얼굴", "EP 최대치",
                  "현재 EP", "[!!지정불가!!]")
// Scripts may carry numbers that are no attribute; greater ones are read as the first.
constexpr Attribution GetAttributionFromScript(int v) { return v <= 17 ? Attribution(v) : Attribution{}; }
// NONE and COUNT share 6: the real stats are 0 to 5, so an array of COUNT entries has no place for
// NONE, which must be ruled out before indexing. A new stat has to take 6 and move both up
// together. The descriptions follow the order of the names, not the values, which is why the text
// for 6 is there twice. These numbers don't carry over to the neighbouring lists: 1 is DEF here
// but INTE in infoUISkills, and 5 is MOVE here but HP in Attribution. Convert between them by
// name, not by a cast.
ENUM(StatType, ATK = 0, DEF = 1, INT = 2, AGI = 3, MOR = 4, MOVE = 5, NONE = 6, COUNT = 6)
ENUM_DESCRIPTIONS(StatType, "공격력", "방어력", "정신력", "순발력", "사기", "이동력", "없음", "없음")
ENUM(GeneralStatType, None, Str, Wis, Cha, Dex, Luck, CharType)
ENUM(UnitStatUpType, Str, Wis, Cha, Dex, Luck, Hp, Mp, None)
ENUM(infoUISkills, ATK, INTE, DEF, AGI, MOR, MOVE, COUNT)
ENUM(UnitResType, HP, MP, EP, Num)
ENUM(UnitEnergyType, HP, MP)

// Conditions.
ENUM(ConditionType, AbnormalState, Buff, Debuff)
ENUM(ConditionAniType, RELEASE, APPLY, PENALTY, BONUS_HP, BONUS_MP, BONUS_EP, EP_TURN_HEAL)
ENUM(ConditionViewType, NONE, DEBUFF, BUFF, BOTTOM, CENTER)
// Rows of the condition table, apart from NONE and NUM, the count of the first block.
ENUM(Conditions, NONE = 0, START_ID = 2100001, POISON_ID = 2100001, CONFUSE_ID = 2100002, NOMOVE_ID = 2100003,
     NOART_ID = 2100004, ATK_DOWN = 2100005, DEF_DOWN = 2100006, INT_DOWN = 2100007, AGI_DOWN = 2100008,
     MOR_DOWN = 2100009, MOVE_DOWN = 2100010, ATK_UP = 2100011, DEF_UP = 2100012, INT_UP = 2100013,
     AGI_UP = 2100014, MOR_UP = 2100015, MOVE_UP = 2100016, NOATK_ID = 2100017, NOITEM_ID = 2100018,
     ESCORT_ID = 2100019, HPDRAIN_ID = 2100020, NOHEAL_ID = 2100021, ATK_DOWN_2 = 2100022,
     DEF_DOWN_2 = 2100023, INT_DOWN_2 = 2100024, AGI_DOWN_2 = 2100025, MOR_DOWN_2 = 2100026,
     MOVE_UP_2 = 2100027, ATK_UP_2 = 2100028, DEF_UP_2 = 2100029, INT_UP_2 = 2100030, AGI_UP_2 = 2100031,
     MOR_UP_2 = 2100032, BURNS_ID = 2100033, DEADLY_POISON_ID = 2100034, BLINDNESS_ID = 2100035,
     ALL_UP_ID = 2100036, ALL_DOWN_ID = 2100037, BLEEDING = 2100038, ATK_DMG_DOWN_AREA = 2100039,
     ART_DMG_DOWN_AREA = 2100040, REGENERATION = 2100041, ATK_DMG_DOWN = 2100042, ART_DMG_DOWN = 2100043,
     NARROW_ESCAPE = 2100044, OWN_ATK_DMG_UP_AREA = 2100045, OWN_ATK_ACC_UP_AREA = 2100046,
     INDIRECT_ATK_DEF_CANCELLATION = 2100047, DOUBLE_ART_DEF_CANCELLATION = 2100048,
     CRI_ATK_DEF_CANCELLATION = 2100049, DOUBLE_ATK_DEF_CANCELLATION = 2100050, ELECTRIC_SHOCK_ID = 2100051,
     DRAGON_EYE_ID = 2100052, FREEZING = 2100053, ANGER_ID = 2100054, DRAGON_BURP_READY_ID = 2100055,
     DRAGON_SPOUT_READY_ID = 2100056, DRAGON_WAVE1_READY_ID = 2100057, DRAGON_WAVE2_READY_ID = 2100058,
     DRAGON_WRATH_READY_ID = 2100059, WALL_OF_FLAME_ID = 2100060, MARK_OF_FLAME_ID = 2100061,
     BIRD_PUSH_READY_ID = 2100062, BIRD_PULL_READY_ID = 2100063, BIRD_FLY_READY_ID = 2100064,
     unused_BIRD_FIRE_THUNDER1_READY_ID = 2100065, unused_BIRD_FIRE_THUNDER2_READY_ID = 2100066,
     PATIENCE = 2100067, COMPOSURE = 2100068, LAST_STAND_SUBSIDE = 2100069, FIRE_BIRD_ID = 2100070,
     COMBAT_SPIRIT_ID = 2100071, WALL_OF_FLAME_RUNE_ID = 2100072, DEADLY_WOUND = 2100073,
     FIRE_BIRD_ID_2 = 2100074, GUARD_WEAKNESS_ACTIVE = 2100075, GUARD_WEAKNESS_BROKEN = 2100076,
     EXCITEMENT = 2100077, DISTURB = 2100078, END_ID = 2100021, NUM = 21,
     GUARD_WEAKNESS_ACTIVE_NORMAL = 2100080, GUARD_WEAKNESS_BROKEN_NORMAL = 2100081,
     RESTORATION_WIND = 2100082, OVERCHARGED = 2100083, ARBITATION = 2100084, LAST_BREATH = 2100085,
     WIND_GUIDE_READY = 2100086, SHOUT_VERMILIONBIRD_READY = 2100087, SHOUT_BLACKTORTOISE_READY = 2100088,
     SHOUT_BLUEDRAGON_READY = 2100089, SHOUT_WHITETIGER_READY = 2100090, DEVIL_FORCE = 2100091,
     DEVIL_DOMINATION = 2100092, AGGRESSIVE_WHITETIGER_POWER = 2100093, WHITETIGER_PROTECTION = 2100094,
     SACRED_DEF_CONDITION = 2100095, CONDITION_RELEASE = 2100999, NO_CONDITION = 2100999)

// Unit actions, passives, relations and formations.
ENUM(UnitActionChangeReason, normal, turnChange, skillReturn, revert, revertSkillReturn, eventEntryReturn,
     turnComplete)
ENUM(PassiveTriggerType, NONE, ON_ATK_HIT, ON_ART_HIT, ON_DEF, ON_TILE, ON_BEFORE_ART, ON_ART_HIT_TARGET,
     ON_RETREAT)
ENUM(UnitRelationStatus, NotPurchased, Purchased, Completed)
ENUM(UnitRelationPassiveTriggerType, GoToBattle, Retreat, Adjacent, Num)
ENUM(BattleFormationAttribute, AttackDamage = 0, AttackPhysicalDamage = 1, AttackSkillDamage = 2,
     AttackMeleeDamage = 3, AttackProjectileDamage = 4, AttackNormalSkillDamage = 5,
     AttackEnvoySkillDamage = 6, AttackHorseDamage = 7, DefenseDamage = 20, DefensePhysicalDamage = 21,
     DefenseSkillDamage = 22, DefenseMeleeDamage = 23, DefenseProjectileDamage = 24,
     DefenseNormalSkillDamage = 25, DefenseEnvoySkillDamage = 26, DefenseHorseDamage = 27, Move = 40,
     ConditionHealRate = 41, TurnHpHeal = 42, TurnMpHeal = 43, MapEffectAssist = 44, DodgePhysicalRate = 45,
     DodgeSkillRate = 46, DodgeRate = 47, HitPhysicalRate = 48, HitSkillRate = 49, HitRate = 50)
ENUM(BattleFormationTarget, All, JobTypeCavalry, NotJobTypeCavalry, Melee, Projectile,
     JobStyleCivilOfficialOrAlmighty, JobStyleMilitaryOfficialOrAlmighty)
ENUM(BattleFormationEffectType, BattleFormationAdvantage, BattleFormationDisadvantage, Front, Middle, Rear,
     Length)
ENUM(PvpPositionType, NONE, FRONT_LINE, MIDDLE_LINE, REAR_LINE)
ENUM_DESCRIPTIONS(PvpPositionType, "없음", "전열", "중열", "후열")
ENUM(BattleOwnTeamDeckType, NONE, MELEE, PROJECTILE, MAGICAL)
ENUM_DESCRIPTIONS(BattleOwnTeamDeckType, "없음", "근접", "원거리", "책사")
ENUM(RevivalPosType, GRID, IN_PLACE, AROUND_UNIT, SPAWN_GRID)
ENUM_DESCRIPTIONS(RevivalPosType, "좌표지정", "제자리", "유닛주변", "소환 좌표")
ENUM(SpawnPosType, COORD, SPAWNER)
ENUM_DESCRIPTIONS(SpawnPosType, "좌표", "스포너")
ENUM(TacticsType, A, B, C)
ENUM(FastforwardSkipType, None, Pincer, Support, All)

}  // namespace EnumData
