// Leads the player to the map of a guild's facility, to defend it, attack it, or try it out. All scenes on
// the way there and back share this state.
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
    bool isNpc = false;  // the computer plays the target user
    Slot controlFacilitySlot = Slot::Invalid;
    int controlFacilityId = 0;  // GuildSiegeTownFacilities id
    int controlDefenceDeckSlot = 0;
    std::uint64_t deckUserId = 0;  // the user under whose id the deck's heroes are found in a battle

    GuildSiegeWarDefenceDeck* targetDefenceDeck() const;  // none when the deck isn't known
    GuildSiegeWarFacilityWars* targetCastle() const;      // none when the guild isn't known

    // Call this before a defence, an attack or practice: it forgets the units of the last map.
    void InitBattle(std::uint64_t guildId, std::uint64_t userId, Slot slot, int deckSlot, int facilityId);
    void Init();  // forgets the units of the last map

    // Developers can try what a facility's fall does to the others: in practice, the marked places have
    // fallen.
    bool testMode = false;
    std::array<bool, 9> testSubFacilityFall{};  // by the place's slot
    bool HasFallen(const GuildSiegeWarFacilityWar& place) const;
    void EndTest() { testMode = false, testSubFacilityFall = {}; }

    // ---- The deck screen

    // Raised when the heroes for attacks are chosen, and the deck screen goes on to the first attack. The
    // screen that has opened it then calls InitBattle.
    engine::Event<> onAttackDeckRegistered;
    void SetSpawnInfoSlots() const;

    // ---- Practice against a deck of the player's own guild. Answers false when it can't be; the screen
    // opens on the deck and calls back when it closes.
    engine::RoutineOf<bool> GotoShamBattle(int facilityId, Slot slot, std::uint64_t memberId,
                                           engine::Callback<void()> onCancel);
    engine::RoutineOf<Reply> RequestStartSiegeWarSham() const;

    // ---- The battle

    void PrepareOpponent();  // see deckUserId: some opponents fight as the computer's
    // Brings the deck's heroes and obstacles onto the map.
    std::vector<UnitData*> ArrangeDefenceDeckForBattle();

    // ---- The defence

    // Opens the map of a facility of the player's own guild, where the member arranges the deck for it.
    void GoToDefence(Slot slot, std::uint64_t memberId);
    engine::RoutineOf<bool> RequestSetDefenceUnits();  // stores the arranged deck

private:
    const std::unique_ptr<GuildSiegeWarDefenceController> m_defenceController;
};

inline GuildSiegeWarFlowController& SiegeFlow() { return GuildSiegeWarFlowController::instance(); }
