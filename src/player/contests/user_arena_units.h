// The player's property in an arena run: units, their treasures and passives, and the order of battle. Heroes
// and items in the ArenaOwnData stand for the units and treasures, so that the rest of the game can treat
// them like any others.
#pragma once

#include "core/client_const.h"
#include "core/enums/modes.h"
#include "player/records.h"

class UserUnit;

struct UserArenaUnit {
    std::uint64_t srl = 0, uid = 0;
    int unitId = 0;                                                          // Units id
    int presetId = 0;                                                        // ArenaPresets id
    std::uint64_t weapon = 0, armor = 0, kit = 0;                            // srl of each UserArenaTreasure
    std::array<std::uint64_t, ClientConst::ArenaUnitPassiveNum> passives{};  // srl of each UserArenaPassive
    bool deleted = false;                                                    // the player has lost the unit

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;  // writes ids of the game data, for a battle's report
    engine::Event<> upsertCallback;            // raised after the unit's hero has changed
    bool HasPassive(std::uint64_t passiveSrl) const { return std::ranges::count(passives, passiveSrl) > 0; }
};

struct UserArenaTreasure {
    std::uint64_t srl = 0, uid = 0;
    int treasureId = 0;  // Items id
    EnumData::ArenaLockState lockState = EnumData::ArenaLockState::Unlock;
    int ownerUnit = 0;  // Units id of the hero to whom the treasure is bound
    bool deleted = false;

    void Read(const JsonObject& json);
    // Whether a hero may wear the treasure. Nobody may wear a completely locked one without an owner.
    bool IsFor(int unitId) const;
};

struct UserArenaPassive {
    std::uint64_t srl = 0, uid = 0;
    int passiveId = 0;  // ArenaPassiveLists id
    EnumData::ArenaLockState lockState = EnumData::ArenaLockState::Unlock;
    int ownerUnit = 0;
    bool deleted = false;

    void Read(const JsonObject& json);
};

class UserArenaTreasures : public Records<UserArenaTreasure> {
public:
    UserArenaTreasures() : Records("userArenaTreasures") {}
    void Deserialize(const JsonObject& myData);

    // Convert between a treasure's srl and its item's; 0 for none.
    std::uint64_t Srl2ItemSrl(std::uint64_t srl) const { return m_srl2ItemSrl.Get(srl); }
    std::uint64_t ItemSrl2Srl(std::uint64_t itemSrl) const { return m_itemSrl2Srl.Get(itemSrl); }
    void ClearSrls();  // call this before a reply that contains all treasures again

private:
    Dictionary<std::uint64_t, std::uint64_t> m_srl2ItemSrl, m_itemSrl2Srl;
};

class UserArenaPassives : public Records<UserArenaPassive> {
public:
    UserArenaPassives() : Records("userArenaPassives") {}
};

class UserArenaUnits : public Records<UserArenaUnit> {
public:
    UserArenaUnits() : Records("userArenaUnits") {}
    void Deserialize(const JsonObject& myData);

    // Convert between a unit's srl and its hero's; 0 for none. Units with the same Units id share a hero,
    // which then stands for the last one that was read.
    std::uint64_t Srl2UnitSrl(std::uint64_t srl) const { return m_srl2UnitSrl.Get(srl); }
    std::uint64_t UnitSrl2Srl(std::uint64_t unitSrl) const { return m_unitSrl2Srl.Get(unitSrl); }
    void ClearSrls();
    const Pointer& GetArenaUnit(const UserUnit* unit) const;

    std::vector<int> GetUnitIds() const;
    // Whether a unit has the passive, and which. A passive that is bound to a hero only counts as equipped on
    // that hero.
    bool IsEquippedPassive(std::uint64_t passiveSrl) const;
    // The srl of the UserArenaUnit that has the passive; 0: nobody.
    std::uint64_t GetEquippedUnitPassive(std::uint64_t passiveSrl) const;

private:
    const Pointer& OwnerOf(const UserArenaPassive& passive) const;

    Dictionary<std::uint64_t, std::uint64_t> m_srl2UnitSrl, m_unitSrl2Srl;
};

struct UserArenaUnitGroup {
    std::uint64_t srl = 0, uid = 0;
    std::vector<std::uint64_t> unitList;  // srl of each UserArenaUnit, in the order of battle

    void Read(const JsonObject& json);
};
class UserArenaUnitGroups : public Records<UserArenaUnitGroup> {
public:
    UserArenaUnitGroups() : Records("userArenaUnitGroups") {}
    // An arena run has only one group.
    Pointer GetArenaUnitGroup() const { return empty() ? nullptr : *begin(); }
};
