// Bonds between heroes who fight side by side. What a bond gives its members it gives when they go into
// battle, once one of them has fallen, or as long as they stand beside each other. A player's bonds count
// once they are completed.
#pragma once

#include <array>
#include <map>

#include "core/battle/running_battle.h"
#include "core/enums/units.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "player/units/sp_action_base.h"

struct PassiveList;
class UnitData;
namespace BattleRecorder {
class Action;
}

class UnitRelationMan : public SceneSingleton<UnitRelationMan> {
public:
    using Trigger = EnumData::UnitRelationPassiveTriggerType;

    void OnDestroyed() override;
    void OnBattleStart();  // follows the battle from then on
    // While a saved battle is done again: bonds take part where they did.
    void Follow(const BattleRecorder::Action& action);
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

    void Build();
    void SetUserUnitRelation(std::uint64_t uid, const std::vector<int>& relationIds);
    void OnStatusChanged(ControlStatus status);
    void UpdateAll(ControlStatus status);
    void OnActionReverted();  // or a turn was, or is only shown so: what was given is given anew
    void OnBattleEnd() { m_userRelations.clear(); }
    void Update(PassiveData& passive, ControlStatus status);
    void Give(const PassiveData& passive, Member& member);
    void Take(Member& member);

    // More points come with a passive, and no record tells of them. So they are noted wherever the player
    // decides: whoever goes back there has what was there.
    struct Points {
        UserUnit* hero;
        std::array<int, 3> values;  // HP, MP and EP
    };
    std::vector<Points> PointsOfMembers() const;
    static void SetPoints(const std::vector<Points>& points);
    void NoteOrRecallPoints(int sequence);
    std::map<int, std::vector<Points>> m_points;  // by the sequence of each marker
    bool m_hasChanged = false;                    // somebody has got or lost something since then

    std::map<std::uint64_t, std::vector<PassiveData>> m_userRelations;
    bool m_isFollowing = false, m_isRecorded = false;
};
