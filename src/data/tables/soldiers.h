#pragma once

#include "data/table.h"

// A kind of soldiers in the defence of towns.
struct Soldier {
    Text name;
    int id;
    int unitId;    // Units
    int rank;      // player level needed to recruit
    int vipLv;     // VIP level needed to recruit
    int techId;    // Teches; 0: none
    int techLv;    // level of that research needed
    int getType;   // EnumData::GoodsType
    int getValue;  // amount of the recruitment price
    int upType;    // goods type of the training price
    int upValue;   // price at level L: this times L and L + 1
    COLUMNS(name, id, unitId, rank, vipLv, techId, techLv, getType, getValue, upType, upValue)
};

struct SoldierSlot {
    Text name;
    int id;
    int type;   // EnumData::GoodsType of the slot's price
    int value;  // amount of the slot's price
    COLUMNS(name, id, type, value)
};
