/*
 * Works out what a march costs in food, and the price of missing energy in gold. March::food adds
 * up a share for each hero, then lets the battle mode decide what is added, scaled or dropped, and
 * halves the result for a restart. Story battles bring food of their own through FoodOfStory.
 */
#include "data/march_price.h"

#include "core/client_const.h"
#include "core/rounding.h"
#include "data/tables/battle_maps.h"
#include "data/tables/story.h"

using EnumData::BattleMode;

static int FoodOfStory(const March& march) {
    const Scenario* const row = Rows<Scenario>()[march.scenarioId];
    if (!row) return 0;
    if (march.modeLevel == EnumData::ScenarioModeLevel::Normal) return row->needAttackFood;
    using namespace ClientConst;
    constexpr double factor = scenarioHardModeAttackFood1;
    // Harder modes round up to full thousands: 12300 becomes 13000. The factor is a double so that
    // the division keeps its fraction; integer division would cut it off before the rounding.
    return CeilToInt((row->needAttackFood * factor + scenarioHardModeAttackFood2) / 1000) * 1000;
}

int March::food() const {
    int sum = 0;
    for (const auto& [level, cost] : heroes)
        sum += mode == BattleMode::InstanceExpeditionDeck
                   ? level * 60 + 3000
                   : level * cost * (level / ClientConst::attackFoodLevelCorrection) +
                         ClientConst::attackFoodMinCorrection;
    switch (mode) {
        case BattleMode::InstanceExpeditionDeck:
            // Returns at once, so a restart doesn't halve an expedition. One hero of level 50
            // takes 50 * 60 + 3000 = 6000 for each instance.
            return sum * instances;
        case BattleMode::Scenario:
            sum += FoodOfStory(*this);
            break;
        case BattleMode::Siege:
        case BattleMode::Instance:
        case BattleMode::Raid:
            break;
        case BattleMode::ThousandBattle:
            // Multiplying first keeps the precision that dividing an integer by 100 first would
            // lose.
            sum = sum * ridePercent / 100;
            break;
        case BattleMode::BattleField:
            sum *= ClientConst::BattleFieldAttackCostMultiple;
            break;
        default:
            return 0;
    }
    return isRestart ? sum / 2 : sum;
}

int Util::GetClassicLevel(int scenarioId) {
    const Scenario* const scenario = Rows<Scenario>()[scenarioId];
    const BattleMap* const map = scenario ? Rows<BattleMap>()[scenario->BattlemapId] : nullptr;
    // The lower bound of 1 reserves 0 for scenarios without a battle.
    return map ? std::clamp(map->lvClassicMy, 1, 99) : 0;
}

// The price counts in tenths of gold: ten points of energy cost one gold.
int Util::GetEnergyPrice(int missingEnergy, int discount) {
    // Parts of a gold piece round up: 25 points without a discount give 2.5 and cost 3, while a
    // discount of 20 gives exactly 2.
    return CeilToInt(missingEnergy * (100 - discount) / 1000.0);
}
