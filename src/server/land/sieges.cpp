// Sieges on the local game server: who is found to fight against for a town, the battle, and what it changes.
// The opponents are the computer's nations and other players.
#include "battle/deck/battle_modes.h"
#include "core/client_const.h"
#include "core/enums/world.h"
#include "core/texts/number_util.h"
#include "data/tables/rankings.h"
#include "data/tables/texts.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "server/contests/history.h"
#include "server/contests/seasons.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"
#include "server/land/towns.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

// ---- Opponents

using EnumData::townStatusType;

// The split matters in three places below: how loot is reckoned, whether the protection of
// beginners applies, and whether the loser really gives up goods and the town.
bool IsNation(const Holder& opponent) { return opponent.uid < World::firstPlayer; }  // the computer's

// The opponent's town whose defenders are met: the one that is attacked, or his capital when it isn't his.
int DefendedTown(Holder& opponent, int townId) {
    const auto key = static_cast<Key>(townId);
    // In both, 0 stands for nothing found yet. Take an opponent who holds towns 12, 15 and his
    // capital 20: an attack on 15 meets the defenders of 15, an attack on 30 those of 20. Without
    // a capital the first of his own towns in the records is taken, and 0 comes back when he has
    // none, which Loot tests for.
    Key capital = 0, first = 0;
    for (const auto& [id, town] : opponent["towns"]) {
        // A lost town keeps its record with another owner, since Lose only sets the owner to 0, so
        // a record alone doesn't prove that he holds it.
        if (!IsOwn(opponent, &town)) continue;
        if (id == key) return townId;
        if (first == 0) first = id;
        if (JsonObject(town).Get("is_capital", "") == "Y") capital = id;
    }
    return static_cast<int>(capital != 0 ? capital : first);
}

// What can be taken with the whole town. Only castles have stores.
int Loot(const World& world, int townId, Holder& opponent, GoodsType type) {
    // The row is used without a test, so whoever calls this must know that the town exists;
    // TownToAttack and MatchUpsOf check it first.
    const Town& town = *Rows<Town>()[townId];
    if (town.type != 0) return 0;
    // A nation has no stores to look into, so its loot is a share of all its goods that shrinks
    // with the town's grade. With 10000 silver and grade 1 that is 10000 * 4 / 50 = 800. The
    // multiplication comes first, because 4 / 50 alone would be 0 in whole numbers.
    if (IsNation(opponent)) return static_cast<int>(GoodsOf(opponent, type) * (5 - town.grade) / 50);
    const int defended = DefendedTown(opponent, townId);
    return defended == 0 ? 0 : LootIn(world, opponent, defended, type);
}

// The bonus of the player's lord for the loot, in percent.
int PlunderBonus(Holder& player, int townId, GoodsType type) {
    using enum EnumData::LeaderEffectType;
    // The lord's effect is asked for with two ranges, all states and the state of this town, and
    // with two kinds, the one for plunder of both goods and the one for this type.
    const int places[] = {ToInt(EnumData::LeaderEffectRange::AllState), Rows<Town>()[townId]->state};
    return EffectOfLord(player).In(
        {PlunderAllAdd, type == GoodsType::Food ? PlunderFoodAdd : PlunderSilverAdd}, places);
}

// The player has this long to look at a town and to attack it, and as long again for the battle. The world's
// speed doesn't shorten it: the player thinks no faster.
const TimeSpan siegeTime = TimeSpan::FromMinutes(30);

// The amounts told here are those of a complete victory and leave out the lord's bonus. EndBattle
// reckons them again from what the opponent has by then, so they can differ from what the player
// finally gets.
json::object MatchUpOf(const World& world, int townId, Holder& opponent, TimeSpan left) {
    return {{"townId", townId},
            {"opponentId", std::to_string(opponent.uid)},
            {"townState", ToInt(townStatusType::reconnoitering)},
            {"virtual", IsNation(opponent)},
            {"plunderFood", Loot(world, townId, opponent, GoodsType::Food)},
            {"plunderSilver", Loot(world, townId, opponent, GoodsType::Silver)},
            {"remainSec", static_cast<int>(left.totalSeconds())}};
}
// The search must name an opponent already, by PickOpponent or by the caller. Each call sets the
// deadline anew, also when the opponent has stayed the same.
void TellMatchUp(Call& call, int townId, json::object& search) {
    search["until"] = DateOf(call.world.Now() + siegeTime);
    Holder& opponent = call.world.Of(IdOf(search, "opponent"));
    call.myData["matchUp"] = MatchUpOf(call.world, townId, opponent, siegeTime);
}

bool IsProtected(const World& world, Holder& opponent) {
    // A holder without this date counts as unprotected, and a date equal to now has already run
    // out. EndBattle relies on the latter when it ends the winner's own protection by writing the
    // present time.
    return JsonObject(opponent.user()).Get("protect_limit_time", DateTime::MinValue) > world.Now();
}
int CountTowns(Holder& player) {
    return static_cast<int>(std::ranges::count_if(
        player["towns"], [&](const auto& town) { return IsOwn(player, &town.second); }));
}
bool IsBeginner(Holder& holder) {
    // Nations are exempt whatever the level of their lord and the number of their towns; otherwise
    // small ones could drop out of the search.
    return !IsNation(holder) && Util::IsAlwaysProtected(LordLevel(holder), CountTowns(holder));
}
// Players without a town wouldn't stand on the map.
bool CanBeAttacked(const World& world, Holder& holder) {
    return CountTowns(holder) > 0 && !IsProtected(world, holder) && !IsBeginner(holder);
}

// Finds the opponent whose lord is nearest in rank and who hasn't been offered yet. Once everybody has been,
// the search begins anew.
void PickOpponent(Call& call, json::object& search) {
    // A new search has no list yet: the lookup then makes an empty member, which is turned into an
    // array here. The list belongs to one search, so an opponent seen for one town can still be
    // offered for another.
    json::value& told = search["seen"];
    json::array& seen = told.is_array() ? told.get_array() : told.emplace_array();
    // The player can have met the last one by another way than this search.
    const json::value last = IdOf(search, "opponent");
    if (last != 0 && std::ranges::count(seen, last) == 0) seen.push_back(last);
    const int level = LordLevel(call.player);
    // A round goes through all holders. When it finds nobody, the list of those seen is cut and
    // another round follows, so the loop ends either with an opponent or with the refusal below.
    for (;;) {
        Key nearest = 0;
        int least = std::numeric_limits<int>::max();
        for (auto& [uid, holder] : call.world.holders()) {
            const int distance = std::abs(LordLevel(holder) - level);
            // On equal distance the one met first stays: for a lord of level 20, opponents of
            // level 17, 22 and 18 in this order give the one of level 22. The cheap comparisons
            // stand before CanBeAttacked, which has to count towns.
            if (distance >= least || uid == 0 || uid == call.player.uid ||
                !CanBeAttacked(call.world, holder) || std::ranges::count(seen, json::value(uid)) > 0)
                continue;
            least = distance;
            nearest = uid;
        }
        if (nearest != 0) {
            // This must precede the line below: adding a member to the object can move its values,
            // and the reference to the list would then point nowhere.
            seen.push_back(nearest);
            search["opponent"] = nearest;
            return;
        }
        // An empty list means that nobody was left out for having been seen, so there is really
        // nobody to attack. Without this test the loop wouldn't end.
        Require(!seen.empty(), "no opponent");
        // The latest opponent stays on the list at first, so that he isn't offered twice in a row.
        // With [4, 9, 7] it becomes [7]; if 7 is the only one left to attack, the next round fails
        // too, the list becomes empty and the third round finds him.
        seen.erase(seen.begin(), seen.size() > 1 ? seen.end() - 1 : seen.end());
    }
}

int TownToAttack(Call& call) {
    const int townId = call.arguments.Get("townId", 0);
    const json::object& town = call.player["towns"][static_cast<Key>(townId)];
    Require(Rows<Town>()[townId] && !IsOwn(call.player, &town), "your own town");
    const Worldmap* const place = Rows<Worldmap>()[townId];
    // One linked place in the player's hands is enough. A town without a row on the map counts as
    // not adjacent.
    const bool isNear = place && std::ranges::any_of(place->link, [&](int id) {
                            return IsOwn(call.player, call.player["towns"].Find(static_cast<Key>(id)));
                        });
    Require(isNear, "not adjacent");
    return townId;
}

void FindOpponent(Call& call) {
    const int townId = TownToAttack(call);
    json::object& search = call.player["_searches"].ChangeOrAdd(static_cast<Key>(townId));
    // Looking at the same town again brings the same opponent, as long as he can still be
    // attacked; only "renew" passes him over. PickOpponent then still finds him in the search and
    // puts him on the list of those seen.
    Holder* const kept =
        call.arguments.Get("renew", false) ? nullptr : call.world.Find(IdOf(search, "opponent"));
    if (!kept || !CanBeAttacked(call.world, *kept)) PickOpponent(call, search);
    TellMatchUp(call, townId, search);
}
// The opponent whom the player has found for this town, or who has taken it from him.
void GetOpponent(Call& call) {
    const int townId = TownToAttack(call);
    const auto uid = call.arguments.Get("targetUserId", Key{0});
    Holder* const opponent = call.world.Find(uid);
    json::object& search = call.player["_searches"].ChangeOrAdd(static_cast<Key>(townId));
    // This has to be known before the search is changed below, since both the permission and the
    // choice between refusing and replacing depend on who was stored until now.
    const bool isFound = uid != 0 && IdOf(search, "opponent") == uid;
    // The id comes from the request, so it counts only for an opponent whom the search has offered
    // for this town or who has taken the town from the player. Others can't be picked by naming
    // them.
    Require(opponent && uid != 0 && uid != call.player.uid &&
                (isFound || HasTaken(*opponent, call.player, townId)),
            "no such player");
    if (CanBeAttacked(call.world, *opponent)) {
        search["opponent"] = uid;
    } else {  // others have beaten him meanwhile
        // Whoever wants a town back from a certain player gets a refusal while that player is
        // protected, not a stranger in his place. Only an opponent that came from the search is
        // replaced by the next one.
        Require(isFound, "protected");
        PickOpponent(call, search);
    }
    TellMatchUp(call, townId, search);
}
void FindShamBattleOpponent(Call& call) {
    const int townId = call.arguments.Get("townId", 0);
    Require(IsOwn(call.player, call.player["towns"].Find(static_cast<Key>(townId))), "not your town");
    Require(Rows<Town>()[townId] != nullptr, "not your town");
    // Practice keeps its searches apart from those for sieges, so that it neither replaces the
    // opponent of a siege nor shows up among the match-ups. It starts from a town of the player's
    // own and picks a new opponent at each request.
    json::object& search = call.player["_shamSearches"].ChangeOrAdd(static_cast<Key>(townId));
    PickOpponent(call, search);
    TellMatchUp(call, townId, search);
}
void RemoveMatchUp(Call& call) {
    call.player["_searches"].Remove(static_cast<Key>(call.arguments.Get("townId", 0)));
}

}  // namespace

json::array MatchUpsOf(World& world, Holder& player) {
    json::array matchUps;
    for (const auto& [townId, search] : player["_searches"]) {
        const TimeSpan left = JsonObject(search).Get("until", DateTime::MinValue) - world.Now();
        Holder* const opponent = world.Find(IdOf(search, "opponent"));
        // Searches stay in the records after their time, so the ones that no longer hold are left
        // out here: those that have run out or have no deadline, whose opponent is gone, or whose
        // town has become the player's own.
        if (left > TimeSpan() && opponent && Rows<Town>()[static_cast<int>(townId)] &&
            !IsOwn(player, player["towns"].Find(townId)))
            matchUps.push_back(MatchUpOf(world, static_cast<int>(townId), *opponent, left));
    }
    return matchUps;
}

// True tells the caller to stop: the town belongs to somebody else by now, and the reply says so
// in place of a refusal, so that the client can show the loss.
bool TellFallen(Call& call, int townId) {
    const json::object& town = call.player["towns"][static_cast<Key>(townId)];
    Require(Rows<Town>()[townId], "not your town");
    if (IsOwn(call.player, &town)) return false;
    call.reply["townInvaded"] = true;
    call.reply["matchUp"] = {
        {"townId", townId}, {"townState", ToInt(townStatusType::fallen)}, {"remainSec", 0}};
    return true;
}

json::object ShownData(Holder& player) {
    // The parts that others may see are named one by one, so a new kind of record stays hidden
    // until it is added here. Records for the server's own use, such as "_searches" and "_battle",
    // aren't among them.
    json::object all = player.All(), shown;
    for (const char* const part : {"user", "units", "items", "treasureEnhances", "treasureSockets",
                                   "runeSlots", "unitRelations", "towns", "townDefenseDecks", "soldiers",
                                   "soldierDecks", "techs", "battleFormations", "unitGroups", "pvpDecks"})
        if (const auto found = all.find(part); found != all.end()) shown[part] = found->value();
    shown["auth"] = {{"user_id", std::to_string(player.uid)}, {"nation_name", NationNameOf(player)}};
    return shown;
}

namespace {

void GetOpponentData(Call& call) {
    Holder* const opponent = call.world.Find(call.arguments.Get("opponent_id", std::uint64_t{0}));
    Require(opponent && opponent->uid != 0, "no such player");
    call.packet["opponentData"] = ShownData(*opponent);
}

void ChangeMatchingUser(Call& call) {
    int owned = 0;
    for (const auto& [id, town] : call.player["towns"]) owned += IsOwn(call.player, &town);
    // The price depends on how many towns the player holds now; without a row for that number the
    // change is free. Only the fee is handled here, the searches stay as they are.
    const DigitValue* const prices = Rows<DigitValue>()[owned];
    constexpr int places[] = {ToInt(EnumData::LeaderEffectRange::ChangeOpponent)};
    const int thrift = EffectOfLord(call.player).In({EnumData::LeaderEffectType::CostSilverSub}, places);
    const int cost = prices ? Util::Percent(prices->userChangeSilver, 100 - thrift) : 0;
    if (cost > 0) Pay(call.player, GoodsType::Silver, cost);
    call.reply["cost"] = cost;
}

// ---- The route on which a town is defended

void UpdateTacticType(Call& call) {
    const int townId = call.arguments.Get("townID", 0), type = call.arguments.Get("tacticType", 0);
    Require(type >= 0 && type <= 2, "no such way");
    // This stands before the change, because a town can fall while its page is open and the route
    // would then be written for a town that is no longer his.
    if (TellFallen(call, townId)) return;
    call.player["towns"].Change(static_cast<Key>(townId))["tactic_type"] = type;
}

// ---- The battle, which can be ended once

void StartBattle(Call& call) {
    const int townId = call.arguments.Get("townID", 0);
    Require(call.player["_searches"].Find(static_cast<Key>(townId)), "no opponent");
    json::object& search = call.player["_searches"].Change(static_cast<Key>(townId));
    // A battle that goes on leaves here, before the deadline is renewed and the day's count
    // raised, so that it isn't counted as a second one.
    if (IsContinued(call, "siege", townId, "opponent", NumberOf(search, "opponent"))) return;
    const DateTime until = JsonObject(search).Get("until", DateTime::MinValue);
    // The limit concerns only a request that continues a battle. An opponent found at 12:00 has
    // the deadline 12:30, and half an hour more is granted for the battle, so the request is taken
    // until just before 13:00.
    Require(!call.arguments.Get("continued", false) || until + siegeTime > call.world.Now(), "too late");
    // The deadline is moved before the match-ups are told, since MatchUpsOf leaves out those whose
    // time is over and reckons the remaining seconds from it.
    search["until"] = DateOf(call.world.Now() + siegeTime);
    call.myData["matchUps"] = {{"upserted", MatchUpsOf(call.world, call.player)}};
    BeginBattle(call, "siege", townId);
    // EndBattle and LoseLeftBattle take the opponent from here, so a later search for the same
    // town or another id in the request can't change who was fought.
    call.player["_battle"].ChangeOrAdd(1)["opponent"] = NumberOf(search, "opponent");
    json::object& user = call.player.ChangeUser();
    const DateTime now = call.world.Now();
    // Whole days are compared, and this must happen before the date is overwritten below. After 5
    // battles yesterday the count starts again at 1; after 5 today it becomes 6.
    const bool isFirst =
        JsonObject(user).Get("multi_play_update_date", DateTime::MinValue).date() < now.date();
    user["multi_play_daily_cnt"] = isFirst ? 1 : NumberOf(user, "multi_play_daily_cnt") + 1;
    user["multi_play_update_date"] = DateOf(now);
}

}  // namespace

void Lose(Holder& player, int townId) {
    const json::object* const town = player["towns"].Find(static_cast<Key>(townId));
    // The capital can't be lost, so a player keeps at least that town. A town that he doesn't hold
    // is left alone too.
    if (!IsOwn(player, town) || JsonObject(*town).Get("is_capital", "") == "Y") return;
    json::object& lost = player["towns"].Change(static_cast<Key>(townId));
    SetAll(lost, {"owner", "mayor_unit"}, 0);
    // The keys are gathered first, because removing a deck while the loop goes through the same
    // records would upset the loop.
    std::vector<Key> defenders;
    for (const auto& [key, defender] : player["townDefenseDecks"])
        if (NumberOf(defender, "town_id") == townId) defenders.push_back(key);
    for (const Key key : defenders) player["townDefenseDecks"].Remove(key);
}

void Conquer(Call& call, int townId, int mayor) {
    const DateTime now = call.world.Now();
    json::object& town = call.player["towns"].Change(static_cast<Key>(townId));
    town["owner"] = call.player.uid;
    // Harvests count from the conquest; with older dates the new owner could reap for a time when
    // the town wasn't his.
    SetAll(town, {"food_harvest_date", "silver_harvest_date"}, DateOf(now));
    town["mayor_unit"] = 0;
    if (call.player["_searches"].Find(static_cast<Key>(townId))) {
        call.player["_searches"].Remove(static_cast<Key>(townId));
        // Without its end the match-up would keep the player out of his new town.
        call.myData["matchUps"] = {
            {"upserted", json::array{{{"townId", townId}, {"townState", 0}, {"remainSec", 0}}}}};
    }
    NoteConquests(call.player);
    if (Rows<Town>()[townId]->type != 0) return;
    call.player["_conquests"].ChangeOrAdd(static_cast<Key>(townId))["date"] = DateOf(now);
    // A hero can become mayor only if the player has him, he governs no other town and he isn't
    // the king. The town's own mayor was cleared above, so a former entry here doesn't stand in
    // the way.
    const bool isFree = mayor != 0 && call.player["units"].First("unit_id", mayor) &&
                        !call.player["towns"].First("mayor_unit", mayor) &&
                        NumberOf(call.player.user(), "king_unit") != mayor;
    if (!isFree) return;
    // A mayor doesn't stay among the defenders, whose decks are kept under the hero's id.
    if (call.player["townDefenseDecks"].Find(static_cast<Key>(mayor)))
        call.player["townDefenseDecks"].Remove(static_cast<Key>(mayor));
    call.player["towns"].Change(static_cast<Key>(townId))["mayor_unit"] = mayor;
}

namespace {

// What the towns' page promises to whoever wins there.
json::object GiveSpoils(Call& call, int townId) {
    json::object given;
    const Town& town = *Rows<Town>()[townId];
    if (town.type != 0) return given;
    // Up to two rewards belong to a castle; an id of 0 marks a place without one. What was given
    // is gathered for the reply.
    for (const auto& [type, id] : {std::pair(town.type0, town.reward0), {town.type1, town.reward1}})
        if (id != 0) GiveReward(call, EnumData::RewardType{type}, id, given);
    return given;
}

// Whole tens of levels count: an opponent of level 37 is worth 2 + 3 = 5.
int HonorFor(Holder& opponent) { return 2 + LordLevel(opponent) / 10; }

// Who holds the town against an attack hears of it and gets the honour, however the attack has ended.
void LoseLeftBattle(World& world, Holder& player) {
    const json::object& battle = player["_battle"][1];
    Holder* const opponent = world.Find(IdOf(battle, "opponent"));
    if (opponent && opponent->uid != 0)
        Remember(world, {Number(battle, "siege"), player, *opponent, false}, HonorFor(*opponent));
}

void EndBattle(Call& call) {
    const int townId = call.arguments.Get("townId", 0);
    // The opponent is looked up before the battle is closed, so that a refusal here leaves it open
    // and the player can still end it.
    const auto opponentId = NumberOf(call.player["_battle"].ChangeOrAdd(1), "opponent");
    Holder* const opponent = call.world.Find(static_cast<Key>(opponentId));
    Require(opponent && opponent->uid != 0, "no such player");
    CloseBattle(call, "siege", townId);
    call.reply["sealRewardItems"] = json::object();
    // For an opponent of level 30 this makes 5 honour, 40 fame and 180 experience.
    const int level = LordLevel(*opponent), honor = HonorFor(*opponent), fame = 10 + level,
              exp = 60 + 4 * level;
    TownBattle battle{townId, call.player, *opponent, call.arguments.Get("isWin", false)};
    if (!battle.isWin) return Remember(call.world, battle, honor);

    // Others may have beaten the same player since he was found: nobody loses twice in a short time, and
    // beginners lose nothing.
    const bool isSpared = !CanBeAttacked(call.world, *opponent);
    const int taken = isSpared ? 0 : std::clamp(call.arguments.Get("occupationPct", 0), 0, 100);
    for (const auto& [type, member] :
         {std::pair(GoodsType::Silver, "addSilver"), {GoodsType::Food, "addFood"}}) {
        // The bonus is the winner's alone. From a loot of 1000 with 60 percent taken, the opponent
        // loses 600; with a bonus of 15 percent the winner gains 690. The history also keeps the
        // 600.
        const int amount = Loot(call.world, townId, *opponent, type) * taken / 100;
        const int gained = amount + amount * PlunderBonus(call.player, townId, type) / 100;
        if (gained > 0) Give(call.player, type, gained);
        if (amount > 0 && !IsNation(*opponent))
            TakeFromStore(call.world, *opponent, DefendedTown(*opponent, townId), type, amount);
        call.reply[member] = gained;
        (type == GoodsType::Food ? battle.food : battle.silver) = amount;
    }
    Remember(call.world, battle, honor);
    Give(call.player, GoodsType::Stamp, honor);
    Give(call.player, GoodsType::Fame, fame);
    GiveUserExp(call.player, exp);
    call.reply["addHonor"] = honor;
    call.reply["addFame"] = fame;
    json::object spoils = GiveSpoils(call, townId);
    GiveProvisions(call, spoils);
    TellVictory(call, exp, std::move(spoils));
    // Whoever attacks and wins gives up his own protection at once.
    call.player.ChangeUser()["protect_limit_time"] = DateOf(call.world.Now());
    // The computer's nations lose nothing: players can always find more of their towns.
    if (!IsNation(*opponent) && !isSpared) {
        // The goods have been taken by now, as they must be: DefendedTown would point to another
        // store once this town is lost.
        Lose(*opponent, townId);
        const TimeSpan rest = TimeSpan::FromHours(8);
        opponent->ChangeUser()["protect_limit_time"] = DateOf(call.world.Now() + call.world.Shorten(rest));
    }
    // The winner gets the town even if the opponent was spared. Each holder has his own records of
    // the towns, so one can win a town without the other losing it.
    Conquer(call, townId, call.arguments.Get("unitId", 0));
}

// Other clients name the town only when the battle begins.
void CheckMarch(Call& call, int) {
    const auto townId = call.arguments.Get("townID", Key{0});
    Require(townId == 0 || call.player["_searches"].Find(townId), "invalid instance");
}

const BattleKind siege({.kind = "siege",
                        .mode = EnumData::BattleMode::Siege,
                        .check = CheckMarch,
                        .minutes = Util::minutesOfSavedSiege,
                        .lose = LoseLeftBattle,
                        .title = "공성전"});

// Sends a taunt to the beaten opponent: one of those that the game offers.
void Provoke(Call& call) {
    Holder* const opponent = call.world.Find(call.arguments.Get("opponentID", Key{0}));
    const AutoText* const text =
        Rows<AutoText>()[text::Parse<int>(call.arguments.Get("provokeMsg", "")).value_or(0)];
    Require(opponent && opponent->uid != 0, "no such player");
    Require(text && text->type == 0, "no such message");
    // A taunt to a nation is accepted and goes nowhere, so the client sees no error.
    if (opponent->uid >= World::firstPlayer)
        Taunt(*opponent, call.player, call.arguments.Get("townID", 0), text->id);
}

// ---- Practice against others' castles: score, places, and a reward for each week

constexpr int shamRanking = ClientConst::RANK_SHAM;

// The reward is for the week that has ended; then all counts begin anew.
void TellShamInfos(Call& call) {
    const std::int64_t week = WeekOfRanking(call.world, shamRanking);
    json::object& note = call.player["_sham"].ChangeOrAdd(1);
    // The member is looked for first, so that a new note isn't taken for one of this week. Within
    // the same week nothing below runs, so the reward comes once however often this is asked.
    if (note.contains("week") && NumberOf(note, "week") == week) return;
    // Must come before the new week is noted and the points are cleared, since both go into the
    // reckoning.
    note["before"] = ShamPointsOf(call.world, call.player, true);
    note["week"] = week;
    json::object& user = call.player.ChangeUser();
    // The highest tier within reach counts, in whatever order the rows stand: with tiers from 0,
    // 100 and 500, a score of 320 gets the one from 100.
    const RankingReward* best = nullptr;
    for (const RankingReward& tier : Rows<RankingReward>())
        if (tier.rankingsID == shamRanking && tier.minVal <= NumberOf(user, "shamPoint") &&
            (!best || tier.minVal > best->minVal))
            best = &tier;
    if (best && NumberOf(user, "shamPoint") > 0) {
        if (NumberOf(user, "shamReward") == 0)
            user["shamReward"] = best->reward0;
        else
            call.player["_shamRewards"].Add({{"reward", best->reward0}});  // waits for the one before
    }
    SetAll(user, {"shamPoint", "shamWin", "shamLose"}, 0);
}
void RequestShamReward(Call& call) {
    const auto id = Number(call.player.user(), "shamReward");
    call.reply["rewardID"] = id;
    if (id == 0) return;
    json::object rewards;
    GiveReward(call, EnumData::RewardType::Normal, id, rewards);
    ServerRecords& waiting = call.player["_shamRewards"];
    // The next reward moves up when one is fetched. With 7 ready and 8 and 9 waiting, 7 is given,
    // 8 becomes ready and 9 waits on.
    int next = 0;
    if (waiting.size() > 0) {
        const Key first = waiting.begin()->first;
        next = Number(waiting[first], "reward");
        waiting.Remove(first);
    }
    call.player.ChangeUser()["shamReward"] = next;
}

void StartShamBattle(Call& call) {
    const int townId = call.arguments.Get("townID", 0);
    Require(IsOwn(call.player, call.player["towns"].Find(static_cast<Key>(townId))), "not your town");
    BeginBattle(call, "sham", townId);
}

}  // namespace

std::int64_t ShamPointsOf(const World& world, Holder& player) { return ShamPointsOf(world, player, false); }
std::int64_t ShamPointsOf(const World& world, Holder& player, bool isBefore) {
    const json::object* const note = player["_sham"].Find(1);
    const std::int64_t week = WeekOfRanking(world, shamRanking) - (isBefore ? 1 : 0);
    // A player without a note has not taken part yet and counts as 0 in the ranking.
    return note ? PointsIn(week, *note, NumberOf(player.user(), "shamPoint")) : 0;
}

namespace {

int ShamPlace(Call& call) {
    const std::int64_t own = ShamPointsOf(call.world, call.player);
    // Equal scores share a place: 300, 200, 200 and 100 give the places 1, 2, 2 and 4.
    return 1 + static_cast<int>(std::ranges::count_if(call.world.holders(), [&](auto& each) {
               return each.first != 0 && ShamPointsOf(call.world, each.second) > own;
           }));
}
void EndShamBattle(Call& call) {
    const int townId = call.arguments.Get("townId", 0);
    CloseBattle(call, "sham", townId);
    // It has to run before the points are added; otherwise the new ones would count for the old
    // week and be cleared with it.
    TellShamInfos(call);  // a new week may have begun since the last time
    const bool isWin = call.arguments.Get("isWin", false);
    // A score lies between 0 and 200: a victory with 60 percent occupied brings 160, a defeat with
    // the same 60.
    const int points = (isWin ? 100 : 0) + std::clamp(call.arguments.Get("occupationPct", 0), 0, 100);
    const int before = ShamPlace(call);
    json::object& user = call.player.ChangeUser();
    user["shamPoint"] = NumberOf(user, "shamPoint") + points;
    const char* const outcome = isWin ? "shamWin" : "shamLose";
    user[outcome] = NumberOf(user, outcome) + 1;
    json::object& rest = call.player["shamInfos"].ChangeOrAdd(static_cast<Key>(townId));
    rest["townId"] = townId;
    rest["opponentId"] = call.arguments.Get("opponentId", Key{0});
    rest["lastBattle"] = DateOf(call.world.Now());
    // The faster the world, the larger the part that is taken off: 0 at speed 1, 75 at speed 4.
    rest["timeBonus"] = static_cast<int>(100 - 100 / call.world.speed);
    // The holder with id 0 isn't a player and is left out, as in ShamPlace. At least 1 remains,
    // because the number divides below.
    const int place = ShamPlace(call),
              players = std::max(static_cast<int>(call.world.holders().size()) - 1, 1);
    call.reply["occupationPoint"] = points;
    call.reply["rank"] = place;
    // Positive when the player has climbed: from place 12 to 9 makes 3. The next member is in
    // thousandths of a percent, so place 3 of 40 gives 7500.
    call.reply["rankDiff"] = before - place;
    call.reply["rankPct"] = place * 100'000 / players;
    call.reply["sealRewardItems"] = isWin ? GiveSpoils(call, townId) : json::object();
}

const Serves sieges({{"/strategy/findOpponent", FindOpponent},
                     {"/strategy/getOpponent", GetOpponent},
                     {"/strategy/findShamBattleOpponent", FindShamBattleOpponent},
                     {"/strategy/removeMatchUp", RemoveMatchUp},
                     {"/user/getOpponentData", GetOpponentData},
                     {"/goods/ChangeMatchingUser", ChangeMatchingUser},
                     {"/town/updateTacticType", UpdateTacticType},
                     {"/battle/multiBattleStart", StartBattle},
                     {"/battle/multiBattleEnd", EndBattle},
                     {"/history/provokeWithMessage", Provoke},
                     {"/sham/requestShamInfos", TellShamInfos},
                     {"/sham/requestReward", RequestShamReward},
                     {"/sham/shamBattleStart", StartShamBattle},
                     {"/sham/shamBattleEnd", EndShamBattle}});

}  // namespace
