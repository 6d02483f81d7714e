// Looks ahead into a script: which units and places it is going to set up.

#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_maps.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "script/commands/battle_settings.h"
#include "script/commands/placements.h"
#include "script/xml_importer.h"

// ---- Places

// Of several commands for one place the first counts.
template <class Slot>
static int FillSpawnInfos(std::vector<Slot*> slots) {
    // The battle's own map is filled anew, so a second call replaces the places of the first
    // instead of adding to them.
    auto& infos = TheBattle().spawnInfos;
    infos.clear();
    std::set<int> known;
    // The keys run from 0 in the order of first appearance, because the size is read before the
    // new entry goes in. Commands for the places 5, 7, 5 give key 0 to place 5 and key 1 to place
    // 7, and the result is 2.
    for (const Slot* const slot : slots)
        if (known.insert(slot->bfIndex).second)
            infos[static_cast<int>(infos.size())] = {.bfIndex = slot->bfIndex,
                                                     .spawnPos = slot->position,
                                                     .spawnDirection = slot->direction,
                                                     .optimalJob = slot->optimalJob,
                                                     .isHidden = slot->hide,
                                                     .groupNo = slot->groupNo,
                                                     .cashedNo = slot->cashNo};
    return static_cast<int>(infos.size());
}
int EventScenario::ExtractSpawInfo(const EventScenes& scenes, int route) {
    auto slots = Find<EventCmd0x4B>(scenes, route);
    // Disabled commands have to go before the places are filled. Otherwise one that comes first
    // would claim its place and shut out an enabled command behind it.
    std::erase_if(slots, [](const EventCmd0x4B* slot) { return !slot->enable; });
    const int count = FillSpawnInfos(slots);
    // The shared template copies no friendNo, so it is added here. The search can't miss, as each
    // bfIndex in the map came from these slots, and it stops at the first match, the same command
    // that gave the other values.
    for (auto& [place, info] : TheBattle().spawnInfos)
        info.friendNo = (*std::ranges::find(slots, info.bfIndex, &EventCmd0x4B::bfIndex))->friendNo;
    return count;
}
int EventScenario::ExtractDefenceSpawInfo(const EventScenes& scenes, int route) {
    return FillSpawnInfos(Find<EventCmd620>(scenes, route));
}

// ---- Heroes whom a story forces into battle or bans

static std::vector<EventCmd0x06*> DeckRules(const EventScenes& scenes) {
    auto rules = EventScenario::Find<EventCmd0x06>(scenes);
    std::erase_if(rules, [](const EventCmd0x06* rule) { return !rule->enable || !rule->isMet; });
    return rules;
}
void DeckRule::Extract(const std::vector<int>& forced) const {
    for (const int id : forced) TheBattle().AddPickUnitByScenarioEvent(id);
    for (const int id : disableUnitID) TheBattle().bannedByScenarioEventUnits.push_back(id);
    for (const UnitSaveFlag& each : unitSaveFlag)
        if (Mine().saveflags->GetSaveFlagValue(each.flag) > 0) TheBattle().AddDeadUnitList(each.id);
}
void EventScenario::ExtractForcedAndBannedUnit(const EventScenes& scenes) {
    for (const EventCmd0x06* const rule : DeckRules(scenes)) rule->Extract(rule->ForcedUnits());
}
void EventScenario::ExtractForcedAndBannedUnit(int battlemapID) {
    // For a map that the table doesn't know, the scenes stay empty, so no rule is found and the
    // battle is left as it was.
    EventScenes scenes;
    if (const BattleMap* const map = Rows<BattleMap>()[battlemapID])
        XmlImporter::Import(map->eventScript, scenes);
    ExtractForcedAndBannedUnit(scenes);
}
// Returns the ids and writes nothing into TheBattle() itself. Rules that force 3, 8 and then 8, 5
// give 3, 8, 5.
std::vector<int> EventScenario::ExtractForcedUnit(const EventScenes& scenes) {
    std::vector<int> units;
    for (const EventCmd0x06* const rule : DeckRules(scenes))
        for (const int id : rule->ForcedUnits())
            if (std::ranges::count(units, id) == 0) units.push_back(id);
    return units;
}

// ---- The battle as a whole

void EventScenario::ExtractBattleInfo(const EventScenes& scenes) {
    // Further commands of this kind are ignored, and without one nothing is applied.
    if (const auto infos = Find<EventCmd0x45>(scenes); !infos.empty()) infos[0]->_Apply();
}

std::vector<int> EventScenario::GetScriptedDeckLevels() const {
    std::vector<int> levels;
    const UserUnits& mine = *Mine().units;
    // A rule that is off or not met counts as an empty list, and heroes whom the player doesn't
    // own are passed over. If 12 and 30 are enabled, only 12 is owned, at level 40, and one lent
    // unit has grade 35, the result is 40, 35.
    for (const EventCmd0x4A* const rule : Find<EventCmd0x4A>(main.scenes))
        for (const int id : !rule->enable || !rule->isMet ? std::vector<int>() : rule->enableUnitID)
            if (const auto& hero = mine[mine.GetSrlFromID(id)]) levels.push_back(hero->level());
    for (const EventCmd621* const lent : Find<EventCmd621>(main.scenes)) levels.push_back(lent->grade);
    return levels;
}
