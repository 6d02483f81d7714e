/*
 * Keeps the player's record of one instance and works out from it what is possible now. Read takes
 * the server's values and links the matching Instances row, whose limits the other methods combine
 * with the dates and counts. Answers about time use ServerTime::Now() at each call, so they change
 * without new data. Whether the instance counts as open or closed follows from which of openDate
 * and closedDate is later.
 */
#include "player/missions/user_instance.h"

#include "core/enums/shops.h"
#include "core/game_time.h"
#include "data/tables/instances.h"
#include "net/server_time.h"
#include "player/goods/user_items.h"
#include "player/land/user_states.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"

namespace {
// Lets instData be followed without a null check, both before the first Read and for ids that have
// no row.
constexpr Instance unknownInstance = [] {
    Instance none{};
    none.eventType = -1;
    return none;
}();
}  // namespace

UserInstance::UserInstance() : instData(&unknownInstance) {}

void UserInstance::Read(const JsonObject& json) {
    json.Read("instance_id", instId);
    const Instance* const row = Rows<Instance>()[instId];
    instData = row ? row : &unknownInstance;
    json.Read("pos_x", posX);
    json.Read("pos_y", posY);
    json.Read("open_date", openDate);
    // An instance without a closed_date gets MinValue, which NeedToUpdateCoolTimeFlag takes as
    // never closed.
    closedDate = json.Get("closed_date", DateTime::MinValue);
    json.Read("day_count", dayCnt);
    json.Read("last_play_date", lastPlay);
    json.Read("total_count", totalCnt);
    json.Read("try_count", tryCnt);
    json.Read("stamp", stamp);
    // A missing "active" leaves the flag as it is, while a missing "is_new" clears that one. Both
    // go through the setters, so a change also sets needUpdate.
    SetActive(json.Get("active", int{m_active}) == 1);
    SetIsNew(json.Get("is_new", 0) == 1);

    const auto start = Util::ReadDate(json.Get("startDate", "")),
               end = Util::ReadDate(json.Get("endDate", ""));
    startDate = start.value_or(DateTime::MinValue);
    endDate = end.value_or(DateTime::MinValue);
    // The period only counts if both dates can be read and lie in order. Otherwise isDateValid is
    // true at any time.
    hasTimeLimit = start && end && *start < *end;
    deserializeCallback.Raise();
}

// ---- Times

bool UserInstance::isDateValid() const {
    const DateTime now = ServerTime::Now();
    return !hasTimeLimit || (startDate <= now && now <= endDate);
}
TimeSpan UserInstance::remainedTime() const {
    // Opened at 10:00 with an expire of 30, this gives 10 minutes at 10:20 and minus 10 at 10:40.
    // Once closed it gives zero, which isExpired doesn't take as expired.
    return openDate > closedDate ? openDate + TimeSpan::FromMinutes(instData->expire) - ServerTime::Now()
                                 : TimeSpan();
}
// An expire of 0 means that the instance has no end, so the time left isn't looked at.
bool UserInstance::isExpired() const { return instData->expire > 0 && remainedTime() < TimeSpan(); }
TimeSpan UserInstance::remainedCoolTime() const {
    return closedDate > openDate ? closedDate + TimeSpan::FromMinutes(instData->coolTime) - ServerTime::Now()
                                 : TimeSpan();
}
bool UserInstance::isOnCoolTime() const { return instData->coolTime > 0 && remainedCoolTime() > TimeSpan(); }

// Closed at 12:00 with a coolTime of 60, this turns true just after 13:00 and stays so until the
// save flag holds coolTimeFlagVal or the instance opens again.
bool UserInstance::NeedToUpdateCoolTimeFlag() const {
    if (m_active || instData->coolTimeFlag <= 0 || instData->coolTime <= 0) return false;
    if (closedDate == DateTime::MinValue || closedDate < openDate) return false;
    const auto& flag = (*Mine().saveflags)[instData->coolTimeFlag];
    if (flag && flag->saveValue == instData->coolTimeFlagVal) return false;
    return closedDate + TimeSpan::FromMinutes(instData->coolTime) < ServerTime::Now();
}
std::string UserInstance::remainEndDateString() const {
    return Util::GetRemainingTime(endDate - ServerTime::Now(), 1);
}

// ---- Clearing

bool UserInstance::IsCleared() const { return !m_active && dayCnt >= instData->dayCnt; }

// Free clears are used before tickets. With a needAutoTicket of 3 and 1 free clear, 2 tickets are
// missing: owning 2 gives CanTicketAutoClearWithFree, owning 1 NotEnoughTicket. IsAbleAutoClear
// compares with >=, so the states that allow clearing must stay last in the enum.
UserInstance::AutoClearState UserInstance::GetAutoClearState() const {
    using enum AutoClearState;
    if (instData->autoClear != 1) return NotAvailableInstance;
    if (!HasAllStamps()) return NotEnoughStamp;
    const MyUserData& mine = Mine();
    const int free = mine.dailyCounts->GetCanFreeClearInstanceCount();
    const int missing = instData->needAutoTicket - free;
    if (missing <= 0) return CanFreeAutoClear;
    if (mine.items->GetItemCount(autoClearTicket) < missing) return NotEnoughTicket;
    return free < 1 ? CanTicketAutoClear : CanTicketAutoClearWithFree;
}

// The instance needn't be open: a closed one with battles left today passes too. Its state must
// have a record and be conquered.
bool UserInstance::IsAbleExpedition() const {
    if (IsCleared() || !HasAllStamps() || instData->autoClear != 1) return false;
    if (instData->eventType != ToInt(EnumData::EventType::Normal)) return false;
    const auto& state = (*Mine().states)[instData->state];
    return state && state->isConquered;
}
