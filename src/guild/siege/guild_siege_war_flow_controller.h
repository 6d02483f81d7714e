// What the player does with the map of a guild's facility: defend it, attack it, or try it out. It is known
// through all scenes on the way there and back.
#pragma once

#include <array>

#include "core/enums/guild.h"
#include "core/singleton.h"
#include "engine/objects/routine.h"

class GuildSiegeWarDefenceController;
class GuildSiegeWarDefenceDeck;
class GuildSiegeWarFacilityWar;
class GuildSiegeWarFacilityWars;
class Reply;
class UnitData;
struct TargetInfo;

class GuildSiegeWarFlowController : public Singleton<GuildSiegeWarFlowController> {
public:
    using Slot = EnumData::GuildSiegeFacilitySlot;

    GuildSiegeWarFlowController();
    ~GuildSiegeWarFlowController() override;
    GuildSiegeWarDefenceController& defenceController() { return *m_defenceController; }

    // ---- The facility, and whose deck defends it

    std::uint64_t targetGuildId = 0, targetUserId = 0;
    bool isNpc = false;  // the computer plays that member
    Slot controlFacilitySlot = Slot::Invalid;
    int controlFacilityId = 0;  // GuildSiegeTownFacilities id
    int controlDefenceDeckSlot = 0;
    std::uint64_t deckUserId = 0;  // under whose id the deck's heroes are found in a battle

    GuildSiegeWarDefenceDeck* targetDefenceDeck() const;  // none when nobody has told of it
    GuildSiegeWarFacilityWars* targetCastle() const;      // … nor of the guild

    // Before each of the three. Whatever stood on a map before is forgotten.
    void InitBattle(std::uint64_t guildId, std::uint64_t userId, Slot slot, int deckSlot, int facilityId);
    void Init();  // only forgets

    // Developers try what a facility's fall does to the others: in practice, these have fallen.
    bool testMode = false;
    std::array<bool, 9> testSubFacilityFall{};  // by the place
    bool HasFallen(const GuildSiegeWarFacilityWar& place) const;
    void EndTest() { testMode = false, testSubFacilityFall = {}; }

    // ---- The deck screen

    bool supportMode = false;     // heroes are lent to the guild
    bool initAttackMode = false;  // those are chosen who will attack
    // They are, and the deck is for the first attack: whoever has opened it says which (InitBattle).
    engine::Event<> onAttackDeckRegistered;
    void SetSpawnInfoSlots() const;

    // ---- Practice against a deck of the player's own guild. Answers false when it can't be; the screen
    // opens on the deck and calls back when it closes.
    engine::RoutineOf<bool> GotoShamBattle(int facilityId, Slot slot, std::uint64_t memberId,
                                           engine::Callback<void()> onCancel);
    engine::RoutineOf<Reply> RequestStartSiegeWarSham() const;

    // ---- The battle

    void PrepareOpponent();  // whoever isn't another player fights as the computer's
    // The deck's heroes and what they have built come onto the map.
    std::vector<UnitData*> ArrangeDefenceDeckForBattle();

    // ---- The defence

    // To the map of the player's own guild's facility, where the member's deck for it is arranged.
    void GoToDefence(Slot slot, std::uint64_t memberId);
    engine::RoutineOf<bool> RequestSetDefenceUnits();  // stores it

private:
    const std::unique_ptr<GuildSiegeWarDefenceController> m_defenceController;
};

inline GuildSiegeWarFlowController& SiegeFlow() { return GuildSiegeWarFlowController::instance(); }
