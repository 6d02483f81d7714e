/*
 * Plans the levels of a town's six buildings, adds up what the rises cost, and reports finished
 * upgrades to missions and achievements. A plan starts from the current levels; wishes pass
 * through SetTarget, which clips them, and the costs are summed from the targets it leaves. The
 * plan only computes and changes neither the town nor the player. CountUpgrade works apart from it
 * and reads the town's levels afresh, so it has to run after the town has been raised.
 */
#include "world/town/building_upgrades.h"

#include "data/tables/texts.h"
#include "data/tables/towns.h"
#include "player/land/town_rules.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

using EnumData::TownBuildingType;
using TownUtil::UpgradeCostType;

static constexpr int highestLevel = 10;

TownUpgradePlan::TownUpgradePlan(const UserTown& town, const Levels& wishes) : m_town(town) {
    // SetTarget compares with the castle's target, so all targets need a valid value before the
    // first wish.
    for (int i = 0; i < buildingCount; ++i)
        m_targets[static_cast<std::size_t>(i)] = level(TownBuildingType{i});
    // The castle goes first because its target limits the others.
    if (const int castle = wishes[0]; castle > 0) SetTarget(TownBuildingType::CASTLE, castle);
    // Cut to one above the castle, so that a wish can't raise the castle here: with a castle
    // target of 3, a wish of 6 becomes 4.
    for (int i = 1; i < buildingCount; ++i)
        if (const int wish = wishes[static_cast<std::size_t>(i)]; wish > 0)
            SetTarget(TownBuildingType{i}, std::min(wish, target(TownBuildingType::CASTLE) + 1));
}

int TownUpgradePlan::level(TownBuildingType building) const { return m_town.GetBuildingLevel(building); }

int TownUpgradePlan::FunctionAt(TownBuildingType building, int level) const {
    return TownUtil::GetFunctionIdByLevel(TownUtil::GetFunctionGroupId(m_town.id, building), level);
}

int TownUpgradePlan::MissingLordLevel(TownBuildingType building, int level) const {
    const int needed = TownUtil::GetBuildingUpgradeCost(UpgradeCostType::LORDLV, FunctionAt(building, level));
    return Mine().info->level() < needed ? needed : 0;
}

int TownUpgradePlan::SetTarget(TownBuildingType building, int wish) {
    using enum TownBuildingType;
    const int now = level(building);
    // A reference, because the nested call below may raise the castle and the later limit needs
    // the new value.
    int& castle = m_targets[At(CASTLE)];
    // The castle rises by one step at most: with castle 4, a wish of 8 gives castle 5 and building
    // 6. It needn't go beyond 9 for this, since that already allows a building of level 10.
    if (building != CASTLE && wish > castle + 1) SetTarget(CASTLE, std::min(castle + 1, highestLevel - 1));
    const int most = std::min(highestLevel, TownUtil::GetBuildingMaxLevel(m_town.id, building));
    int reached = std::min(wish, most);
    if (building != CASTLE) reached = std::min(reached, castle + 1);
    // Buildings can't be lowered, so the current level wins over the limits above.
    reached = std::max(reached, now);
    if (const int missing = reached > now ? MissingLordLevel(building, reached) : 0; missing > 0)
        return missing;
    m_targets[At(building)] = reached;
    if (building == CASTLE)
        for (int i = 1; i < buildingCount; ++i) {
            int& other = m_targets[static_cast<std::size_t>(i)];
            // A lower castle pulls the others down: if its target falls from 6 to 4, a target of 7
            // becomes 5, but not less than the building's current level.
            other = std::max(std::min(other, castle + 1), level(TownBuildingType{i}));
        }
    return 0;
}

TownUpgradePlan::Cost TownUpgradePlan::GetCost(TownBuildingType building) const {
    Cost cost;
    // The row of a level holds the price of leaving it. From level 3 to 5, rows 3 and 4 are added;
    // without a rise the cost stays 0.
    for (int each = level(building); each < target(building); ++each) {
        cost.food += TownUtil::GetBuildingUpgradeCost(UpgradeCostType::FOOD, FunctionAt(building, each));
        cost.silver += TownUtil::GetBuildingUpgradeCost(UpgradeCostType::SILVER, FunctionAt(building, each));
    }
    return cost;
}

TownUpgradePlan::Cost TownUpgradePlan::GetTotalCost() const {
    Cost total;
    for (int i = 0; i < buildingCount; ++i) {
        const Cost each = GetCost(TownBuildingType{i});
        total.food += each.food;
        total.silver += each.silver;
    }
    return total;
}

// ---- Names and missions

const TownFunctionGroup* BuildingUpgrades::GroupOf(int townId, TownBuildingType building) {
    return Rows<TownFunctionGroup>()[TownUtil::GetFunctionGroupId(townId, building)];
}

std::string_view BuildingUpgrades::GetFigureName(int resultType) {
    constexpr int firstName = 9000479;
    // The captions have consecutive ids, so result type 3 is looked up as 9000482. Without a row
    // the caption is empty.
    const StringDefine* const name = Rows<StringDefine>()[firstName + resultType];
    return name ? std::string_view(name->txt) : std::string_view();
}

void BuildingUpgrades::CountUpgrade(int townId, TownBuildingType building, int levels) {
    using enum EnumData::CommonMissionCheckType;
    const MyUserData& player = Mine();
    UserCommonMissions& missions = *player.commonMissions;
    missions.OnUpdateCommonMission(EVOLVE_SPECIFIC_BUIDING, ToInt(building), 1);
    if (const auto& town = (*player.towns)[townId]; town && town->IsOwnTerritory()) {
        // Indexed by the building's number, so the order must follow the enum from CASTLE to SAFE.
        // Later enumerators, such as the nation's stores, are kept out by the test below.
        constexpr EnumData::CommonMissionCheckType checks[] = {
            DO_UP_TOWN_CASTLE,       DO_UP_TOWN_SILVER_STORAGE, DO_UP_TOWN_FOOD_STORAGE,
            DO_UP_TOWN_SILVER_PLANT, DO_UP_TOWN_FOOD_PLANT,     DO_UP_TOWN_SAFE};
        if (building <= TownBuildingType::SAFE)
            missions.OnUpdateCommonMission(checks[ToInt(building)], townId, town->GetBuildingLevel(building),
                                           true);
        // The town as a whole counts at the level of its lowest building: 5, 4, 4, 6, 4 and 7 give
        // 4.
        const int lowest = std::min({town->durability, town->silverStorage, town->foodStorage, town->market,
                                     town->farm, town->depository});
        missions.OnUpdateCommonMission(DO_UP_TOWN_ALL, townId, lowest, true);
    }
    player.achievements->OnUpdateAchievement(EnumData::AchievementCheckType::DO_BUILDING_UPGRADE, 0, levels);
    CommonMissionsDistribution::CheckMissions();
}
