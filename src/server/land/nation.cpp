// The nation on the local game server: what it researches, and what its people think of their lord.
#include "core/client_const.h"
#include "core/game_time.h"
#include "data/kinds.h"
#include "data/tables/lords.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "server/goods.h"
#include "server/land/towns.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

// Raises one technology by one level for each request. A technology whose `previous` is below 1
// can be begun at once; any other needs its predecessor at that one's own maximum level, and a
// predecessor without a row refuses the request.
void Research(Call& call) {
    const Tech* const tech = Rows<Tech>()[call.arguments.Get("techId", 0)];
    Require(tech, "no such technology");
    const Tech* const previous = Rows<Tech>()[tech->previous];
    Require(tech->previous < 1 || (previous && ResearchOf(call.player, previous->id) >= previous->maxLv),
            "not researched");
    const int level = ResearchOf(call.player, tech->id);
    Require(level < tech->maxLv, "max level");
    // Picks the value for the step from the current level to the next. A list shorter than the
    // number of levels goes on with its last value: with {1, 5, 10}, level 0 reads 1 and level 4
    // reads index min(4, 2), which is 10. An empty list gives 0, so there is no demand and no
    // cost.
    const auto now = [&](const Ints& values) {
        return values.empty() ? 0 : values[std::min(level, static_cast<int>(values.size()) - 1)];
    };
    Require(LordLevel(call.player) >= now(tech->needRank), "not enough lord level");
    const int type = now(tech->cType), cost = now(tech->cVal);
    if (cost > 0) Pay(call.player, GoodsType{type}, cost);
    // The first level has no record yet, so the record is added when it is missing.
    call.player["techs"].ChangeOrAdd(static_cast<Key>(tech->id))["lev"] = level + 1;
    call.reply["goodsType"] = type;
    call.reply["cost"] = cost;
}

// ---- Popularity

struct Castle {
    const Town* row;
    int popularity;
};
// The player's castle in this town; none for a town that the player doesn't know or has lost.
std::optional<Castle> OwnCastle(Call& call, int townId) {
    const Town* const row = Rows<Town>()[townId];
    const json::object* const town = call.player["towns"].Find(static_cast<Key>(townId));
    // The row must exist before its type is read, and the player's record is read for its
    // popularity only after IsOwn has accepted it.
    if (!row || row->type != 0 || !IsOwn(call.player, town)) return std::nullopt;
    return Castle{row, Number(*town, "popularity")};
}

void PayTributes(Call& call) {
    std::vector<int> townIds;
    call.arguments.Read("townIds", townIds);
    // The client may name a town twice. `unique` drops only neighbours that are equal, so the ids
    // are sorted first.
    std::ranges::sort(townIds);
    townIds.erase(std::ranges::unique(townIds).begin(), townIds.end());
    json::object rewards;
    bool isAnyPaid = false;
    for (const int townId : townIds) {
        const auto castle = OwnCastle(call, townId);
        if (!castle || castle->row->popularityReward == 0) continue;
        const int term = ClientConst::popularityRewardTerm[Util::GetTownPopularityGrade(castle->row->grade,
                                                                                        castle->popularity)];
        json::object& town = call.player["towns"].Change(static_cast<Key>(townId));
        const DateTime now = call.world.Now();
        const DateTime last = JsonObject(town).Get("last_tribute_recieved", DateTime());
        // The term ends at the start of a day, not at the hour of the last tribute. With a term of
        // 3, a tribute of the 10th at 15:00 is due again after 00:00 of the 13th.
        const DateTime due = (Util::GetGMTTime(last) + TimeSpan::FromDays(term)).date();
        // A term of 0 means that a town of this popularity grade pays nothing, however long ago
        // its last tribute was.
        if (term == 0 || Util::GetGMTTime(now) <= due) continue;
        town["last_tribute_recieved"] = DateOf(now);
        GiveReward(call, EnumData::RewardType{castle->row->popularityType}, castle->row->popularityReward,
                   rewards);
        isAnyPaid = true;
    }
    call.reply["providedItems"] = std::move(rewards);
    // Set whenever nothing was paid, so also for an empty list or for towns whose term isn't over.
    call.reply["haveLostTowns"] = !isAnyPaid;
}

// Every castle whose people can like their lord better takes part in each step, and costs.
void WinPeopleOver(Call& call) {
    using enum EnumData::PopularityRecoveryType;
    constexpr int most = 1000;
    const EnumData::PopularityRecoveryType way{call.arguments.Get("recoverType", -1)};
    Require(way == Party || way == Mercy || way == Sweep, "invalid type");
    const int steps = call.arguments.Get("applyCount", 1);
    Require(steps > 0 && steps <= most, "invalid count");
    const int increase = TownUtil::GetPopularityUnitIncrease(way);
    int cost = 0;
    for (const Town& row : Rows<Town>()) {
        const auto castle = OwnCastle(call, row.id);
        const int missing = castle ? Util::GetMaxPopularity(row.grade) - castle->popularity : 0;
        if (missing <= 0) continue;
        // Rounds up, so that the last step may be a partial one at full price. With 25 missing and
        // 10 a step, 5 steps asked take min(5, 34 / 10) = 3; the castle gains min(25, 30) = 25 and
        // costs three units. With 2 steps asked it gains 20 and costs two.
        const int taken = std::min(steps, (missing + increase - 1) / increase);
        cost += taken * TownUtil::GetPopularityUnitCost(way);
        call.player["towns"].Change(static_cast<Key>(row.id))["popularity"] =
            castle->popularity + std::min(missing, taken * increase);
    }
    Require(cost > 0, "no such town");
    if (way == Sweep)
        PayItems(call.player, Ids::royalLetter, cost);
    else
        Pay(call.player, way == Party ? GoodsType::Food : GoodsType::Silver, cost);
    call.reply["cost"] = json::object{{way == Party ? "food" : way == Mercy ? "silver" : "item", cost}};
}

const Serves nation({{"/tech/UpdateTech", Research},
                     {"/town/getPopularityReward", PayTributes},
                     // Clients ask with a blank at the end.
                     {"/town/manageNationPopularity%20", WinPeopleOver}});

}  // namespace
