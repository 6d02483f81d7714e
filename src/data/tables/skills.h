#pragma once

#include "data/columns.h"

// A skill as the table tells it; what a battle makes of it stands in battle/.
struct Skill {
    Text name;  // display name
    int id;
    int mp;            // MP cost, charged when resourceType is 1
    int ep;            // EP cost, charged when resourceType is 2
    int resourceType;  // EnumData::UnitResType: whether mp or ep is spent
    int targetType;    // whom the skill targets, an EnumData::TargetType value
    int targetArea;    // ExpandPassiveSkills id whose value is the skill's hit-range type
    int effectArea;    // ExpandPassiveDamages id whose value is the skill's effect-range type
    int skillType;     // the skill's type, an EnumData::SkillTypes value
    int skillEffect;   // the effect family, an EnumData::SkillEffect value
    int damageType;    // EnumData::damageType; NO_DAMAGE deals none
    int healType;      // an EnumData::healType value: 0 no heal, 1 WHITE_TIGER, 2 small heal, 3 big heal
    int skillPower;    // the skill's power: the base of its damage
    int accuType;      // accuracy rule, an EnumData::accuType value
    int maxAccu;       // accuracy figure used by accuType
    int ignitionRate;  // percentage of the flammable tiles in the skill's area that the skill sets on fire
    int prevSkill;     // not 0: the skill that counts as the source of the condition this one ends in
    int nextSkill;
    int canStreakCast;  // 1 = the skill gets a chance to be cast a second time in the same action
    int canSerenity;    // 1 = usable in clear weather
    int canCloud;       // 1 = usable in cloudy weather
    int canRain;        // 1 = usable in rain
    int canSnow;        // 1 = usable in snow
    int canStorm;       // 1 = usable in a storm
    int canFog;         // 1 = usable in fog
    int canUseAnnihilationWar, canUseThousandBattle, canUseBattleField, canUseRaid, canUseGuildSiege;
    int canSkillCopy;      // 1 = the skill-copying special action may copy it
    int showIconInGame;    // not 0 = listed in the in-battle skill list
    int obstructiveSkill;  // 1: hampers its target; passives that favour such skills apply
    int aiFrequency;
    Text icon;            // sprite name of the skill icon, looked up as "TextureAtlas/Magic/{0}"
    Text fxPrefab;        // name of the skill's hit-effect template; empty = none
    Text sfxPrefab;       // name of the skill's special-effect template; empty = none
    int fxInterval;       // when positive, milliseconds to wait after the hit effect starts
    int grade;            // presentation grade, an EnumData::SkillGrade value (Name 0, WithFace 1)
    int conditionEffect;  // id of the unit condition whose invocation effect the skill shows; 0 = none
    Text SE;              // name of the sound effect played with the skill's magic effect; empty = none
    Text specialSE;       // name of the sound effect of the special effect; empty = none
    int speechSE;         // sound alias of the caster's speech line: an id of SoundGroups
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
    int cost;           // spell points that casting costs; a spell the player cannot pay for is refused
    Ints effectTarget;  // for each target step, the side from which targets are picked
    Ints targetAmount;  // for each target step, how many units are picked; -1 first: none are
    int effectFunc;     // the kind of spell, an EnumData::UserSpellType
    int effectValue;    // the strength of the spell; for ChangeHP a percentage of each target's maximum HP
    Text icon;
    Text desc;  // localization key of the description format, {0} being effectValue
    COLUMNS(name, id, cost, effectTarget, targetAmount, effectFunc, effectValue, icon, desc)
};
