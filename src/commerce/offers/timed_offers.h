// Offers that last for some time, in some countries: rows with a start, an end and a country mask.
#pragma once

#include "core/build.h"
#include "core/game_time.h"
#include "data/table.h"
#include "net/server_time.h"

struct SalePeriod {
    DateTime start, end;
    bool Holds(DateTime now) const { return start <= now && now < end; }
};

template <class Row>
SalePeriod SalePeriodOf(const Row& row) {
    return {Util::ReadDate(row.startDate).value_or(DateTime::MinValue),
            Util::ReadDate(row.endDate).value_or(DateTime::MinValue)};
}

template <class Row>
bool IsOnOffer(const Row& row) {
    return Util::OpenedContentByCountryCode(row.country) && SalePeriodOf(row).Holds(ServerTime::Now());
}

// The first row that runs now, or none.
template <class Row>
const Row* FindCurrentOffer(const Table<Row>& table) {
    return table.First(IsOnOffer<Row>);
}
