// Shows over a unit what a bond gives it: each kind of passive once in a battle, and of several at the same
// moment only one, preferably a good one.
#pragma once

#include <map>

#include "battle/units/unit_relations.h"
#include "engine/objects/routine.h"

class RelationEffects : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;
    void OnUpdate() override;

private:
    using Trigger = UnitRelationMan::Trigger;
    struct Shown {
        std::array<bool, static_cast<std::size_t>(Trigger::Num)> kinds{};
        std::optional<std::pair<Trigger, bool>> waiting;  // the bond, and whether it is good
        bool isPlaying = false;
    };

    void AddRelationEffect(UnitData& unit, Trigger trigger, bool isBuff);
    engine::Routine PlayRelationEffect(UnitData* unit, bool isBuff);

    std::map<UnitData*, Shown> m_shown;
};
