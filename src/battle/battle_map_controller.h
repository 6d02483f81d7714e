// Sets up the scene of a battle, and lets its turns begin.
#pragma once

#include "engine/log.h"
#include "engine/object.h"

class BattleMapController : public engine::Component {
public:
    static BattleMapController* instance() { return ms_instance; }  // none outside of battles

    // The event script's opening is over.
    void StartBattle() { NOT_BUILT("the set-up of battle scenes"); }

private:
    static inline engine::Ref<BattleMapController> ms_instance;
};
