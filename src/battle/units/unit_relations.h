// Bonds between heroes who fight side by side. A bond gives its members passives when they go into battle,
// once one of them has fallen, or as long as they stand beside each other. A player's bonds count once they
// are completed.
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
    void OnBattleStart();  // builds the bonds, which follow the battle from then on
    // To be called for each action of a saved battle that is done again: bonds take part where they did.
    void Follow(const BattleRecorder::Action& action);
    // Raised when a unit has got a passive from a bond.
    engine::Event<UnitData&, Trigger, bool /*isBuff*/> onPassiveGiven;

private:
    struct Member {
        UserUnit* hero;
        std::shared_ptr<SpActionBase> passive = {};  // the passive that the member has now
    };
    struct PassiveData {
        const PassiveList* row;
        Trigger trigger;
        bool isBuff;
        std::vector<Member> members;  // members who are in this battle
        bool isGiven = false;         // whether the passive was given for good
    };

    void Build();
    void SetUserUnitRelation(std::uint64_t uid, const std::vector<int>& relationIds);
    void OnStatusChanged(ControlStatus status);
    void UpdateAll(ControlStatus status);
    void OnActionReverted();  // called when an action or a turn is undone, even if only on the screen:
                              // passives are given anew
    void OnBattleEnd() { m_userRelations.clear(); }
    void Update(PassiveData& passive, ControlStatus status);
    void Give(const PassiveData& passive, Member& member);
    void Take(Member& member);

    // Passives can bring points, which no record tells of. So the members' points are noted wherever the
    // player decides, and return when the player goes back there.
    struct Points {
        UserUnit* hero;
        std::array<int, 3> values;  // HP, MP and EP
    };
    std::vector<Points> PointsOfMembers() const;
    static void SetPoints(const std::vector<Points>& points);
    void NoteOrRecallPoints(int sequence);
    std::map<int, std::vector<Points>> m_points;  // by the sequence of each timeline marker
    bool m_hasChanged = false;  // whether a member has got or lost a passive since the last marker

    std::map<std::uint64_t, std::vector<PassiveData>> m_userRelations;
    bool m_isFollowing = false, m_isRecorded = false;
};
