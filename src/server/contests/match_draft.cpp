// Decisions of both players of a match before its battle: whom each sends, whom each bans, where the heroes
// stand and in which order they act. Nobody hears of a decision before both have made theirs, and no decision
// can be changed.
#include "core/client_const.h"
#include "data/tables/battle_formations.h"
#include "data/tables/competitions.h"
#include "data/tables/relations.h"
#include "player/units/user_unit_relations.h"
#include "pvp/multiplay/battle_unit.h"
#include "pvp/multiplay/battle_user.h"
#include "server/contests/matches.h"

using namespace MatchServer;
using EnumData::MultiplayUserState;
using Multiplay::Step;
using Player = MatchRooms::Player;
using Match = MatchRooms::Match;

namespace {

// Needs a battleId that has a competition mode, since the result is dereferenced at once.
const CompetitionMode& Rules(const Match& match) {
    return *PermanentDataUtil::GetCompetitionModeByBattleMapId(match.battleId);
}
// How many heroes of one player can fight: with 6 to pick, 1 to ban and 1 queued, 4 remain. It
// limits both the placed heroes and the length of the order.
int FighterCount(const Match& match) {
    const CompetitionMode& mode = Rules(match);
    return mode.countUnit - mode.countBanUnit - mode.countQueueUnit;
}
// Bans are kept in the record of the player who suffers them, so one record is enough here. The
// order of the picks is preserved, and a record without bans yields all picks.
std::vector<int> FightersOf(const json::object& user) {
    std::vector<int> ids = UnitIdsOf(user);
    const auto banned = JsonObject(user).Get("bannedUnits", std::vector<int>());
    std::erase_if(ids, [&](int id) { return std::ranges::count(banned, id) > 0; });
    return ids;
}
// Takes a copy because sorting would disturb the caller's order. Sorting brings equal ids
// together: {3, 1, 3} becomes {1, 3, 3} and fails. An empty list passes.
bool AreDifferent(std::vector<int> ids) {
    std::ranges::sort(ids);
    return std::ranges::adjacent_find(ids) == ids.end();
}
// True for a subset without repeats. An empty list passes too, so a player may ban, place or order
// fewer heroes than allowed.
bool AreAllOf(const std::vector<int>& ids, const std::vector<int>& all) {
    return AreDifferent(ids) &&
           std::ranges::all_of(ids, [&](int id) { return std::ranges::count(all, id) > 0; });
}

// ---- Heroes, as the server knows them

// Values that the match's rule has lowered stay low; no value exceeds what the player has.
void Limit(int& value, std::int64_t most) {
    // With most = 5, a told 7 becomes 5, a 2 stays 2 and a -1 becomes 0. A negative most counts as
    // 0, because clamp needs its lower bound not to exceed the upper one.
    value = static_cast<int>(std::clamp<std::int64_t>(value, 0, std::max<std::int64_t>(most, 0)));
}
// For ids, where a smaller value would mean something else: it either matches the player's data or
// is cleared.
void KeepIf(int& value, std::int64_t known) {
    if (value != known) value = 0;
}

// The told treasure has to be the very item that the hero's record names for this slot, with the
// same item id. Otherwise all of it is cleared, not just the part that differs.
void LimitTreasure(Holder& player, BattlePlay::BattleTreasure& treasure, std::uint64_t worn) {
    const json::object* const item = worn == treasure.srl ? player["items"].Find(worn) : nullptr;
    if (!item || Number(*item, "item_id") != treasure.id) {
        treasure = {};
        return;
    }
    const json::object* const enhanced = player["treasureEnhances"].Find(worn);
    const json::object known = enhanced ? *enhanced : json::object();
    // The told data holds level and passives twice, so both copies are held against the same
    // record.
    for (int* const level : {&treasure.level, &treasure.dbLevel}) Limit(*level, Number(known, "level"));
    for (int* const passive : {&treasure.passive1, &treasure.dbPassive1})
        KeepIf(*passive, Number(known, "passive1"));
    for (int* const passive : {&treasure.passive2, &treasure.dbPassive2})
        KeepIf(*passive, Number(known, "passive2"));
    const json::object* const socket =
        player["treasureSockets"].First("item_srl", static_cast<std::int64_t>(worn));
    KeepIf(treasure.socketPassive, socket ? Number(*socket, "passive_id") : 0);
}
// Runes count only if they lie on the page that the hero's record selects. Without such a page
// every rune is cleared.
void LimitRunes(Holder& player, BattlePlay::BattleUnit& hero, int pageIndex) {
    const json::object* page = nullptr;
    for (const auto& [srl, each] : player["runeSlots"])
        if (Number(each, "unit_id") == hero.unitId && Number(each, "slot_index") == pageIndex) page = &each;
    for (std::size_t i = 0; i < hero.runes.size(); ++i) {
        BattlePlay::BattleRune& rune = hero.runes[i];
        // Slots are numbered from 1 in the player's data but from 0 in the hero, so runes[0] is
        // compared with "slot_1", "slot_1_passive" and "slot_1_exp".
        const std::string place = "slot_" + std::to_string(i + 1);
        if (!page || Number(*page, place) != rune.id) {
            rune = {};
            continue;
        }
        KeepIf(rune.passive, Number(*page, place + "_passive"));
        Limit(rune.exp, Number(*page, place + "_exp"));
    }
}
// The bonus of the player's bonds for the hero.
TroopStat RelationStatOf(Holder& player, int unitId) {
    TroopStat sum;
    for (const auto& [id, relation] : player["unitRelations"]) {
        const RelationList* const row = Rows<RelationList>()[static_cast<int>(id)];
        const bool isComplete =
            JsonObject(relation).Get("status", EnumData::UnitRelationStatus::NotPurchased) ==
            EnumData::UnitRelationStatus::Completed;
        // Only completed bonds that still have a table row and include this hero add to the sum.
        if (row && isComplete && row->unitId.Contains(unitId)) sum += UserUnitRelations::StatOf(*row);
    }
    return sum;
}

// Starts from what the client tells, since the match's rule may have lowered values, and cuts it
// down to what the player's data allows. A wrong hero is refused, while wrong equipment is merely
// cleared or lowered.
json::value HeroOf(Holder& player, const JsonObject& told) {
    BattlePlay::BattleUnit hero;
    hero.Read(told);
    const json::object& known = player["units"][hero.srl];
    // Has to precede the steps below, because the rune page and the bonds are looked up by this
    // unitId.
    Require(hero.unitId == Number(known, "unit_id"), "no such hero");
    Limit(hero.exp, NumberOf(known, "exp"));
    Limit(hero.jobLevel, Number(known, "job_level"));
    Limit(hero.reinforceLevel, Number(known, "reinforce_lev"));
    constexpr const char *pieces[] = {"weapon", "armor", "kit"},
                         *treasures[] = {"weapon_tr", "armor_tr", "kit_tr"};
    // One index joins the three lists: i = 1 stands for "passive2", "armor", "armor_exp" and
    // "armor_tr".
    for (std::size_t i = 0; i < 3; ++i) {
        KeepIf(hero.passives[i], Number(known, "passive" + std::to_string(i + 1)));
        KeepIf(hero.items[i].id, Number(known, pieces[i]));
        Limit(hero.items[i].exp, Number(known, std::string(pieces[i]) + "_exp"));
        LimitTreasure(player, hero.treasures[i], IdOf(known, treasures[i]));
    }
    LimitRunes(player, hero, Number(known, "rune_slot_index"));
    Limit(hero.trainStat.str, Number(known, "delta_str"));
    Limit(hero.trainStat.wis, Number(known, "delta_wis"));
    Limit(hero.trainStat.cha, Number(known, "delta_cha"));
    Limit(hero.trainStat.dex, Number(known, "delta_dex"));
    Limit(hero.trainStat.luck, Number(known, "delta_luck"));
    // Computed here instead of limited, so whatever the client told for it is replaced.
    hero.relationStat = RelationStatOf(player, hero.unitId);
    // The result is written from the checked hero and not from the told object, so members that
    // BattleUnit doesn't serialize never reach the opponent.
    JsonWriter writer;
    hero.Serialize(writer);
    return ParseJson(writer.text());
}
// Keeps the told order, which matters later: ReadBans protects the first heroes of the list. One
// refused hero refuses the whole list.
json::array HeroesOf(Holder& player, const json::array& told) {
    json::array heroes;
    for (const json::value& unit : told) heroes.push_back(HeroOf(player, JsonObject(unit)));
    return heroes;
}
// The player's level in a formation; none for one that has to be bought first.
std::optional<int> LevelIn(Holder& player, const BattleFormation& formation) {
    for (const auto& [srl, known] : player["battleFormations"])
        if (JsonObject(known).Get("formation_name", "") == formation.name) return Number(known, "lv");
    // A free formation that the player has no entry for counts as level 0. An empty result makes
    // ReadFormation refuse the message.
    return formation.cost == 0 ? std::optional(0) : std::nullopt;
}
json::array TechsOf(Holder& player) {
    json::array techs;
    for (const auto& [id, tech] : player["techs"])
        techs.push_back({{"id", id}, {"level", NumberOf(tech, "lev")}});
    return techs;
}
// The bonds that the client tells, as far as the player has them.
json::array RelationsOf(Holder& player, const json::array& told) {
    json::array relations;
    for (const json::value& each : told) {
        const int id = JsonObject(each).Get("id", 0);
        const json::object* const known = player["unitRelations"].Find(static_cast<std::uint64_t>(id));
        // Bonds that are unknown or not completed are dropped silently; they don't make the picks
        // fail.
        if (known && JsonObject(*known).Get("status", EnumData::UnitRelationStatus::NotPurchased) ==
                         EnumData::UnitRelationStatus::Completed)
            relations.push_back({{"id", id}});
    }
    return relations;
}

// ---- Decisions

// The content of a step, which travels as text within the message.
json::value Carried(SocketCall& call, const Match& match, const char* member, std::uint64_t about) {
    // The uid inside has to be that of the player whom the content describes. For a ban this is
    // the opponent, not the sender.
    json::value carried = call.data.Nested(member);
    Require(carried.is_object() && JsonObject(carried).Get("uid", std::uint64_t{0}) == about,
            "somebody else's");
    // One player beyond Step::Battle is enough to close the match for both.
    Require(std::ranges::none_of(match.players, [](const Player& each) { return each.step > Step::Battle; }),
            "the match is over");
    return carried;
}
// Looks at the stored decisions and not at the players' steps, because a player can reach a later
// step without having made this decision.
bool HaveBothDecided(const Match& match, Step step) {
    return std::ranges::all_of(match.players,
                               [&](const Player& each) { return each.decisions.contains(step); });
}

// What distinguishes one kind of decision from another; Decide does the rest. Both players must
// have made the decision named by after, where Step::Match means there is nothing to wait for. The
// member names the part of the message that holds the content.
struct Decision {
    Step step, after;
    const char* event;
    const char* member;
    // Checks what the message carries. Returns what others may hear of it.
    json::object (*read)(SocketCall& call, Match& match, const JsonObject& told);
};

json::object ReadPicks(SocketCall& call, Match& match, const JsonObject& told) {
    const auto& units = told.Array("units");
    Require(std::ssize(units) <= Rules(match).countUnit && AreDifferent(UnitIdsOf(told.members())),
            "too many heroes");
    // Techs come wholly from the player's data; only heroes and bonds start from what the client
    // tells.
    return {{"units", HeroesOf(call.player, units)},
            {"techs", TechsOf(call.player)},
            {"unitRelations", RelationsOf(call.player, told.Array("unitRelations"))}};
}
json::object ReadBans(SocketCall& call, Match& match, const JsonObject& told) {
    const auto banned = told.Get("bannedUnits", std::vector<int>());
    // The opponent's picks are already in the record, because a ban is accepted only once both
    // have picked.
    const auto picked = UnitIdsOf(OtherOf(match, call.player.uid).record);
    // The first countHoldUnit picks can't be banned: with 2 held, picks {11, 12, 13, 14} leave
    // {13, 14}. The minimum keeps the range valid when fewer heroes were picked than are held.
    const auto held = std::min(static_cast<std::size_t>(Rules(match).countHoldUnit), picked.size());
    Require(std::ssize(banned) <= Rules(match).countBanUnit &&
                AreAllOf(banned, {picked.begin() + static_cast<std::ptrdiff_t>(held), picked.end()}),
            "can't be banned");
    return {{"bannedUnits", json::value_from(banned)}};
}
// Heroes can change what they wear until they are placed, so they are told anew.
json::object ReadFormation(SocketCall& call, Match& match, const JsonObject& told) {
    const json::object& known = PlayerOf(match, call.player.uid).record;
    BattlePlay::BattleFormationData formation;
    formation.Read(told.Object("formation"));
    const BattleFormation* const row = Rows<BattleFormation>()[formation.id];
    // An unknown formation and one that the player lacks both end as an empty level, so one check
    // refuses them.
    const auto level = row ? LevelIn(call.player, *row) : std::nullopt;
    Require(level.has_value(), "not your formation");
    // The level always comes from the player's data, whatever the client told.
    formation.level = *level;
    std::vector<int> positions, units;
    // Split into two lists so that neither a place nor a hero can occur twice.
    for (const auto& [position, unitId] : formation.places)
        positions.push_back(position), units.push_back(unitId);
    Require(std::ssize(units) <= FighterCount(match) && AreDifferent(positions) &&
                AreAllOf(units, FightersOf(known)),
            "no such formation");
    JsonWriter writer;
    formation.Serialize(writer);
    json::object placed{{"formation", ParseJson(writer.text())}};
    if (!told.Find("units")) return placed;
    // The list has to match the picks in number and order, banned heroes included, so only what
    // the heroes wear can change here.
    Require(UnitIdsOf(told.members()) == UnitIdsOf(known), "other heroes");
    placed["units"] = HeroesOf(call.player, told.Array("units"));
    return placed;
}
// The order comes with the places of the heroes, since a client may have missed those.
json::object ReadOrder(SocketCall& call, Match& match, const JsonObject& told) {
    const Player& player = PlayerOf(match, call.player.uid);
    const auto order = told.Get("order", std::vector<int>());
    auto units = order;
    // Zeros are entries without a hero and may repeat, so they are left out of the comparison. {5,
    // 0, 0, 8} is checked as {5, 8}, yet all four entries count towards the limit and are stored.
    std::erase(units, 0);
    Require(std::ssize(order) <= FighterCount(match) && AreAllOf(units, FightersOf(player.record)),
            "no such order");
    // Formations are published only when both players have set one. Carried along with the order,
    // a formation still reaches the opponent if that player skipped his own.
    const auto placed = player.decisions.find(Step::Formation);
    json::object decided = placed == player.decisions.end() ? json::object() : placed->second.as_object();
    decided["order"] = json::value_from(order);
    return decided;
}

// Bans, formations and orders all wait for the picks alone, so a player who skips the ban or the
// formation doesn't block what follows.
constexpr Decision picks{Step::Pick, Step::Match, "unitsPicked", "units", ReadPicks},
    bans{Step::Ban, Step::Pick, "banSelected", "bannedUnits", ReadBans},
    places{Step::Formation, Step::Pick, "formationSet", "formation", ReadFormation},
    order{Step::Order, Step::Pick, "orderSet", "order", ReadOrder};

// A client that has lost the connection repeats its decision, and may have missed what both have decided.
template <const Decision& decision>
void Decide(SocketCall& call) {
    const Step step = decision.step;
    Match& match = OwnMatch(call);
    Player &player = PlayerOf(match, call.player.uid), &other = OtherOf(match, call.player.uid);
    // A ban is stored with the player who made it but describes the opponent.
    Player& about = step == Step::Ban ? other : player;
    const json::value carried = Carried(call, match, decision.member, about.uid);
    // A repeated decision is neither read nor stored again, which is what makes the first one
    // final.
    const bool isKnown = player.decisions.contains(step);
    if (!isKnown) {
        // Steps only go forward: whoever has sent an order can't set a formation afterwards.
        Require(
            player.step < step && (decision.after == Step::Match || HaveBothDecided(match, decision.after)),
            "not now");
        // Read before anything is changed, so a refused message leaves the match as it was.
        json::object told = decision.read(call, match, JsonObject(carried));
        told["uid"] = about.uid;
        if (step == Step::Ban) told["senderUid"] = player.uid;
        player.decisions[step] = std::move(told);
        player.step = step;
        // Each new decision of either player restarts the time that EndThoseWhoDontDecide
        // measures.
        match.since = call.world.Now();
    }
    // The first to decide gets no event yet. The second decision publishes both.
    if (!HaveBothDecided(match, step)) return;
    for (const Player& each : match.players) {
        const json::value& told = each.decisions.at(step);
        // A repetition is answered to the asking client only and leaves the records alone, since a
        // later step may have replaced their members, as a formation does with the units.
        if (isKnown) {
            call.peer.Emit(decision.event, told);
            continue;
        }
        const std::uint64_t uid = JsonObject(told).Get("uid", std::uint64_t{0});
        // The uid leads to the record that the decision is about, so bannedUnits lands with the
        // opponent of the one who banned. Both uids only address the message and stay out of the
        // record.
        for (const auto& [member, value] : told.as_object())
            if (member != "uid" && member != "senderUid") PlayerOf(match, uid).record[member] = value;
        TellBoth(call, match, decision.event, told);
    }
}

// ---- Entering the battle

// A client that waits on the battle map asks again and again. It hears when there is no match any more.
template <void (*enter)(SocketCall&, Match&)>
void Enter(SocketCall& call) {
    if (!MatchOf(Rooms(call), call.player.uid)) return TellNoMatch(call, call.player.uid);
    enter(call, OwnMatch(call));
}
void SetReady(SocketCall& call, Match& match) {
    Player& player = PlayerOf(match, call.player.uid);
    // Called for its checks alone; the content isn't needed.
    Carried(call, match, "ready", call.player.uid);
    Require(player.step >= Step::Order, "not now");
    // Only the first call restarts the waiting time, so asking repeatedly doesn't prolong it.
    if (player.step < Step::Ready) match.since = call.world.Now();
    // A late repetition must not take a player back from Step::Battle to Step::Ready.
    player.step = std::max(player.step, Step::Ready);
    player.record["readyToBattle"] = true;
    TellBoth(call, match, "readySet", {{"uid", player.uid}, {"readyToBattle", true}});
}

void StartBattle(SocketCall& call, Match& match) {
    Player& player = PlayerOf(match, call.player.uid);
    Carried(call, match, "startBattle", call.player.uid);
    Require(std::ranges::all_of(match.players, [](const Player& each) { return each.step >= Step::Ready; }),
            "somebody isn't ready");
    // Can't lower the step, because Carried has refused any match with a player beyond
    // Step::Battle.
    player.step = Step::Battle;
    // Each player sets the time once, so the later of the two arrivals remains and repeated calls
    // don't move it.
    if (!std::exchange(player.startBattle, true))
        match.turns[-1].orderedAt = call.world.Now();  // no turn begins before both players are there
    SetState(call, call.player.uid, MultiplayUserState::Battle);
    TellBoth(call, match, "battleStart", {{"uid", player.uid}, {"startBattle", true}});
}
// Changes nothing in the match; it only passes the request on to the opponent.
void AskToStart(SocketCall& call) {
    Match& match = OwnMatch(call);
    Tell(call, OtherOf(match, call.player.uid).uid, "startBattleRequested", {{"uid", call.player.uid}});
}

// ---- Players who fall behind

constexpr double Patience(Step step) {
    constexpr double loading = 120, spare = 30;
    using namespace ClientConst;
    // In seconds. After the picks a player may go straight to the order, so the times for ban,
    // formation and order are added up. From Step::Order on, only loading is waited for.
    return step < Step::Order ? competitionBanTime + competitionFormationTime + competitionOrderTime + spare
                              : loading;
}

// The first four differ only in the Decision given to Decide. The two events that a waiting client
// repeats go through Enter, which answers even when the match is gone.
const Hears draft({{"pickUnits", Decide<picks>, nullptr, nullptr, service},
                   {"selectBan", Decide<bans>, nullptr, nullptr, service},
                   {"setFormation", Decide<places>, nullptr, nullptr, service},
                   {"setOrder", Decide<order>, nullptr, nullptr, service},
                   {"setReady", Enter<SetReady>, nullptr, nullptr, service},
                   {"startBattle", Enter<StartBattle>, nullptr, nullptr, service},
                   {"requestStartBattle", AskToStart, nullptr, nullptr, service}});

}  // namespace

// A match ends when one of the players doesn't decide in time. Only that player is to blame.
void MatchServer::EndThoseWhoDontDecide(const Line& line) {
    for (Match& match : Rooms(line).matches) {
        // With equal steps these are the first and the last player, so slower alone doesn't prove
        // that somebody is behind.
        const auto [slower, faster] =
            std::ranges::minmax_element(match.players, {}, [](const Player& each) { return each.step; });
        // Once the slower player has reached Step::Battle, both have, and this limit no longer
        // applies.
        if (match.isOver || slower->step >= Step::Battle ||
            (line.world.Now() - match.since).totalSeconds() < Patience(slower->step))
            continue;
        // With steps Pick and Formation the first player is behind; with Pick and Pick nobody is.
        const bool isBehind = slower->step < faster->step;
        // Before the order the slower player is always named, but the last argument is true only
        // if he is really behind and the match isn't friendly. From the order on, a tie names
        // nobody, which is passed as uid 0.
        if (slower->step < Step::Order)
            EndBeforeBattle(line, match, slower->uid, Fault::hasLeft, isBehind && !match.isFriendly);
        else
            EndBeforeBattle(line, match, isBehind ? slower->uid : 0, Fault::wasAway, false);
    }
}
