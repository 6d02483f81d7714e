// Groups of heroes that a player sends out together, with the treasures of each hero.
#pragma once

#include "player/records.h"

class UserUnit;

class UserUnitGroup {
public:
    struct UnitInfo {
        int unitId = 0;  // Units id
        std::uint64_t weaponTreasure = 0, armorTreasure = 0, kitTreasure = 0;
        int skinItemId = 0;
        bool holdUnit = false;  // the hero keeps its place when others are picked
        int idx = 0;

        virtual ~UnitInfo() = default;
        virtual void Read(const JsonObject& json);
        void Serialize(JsonWriter& writer) const;
        virtual std::shared_ptr<UnitInfo> DeepCopy() const { return std::make_shared<UnitInfo>(*this); }

        // Copies what the player's hero wears now; UpdateEquipment also copies the skin.
        void UpdateTreasures();
        void UpdateEquipment();
        // Gives the hero the treasures of this entry, and takes off all others.
        void EquipOn(UserUnit& hero) const;
    };
    using UnitList = std::vector<std::shared_ptr<UnitInfo>>;

    virtual ~UserUnitGroup() = default;
    virtual void Read(const JsonObject& json);

    std::uint64_t srl = 0;
    UnitList unitList;

    bool HasUnit(int unitId) const { return Find(unitId) != nullptr; }
    bool IsHoldUnit(int unitId) const {
        const UnitInfo* const unit = Find(unitId);
        return unit && unit->holdUnit;
    }
    // Puts the heroes of unitOrder first. Earlier heroes stay held, or follow in their order.
    void UpdateFormation(const UnitList& unitOrder);
    void UpdateUnitInfo();  // updates the treasures of all heroes

protected:
    virtual std::shared_ptr<UnitInfo> GenerateUnitInfo() const { return std::make_shared<UnitInfo>(); }
    void DeserializeUnitList(const json::array& units);

private:
    UnitInfo* Find(int unitId) const;
};

namespace Util {

// The heroes for a request, with their present equipment, which the entries take over.
json::value SerializeUnitInfos(const UserUnitGroup::UnitList& unitList);

}  // namespace Util

class UserUnitGroups : public Records<UserUnitGroup> {
public:
    UserUnitGroups() : Records("unitGroups") {}
};
