// Events on the local game server: customEvents.json beside the server's answers lists them. A player's
// progress follows from the other records, so nothing has to be counted.
#include "server/call.h"
#include "server/commerce/event_calendar.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/people/mail.h"

namespace {

// These are the "type_id" numbers of units in the events' data, so they can't be renumbered.
// CountOf measures the first three and gives 0 for the others; Contribution has its own sum, and
// BingoComplete is measured by the board's lines.
enum UnitType {
    Attend = 1,
    Victory = 2,
    Levelup = 4,
    Contribution = 12,
    Ranking = 13,
    BingoOpen = 14,
    BingoComplete = 15
};
// Compared with an event's "type" in the data, so the order of the names matters.
enum EventType { Normal, WorldWide, Bingo };
using Key = ServerRecords::Key;

// Searches only the rows that PresentRows gives for this name, so an id that isn't among them is
// refused. The caller gets a copy of the row.
json::object Row(const World& world, const char* name, const char* key, std::int64_t id) {
    for (const json::value& row : PresentRows(world, name))
        if (NumberOf(row.as_object(), key) == id) return row.as_object();
    throw Refusal("no such part of an event");
}
// The unit that a request names.
json::object UnitIn(Call& call) {
    return Row(call.world, "units", "id", call.arguments.Get("eventUnitId", std::int64_t{0}));
}
// The time from which deeds count for an event: all that were ever done count for those that never end.
DateTime BeginOf(const json::object& event) {
    return event.contains("every") ? JsonObject(event).Get("start_date", DateTime::MinValue)
                                   : DateTime::MinValue;
}
DateTime BeginOf(const World& world, const json::object& unit) {
    return BeginOf(Row(world, "events", "id", NumberOf(unit, "event_id")));
}

// ---- A player's progress

std::int64_t CountOf(Holder& player, std::int64_t type, DateTime begin, DateTime end = DateTime::MaxValue) {
    // Days written as yyyyMMdd sort as text just as they do as dates. The first day counts and the
    // end doesn't: from March 1 to April 1 covers "20270301" to "20270331". A record without a day
    // reads as empty text and falls before every range.
    const std::string firstDay = begin.ToString("yyyyMMdd"), dayAfter = end.ToString("yyyyMMdd");
    std::int64_t days = 0, victories = 0;
    for (const auto& [srl, counts] : player["dailyCounts"]) {
        const std::string day = JsonObject(counts).Get("yyyymmdd", "");
        if (day < firstDay || day >= dayAfter) continue;
        ++days;
        victories += NumberOf(counts, "victories");
    }
    switch (type) {
        case Attend:
            return days;
        case Victory:
            // Without a beginning, the total of VictoriesOf is taken instead of the sum over the
            // daily records.
            return begin == DateTime::MinValue ? VictoriesOf(player) : victories;
        case Levelup:
            // A level is a state, not a deed, so the range of days has no influence on it.
            return LordLevel(player);
        default:
            return 0;
    }
}
// The computer's lords contribute, too: each day by their level, for a month at most.
std::int64_t ContributionOf(const World& world, Holder& player, DateTime begin,
                            DateTime end = DateTime::MaxValue) {
    // A holder without daily records is taken for a lord of the computer. At level 20, 5 days
    // bring 10 * 5 * 20 = 1000; an event without a beginning counts the full 31 days, which makes
    // 6200.
    if (player["dailyCounts"].size() == 0) {
        constexpr double stonesADay = 10, month = 31;
        const double days = std::min((std::min(world.Now(), end) - begin).totalDays(), month);
        return static_cast<std::int64_t>(stonesADay * days * LordLevel(player));
    }
    // Three days with four victories among them make 300 + 200 = 500.
    return 100 * CountOf(player, Attend, begin, end) + 50 * CountOf(player, Victory, begin, end);
}
std::int64_t ContributionOfAll(World& world, DateTime begin) {
    std::int64_t sum = 0;
    // Holders with a uid below firstPlayer take no part, here as in RankingOf.
    for (auto& [uid, holder] : world.holders())
        if (uid >= World::firstPlayer) sum += ContributionOf(world, holder, begin);
    return sum;
}

// What the client sees of a player's progress in one unit: the measured value, and which rewards
// were taken. It is worked out anew from the records at each call, so after a reward is taken it
// has to be built again, as Take does.
json::object UserRecord(Call& call, const json::object& unit) {
    const std::int64_t type = NumberOf(unit, "type_id"), id = NumberOf(unit, "id");
    const DateTime begin = BeginOf(call.world, unit);
    json::object record{{"event_unit_id", id},
                        {"record_value", type == Contribution ? ContributionOf(call.world, call.player, begin)
                                                              : CountOf(call.player, type, begin)}};
    json::array taken;
    for (const auto& [srl, log] : call.player["_eventRewards"]) {
        if (NumberOf(log, "unit") != id) continue;
        // A log with reward 0 stands for the unit's own reward, and gives its date; other logs
        // hold the "srl" of a step's reward. Take writes both kinds.
        if (const std::int64_t reward = NumberOf(log, "reward"))
            taken.push_back(reward);
        else
            record["reward_date"] = log.at("date");
    }
    record["reward_result"] = {{"rewardSrl", std::move(taken)}};
    return record;
}
json::object LogsOf(Call& call) {
    json::array logs;
    // Logs of a unit's own reward hold 0 and are left out here; UserRecord tells of them by
    // "reward_date".
    for (const auto& [srl, log] : call.player["_eventRewards"])
        if (const std::int64_t reward = NumberOf(log, "reward"))
            logs.push_back({{"event_reward_srl", reward}});
    return {{"upserted", std::move(logs)}};
}

// ---- Bingo: coming each day brings sand, which opens cells

json::object& BoardOf(Call& call, std::int64_t eventId) {
    // The sand isn't kept as a balance but follows from the days and what was spent: 4 days and
    // 120 spent leave 200 - 120 = 80. So "bingo_point" is only current right after this call, and
    // whoever changes "spent" has to call again before telling the client. The board is made at
    // the first call.
    const DateTime begin = BeginOf(Row(call.world, "events", "id", eventId));
    ServerRecords& boards = call.player["_bingo"];
    json::object& board = boards.ChangeOrAdd(static_cast<Key>(eventId));
    board["event_ingame_id"] = eventId;
    constexpr std::int64_t sandADay = 50;
    board["bingo_point"] = sandADay * CountOf(call.player, Attend, begin) - NumberOf(board, "spent");
    return board;
}
// Bits 0 to 24 are the 5 by 5 cells, row by row, and bits 25 to 27 are three special cells that
// make one more line together. With five rows, five columns and two diagonals, 13 lines are
// possible.
int LinesOf(std::int64_t board) {
    // Tests five cells from `first` on, `step` bits apart: a step of 1 follows a row, 5 a column,
    // and 6 and 4 the diagonals. Starting at 4 with step 4, it visits 4, 8, 12, 16 and 20.
    const auto isOpen = [board](int first, int step) {
        for (int i = 0; i < 5; ++i)
            if ((board >> (first + i * step) & 1) == 0) return 0;
        return 1;
    };
    constexpr std::int64_t special = 0xE000000;
    int lines = isOpen(0, 6) + isOpen(4, 4) + ((board & special) == special);
    for (int i = 0; i < 5; ++i) lines += isOpen(5 * i, 1) + isOpen(i, 5);
    return lines;
}

// ---- Requests

// Whether the player has done all of an event that doesn't return.
bool IsOver(Call& call, const json::object& event) {
    if (event.contains("every") || NumberOf(event, "type") != Normal) return false;
    // Units of other events pass, so only the event's own units must have a log. An event without
    // units therefore counts as over and isn't offered.
    return std::ranges::all_of(PresentRows(call.world, "units"), [&](const json::value& unit) {
        return NumberOf(unit.as_object(), "event_id") != NumberOf(event, "id") ||
               call.player["_eventRewards"].First("unit", NumberOf(unit.as_object(), "id"));
    });
}
json::array EventsOf(Call& call) {
    json::array events;
    for (const json::value& event : PresentRows(call.world, "events"))
        if (!IsOver(call, event.as_object())) events.push_back(event);
    return events;
}
void GetAvailableEvent(Call& call) {
    call.packet["eventIngames"] = EventsOf(call);
    call.packet["eventShops"] = PresentRows(call.world, "eventShops");
}

// Some rewards are tickets for what the player lacks. Who has all of it gets another one.
std::int64_t RewardOf(Call& call, const json::object& row) {
    // A "reward_of_owners" of 0 means that there is no substitute, and the plain reward is given
    // even if it is of no use. GetEventInfo and GiveUnitReward both ask here, so the player is
    // shown what would be given at that moment.
    const std::int64_t reward = NumberOf(row, "reward"), ofOwners = NumberOf(row, "reward_of_owners");
    return ofOwners == 0 || IsOfUse(call.player, static_cast<int>(reward)) ? reward : ofOwners;
}
// Rewards are told by the id of their row: how much they bring is drawn when they are taken.
json::array WithRewards(Call& call, const char* name) {
    json::array rows;
    for (const json::value& each : PresentRows(call.world, name)) {
        json::object row = each.as_object();
        if (const std::int64_t reward = RewardOf(call, row))
            row["rewards"] = {{"rewards", json::array(1, {{"rewardID", reward}})}};
        rows.push_back(std::move(row));
    }
    return rows;
}
// Sends the lists whole, though they are named "upserted". Each Bingo event gets its board here,
// which makes the record if the player has none yet.
void GetEventInfo(Call& call) {
    json::array users, boards;
    for (const json::value& unit : PresentRows(call.world, "units"))
        users.push_back(UserRecord(call, unit.as_object()));
    for (const json::value& event : PresentRows(call.world, "events"))
        if (NumberOf(event.as_object(), "type") == Bingo)
            boards.push_back(BoardOf(call, NumberOf(event.as_object(), "id")));
    call.packet = {{"eventIngames", {{"upserted", EventsOf(call)}}},
                   {"eventUnits", {{"upserted", WithRewards(call, "units")}}},
                   {"eventUsers", {{"upserted", std::move(users)}}},
                   {"eventRewards", {{"upserted", WithRewards(call, "rewards")}}},
                   {"eventRewardLogs", LogsOf(call)},
                   {"eventBingoUsers", {{"upserted", std::move(boards)}}}};
}

// Draws a reward, and gives it by mail.
json::object SendReward(Call& call, int rewardId) {
    constexpr int ofEvents = 6;
    // The mail gets a copy of the drawn goods, because the caller may show the same draw in its
    // reply. Drawing again would bring something else.
    json::object drawn = DrawReward(call.world, call.player, EnumData::RewardType::Normal, rewardId);
    SendMail(call.world, call.player,
             {{"type", ofEvents},
              {"title", "이벤트 보상"},
              {"message", "이벤트에 함께해 주셔서 고맙습니다."},
              {"rewards", drawn}});
    return drawn;
}

// Here `reward` is the mark in the log, 0 for the unit itself or the "srl" of a step, while
// `rewardId` says what is drawn. The pair of unit and mark can be taken once.
void Take(Call& call, const json::object& unit, std::int64_t reward, std::int64_t rewardId) {
    ServerRecords& logs = call.player["_eventRewards"];
    const std::int64_t unitId = NumberOf(unit, "id");
    for (const auto& [srl, log] : logs)
        Require(NumberOf(log, "unit") != unitId || NumberOf(log, "reward") != reward, "already received");
    // The log has to be written before the packet is put together, since UserRecord and LogsOf
    // read it to show the reward as taken.
    logs.Add({{"unit", unitId}, {"reward", reward}, {"date", DateOf(call.world.Now())}});
    SendReward(call, static_cast<int>(rewardId));
    call.packet["eventUsers"] = {{"upserted", {UserRecord(call, unit)}}};
    call.packet["eventRewardLogs"] = LogsOf(call);
}

void GiveUnitReward(Call& call) {
    const json::object unit = UnitIn(call);
    // CountOf gives 0 for contributions and bingo, so units of those types with a goal above 0 are
    // refused here; their steps are rewarded by GiveStepReward.
    Require(CountOf(call.player, NumberOf(unit, "type_id"), BeginOf(call.world, unit)) >=
                    NumberOf(unit, "goal") &&
                NumberOf(unit, "reward") != 0,
            "not done");
    Take(call, unit, 0, RewardOf(call, unit));
}
void GiveStepReward(Call& call) {
    // The request names the "srl" of a reward's row, and this row leads to its unit. The unit's
    // type then decides what is measured, so the client can't choose it.
    const json::object reward =
        Row(call.world, "rewards", "srl", call.arguments.Get("eventRewardId", std::int64_t{0}));
    const json::object unit = Row(call.world, "units", "id", NumberOf(reward, "event_unit_id"));
    const DateTime begin = BeginOf(call.world, unit);
    const std::int64_t type = NumberOf(unit, "type_id");
    // Bingo counts the lines of the board, and contributions count for everybody together if
    // "check_val1" is 1, or else for this player alone. Other types have no steps: their -1 stays
    // below any goal_min from 0 up.
    const std::int64_t value =
        type == BingoComplete  ? NumberOf(BoardOf(call, NumberOf(unit, "event_id")), "bingo_line")
        : type != Contribution ? -1
        : NumberOf(unit, "check_val1") == 1 ? ContributionOfAll(call.world, begin)
                                            : ContributionOf(call.world, call.player, begin);
    Require(value >= NumberOf(reward, "goal_min"), "not reached");
    Take(call, unit, NumberOf(reward, "srl"), NumberOf(reward, "reward"));
}

void GetWorldEventPoint(Call& call) {
    call.reply["recordValue"] = ContributionOfAll(call.world, BeginOf(call.world, UnitIn(call)));
}

struct Place {
    std::int64_t points;
    std::uint64_t uid;
};
// All players, beginning with who has contributed most.
std::vector<Place> RankingOf(World& world, DateTime begin, DateTime end = DateTime::MaxValue) {
    std::vector<Place> places;
    for (auto& [uid, holder] : world.holders())
        if (uid >= World::firstPlayer) places.push_back({ContributionOf(world, holder, begin, end), uid});
    std::ranges::sort(places, [](const Place& a, const Place& b) {
        // Negated points put the highest first, and equal ones are ordered by the lower uid, so
        // the ranking comes out the same each time. Of 500 points for uid 7, 500 for uid 3 and 900
        // for uid 9, the order is 9, 3, 7.
        return std::pair(-a.points, a.uid) < std::pair(-b.points, b.uid);
    });
    return places;
}

void GetEventRank(Call& call) {
    const std::vector<Place> places = RankingOf(call.world, BeginOf(call.world, UnitIn(call)));
    json::array ranks;
    for (std::size_t i = 0; i < places.size(); ++i) {
        json::object rank{{"rank", i},
                          {"id", places[i].uid},
                          {"point", places[i].points},
                          {"nickName", NationNameOf(call.world.Of(places[i].uid))}};
        // The player's own row is copied before the list below may move it away. The loop runs
        // past the first ten for its sake. The percentage counts places from one: the third of 60
        // gets 5.
        if (places[i].uid == call.player.uid) {
            call.reply["myRank"] = rank;
            call.reply["myRankPct"] = 100.0 * static_cast<double>(i + 1) / static_cast<double>(places.size());
        }
        if (ranks.size() < 10) ranks.push_back(std::move(rank));
    }
    call.reply["ranklist"] = std::move(ranks);
}

// Sends the reward for the player's place in last month's ranking, once.
void GiveRankReward(Call& call) {
    // On any day in April this is the range from March 1 up to, but without, April 1. In January,
    // AddMonths goes back into the year before.
    const DateTime today = call.world.Now().date(), end = *DateTime::Make(today.year(), today.month(), 1),
                   begin = end.AddMonths(-1);
    // Who did nothing last month gets no reward, even if the place alone would earn one.
    if (ContributionOf(call.world, call.player, begin, end) == 0) return;
    const std::vector<Place> places = RankingOf(call.world, begin, end);
    const auto rank = std::ranges::find(places, call.player.uid, &Place::uid) - places.begin() + 1;
    constexpr int ofRanks = 2;  // RewardConditionType::RankNumberRange
    // Uses the rewards as they stood at the beginning of last month, since those of today may
    // belong to another event.
    for (const json::value& each : RowsOn(call.world, "rewards", begin)) {
        const json::object& reward = each.as_object();
        const std::int64_t unit = NumberOf(reward, "event_unit_id");
        if (NumberOf(reward, "condition_type") != ofRanks || rank < NumberOf(reward, "goal_min") ||
            rank > NumberOf(reward, "goal_max") || call.player["_eventRewards"].First("unit", unit))
            continue;
        // The log is written within the loop, so that a later row of the same unit finds it and is
        // passed over.
        call.player["_eventRewards"].Add(
            {{"unit", unit}, {"reward", NumberOf(reward, "srl")}, {"date", DateOf(call.world.Now())}});
        SendReward(call, Number(reward, "reward"));
    }
}

// A random opening may hit a cell that is open already; a sure one costs more sand and never does.
void OpenBingo(Call& call) {
    const json::object unit = UnitIn(call);
    const bool isSure = call.arguments.Get("openType", 0) == 1;
    Require(NumberOf(unit, "type_id") == BingoOpen, "no board");
    // The unit holds both prices: "check_val1" for a random opening and "check_val2" for a sure
    // one.
    const std::int64_t price = NumberOf(unit, isSure ? "check_val2" : "check_val1");
    json::object& board = BoardOf(call, NumberOf(unit, "event_id"));
    Require(NumberOf(board, "bingo_point") >= price, "not enough");
    constexpr int cells = 28, specialCells = 0xE000000;
    const std::int64_t before = NumberOf(board, "bingo_board");
    std::vector<int> offered;
    // A random opening draws from all 28 cells, a sure one only from those still closed. Only a
    // sure one can thus find nothing to open.
    for (int cell = 0; cell < cells; ++cell)
        if (!isSure || (before >> cell & 1) == 0) offered.push_back(cell);
    Require(!offered.empty(), "all are open");
    const int opened =
        offered[static_cast<std::size_t>(call.world.Draw(0, static_cast<int>(offered.size()) - 1))];
    // The shift binds tighter than the "or", so this sets just the drawn bit. If the cell was open
    // already, the board stays as it was, but the price is still spent.
    const std::int64_t after = before | std::int64_t{1} << opened;
    board["bingo_board"] = after;
    board["bingo_line"] = LinesOf(after);
    board["spent"] = NumberOf(board, "spent") + price;

    json::object basic, special;
    GiveReward(call, EnumData::RewardType::Normal, Number(unit, "reward"), basic);
    constexpr int ofAllSpecial = 6500005;
    // Holds only for the opening that completes the three special cells: before it at least one
    // was closed. Later openings find them all open and bring no second reward.
    if ((after & specialCells) == specialCells && (before & specialCells) != specialCells)
        special = SendReward(call, ofAllSpecial);
    // BoardOf is called again because it works out the remaining sand from "spent", which has just
    // grown.
    call.packet = {{"eventBingoUsers", {{"upserted", {BoardOf(call, NumberOf(unit, "event_id"))}}}},
                   {"openIdx", opened},
                   {"basicRewards", std::move(basic)},
                   {"openRewards", json::object()},
                   {"specialRewards", std::move(special)}};
}

// The three paths for steps share a handler, as the reward's unit tells it what to measure.
const Serves customEvents({{"/customEvent/getAvailableEvent", GetAvailableEvent},
                           {"/customEvent/getEventInfo", GetEventInfo},
                           {"/customEvent/giveReward", GiveUnitReward},
                           {"/customEvent/giveEventReward", GiveStepReward},
                           {"/customEvent/giveWorldEventReward", GiveStepReward},
                           {"/customEvent/giveBingoCompleteReward", GiveStepReward},
                           {"/customEvent/getWorldEventPoint", GetWorldEventPoint},
                           {"/customEvent/getEventRank", GetEventRank},
                           {"/customEvent/giveEventRankReward", GiveRankReward},
                           {"/customEvent/openBingo", OpenBingo}});

}  // namespace
