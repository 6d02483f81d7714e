/*
 * Turns a place in the hall into the page to show, and decides which place and which instance the
 * player sees first. Pages are built anew on each call from the static tables, the user's records
 * and the server's clock, so they hold no state of their own. The one thing kept between sessions
 * is the choice per day of the week, which Remember writes to the device's preferences and Choose
 * reads back. Callers change a place with Turn, get its page and then let Choose pick from the
 * page's instances.
 */
#include "modes/instances/instance_pages.h"

#include "core/game_time.h"
#include "core/texts/time_texts.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/server_time.h"
#include "player/land/user_states.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

using EnumData::EventType;

namespace {

using InstancePages::silverMines, InstancePages::training, InstancePages::weekdays;

// Null when the user has no record of the instance, so callers test the result.
const UserInstance* FindRecord(const Instance& row) { return (*Mine().instances)[row.id].get(); }
// Playable means that the record is active and today's count is still below the limit in the
// table.
bool IsPlayable(const Instance& row) {
    const UserInstance* const record = FindRecord(row);
    return record && record->active() && record->dayCnt < row.dayCnt;
}
DayOfWeek Today() { return Util::CalcDayOfWeek(ServerTime::Now()); }
// Adding 7 keeps the sum from going negative for a step back: day 0 with step -1 gives 6 % 7 = 6,
// and day 6 with step 1 gives 7 % 7 = 0.
DayOfWeek DayAfter(DayOfWeek day, int step) { return DayOfWeek{(ToInt(day) + step + 7) % 7}; }

std::vector<const Instance*> OpenOn(int categoryId, DayOfWeek day) {
    std::vector<const Instance*> open;
    for (const Instance* const row : PermanentDataUtil::GetSpecialIntancesByType(categoryId))
        if (PermanentDataUtil::CheckInstanceWeekday(*row, day)) open.push_back(row);
    return open;
}

// Wraps around the sorted list: of 5 states, the first with step -1 gives (0 - 1 + 5) % 5 = 4, the
// last one. The step must not go back further than the number of states. An unknown id comes back
// unchanged, which also keeps an empty list away from the modulo.
int NeighbourOf(int stateId, int step) {
    const auto states = PermanentDataUtil::GetSortedStateList();
    const auto at = std::ranges::find(states, stateId, &State::id);
    if (at == states.end()) return stateId;
    const auto count = std::ssize(states);
    return states[static_cast<std::size_t>((at - states.begin() + step + count) % count)]->id;
}
// The view points into the table's row, so it is valid for as long as that row is.
std::string_view NameOf(int stateId) {
    const State* const state = Rows<State>()[stateId];
    return state ? std::string_view(state->name) : "";
}

InstancePage PageOfState(int stateId) {
    const State* const state = Rows<State>()[stateId];
    if (!state) return {};
    const auto instances = PermanentDataUtil::GetNormalInstancesByStateId(stateId);
    return {.title = state->name,
            .levels = {"LV.{0}~{1}", state->instanceMinLv, state->instanceMaxLv},
            .picture = std::to_string(stateId),
            .instances = {instances.begin(), instances.end()},
            .previous = NameOf(NeighbourOf(stateId, -1)),
            .next = NameOf(NeighbourOf(stateId, 1))};
}
InstancePage PageOfCategory(int categoryId, DayOfWeek day) {
    InstancePage page;
    page.picture = std::to_string(categoryId);
    if (categoryId == weekdays) {
        page.title = Util::GetDayOfWeekFullString(day);
        page.previous = Util::GetDayOfWeekFullString(DayAfter(day, -1));
        page.next = Util::GetDayOfWeekFullString(DayAfter(day, 1));
    } else if (const auto* const category = Rows<SpecialInstance>()[categoryId]) {
        page.title = category->name;
    }
    // Weekday instances are filtered by the day that is shown, silver mines by the present day
    // whatever the place says. Other categories list their instances without regard to the day.
    if (categoryId == weekdays || categoryId == silverMines) {
        page.instances = OpenOn(categoryId, categoryId == weekdays ? day : Today());
    } else {
        const auto all = PermanentDataUtil::GetSpecialIntancesByType(categoryId);
        page.instances = {all.begin(), all.end()};
    }
    return page;
}
InstancePage LimitedPage() {
    InstancePage page;
    page.title = "한정 사건";
    page.picture = "Limited";
    for (const auto& record : Mine().instances->GetLimitedUserInstances(false))
        page.instances.push_back(record->instData);
    return page;
}

// The user's id is part of the key, so that accounts on one device remember their choices
// separately.
std::string KeyOf(DayOfWeek day) {
    return Format("InstanceTabSpecial_WeekInstId_{0}_{1}", Mine().info->uid, ToInt(day));
}

}  // namespace

InstancePage InstancePages::Get(const LastInstanceInfo& place) {
    switch (place.Mode) {
        case EventType::Normal:
            return PageOfState(place.StateId);
        case EventType::Special:
            return PageOfCategory(place.CategoryId, place.Day);
        case EventType::Limited:
            return LimitedPage();
        default:
            return {};
    }
}

LastInstanceInfo InstancePages::First(EventType mode) {
    LastInstanceInfo place{.Mode = mode};
    if (mode != EventType::Normal) return place;
    const auto states = PermanentDataUtil::GetSortedStateList();
    // The fallback when no state is conquered yet.
    if (!states.empty()) place.StateId = states.front()->id;
    bool isConquered = false;
    for (const State* const state : states | std::views::reverse) {
        const auto& record = (*Mine().states)[state->id];
        if (!record || !record->isConquered) continue;
        // Going from the last state to the first, the first conquered one found is taken even if
        // it is cleared; after that, one with something left replaces it and ends the search. With
        // A, B and C conquered and only C cleared, C is noted first and then B wins. If all three
        // are cleared, it stays C.
        if (!std::exchange(isConquered, true) || !record->AllInstancesCleared()) place.StateId = state->id;
        if (!record->AllInstancesCleared()) break;
    }
    return place;
}
LastInstanceInfo InstancePages::Category(int categoryId) {
    return {.Mode = EventType::Special, .CategoryId = categoryId, .Day = Today()};
}

void InstancePages::Turn(LastInstanceInfo& place, int step) {
    // The old instance belongs to the page being left; without it, Choose picks afresh on the new
    // page.
    place.InstanceId = -1;
    if (place.Mode == EventType::Normal)
        place.StateId = NeighbourOf(place.StateId, step);
    else
        place.Day = DayAfter(place.Day, step);
}

const Instance* InstancePages::Choose(const LastInstanceInfo& place,
                                      const std::vector<const Instance*>& seen) {
    // Ids are looked up among the instances seen, so an expired or foreign one is not found and
    // the next rule applies.
    const auto find = [&](int id) { return std::ranges::find(seen, id, &Instance::id); };
    auto chosen = find(place.InstanceId);
    const bool isSpecial = place.Mode == EventType::Special;
    // Where nothing is stored the id is -1, which leaves the choice to the rules below.
    if (chosen == seen.end() && isSpecial && place.CategoryId == weekdays)
        chosen = find(engine::Stored().GetInt(KeyOf(place.Day), -1));
    if (chosen != seen.end()) return *chosen;
    if (seen.empty()) return nullptr;
    const Instance* best = seen.front();
    // Silver mines prefer the highest rank that can still be played. With ranks 10, 20 and 30
    // where 30 is used up for today, 20 is chosen; if none is playable, the first one stays.
    if (isSpecial && place.CategoryId == silverMines)
        for (const Instance* const row : seen)
            if (IsPlayable(*row) && row->rank > best->rank) best = row;
    return best;
}
void InstancePages::Remember(const LastInstanceInfo& place) {
    if (place.Mode == EventType::Special && place.CategoryId == weekdays)
        engine::Stored().SetInt(KeyOf(place.Day), place.InstanceId);
}

bool InstancePages::IsThere(const LastInstanceInfo& place) {
    // The list is moved into a local first, since the iterators compared below must not outlive
    // it.
    const auto instances = Get(place).instances;
    return std::ranges::find(instances, place.InstanceId, &Instance::id) != instances.end();
}
bool InstancePages::IsCleared(DayOfWeek day) {
    // One cleared instance is enough; a day without instances gives false.
    return std::ranges::any_of(OpenOn(weekdays, day), [](const Instance* row) {
        const UserInstance* const record = FindRecord(*row);
        return record && record->IsCleared();
    });
}

// ---- Categories

std::vector<const Instance*> InstancePages::OpenToday(int categoryId) { return OpenOn(categoryId, Today()); }

LocalizedText InstancePages::EntranceText(const SpecialInstance& category) {
    const auto today = OpenToday(category.id);
    // The lowest rank demanded today decides: with instances from rank 20 and 30, a player of rank
    // 15 is told 20. If nothing is open today, there is no rank to check.
    const auto easiest = std::ranges::min_element(today, {}, &Instance::minRank);
    if (easiest != today.end() && Mine().info->level() < (*easiest)->minRank)
        return {"군주 랭크 {0} 부터 가능", (*easiest)->minRank};
    const auto isActive = [](const Instance* row) {
        const UserInstance* const record = FindRecord(*row);
        return record && record->active();
    };
    // The values match entranceType in the table: 0 and 1 put a number into the description, 2
    // shows it as it is, and higher ones show nothing.
    enum EntranceType { counted, countedToo, plain };
    if (category.entranceType == plain) return category.entranceDesc;
    if (category.entranceType > plain) return {};
    const auto silver = PermanentDataUtil::GetSpecialIntancesByType(silverMines);
    // Silver mines count their active instances, including those not open today, while weekdays
    // give just 1 or 0. With three active ones the number is 3 for the mines but 1 for the
    // weekdays.
    const auto left = category.id == silverMines ? std::ranges::count_if(silver, isActive)
                      : category.id == weekdays  ? std::ranges::any_of(today, isActive)
                                                 : 0;
    return {category.entranceDesc, left};
}

LocalizedText InstancePages::TimeText(const SpecialInstance& category) {
    if (category.id == training) return {};
    // What remains of the day is given in its largest unit, rounded down: at 21:30 it is 2 hours,
    // at 23:15 it is 45 minutes.
    const TimeSpan left = TimeSpan::FromDays(1) - Util::GetGMTTime(ServerTime::Now()).timeOfDay();
    if (left.totalHours() >= 1) return {"{0} 시간 남음", left.hours()};
    if (left.totalMinutes() >= 1) return {"{0} 분 남음", left.minutes()};
    return {"{0} 초 남음", left.seconds()};
}
