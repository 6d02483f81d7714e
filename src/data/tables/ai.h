#pragma once

#include "data/table.h"

// The AI set of a unit, by the role of its class.
struct AI {
    Text name;  // only designers read it, here and in the next three tables
    int id;
    Ints aiRole;  // Job::aiRole
    Ints aiSet;   // AISets id for each; other roles take the first
    COLUMNS(name, id, aiRole, aiSet)
};

// Units, maps and scripts name the first AIs by a short form, 0 to 11.
namespace nAI {
constexpr int CorrectId(int aiType) { return aiType <= 11 ? 9500001 + aiType : aiType; }
}  // namespace nAI

// The tendencies and skill weights of a unit: by what it needs and by its AI level.
struct AISet {
    Text name;
    int id;
    int hpAI1;  // at this percentage of HP or less the unit needs healing
    int hpAI2;  // the same for units with Unit::priority 1
    int mpAI;   // at this percentage of MP or less the unit needs MP
    Ints techLv;
    Ints tendencyParts;  // AITendencies ids by AI level, from 0
    Ints spellParts;     // AISkills ids by AI level
    Ints recoverTendency, recoverSpell;
    Ints hpRecoverTendency;  // replaces tendencyParts while the unit needs healing
    Ints hpRecoverSpell;
    Ints mpRecoverTendency;  // replaces tendencyParts while the unit only needs MP
    Ints mpRecoverSpell;
    COLUMNS(name, id, hpAI1, hpAI2, mpAI, techLv, tendencyParts, spellParts, recoverTendency, recoverSpell,
            hpRecoverTendency, hpRecoverSpell, mpRecoverTendency, mpRecoverSpell)
};

// Weights with which the AI scores actions and tiles.
struct AITendency {
    Text name;
    int id;
    int standBy;       // not 0: the unit doesn't act
    int cDistance;     // minus this for each step between the tile and the unit's goal
    int cGoal;         // for the tile that the unit was sent to
    int cTarget;       // for the enemy that the unit was sent against
    int cTurn;         // points per tile between the unit and the destination, for plain moves
    int cMove;         // as cTurn, for every action
    int cRand;         // 100: always the best action; less lets chance weigh in
    int cMinAtk;       // flat points added to every normal attack
    int cAtk;          // weight of normal-attack damage
    int cDefeat;       // points for an attack, skill or item that defeats its target
    int cMultiAtk;     // percent more for each further target of an attack
    int cMaxMulti;     // further targets count up to here
    int cSp;           // weight of the share of the target's HP that a skill or damage item takes
    int cSpAccu;       // percent that a skill's chance to succeed counts, for skills without damage
    int cMultiSp;      // points for each further target of a skill that does no damage
    int cMp;           // percent of a skill's MP taken off its score, up to cMaxMp
    int cMaxMp;        // cap in points of the cMp penalty
    int cDef;          // weight of the damage that the target does in return
    int cRetire;       // points taken off when the counter damage would defeat the unit
    int cDst;          // minus this for each step between the tile and the closest enemy
    int cThreat;       // change of cThreatStart for each further tile
    int cThreatStart;  // for each enemy: score beside it, never above 0
    int cOwn;          // change of cOwnStart for each further tile
    int cOwnStart;     // for each friend: score beside it, never below 0 (annihilation war: never above)
    int cExtension, cExtensionStart;
    int cMoveCostF;  // points per tile moved
    int cTile;       // weight of the terrain's defence
    int cRecoverTile;
    int cHpRecoverTile;  // percent of the HP that the tile gives or takes
    int cMpRecoverTile;  // percent of the MP that the tile gives or takes
    int cConditionTile;
    int cHeal;       // weight of the share of HP or MP that is healed
    int cMinHeal;    // flat points added to every heal score
    int cMultiHeal;  // percent more for each further target that needs healing
    int cHealValid;  // targets are healed below this percentage
    int cPrice1;     // weight of the target's level compared with the unit's
    int cPrice2;     // added to that difference of levels
    int cItem;       // flat points added to every item action
    int cRecoverAd;  // points for healing a target whose own AI says that it needs it
    int cTileScore;  // factor of Tile::tileScoreForAI
    COLUMNS(name, id, standBy, cDistance, cGoal, cTarget, cTurn, cMove, cRand, cMinAtk, cAtk, cDefeat,
            cMultiAtk, cMaxMulti, cSp, cSpAccu, cMultiSp, cMp, cMaxMp, cDef, cRetire, cDst, cThreat,
            cThreatStart, cOwn, cOwnStart, cExtension, cExtensionStart, cMoveCostF, cTile, cRecoverTile,
            cHpRecoverTile, cMpRecoverTile, cConditionTile, cHeal, cMinHeal, cMultiHeal, cHealValid, cPrice1,
            cPrice2, cItem, cRecoverAd, cTileScore)
};

// How much the AI wants to cast each family of skills; -255 keeps it from casting them at all.
struct AISkill {
    Text name;
    int id;
    int spAdd;        // added to a weight when the skill fits the situation
    int spWeather;    // gate and weight of WEATHER1, WEATHER2, WEATHER3
    int spElement;    // gate of the elemental skills, WATER6, EARTH6
    int spStorm;      // weight of WIND5
    int spDrainHP;    // gate and weight of DEBUFF1; more when the caster has half of its HP or less
    int spDrainMP;    // gate and weight of DEBUFF3; more when the caster has a fifth of its MP or less
    int spOneShot;    // gate and weight of WATER5, DEBUFF2, DEBUFF27
    int spAgiDn;      // gate and weight of DEBUFF4, DEBUFF5
    int spMorDn;      // gate of DEBUFF6, DEBUFF7; weighted as spAgiDn
    int spAtkDn;      // gate and weight of DEBUFF8, DEBUFF9
    int spDefDn;      // gate and weight of DEBUFF10, DEBUFF11
    int spAllUp;      // gate and weight of BUFF12
    int spMovUp;      // gate of BUFF1; weight of BUFF13
    int spAgiUp;      // gate and weight of BUFF2, BUFF3
    int spMorUp;      // gate of BUFF4, BUFF5; weighted as spAgiUp
    int spAtkUp;      // gate and weight of BUFF6, BUFF7, BUFF11
    int spDefUp;      // gate and weight of BUFF8, BUFF9
    int spConfusion;  // gate and weight of DEBUFF12, DEBUFF13
    int spPoison;
    int spNoMov;       // gate of DEBUFF16, DEBUFF17; weighted as spPoison
    int spNoSkill;     // gate and weight of DEBUFF18; more against targets with half of their MP or more
    int spHealMP;      // gate and weight of HEAL6, HEAL7
    int spMeditation;  // gate and weight of HEAL10; more for targets with a fifth of their MP or less
    int spTwoAct;      // gate and weight of BUFF10
    int spGod1;        // gate and weight of GOD1, GOD1BOSS
    int spGod2;        // gate and weight of GOD2, GOD2BOSS
    int spGod3;        // gate and weight of GOD3
    int spGod4;        // gate and weight of GOD4
    int cRecover1;     // recovery weight when the target carries CONFUSE_ID
    int cRecover2;     // recovery weight for a civil official that carries NOART_ID
    int cRecover3;     // recovery weight when the target has over 60 % of its HP and can't move
    int cRecover4;     // recovery weight when the target has over 60 % of its HP and is poisoned
    int cRecover5, cRecover6, cRecover7, cRecover8;
    int cRecover;   // gate of HEAL8, HEAL9, AWAKENING_WIND; added for targets of a higher level
    int spEscort;   // gate of LAST_BREATH; weight of LAST_BREATH, ESCORT
    int spBerserk;  // weight of BERSERK; more when the target has 80 % of its HP or more
    int spPhysic;   // gate of ATK15, ATK16, ATK17
    int spNoAtk;    // gate and weight of DEBUFF21; more when the caster has 80 % of its HP or more
    int spNoItem;   // weight of DEBUFF22; more when the caster has 80 % of its HP or more
    int spAllDn;    // gate and weight of DEBUFF20
    int spMovDn;    // weight of DEBUFF23; more against targets who are 5 levels ahead
    int spCurse;    // weight of CURSE
    int spIgnSpr;   // gate and weight of FIRE6
    int spBlind;    // gate and weight of WATER7
    int spAgiDn2;   // gate and weight of DEBUFF28
    int spMorDn2;   // gate and weight of DEBUFF29; as spAgiDn2 with MOR_DOWN
    int spAtkDn2;   // gate and weight of DEBUFF30
    int spDefDn2;   // gate and weight of DEBUFF31
    int spMovUp2;
    int spAgiUp2;     // gate and weight of BUFF16
    int spMorUp2;     // gate and weight of BUFF17; as spAgiUp2 with MOR_UP
    int spAtkUp2;     // gate and weight of BUFF18
    int spDefUp2;     // gate and weight of BUFF19
    int spSong;       // gate and weight of SONG1, SONG2
    int spBD1;        // gate and weight of DRAGON_BURP, WIND_GUIDE
    int spBD2;        // gate and weight of DRAGON_SPOUT, SHOUT_VERMILIONBIRD
    int spBD3;        // gate and weight of DRAGON_WAVE1, DRAGON_WAVE2, SHOUT_BLACKTORTOISE
    int spBD4;        // gate and weight of DRAGON_WRATH, SHOUT_BLUEDRAGON
    int spBD5;        // gate and weight of DRAGON_EYE, SHOUT_WHITETIGER
    int spBD1R;       // gate of DRAGON_BURP_READY, WIND_GUIDE_READY; weight of DRAGON_BURP_READY
    int spBD2R;       // gate of DRAGON_SPOUT_READY, SHOUT_VERMILIONBIRD_READY; weight of DRAGON_SPOUT_READY
    int spBD3R;       // gate of DRAGON_WAVE1_READY, DRAGON_WAVE2_READY, SHOUT_BLACKTORTOISE_READY
    int spBD4R;       // gate of DRAGON_WRATH_READY, SHOUT_BLUEDRAGON_READY; weight of DRAGON_WRATH_READY
    int spBD5R;       // gate of SHOUT_WHITETIGER_READY
    int spBDRC;       // gate and weight of DRAGON_CAST_FAIL
    int spThunder;    // gate and weight of THUNDER_LIGHTNING
    int cRVSoaring;   // gate and weight of BIRD_FLY, BIRD_FLY_READY
    int cRVBlooming;  // gate and weight of BIRD_FIRE_THUNDER1, BIRD_FIRE_THUNDER2
    int cRVQuick;     // gate and weight of BIRD_FIRE_MOMENT
    int cSpehrePushing;  // gate and weight of BIRD_FIRE_PUSH_READY, BIRD_FIRE_PUSH
    int cSpehrePulling;  // gate and weight of BIRD_FIRE_PULL_READY, BIRD_FIRE_PULL
    int cRVSpawn;
    int cRVTeleport;  // gate and weight of BIRD_FIRE_RETURN, the repositioning skill
    int cRVSlash;     // gate and weight of BIRD_FIRE_CUT
    int spVan;        // gate and weight of PATIENCE
    int spVan2;       // gate and weight of COMPOSURE
    int spCommand1;   // gate and weight of EMPEROR1
    int spCommand2;   // gate and weight of EMPEROR2; as spCommand1
    COLUMNS(name, id, spAdd, spWeather, spElement, spStorm, spDrainHP, spDrainMP, spOneShot, spAgiDn, spMorDn,
            spAtkDn, spDefDn, spAllUp, spMovUp, spAgiUp, spMorUp, spAtkUp, spDefUp, spConfusion, spPoison,
            spNoMov, spNoSkill, spHealMP, spMeditation, spTwoAct, spGod1, spGod2, spGod3, spGod4, cRecover1,
            cRecover2, cRecover3, cRecover4, cRecover5, cRecover6, cRecover7, cRecover8, cRecover, spEscort,
            spBerserk, spPhysic, spNoAtk, spNoItem, spAllDn, spMovDn, spCurse, spIgnSpr, spBlind, spAgiDn2,
            spMorDn2, spAtkDn2, spDefDn2, spMovUp2, spAgiUp2, spMorUp2, spAtkUp2, spDefUp2, spSong, spBD1,
            spBD2, spBD3, spBD4, spBD5, spBD1R, spBD2R, spBD3R, spBD4R, spBD5R, spBDRC, spThunder, cRVSoaring,
            cRVBlooming, cRVQuick, cSpehrePushing, cSpehrePulling, cRVSpawn, cRVTeleport, cRVSlash, spVan,
            spVan2, spCommand1, spCommand2)
};
