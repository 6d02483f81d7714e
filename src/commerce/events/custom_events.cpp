/*
 * Reads the server's event records and works out from them which events the player sees, how far a
 * task has come and which rewards wait. Deserialize fills the collections from one packet, and the
 * rules join them by id: units belong to an event, and rewards and the player's record to a unit.
 * CheckEventState sums this up for one event by way of ValueOf, isClear and canGetReward. The
 * progress of world units doesn't come with these records: the caller has to put it into
 * worldRecordValues, or it counts as 0.
 */
#include "commerce/events/custom_events.h"

#include "core/game_time.h"
#include "core/texts/languages.h"
#include "net/server_time.h"
#include "player/my_user_data.h"

using EnumData::RewardConditionType;

// ---- Reading

static void AppendRewards(const JsonObject& json, std::vector<RewardInfo>& rewards) {
    // Without the key, the rewards read before stay as they are.
    if (json.Find("rewards")) rewards = RewardInfo::Deserialize(json.Object("rewards"));
}

void EventFilter::Read(const JsonObject& json) {
    const JsonObject user = json.Object("userFilter");
    // A range with fewer than two numbers leaves both limits as they were, -1 in a new filter.
    if (const auto range = user.Get("userRankRange", std::vector<int>()); range.size() > 1) {
        rankMin = range[0];
        rankMax = range[1];
    }
    user.Read("userCreate", createDate);
    user.Read("userPlatform", platformCode);
}
bool EventFilter::Check() const {
    const UserInfo& mine = *Mine().info;
    // The level counts only when the minimum is above 0 and the maximum not below it. With 10 and
    // 30, levels 10 to 30 pass, while 9 and 31 don't; the defaults of -1 skip the test.
    if (rankMin > 0 && rankMax >= rankMin && (mine.level() < rankMin || mine.level() > rankMax)) return false;
    return mine.regDate >= createDate &&
           (platformCode == -1 || Util::OpenedContentByPlatformTypeCode(platformCode));
}

void CustomEventIngame::Read(const JsonObject& json) {
    json.Read("id", id);
    json.Read("order_id", orderId);
    json.Read("type", type);
    json.Read("title", title);
    json.Read("description", description);
    json.Read("image_path", imagePath);
    for (const auto& [key, date] : {std::pair("start_date", &startDate), {"end_date", &endDate}}) {
        // If Read runs on a record that has its dates already, a missing key must leave them
        // alone, since another conversion would shift them twice. DateTime::MinValue stands for no
        // date and isn't converted either.
        if (!json.Find(key)) continue;
        json.Read(key, *date);
        if (*date != DateTime::MinValue) *date = Util::GetGMTTime(*date);
    }
    if (json.Find("check_json")) json.Read("check_json", filter);
}
bool CustomEventIngame::IsActivated() const {
    // The present time is converted like the dates in Read, so that they can be compared. The
    // start belongs to the event, the end doesn't.
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    return startDate <= now && now < endDate && filter.Check();
}

void CustomEventUnit::Read(const JsonObject& json) {
    json.Read("id", id);
    json.Read("event_id", eventId);
    json.Read("order_id", orderId);
    json.Read("type_id", typeId);
    json.Read("goal", goal);
    json.Read("description", description);
    json.Read("description2", description2);
    json.Read("check_val1", checkVal1);
    json.Read("check_val2", checkVal2);
    AppendRewards(json, rewards);
}
void CustomEventUser::Read(const JsonObject& json) {
    json.Read("event_unit_id", eventUnitId);
    json.Read("record_value", recordValue);
    json.Object("reward_result").Read("rewardSrl", rewardSrl);
    json.Read("reward_date", rewardDate);
}
void CustomEventReward::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("event_unit_id", eventUnitId);
    json.Read("order_id", orderId);
    json.Read("condition_type", conditionType);
    json.Read("description", description);
    json.Read("goal_min", goalMin);
    json.Read("goal_max", goalMax);
    AppendRewards(json, rewards);
}
void BingoEventUser::Read(const JsonObject& json) {
    json.Read("event_ingame_id", eventIngameId);
    json.Read("bingo_board", bingoBoard);
    json.Read("bingo_point", bingoPoint);
    json.Read("bingo_line", bingoLine);
}

void CustomEvents::Deserialize(const JsonObject& packet) {
    ingames.Deserialize(packet);
    units.Deserialize(packet);
    users.Deserialize(packet);
    rewards.Deserialize(packet);
    rewardLogs.Deserialize(packet);
    bingoUsers.Deserialize(packet);
}

// ---- Rules

bool CustomEventReward::CanBeGivenFor(std::int64_t value) const {
    // A number that has no case here ends in default and gives nothing. Both rank conditions
    // include their two limits.
    switch (RewardConditionType{conditionType}) {
        case RewardConditionType::PointOver:
            return value >= goalMin;
        case RewardConditionType::RankNumberRange:
        case RewardConditionType::RankPercentRange:
            return goalMin <= value && value <= goalMax;
        default:
            return false;
    }
}

// The lines are the cell's row, its column and the diagonals; the special cells are a line of their own.
std::vector<int> BingoEventUser::LinesThrough(int cell) {
    // Bits 25, 26 and 27, the three special cells.
    if (cell >= cells) return {0xE000000};
    const int row = cell / width, column = cell % width;
    // For cell 7, in row 1 and column 2, the row is bits 5 to 9 (0x3E0) and the column bits 2, 7,
    // 12, 17 and 22 (0x421084). Cell 12 in the middle lies on both diagonals and so gets four
    // lines.
    std::vector<int> lines{0x1F << (row * width), 0x108421 << column};
    if (row == column) lines.push_back(0x1041041);
    if (row + column == width - 1) lines.push_back(0x111110);
    return lines;
}
bool BingoEventUser::IsInLine(int board, int cell) {
    return std::ranges::any_of(LinesThrough(cell), [board](int line) { return (board & line) == line; });
}

template <class Record, class Matches>
static std::vector<const Record*> Sorted(const Records<Record>& records, const Matches& matches) {
    // The pointers refer to the collection's own records and hold only as long as it keeps them.
    std::vector<const Record*> found;
    for (const auto& record : records)
        if (matches(*record)) found.push_back(record.get());
    // Records with the same orderId stay in the order of the collection.
    std::ranges::stable_sort(found, {}, &Record::orderId);
    return found;
}

// An event with a waiting reward is also shown to players whom its filter leaves out.
std::vector<const CustomEventIngame*> CustomEvents::GetEvents() const {
    return Sorted(ingames, [this](const CustomEventIngame& event) {
        return event.filter.Check() || CheckEventState(event).isNew;
    });
}
std::vector<const CustomEventUnit*> CustomEvents::GetEventUnits(std::uint64_t eventId) const {
    return Sorted(units, [=](const CustomEventUnit& unit) { return unit.eventId == eventId; });
}
std::vector<const CustomEventReward*> CustomEvents::GetRewards(std::uint64_t unitId) const {
    return Sorted(rewards, [=](const CustomEventReward& reward) { return reward.eventUnitId == unitId; });
}
const CustomEventUnit* CustomEvents::FindUnit(std::uint64_t eventId, CustomEventUnit::Type type) const {
    // Of several units of the type, the one with the lowest orderId is taken.
    for (const CustomEventUnit* const unit : GetEventUnits(eventId))
        if (unit->IsOf(type)) return unit;
    return nullptr;
}

int CustomEvents::ValueOf(const CustomEventUnit& unit) const {
    // This has to come first: the progress of a world unit is the sum of all players and not the
    // player's own record, which the last lines would give.
    if (unit.isWorldUnit()) {
        const auto value = worldRecordValues.find(unit.id);
        return value == worldRecordValues.end() ? 0 : value->second;
    }
    if (unit.IsOf(CustomEventUnit::Type::BingoComplete)) {
        // The board is filed under the event's id, not the unit's.
        const auto& board = bingoUsers[unit.eventId];
        return board ? board->bingoLine : 0;
    }
    const auto& user = users[unit.id];
    return user ? user->recordValue : 0;
}
bool CustomEvents::isClear(const CustomEventUnit& unit) const {
    const auto& user = users[unit.id];
    // The reward date decides; a unit without a record of the player hasn't been rewarded yet.
    return user && user->rewardDate != DateTime::MinValue;
}
bool CustomEvents::canGetReward(const CustomEventUnit& unit) const {
    // A record of the player is needed even where ValueOf reads the progress from elsewhere.
    return users[unit.id] && !isClear(unit) && ValueOf(unit) >= unit.goal;
}
bool CustomEvents::isClear(const CustomEventReward& reward) const {
    const auto& user = users[reward.eventUnitId];
    // Either source is enough: an entry in the log, or the serial in the player's record of the
    // unit.
    return rewardLogs[reward.srl] || (user && std::ranges::count(user->rewardSrl, reward.srl) > 0);
}
bool CustomEvents::canGetReward(const CustomEventReward& reward) const {
    const auto& unit = units[reward.eventUnitId];
    // Rewards of a ranking can't be taken by hand, and EntriesOf gives them no request either. A
    // reward whose unit isn't known can't be measured, so it is refused.
    return unit && !unit->IsOf(CustomEventUnit::Type::Ranking) && !isClear(reward) &&
           reward.CanBeGivenFor(ValueOf(*unit));
}

bool CustomEvents::CanOpenBingo(const CustomEventIngame& event) const {
    const CustomEventUnit* const opening = FindUnit(event.id, CustomEventUnit::Type::BingoOpen);
    const auto& board = bingoUsers[event.id];
    // checkVal1 is the price of a random opening. Whether the points also pay for a sure one, at
    // checkVal2, isn't asked here.
    return opening && board && board->HasClosedSigns() && board->bingoPoint >= opening->checkVal1;
}

CustomEvents::State CustomEvents::CheckEventState(const CustomEventIngame& event) const {
    const auto owned = GetEventUnits(event.id);
    // Events of this type are settled by their units alone. One without units has nothing waiting
    // but counts as clear, since all_of holds for an empty list.
    if (event.type == ToInt(CustomEventIngame::Type::Normal))
        return {std::ranges::any_of(owned, [this](const auto* unit) { return canGetReward(*unit); }),
                std::ranges::all_of(owned, [this](const auto* unit) { return isClear(*unit); })};
    State state;
    if (event.type != ToInt(CustomEventIngame::Type::World) &&
        event.type != ToInt(CustomEventIngame::Type::Bingo))
        return state;
    state.isNew = event.type == ToInt(CustomEventIngame::Type::Bingo) && CanOpenBingo(event);
    const auto& board = bingoUsers[event.id];
    // 28 set bits, 0xFFFFFFF: the 25 cells and the 3 special ones.
    constexpr int fullBoard = (1 << (BingoEventUser::cells + BingoEventUser::specialCells)) - 1;
    // The full board is only the starting value: a reward that isn't taken yet turns it to false
    // below, and &= can't bring it back.
    state.isClear =
        event.type == ToInt(CustomEventIngame::Type::Bingo) && board && board->bingoBoard == fullBoard;
    for (const CustomEventUnit* const unit : owned)
        for (const CustomEventReward* const reward : GetRewards(unit->id)) {
            state.isNew |= canGetReward(*reward);
            state.isClear &= isClear(*reward);
        }
    return state;
}
