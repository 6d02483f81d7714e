#pragma once

#include "data/columns.h"

// A kind of soldiers in the defence of towns.
struct Soldier {
    Text name;  // the mercenary's name, shown in the recruit and training prompts
    int id;
    int unitId;    // the unit (hero) the mercenary fields, a Units id
    int rank;      // player level needed to recruit
    int vipLv;     // VIP level needed to recruit
    int techId;    // research needed to recruit (a Teches id); 0 = none
    int techLv;    // level of that research needed
    int getType;   // goods type of the recruitment price, an EnumData::GoodsType value
    int getValue;  // amount of the recruitment price
    int upType;    // goods type of the training price
    int upValue;   // from level L: upValue x L x (L + 1) of upType
    COLUMNS(name, id, unitId, rank, vipLv, techId, techLv, getType, getValue, upType, upValue)
};

struct SoldierSlot {
    Text name;
    int id;
    int type;   // goods type of that deck's price, an EnumData::GoodsType value
    int value;  // amount of that deck's price
    COLUMNS(name, id, type, value)
};
