#pragma once

#include "data/table.h"

// A skill as the table tells it; what a battle makes of it stands in battle/.
struct Skill {
    Text name;  // display name
    int id;
    int mp;            // MP cost, charged when resourceType is 1
    int ep;            // EP cost, charged when resourceType is 2
    int resourceType;  // EnumData::UnitResType: whether mp or ep is spent
    int targetType;    // EnumData::TargetType
    int targetArea;    // ExpandPassiveSkills id of the skill's range
    int effectArea;    // ExpandPassiveDamages id of the area that the skill hits
    int skillType;     // EnumData::SkillTypes
    int skillEffect;   // the effect family, an EnumData::SkillEffect value
    int damageType;    // EnumData::damageType; NO_DAMAGE deals none
    int healType;      // EnumData::healType
    int skillPower;
    int accuType;      // accuracy rule, an EnumData::accuType value
    int maxAccu;       // accuracy figure used by accuType
    int ignitionRate;  // percent of what can burn there
    int prevSkill;     // not 0: the skill that counts as the source of the condition this one ends in
    int nextSkill;
    int canStreakCast;  // 1: the skill can be cast a second time at once
    int canSerenity;    // 1 = usable in clear weather
    int canCloud;       // 1 = usable in cloudy weather
    int canRain;        // 1 = usable in rain
    int canSnow;        // 1 = usable in snow
    int canStorm;       // 1 = usable in a storm
    int canFog;         // 1 = usable in fog
    int canUseAnnihilationWar, canUseThousandBattle, canUseBattleField, canUseRaid, canUseGuildSiege;
    int canSkillCopy;      // 1: units that copy skills can copy it
    int showIconInGame;    // 0: players don't see it
    int obstructiveSkill;  // 1: hampers its target; passives that favour such skills apply
    int aiFrequency;
    Text icon;  // below "TextureAtlas/Magic/"
    Text fxPrefab;
    Text sfxPrefab;
    int fxInterval;       // milliseconds of the effect after which the battle goes on
    int grade;            // EnumData::SkillGrade
    int conditionEffect;  // Conditions id whose look the skill borrows; 0: none
    Text SE;
    Text specialSE;
    int speechSE;         // SoundGroups: what its caster says
    Text desc;            // description
    Text canUseGameMode;  // per-battle-mode permission flags
    COLUMNS(name, id, mp, ep, resourceType, targetType, targetArea, effectArea, skillType, skillEffect,
            damageType, healType, skillPower, accuType, maxAccu, ignitionRate, prevSkill, nextSkill,
            canStreakCast, canSerenity, canCloud, canRain, canSnow, canStorm, canFog, canUseAnnihilationWar,
            canUseThousandBattle, canUseBattleField, canUseRaid, canUseGuildSiege, canSkillCopy,
            showIconInGame, obstructiveSkill, aiFrequency, icon, fxPrefab, sfxPrefab, fxInterval, grade,
            conditionEffect, SE, specialSE, speechSE, desc, canUseGameMode)
};

// A spell that players cast themselves in a multiplayer battle.
struct UserSpell {
    Text name;
    int id;
    int cost;           // spell points
    Ints effectTarget;  // the side whose units are picked in each step, EnumData::TargetType
    Ints targetAmount;  // for each target step, how many units are picked; -1 first: none are
    int effectFunc;     // the kind of spell, an EnumData::UserSpellType
    int effectValue;    // percent when it changes HP
    Text icon;
    Text desc;  // {0}: effectValue
    COLUMNS(name, id, cost, effectTarget, targetAmount, effectFunc, effectValue, icon, desc)
};
