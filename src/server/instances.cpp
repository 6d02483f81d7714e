// Instances that are cleared without a battle.
#include "data/tables/instances.h"
#include "data/permanent_data.h"
#include "player/user_instance.h"
#include "server/goods.h"
#include "server/towns.h"

using Key = ServerRecords::Key;

namespace {

struct CannotClear {
    // Points at the string literals thrown below, which outlive the throw.
    const char* errorCode;
};

// Refuses by throwing CannotClear, which AutoClear turns into an error code in the reply; the
// checks stand before the first change.
void Clear(Call& call) {
    const int id = call.arguments.Get("instanceId", 0);
    const Instance* const row = PermanentData::instance().instances[id];
    const json::object& known = call.player["instances"][static_cast<Key>(id)];
    if (!row || row->autoClear != 1 || NumberOf(known, "active") != 1)
        throw CannotClear{"inactivated instance"};
    if (NumberOf(known, "stamp") != 3) throw CannotClear{"not 3stamp"};

    json::object& counts = CountsOfToday(call);
    const int used = static_cast<int>(NumberOf(counts, "auto_clear_instance"));
    // The day's free allowance covers as much of the ticket price as it can. With a VIP value of
    // 3, 2 used and a price of 2, clamp(3 - 2, 0, 2) makes 1 free and leaves 1 ticket to pay.
    const int free = std::clamp(VipValue(call.player, "무료토벌") - used, 0, row->needAutoTicket);
    const int tickets = row->needAutoTicket - free;
    if (CountItems(call.player, UserInstance::autoClearTicket) < tickets) throw CannotClear{"no ticket"};
    counts["auto_clear_instance"] = used + free;
    if (tickets > 0) PayItems(call.player, UserInstance::autoClearTicket, tickets);

    json::object& instance = call.player["instances"].Change(static_cast<Key>(id));
    // This clear is counted already: with a dayCnt of 3 and 2 clears before, today is 3 and the
    // instance closes.
    const std::int64_t today = NumberOf(instance, "day_count") + 1;
    instance["day_count"] = today;
    if (today >= row->dayCnt) {
        instance["active"] = 0;
        instance["closed_date"] = call.world.Now().ToString("yyyy-MM-dd HH:mm:ss");
    }
    json::object rewards;
    GiveReward(call, EnumData::RewardType{row->type0}, row->reward0, rewards);
    call.reply["rewardSet"] = std::move(rewards);
}

void AutoClear(Call& call) {
    try {
        // Other exceptions than CannotClear pass on to the caller.
        Clear(call);
    } catch (const CannotClear& why) {
        call.reply["autoClearError"] = {{"errorCode", why.errorCode}};
    }
}

const Serves instances({{"/instance/autoClearInstance", AutoClear}});

}  // namespace
