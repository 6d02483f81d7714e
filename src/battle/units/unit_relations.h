// Bonds between heroes who fight side by side. What a bond gives its members it gives when they go into
// battle, once one of them has fallen, or as long as they stand beside each other. A player's bonds count
// once they are completed.
#pragma once

#include <map>

#include "core/enums/units.h"
#include "core/running_battle.h"
#include "core/singleton.h"
#include "engine/callback.h"
#include "player/sp_action_base.h"

struct PassiveList;
class UnitData;

class UnitRelationMan : public SceneSingleton<UnitRelationMan> {
public:
    using Trigger = EnumData::UnitRelationPassiveTriggerType;

    void OnBattleStart();  // follows the battle from then on
    // Somebody has got something from a bond.
    engine::Event<UnitData&, Trigger, bool /*isBuff*/> onPassiveGiven;

private:
    struct Member {
        UserUnit* hero;
        std::shared_ptr<SpActionBase> passive = {};  // that it has now
    };
    struct PassiveData {
        const PassiveList* row;
        Trigger trigger;
        bool isBuff;
        std::vector<Member> members;  // those who are here
        bool isGiven = false;         // for good
    };

    void SetUserUnitRelation(std::uint64_t uid, const std::vector<int>& relationIds);
    void OnStatusChanged(ControlStatus status);
    void OnActionReverted();  // or a turn was: what was given is given anew
    void OnBattleEnd() { m_userRelations.clear(); }
    void Update(PassiveData& passive, ControlStatus status);
    void Give(const PassiveData& passive, Member& member);
    static void Take(Member& member);

    std::map<std::uint64_t, std::vector<PassiveData>> m_userRelations;
    bool m_isFollowing = false;
};
