// Raising the buildings of towns: how high several can go at once and what that takes, and what counts for
// missions after it.
#pragma once

#include <array>

#include "core/enums/world.h"
#include "core/texts/localized_text.h"

class UserTown;
struct TownFunctionGroup;

// What the player has in mind for the six buildings of a town. None is more than a level above the castle.
class TownUpgradePlan {
public:
    using TownBuildingType = EnumData::TownBuildingType;
    static constexpr int buildingCount = 6;

    // Begins with these levels as far as they can be had; 0 for a building as it is.
    using Levels = std::array<int, buildingCount>;
    TownUpgradePlan(const UserTown& town, const Levels& wishes);

    int level(TownBuildingType building) const;  // as it is
    int target(TownBuildingType building) const { return m_targets[At(building)]; }
    const Levels& targets() const { return m_targets; }
    // The nearest level that can be had; the castle is raised with it by one, when need be. Answers the lord
    // level that is missing for it: then nothing changes. 0: none is.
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

const TownFunctionGroup* GroupOf(int townId, EnumData::TownBuildingType building);  // its name and icon
// What such a function is about, by its result type: "food an hour".
std::string_view GetFigureName(int resultType);

// Missions and achievements hear of it: the building has risen by so many levels.
void CountUpgrade(int townId, EnumData::TownBuildingType building, int levels);

}  // namespace BuildingUpgrades
