// The replacements in a brawl: three units of each player fight, three more wait to take their places, and
// one supports, and can't be attacked until the fourth turn. A player can replace the unit in turn; fallen
// units are replaced automatically.
//
// Replacements that players choose come as controls of the match. The automatic ones follow from the battle,
// which is the same on each client.
#pragma once

#include "core/singleton.h"
#include "engine/objects/callback.h"

namespace BattlePlay {
class BattleUser;
}
class UnitData;

class BrawlTags : public SceneSingleton<BrawlTags> {
public:
    // The unit that has replaced the unit in turn and continues its turn. None outside of brawls.
    static UnitData* taggingUnitData() { return hasInstance() ? instance().m_tagging : nullptr; }

    // ---- Replacements that players choose

    static BattlePlay::BattleUser* host();       // none outside of matches
    static bool IsLeader(const UnitData& unit);  // the unit supports until the last turns
    // the unit fights, and isn't a supporter under protection
    static bool CanBeChanged(const UnitData& unit);
    static bool IsTagActive();              // false if the unit in turn has just replaced another one
    void UnitTagAction(int waitingUnitId);  // asks the match to replace the unit in turn
    // Carries out a replacement that comes from the match. Returns why it is impossible, or null.
    const char* UnitTagAction(UnitData& fighting, UnitData* waiting);

    // ---- Automatic replacements

    UnitData* UnitAutoTagAction(UnitData& dead);  // the unit that replaces the fallen one, or none
    // Units that have just come push back the enemies around them.
    void SetAutoTagUnitDatas(const std::vector<UnitData*>& units);
    static bool IsInQueue(const UnitData& unit);  // the unit waits, or rests after a fight
    static bool IsResting(const UnitData& unit);
    // Updates the order of turns.
    static void NoteReplacement(const UnitData& unit, const UnitData& replacement);
    void FinishQueueRest();  // lets resting units fight again, after a turn
    void CheckReleaseNonAggression();
    engine::Event<> OnFinishQueueRest;

    // Prepares a unit for the begin of the battle: waiting units are hidden, and the supporting unit can't be
    // attacked.
    static void Prepare(UnitData& unit);

private:
    void SwapPlaces(UnitData& leaving, UnitData& coming);

    UnitData* m_tagging = nullptr;
};
