#include "server/commerce/event_calendar.h"

#include "core/game_time.h"
#include "server/call.h"

namespace {

struct Season {
    std::int64_t number;  // counts the weeks or months
    DateTime begin, end;
};
std::optional<Season> SeasonOf(const json::object& row, DateTime day) {
    const std::string every = JsonObject(row).Get("every", "");
    if (every == "month") {
        const DateTime begin = *DateTime::Make(day.year(), day.month(), 1);
        return Season{(day.year() - 2020) * 12 + day.month() - 1, begin, begin.AddMonths(1)};
    }
    if (every == "week") {
        const DateTime begin = Util::BeginOfWeek(day, DayOfWeek::Monday);
        const DateTime first = *DateTime::Make(2020, 1, 6);
        return Season{static_cast<std::int64_t>((begin - first).totalDays()) / 7, begin,
                      begin + TimeSpan::FromDays(7)};
    }
    return std::nullopt;
}
bool IsInTurn(const json::object& row, const Season& season) {
    const auto turn = JsonObject(row).Get("turn", std::vector<int>());
    return turn.size() < 2 || turn[1] < 1 || season.number % turn[1] == turn[0];
}

const json::object* Find(const World& world, std::string_view table, std::int64_t id) {
    for (const json::value& row : world.EventRows(table))
        if (NumberOf(row.as_object(), "id") == id) return &row.as_object();
    return nullptr;
}
// The event to which a row belongs.
const json::object* EventOf(const World& world, const json::object& row) {
    if (row.contains("event_unit_id")) {
        const json::object* const unit = Find(world, "units", NumberOf(row, "event_unit_id"));
        return unit ? EventOf(world, *unit) : nullptr;
    }
    return row.contains("event_id") ? Find(world, "events", NumberOf(row, "event_id")) : &row;
}

}  // namespace

json::array RowsOn(const World& world, std::string_view table, DateTime day) {
    constexpr std::int64_t idsOfSeason = 10'000;
    json::array rows;
    for (const json::value& each : world.EventRows(table)) {
        json::object row = each.as_object();
        const json::object* const event = EventOf(world, row);
        if (!event) continue;
        if (const std::optional<Season> season = SeasonOf(*event, day)) {
            if (!IsInTurn(*event, *season)) continue;
            for (const char* const id : {"id", "srl", "event_id", "event_unit_id"})
                if (row.contains(id)) row[id] = NumberOf(row, id) + season->number * idsOfSeason;
            if (row.contains("every")) {
                row["start_date"] = DateOf(season->begin);
                row["end_date"] = DateOf(season->end);
            }
        }
        rows.push_back(std::move(row));
    }
    return rows;
}

json::array PresentRows(const World& world, std::string_view table) {
    return RowsOn(world, table, world.Now().date());
}

std::optional<EventSale> SaleOf(const World& world, int productId) {
    const auto sells = [=](const json::value& shop) {
        return std::ranges::count(JsonObject(shop).Get("products", std::vector<int>()), productId) > 0;
    };
    const json::array present = PresentRows(world, "eventShops");
    if (const auto shop = std::ranges::find_if(present, sells); shop != present.end()) {
        const JsonObject told(*shop);
        const DateTime now = world.Now();
        return EventSale{shop->as_object(), told.Get("start_date", DateTime::MinValue) <= now &&
                                                now < told.Get("end_date", DateTime::MaxValue)};
    }
    if (std::ranges::any_of(world.EventRows("eventShops"), sells)) return EventSale{};
    return std::nullopt;
}
