// The battle fields that the player holds on the world map, the fields that were attacked today, and the
// defenders of each area of a field.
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
    std::uint64_t OwnerId = 0;     // 0: nobody holds the field
    DateTime OwnerChangeDate;      // when the owner took the field
    DateTime SearchAvailableDate;  // the field is fought over until then
    DateTime searchDate, safeguardDate;
    int BattleCount = 0;  // the number of defences

    void Read(const JsonObject& json);
    bool IsSearching() const;  // another player is scouting the field
    bool IsSafeguard() const;  // the field can't be attacked

    // The yield of a field since its owner took it, and its highest yield, computed from the yield per hour.
    // With isLoot nowValue is the part that an attacker takes.
    struct RewardValue {
        int nowValue = 0, maxValue = 0;
    };
    RewardValue GetRewardValue(int productionValue, bool isLoot) const;
    // The percentage that the effects of the player's lord add to the loot.
    static int GetLootBonusValue(EnumData::BattleFieldRewardType productionType);
};

class UserBattleFields : public Records<UserBattleField, int> {
public:
    UserBattleFields() : Records("battleFields", "pd_id") {}
    std::string SerializeToInfo() const;  // the "ownedInfo" of requests

    // Plans an automatic defence: draws one of the field's plans and calls fill for each place in turn.
    // Returns false for a field that the game data doesn't know.
    struct PlannedPlace {
        int group, position;
        EnumData::BattleFieldUnitType task;
        int tileId;  // heroes who defend well on this tile are preferred
    };
    static bool PlanDefence(int battleFieldId, const std::function<void(const PlannedPlace&)>& fill);

    // The names of a defence's groups in requests.
    static constexpr std::array groupNames{"group0", "group1", "group2", "group3", "group4", "group5"};
    // Draws an automatic defence by the player's free heroes, as JSON for each group; none for a field that
    // the game data doesn't know.
    static std::optional<std::array<std::string, 6>> GetAutoDefenseDeck(int battleFieldId);
    // The best hero for the task, or the best of all when none suits it; null without heroes.
    static UserUnits::Pointer GetBattleFieltUnitType(const UserUnits::List& units,
                                                     EnumData::BattleFieldUnitType bfUnitType, int tileId);
};

struct UserBattleFieldAttackGroup {
    std::uint64_t Srl = 0;
    int FieldID = 0;
    std::vector<int> Units;  // Units ids
    DateTime UpdateDate;     // in the game's time zone

    void Read(const JsonObject& json);
    bool IsOfToday() const;
};
// The heroes who have attacked battle fields today, and the attacked fields. Both are barred from further
// attacks until tomorrow.
class UserBattleFieldAttackGroups : public Records<UserBattleFieldAttackGroup> {
public:
    UserBattleFieldAttackGroups() : Records("battleFieldAttackGroups") {}

    const Pointer& GetAttackGroup(int fieldId) const;  // only finds groups of today
    // The field can still be attacked today.
    bool IsAttackField(int fieldId) const { return !GetAttackGroup(fieldId); }
    std::vector<int> GetAllAttackGroupUnitId() const;
    int GetAttackFieldId(int unitId) const;  // 0: the hero hasn't attacked today
    bool IsAttackGroup(int unitId) const { return GetAttackFieldId(unitId) != 0; }
};

struct BattleFieldDefenseUnit : UserUnitGroup::UnitInfo {
    int pos = 0;  // the place within the area

    BattleFieldDefenseUnit() = default;
    // Takes over the treasures and the skin of another entry.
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
    int AreaID = 0;  // EnumData::BattleFieldAreaType
    // The defenders as screens arrange them; for soldiers unitId is their deck's id.
    std::vector<BattleFieldDefenseUnit> Units;
    std::vector<BattleFieldDefenseUnit> ServerUnits;  // the defenders that the server knows
    Zorvik::UnitDirection direction = Zorvik::UnitDirection::back;

    void Read(const JsonObject& json);
    bool isSoldierArea() const { return AreaID == ToInt(EnumData::BattleFieldAreaType::SoldierArea); }
    bool IsDefenseGroup(int unitId) const;
    const BattleFieldDefenseUnit* GetDefenseUnitEquippedItem(std::uint64_t itemSrl) const;
};
// Functions without a fieldId only look at fields that the player holds.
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
    int GetDefenseFieldId(int unitId, int ignoredFieldId = 0) const;  // 0: the hero defends no field
    bool IsDefenseGroup(int unitId, int ignoredFieldId) const {
        return GetDefenseFieldId(unitId, ignoredFieldId) != 0;
    }
    const BattleFieldDefenseUnit* GetDefenseUnitEquippedItem(std::uint64_t itemSrl) const;
    const BattleFieldDefenseUnit* GetDefenseServerUnit(int unitId, int ignoredFieldId) const;

    int GetDefenseSoldierDeckId(int fieldId) const;  // 0: no soldiers defend the field
    int GetAssignedSoldierDeckCount(int deckId) const;
};

namespace Util {

bool IsPlayBattleField();  // battle fields are open to players who have conquered the whole map
EnumData::BattleFieldMatchingUserPower GetBattleFieldMatchingPower(int groupPower);
// The error number that players see for a battle field error of the server.
int GetBattleFieldErrorCode(std::string_view errorType);

}  // namespace Util
