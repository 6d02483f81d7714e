#pragma once

#include "data/table.h"

// A kind of terrain.
struct Tile {
    Text name;
    int id;
    Text color;    // colour text of the terrain
    int canFire;   // whether fire skills work here
    int canIce;    // as canFire, for ice skills
    int canStone;  // as canFire, for stone skills
    int canWind;   // as canFire, for wind skills
    int hp;        // HP that a unit on the tile gains or loses
    int mp;        // MP that a unit on the tile gains or loses
    int clearBuff;
    int clearDebuff;  // 1: the tile's panel shows the mark; conditions stay
    int isIgnited;
    int ignitionRate;            // percent
    Text setCondition;           // Conditions id that the tile sets, as text
    Text effectRate;             // chance of that condition in percent, as text
    int mask;                    // EnumData::MaskType
    int waterDefense;            // read by special actions 2200036 and 2200161
    int mountainDefense;         // read by special action 2200453
    int desertDefense;           // read by special action 2200628
    int waterSpecialization;     // read by special action 2200591
    int mountainSpecialization;  // terrain floor: special action 2200454
    int mountainHelp;            // help tile of special action 2200619
    int desertHelp;              // help tile of special action 2200620
    int castleHelp;              // help tile of special action 2200621
    int snowHelp;                // help tile of special action 2200622
    int riverHelp;               // help tile of special action 2200623
    int alwaysShadowEnabled;     // 1: a unit keeps its shadow where the tile masks the unit
    int tileScoreForAI;
    Text SE;
    int trail;
    int duelBGM;
    int duelMap;
    Text tileIcon;
    COLUMNS(name, id, color, canFire, canIce, canStone, canWind, hp, mp, clearBuff, clearDebuff, isIgnited,
            ignitionRate, setCondition, effectRate, mask, waterDefense, mountainDefense, desertDefense,
            waterSpecialization, mountainSpecialization, mountainHelp, desertHelp, castleHelp, snowHelp,
            riverHelp, alwaysShadowEnabled, tileScoreForAI, SE, trail, duelBGM, duelMap, tileIcon)
};

// A climate: how likely each weather is in it.
struct Weather {
    Text name;
    int id;
    Text icon;
    int serenity;  // chance in percent of clear weather
    int cloud;     // chance in percent of cloud
    int rain;      // chance in percent of rain
    int snow;      // chance in percent of snow
    int storm;     // chance in percent of storm
    int fog;       // chance in percent of fog
    int none;
    COLUMNS(name, id, icon, serenity, cloud, rain, snow, storm, fog, none)
};
