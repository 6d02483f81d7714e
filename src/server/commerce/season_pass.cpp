// The pass of each month on the local game server. Daily missions train for it.
#include "data/tables/seasons.h"
#include "data/tables/shops.h"
#include "server/commerce/shops.h"
#include "server/goods.h"
#include "server/land/missions.h"

namespace {

constexpr int productId = 9700041;
constexpr int daysWithoutSale = 1;  // at the end of each month

json::object& PassOfMonth(Call& call) {
    const std::string month = call.world.Now().ToString("yyyyMM");
    ServerRecords& passes = call.player["userSeasonPasses"];
    for (const auto& [srl, pass] : passes)
        if (JsonObject(pass).Get("yyyymm", "") == month) return passes.Change(srl);
    return passes.Add(
        {{"yyyymm", month}, {"exp", 0}, {"normal_level", 0}, {"elite_level", 0}, {"purchased", 0}});
}
const SeasonPass& SeasonOf(Call& call) {
    const DateTime now = call.world.Now();
    const SeasonPass* const season = Rows<SeasonPass>().First([&](const SeasonPass& row) {
        const auto start = DateTime::Parse(row.startDate), end = DateTime::Parse(row.endDate);
        return start && end && *start <= now && now <= *end;
    });
    Require(season && season->maxExp > 0, "seasonOver");
    return *season;
}
const CashShop& Product() {
    const CashShop* const product = Rows<CashShop>()[productId];
    Require(product, "invalid");
    return *product;
}
}  // namespace

bool HasSeasonPass(Call& call) { return !CanBuy(call, Product()); }

namespace {

void GetInfo(Call& call) {
    call.packet = {{"cashshopItemInfo", DescribeProduct(call, Product())},
                   {"cashshopItemPurchased", HasSeasonPass(call)},
                   {"purchaseLastDay", daysWithoutSale}};
    PassOfMonth(call)["purchased"] = HasSeasonPass(call) ? 1 : 0;
}
void GetTicketInfo(Call& call) {
    Require(!HasSeasonPass(call), "alreadyPurchased");
    const DateTime today = call.world.Now();
    Require((today + TimeSpan::FromDays(daysWithoutSale)).month() == today.month(), "cannotPurchaseLastDay");
    call.packet["cashshopId"] = productId;
}

// Taking a reward takes those before it, too: the record keeps only the level.
void GetReward(Call& call) {
    const SeasonPass& season = SeasonOf(call);
    json::object& pass = PassOfMonth(call);
    const int level = std::min(Number(pass, "exp") / season.maxExp, season.maxLevel);
    const SeasonPassReward* const chosen = Rows<SeasonPassReward>()[call.arguments.Get("reward_id", 0)];
    Require(chosen || !call.arguments.Find("reward_id"), "invalid");
    Require(!chosen || chosen->seasonPassID == season.id, "seasonOver");
    Require(!chosen || chosen->rewardVal <= level, "notEnoughLevel");
    Require(!chosen || chosen->costType == 1 || HasSeasonPass(call), "notPurchaseTicket");
    json::object given;
    for (const auto& [costType, member] : {std::pair(1, "normal_level"), {2, "elite_level"}}) {
        if ((chosen && chosen->costType != costType) || (costType == 2 && !HasSeasonPass(call))) continue;
        const int upTo = chosen ? chosen->rewardVal : level;
        for (const SeasonPassReward& reward : Rows<SeasonPassReward>())
            if (reward.seasonPassID == season.id && reward.costType == costType && reward.rewardVal <= upTo &&
                reward.rewardVal > NumberOf(pass, member))
                GiveReward(call, EnumData::RewardType::Normal, reward.rewardID, given);
        pass[member] = std::max<std::int64_t>(NumberOf(pass, member), upTo);
    }
    Require(!given.empty(), "alreadyClear");
    call.packet["given"] = std::move(given);
}

const Serves seasonPass({{"/seasonpass/getInfo", GetInfo},
                         {"/seasonpass/getTicketInfo", GetTicketInfo},
                         {"/seasonpass/getReward", GetReward}});

}  // namespace

void TrainForSeasonPass(Call& call, int exp) {
    json::object& pass = PassOfMonth(call);
    pass["exp"] = NumberOf(pass, "exp") + exp;
}
