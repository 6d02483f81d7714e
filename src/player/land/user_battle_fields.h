// The battle fields on the world map that the player holds, those that were attacked today, and who defends
// which area of a field.
#pragma once

#include "core/enums/modes.h"
#include "core/enums/sides.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"

class UserData;

struct UserBattleField {
    std::uint64_t Srl = 0;
    int FieldId = 0;  // BattleFields id
    int Index = 0;
    std::uint64_t OwnerId = 0;     // 0: nobody
    DateTime OwnerChangeDate;      // since when
    DateTime SearchAvailableDate;  // it is fought over until then
    DateTime searchDate, safeguardDate;
    int BattleCount = 0;  // defences

    void Read(const JsonObject& json);
    bool IsSearching() const;  // somebody looks it over
    bool IsSafeguard() const;  // nobody can attack it

    // What a yield of so much an hour has come to, or what an attacker takes of it.
    struct RewardValue {
        int nowValue = 0, maxValue = 0;
    };
    RewardValue GetRewardValue(int productionValue, bool isLoot) const;
    // What the player's lord adds to that, in percent.
    static int GetLootBonusValue(EnumData::BattleFieldRewardType productionType);
};

class UserBattleFields : public Records<UserBattleField, int> {
public:
    UserBattleFields() : Records("battleFields", "pd_id") {}
    std::string SerializeToInfo() const;  // the "ownedInfo" of requests

    // Who should stand where when a field is arranged by itself. Draws one of its plans and asks for a hero
    // at each place in turn; false for a field that the game data doesn't know.
    struct PlannedPlace {
        int group, position;
        EnumData::BattleFieldUnitType task;
        int tileId;  // whoever defends well there comes first
    };
    static bool PlanDefence(int battleFieldId, const std::function<void(const PlannedPlace&)>& fill);

    // What requests call the groups of a defence.
    static constexpr std::array groupNames{"group0", "group1", "group2", "group3", "group4", "group5"};
    // The player's heroes for these groups of a field, as the game data arranges them with
    // some chance. The texts are JSON. None for a field that it doesn't know.
    static std::optional<std::array<std::string, 6>> GetAutoDefenseDeck(int battleFieldId);
    // The best one for the task, or at least the best of all. None when there are no heroes.
    static UserUnits::Pointer GetBattleFieltUnitType(const UserUnits::List& units,
                                                     EnumData::BattleFieldUnitType bfUnitType, int tileId);
};

struct UserBattleFieldAttackGroup {
    std::uint64_t Srl = 0;
    int FieldID = 0;
    std::vector<int> Units;  // Units ids
    DateTime UpdateDate;     // in the game's zone

    void Read(const JsonObject& json);
    bool IsOfToday() const;
};
// Who has fought for battle fields today, and where. Neither can do so again before tomorrow.
class UserBattleFieldAttackGroups : public Records<UserBattleFieldAttackGroup> {
public:
    UserBattleFieldAttackGroups() : Records("battleFieldAttackGroups") {}

    const Pointer& GetAttackGroup(int fieldId) const;                           // today's
    bool IsAttackField(int fieldId) const { return !GetAttackGroup(fieldId); }  // it can still be attacked
    std::vector<int> GetAllAttackGroupUnitId() const;
    int GetAttackFieldId(int unitId) const;  // 0: the hero is free
    bool IsAttackGroup(int unitId) const { return GetAttackFieldId(unitId) != 0; }
};

struct BattleFieldDefenseUnit : UserUnitGroup::UnitInfo {
    int pos = 0;  // within its area

    BattleFieldDefenseUnit() = default;
    // With the treasures and the skin of another entry.
    BattleFieldDefenseUnit(int pos, const UnitInfo& unit) : UnitInfo(unit), pos(pos) {
        holdUnit = false;
        idx = 0;
    }
    void Read(const JsonObject& json) override;
    std::shared_ptr<UnitInfo> DeepCopy() const override {
        return std::make_shared<BattleFieldDefenseUnit>(pos, *this);
    }
    void SetEquipItem(std::uint64_t weaponSrl, std::uint64_t armorSrl, std::uint64_t kitSrl);
    bool IsEquip(std::uint64_t itemSrl) const {
        return itemSrl == weaponTreasure || itemSrl == armorTreasure || itemSrl == kitTreasure;
    }
    bool HasSameItems(const BattleFieldDefenseUnit& other) const {
        return weaponTreasure == other.weaponTreasure && armorTreasure == other.armorTreasure &&
               kitTreasure == other.kitTreasure;
    }
};

struct UserBattleFieldDefenseGroup {
    std::uint64_t Srl = 0;
    int FieldID = 0;
    int AreaID = 0;                             // EnumData::BattleFieldAreaType
    std::vector<BattleFieldDefenseUnit> Units;  // as screens arrange them; for soldiers the id of their deck
    std::vector<BattleFieldDefenseUnit> ServerUnits;  // as the server knows them
    Zorvik::UnitDirection direction = Zorvik::UnitDirection::back;

    void Read(const JsonObject& json);
    bool isSoldierArea() const { return AreaID == ToInt(EnumData::BattleFieldAreaType::SoldierArea); }
    bool IsDefenseGroup(int unitId) const;
    const BattleFieldDefenseUnit* GetDefenseUnitEquippedItem(std::uint64_t itemSrl) const;
};
// What asks for no field in particular looks at those that the player here holds.
class UserBattleFieldDefenseGroups : public Records<UserBattleFieldDefenseGroup> {
public:
    UserBattleFieldDefenseGroups() : Records("battleFieldDefenseGroups") {}

    std::vector<Pointer> GetDefenseGroupsForField(int fieldId) const {
        return Where([=](const UserBattleFieldDefenseGroup& group) { return group.FieldID == fieldId; });
    }
    const Pointer& GetDefenseGroupForArea(int fieldId, int areaId) const;
    int GetDefenseGroupPower(const UserData& userData, int fieldId) const;

    std::vector<int> GetAllDefenseGroupUnitId() const;
    std::vector<int> GetDefenseGroupUnitId(int fieldId) const;
    int GetDefenseFieldId(int unitId, int ignoredFieldId = 0) const;  // 0: the hero is free
    bool IsDefenseGroup(int unitId, int ignoredFieldId) const {
        return GetDefenseFieldId(unitId, ignoredFieldId) != 0;
    }
    const BattleFieldDefenseUnit* GetDefenseUnitEquippedItem(std::uint64_t itemSrl) const;
    const BattleFieldDefenseUnit* GetDefenseServerUnit(int unitId, int ignoredFieldId) const;

    int GetDefenseSoldierDeckId(int fieldId) const;  // 0 for none
    int GetAssignedSoldierDeckCount(int deckId) const;
};

namespace Util {

bool IsPlayBattleField();  // they are open to who has conquered the whole map
EnumData::BattleFieldMatchingUserPower GetBattleFieldMatchingPower(int groupPower);
// The number that players are told for an error of the server.
int GetBattleFieldErrorCode(std::string_view errorType);

}  // namespace Util
