/*
 * Compares what the client has stored about its player with the records that the server holds for
 * the same player, and puts each difference into words. DifferencesFromServer leads the way:
 * single figures of the user first, then collections whose records are compared whole, then
 * collections where the keys are compared and chosen fields follow. Comparison gathers the
 * sentences and goes on after a difference, so one call tells of them all. Both sides should be at
 * rest, since an answer still on its way to the client would show up as a difference.
 */
#include "support/known_data.h"

#include <boost/pfr.hpp>

#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/contests/user_battle_formations.h"
#include "player/contests/user_pvp_decks.h"
#include "player/contests/user_quick_battle_decks.h"
#include "player/goods/user_boxes.h"
#include "player/goods/user_cumulative_purchase_amounts.h"
#include "player/goods/user_daily_gift_historys.h"
#include "player/goods/user_items.h"
#include "player/goods/user_linked_goods.h"
#include "player/goods/user_runes.h"
#include "player/goods/user_season_passes.h"
#include "player/goods/user_time_boxes.h"
#include "player/goods/user_treasures.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_states.h"
#include "player/land/user_techs.h"
#include "player/land/user_towns.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_interactives.h"
#include "player/missions/user_raids.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "player/missions/user_storybook_reward_histories.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "player/units/user_soldiers.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_unit_passives.h"
#include "player/units/user_unit_relations.h"
#include "player/units/user_unit_trees.h"
#include "player/units/user_units.h"
#include "player/user_daily_counts.h"
#include "server/world.h"

namespace {

// Whether two values are the same, field by field. What can't be compared, such as a callback, counts as the
// same.
template <class T>
bool IsSame(const T& one, const T& other) {
    // The order of the branches matters. A string is a range too and is compared at once here; an
    // array is both a range and an aggregate and goes by its elements. Aggregates come before
    // types with an equality of their own, so that a field that can't be compared doesn't keep the
    // others from being compared.
    if constexpr (std::same_as<T, json::value> || std::same_as<T, std::string>) {
        return one == other;
    } else if constexpr (std::ranges::range<T>) {
        // Different lengths are unequal too: 1, 2 against 1, 2, 3. The element type is named
        // because the algorithm can't deduce it from a template.
        return std::ranges::equal(one, other, IsSame<std::ranges::range_value_t<T>>);
    } else if constexpr (std::is_aggregate_v<T>) {
        bool isSame = true;
        // The index comes as a constant of its own type, which is why it can serve as a template
        // argument for get. After the first difference the remaining fields are passed over
        // without being compared.
        boost::pfr::for_each_field(one, [&](const auto& field, auto index) {
            isSame = isSame && IsSame(field, boost::pfr::get<index>(other));
        });
        return isSame;
    } else if constexpr (std::equality_comparable<T>) {
        return one == other;
    } else {
        return true;
    }
}

// Holds one player's records for the length of a comparison and collects what differs. The player
// is kept by reference and must outlive it.
class Comparison {
public:
    explicit Comparison(Holder& player) : m_player(player) {}

    // The client's value comes first, then the server's; swapped, the sentence would blame the
    // wrong side. Equal values leave no trace.
    void Compare(const std::string& what, std::int64_t client, std::int64_t server) {
        if (client != server)
            differences.push_back("the client knows " + std::to_string(client) + ' ' + what +
                                  ", the server " + std::to_string(server));
    }

    // Every record is known on both sides.
    template <class Collection>
    void CompareKeys(const char* name, const Collection& held) {
        // First from the client to the server. An entry without a record is passed over, as the
        // client holds nothing there.
        for (const auto& [key, record] : held->byKey())
            if (record && !m_player[name].Find(static_cast<std::uint64_t>(key)))
                differences.push_back("the server doesn't know " + Name(name, key));
        // Then the other way round, with the server's key brought to the type that the client's
        // collection uses. An empty record counts as unknown here.
        for (const auto& [key, row] : m_player[name])
            if (!(*held)[static_cast<KeyOf<Collection>>(key)])
                differences.push_back("the client doesn't know " + Name(name, key));
    }
    // Every record is the same on both sides, in all of its fields.
    template <class Collection>
    void CompareAll(const char* name, const Collection& held) {
        // Missing records are reported here, so the loop below can pass over those that the client
        // lacks without losing them.
        CompareKeys(name, held);
        for (const auto& [key, row] : m_player[name]) {
            const auto& record = (*held)[static_cast<KeyOf<Collection>>(key)];
            if (!record) continue;
            // Reads the server's row into a new record of the client's own type, so that both
            // sides have been through the same reading and can be compared field by field. A field
            // that Read doesn't take over from the row can't be checked against the server this
            // way.
            std::remove_cvref_t<decltype(*record)> told;
            told.Read(row);
            if (!IsSame(*record, told))
                differences.push_back("the client knows " + Name(name, key) + " differently\n  from " +
                                      ToJson(row));
        }
    }
    // Compares single fields of a record: Fields("towns", town.id)("farm", town.farm).
    auto Fields(const char* name, auto key) {
        // Looks the row up once, for all fields that are checked through the returned function.
        // That function keeps this pointer and the name, so it is meant for use at once, while the
        // player's records stay as they are.
        const json::object* const row = m_player[name].Find(static_cast<std::uint64_t>(key));
        return [=, this](const std::string& field, auto value) {
            // Brings numbers, flags and enumerations to one type, so that a flag that is set
            // compares as 1.
            const auto held = static_cast<std::int64_t>(value);
            // Without a row nothing is said, since CompareKeys reports missing records where it is
            // called. A farm of 3 against 2 reads "the client knows 3 farm of towns, the server
            // 2"; the key isn't named.
            if (row) Compare(field + " of " + name, held, NumberOf(*row, field, held));
        };
    }

    std::vector<std::string> differences;

private:
    // Takes the key type from the collection's own index, where it is const, so that keys of
    // different widths need no mention by the callers.
    template <class Collection>
    using KeyOf = std::remove_cvref_t<decltype(std::declval<Collection>()->byKey().begin()->first)>;
    static std::string Name(const char* name, auto key) {
        return std::string(name) + ' ' + std::to_string(key);
    }

    Holder& m_player;
};

}  // namespace

std::vector<std::string> DifferencesFromServer(Holder& player) {
    Comparison both(player);
    // The client's side comes from Mine(), not from an argument, so the player passed in must be
    // the one that this client plays. Its info must be there already, as it is dereferenced at
    // once.
    const MyUserData& mine = Mine();
    const UserInfo& info = *mine.info;
    // The names are those of the server's fields, and the client's values are widened to 64 bits.
    // A new figure needs only another line here.
    const std::pair<const char*, std::int64_t> figures[] = {
        {"gold", info.gold},
        {"free_gold", info.freeGold},
        {"silver", info.silver()},
        {"food", info.food()},
        {"fame", info.fame()},
        {"stamp", info.stamp()},
        {"exploit", info.exploit},
        {"trace", info.trace},
        {"activity_point", info.activityPoint},
        {"vip_point", info.vipPoint},
        {"exp", info.exp()},
        {"max_food_lev", info.maxFoodLev},
        {"max_silver_lev", info.maxSilverLev},
        {"king_unit", info.kingUnit},
        {"face_unit_id", info.FaceUnitID},
        {"scenario_playcnt", info.scenarioPlayCnt},
        {"multi_playcnt", info.multiPlayCnt},
        {"multi_play_win", info.multiPlayWin},
        {"multi_play_lose", info.multiPlayLose},
        {"attend_seq", info.attendSeq},
        {"event_attend_seq", info.eventAttendSeq},
        {"consecutive_attend_seq", info.consecutiveAttendSeq},
        {"special_attend_seq", info.specialAttendSeq}};
    for (const auto& [name, amount] : figures)
        both.Compare(name, amount, NumberOf(player.user(), name, amount));

    // For these collections the whole record must agree, so a field added to one of their types is
    // compared without a change here. The text is the name on the server's side, which may differ
    // from the member's, as with townDefenseDecks and defenseDecks.
    both.CompareAll("techs", mine.techs);
    both.CompareAll("unitTrees", mine.unitTrees);
    both.CompareAll("soldierDecks", mine.soldierDecks);
    both.CompareAll("soldiers", mine.soldiers);
    both.CompareAll("townDefenseDecks", mine.defenseDecks);
    both.CompareAll("treasureSockets", mine.treasureSockets);
    both.CompareAll("treasureQuickSlots", mine.treasureQuickSlots);
    both.CompareAll("treasureBoxes", mine.treasureBoxes);
    both.CompareAll("timeBoxes", mine.userTimeBoxes);
    both.CompareAll("userSeasonPasses", mine.userSeasonPasses);
    both.CompareAll("linkedGoodses", mine.userLinkedGoodses);
    both.CompareAll("linkedGoodsNodes", mine.userLinkedGoodsNodes);
    both.CompareAll("battleFormations", mine.battleFormations);
    both.CompareAll("pvpDecks", mine.pvpDecks);
    both.CompareAll("quickBattleDecks", mine.userQuickBattleDecks);
    both.CompareAll("battleDeckFormations", mine.userBattleDeckFormations);
    both.CompareAll("battleFields", mine.battleFields);
    both.CompareAll("battleFieldAttackGroups", mine.battleFieldAttackGroups);
    both.CompareAll("userArenas", mine.userArenas);
    both.CompareAll("userArenaLevels", mine.userArenaLevels);
    both.CompareAll("userArenaRecords", mine.userArenaRecords);
    both.CompareAll("userArenaScenarios", mine.userArenaScenarios);
    both.CompareAll("userArenaShopItems", mine.userArenaShopItems);
    both.CompareAll("userArenaUnits", mine.userArenaUnits);
    both.CompareAll("userArenaTreasures", mine.userArenaTreasures);
    both.CompareAll("userArenaPassives", mine.userArenaPassives);
    both.CompareAll("userArenaUnitGroups", mine.userArenaUnitGroups);
    both.CompareAll("storybooks", mine.storybooks);
    both.CompareAll("storybookRewardHistories", mine.storybookRewardHistories);
    both.CompareAll("interactives", mine.interactives);
    both.CompareAll("states", mine.states);
    both.CompareAll("dailyCounts", mine.dailyCounts);
    both.CompareAll("dailyGiftHistorys", mine.dailyGiftHistorys);
    both.CompareAll("timeBoxRotation", mine.userRotationTimeBoxes);
    both.CompareAll("userCumulativePurchaseAmounts", mine.userCumulativePurchaseAmounts);

    // Here only the presence of records is compared. For most of these the loops below check
    // chosen fields; unitTreeNodes, unitRelations, unitGroups, runeSlots, selectBoxes and
    // battleFieldDefenseGroups get no further check.
    both.CompareKeys("items", mine.items);
    both.CompareKeys("units", mine.units);
    both.CompareKeys("towns", mine.towns);
    both.CompareKeys("unitTreeNodes", mine.unitTreeNodes);
    both.CompareKeys("unitRelations", mine.unitRelations);
    both.CompareKeys("unitGroups", mine.unitGroups);
    both.CompareKeys("runeItems", mine.userRuneItems);
    both.CompareKeys("runeSlots", mine.userRuneSlots);
    both.CompareKeys("scenarios", mine.scenarios);
    both.CompareKeys("instances", mine.instances);
    both.CompareKeys("raidInfos", mine.raidInfos);
    both.CompareKeys("selectBoxes", mine.userSelectBoxes);
    both.CompareKeys("battleFieldDefenseGroups", mine.battleFieldDefenseGroups);
    both.CompareKeys("achievements", mine.achievements);

    // These loops go through the client's records. One that the server lacks has been reported by
    // its key above and stays silent here.
    for (const auto& item : *mine.items) {
        const auto check = both.Fields("items", item->srl);
        check("item_id", item->id);
        check("amount", item->count);
        check("locked", item->locked);
    }
    // Only one field to check, so the function that Fields returns is called right away.
    for (const auto& rune : *mine.userRuneItems) both.Fields("runeItems", rune->srl)("amount", rune->amount);
    // Level, equipment and the experience of both are compared one by one, each under the server's
    // name for it.
    for (const auto& hero : *mine.units) {
        const auto check = both.Fields("units", hero->srl);
        check("exp", hero->exp());
        check("job_level", hero->jobLevel());
        check("reinforce_lev", hero->reinforceLevel());
        check("weapon", hero->weapon());
        check("armor", hero->armor());
        check("kit", hero->kit());
        check("weapon_exp", hero->weapon_exp());
        check("armor_exp", hero->armor_exp());
        check("weapon_tr", hero->weaponTre());
        check("armor_tr", hero->armorTre());
        check("kit_tr", hero->kitTre());
        check("skinitem_id", hero->skinItemId);
        // The client counts the slots from 0 and the server from 1, so slot 0 is compared with
        // passive1 and slot 2 with passive3.
        for (int i = 0; i < 3; ++i) check("passive" + std::to_string(i + 1), hero->GetUnitPassive(i));
    }
    for (const auto& town : *mine.towns) {
        // Only the fields are passed over; whether the town is known to both sides was checked
        // above.
        if (town->matchUp()) continue;  // it shows the opponent's
        const auto check = both.Fields("towns", town->id);
        check("owner", town->owner());
        check("durability", town->durability);
        check("farm", town->farm);
        check("market", town->market);
        check("mayor_unit", town->mayorUnitId);
        check("popularity", town->popularity);
    }
    for (const auto& instance : *mine.instances) {
        const auto check = both.Fields("instances", instance->instId);
        check("total_count", instance->totalCnt);
        check("stamp", instance->stamp);
    }
    for (const auto& scenario : *mine.scenarios) {
        const auto check = both.Fields("scenarios", scenario->id);
        // Only the first mode is compared, so a scenario needs at least that one; results in its
        // other modes go unnoticed.
        check("victorygrade", scenario->modes[0].victoryGrade);
        check("playcnt", scenario->modes[0].playCount);
    }
    for (const auto& raid : *mine.raidInfos) {
        const auto check = both.Fields("raidInfos", raid->Srl);
        check("enter_count", raid->EnterCount);
        check("summon_count", raid->SummonCount);
    }
    // Flags aren't among the collections whose keys are compared. One that the server lacks
    // therefore passes in silence, and so does one that only the server has; just the values of
    // flags known to both are checked.
    for (const auto& flag : *mine.saveflags)  // the device keeps further ones
        both.Fields("saveFlags", flag->flagId)("save_value", flag->saveValue);
    // A count of zero may have no fitting record on the server yet or still meet the one of the
    // day before. As with the flags, missing records aren't reported.
    for (const auto& mission : *mine.commonMissions)
        if (mission->value > 0)  // the server begins a new day with the first count
            both.Fields("commonMissions", mission->missionId)("record_value", mission->value);
    // Unlike the missions, achievements had their keys compared above, so here a value of zero is
    // checked as well.
    for (const auto& achievement : *mine.achievements)
        both.Fields("achievements", achievement->achievementId)("record_value", achievement->value);
    // The sentences stand in the order of the checks above; an empty list means that none of them
    // found a difference.
    return both.differences;
}
