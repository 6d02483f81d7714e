/*
 * Scans all attendance records for the latest date and the greatest seq, starting from a floor
 * that an empty list returns.
 */
#include "player/goods/user_attends.h"

#include "player/user_data.h"

PLAYER_PART(UserAttends)

DateTime UserAttends::lastRegDate() const {
    DateTime last = *DateTime::Parse("1900-12-31 00:00:00");
    for (const Pointer& attend : *this) last = std::max(last, attend->regdate);
    return last;
}
int UserAttends::lastSeq() const {
    int last = 0;
    for (const Pointer& attend : *this) last = std::max(last, attend->seq);
    return last;
}
