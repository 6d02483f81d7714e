// Counts what happens to the player towards missions and achievements, and sends it to the server.
#pragma once

#include <vector>

#include "core/enums/items.h"
#include "engine/log.h"

struct Item;

struct GainedItem {
    const Item* itemInfo;
    int count;
};

class CommonMissionsDistribution {
public:
    // Of other players these count nothing.
    static void CheckGoods(std::uint64_t /*uid*/, int /*before*/, int /*now*/, EnumData::GoodsType) {
        NOT_BUILT("missions that count goods");
    }
    static void CheckUserLevelUp(std::uint64_t /*uid*/, int /*level*/) {
        NOT_BUILT("missions that count the player's level");
    }
    // Heroes whose whole lineage is fully grown, and those that have joined: Units ids.
    static void CheckUnitMIssions() { NOT_BUILT("missions that count grown heroes"); }
    static void CheckUnitUpgrade(int /*levels*/) { NOT_BUILT("missions that count levels of heroes"); }
    static void CheckGetUnit(const std::vector<int>&) { NOT_BUILT("missions that count new heroes"); }
    // Those who fall in a battle, by their Units ids; undone they count no more.
    static void ApplyUnitDefeatInfo(int /*unitId*/) { NOT_BUILT("missions that count defeated units"); }
    static void RevertUnitDefeatInfo(int /*unitId*/) { NOT_BUILT("missions that count defeated units"); }
    // Sends what has been counted.
    static void CheckMissions() { NOT_BUILT("sending what counts towards missions"); }
    static void CheckItem(const std::vector<GainedItem>&) { NOT_BUILT("missions that count items"); }
};
