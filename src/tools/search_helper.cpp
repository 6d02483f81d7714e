/*
 * Turns typed names into the ids of table rows. In the searches for one id, the name in the table
 * is the pattern and must cover the whole typed text; the first fitting row wins, and 0 means that
 * none fits. The searches by keyword and by tree name work the other way round: the typed part is
 * the pattern and may fit anywhere in a name. They return lists, which are empty when nothing
 * fits.
 */
#include "tools/search_helper.h"

#include <cstring>

#include "battle/units/troop_man.h"
#include "core/texts/localization.h"
#include "core/texts/text_util.h"
#include "data/tables/arena.h"
#include "data/tables/battle_fields.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"

namespace {

// Names are patterns for what was typed, so their own blanks are left out.
bool Equals(std::string_view typed, std::string_view name) {
    // An empty name is refused because its pattern "^$" would fit an empty input. The two signs
    // stop "Ford" from fitting a longer text such as "Fordham". Signs with a meaning in patterns
    // keep it when they occur in a name.
    return !name.empty() && Util::IsMatch(typed, "^" + std::string(name) + "$", true);
}
bool IsCalled(std::string_view typed, std::string_view name) {
    // Either the translated name or the text in the table itself will do.
    return Equals(typed, Localization::Get(name)) || Equals(typed, name);
}
bool HasPart(std::string_view name, std::string_view part) {
    // Blanks are taken out of the name first, so "IronGuard" is found in "Iron Guard".
    return Util::IsMatch(text::Replace(name, " ", ""), part);
}

template <class Row, class Matches>
int FirstId(const Table<Row>& table, std::string_view typed, Matches matches) {
    // An empty input gives 0 without a look at the table, whatever the test would say.
    const Row* const row = typed.empty() ? nullptr : table.First(matches);
    return row ? row->id : 0;
}
template <class Row>
int FirstId(const Table<Row>& table, std::string_view typed) {
    return FirstId(table, typed, [typed](const Row& row) { return IsCalled(typed, row.name); });
}

bool IsUnitCalled(std::string_view typed, int unitId) {
    const Unit* const unit = Rows<Unit>()[unitId];
    // An id without a row in the table counts as not called so; the searches then go on to the
    // next entry.
    return unit && IsCalled(typed, unit->name);
}

}  // namespace

int SearchHelper::GetMyUnitIdByUnitName(std::string_view name) {
    // Looks only through the units that the player owns, so a unit that exists but isn't owned
    // gives 0.
    for (const auto& unit : *Mine().units)
        if (IsUnitCalled(name, unit->id)) return unit->id;
    return 0;
}
int SearchHelper::GetUnitTreeNodeByUnitName(std::string_view name) {
    // The result is the id of the node in the tree, not that of the unit which the node's getId
    // points to.
    return FirstId(Rows<UnitTreeNode>(), name,
                   [name](const UnitTreeNode& node) { return IsUnitCalled(name, node.getId); });
}
int SearchHelper::GetTownIdByTownName(std::string_view name) { return FirstId(Rows<Town>(), name); }
int SearchHelper::GetStateIdByStateName(std::string_view name) { return FirstId(Rows<State>(), name); }
int SearchHelper::GetInstanceIdByName(int stateId, std::string_view name) {
    return FirstId(Rows<Instance>(), name, [&](const Instance& instance) {
        // The same name may occur in several states, so the state has to fit as well. Only the
        // translated name counts here.
        return instance.state == stateId && Equals(name, Localization::Get(instance.name));
    });
}
int SearchHelper::GetScenarioId(std::string_view name) {
    return FirstId(Rows<Scenario>(), name, [name](const Scenario& scenario) {
        // Both names are tried on one row before the next row is looked at. An earlier scenario
        // that fits by its map therefore wins over a later one that fits by its own name.
        if (IsCalled(name, scenario.accidentName)) return true;
        const BattleMap* const map = Rows<BattleMap>()[scenario.BattlemapId];
        if (!map) return false;
        const auto isMap = [name](std::string mapName) {
            // In a pattern brackets would form a group instead of standing for themselves, so they
            // are removed along with "_" and "-". A map called "Ford_(Night)-2" is found by typing
            // "FordNight2". The typed text isn't changed, so it must come without these signs.
            std::erase_if(mapName, [](char letter) { return std::strchr("()_-", letter) != nullptr; });
            return Equals(name, mapName);
        };
        return isMap(Localization::Get(map->name)) || isMap(std::string(map->name));
    });
}
int SearchHelper::GetStorybookId(std::string_view name) { return FirstId(Rows<Storybook>(), name); }
int SearchHelper::GetItemIdByName(std::string_view name) { return FirstId(Rows<Item>(), name); }
int SearchHelper::GetPassiveListIdByName(std::string_view name) { return FirstId(Rows<PassiveList>(), name); }
int SearchHelper::GetBattleFiledByName(std::string_view name) {
    return FirstId(Rows<BattleField>(), name, [name](const BattleField& field) {
        return Equals(name, Localization::Get(field.npcName));
    });
}
int SearchHelper::GetRelationIdByName(std::string_view name) { return FirstId(Rows<RelationList>(), name); }
int SearchHelper::GetArenaThemeIdByName(std::string_view name) { return FirstId(Rows<ArenaTheme>(), name); }
int SearchHelper::GetArenaGetBonusIdByName(std::string_view name) {
    return FirstId(Rows<ArenaGetBonus>(), name);
}

std::vector<int> SearchHelper::GetInstanceIdByKeyword(int stateId,
                                                      std::span<const std::string_view> keywords) {
    std::vector<int> ids;
    // Without this check an empty list of keywords would return the whole state, since all_of is
    // true when there is nothing to test.
    if (stateId == 0 || keywords.empty()) return ids;
    for (const Instance& instance : Rows<Instance>())
        if (instance.state == stateId && std::ranges::all_of(keywords, [&](std::string_view part) {
                // The keywords are looked for in the table's own text, not in its translation, and
                // in any order.
                return Util::IsMatch(instance.name, part);
            }))
            ids.push_back(instance.id);
    return ids;
}
std::vector<int> SearchHelper::GetUnitTreeNodesByName(std::string_view treeName) {
    std::vector<int> ids;
    // An empty part would fit any name and return the nodes of all trees.
    if (treeName.empty()) return ids;
    for (const UnitTreeNode& node : Rows<UnitTreeNode>()) {
        const UnitTree* const tree = Rows<UnitTree>()[node.setId];
        // The name belongs to the tree while the ids are those of its nodes, so one fitting tree
        // usually adds several ids.
        if (tree && (HasPart(Localization::Get(tree->name), treeName) || HasPart(tree->name, treeName)))
            ids.push_back(node.id);
    }
    return ids;
}

std::vector<UnitData*> SearchHelper::GetUnitDatasByName(Zorvik::UnitGroup group, std::string_view name,
                                                        bool allowAllString) {
    std::vector<UnitData*> units;
    if (name.empty()) return units;
    units = TroopMan::instance().GetUnitsByGroup(group);
    // The Korean word means "all" and, if the caller allows it, keeps the whole group; its
    // translation works, too. Otherwise the word is treated like the name of a unit. Several units
    // of the same name are all returned.
    if (!allowAllString || !IsCalled(name, "전체"))
        std::erase_if(units, [name](const UnitData* unit) { return !IsUnitCalled(name, unit->unitId()); });
    return units;
}
