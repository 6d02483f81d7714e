// What a run through the arena has handed to the player: heroes, their treasures and passives, and the order
// of battle. Items and heroes of the ArenaOwnData stand for them, so that the rest of the game can treat them
// like any others.
#pragma once

#include "core/enums/modes.h"
#include "player/records.h"

class UserUnit;

struct UserArenaUnit {
    std::uint64_t srl = 0, uid = 0;
    int unitId = 0;                                // Units id
    int presetId = 0;                              // ArenaPresets id
    std::uint64_t weapon = 0, armor = 0, kit = 0;  // UserArenaTreasure
    std::array<std::uint64_t, 5> passives{};       // UserArenaPassive
    bool deleted = false;                          // no longer with the player

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;  // for the report of a battle, with ids of the game data
    engine::Event<> upsertCallback;            // after its hero has changed
    bool HasPassive(std::uint64_t passiveSrl) const { return std::ranges::count(passives, passiveSrl) > 0; }
};

struct UserArenaTreasure {
    std::uint64_t srl = 0, uid = 0;
    int treasureId = 0;  // Items id
    EnumData::ArenaLockState lockState = EnumData::ArenaLockState::Unlock;
    int ownerUnit = 0;  // Units id of the hero that it is bound to
    bool deleted = false;

    void Read(const JsonObject& json);
    // Completely locked ones without an owner are for nobody.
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

    // The item that stands for a treasure, and back; 0 for none.
    std::uint64_t Srl2ItemSrl(std::uint64_t srl) const { return m_srl2ItemSrl.Get(srl); }
    std::uint64_t ItemSrl2Srl(std::uint64_t itemSrl) const { return m_itemSrl2Srl.Get(itemSrl); }
    void ClearSrls();  // the next reply tells of all of them anew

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

    // The hero that stands for a unit, and back; 0 for none. Two of the same Units id share a hero, which
    // stands for the one that was told of last.
    std::uint64_t Srl2UnitSrl(std::uint64_t srl) const { return m_srl2UnitSrl.Get(srl); }
    std::uint64_t UnitSrl2Srl(std::uint64_t unitSrl) const { return m_unitSrl2Srl.Get(unitSrl); }
    void ClearSrls();
    const Pointer& GetArenaUnit(const UserUnit* unit) const;

    std::vector<int> GetUnitIds() const;
    // Who has a passive. One that is bound to a hero counts as equipped only there.
    bool IsEquippedPassive(std::uint64_t passiveSrl) const;
    std::uint64_t GetEquippedUnitPassive(std::uint64_t passiveSrl) const;  // 0: nobody

private:
    const Pointer& OwnerOf(const UserArenaPassive& passive) const;

    Dictionary<std::uint64_t, std::uint64_t> m_srl2UnitSrl, m_unitSrl2Srl;
};

struct UserArenaUnitGroup {
    std::uint64_t srl = 0, uid = 0;
    std::vector<std::uint64_t> unitList;  // UserArenaUnit, in the order of battle

    void Read(const JsonObject& json);
};
class UserArenaUnitGroups : public Records<UserArenaUnitGroup> {
public:
    UserArenaUnitGroups() : Records("userArenaUnitGroups") {}
    Pointer GetArenaUnitGroup() const { return empty() ? nullptr : *begin(); }  // a run has one
};
