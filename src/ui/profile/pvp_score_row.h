// Shows the results against other players on one field in a row of
// "Prefabs/GUIPrefabs/PVP/PVPScoreDetailListItem".
#pragma once

#include "data/columns.h"
#include "engine/objects/object.h"

struct PvpScore {
    int win = 0, lose = 0;
};
void ShowPvpScoreRow(const engine::Object& row, Text field, Text picture, PvpScore week, PvpScore total);
