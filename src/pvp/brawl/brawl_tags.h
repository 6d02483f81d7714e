// A brawl: three units of each player fight, three more wait to take their places, and one stands by in peace
// until the fourth turn. A player can change the unit whose turn it is; whoever has fallen is replaced by
// itself.
//
// Changes that players choose come as decisions of the match. All others follow from the same battle on each
// client.
#pragma once

#include "core/singleton.h"
#include "engine/objects/callback.h"

namespace BattlePlay {
class BattleUser;
}
class UnitData;

class BrawlTags : public SceneSingleton<BrawlTags> {
public:
    // Who has come in place of the unit whose turn it was: its turn goes on. None outside of brawls.
    static UnitData* taggingUnitData() { return hasInstance() ? instance().m_tagging : nullptr; }

    // ---- What the player chooses

    static BattlePlay::BattleUser* host();           // none outside of matches
    static bool IsLeader(const UnitData& unit);      // it stands by until the last turns
    static bool CanBeChanged(const UnitData& unit);  // it fights
    static bool IsTagActive();                       // the unit in turn has not come for another just now
    void UnitTagAction(int waitingUnitId);           // for the unit whose turn it is
    // It has come back from the match. Answers what is wrong with it, or none.
    const char* UnitTagAction(UnitData& fighting, UnitData* waiting);

    // ---- What follows by itself

    UnitData* UnitAutoTagAction(UnitData& dead);  // who has taken its place, if anybody
    // They push back whoever stands around them.
    void SetAutoTagUnitDatas(const std::vector<UnitData*>& units);
    static bool IsInQueue(const UnitData& unit);  // it waits, or rests after it has fought
    static bool IsResting(const UnitData& unit);
    static void NoteReplacement(const UnitData& unit, const UnitData& replacement);  // in the order of turns
    void FinishQueueRest();  // after a turn those who have rested can fight again
    void CheckReleaseNonAggression();
    engine::Event<> OnFinishQueueRest;

    // Where a unit begins: some aren't seen yet, and one has its peace.
    static void Prepare(UnitData& unit);

private:
    void SwapPlaces(UnitData& leaving, UnitData& coming);

    UnitData* m_tagging = nullptr;
};
