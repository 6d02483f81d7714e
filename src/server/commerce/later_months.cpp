#include "server/commerce/later_months.h"

#include "core/date_time.h"
#include "core/texts/format.h"
#include "engine/drawing/text.h"

namespace {

struct Calendar {
    const char *months, *begin, *end, *pattern;  // a table, its columns with dates, and how these are written
    // The table of what the months bring, and its column with the month's id; none when all is in one row.
    const char *gifts = nullptr, *month = nullptr;
};
constexpr Calendar calendars[] = {
    {"EventDailyGifts", "startdate", "enddate", "yyyy/MM/dd", "DailyGifts", "eventdailygift"},
    {"SeasonPasses", "startDate", "endDate", "yyyy-MM-dd HH:mm:ss", "SeasonPassRewards", "seasonPassID"},
    {"ExchangeShops", "startDate", "endDate", "yyyy-MM-dd HH:mm:ss"},
    {"BoxShops", "startDate", "endDate", "yyyy-MM-dd HH:mm:ss"},
};

using Row = std::vector<std::string>;

struct Sheet {
    explicit Sheet(std::string_view file) {
        for (const std::string_view line : text::SplitFilled(file, '\n')) {
            const auto cells = text::Split(line, '\t');
            rows.emplace_back(cells.begin(), cells.end());
        }
        id = Column("id");
        for (std::size_t i = 1; i < rows.size(); ++i) lastId = std::max(lastId, std::stoi(rows[i][id]));
    }
    std::size_t Column(const std::string& name) const {
        const auto isIt = [&](const std::string& heading) { return heading.starts_with(name + ":"); };
        return static_cast<std::size_t>(std::ranges::find_if(rows.at(0), isIt) - rows[0].begin());
    }
    void Add(Row row, std::size_t place) {
        row[id] = std::to_string(++lastId);
        rows.insert(rows.begin() + static_cast<std::ptrdiff_t>(place), std::move(row));
    }
    std::string file() const {
        std::string text;
        for (const Row& row : rows)
            for (const std::string& cell : row) text += cell + (&cell == &row.back() ? '\n' : '\t');
        return text;
    }

    std::vector<Row> rows;  // the headings first
    std::size_t id = 0;     // the column
    int lastId = 0;
};

}  // namespace

std::map<std::string, std::string> AddLaterMonths(
    const std::function<std::optional<std::string>(const std::string& path)>& read, int lastYear) {
    std::map<std::string, std::string> files;
    for (const Calendar& calendar : calendars) {
        const auto pathOf = [](const char* table) { return Format("PermanentData/{0}.asset", table); };
        const auto monthsFile = read(pathOf(calendar.months));
        const auto giftsFile = calendar.gifts ? read(pathOf(calendar.gifts)) : std::nullopt;
        if (!monthsFile || (calendar.gifts && !giftsFile)) continue;
        Sheet months(*monthsFile);
        std::optional<Sheet> gifts;
        if (giftsFile) gifts.emplace(*giftsFile);
        const std::size_t begin = months.Column(calendar.begin), end = months.Column(calendar.end),
                          month = gifts ? gifts->Column(calendar.month) : 0;

        std::multimap<DateTime, Row> year;  // the last twelve months, by their first day
        for (const Row& row : months.rows) {
            const auto first = DateTime::Parse(row.at(begin)), last = DateTime::Parse(row.at(end));
            if (first && last && (*last - *first).days() <= 31) year.emplace(*first, row);
        }
        if (year.empty()) continue;
        const DateTime latest = year.rbegin()->first;
        year.erase(year.begin(), year.upper_bound(latest.AddMonths(-12)));

        const std::size_t knownMonths = months.rows.size();
        const std::vector<Row> knownGifts = gifts ? gifts->rows : std::vector<Row>();
        for (int years = 1; latest.year() + years <= lastYear + 1; ++years)
            for (auto [first, row] : year) {
                const std::string model = row[months.id];
                // The day after the end is the same each year, while February has another last day.
                const TimeSpan day = TimeSpan::FromDays(1);
                const auto later = [&](DateTime date) { return date.AddMonths(12 * years); };
                if (later(first).year() > lastYear) break;
                row[begin] = later(first).ToString(calendar.pattern);
                row[end] = (later(*DateTime::Parse(row[end]) + day) - day).ToString(calendar.pattern);
                // Later months stand before the others: clients take a day's first feast, and an old one
                // never ends.
                months.Add(std::move(row), 1);
                for (Row gift : knownGifts)
                    if (gift.at(month) == model) {
                        gift[month] = std::to_string(months.lastId);
                        gifts->Add(std::move(gift), gifts->rows.size());
                    }
            }
        if (months.rows.size() == knownMonths) continue;
        files[pathOf(calendar.months)] = months.file();
        if (gifts) files[pathOf(calendar.gifts)] = gifts->file();
    }
    return files;
}
