// What the player acts on on the world map, through all scenes that follow from it. 0: nothing.
#pragma once

#include "core/singleton.h"
#include "engine/routine.h"

class WorldMapControlFlow : public Singleton<WorldMapControlFlow> {
public:
    int controlTownId = 0;         // Towns id
    int controlInstanceId = 0;     // Instances id
    int controlBattleFieldId = 0;  // BattleFields id

    // Taxes all towns that can be. Tells the player when there is nothing to be had, and answers whether
    // there was.
    static engine::RoutineOf<bool> HarvestAll() {
        NOT_BUILT("taxing all towns");
        co_return false;
    }
    static void GoToInstance(int /*instanceId*/) { NOT_BUILT("going to an instance"); }
    void RenewOppenentUserReconTown() { NOT_BUILT("looking for another opponent"); }
};
