// Sides, directions, weather and grades: the words that every part of a battle shares.
#pragma once

#include "core/enum.h"

namespace Zorvik {

// The four sides of a battle; NUM is both their count and the unassigned side.
ENUM(UnitSide, OWN, ALLY, ENEMY, ENEMYALLY, NUM)
ENUM_DESCRIPTIONS(UnitSide, "1.아군:내유닛", "2.우군:동맹군", "3.적:주적", "4.적우군:적동맹", "미지정")
// The same sides as a set: the bit of a side is 1 shifted left by its UnitSide.
FLAGS_ENUM(ForceFlag, OWN = 1, ALLY = 2, ENEMY = 4, ENEMYALLY = 8)
ENUM_DESCRIPTIONS(ForceFlag, "아군", "우군", "적군", "원군")
ENUM(UnitGroup, OWNALLY, ENEMYALLY, ALL, NUM)
ENUM(ObjectSide, ENEMY, OWN, UNKOWN)
ENUM_DESCRIPTIONS(ObjectSide, "1.적군:Blue", "2.아군:Red", "3.미점령:Gray")
ENUM(AnimationType, none, idle, move, stop, exhausted, attack, cast, defend, hurt, win, unitlevelup,
     armorlevelup, waponlevelup, castfail, warfstart, warfend)
ENUM(UnitDirection, back, right, left, front, num)
ENUM_DESCRIPTIONS(UnitDirection, "1.북쪽", "2.동쪽", "3.서쪽", "4.남쪽", "변화없음")
ENUM(UnitStatus, normal, actionCompleted, numUnitStatus)
ENUM(UnitCondition, poisoned, cloned, critical, hurt, numUnitCondition)
ENUM(UnitReflection, none, reflect)
ENUM(UnitShadowRotation, none, horizontal, vertical)
FLAGS_ENUM(Weather, serenity = 1, cloud = 2, rain = 4, snow = 8, storm = 16, fog = 32, random = 64)
ENUM_DESCRIPTIONS(Weather, "맑음", "흐림", "비", "눈", "폭풍", "안개", "")
ENUM(TroopsGrade, Common, Leader, ThousandBattle_Boss, ThousandBattle_Elite, ThousandBattle_Soldier, NUM)

}  // namespace Zorvik
