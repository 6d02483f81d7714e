// The thousand battle on the local game server: each week every player begins before the first gate. A hero
// who has fought rests until he is recovered.
#include "data/tables/thousand_battles.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"

using EnumData::GoodsType;

namespace {

constexpr int recoveries = 3;

// Looks a gate up by its stage number, not by its row id. Null means that no gate has that number,
// which is how the end of the road is recognised.
const ThousandBattle* StageOf(std::int64_t stage) {
    return Rows<ThousandBattle>().First(&ThousandBattle::stage, static_cast<int>(stage));
}

// The player stands before the next gate, or behind the last one. "best" and "complete" are for the profile.
void Reach(json::object& season, int stage) {
    // Despite its name, "current_id" holds a stage number. NextGate turns it into a row before
    // comparing ids.
    season["current_id"] = stage;
    season["best"] = std::max<std::int64_t>(NumberOf(season, "best"), stage);
    // If the last gate has stage 99, winning it leads to Reach(100), which finds no row and adds
    // one completion.
    if (!StageOf(stage)) season["complete"] = NumberOf(season, "complete") + 1;
}

// Up to half of the gates that were reached last week can be passed without a battle in this one.
json::object& SeasonOf(Call& call) {
    // A player has a single season record, under key 1, which is reset in place rather than added
    // anew each week.
    json::object& season = call.player["_thousandBattle"].ChangeOrAdd(1);
    const DateTime now = call.world.Now();
    // A new record has no expiry date and falls back to MinValue, so the first request of a player
    // sets up the season in the same way as an expired one.
    if (JsonObject(season).Get("expire_date", DateTime::MinValue) > now) return season;
    const std::int64_t reached = NumberOf(season, "current_id");
    // Stages count from 0, hence the minus one: a player who reached 10 may pass up to stage 4,
    // which is five gates. With fewer than two gates reached there is nothing to pass.
    const ThousandBattle* const passable = reached >= 2 ? StageOf(reached / 2 - 1) : nullptr;
    // The number counts the player's own seasons. Weeks without a request are not counted, and End
    // and CheckMarch compare this number to notice a reset.
    season["info_id"] = NumberOf(season, "info_id") + 1;
    season["before"] = reached;
    season["best"] = std::max(NumberOf(season, "best"), reached);
    season["current_id"] = 0;
    season["pass_section"] = passable ? passable->id : 0;
    season["used_unit"] = json::array();
    SetAll(season, {"max_recovery_count", "recovery_count"}, recoveries);
    // The week runs from the first request after the old one expired, not from a fixed weekday.
    season["expire_date"] = DateOf(now + call.world.Shorten(TimeSpan::FromHours(7 * 24)));
    return season;
}

// Every fifth gate is held by a boss.
json::object EnemiesAt(std::int64_t stage) {
    constexpr int armor = 3020005, boots = 3020007;  // items for any class
    const auto enemy = [&](int setting, json::array passives) {
        // Boots are worn from stage 4 on; before that the slot is 0.
        return json::object{
            {"u", setting}, {"w", 0}, {"a", armor}, {"k", stage > 3 ? boots : 0}, {"p", std::move(passives)}};
    };
    const ThousandBattle* const row = StageOf(stage);
    // The elite's passive goes round in threes: stages 0, 1 and 2 give 1, 2 and 3, and stage 3
    // gives 1 again.
    json::array bosses, elites{enemy(2, {static_cast<int>(stage % 3) + 1})};
    // Whether there is a boss is decided by the gate's row. Behind the last gate there is no row,
    // and the list stays empty.
    if (row && !row->bossId.empty()) bosses.push_back(enemy(1, {1, 2}));
    return {{"boss", std::move(bosses)}, {"elite", std::move(elites)}, {"soldierID", stage % 2 == 0 ? 1 : 2}};
}

void Tell(Call& call, json::object& season) {
    // Works on a copy, so that the members added or erased for the client do not end up in the
    // stored season.
    json::object info = season;
    info.erase("before");
    info["deck_cost_multiplier"] = 100;
    info["unitInfo"] = EnemiesAt(NumberOf(season, "current_id"));
    call.packet["thousandBattleInfo"] = std::move(info);
}

// The client names a gate by row id while the season keeps a stage, so the two are matched here. A
// stale or repeated request is refused, and so is any request behind the last gate.
const ThousandBattle& NextGate(Call& call, const json::object& season) {
    const ThousandBattle* const gate = StageOf(NumberOf(season, "current_id"));
    Require(gate && gate->id == call.arguments.Get("battle_id", 0), "MissMatch");
    return *gate;
}

void GetInfo(Call& call) {
    json::object& season = SeasonOf(call);
    // Last week's result is told once: "before" is set to 0 right after, and later calls leave
    // "beforeID" out.
    if (const std::int64_t before = NumberOf(season, "before"); before > 0) call.packet["beforeID"] = before;
    season["before"] = 0;
    Tell(call, season);
}

void Start(Call& call) {
    json::object& season = SeasonOf(call);
    const ThousandBattle& gate = NextGate(call, season);
    std::vector<ServerRecords::Key> heroes;
    ReadJson(call.arguments.Nested("unit_srl"), heroes);
    Require(!heroes.empty(), "no heroes");
    json::array& used = season["used_unit"].as_array();
    for (const ServerRecords::Key srl : heroes) {
        // Heroes are noted as used inside the loop, so a hero listed twice in the same request is
        // caught as well.
        Require(call.player["units"].Find(srl) && std::ranges::count(used, json::value(srl)) == 0,
                "used heroes");
        used.push_back(srl);
    }
    BeginBattle(call, "thousand", gate.id);
    // Remembers in which season the battle began, for End to compare. BeginBattle comes first,
    // since the mark is put on the battle's own record.
    call.player["_battle"].Change(1)["thousandWeek"] = season["info_id"];
}

std::int64_t SilverIn(const JsonObject& rewards) {
    std::int64_t sum = 0;
    for (const JsonObject each : rewards.Array("goods"))
        if (GoodsType{each.Get("goodsType", 0)} == GoodsType::Silver) sum += each.Get("amount", 0);
    return sum;
}

void End(Call& call) {
    // This may itself start a new season, which is why the mark of the battle has to be compared
    // afterwards.
    json::object& season = SeasonOf(call);
    CloseBattle(call, "thousand", call.arguments.Get("battle_id", 0));
    const std::int64_t week = NumberOf(season, "info_id");
    // A battle begun in season 7 and ended in season 8 is refused. A battle without a mark is
    // taken as belonging to the current season.
    if (NumberOf(call.player["_battle"][1], "thousandWeek", week) != week) {
        call.world.Commit();  // the battle is closed, and counts for no week
        throw Refusal("pvpScheduleChanged");
    }
    json::object rewards;
    // After a defeat the player stays before the same gate, gets no rewards, and the heroes he
    // sent remain used.
    if (call.arguments.Get("isWin", false)) {
        const ThousandBattle& gate = NextGate(call, season);
        GiveReward(call, EnumData::RewardType{gate.Type1}, gate.reward1, rewards);
        GiveProvisions(call, rewards);
        // Grows with the gate: 20 at stage 0, 40 at stage 10.
        const int exp = 20 + 2 * gate.stage;
        GiveUserExp(call.player, exp);
        // Summed after both giving calls, so that it covers all the silver listed in the rewards
        // by then.
        call.reply["addSilver"] = SilverIn(rewards);
        call.reply["addUserExp"] = exp;
        Reach(season, gate.stage + 1);
    }
    call.reply["successRewardItems"] = std::move(rewards);
    Tell(call, season);
}

void PassSection(Call& call) {
    json::object& season = SeasonOf(call);
    const ThousandBattle& first = NextGate(call, season);
    const auto& stages = Rows<ThousandBattle>();
    // The destination and "pass_section" are row ids, so both are turned into rows and compared by
    // stage. The destination may not lie before the next gate nor beyond the farthest passable
    // one.
    const ThousandBattle* const last = stages[call.arguments.Get("destination_battle_id", 0)];
    const ThousandBattle* const farthest = stages[Number(season, "pass_section")];
    Require(last && farthest && last->stage >= first.stage && last->stage <= farthest->stage, "not passable");
    int cost = 0;
    // Both ends are included: from stage 2 to stage 4, three prices are added. The sum is paid at
    // once before the second loop gives any reward.
    for (int stage = first.stage; stage <= last->stage; ++stage)
        if (const ThousandBattle* const gate = StageOf(stage)) cost += gate->passPrice;
    Pay(call.player, GoodsType::Food, cost);
    json::object rewards;
    for (int stage = first.stage; stage <= last->stage; ++stage)
        if (const ThousandBattle* const gate = StageOf(stage))
            GiveReward(call, EnumData::RewardType{gate->Type1}, gate->reward1, rewards);
    // The player now stands before the gate after the destination. Unlike a won battle, passing
    // brings no experience and no provisions.
    Reach(season, last->stage + 1);
    call.reply["successRewardItems"] = std::move(rewards);
    Tell(call, season);
}

void Recovery(Call& call) {
    json::object& season = SeasonOf(call);
    // The price is that of the gate the player stands before, so it can differ from gate to gate.
    // Behind the last gate recovery is refused.
    const ThousandBattle& gate = NextGate(call, season);
    Require(NumberOf(season, "recovery_count") > 0, "no recoveries left");
    Pay(call.player, GoodsType{gate.goodsType}, gate.price);
    season["recovery_count"] = NumberOf(season, "recovery_count") - 1;
    // One recovery frees all the used heroes at once.
    season["used_unit"] = json::array();
    Tell(call, season);
}

// Compares against the season after a possible reset, so a march from an expired week is noticed
// even if this is the first request of the new one. The mismatch is told in the packet, not
// thrown.
void CheckMarch(Call& call, int week) {
    if (NumberOf(SeasonOf(call), "info_id") != week) call.packet["errorType"] = "MissMatch";
}
const BattleKind kind({.kind = "thousand",
                       .mode = EnumData::BattleMode::ThousandBattle,
                       .check = CheckMarch});

const Serves thousandBattle({{"/thousandbattle/getinfo", GetInfo},
                             {"/thousandbattle/start", Start},
                             {"/thousandbattle/end", End},
                             {"/thousandbattle/passSection", PassSection},
                             {"/thousandbattle/recovery", Recovery}});

}  // namespace
