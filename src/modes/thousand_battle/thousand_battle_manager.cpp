/*
 * Looks up gates in the ThousandBattle table and turns the server's thousandBattleInfo into
 * currentInfo. A reply and a saved battle both go through ThousandBattleInfo::Deserialize, which
 * fills the plain fields, then the enemy lists, and last calls ExtractScriptInfo to mark which of
 * those enemies stand in the gate's event script. Stages count from 0, while LastPassStage answers
 * with a gate number counted from 1.
 */
#include "modes/thousand_battle/thousand_battle_manager.h"

#include <set>

#include "battle/rules/sides.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/rewards.h"
#include "data/tables/thousand_battles.h"
#include "net/http_request.h"
#include "script/commands/placements.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"

// ---- The gates

const ThousandBattle* ThousandBattleManager::GetStageInfo(int stage) {
    return Rows<ThousandBattle>().First(&ThousandBattle::stage, stage);
}
// An empty table gives 0, just as a table whose only stage is 0 does, so what GetStageInfo finds
// for it must still be checked.
int ThousandBattleManager::lastStage() {
    int last = 0;
    for (const ThousandBattle& row : Rows<ThousandBattle>()) last = std::max(last, row.stage);
    return last;
}
int ThousandBattleManager::PassSectionCost(int stage) {
    const ThousandBattle* const row = GetStageInfo(stage);
    return row ? row->passPrice : 0;
}
// The last gate's passSection is the id of a row, not a stage. That row's stage plus 1 is the
// answer, so stage 79 gives 80. Without such a row it is 0, and ClearBattle then refuses at any
// stage.
int ThousandBattleManager::LastPassStage() {
    const ThousandBattle* const last = GetStageInfo(lastStage());
    const ThousandBattle* const farthest = last ? Rows<ThousandBattle>()[last->passSection] : nullptr;
    return farthest ? farthest->stage + 1 : 0;
}

// The given stage itself is left out: 3 adds up stages 0, 1 and 2. item[i] belongs with max[i], so
// a set needs at least as many max values as items. Two matching items with max 2 and 3 add 5.
int ThousandBattleManager::GetTotalRewardCount(int stage, EnumData::ItemType itemType) {
    int sum = 0;
    for (const ThousandBattle& row : Rows<ThousandBattle>()) {
        const Reward* const reward = row.stage < stage ? Rows<Reward>()[row.reward1] : nullptr;
        if (!reward) continue;
        for (const int id : reward->setItem) {
            const SetItem* const set = Rows<SetItem>()[id];
            for (int i = 0; set && i < std::ssize(set->item); ++i)
                if (const Item* const item = Rows<Item>()[set->item[i]];
                    item && item->itemType == ToInt(itemType))
                    sum += set->max[i];
        }
    }
    return sum;
}

bool ThousandBattleManager::IsUsedUnit(std::uint64_t srl) const {
    return std::ranges::count(currentInfo.usedUnits, srl) > 0;
}

// ---- Replies of the server

void ThousandBattleManager::Deserialize(const Reply& reply) {
    const json::value* const info = reply.packet().Find("thousandBattleInfo");
    // A reply without this object leaves currentInfo and the kept JSON as they were.
    if (!info || !info->is_object()) return;
    currentInfo.Deserialize(JsonObject(*info));
    jsonThousandBattleInfo = json::serialize(*info);
}
void ThousandBattleManager::Restore(const std::string& saved) {
    const json::value info = ParseJson(saved);
    if (info.is_object()) currentInfo.Deserialize(JsonObject(info));
    jsonThousandBattleInfo = saved;
}

int ThousandBattleInfo::UnitInfoBase::GetUnitId(bool isSoldier) const {
    const BossSetting* const boss = isSoldier ? nullptr : Rows<BossSetting>()[unitId];
    return isSoldier ? unitId : boss ? boss->unitid : 0;
}

static std::vector<ThousandBattleInfo::UnitInfoBase> ReadUnits(const json::array& units) {
    std::vector<ThousandBattleInfo::UnitInfoBase> all;
    for (const json::value& unit : units) {
        auto& each = all.emplace_back();
        // The entry is added before this check, so a malformed unit still holds its position,
        // which the script's slotIndex relies on.
        if (!unit.is_object()) continue;
        const JsonObject json(unit);
        json.Read("u", each.unitId);
        json.Read("w", each.weaponTreasureId);
        json.Read("a", each.armorTreasureId);
        json.Read("k", each.kitTreasureId);
        json.Read("p", each.passives);
    }
    return all;
}

void ThousandBattleInfo::Deserialize(const JsonObject& json) {
    json.Read("info_id", infoId);
    json.Read("current_id", currentId);
    const ThousandBattle* const passable = Rows<ThousandBattle>()[json.Get("pass_section", 0)];
    // -1 is below stage 0, so without a row isBelowStartStage is false at every gate.
    seasonStartStageId = passable ? passable->stage : -1;
    if (json.members().contains("used_unit")) usedUnits.clear();  // null stands for none
    json.Read("used_unit", usedUnits);
    json.Read("max_recovery_count", maxRecoveryCount);
    json.Read("recovery_count", recoveryCount);
    json.Read("expire_date", expireDate);
    deckCostMultiplier = json.Get("deck_cost_multiplier", 100);
    if (const JsonObject units = json.Object("unitInfo"); !units.members().empty()) {
        unitInfo.bosses = ReadUnits(units.Array("boss"));
        unitInfo.elites = ReadUnits(units.Array("elite"));
        unitInfo.soldierId = units.Get("soldierID", 0);
    }
    // Done even when the reply brought no unitInfo, so that soldiers marked for an earlier gate do
    // not stay.
    unitInfo.soldiers.clear();
    if (const ThousandSoldier* const row = Rows<ThousandSoldier>()[unitInfo.soldierId])
        for (const int id : row->unitId) unitInfo.soldiers.emplace_back().unitId = id;
    // Has to come last, as it needs currentId and writes its marks into the lists filled above.
    ExtractScriptInfo();
}

// Both ends of a range count: 3 to 5 covers 3, 4 and 5. A GROUP target ignores the index and asks
// only for the enemy side; other kinds of target do not match.
static bool IsMeant(const TargetInfo& target, int bfIndex) {
    using enum EnumData::TargetRange;
    if (target.targetRange == BF_INDEX) return target.bfIndex == bfIndex;
    if (target.targetRange == BF_INDEX_RANGE)
        return target.bfIndexFrom <= bfIndex && bfIndex <= target.bfIndexTo;
    return target.targetRange == GROUP && Util::IsMatchedUnitSide(target.forceFlags, Zorvik::UnitSide::ENEMY);
}

// Reads from the gate's script which enemies have a place there, how much stronger they are, and their extra
// passives.
void ThousandBattleInfo::ExtractScriptInfo() {
    const ThousandBattle* const stage =
        ThousandBattleManager::GetStageInfo(std::min(ThousandBattleManager::lastStage(), currentId));
    const BattleMap* const map = stage ? Rows<BattleMap>()[stage->battleMap] : nullptr;
    EventScenes script;
    if (!map || !XmlImporter::Import(map->eventScript, script)) return;
    constexpr int route = 0;
    const auto passives = EventScenario::Find<UnitPassiveCmd>(script, route);
    const auto mark = [&](std::vector<UnitInfoBase>& units, const ThousandSlotCmd& slot) {
        // The index comes from the script and the list from elsewhere, so a slot beyond the list
        // is passed over.
        if (slot.slotIndex < 0 || slot.slotIndex >= std::ssize(units)) return;
        UnitInfoBase& unit = units[static_cast<std::size_t>(slot.slotIndex)];
        unit.used = true;
        unit.correctedLevel = slot.correctedLevel;
        for (const UnitPassiveCmd* const passive : passives)
            if (passive->enable && passive->addPassive && IsMeant(passive->targetUnitInfo, slot.bfIndex))
                unit.scriptPassives[passive->spActionID] = passive->spActionValue;
    };
    std::set<int> taken;  // the first enemy of a place keeps it
    for (const ThousandSlotCmd* const slot : EventScenario::Find<ThousandSlotCmd>(script, route)) {
        // A disabled command is skipped before the insert, so it does not take the place from a
        // later one.
        if (!slot->enable || !taken.insert(slot->bfIndex).second) continue;
        const auto* const leader = dynamic_cast<const ThousandBossCmd*>(slot);
        mark(!leader ? unitInfo.soldiers : leader->isElite ? unitInfo.elites : unitInfo.bosses, *slot);
    }
}
