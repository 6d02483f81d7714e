#pragma once

#include "data/table.h"

// A thing on the battle map that is no unit of a player, such as a gate.
struct MapObject {
    Text name;  // name of the object kind
    int id;
    Text group;
    Text prefab;  // name of the object's visual template
    Text sprite;  // in place of the template's own
    Text xml;     // name of the object's property description
    Text alpha;
    Text marker;  // icon of the object's colour box
    int dyeing;   // 1: it wears its owner's colour
    Text SE;
    int unit;     // Units id of the object as a unit that can be fought; 0: none
    int isFloor;  // 1: units stand on it
    int row;      // height in tiles
    int col;      // width in tiles
    int isCastle;
    COLUMNS(name, id, group, prefab, sprite, xml, alpha, marker, dyeing, SE, unit, isFloor, row, col,
            isCastle)
};

// The map objects of a town, by the level of the structure that they show.
struct MapObjectLevel {
    int id;
    int objectLV01_0;  // object shown at level 1, variant 0
    int objectLV02_0;  // object shown at level 2, variant 0
    int objectLV03_0;  // object shown at level 3, variant 0
    int objectLV04_0;  // object shown at level 4, variant 0
    int objectLV05_0;  // object shown at level 5, variant 0
    int objectLV06_0;  // object shown at level 6, variant 0
    int objectLV07_0;  // object shown at level 7, variant 0
    int objectLV08_0;  // object shown at level 8, variant 0
    int objectLV09_0;  // object shown at level 9, variant 0
    int objectLV10_0;  // object shown at level 10, variant 0
    int objectLV01_1;  // object shown at level 1, variant 1
    int objectLV02_1;  // object shown at level 2, variant 1
    int objectLV03_1;  // object shown at level 3, variant 1
    int objectLV04_1;  // object shown at level 4, variant 1
    int objectLV05_1;  // object shown at level 5, variant 1
    int objectLV06_1;  // object shown at level 6, variant 1
    int objectLV07_1;  // object shown at level 7, variant 1
    int objectLV08_1;  // object shown at level 8, variant 1
    int objectLV09_1;  // object shown at level 9, variant 1
    int objectLV10_1;  // object shown at level 10, variant 1
    COLUMNS(id, objectLV01_0, objectLV02_0, objectLV03_0, objectLV04_0, objectLV05_0, objectLV06_0,
            objectLV07_0, objectLV08_0, objectLV09_0, objectLV10_0, objectLV01_1, objectLV02_1, objectLV03_1,
            objectLV04_1, objectLV05_1, objectLV06_1, objectLV07_1, objectLV08_1, objectLV09_1, objectLV10_1)
};

struct ObjOverride {
    int id, state1;
    Ints LV1, objId1;
    int state2;
    Ints LV2, objId2;
    COLUMNS(id, state1, LV1, objId1, state2, LV2, objId2)
};

struct Tower {
    int id;
    int castleGrade;  // grade of the town
    int castleLv;     // the castle level the row applies to
    Ints tower;       // unit ids of the defence facilities
    COLUMNS(id, castleGrade, castleLv, tower)
};
