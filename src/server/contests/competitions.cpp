// The ranked competition on the local game server. A season lasts a week; players who have fought enough in
// it find a reward in the next one.
#include "data/tables/competitions.h"
#include "commerce/events/hot_times.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "data/tables/battle_maps.h"
#include "data/tables/rankings.h"
#include "data/tables/seasons.h"
#include "data/tables/time_boxes.h"
#include "server/commerce/time_boxes.h"
#include "server/contests/matches.h"
#include "server/contests/seasons.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"

namespace {

// Runs the weekly ranked competition: players register for a week, fight matches that move their
// points, and draw a reward for the week before. Weekly state sits in the player's collections as
// records tagged with limit_day, while running and finished matches sit in the world's match
// rooms. GetInfo registers the player, and points can be booked only after that. A match is booked
// either by End, when the client reports it, or by SettleMatches, when it ended without such a
// report. Both go through Book, and the isPaid mark keeps a match from being booked twice for the
// same player.
constexpr const char* seasons = competitionSeasons;
constexpr const char* matches = "competitionStatSeason";
using namespace MatchServer;
using EnumData::MultiplayBattleResult;

std::string WeekOf(const json::object& record) { return JsonObject(record).Get("limit_day", ""); }

// The player's record of that week; none when he didn't take part.
const json::object* RecordOf(Holder& player, const char* collection, const std::string& week) {
    // Scans for the first record whose week fits. The pointer leads into the player's own
    // collection, and the code that writes to a found record goes through Change with its key
    // instead.
    for (const auto& [key, record] : player[collection])
        if (WeekOf(record) == week) return &record;
    return nullptr;
}
// Gives the next box for a victory; boxes follow each other in a fixed order. Returns its id, or 0 for none.
int GiveBoxOfVictory(Call& call, int tier) {
    const auto& orders = Rows<TimeBoxOrder>();
    if (orders.empty()) return 0;
    json::object& rotation = call.player["timeBoxRotation"].ChangeOrAdd(1);
    // A stored id that names no row gives null, and the rotation then begins again at the first
    // row. The id of the following row is saved below, so the next victory continues from there.
    const TimeBoxOrder* const next = orders[Number(rotation, "competition_next_order_id")];
    const TimeBoxOrder& order = next ? *next : *orders.begin();
    rotation["competition_next_order_id"] = order.nextId;
    GiveTimeBox(call, order.boxId, BoxSlots::Own, tier);
    return order.boxId;
}

// The running week is counted from its wins and losses, so 4 wins and 3 defeats give 7. A past
// week has lost that record and falls back on the number that BeginCount stored in its season; a
// week without either gives 0.
int CountMatches(Holder& player, const std::string& week) {
    if (const json::object* const record = RecordOf(player, matches, week))
        return Number(*record, "win") + Number(*record, "lose");
    const json::object* const season = RecordOf(player, seasons, week);
    return season ? Number(*season, "matches") : 0;
}
// Clients take the first record of wins and losses for this week's. So there is one, and the records of past
// seasons remember how many matches they had.
void BeginCount(Holder& player, const std::string& week) {
    // This must come before the counter is reset below, because CountMatches still reads last
    // week's wins and losses from it. Seasons that are older get their stored number written back
    // unchanged.
    for (const auto& [key, season] : player[seasons])
        player[seasons].Change(key)["matches"] = CountMatches(player, WeekOf(season));
    // Surplus records go from the back, so the one that remains is the first, which is the one
    // clients read. It is reused for the new week rather than replaced.
    ServerRecords& counts = player[matches];
    while (counts.size() > 1) counts.Remove(std::prev(counts.end())->first);
    json::object& count = counts.size() > 0 ? counts.Change(counts.begin()->first) : counts.Add({});
    count["limit_day"] = week;
    SetAll(count, {"win", "lose"}, 0);
}

// Both ends of a tier's range belong to it, and the first tier that fits is taken. Points outside
// the ranges give null, so callers need a fallback: a new season and the guild list use tier 1,
// and Book leaves the old grade.
const Tier* TierOf(int points) {
    for (const Tier* const tier : PermanentDataUtil::GetCompetitionTiers())
        if (tier->minPoint <= points && points <= tier->maxPoint) return tier;
    return nullptr;
}
const Tier* TierOf(const json::object& season) { return TierOf(Number(season, "point")); }
// A player without a standing in that week is placed with an empty one. The place counts from 0:
// PlaceRewardOf and TellGuild add 1 to it, while GetStat and End send it as it is.
SeasonPlace PlaceIn(World& world, Holder& player, const std::string& week) {
    return PlaceOf(world, StandingOf(world, player, seasons, week).value_or(SeasonStanding()), seasons, week);
}

// Each week has another map, and some weeks have fair rules, in the order that the season names them. Week 0
// is the one in which the first player came to the competition.
struct Week {
    int number = 0, mapId = 0;
    bool isFair = false;
};
Week WeekNow(World& world) {
    constexpr const char* end = "end";
    const DateTime now = EndOfWeek(world.Now());
    ServerRecords& beginning = world.common()["competitionBeginning"];
    // The first call fixes week 0 for the whole world, whichever request it comes from. Ends of
    // weeks are stored and compared, so the day within the week makes no difference: 21 days
    // between two ends is week 3.
    if (!beginning.Find(1)) beginning.ChangeOrAdd(1)[end] = DateOf(now);
    const double days = (now - JsonObject(beginning[1]).Get(end, now)).totalDays();
    const auto& maps = Rows<CompetitionMap>();
    // The lower bound of 0 covers a clock that stands before the stored beginning; a negative
    // number would also give a negative index into the season's maps below.
    Week week{.number = std::max(0, static_cast<int>(days / 7)),
              .mapId = maps.empty() ? 0 : maps.begin()->id};
    const Season* const season = PermanentDataUtil::GetSeason(world.Now());
    // Without a season, or with one that names no maps, the first map of the table stays and the
    // rules are not fair.
    if (!season || season->map.size() == 0) return week;
    // The maps repeat when the season has named them all: with 5 maps, week 7 takes place 2. The
    // list of fair weeks may be shorter than that of the maps, and a place beyond its end is not
    // fair.
    const int place = week.number % season->map.size();
    week.mapId = season->map[place];
    week.isFair = place < season->fair.size() && season->fair[place] != 0;
    return week;
}
// The opponents whom the player has fought lately.
json::array PrevOpponents(Call& call) {
    constexpr std::size_t most = 3;
    json::array uids;
    const std::list<MatchRooms::Match>& fought = RoomsIn(call.world).finished;
    // Goes from the end of the list backwards and stops once three opponents are found. Friendly
    // matches are passed over, and an opponent fought several times is named several times.
    for (auto match = fought.rbegin(); match != fought.rend() && uids.size() < most; ++match)
        for (const std::size_t own : {0, 1})
            if (!match->isFriendly && match->players[own].uid == call.player.uid)
                uids.push_back(match->players[1 - own].uid);
    return uids;
}

// The hot time that is on now: victories bring more points.
constexpr int pointsOfHotTime = 10;
// Takes the first row that belongs to the competition and still has time left, or null. Book only
// asks whether there is one, while End sends the row itself to the client.
const json::object* HotTime(World& world) {
    for (const json::value& row : world.EventRows("hotTimes")) {
        CustomEventHotTime hotTime;
        hotTime.Read(JsonObject(row));
        if (hotTime.contentType == ToInt(EnumData::CustomEventContentsType::competition) &&
            hotTime.RemainTime(Util::GetGMTTime(world.Now())) > TimeSpan())
            return &row.get_object();
    }
    return nullptr;
}

void GetInfo(Call& call) {
    Require(Rows<CompetitionMap>().size() > 0, "competitionScheduleChanged");
    // The match left open has to be left before SettleMatches runs, since that books only matches
    // that are over. Settling happens even when no match was open, to catch those that ended
    // without a report from this client.
    MatchRooms::Match* const left = MatchOf(RoomsIn(call.world), call.player.uid);
    if (left && call.arguments.Get("willEndPreviousBattle", false))
        LeaveMatch({call.world, call.sockets}, *left, call.player.uid);
    if (call.arguments.Get("willEndPreviousBattle", false)) SettleMatches(call);
    const std::string week = SeasonNow(call.world);
    // Taken before the season is added, so the reply still says weekFirst in the very request that
    // registers the player.
    const bool isFirst = !RecordOf(call.player, seasons, week);
    if (isFirst && call.arguments.Get("registerNewSeason", false)) {
        // Saves last week's number of matches before its counter is used for the new week.
        // RewardOf needs that number to tell whether the player has fought enough.
        BeginCount(call.player, week);
        const Tier* const tier = TierOf(firstPoints);
        call.player[seasons].Add({{"limit_day", week},
                                  {"point", firstPoints},
                                  {"max_point", firstPoints},
                                  {"streak_win_cnt", 0},
                                  {"reward_recieved", 0},
                                  {"tier_grade", tier ? tier->tier : 1}});
    }
    const Season* const season = PermanentDataUtil::GetSeason(call.world.Now());
    constexpr int mostCalibratingPoints = 120;
    // The client's number is held between 0 and 120, so 500 becomes 120 and -5 becomes 0. It is
    // written on each request, and a request without it sets 0. RatingOf reads it just below, so
    // it has to be stored first.
    call.player["_matches"].ChangeOrAdd(1)["calibrating_point"] =
        std::clamp(call.arguments.Get("calibratingPoint", 0), 0, mostCalibratingPoints);
    call.reply["mmr"] = RatingOf(call.world, call.player).mmr;
    const Week now = WeekNow(call.world);
    call.reply["warId"] = now.mapId;
    call.reply["brawlRotationIdx"] = now.number;
    call.reply["prevOpponents"] = PrevOpponents(call);
    call.reply["seasonEnd"] = DateOf(EndOfWeek(call.world.Now()));
    call.reply["weekFirst"] = isFirst;
    call.reply["earlyRetreatPenaltyTurn"] = retreatPenaltyTurn;
    call.reply["earlyRetreatPenaltyDeadUnitCount"] = 0;  // only the turn counts here
    call.reply["seasonId"] = season ? season->id : 0;
    call.reply["eventHotTimes"] = {{"upserted", call.world.EventRows("hotTimes")}};
}

// The reward of last week: that of the tier in which it ended.
const Tier* RewardOf(Call& call) {
    const json::object* const before = SeasonBefore(call.world, call.player, seasons);
    const json::object* const now = RecordOf(call.player, seasons, SeasonNow(call.world));
    // The mark for a reward already taken is on this week's record, not on last week's. A player
    // therefore has to register for the new week before he can take the reward of the old one.
    if (!before || !now || Number(*now, "reward_recieved") > 0 ||
        CountMatches(call.player, WeekOf(*before)) < ClientConst::competitionMinimumMatchesForReward)
        return nullptr;
    return TierOf(*before);
}

// The first places have a reward of their own instead.
const RankingReward* PlaceRewardOf(Call& call) {
    // Applies the same conditions as the tier reward. A result from RewardOf also proves that
    // there is a season before, which is why the pointer can be followed below without a check.
    if (!RewardOf(call)) return nullptr;
    const int place =
        PlaceIn(call.world, call.player, WeekOf(*SeasonBefore(call.world, call.player, seasons))).place + 1;
    for (const RankingReward& row : Rows<RankingReward>())
        if (row.rankingsID == ClientConst::RANK_COMPETITION && row.minVal <= place && place <= row.maxVal)
            return &row;
    return nullptr;
}

void GetStat(Call& call) {
    const std::string week = SeasonNow(call.world);
    call.reply["applyFairRule"] = WeekNow(call.world).isFair;
    const auto [place, participants] = PlaceIn(call.world, call.player, week);
    call.packet["rank"] = place;
    call.packet["participantCnt"] = participants;
    if (const json::object* const before = SeasonBefore(call.world, call.player, seasons)) {
        call.packet["prevWeekCompetitionInfo"] = *before;
        call.packet["prevWeekRank"] = PlaceIn(call.world, call.player, WeekOf(*before)).place;
        call.packet["prevPlayCount"] = CountMatches(call.player, WeekOf(*before));
    }
    if (const Tier* const tier = RewardOf(call))
        call.packet["rewardByTier"] = {{"id", tier->id},
                                       {"name", tier->name},
                                       {"icon", tier->icon},
                                       {"minPoint", tier->minPoint},
                                       {"maxPoint", tier->maxPoint},
                                       {"type", tier->type},
                                       {"type0", tier->type0},
                                       {"reward0", tier->reward0}};
    // Both rewards may be shown together, but ProvideReward gives just one of them, and the place
    // goes before the tier.
    if (const RankingReward* const row = PlaceRewardOf(call))
        call.packet["rewardByRank"] = {{"id", row->id},
                                       {"minVal", row->minVal},
                                       {"maxVal", row->maxVal},
                                       {"type0", row->type0},
                                       {"reward0", row->reward0}};
}

void ProvideReward(Call& call) {
    const Tier* const tier = RewardOf(call);
    Require(tier, "no reward");
    json::object rewards;
    const RankingReward* const place = PlaceRewardOf(call);
    const json::object drawn =
        DrawReward(call.world, call.player, EnumData::RewardType{place ? place->type0 : tier->type0},
                   place ? place->reward0 : tier->reward0);
    GiveDrawn(call, drawn, rewards, BoxSlots::Weekly);
    call.packet[place ? "providedRewardByRank" : "providedRewardByTier"] = std::move(rewards);
    // RewardOf has returned a tier, so this week's record exists. Once the mark is set, RewardOf
    // returns null and a second request is refused with "no reward".
    const json::object& now = *RecordOf(call.player, seasons, SeasonNow(call.world));
    call.player[seasons].Change(call.player[seasons].KeyOf(now))["reward_recieved"] = 1;
}

// Tells which heroes the best players have stored for a map. In brawls the last hero of a deck only supports.
void TellStatistics(Call& call) {
    constexpr std::size_t best = 10;
    constexpr auto support = static_cast<std::size_t>(ClientConst::competitionBrawlSupportBFIndex);
    const int id = call.arguments.Get("war_id", 0);
    const CompetitionMap* const map = Rows<CompetitionMap>()[id];
    Require(map, "no such competition");
    std::vector<std::pair<int, json::array>> decks;  // with the player's points
    // Players without a deck for this map are left out. Those with a deck but no season this week
    // take part with 0 points.
    for (auto& [uid, player] : call.world.holders())
        if (const json::object* const deck = player["pvpDecks"].First("war_id", id)) {
            const json::object* const season = RecordOf(player, seasons, SeasonNow(call.world));
            const auto group = IdOf(*deck, "group_srl");
            decks.emplace_back(season ? Number(*season, "point") : 0,
                               player["unitGroups"][group].at("unit_list").as_array());
        }
    // Highest points come first, which the cut to the best ten below relies on. Players with equal
    // points keep the order in which the world holds them.
    std::ranges::stable_sort(decks, std::greater(), &std::pair<int, json::array>::first);
    std::vector<json::array> fighters, supporters;
    for (auto& [points, units] : decks) {
        // A deck too short to reach the supporter's index has no supporter, and its heroes all
        // count as fighters.
        if (EnumData::BattleMode{map->battleMode} == EnumData::BattleMode::Competition_Brawl &&
            units.size() > support) {
            supporters.push_back({units[support]});
            units.erase(units.begin() + support);
        }
        fighters.push_back(std::move(units));
    }
    json::array maps;
    for (const CompetitionMap& each : Rows<CompetitionMap>()) maps.push_back(each.id);
    call.packet["PvpWarIDs"] = std::move(maps);
    call.packet["PvpStatisticWarID"] = id;
    call.packet["PvpStatistics"] = CountHeroes(fighters);
    call.packet["PvpSupportStatistics"] = CountHeroes(supporters);
    // The full statistics are counted before this cut, and the top ones after it. Decks without a
    // supporter add nothing to the second list, so its ten may reach further down the ranking than
    // the ten decks of fighters.
    for (auto* const list : {&fighters, &supporters}) list->resize(std::min(list->size(), best));
    call.packet["PvpTopStatistics"] = CountHeroes(fighters);
    call.packet["PvpSupportTopStatistics"] = CountHeroes(supporters);
}

// ---- A match

void Start(Call& call) {
    const int id = call.arguments.Get("competitionId", 0);
    // Checked before BeginBattle, so a competition that is no longer known starts no battle.
    Require(PermanentDataUtil::GetCompetitionModeByBattleMapId(id), "pvpScheduleChanged");
    BeginBattle(call, "competition", id);
    call.packet["earlyRetreatPenalty"] = retreatPenalty;
}

void Count(Holder& player, const MatchRooms::Match& match, bool isWin) {
    json::object& user = player.ChangeUser();
    for (const char* const count : {"multi_playcnt", isWin ? "multi_play_win" : "multi_play_lose"})
        user[count] = NumberOf(user, count) + 1;
    // One match raises four records: for all maps and for its own map, each both across seasons
    // and within its season. A victory on battle 7 adds a win to two records with battlemap_id 0
    // and to two with 7. CountMatches reads the one in the matches collection, so a change here
    // also affects rewards and ratings.
    const std::tuple<const char*, std::string, int> parts[] = {
        {"competitionStat", "", 0},
        {"competitionStatBattlemap", "", match.battleId},
        {matches, match.season, 0},
        {"competitionStatSeasonBattlemap", match.season, match.battleId}};
    for (const auto& [part, limitDay, field] : parts) {
        ServerRecords& stats = player[part];
        const json::object* stat = nullptr;
        for (const auto& [key, each] : stats)
            if (WeekOf(each) == limitDay && NumberOf(each, "battlemap_id") == field) stat = &each;
        json::object& changed = stat ? stats.Change(stats.KeyOf(*stat))
                                     : stats.Add({{"limit_day", limitDay}, {"battlemap_id", field}});
        const char* const count = isWin ? "win" : "lose";
        changed[count] = NumberOf(changed, count) + 1;
    }
}

// The match server tells the result. The client asks again as long as nobody can say.
MultiplayBattleResult TakeResult(Call& call, MatchRooms::Match& match) {
    const Line line(call.world, call.sockets);
    // The client's own claim has to be told before the result is asked for, as it may be what
    // decides the match. An undecided result is refused before End has marked or booked anything,
    // so the request can be repeated.
    TellEnd(line, match, call.player.uid, call.arguments.Get("isWin", false));
    const MultiplayBattleResult result = ResultOf(line, match, call.player.uid);
    Require(result != MultiplayBattleResult::None, "undecided");
    return result;
}

// When the turns have run out nobody has won, and both players lose points.
bool HasRunOutOfTurns(const Call& call) {
    // The battlemap_id of the request names a row of the competition maps, and that row leads to
    // the battle map with the limit. The limit itself is still within the game: with 30 turns,
    // turn 31 is the first that has run out. An unknown map counts as not run out.
    const CompetitionMap* const competition = Rows<CompetitionMap>()[call.arguments.Get("battlemap_id", 0)];
    const BattleMap* const map = competition ? Rows<BattleMap>()[competition->battleMapId] : nullptr;
    return map && call.arguments.Get("turn", 0) > map->turn;
}

constexpr int basePoints = 20;
// What a match changes: a victory over an opponent who stands higher brings more points, and a defeat costs
// fewer.
struct Points {
    // The first three are changes, and total is the player's score after them. As the score stops
    // at 0, the changes may add up to a greater loss than the score shows.
    int won = 0, relative = 0, bonus = 0, total = 0;
};
int LossOf(const MatchRooms::Player& loser, int turn) {
    // Both conditions are needed: a player who retreats later, or who is beaten early, loses just
    // the base points.
    const bool isEarly = loser.result == MultiplayBattleResult::Retreat && turn < retreatPenaltyTurn;
    return isEarly ? -basePoints - retreatPenalty : -basePoints;
}
int DifferenceOf(const json::object& season, const MatchRooms::Player& other) {
    constexpr int most = 10, gap = 50;
    // Every full 50 points between the players are worth 1 point, up to 10 either way. A player
    // with 1000 against one with 1230 gets 230 / 50 = 4, so a victory brings 24 and a defeat costs
    // 16. Gaps below 50 give 0 in both directions.
    return std::clamp((Number(other.record, "point") - Number(season, "point")) / gap, -most, most);
}
// Clients report at the end of a unit's turn.
int ReportedTurn(const MatchRooms::Match& match) {
    // The later of both reports is taken, and 1 is added because the reported turn is already
    // over: reports of 4 and 5 mean turn 6.
    return std::max(match.players[0].turn, match.players[1].turn) + 1;
}
// The opponent has given up when the battle had hardly begun.
bool IsGift(MatchRooms::Match& match, std::uint64_t uid) {
    return !match.isFriendly && !match.controls.empty() && ReportedTurn(match) < retreatPenaltyTurn &&
           OtherOf(match, uid).result == MultiplayBattleResult::Retreat;
}
bool IsAnotherGift(World& world, MatchRooms::Match& match, std::uint64_t uid) {
    const auto isEarlier = [&](MatchRooms::Match& each) {
        // The strict comparison of the start times keeps the match from finding itself. Only a
        // gift on the same date, from the same opponent to the same player, makes this one a
        // repeat.
        return each.since < match.since && each.since.date() == match.since.date() && IsIn(each, uid) &&
               IsIn(each, OtherOf(match, uid).uid) && IsGift(each, uid);
    };
    MatchRooms& rooms = RoomsIn(world);
    // An earlier match of the day may still be among the open rooms, so both lists are searched.
    return IsGift(match, uid) &&
           (std::ranges::any_of(rooms.finished, isEarlier) || std::ranges::any_of(rooms.matches, isEarlier));
}
// An opponent who gives up before the first order brings nothing, and one who soon gives up brings something
// once a day. A match that counts for nobody changes nothing.
bool Counts(World& world, MatchRooms::Match& match, const MatchRooms::Player& player) {
    // Whatever is neither Win nor NoGame counts as a defeat here, None included. Callers rule out
    // None first: TakeResult refuses it and SettleMatches skips it.
    if (player.result != MultiplayBattleResult::Win) return player.result != MultiplayBattleResult::NoGame;
    return !match.controls.empty() && !IsAnotherGift(world, match, player.uid);
}
Points Book(World& world, Holder& holder, json::object& season, MatchRooms::Match& match, int turn) {
    const MatchRooms::Player& player = PlayerOf(match, holder.uid);
    const bool isWin = player.result == MultiplayBattleResult::Win;
    Points points{.total = Number(season, "point")};
    // A match that doesn't count returns zeros with the unchanged total, and leaves points, streak
    // and statistics alone. Book does not look at isPaid itself, so its callers must.
    if (!Counts(world, match, player)) return points;
    points.won = isWin ? basePoints : LossOf(player, turn);
    // Has to be taken before the season's points change, since it compares them with the
    // opponent's.
    points.relative = DifferenceOf(season, OtherOf(match, holder.uid));
    if (isWin && HotTime(world)) points.bonus = pointsOfHotTime;
    // The score doesn't fall below 0: 5 points with -20 and +2 would give -13 and become 0. In a
    // hot time, a victory worth 24 brings 34.
    points.total = std::max(0, points.total + points.won + points.relative + points.bonus);
    season["point"] = points.total;
    season["max_point"] = std::max(Number(season, "max_point"), points.total);
    season["streak_win_cnt"] = isWin ? Number(season, "streak_win_cnt") + 1 : 0;
    if (const Tier* const tier = TierOf(points.total)) season["tier_grade"] = tier->tier;
    Count(holder, match, isWin);
    return points;
}

void End(Call& call) {
    const auto opponent = call.arguments.Get("opponentId", std::uint64_t{0});
    MatchRooms::Match* const match = RoomsIn(call.world).Between(call.player.uid, opponent);
    Require(match, "no match");
    MatchRooms::Player &player = PlayerOf(*match, call.player.uid), &other = OtherOf(*match, call.player.uid);
    const MultiplayBattleResult result = TakeResult(call, *match);
    const bool isWin = result == MultiplayBattleResult::Win,
               isNoGame = result == MultiplayBattleResult::NoGame;
    const bool counts = Counts(call.world, *match, player);
    Require(!player.isPaid, "duplicatedRequest");
    // The battle is closed as won only when the victory also counts, so a second early gift of the
    // day is closed like a battle not won.
    CloseBattle(call, "competition", match->battleId, isWin && counts);
    // Set before the exits below, so a friendly match and one from a past season are also closed
    // just once, and SettleMatches passes over them.
    player.isPaid = true;
    call.packet["friendlyBattle"] = match->isFriendly;
    call.packet["isWin"] = isWin;
    call.packet["noGame"] = isNoGame;
    if (match->isFriendly) return;
    player.openRange = call.arguments.Get("openRange", EnumData::UserInfoOpenRange::All);

    const std::string week = SeasonNow(call.world);
    const json::object* const known = RecordOf(call.player, seasons, week);
    if (match->srl != 0) Keep(call.world, *match);
    if (!known || match->season != week) {  // the season is over: the match is closed, and counts for none
        // The commit comes before the refusal, so that what was closed and marked above is kept
        // although the client gets an error.
        call.world.Commit();
        throw Refusal("pvpScheduleChanged");
    }
    json::object& season = call.player[seasons].Change(call.player[seasons].KeyOf(*known));
    // A client that closes a match which went on alone tells no round at all.
    const int reported = ReportedTurn(*match);
    // The client may be at most one turn ahead of the reports: if they lead to turn 6, a claim of
    // 9 becomes 7. The turn decides whether a retreat is early and so costs more.
    const int turn = std::min(call.arguments.Get("turn", reported), reported + 1);
    // Estimates what the opponent's score will change by, and must run before Book alters this
    // player's points. Seen from the other side the gap has the opposite sign, hence the
    // subtraction: 1000 beating 1230 wins 24, and the opponent gets -20 - 4 = -24. If the turns
    // have run out he loses points even though this player hasn't won.
    const int ofOther = isWin || HasRunOutOfTurns(call) ? LossOf(other, turn) : basePoints;
    const int delta = isNoGame ? 0 : ofOther - DifferenceOf(season, other);
    const auto [won, relative, bonus, total] = Book(call.world, call.player, season, *match, turn);
    if (counts) {
        constexpr int exp = 20;
        GiveUserExp(call.player, exp);
        call.reply["addUserExp"] = exp;
    }
    // Read after Book, so a victory that lifts the player into a higher tier already gives a box
    // of that tier.
    if (counts && isWin)
        call.packet["rewardTimeBoxId"] = GiveBoxOfVictory(call, Number(season, "tier_grade"));
    auto [place, participants] = PlaceIn(call.world, call.player, week);
    // The opponent's points change only when his client reports the end, too. The place is that after it.
    const json::object* const theirs = RecordOf(call.world.Of(other.uid), seasons, week);
    if (theirs && !other.isPaid) {
        const int before = Number(*theirs, "point");
        // Replaces the opponent's present position by his coming one. With a total of 1024, an
        // opponent at 1030 who loses 24 drops to 1006: he was above and no longer is, so the place
        // improves by 1. Once he is paid his points have already changed, and nothing is
        // corrected.
        place += (before + delta > total) - (before > total);
    }
    call.packet["participantCnt"] = participants;
    call.packet["currentRank"] = place;
    call.packet["totalPoint"] = total;
    call.packet["basePoint"] = won;
    call.packet["relativePoint"] = relative;
    call.packet["eventPoint"] = bonus;
    if (const json::object* const hotTime = HotTime(call.world)) call.packet["hotTimeEvent"] = *hotTime;
    call.packet["opponentDeltaPoint"] = delta;
    // A defeat costs more than the base points only through an early retreat, so this is sent in
    // that case alone.
    if (won < -basePoints) call.packet["earlyRetreatPenalty"] = won + relative;
}

// Tells how the members of a guild stand this week.
void TellGuild(Call& call) {
    const auto guildId = call.arguments.Get("guild_id", std::uint64_t{0});
    const std::string week = SeasonNow(call.world);
    json::array infos;
    for (auto& [uid, member] : call.world.holders()) {
        // Outsiders get no standing and are skipped together with members who have none this week,
        // so the list may be shorter than the guild.
        const auto standing = GuildOf(call.world, uid) == guildId
                                  ? StandingOf(call.world, member, seasons, week)
                                  : std::nullopt;
        if (!standing) continue;
        const Tier* const tier = TierOf(standing->points);
        infos.push_back({{"user_id", uid},
                         {"tier_grade", tier ? tier->tier : 1},
                         {"rank", PlaceOf(call.world, *standing, seasons, week).place + 1},
                         {"point", standing->points}});
    }
    TellMembers(call.world, guildId, call.packet);
    call.packet["guild_members_competition_infos"] = std::move(infos);
}

// The requests for the stat and for the detail info share GetStat, so a change to its packet
// reaches both.
const Serves competitions({{"/guild/get_guild_competition_ranking", TellGuild},
                           {"/competition/start", Start},
                           {"/competition/end", End},
                           {"/competition/getCompetitionInfo", GetInfo},
                           {"/competition/getCompetitionStat", GetStat},
                           {"/competition/getCompetitionDetailInfo", GetStat},
                           {"/competition/getUnitStatistics", TellStatistics},
                           {"/competition/provideReward", ProvideReward}});

}  // namespace

// Like any use of WeekNow, this fixes week 0 if no beginning has been stored yet.
bool IsFairWeek(World& world) { return WeekNow(world).isFair; }

void MatchServer::SettleMatches(Call& call) {
    using enum MultiplayBattleResult;
    const std::string week = SeasonNow(call.world);
    const json::object* const known = ::RecordOf(call.player, seasons, week);
    if (!known) return;
    // A match that is over may be in either list, so both are gone through.
    for (auto* const list : {&RoomsIn(call.world).finished, &RoomsIn(call.world).matches})
        for (MatchRooms::Match& match : *list) {
            if (match.isFriendly || !match.isOver || match.season != week || !IsIn(match, call.player.uid))
                continue;
            MatchRooms::Player& own = PlayerOf(match, call.player.uid);
            // None is tested first, so an undecided match is not marked and can still be booked
            // later. The exchange then tests and sets the mark in one step, which also skips what
            // End has already booked.
            if (own.result == None || std::exchange(own.isPaid, true)) continue;
            if (match.srl != 0) Keep(call.world, match);
            // Such a match stays marked as settled, but moves no points.
            if (own.result == NoGame) continue;
            json::object& season = call.player[seasons].Change(call.player[seasons].KeyOf(*known));
            // No client tells a turn here, so the one derived from both players' reports decides
            // about the penalty for an early retreat.
            Book(call.world, call.player, season, match, ReportedTurn(match));
            // Counts gives the same answer as inside Book, because it depends on the match and its
            // results and not on the points that Book has changed.
            if (own.result == Win && Counts(call.world, match, own)) {
                CountVictory(call);
                GiveBoxOfVictory(call, Number(season, "tier_grade"));
            }
        }
}

// What a player owns tells the strength only until there are a few matches.
Rating MatchServer::RatingOf(World& world, Holder& player) {
    constexpr int few = 5;
    const json::object* const now = ::RecordOf(player, seasons, SeasonNow(world));
    const json::object* const before = SeasonBefore(world, player, seasons);
    Rating rating{.point = now ? Number(*now, "point") : firstPoints};
    if (const Tier* const tier = TierOf(rating.point)) rating.tierGrade = tier->tier;
    const json::object* const note = player["_matches"].Find(1);
    // The starting value for players with few matches: the first points plus the 0 to 120 that
    // GetInfo has stored.
    rating.mmr = firstPoints + (note ? Number(*note, "calibrating_point") : 0);
    // This week comes last and so overrides the one before, but each needs at least 5 matches.
    // With 12 matches last week ending at 1340 and 3 so far this week, the mmr is 1340; from the
    // fifth match on, this week's points take over.
    for (const json::object* const season : {before, now})
        if (season && CountMatches(player, WeekOf(*season)) >= few) rating.mmr = Number(*season, "point");
    return rating;
}
