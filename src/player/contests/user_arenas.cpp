/*
 * Reads the player's arena runs, levels, scenarios, records and shop offers, and finds the run in
 * progress. GetCurrentArenaInfo is the starting point: the level is looked up by that run's
 * curLevel, and the unit group is handed out only while there is such a run. Levels then lead on
 * to the rows of the game data for their stage and its enemies. Callers have to expect null at
 * each of these steps.
 */
#include "player/contests/user_arenas.h"

#include "data/tables/arena.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserArenaLevels)
PLAYER_PART(UserArenas)
PLAYER_PART(UserArenaRecords)
PLAYER_PART(UserArenaScenarios)
PLAYER_PART(UserArenaShopItems)

namespace {

// Flags arrive as numbers, and any but 0 means true. The present value serves as the default, so a
// missing key changes nothing.
void ReadFlag(const JsonObject& json, const char* key, bool& flag) { flag = json.Get(key, int{flag}) != 0; }
// Leaves the line-up as it is when the text is empty.
void ReadLineUp(const JsonObject& json, const char* key, std::vector<ArenaUnitEntry>& lineUp) {
    const json::value told = json.Nested(key);
    if (!told.is_null()) ReadJson(told, lineUp);
}

}  // namespace

void ArenaUnitEntry::Read(const JsonObject& json) {
    json.Read("u", unitId);
    json.Read("s", settingId);
    json.Read("w", weaponId);
    json.Read("a", armorId);
    json.Read("k", kitId);
    json.Read("p", passives);
}

// ---- UserArena

void UserArena::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("stage_group", stageGroup);
    json.Read("state", state);
    // Unlike the flags, this falls back to 0: a reply without the key means that no scenario is
    // chosen, and an earlier id must not survive.
    scenario = json.Get("scenario", 0);
    json.Read("cur_level", curLevel);
    json.Read("coin", coin);
    json.Read("open_shop_level", openShopLevel);
    json.Read("shop_item_cnt", shopItemCnt);
    json.Read("shop_refresh_cnt", shopRefreshCnt);
    ReadFlag(json, "received_reward", receivedReward);
}

UserArenas::Pointer UserArenas::GetCurrentArenaInfo() const {
    // Goes backwards so that the last unfinished run wins. Of three runs where only the first has
    // its reward received, this returns the third. When all are over, the result is null.
    for (const Pointer& run : std::ranges::subrange(begin(), end()) | std::views::reverse)
        if (!run->receivedReward) return run;
    return nullptr;
}
std::shared_ptr<UserArenaLevel> UserArenas::GetCurrentArenaLevel() const {
    const Pointer run = GetCurrentArenaInfo();
    // UserArenaLevels is keyed by "level" and not by srl, which is why curLevel can serve as the
    // key.
    return run ? (*Mine().userArenaLevels)[run->curLevel] : nullptr;
}
std::shared_ptr<UserArenaUnitGroup> UserArenas::GetCurrentUnitGroup() const {
    // The group's record knows nothing of whether its run is over, so the run is checked first.
    // The result can still be null while the run has no group.
    return GetCurrentArenaInfo() ? Mine().userArenaUnitGroups->GetArenaUnitGroup() : nullptr;
}

// ---- UserArenaLevel

void UserArenaLevel::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("level", level);
    json.Read("stage_id", stageId);
    ReadFlag(json, "clear", clear);
    ReadFlag(json, "mission1", missions[0]);
    ReadFlag(json, "mission2", missions[1]);
    ReadFlag(json, "mission3", missions[2]);
    json.Read("battle_cnt", battleCnt);
    json.Read("refresh_cnt", refreshCnt);
    ReadLineUp(json, "npc_group", npcGroup);
    // These two are assigned even when they come back null, so old supplies disappear. The line-up
    // above, in contrast, keeps its earlier content.
    supplyList = json.Nested("supply_list");
    decideList = json.Nested("decide_list");
}

const ArenaLevel* UserArenaLevel::GetPd() const {
    // Before the first battle the level is 0, and the row of level 1 is used: max(1, 0) = 1.
    return Rows<ArenaLevel>().First(&ArenaLevel::level, std::max(1, level));
}
const ArenaStage* UserArenaLevel::GetStagePd() const { return Rows<ArenaStage>()[stageId]; }
const ArenaNPCFormation* UserArenaLevel::GetNpcFormationPd() const {
    // The stage's row names the formation, so an unknown stageId must stop here with null.
    return GetStagePd() ? Rows<ArenaNPCFormation>()[GetStagePd()->npcFormation] : nullptr;
}
int UserArenaLevels::maxLevel() {
    // The table marks its final level itself, so the result doesn't depend on the number of rows.
    // Without such a mark it is 0.
    const ArenaLevel* const last =
        Rows<ArenaLevel>().First([](const ArenaLevel& row) { return row.isLast != 0; });
    return last ? last->level : 0;
}

// ---- Scenarios, records, shop items

void UserArenaScenario::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("scenario_id", scenarioId);
    ReadFlag(json, "purchased", purchased);
    json.Read("try_cnt", tryCnt);
    json.Read("win_cnt", winCnt);
    json.Read("clear_cnt", clearCnt);
    json.Read("perfect_cnt", perfectCnt);
    json.Read("best_level", bestLevel);
    json.Read("best_stamp", bestStamp);
}

void UserArenaRecord::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("clear_level", clearLevel);
    json.Read("stamp", stamp);
    json.Read("battle_date", battleDate);
    ReadFlag(json, "is_lock", isLock);
    ReadLineUp(json, "unit_group", unitGroup);
}

void UserArenaShopItem::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("shop_index", index);
    json.Read("sale_type", saleType);
    json.Read("sale_id", saleId);
    json.Read("cost", cost);
    ReadFlag(json, "purchased", purchased);
    const bool isHero = saleType == EnumData::ArenaPresetType::Preset;
    // An offer of a hero without details in the reply keeps those that were read before.
    if (isHero && !json.Find("sale_detail")) return;
    // Clearing first keeps values of an earlier hero, such as passives, from mixing with the new
    // one. For a bonus the detail stays empty. The check relies on saleType having been read
    // above.
    saleDetail = {};
    if (isHero) saleDetail.Read(json.Nested("sale_detail"));
}
