// The defence of a place that the player holds, while it is being arranged on its map (scene "Recon"): the
// places, the picked heroes, and the hero that is being moved. The controller makes all decisions; the
// screens show its state and listen to its events.
//
// A new hero is first tried on a place, and picked once the player confirms it. A hero who stands on the map
// is lifted, and stays picked until he has a new place, so that cancelling leaves everything as it was.
//
// The defence of a guild's facilities is arranged in the same way. The virtual functions are what differs.
#pragma once

#include "battle/units/unit_data.h"
#include "core/enums/modes.h"
#include "core/texts/localized_text.h"
#include "engine/objects/routine.h"
#include "player/contests/user_quick_battle_decks.h"
#include "player/land/user_battle_fields.h"
#include "script/event_cmd_base.h"

// A tile on which a hero can be placed.
struct DefencePlace {
    IntVector2 gridPos;
    int group = 0;     // the area, which takes a limited number of heroes
    int position = 0;  // index in the area's rectangle, row by row
    Zorvik::UnitDirection direction = Zorvik::UnitDirection::left;
    int slotNumber = 0, coordIdx = 0;  // for a guild's facility: the slot, and the index of its rectangle
    friend bool operator==(const DefencePlace&, const DefencePlace&) = default;
};

class BattleFieldDefenceController : public engine::Living {
public:
    using DefenseMode = EnumData::BattleFieldDefenseMode;
    using Defender = std::shared_ptr<BattleFieldDefenseUnit>;
    using Place = std::optional<DefencePlace>;

    BattleFieldDefenceController() = default;
    BattleFieldDefenceController(const BattleFieldDefenceController&) = delete;
    virtual ~BattleFieldDefenceController();

    // ---- The current controller. It is prepared before the scene opens; the scene releases it at its end.

    static BattleFieldDefenceController* currentController();  // none in other battle modes
    static bool IsArranged(int unitId) {
        const auto* const defence = currentController();
        return defence && defence->IsPicked(unitId);
    }
    void Prepare();
    void Release();

    virtual int battleMap() const;  // BattleMaps id
    virtual LocalizedText title() const;
    // Reads the places from the map's script once the map is loaded, and shows the picked heroes there.
    // Returns the soldiers that it has placed, too; the scene removes them before the next call.
    virtual std::vector<UnitData*> Arrange(const EventScenes& script);
    // Stores the defence on the server. When the server refuses, the player is told, and the result is false.
    virtual engine::RoutineOf<bool> Save();
    std::string SerializeGroup(int group) const;  // the area's heroes as JSON, for requests
    virtual bool IsChangeDefenseDeck() const;     // the defence differs from the server's
    // The question to ask before saving or leaving; empty when neither treasures nor the defence have
    // changed.
    virtual LocalizedText GetChangeEquippedItemDefenseUnit(bool isExiting) const;

    // ---- Places

    struct AreaLabel {
        int group = 0;
        IntVector2 gridPos;  // the tile above the area
    };
    const std::vector<DefencePlace>& places() const { return m_places; }
    const std::vector<AreaLabel>& areaLabels() const { return m_areaLabels; }
    Place PlaceAt(IntVector2 gridPos) const;
    bool IsFree(const DefencePlace& place) const;
    // Whether the place takes the hero that is being moved: a facility's slots don't take everybody.
    virtual bool IsFitting(const DefencePlace&) const { return true; }
    virtual bool IsCurrentControlBfGroup(int /*group*/) const { return true; }  // the area's label is shown
    virtual bool hasSoldiers() const { return true; }  // the player can choose mercenaries who help
    int GetDefenceGroupUnitMax(int group) const { return defenseGroupUnitMax.Get(group); }
    bool IsDefenseUnitMax(int group) const;  // a hero who is lifted doesn't count

    // ---- Picked heroes

    std::vector<int> pickedUnitIds() const;
    bool IsPicked(int unitId) const { return GetPickedDefenseUnit(unitId) != nullptr; }
    Defender GetPickedDefenseUnit(int unitId) const;
    virtual int GetPickedDefenseUnitNum(int group) const;
    std::optional<int> GetBFIndex(int unitId) const;  // index among all picked heroes
    virtual int GetDefUnitMinNum() const;
    virtual int GetDefUnitMaxNum() const;
    int GetRemainedSlotCount() const { return GetDefUnitMaxNum() - std::ssize(pickedUnitIds()); }
    int GetPickedUnitTotalCombatPower() const;
    virtual int CalcServerStoredDepenseGroupPower() const;  // combat power of the defence on the server

    virtual std::vector<std::shared_ptr<UserUnit>> GetUserUnits() const;  // heroes who can be picked
    virtual std::shared_ptr<UserUnit> GetUserUnitFromID(int unitId) const;
    virtual bool IsOtherDefenceGroupUnit(int unitId) const;  // the hero defends another place
    virtual bool IsEquipmentWearable(const UserUnit&) const { return true; }
    virtual LocalizedText WhyNotPick(int unitId) const;  // empty when the hero can be picked, or is
    bool TryPick(int unitId) const;                      // tells the player if the hero can't be picked

    engine::Event<> onUpdatePickedUnitIdsCallback;  // other heroes are picked, or they wear other treasures
    engine::Event<> onOpenUnitList;                 // the list of heroes has to open again

    // ---- Picking all heroes at once

    virtual void PickInitialUnits();  // picks the defence that the server knows
    virtual void UnPickAll();
    virtual void SetAutoDefenceDeck();  // fills the free places
    std::vector<UserQuickBattleDeckUnit> GetPickedUnits() const;
    // Replaces all picked heroes.
    bool PickQuickBattleDeck(const std::vector<UserQuickBattleDeckUnit>& units);

    // ---- Placing a single hero

    // The hero whose details are shown; 0 or none. In castles arrangedUnit can be a tower or the like.
    int arrangedUnitId() const { return m_arrangedUnitId; }
    virtual std::shared_ptr<UserUnit> arrangedUnit() const { return GetUserUnitFromID(m_arrangedUnitId); }
    void SetArrangedUnitId(int unitId);
    DefenseMode controlMode() const { return m_controlMode; }
    UnitData* moveUnitData() const { return m_moveUnitData; }  // the hero that is being moved
    const Place& triedPlace() const { return m_triedPlace; }   // the place on which the moved hero is tried
    engine::Event<> onControlModeChanged;                      // one of the four values above has changed

    // Shows the details of a hero on the map. False if the player can't move that hero.
    virtual bool ClickArrangedUnit(const UnitData& unit);
    virtual void OpenUnitList() {}                 // called when the player opens the list of heroes
    virtual void ReadyArrangeUnit();               // begins to place the hero whose details are shown
    virtual void MoveUnitArrange(UnitData& unit);  // begins to move a hero who stands on the map
    bool TryPlace(const DefencePlace& place);      // tells the player if the place's area is full
    void CompleteArrangeUnit();                    // confirms the tried place
    void CancelMoveUnitArrange();                  // returns a moved hero to his old place
    void PullOutUniArrange(UnitData& unit);

protected:
    // Adds a place for each tile of the rectangle on which a unit can stand, except for taken ones.
    void AddPlaces(const IntRect& area, DefencePlace first, std::span<const IntVector2> taken = {});
    void TakeInHand(UnitData& unit, DefenseMode mode);
    void PutDown();
    // Shows the hero on that place, and creates his unit if there is none.
    UnitData& PutOnMap(UserUnit& hero, const DefencePlace& place) const;
    static UnitData* FindOnMap(const UserUnit& hero);
    virtual UnitData& BringOnMap(UserUnit& hero, const DefencePlace& place) const;
    virtual void PutOn(UnitData& unit, const DefencePlace& place) const;
    virtual void Picked(UnitData& unit, const DefencePlace& place);
    virtual void RemovePicked(const UnitData& unit);
    void AddDefender(int group, Defender defender) { m_picked[group].push_back(std::move(defender)); }

    Dictionary<int, int> defenseGroupUnitMax;
    std::vector<DefencePlace> m_places;
    std::vector<AreaLabel> m_areaLabels;
    Dictionary<int, std::vector<Defender>> m_picked;

private:
    Place PlaceOf(int group, int position) const;
    void OnUnitsChanged();

    static inline BattleFieldDefenceController* ms_current = nullptr;
    int m_arrangedUnitId = 0;
    DefenseMode m_controlMode = DefenseMode::None;
    engine::Ref<UnitData> m_moveUnitData;
    Place m_triedPlace, m_liftedFrom;
};

// The defence that is being arranged; none in all modes but those of battle fields and guild facilities.
inline BattleFieldDefenceController* FieldDefence() {
    return BattleFieldDefenceController::currentController();
}
