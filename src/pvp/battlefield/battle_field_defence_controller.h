// Who defends a place that the player holds, while he arranges that on its map (scene "Recon"): the places
// that there are, who is picked for them, and whom the player has in hand just now. It decides; screens show
// what stands here, and hear of changes.
//
// Somebody new is tried on a place, and is picked once the player agrees. Somebody who stands there already
// is lifted and stays picked until he is put elsewhere, so that giving up leaves everything as it was.
//
// A guild arranges the defence of its facilities in the same way. What differs is virtual.
#pragma once

#include "battle/units/unit_data.h"
#include "core/enums/modes.h"
#include "core/texts/localized_text.h"
#include "engine/objects/routine.h"
#include "player/contests/user_quick_battle_decks.h"
#include "player/land/user_battle_fields.h"
#include "script/event_cmd_base.h"

// A tile on which somebody can be put.
struct DefencePlace {
    IntVector2 gridPos;
    int group = 0;     // the area, which takes so many and no more
    int position = 0;  // in the area's rectangle, row by row
    Zorvik::UnitDirection direction = Zorvik::UnitDirection::left;
    int slotNumber = 0, coordIdx = 0;  // of a guild's facility: the slot, and which of its rectangles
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

    // ---- The setting. Whoever leads into the scene prepares it; the scene releases it when it is left.

    static BattleFieldDefenceController* currentController();  // none in other modes
    static bool IsArranged(int unitId) {
        const auto* const defence = currentController();
        return defence && defence->IsPicked(unitId);
    }
    void Prepare();
    void Release();

    virtual int battleMap() const;  // BattleMaps id
    virtual LocalizedText title() const;
    // From the map's script, once the map is there: the places, and everybody who stands there. Answers those
    // who stand there besides, whom the scene takes away before it asks again.
    virtual std::vector<UnitData*> Arrange(const EventScenes& script);
    // Asks the server to keep it; false when that was refused, which the player has been told.
    virtual engine::RoutineOf<bool> Save();
    std::string SerializeGroup(int group) const;  // for requests
    virtual bool IsChangeDefenseDeck() const;     // it differs from what the server has
    // What to ask before it is kept, or before the player leaves; empty when treasures needn't be spoken of,
    // or nothing has changed.
    virtual LocalizedText GetChangeEquippedItemDefenseUnit(bool isExiting) const;

    // ---- Places

    struct AreaLabel {
        int group = 0;
        IntVector2 gridPos;  // above the area
    };
    const std::vector<DefencePlace>& places() const { return m_places; }
    const std::vector<AreaLabel>& areaLabels() const { return m_areaLabels; }
    Place PlaceAt(IntVector2 gridPos) const;
    bool IsFree(const DefencePlace& place) const;
    // For whom the player has in hand, or for what: a facility's slots don't take everybody.
    virtual bool IsFitting(const DefencePlace&) const { return true; }
    virtual bool IsCurrentControlBfGroup(int /*group*/) const { return true; }  // its label is shown
    virtual bool hasSoldiers() const { return true; }  // mercenaries help, whom the player chooses
    int GetDefenceGroupUnitMax(int group) const { return defenseGroupUnitMax.Get(group); }
    bool IsDefenseUnitMax(int group) const;  // somebody who is lifted doesn't count

    // ---- Who is picked

    std::vector<int> pickedUnitIds() const;
    bool IsPicked(int unitId) const { return GetPickedDefenseUnit(unitId) != nullptr; }
    Defender GetPickedDefenseUnit(int unitId) const;
    virtual int GetPickedDefenseUnitNum(int group) const;
    std::optional<int> GetBFIndex(int unitId) const;  // the how many-th of all, from 0
    virtual int GetDefUnitMinNum() const;
    virtual int GetDefUnitMaxNum() const;
    int GetRemainedSlotCount() const { return GetDefUnitMaxNum() - std::ssize(pickedUnitIds()); }
    int GetPickedUnitTotalCombatPower() const;
    virtual int CalcServerStoredDepenseGroupPower() const;  // of those whom the server knows

    virtual std::vector<std::shared_ptr<UserUnit>> GetUserUnits() const;  // who can be picked
    virtual std::shared_ptr<UserUnit> GetUserUnitFromID(int unitId) const;
    virtual bool IsOtherDefenceGroupUnit(int unitId) const;  // it defends something else
    virtual bool IsEquipmentWearable(const UserUnit&) const { return true; }
    virtual LocalizedText WhyNotPick(int unitId) const;  // empty: it can be, or is
    bool TryPick(int unitId) const;                      // tells the player why not

    engine::Event<> onUpdatePickedUnitIdsCallback;  // other heroes are picked, or they wear something else
    engine::Event<> onOpenUnitList;                 // the player is to choose on

    // ---- All at once

    virtual void PickInitialUnits();  // those whom the server knows
    virtual void UnPickAll();
    virtual void SetAutoDefenceDeck();  // fills the places that are free
    std::vector<UserQuickBattleDeckUnit> GetPickedUnits() const;
    bool PickQuickBattleDeck(const std::vector<UserQuickBattleDeckUnit>& units);  // in place of the others

    // ---- One by one

    int arrangedUnitId() const { return m_arrangedUnitId; }  // whose details are shown; 0: nobody's
    void SetArrangedUnitId(int unitId);
    DefenseMode controlMode() const { return m_controlMode; }
    UnitData* moveUnitData() const { return m_moveUnitData; }  // whom the player has in hand
    const Place& triedPlace() const { return m_triedPlace; }   // where he stands on trial
    engine::Event<> onControlModeChanged;                      // any of these four

    // The details of somebody who stands there. False for whoever isn't the player's to move.
    virtual bool ClickArrangedUnit(const UnitData& unit);
    virtual void OpenUnitList() {}                 // the player turns to the heroes
    virtual void ReadyArrangeUnit();               // the hero whose details are shown waits for a place
    virtual void MoveUnitArrange(UnitData& unit);  // lifts somebody who stands there
    bool TryPlace(const DefencePlace& place);      // tells the player why not
    void CompleteArrangeUnit();                    // he stays there
    void CancelMoveUnitArrange();                  // back to where he came from
    void PullOutUniArrange(UnitData& unit);

protected:
    // A place for each tile of the rectangle on which anybody could stand and nobody does yet.
    void AddPlaces(const IntRect& area, DefencePlace first, std::span<const IntVector2> taken = {});
    void TakeInHand(UnitData& unit, DefenseMode mode);
    void PutDown();
    // Shows the hero there, whether it was on the map before or not.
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

// None where nobody arranges the defence of a battle field, or of something else that is not a town.
inline BattleFieldDefenceController* FieldDefence() {
    return BattleFieldDefenceController::currentController();
}
