// What the player acts on on the world map, through all scenes that follow from it. 0: nothing.
#pragma once

#include "core/singleton.h"

class WorldMapControlFlow : public Singleton<WorldMapControlFlow> {
public:
    int controlTownId = 0;         // Towns id
    int controlInstanceId = 0;     // Instances id
    int controlBattleFieldId = 0;  // BattleFields id

    void RenewOppenentUserReconTown() { NOT_BUILT("looking for another opponent"); }
};
