/*
 * Keeps a list of battles for towns in each player's data and pays defenders their honour from it.
 * A finished battle goes from Remember through RememberAt to Add, which writes one entry for each
 * side that is a player. BattlesOf gives access to the stored array, whose order, oldest first, is
 * needed for numbering, trimming and finding the battle to taunt about. An entry waits for its
 * reward until the client marks it as read.
 */
#include "server/contests/history.h"

#include "core/client_const.h"
#include "data/tables/texts.h"
#include "data/tables/towns.h"
#include "server/call.h"
#include "server/contests/seasons.h"
#include "server/goods.h"
#include "server/land/towns.h"

using Key = ServerRecords::Key;

namespace {

// Stands in reward_receive_date while the honour hasn't been collected. IsWaiting compares the
// text, so an entry without the field counts as paid.
constexpr const char* unclaimed = "0000-00-00 00:00:00";
bool IsWaiting(const json::object& battle) {
    return JsonObject(battle).Get("reward_receive_date", "") == unclaimed;
}

// The battles that the player remembers, the oldest first.
json::array& BattlesOf(Holder& player) {
    json::value& battles = player["history"].ChangeOrAdd(0)["upserted"];
    return battles.is_array() ? battles.as_array() : battles.emplace_array();
}

void Add(Holder& player, const TownBattle& battle, int honor, DateTime date, bool isPaid) {
    const json::array& known = BattlesOf(player);
    // Numbered before old battles are forgotten: if the one remaining entry is number 12 and
    // expires now, the new one still gets 13 instead of 1.
    const std::int64_t srl = known.empty() ? 1 : NumberOf(known.back().as_object(), "srl") + 1;
    ForgetOldBattles(player, date);
    BattlesOf(player).push_back({{"srl", srl},
                                 {"atk_user_id", std::to_string(battle.attacker.uid)},
                                 {"def_user_id", std::to_string(battle.defender.uid)},
                                 {"town_id", battle.townId},
                                 {"win_yn", battle.isWin ? "Y" : "N"},
                                 {"steal_food", battle.food},
                                 {"steal_silver", battle.silver},
                                 {"honor", honor},
                                 {"msg", ""},
                                 {"reward_receive_date", isPaid ? DateOf(date) : unclaimed},
                                 {"reg_date", DateOf(date)}});
}

// The winner's entry holds the honour and the loser's 0. With honour 8 and a failed attack, the
// attacker's entry says 0 and is closed, while the defender's says 8 and waits.
void RememberAt(const TownBattle& battle, int honor, DateTime date) {
    if (battle.attacker.uid >= World::firstPlayer)
        Add(battle.attacker, battle, battle.isWin ? honor : 0, date, true);
    if (battle.defender.uid >= World::firstPlayer)
        Add(battle.defender, battle, battle.isWin ? 0 : honor, date, battle.isWin);
}

}  // namespace

void ForgetOldBattles(Holder& player, DateTime now) {
    json::array& battles = BattlesOf(player);
    // Waiting entries don't expire by age, and one without a date counts as new.
    const auto isOver = [&](const json::value& battle) {
        return !IsWaiting(battle.as_object()) &&
               JsonObject(battle).Get("reg_date", now) < now - TimeSpan::FromDays(7);
    };
    for (auto battle = battles.begin(); battle != battles.end();)
        battle = isOver(*battle) ? battles.erase(battle) : battle + 1;
    constexpr std::size_t most = 200;
    // This limit spares nothing: of 205 entries the first five go, even if their reward is
    // waiting.
    if (battles.size() > most) battles.erase(battles.begin(), battles.end() - most);
}

// Ranking is counted here and not in RememberAt, so the battles that SettleHistory makes up don't
// count.
void Remember(World& world, const TownBattle& battle, int honor) {
    RememberAt(battle, honor, world.Now());
    CountForRanking(world, battle.isWin ? battle.attacker : battle.defender,
                    battle.isWin ? ClientConst::RANK_SIEGE : ClientConst::RANK_DEFENSE);
}

// Searches the defender's own entries, so the answer turns to false once the battle is forgotten.
bool HasTaken(const Holder& attacker, Holder& defender, int townId) {
    return std::ranges::any_of(BattlesOf(defender), [&](const json::value& each) {
        const json::object& battle = each.as_object();
        return NumberOf(battle, "town_id") == townId && JsonObject(battle).Get("win_yn", "") == "Y" &&
               IdOf(battle, "atk_user_id") == attacker.uid;
    });
}

void Taunt(Holder& beaten, const Holder& winner, int townId, int textId) {
    // Newest first, so the text lands on the latest battle of the two for that town; without one,
    // nothing happens.
    for (json::value& each : BattlesOf(beaten) | std::views::reverse) {
        json::object& battle = each.as_object();
        if (NumberOf(battle, "town_id") != townId || IdOf(battle, "atk_user_id") != winner.uid) continue;
        battle["msg"] = std::to_string(textId);
        return;
    }
}

void SettleHistory(World& world, Holder& lord) {
    Holder* neighbour = nullptr;
    for (auto& [uid, holder] : world.holders())
        if (uid != 0 && uid < World::firstPlayer && holder["units"].size() > 0 && !neighbour)
            neighbour = &holder;
    const auto isOwn = [&](int townId) {
        const json::object* const town = lord["towns"].Find(static_cast<Key>(townId));
        return IsOwn(lord, town);
    };
    // Finds the last town that the lord owns and the first foreign one linked to any of his. 0
    // means that none was found.
    int lost = 0, taken = 0;
    for (const Worldmap& place : Rows<Worldmap>()) {
        if (isOwn(place.id))
            taken = place.id;
        else if (lost == 0 && std::ranges::any_of(place.link, isOwn))
            lost = place.id;
    }
    if (!neighbour || lost == 0 || taken == 0) return;
    const DateTime now = world.Now();
    const auto daysAgo = [&](int days) { return now - TimeSpan::FromDays(days); };
    // Written from the oldest to the latest, as the list requires. The neighbour is below
    // firstPlayer, so only the lord's side is recorded. This first battle, which he won as
    // defender, is the one whose honour waits.
    RememberAt({lost, *neighbour, lord, false}, 8, daysAgo(5));
    RememberAt({taken, lord, *neighbour, false}, 0, daysAgo(4));
    RememberAt({taken, lord, *neighbour, true, 5200, 3800}, 8, daysAgo(3));
    RememberAt({lost, *neighbour, lord, true, 2400, 1750}, 0, daysAgo(2));
    if (const AutoText* const text = Rows<AutoText>().begin(); text != Rows<AutoText>().end())
        Taunt(lord, *neighbour, lost, text->id);
}

namespace {

void GetBattleHistory(Call& call) { ForgetOldBattles(call.player, call.world.Now()); }

// Walks through the battles and not the sent numbers, so a number sent twice pays once. The new
// date closes the entry, and a repeated request finds nothing to pay.
void SetReadBattleHistory(Call& call) {
    const auto srls = json::parse(call.arguments.Get("srls", "[]"));
    Require(srls.is_array(), "invalid battles");
    int honor = 0;
    for (json::value& each : BattlesOf(call.player)) {
        json::object& battle = each.as_object();
        if (!IsWaiting(battle) || std::ranges::count(srls.as_array(), battle["srl"]) == 0) continue;
        honor += Number(battle, "honor");
        battle["reward_receive_date"] = DateOf(call.world.Now());
    }
    if (honor > 0) Give(call.player, EnumData::GoodsType::Stamp, honor);
}

const Serves history({{"/history/getBattleHistory", GetBattleHistory},
                      {"/history/setReadBattleHistory", SetReadBattleHistory}});

}  // namespace
