// Raising the buildings of towns: the levels and prices for several buildings at once, and the missions that
// count them.
#pragma once

#include <array>

#include "core/enums/world.h"
#include "core/texts/localized_text.h"

class UserTown;
struct TownFunctionGroup;

// The levels that the player has chosen for the six buildings of a town. No building can be more than one
// level above the castle.
class TownUpgradePlan {
public:
    using TownBuildingType = EnumData::TownBuildingType;
    static constexpr int buildingCount = 6;

    // The plan begins with `wishes`, as far as they are possible; 0 keeps a building's current level.
    using Levels = std::array<int, buildingCount>;
    TownUpgradePlan(const UserTown& town, const Levels& wishes);

    int level(TownBuildingType building) const;  // the building's current level
    int target(TownBuildingType building) const { return m_targets[At(building)]; }
    const Levels& targets() const { return m_targets; }
    // Chooses the possible level nearest to `level`; the castle rises by one with it when that is needed.
    // Returns the lord level that is missing, and then changes nothing; 0 when none is missing.
    int SetTarget(TownBuildingType building, int level);

    struct Cost {
        int food = 0, silver = 0;
    };
    Cost GetCost(TownBuildingType building) const;
    Cost GetTotalCost() const;

private:
    static std::size_t At(TownBuildingType building) { return static_cast<std::size_t>(building); }
    int FunctionAt(TownBuildingType building, int level) const;  // TownFunctions id
    int MissingLordLevel(TownBuildingType building, int level) const;

    const UserTown& m_town;
    Levels m_targets{};
};

namespace BuildingUpgrades {

// has the building's name and icon
const TownFunctionGroup* GroupOf(int townId, EnumData::TownBuildingType building);
// The caption of a building's effect by its result type, such as "food an hour".
std::string_view GetFigureName(int resultType);

// Tells missions and achievements that the building has risen by `levels`.
void CountUpgrade(int townId, EnumData::TownBuildingType building, int levels);

}  // namespace BuildingUpgrades
