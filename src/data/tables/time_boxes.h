#pragma once

#include <vector>

#include "data/table.h"

// A box that opens after a time.
struct TimeBox {
    Text name;  // the box name
    int id, country;
    int infoType;  // EnumData::TimeBoxInfoType
    int isVisible;
    int order;  // order in lists
    Text perDesc;
    Texts desc;  // description lines (localisation keys)
    Ints fixedRewardType, fixedRewardId;
    int openTime;
    Text icon;       // name of the box texture
    Text boxEffect;  // look of the box while it is opened
    int alram;
    int drop;  // 1: it can be given up unopened
    int limit, limitCount;
    COLUMNS(name, id, country, infoType, isVisible, order, perDesc, desc, fixedRewardType, fixedRewardId,
            openTime, icon, boxEffect, alram, drop, limit, limitCount)
};

struct TimeBoxRatio {
    int id, boxId, itemId, goodsType, treasureType, slot, itemtier;
    Ints min, max, itemRatio;
    int cardTier, multiple;
    COLUMNS(id, boxId, itemId, goodsType, treasureType, slot, itemtier, min, max, itemRatio, cardTier,
            multiple)
};

// A step in the rotation of the boxes that battles give.
struct TimeBoxOrder {
    int id;
    int boxId;  // TimeBoxes
    int nextId;
    COLUMNS(id, boxId, nextId)
};

namespace PermanentDataUtil {

std::vector<const TimeBox*> GetSortedTimeBoxList();

}  // namespace PermanentDataUtil
