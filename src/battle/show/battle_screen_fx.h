// The edge of the screen tells how the selected unit fares: badly hurt, poisoned, or out of magic.
#pragma once

#include "core/battle/running_battle.h"
#include "core/enums/battle.h"
#include "core/singleton.h"

class UnitData;

class BattleScreenFxController : public SceneSingleton<BattleScreenFxController> {
public:
    using Fx = EnumData::UnitScreenFx;
    void UpdateUnitScreenFxForControlFlow(ControlStatus status);
    static Fx GetScreenFxTypeForUnit(ControlStatus status, const UnitData& unit);

    void OnCreated() override;

private:
    engine::Ref<engine::Object> m_shown;
};
