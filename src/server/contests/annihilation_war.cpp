// The annihilation war on the local game server: the opponents are computer players and all players who have
// stored a deck.
#include "core/client_const.h"
#include "data/tables/battle_formations.h"
#include "data/tables/competitions.h"
#include "data/tables/rankings.h"
#include "data/war_score.h"
#include "data/war_tickets.h"
#include "server/contests/seasons.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"
#include "server/land/towns.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

// Both are prices in gold: ticketFee for a refill of tickets in ChargeTicket, refreshGold for a
// search without a ticket in FindOpponents.
constexpr int ticketFee = 100, refreshGold = 50;

// The first row of the table is the war for everyone. An empty table is refused before its first
// row is read.
std::int64_t WarOfWeek() {
    Require(Rows<AnnihilationWar>().begin() != Rows<AnnihilationWar>().end(), "disabled");
    return Rows<AnnihilationWar>().begin()->id;
}
// Looks for the season by its limit_day and returns the stored record for changes, or null. Unlike
// SeasonOf it adds nothing, so it also suits seasons that are over.
json::object* SeasonAt(Holder& player, const std::string& season) {
    for (const auto& [key, info] : player[annihilationSeasons])
        if (JsonObject(info).Get("limit_day", "") == season) return &player[annihilationSeasons].Change(key);
    return nullptr;
}
// The player's record of this season.
json::object& SeasonOf(Call& call) {
    // The first call in a season adds the record and sets the season's battle counts to 0; later
    // calls find the record. Handlers can therefore call this without asking whether the player
    // has been here before.
    const std::string season = SeasonNow(call.world);
    if (json::object* const known = SeasonAt(call.player, season)) return *known;
    // Clients take an empty list for no news, so the records stay, without battles.
    for (const char* const part : {"pvpStatSeason", "pvpStatSeasonBattlemap"})
        for (const auto& [key, stat] : call.player[part])
            SetAll(call.player[part].Change(key), {"attack_win", "attack_lose"}, 0);
    // The fields battles and reward_recieved aren't among these: Count and ProvideReward write
    // them later.
    return call.player[annihilationSeasons].Add({{"limit_day", season},
                                                 {"league_id", LeagueOf(call.player)},
                                                 {"point", firstPoints},
                                                 {"max_point", firstPoints},
                                                 {"streak_win_cnt", 0}});
}

// Players take part once they have stored a deck.
bool CanBeFought(Holder& holder) {
    // Uids below World::firstPlayer belong to computer players, who need no stored deck. Both
    // kinds need heroes, since FindOpponents reads the first one of each opponent without asking.
    const bool isNpc = holder.uid < World::firstPlayer;
    return holder.uid != 0 && holder["units"].size() > 0 && (isNpc || holder["pvpDecks"].First("war_id", 0));
}
// A player who hasn't come this season has the points with which it begins.
SeasonStanding StandingNow(World& world, Holder& holder) {
    // The fallback gives a standing without adding a record, so looking at other players doesn't
    // change them.
    return StandingOf(world, holder, annihilationSeasons, SeasonNow(world))
        .value_or(SeasonStanding{firstPoints, LeagueOf(holder), holder.uid});
}
SeasonPlace PlaceNow(World& world, Holder& player) {
    return PlaceOf(world, StandingNow(world, player), annihilationSeasons, SeasonNow(world));
}

// ---- The season before

SeasonPlace PlaceThen(World& world, const json::object& season) {
    // Builds the standing from the record of that season, with the league kept there, since the
    // player's league may be another one by now.
    return PlaceOf(world, {Number(season, "point"), Number(season, "league_id"), IdOf(season, "user_id")},
                   annihilationSeasons, JsonObject(season).Get("limit_day", ""));
}
// Refers to the player's stored record and doesn't copy it, so use it within the same call and
// before that record could go. Both tier and reward can be null and have to be checked.
struct SeasonEnd {
    const json::object& info;
    int place;  // from 0
    const Tier* tier;
    const RankingReward* reward;
};
// The end of the season before this one; none for a player who didn't take part, or has got the rewards.
std::optional<SeasonEnd> UnrewardedSeason(Call& call) {
    // Comes first, since it may add a record to the collection into which the pointer below leads.
    // The new season's record also carries the mark that the rewards of the one before were taken.
    const json::object& season = SeasonOf(call);
    const json::object* const before = SeasonBefore(call.world, call.player, annihilationSeasons);
    // A season without a battle earns nothing, even if the player looked in and so has a record.
    if (!before || NumberOf(season, "reward_recieved") > 0 || NumberOf(*before, "battles") < 1)
        return std::nullopt;
    const auto [place, participants] = PlaceThen(call.world, *before);
    const int league = Number(*before, "league_id");
    const auto rewards =
        Rows<RankingReward>().Where([league](const RankingReward& row) { return row.leagueId == league; });
    // The place counts from 0 but the reward ranges are asked with a rank from 1, hence the 1
    // added: the best player has place 0 and rank 1.
    return SeasonEnd{
        *before, place,
        Util::GetLeagueTierByPoint(league, EnumData::TierType::Annihilation, Number(*before, "point")),
        Util::GetSeasonRankReward(rewards, true, place + 1, participants)};
}
void TellSeasonBefore(Call& call) {
    const auto ended = UnrewardedSeason(call);
    // The client hears of the season before just when both rewards exist, which is also what
    // ProvideReward requires.
    if (!ended || !ended->tier || !ended->reward) return;
    const Tier& tier = *ended->tier;
    const RankingReward& reward = *ended->reward;
    call.packet["prevSeasonRank"] = ended->place;
    call.packet["prevSeasonPvpInfo"] = ended->info;
    call.packet["rewardByTier"] = {{"id", tier.id},
                                   {"name", std::string(tier.name)},
                                   {"type", tier.type},
                                   {"leagueId", tier.leagueId},
                                   {"minPoint", tier.minPoint},
                                   {"maxPoint", tier.maxPoint},
                                   {"reward0", tier.reward0},
                                   {"type0", tier.type0}};
    call.packet["rewardByRank"] = {{"id", reward.id},
                                   {"rankRangeType", reward.rankRangeType},
                                   {"leagueId", reward.leagueId},
                                   {"minVal", reward.minVal},
                                   {"maxVal", reward.maxVal},
                                   {"reward0", reward.reward0},
                                   {"type0", reward.type0}};
}
// Checks the claim anew instead of relying on what TellSeasonBefore has sent. Both rewards are
// given together, in separate objects for the client, and there is one mark for the two.
void ProvideReward(Call& call) {
    const auto ended = UnrewardedSeason(call);
    Require(ended && ended->tier && ended->reward, "no reward");
    json::object byTier, byRank;
    GiveReward(call, EnumData::RewardType{ended->tier->type0}, ended->tier->reward0, byTier);
    GiveReward(call, EnumData::RewardType{ended->reward->type0}, ended->reward->reward0, byRank);
    call.packet["providedRewardByTier"] = std::move(byTier);
    call.packet["providedRewardByRank"] = std::move(byRank);
    // UnrewardedSeason finds nothing from here on, so a second request in this season is refused.
    SeasonOf(call)["reward_recieved"] = 1;
}

// Looking at the standing is enough to enter the season: the player's record is added if need be,
// before places are worked out.
void TellStanding(Call& call) {
    SeasonOf(call);
    TellSeasonBefore(call);
    const auto [place, participants] = PlaceNow(call.world, call.player);
    call.packet["rank"] = place;
    call.packet["participantCnt"] = participants;
}

// A ticket takes an hour, shortened as the world demands. At least a minute remains, so the
// interval given to Recharge isn't 0.
int TicketMinutes(const World& world) {
    return std::max(1, static_cast<int>(world.Shorten(TimeSpan::FromHours(1)).totalMinutes()));
}
// Gives the player the tickets that have come back since the last time.
void RechargeTickets(Call& call) {
    // Tickets aren't counted by a timer. The user keeps how many are held and since when the wait
    // runs, and the difference to now is worked out whenever someone asks. Call this before
    // reading the number of tickets, or those that have come back meanwhile are missing.
    json::object& user = call.player.ChangeUser();
    WarTickets tickets{Number(user, "annihilation_ticket"), IdOf(user, "anni_ticket_charged_time")};
    const double now = (call.world.Now() - DateTime::UnixEpoch).totalMilliseconds();
    // All times are in milliseconds since the Unix epoch: 60 minutes become 3,600,000.
    tickets.Recharge(static_cast<std::uint64_t>(now),
                     static_cast<std::uint64_t>(TicketMinutes(call.world)) * 60'000,
                     ClientConst::AWTicket_MaxCount);
    user["annihilation_ticket"] = tickets.held;
    user["anni_ticket_charged_time"] = tickets.since;
}

void GetInfo(Call& call) {
    RechargeTickets(call);  // the wait for the first ticket begins here
    call.reply["warOfWeek"] = WarOfWeek();
    call.reply["endTime"] = DateOf(EndOfWeek(call.world.Now()));
    call.reply["refreshGold"] = refreshGold;
    call.reply["ticketFee"] = ticketFee;
    // The same value as RechargeTickets uses, so the client's countdown and the server agree.
    call.reply["ticketCooltime"] = TicketMinutes(call.world);
}

// ---- Formations

const BattleFormation& FormationIn(Call& call) {
    const BattleFormation* const row = Rows<BattleFormation>()[call.arguments.Get("formation_id", 0)];
    Require(row, "no such formation");
    return *row;
}
// The player's records name their formation by formation_name, not by the id of the table row.
// Null means that the player has no record of it, which for a free formation doesn't mean it can't
// be used.
json::object* RecordOf(Holder& player, std::string_view formation) {
    for (const auto& [key, each] : player["battleFormations"])
        if (JsonObject(each).Get("formation_name", "") == formation)
            return &player["battleFormations"].Change(key);
    return nullptr;
}
void PurchaseFormation(Call& call) {
    const BattleFormation& row = FormationIn(call);
    // Checked before the payment, so nobody pays twice for one formation.
    Require(!RecordOf(call.player, row.name), "already bought");
    Pay(call.player, GoodsType{row.goodType}, row.cost);
    call.player["battleFormations"].Add({{"formation_name", std::string(row.name)}, {"lv", 0}});
}
// Formations that cost nothing become records once they are used.
void SetFormation(Call& call) {
    const std::string name = call.arguments.Get("formation_name", "");
    const BattleFormation* const row = Rows<BattleFormation>().First(&BattleFormation::name, name);
    // Either the formation is free or the player has a record of it from a purchase.
    Require(row && (row->cost == 0 || RecordOf(call.player, name)), "not your formation");
    if (!RecordOf(call.player, name))
        call.player["battleFormations"].Add({{"formation_name", name}, {"lv", 0}});
}
// Raises a formation by one or more levels at once. The research for each level on the way is
// checked first, then the costs of the whole span are paid, and the new level is written last.
void PracticeFormation(Call& call) {
    const BattleFormation& row = FormationIn(call);
    json::object* const formation = RecordOf(call.player, row.name);
    Require(formation, "not your formation");
    const auto levels = PermanentDataUtil::GetBattleFormationFuncs(row.id);
    const int level = Number(*formation, "lv"), target = call.arguments.Get("target_level", 0);
    // The list of levels is indexed by the level itself, from 0, so the highest target is its size
    // less 1. A target at or below the present level is refused.
    Require(target > level && target < static_cast<int>(levels.size()), "invalid level");
    // From level 1 to 3 this checks the entries 2 and 3; the present level isn't checked again.
    for (int i = level + 1; i <= target; ++i) {
        const BattleFormationFunc& needed = *levels[static_cast<std::size_t>(i)];
        Require(ResearchOf(call.player, needed.techId) >= needed.needLv, "not researched");
    }
    for (const auto& [type, amount] : PermanentDataUtil::GetBattleFormationCosts(row.id, level, target))
        Pay(call.player, type, amount);
    (*formation)["lv"] = target;
}

// ---- Decks

void SetUnitGroup(Call& call) {
    json::object& group = call.player["unitGroups"].Change(call.arguments.Get("group_srl", Key{0}));
    // The group keeps its size: LineUp is told as many places as the stored list has.
    group["unit_list"] = LineUp(call, "unit_list", std::ssize(JsonObject(group).Array("unit_list")));
}

// Stores a deck as three linked records: the deck of a war points to a formation and to a group
// with the heroes. UnitsOf and FormationOf follow the same keys to read it.
void SetDeck(Call& call) {
    const std::string name = call.arguments.Get("formation_name", "");
    const BattleFormation* const row =
        Rows<BattleFormation>().First([&](const BattleFormation& each) { return each.name == name; });
    Require(row, "no such formation");
    const json::object* formation = nullptr;
    for (const auto& [key, each] : call.player["battleFormations"])
        if (JsonObject(each).Get("formation_name", "") == name) formation = &each;
    Require(formation || row->cost == 0, "not your formation");
    // A free formation gets its record now, because the deck needs the key of one for
    // formation_srl.
    if (!formation) formation = &call.player["battleFormations"].Add({{"formation_name", name}, {"lv", 0}});
    // A deck for a competition has more heroes, since the opponent bans some.
    const int war = call.arguments.Get("war_id", 0);
    const CompetitionMode* const mode = PermanentDataUtil::GetCompetitionModeByBattleMapId(war);
    // Valid are 0, which is the deck that other players fight, the map of a competition mode, and
    // the id of an annihilation war.
    Require(war == 0 || mode || Rows<AnnihilationWar>()[war], "no such war");
    const json::array units = LineUp(call, "unit_list", mode ? mode->countUnit : row->formationIdx.size());
    // There is one deck for each war, whatever the client takes it for.
    const json::object* const stored = call.player["pvpDecks"].First("war_id", war);
    ServerRecords &decks = call.player["pvpDecks"], &groups = call.player["unitGroups"];
    // A record that exists is changed and not joined by a second one, since readers take the first
    // deck with the war_id.
    json::object& deck = stored ? decks.Change(decks.KeyOf(*stored)) : decks.Add({{"war_id", war}});
    // A new deck has no group yet and gets one; a known deck keeps its group, whose heroes are
    // replaced.
    json::object& group =
        groups.Find(IdOf(deck, "group_srl")) ? groups.Change(IdOf(deck, "group_srl")) : groups.Add({});
    group["unit_list"] = units;
    deck["formation_srl"] = call.player["battleFormations"].KeyOf(*formation);
    deck["group_srl"] = groups.KeyOf(group);
}

// The heroes of a player's stored deck. Computer players send their first heroes, on the first formation.
json::array UnitsOf(Holder& holder) {
    // Limits the list made up for those without a deck. A stored deck is returned as it is.
    constexpr std::size_t most = ClientConst::annihilationWarDeckMaxUnitCount;
    if (const json::object* const deck = holder["pvpDecks"].First("war_id", 0))
        return holder["unitGroups"][IdOf(*deck, "group_srl")].at("unit_list").as_array();
    json::array units;
    // Makes entries of the same form as those of a stored deck, so Describe and CountHeroes
    // needn't tell the two apart.
    for (const auto& [srl, unit] : holder["units"])
        if (units.size() < most)
            units.push_back({{"u", unit.at("unit_id")},
                             {"w", NumberOf(unit, "weapon_tr")},
                             {"a", NumberOf(unit, "armor_tr")},
                             {"k", NumberOf(unit, "kit_tr")},
                             {"h", false},
                             {"idx", 0}});
    return units;
}
// Returns a copy, either of the record to which the deck for war 0 points or of one made up from
// the first table row at level 0. Changing it doesn't change the holder.
json::object FormationOf(Holder& holder) {
    if (const json::object* const deck = holder["pvpDecks"].First("war_id", 0))
        return holder["battleFormations"][IdOf(*deck, "formation_srl")];
    return {{"formation_name", std::string(Rows<BattleFormation>().begin()->name)}, {"lv", 0}};
}

// ---- The deck

void TellStatistics(Call& call) {
    // Counts the heroes twice: in the decks of everyone who can be fought, then in those of the
    // ten players with the most points.
    constexpr std::size_t best = 10;
    std::vector<Holder*> players;
    for (auto& [uid, holder] : call.world.holders())
        if (CanBeFought(holder)) players.push_back(&holder);
    // Sorts by points, highest first. The decks are collected in this order below, so cutting the
    // list leaves those of the best.
    std::ranges::stable_sort(players, std::greater(),
                             [&](Holder* player) { return StandingNow(call.world, *player).points; });
    json::array wars;
    for (const AnnihilationWar& war : Rows<AnnihilationWar>()) wars.push_back(war.id);
    call.packet["PvpWarIDs"] = std::move(wars);
    call.packet["PvpStatisticWarID"] = call.arguments.Get("war_id", 0);
    std::vector<json::array> decks;
    for (Holder* const player : players) decks.push_back(UnitsOf(*player));
    call.packet["PvpStatistics"] = CountHeroes(decks);
    // The smaller number is taken because resize would otherwise fill up with empty decks when
    // there are fewer than ten.
    decks.resize(std::min(decks.size(), best));
    call.packet["PvpTopStatistics"] = CountHeroes(decks);
}

// ---- Opponents

json::object Describe(World& world, Holder& holder) {
    // Starts from the deck and gathers the records it refers to: heroes, their rune pages, and
    // what they wear with its enhancements. A record that can't be found is left out, so the lists
    // needn't be of equal length.
    json::array shown = UnitsOf(holder), units, treasures, enhances, runes;
    for (const json::value& each : shown) {
        const JsonObject unit(each);
        const int id = unit.Get("u", 0);
        if (const json::object* const record = holder["units"].First("unit_id", id)) units.push_back(*record);
        for (const auto& [srl, page] : holder["runeSlots"])
            if (Number(page, "unit_id") == id) runes.push_back(page);
        for (const char* const place : {"w", "a", "k"}) {
            const Key worn = unit.Get(place, Key{0});
            if (const json::object* const item = holder["items"].Find(worn)) treasures.push_back(*item);
            // An enhancement is stored under the same key as the item to which it belongs.
            if (const json::object* const enhance = holder["treasureEnhances"].Find(worn))
                enhances.push_back(*enhance);
        }
    }
    const json::object* const before = SeasonBefore(world, holder, annihilationSeasons);
    const bool isNpc = holder.uid < World::firstPlayer;
    // The first hero found stands for the strength of the whole deck, and without any the level is
    // 1. This has to be read here, since the list of heroes is moved into the reply below.
    const int level = units.empty() ? 1 : LevelOf(units[0].as_object()),
              points = StandingNow(world, holder).points;
    const Tier* const tier = Util::GetTierByPoint(EnumData::TierType::Annihilation, points);
    // The place from 0 becomes a rank from 1. For prevRank, -1 stands for a player without a
    // battle in an earlier season. With a hero of level 20 the mmr is 100 above firstPoints.
    return {{"id", holder.uid},
            {"rank", PlaceNow(world, holder).place + 1},
            {"prevRank", before && NumberOf(*before, "battles") > 0 ? PlaceThen(world, *before).place : -1},
            {"tier", tier ? tier->tier : 1},
            {"point", points},
            {"mmr", firstPoints + 5 * level},
            {"isNPC", isNpc},
            {"nation_name", NationNameOf(holder)},
            {"formation_name", JsonObject(FormationOf(holder)).Get("formation_name", "")},
            {"units", std::move(units)},
            {"items", std::move(treasures)},
            {"treasureEnhances", std::move(enhances)},
            {"runeSlots", std::move(runes)},
            {"unit_list", std::move(shown)}};
}

// Offers the three opponents who are nearest in strength; others than before when there are enough.
void FindOpponents(Call& call) {
    constexpr std::size_t most = 3;
    // A search costs either a ticket or gold, as the client asks. Tickets that have come back are
    // added first, so that a player whose wait is over isn't refused.
    if (call.arguments.Get("ticket", 0) > 0) {
        RechargeTickets(call);
        Require(GoodsOf(call.player, GoodsType::AnnihilationTicket) > 0, "no tickets");
        Pay(call.player, GoodsType::AnnihilationTicket, 1);
    } else {
        Pay(call.player, GoodsType::Gold, refreshGold);
    }
    // The client tells whom it showed last; they are put behind the others, not left out.
    const auto before = EachIn(call.arguments, "prevOpponents");
    std::vector<Holder*> others;
    for (auto& [uid, holder] : call.world.holders())
        if (uid != call.player.uid && CanBeFought(holder)) others.push_back(&holder);
    // Strength is the level of the first hero, for the player as for the opponents.
    const int own = LevelOf(call.player["units"].begin()->second);
    // Pairs are compared by their first part, and false comes before true. For a player of level
    // 30, a new opponent of level 50 gives (false, 20) and goes before one seen last with level
    // 30, who gives (true, 0). Those seen last return when fewer than three others are left.
    std::ranges::stable_sort(others, {}, [&](Holder* other) {
        return std::pair(before.contains(other->uid),
                         std::abs(LevelOf((*other)["units"].begin()->second) - own));
    });
    Require(!others.empty(), "cannotFindOpponent");
    json::array opponents, offered;
    for (std::size_t i = 0; i < std::min(most, others.size()); ++i) {
        opponents.push_back(Describe(call.world, *others[i]));
        offered.push_back(others[i]->uid);
    }
    // Start accepts just the opponents noted here, so the next search replaces the offer of this
    // one.
    call.player["_annihilation"].ChangeOrAdd(1)["offered"] = std::move(offered);
    call.reply["mmr"] = firstPoints + 5 * own;
    call.reply["selectedWarId"] = WarOfWeek();
    call.reply["opponents"] = std::move(opponents);
}
void ChargeTicket(Call& call) {
    RechargeTickets(call);
    const int held = GoodsOf(call.player, GoodsType::AnnihilationTicket);
    // Full tickets are answered with an error in the reply instead of a refusal, and before any
    // gold is taken.
    if (held >= ClientConst::AWTicket_MaxCount) {
        call.reply["requestError"] = {{"errorType", "ticket exceed"}};
        return;
    }
    Pay(call.player, GoodsType::Gold, ticketFee);
    // Asks for the full maximum on top of what is held, not for the difference.
    Give(call.player, GoodsType::AnnihilationTicket, ClientConst::AWTicket_MaxCount);
    call.reply["costType"] = ToInt(GoodsType::Gold);
    call.reply["cost"] = ticketFee;
    call.reply["addAnnihilationTickets"] = ClientConst::AWTicket_MaxCount;
}

// Tells what others may know of an opponent, with the deck as records.
void GetNpcOpponent(Call& call) {
    // A missing id reads as 0, and the holder with uid 0 is refused as an opponent, just as
    // CanBeFought leaves it out.
    Holder* const opponent = call.world.Find(call.arguments.Get("opponent_id", Key{0}));
    Require(opponent && opponent->uid != 0, "invalidOpponentId");
    json::object all = opponent->All(), shown;
    // Names the parts that may be passed on. The rest of the holder's data stays here, so a new
    // part has to be added to this list before other players get it.
    for (const char* const part : {"user", "units", "items", "treasureEnhances", "treasureSockets",
                                   "runeSlots", "unitRelations", "techs"})
        if (const auto found = all.find(part); found != all.end()) shown[part] = found->value();
    shown["auth"] = {{"user_id", std::to_string(opponent->uid)}, {"nation_name", NationNameOf(*opponent)}};
    // Wraps one record as a list of changes, under the key 1. The lists hold a single record, so
    // the deck below can point to formation and group with 1, whatever their real keys are.
    const auto one = [](json::object record) {
        record["srl"] = 1;
        return json::object{{"upserted", json::array{std::move(record)}}};
    };
    shown["battleFormations"] = one(FormationOf(*opponent));
    shown["unitGroups"] = one({{"unit_list", UnitsOf(*opponent)}});
    shown["pvpDecks"] = one({{"formation_srl", 1}, {"group_srl", 1}, {"war_id", 0}});
    call.packet["opponentData"] = std::move(shown);
}

// ---- The battle, against one of the opponents who were offered last

void Start(Call& call) {
    const int opponent = call.arguments.Get("opponentId", 0);
    const json::object* const search = call.player["_annihilation"].Find(1);
    // The opponent must come from the last search. Without one, or after its offer was used, the
    // battle is refused.
    Require(search && std::ranges::count(ListIn(*search, "offered"), json::value(opponent)) > 0,
            "invalidOpponentId");
    const std::int64_t war = WarOfWeek();
    BeginBattle(call, "annihilation", opponent);
    // An offer is good for one battle: the list is emptied, and the next battle needs a new
    // search.
    call.player["_annihilation"].Change(1)["offered"] = json::array();
    json::object& battle = call.player["_battle"].Change(1);
    battle["annihilationWar"] = war;
    // The battle remembers its season, because it may end after the season has changed. End and
    // LoseLeftBattle compare or look up this value.
    battle["annihilationSeason"] = SeasonOf(call)["limit_day"];
}

// Counts a battle for all times and for the season, on all fields and on each. These lists are told whole.
void CountBattle(Holder& player, int field, bool isWin) {
    for (const char* const part :
         {"pvpStat", "pvpStatSeason", "pvpStatBattlemap", "pvpStatSeasonBattlemap"}) {
        // The totals are kept under battlemap_id 0 and the lists by field under the id of the war,
        // so a battle is counted in four places.
        const int place = std::string_view(part).ends_with("Battlemap") ? field : 0;
        ServerRecords& stats = player[part];
        json::object* stat = nullptr;
        for (const auto& [key, each] : stats) {
            // Change is called for records that stay the same as well, so that the whole list
            // counts as changed and is sent.
            json::object& told = stats.Change(key);
            if (Number(told, "battlemap_id") == place) stat = &told;
        }
        // The first battle on a field begins a new record, whose count starts from 0.
        if (!stat) stat = &stats.Add({{"battlemap_id", place}});
        const char* const count = isWin ? "attack_win" : "attack_lose";
        (*stat)[count] = NumberOf(*stat, count) + 1;
    }
}
// Takes the player's battle over into the season in which it was begun.
void Count(Holder& player, json::object& season, const WarScore& score, bool isWin) {
    // Points don't fall below 0: with 5 points and a score of -10 the total is 0, not -5.
    const int total = std::max(0, Number(season, "point") + score.sum());
    // A defeat ends the streak. End must read the old streak for the score before it calls this.
    season["streak_win_cnt"] = isWin ? NumberOf(season, "streak_win_cnt") + 1 : 0;
    season["point"] = total;
    season["max_point"] = std::max(Number(season, "max_point"), total);
    // UnrewardedSeason looks at this count to see whether the season earns rewards, so a defeat
    // qualifies as well as a victory.
    season["battles"] = NumberOf(season, "battles") + 1;
    // The war comes from the battle record, which therefore has to be there still, even when the
    // battle is closed.
    CountBattle(player, Number(player["_battle"][1], "annihilationWar"), isWin);
}
// A defeat costs the same whoever the opponent was, whether the battle was fought to its end or
// left.
constexpr WarScore defeat{.base = -10};

// Counts a battle that was left as a defeat in the season in which it began, even if that is over
// by now. Without a record of that season nothing is counted.
void LoseLeftBattle(World&, Holder& player) {
    const std::string season = JsonObject(player["_battle"][1]).Get("annihilationSeason", "");
    if (json::object* const record = SeasonAt(player, season)) Count(player, *record, defeat, false);
}

// Closes the battle first, then works out the score from the standings before the battle, counts
// it, and tells the places before and after. The order matters, since Count changes the points and
// the streak from which the score is made.
void End(Call& call) {
    const int opponent = call.arguments.Get("opponentId", 0);
    CloseBattle(call, "annihilation", opponent);
    json::object& season = SeasonOf(call);
    // SeasonOf gives the season of now, the battle record that of its beginning. They differ when
    // the season changed during the battle.
    if (JsonObject(season).Get("limit_day", "") !=
        JsonObject(call.player["_battle"][1]).Get("annihilationSeason", "")) {
        call.world.Commit();  // the battle is closed, and counts for no season
        throw Refusal("pvpScheduleChanged");
    }
    const bool isWin = call.arguments.Get("isWin", false);
    // Has to be taken before Count, or previousRank would already include this battle.
    const int before = PlaceNow(call.world, call.player).place;
    // Positive when the opponent has more points: 1200 against 1000 gives 200. An opponent without
    // a record this season counts with firstPoints.
    const int ahead =
        StandingNow(call.world, call.world.Of(static_cast<Key>(opponent))).points - Number(season, "point");
    // The streak passed here doesn't include the present victory yet.
    const WarScore score = isWin ? WarScore::OfVictory(static_cast<Key>(opponent) < World::firstPlayer, ahead,
                                                       Number(season, "streak_win_cnt"))
                                 : defeat;
    Count(call.player, season, score, isWin);
    // Stays empty after a defeat, and the client gets rewardSet either way. Silver is for the
    // winner, while the experience below is for both outcomes.
    json::object rewards;
    if (isWin) {
        Give(call.player, GoodsType::Silver, 2000);
        rewards["goods"] = json::array{{{"goodsType", ToInt(GoodsType::Silver)}, {"amount", 2000}}};
    }
    GiveUserExp(call.player, 20);
    call.reply["addUserExp"] = 20;
    call.packet["rewardSet"] = std::move(rewards);
    const SeasonPlace now = PlaceNow(call.world, call.player);
    call.packet["participantCnt"] = now.participants;
    call.packet["previousRank"] = before;
    call.packet["currentRank"] = now.place;
    // The reference leads to the stored record, so this is the total after Count, with the lower
    // limit of 0 applied. The three parts of the score are told as they were and may add up to
    // more than was lost.
    call.packet["totalPoint"] = season["point"];
    call.packet["basePoint"] = score.base;
    call.packet["relativePoint"] = score.relative;
    call.packet["streakWinPoint"] = score.streak;
}

// The client's clock begins when the map stands, and the report takes its time, too.
const BattleKind kind({.kind = "annihilation",
                       .mode = EnumData::BattleMode::AnnihilationWar,
                       .minutes = ClientConst::annihilationWarExpireTime + 5,
                       .lose = LoseLeftBattle,
                       .title = "섬멸전"});

// Both requests for the standing share one handler, so the short and the detailed view get the
// same answer.
const Serves annihilationWar({{"/pvp/getAnnihilationWarInfo", GetInfo},
                              {"/pvp/setPvpFormationGroupDeck", SetDeck},
                              {"/pvp/setUnitGroup", SetUnitGroup},
                              {"/pvp/purchaseBattleFormation", PurchaseFormation},
                              {"/pvp/setBattleFormation", SetFormation},
                              {"/pvp/practiceBattleFormation", PracticeFormation},
                              {"/pvp/getPvpInfo", TellStanding},
                              {"/pvp/getPvpDetailInfo", TellStanding},
                              {"/pvp/provideReward", ProvideReward},
                              {"/pvp/getPvpUnitStatistics", TellStatistics},
                              {"/pvp/findOpponents", FindOpponents},
                              {"/user/chargeAnnihilationTicket", ChargeTicket},
                              {"/user/getPVPNPCOpponentData", GetNpcOpponent},
                              {"/pvp/start", Start},
                              {"/pvp/end", End}});

}  // namespace
