// The trial of the world boss on the local game server. Here each player has a season and a boss of his own,
// which a few offerings wake.
#include "server/land/world_boss.h"

#include "core/client_const.h"
#include "data/kinds.h"
#include "data/tables/units.h"
#include "data/tables/world_boss.h"
#include "server/commerce/shops.h"
#include "server/contests/rankings.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"
#include "server/people/mail.h"

using EnumData::GoodsType;

namespace {

// The season's number picks its row in the tables and its tiers in the shop. The needed offerings
// are both the number shown on the altar and the sum at which ContributeItem wakes the boss.
constexpr int seasonId = 1, offeringsNeeded = 10;
constexpr int bossOfLastSeason = -1;  // in "_battle": the season has ended during the battle
// Shortened like the other spans of the season, so that its 25 days of phases always end before
// its 30 days do.
TimeSpan LengthOfSeason(const World& world) { return world.Shorten(TimeSpan::FromDays(30)); }

// A missing date reads as the earliest one, so it counts as long past. The constructor of Trial
// relies on this: a season record just added has no end date and is replaced at once.
DateTime DateOf(const json::object& record, const char* member) {
    return JsonObject(record).Get(member, DateTime::MinValue);
}
// Gives back the new sum, so that a caller can add and compare in one step. Spending is adding a
// negative amount.
std::int64_t Add(json::object& record, const char* member, std::int64_t amount) {
    const std::int64_t sum = NumberOf(record, member) + amount;
    record[member] = sum;
    return sum;
}
// The bosses of the season take turns: with three in the list, phase 4 brings the one at place 1.
// The phase must be 0 or more, as the cast would turn -1 into a huge number.
const WorldBoss& BossOf(std::int64_t phase) {
    const WorldBossSeason* const season = Rows<WorldBossSeason>()[seasonId];
    Require(season && !season->WorldBossID.empty(), "no season");
    const auto place = static_cast<std::size_t>(phase) % season->WorldBossID.size();
    const WorldBoss* const boss = Rows<WorldBoss>()[season->WorldBossID[place]];
    Require(boss, "no boss");
    return *boss;
}

// The one record of the battle under way. Its "worldBoss" is 0 without a battle, otherwise the
// phase plus one, which is also the key of that phase's records, or bossOfLastSeason.
json::object& Battle(Call& call) { return call.player["_battle"].ChangeOrAdd(1); }

// The records of the phases carry the first day of their season, and only those with the day of
// the given season count. Records of an earlier one can still be there under higher keys until
// BeginPhase reaches them.
std::int64_t BestIn(Holder& player, const json::object& season) {
    const std::string since = JsonObject(season).Get("yyyymmdd", "");
    std::int64_t best = 0;
    for (const auto& [key, record] : player["_worldBossMine"])
        if (JsonObject(record).Get("yyyymmdd", "") == since)
            best = std::max(best, NumberOf(record, "max_damage"));
    return best;
}

// The phases of the season, by their numbers; each with its altar, its boss, and what the player has done.
struct Trial {
    // Nothing runs between requests, so building a Trial brings the player's records up to the
    // present. The handlers do this before they look at the altar or the boss, as they would
    // otherwise judge by an outdated phase.
    explicit Trial(Call& call) : call(call), season(call.player["_worldBossSeason"].ChangeOrAdd(1)) {
        const DateTime now = call.world.Now();
        if (DateOf(season, "end_date") > now) {
            // Each call does one step that is due. After a long absence this may be many: the
            // altar's time ends, the boss leaves, the next altar opens, and so on up to now.
            while (GoOn()) {
            }
            return;
        }
        // An open battle belongs to a phase whose records are about to go. The mark lets End close
        // it without counting its damage, and keeps the damage from going to the new season's boss
        // of the same number.
        if (NumberOf(Battle(call), "worldBoss") != 0) Battle(call)["worldBoss"] = bossOfLastSeason;
        // BestBlow has to read the old season here: the list is built before it replaces the
        // record, and BeginPhase removes the old damage only afterwards. The phase starts at -1
        // because BeginPhase adds one, which makes the first phase 0.
        season = {{"srl", 1},
                  {"before", BestBlow(call.world, call.player, true)},
                  {"yyyymmdd", now.ToString("yyyyMMdd")},
                  {"phase", -1},
                  {"season_id", seasonId},
                  {"start_date", DateOf(now)},
                  {"off_date", DateOf(now + call.world.Shorten(TimeSpan::FromDays(25)))},
                  {"end_date", DateOf(now + LengthOfSeason(call.world))},
                  {"token", 0},
                  {"total_token", 0}};
        BeginPhase(now, now);
    }
    // Phases count from 0 but keys from 1, so phase 0 has its records under key 1. Altars and
    // bosses may be missing for a phase, so Has is asked before their records are fetched.
    json::object& PhaseRecord(const char* kind) {
        return call.player[kind].Change(static_cast<ServerRecords::Key>(phase() + 1));
    }
    std::int64_t phase() const { return NumberOf(season, "phase"); }
    json::object& altar() { return PhaseRecord("_worldBossAltars"); }
    json::object& mine() { return PhaseRecord("_worldBossMine"); }
    bool Has(const char* kind) const {
        return call.player[kind].Find(static_cast<ServerRecords::Key>(phase() + 1)) != nullptr;
    }
    // Null while the altar still waits for offerings, and also in a phase that got no altar
    // because the season is nearly over.
    json::object* boss() { return Has("_worldBosses") ? &PhaseRecord("_worldBosses") : nullptr; }
    // The start lies ahead while the pause after the last boss lasts. The altar's end needs no
    // check, since the constructor has by then woken the boss of an altar whose time is over.
    bool isAltarOpen() {
        return Has("_worldBossAltars") && !boss() && DateOf(altar(), "start_date") <= call.world.Now();
    }
    // The end is exclusive: at that very moment GoOn already begins the next phase.
    bool isOpen() {
        const json::object* const there = boss();
        const DateTime now = call.world.Now();
        return there && DateOf(*there, "start_date") <= now && now < DateOf(*there, "end_date");
    }

    // Begins the next phase. Its altar opens only when a whole phase still fits into the season.
    void BeginPhase(DateTime now, DateTime opening) {
        // The number goes up even if the phase gets no altar below. Has then finds nothing under
        // the new key, and GoOn rests until the season ends.
        Add(season, "phase", 1);
        const WorldBoss& row = BossOf(phase());
        const auto key = static_cast<ServerRecords::Key>(phase() + 1);
        for (const char* const kind : {"_worldBossAltars", "_worldBosses", "_worldBossMine"}) {
            ServerRecords& ofLastSeason = call.player[kind];
            // Removes from the highest key downwards all that an earlier season left from this
            // phase on. In phase 0 that is everything. Without this, Has would take an old boss
            // for the one of the new phase.
            while (ofLastSeason.size() > 0 && std::prev(ofLastSeason.end())->first >= key)
                ofLastSeason.Remove(std::prev(ofLastSeason.end())->first);
        }
        // With phases of three days, one that begins on day 21 still fits before day 25, but one
        // that begins on day 23 would last until day 26 and gets no altar.
        if (now + call.world.Shorten(TimeSpan::FromSeconds(row.phaseTime())) > DateOf(season, "off_date"))
            return;
        const json::object common{
            {"srl", key}, {"yyyymmdd", season["yyyymmdd"]}, {"phase", phase()}, {"worldboss_id", row.id}};
        // Assigning the common part replaces the whole record, so nothing of an earlier one under
        // this key remains.
        json::object& altar = call.player["_worldBossAltars"].ChangeOrAdd(key) = common;
        altar["max_payment"] = offeringsNeeded;
        altar["cur_payment"] = 0;
        altar["start_date"] = DateOf(opening);
        // If the offerings don't suffice, GoOn wakes the boss at this time all the same.
        altar["complete_date"] = DateOf(opening + call.world.Shorten(TimeSpan::FromSeconds(row.maxReqTime)));
        json::object& mine = call.player["_worldBossMine"].ChangeOrAdd(key) = common;
        // Each phase starts with one ticket. Offerings and purchases add to this count, and Start
        // takes from it.
        mine["participation_count"] = 1;
        SetAll(mine, {"payment_point", "max_damage", "last_damage", "reward_received"}, 0);
    }
    // The boss comes when the altar is full or its time is over, and the next phase begins when he leaves.
    // False when nothing of that is due.
    bool GoOn() {
        if (!Has("_worldBossAltars")) return false;
        const json::object* const there = boss();
        // What comes next depends on the boss: if he is there, his leaving, otherwise the end of
        // the altar's time.
        const DateTime next = there ? DateOf(*there, "end_date") : DateOf(altar(), "complete_date");
        if (next > call.world.Now()) return false;
        // The steps are reckoned from the time they were due and not from now, so a player who
        // comes back late finds the phase that regular visits would have shown. The pause before
        // the new altar is the one of the next boss.
        if (there)
            BeginPhase(next, next + call.world.Shorten(TimeSpan::FromSeconds(BossOf(phase() + 1).coolTime)));
        else
            Wake(next);
        // One step may make another due at once, so the caller asks again.
        return true;
    }
    // Called with the altar's end by GoOn, or with the present time when the last offering fills
    // it. The boss's stay is counted from there.
    void Wake(DateTime completed) {
        const WorldBoss& row = BossOf(phase());
        const auto key = static_cast<ServerRecords::Key>(phase() + 1);
        const Unit* const unit = Rows<Unit>()[row.bossUnitID];
        json::object& there = call.player["_worldBosses"].ChangeOrAdd(key);
        // The boss can bear three times what one battle may bring, so it takes at least three full
        // battles to bring him down. "cur_hp" begins at 0 and grows, as it sums up the damage
        // taken.
        there = {{"srl", key},
                 {"yyyymmdd", season["yyyymmdd"]},
                 {"phase", phase()},
                 {"worldboss_id", row.id},
                 {"max_hp", (unit ? unit->hp : 20000) * 3},
                 {"cur_hp", 0},
                 {"start_date", DateOf(completed)},
                 {"end_date", DateOf(completed + call.world.Shorten(TimeSpan::FromSeconds(row.activeTime)))}};
        // The first five passives of the boss's groups, in the order of the table, become
        // "passive1" to "passive5". The number goes up only with a match, so the names have no
        // gaps.
        for (int i = 1; const WorldBossPassive& passive : Rows<WorldBossPassive>())
            if (std::ranges::find(row.rndBossPassiveGroup, passive.group) != row.rndBossPassiveGroup.end() &&
                i <= 5)
                there["passive" + std::to_string(i++)] = passive.id;
    }

    // Tells all records of the trial.
    void Tell() const {
        // Sends every record of a kind, not just the changed ones. Handlers therefore call Tell
        // after their last change.
        const auto tell = [this](const char* member, const char* kind) {
            json::array rows;
            for (const auto& [key, record] : call.player[kind]) rows.push_back(record);
            call.packet[member] = {{"upserted", std::move(rows)}};
        };
        tell("worldbossContributions", "_worldBossAltars");
        tell("worldbossInstances", "_worldBosses");
        tell("worldbossPhaseInfos", "_worldBossMine");
        tell("worldbossShopHistorys", "_worldBossShop");
        // The same season goes out under two names.
        SetAll(call.packet, {"worldbossSeason", "worldbossSeasonInfos"},
               json::object{{"upserted", json::array{season}}});
    }

    Call& call;
    json::object& season;
};

// Looking is enough to move the trial on: the constructor does the due steps before Tell reads the
// records.
void GetInfo(Call& call) { Trial(call).Tell(); }
void GetSeasonResult(Call& call) {
    Trial(call).Tell();
    const auto [place, percent] = PlaceInRanking(call.world, call.player.uid, Ids::worldBossRanking);
    call.packet["myRankIdx"] = place;
    call.packet["myRankPct"] = percent;
}

void ContributeItem(Call& call) {
    Trial trial(call);
    const int amount = call.arguments.Get("amount", 0);
    const WorldBossOffering* const offering = Rows<WorldBossOffering>()[call.arguments.Get("offering_id", 0)];
    const WorldBoss& row = BossOf(trial.phase());
    // All conditions are checked before anything is paid. This one also keeps a missing row from
    // being read below.
    Require(offering && amount > 0 && trial.isAltarOpen(), "closed");
    // The limit is for one player in one phase: with 4 offerings made and a limit of 6, two more
    // pass and three are refused.
    Require(NumberOf(trial.mine(), "payment_point") + amount <= row.personUncoverCount, "too many");
    // An offering without an item is paid in goods such as silver. Both prices are for one
    // offering and are multiplied by the amount.
    if (offering->itemId > 0)
        PayItems(call.player, offering->itemId, offering->count * amount);
    else
        Pay(call.player, GoodsType{offering->goodsType}, offering->count * amount);
    // Each offering also brings a ticket, so three of them raise both counts by three.
    Add(trial.mine(), "payment_point", amount);
    Add(trial.mine(), "participation_count", amount);
    // The altar may be overfilled: 8 and 3 make 11, which wakes the boss like 10. The end of the
    // altar moves to now, so that it agrees with the boss's start.
    if (Add(trial.altar(), "cur_payment", amount) >= offeringsNeeded) {
        trial.altar()["complete_date"] = DateOf(call.world.Now());
        trial.Wake(call.world.Now());
    }
    constexpr int ticket = Ids::worldBossTicket;
    call.reply["rewards"] = {{"items", json::array{{{"itemID", ticket}, {"amount", amount}, {"exp", 0}}}}};
    trial.Tell();
}

// Battles need the date set here, see HasTicket. It belongs to the phase, so each new boss has to
// be released anew.
void Release(Call& call) {
    Trial trial(call);
    Require(trial.isOpen(), "instance is closed");
    trial.mine()["release_date"] = DateOf(call.world.Now());
    trial.Tell();
}

// The ticket is only a number in the record of this phase. The item in the reply shows what was
// bought.
void BuyParticipation(Call& call) {
    Trial trial(call);
    Require(trial.isOpen(), "instance is closed");
    Pay(call.player, GoodsType::Gold, ClientConst::WorldBossTicketPrice);
    Add(trial.mine(), "participation_count", 1);
    call.reply["rewards"] = {
        {"items", json::array{{{"itemID", Ids::worldBossTicket}, {"amount", 1}, {"exp", 0}}}}};
    trial.Tell();
}

// ---- The battle. What was told of its damage counts even when its end never comes.

bool IsFree(Call& call, Trial& trial) {
    // The count of free battles lies in the phase's record, so holders of the season pass get
    // their free ones again in every phase.
    return HasSeasonPass(call) && NumberOf(trial.mine(), "free_participated_count") <
                                      ClientConst::FreeParticipationCountBySeasonPass;
}
// Tickets alone don't suffice before the release. Free battles count like tickets here.
bool HasTicket(Call& call, Trial& trial) {
    const json::object& mine = trial.mine();
    return mine.contains("release_date") &&
           (IsFree(call, trial) || NumberOf(mine, "participation_count") > 0);
}
// Only checks and takes nothing; the ticket is used up in Start.
void CheckMarch(Call& call, int) {
    Trial trial(call);
    Require(trial.isOpen() && HasTicket(call, trial), "invalid instance");
}
const BattleKind kind({.kind = "worldBoss", .mode = EnumData::BattleMode::WorldBoss, .check = CheckMarch});

void Start(Call& call) {
    Trial trial(call);
    // A request without a phase gives -1, which is never the present one, and is refused.
    Require(trial.isOpen() && call.arguments.Get("phase", -1) == trial.phase(), "instance is closed");
    Require(HasTicket(call, trial), "no tickets");
    json::object& mine = trial.mine();
    // Free battles go first, so paid tickets are kept. As HasTicket has passed, the other branch
    // finds at least one ticket and can't go below 0.
    if (IsFree(call, trial))
        Add(mine, "free_participated_count", 1);
    else
        Add(mine, "participation_count", -1);
    // The battle keeps the key of its phase, so its damage still finds the right boss when the
    // next phase has begun before it ends.
    BeginBattle(call, "worldBoss", trial.phase() + 1);
    // Otherwise the damage told in an earlier battle could be applied to this one.
    Battle(call)["worldBossDamage"] = 0;
    trial.Tell();
}

// The damage of a battle is at most what the boss can bear in it.
std::int64_t DamageOf(Call& call) {
    // The boss is looked up by the battle's own phase, so a battle must be open; both callers
    // check that first. Without a row for the unit the damage is 0.
    const Unit* const unit = Rows<Unit>()[BossOf(NumberOf(Battle(call), "worldBoss") - 1).bossUnitID];
    return std::clamp<std::int64_t>(call.arguments.Get("damage", std::int64_t{0}), 0, unit ? unit->hp : 0);
}
// The last number told replaces the one before, even if it is smaller.
void SaveDamage(Call& call) {
    Require(NumberOf(Battle(call), "worldBoss") > 0, "no battle");
    Battle(call)["worldBossDamage"] = DamageOf(call);
}
void GetSavedDamage(Call& call) {
    if (NumberOf(Battle(call), "worldBoss") <= 0) return;
    // Building the trial may end the season and mark the battle with bossOfLastSeason, which is
    // why the same check follows once more.
    const Trial trial(call);
    json::object& battle = Battle(call);
    if (NumberOf(battle, "worldBoss") <= 0) return;
    if (NumberOf(battle, "worldBossDamage") == 0) {  // nothing to apply: a letter tells where the ticket went
        SetAll(battle, {"worldBoss", "openSrl"}, 0);
        SendMail(call.world, call.player,
                 {{"type", mailOfTheGame},
                  {"title", "Pelbow의 시련"},
                  {"message", "피해량이 기록되기 전에 전투를 떠나 참가권만 소모되었습니다."}});
        return;
    }
    // The battle stays open here. ApplySavedDamage closes it when it counts the damage.
    call.reply["yyyymmdd"] = trial.season["yyyymmdd"];
    call.reply["phase"] = NumberOf(battle, "worldBoss") - 1;
    call.reply["damage"] = NumberOf(battle, "worldBossDamage");
}

// Each step of damage that is new for the player brings tokens.
void Count(Call& call, Trial& trial, std::int64_t damage) {
    // The key has to be read before the next line closes the battle. Closing comes first, so one
    // battle can't be counted twice.
    const auto key = IdOf(Battle(call), "worldBoss");
    SetAll(Battle(call), {"worldBoss", "openSrl"}, 0);
    json::object& there = call.player["_worldBosses"].Change(key);
    json::object& mine = call.player["_worldBossMine"].Change(key);
    // The date of the boss's fall is set only once, as GetReward judges by it whether he fell
    // early. Later battles still add their damage.
    if (Add(there, "cur_hp", damage) >= NumberOf(there, "max_hp") && !there.contains("complete_date"))
        there["complete_date"] = DateOf(call.world.Now());
    // The old best is kept aside, since the steps below compare with it after the record has
    // changed.
    const std::int64_t before = NumberOf(mine, "max_damage");
    mine["last_damage"] = damage;
    mine["max_damage"] = std::max(before, damage);
    int token = 0;
    // With steps at 1000, 2000 and 3000, a best of 1500 and a new damage of 2500, only the step at
    // 2000 pays. A blow below the old best brings nothing.
    for (const WorldBossDmgReward* const step :
         PermanentDataUtil::GetWorldbossDmgRewardList(Number(there, "worldboss_id")))
        if (before < step->needDamage && step->needDamage <= damage) token += step->rewardGoods;
    // The shop spends "token", while "total_token" only grows.
    Add(trial.season, "token", token);
    Add(trial.season, "total_token", token);
    json::array items;
    if (token > 0)
        items.push_back({{"itemID", ClientConst::WorldBossTokenItemId}, {"amount", token}, {"exp", 0}});
    call.reply["rewardSet"] = {{"items", std::move(items)}};
    call.reply["highestDamage"] = mine["max_damage"];
}
void ApplySavedDamage(Call& call) {
    Trial trial(call);
    // Asked after the trial was built, so a battle whose season has just ended is refused too.
    Require(NumberOf(Battle(call), "worldBoss") > 0, "no battle");
    Count(call, trial, NumberOf(Battle(call), "worldBossDamage"));
}
void End(Call& call) {
    Trial trial(call);
    const std::int64_t boss = NumberOf(Battle(call), "worldBoss");
    // A second request for the same end finds 0 and is refused. The test for more than 0 matters
    // when no phase is sent: -1 plus 1 would otherwise match the closed battle.
    Require(boss == bossOfLastSeason || (boss > 0 && boss == call.arguments.Get("phase", -1) + 1),
            "duplicatedRequest");
    TakeOver(call, JsonObject(ParseJson(call.arguments.Get("data", "{}"))));
    if (call.arguments.Get("isWin", false)) CountVictory(call);
    if (boss == bossOfLastSeason) {
        SetAll(Battle(call), {"worldBoss", "openSrl"}, 0);
        // Has to come before the throw, which leaves the method.
        call.world.Commit();  // the battle is closed, and counts for no season
        throw Refusal("pvpScheduleChanged");
    }
    // The damage sent with the end counts here, not the one saved during the battle.
    Count(call, trial, DamageOf(call));
    GiveUserExp(call.player, 20);
    call.reply["addUserExp"] = 20;
    trial.Tell();
}

// ---- Rewards

// Players who bring the boss down early get more of everything.
void GetReward(Call& call) {
    Trial trial(call);
    // The phase may be an earlier one of this season, as its records stay until the next season
    // begins.
    const auto key = static_cast<ServerRecords::Key>(call.arguments.Get("phase", -1) + 1);
    const json::object& there = call.player["_worldBosses"][key];
    json::object& mine = call.player["_worldBossMine"].Change(key);
    // The boss must have fallen, the player must have hurt him, and the reward is given once for a
    // phase.
    Require(there.contains("complete_date") && NumberOf(mine, "reward_received") == 0 &&
                NumberOf(mine, "max_damage") > 0,
            "no reward");
    mine["reward_received"] = 1;
    const WorldBoss& row = BossOf(static_cast<std::int64_t>(key) - 1);
    const bool isEarly = DateOf(there, "complete_date") <=
                         DateOf(there, "start_date") + TimeSpan::FromSeconds(row.minActiveTime);
    // With a rate of 20 an early victory gives 120 percent: 5 pieces become 6, while 3 stay 3, as
    // fractions are dropped.
    const int percent = 100 + (isEarly ? row.earlyClearRewardRate : 0);
    json::object drawn = DrawReward(call.world, call.player, EnumData::RewardType{}, row.reward1);
    // The amounts are raised before GiveDrawn, so that what is given and what is told agree.
    for (const char* const kind : {"goods", "items"})
        if (json::value* const list = drawn.if_contains(kind))
            for (json::value& each : list->as_array())
                each.as_object()["amount"] = NumberOf(each.as_object(), "amount") * percent / 100;
    json::object rewards;
    GiveDrawn(call, drawn, rewards);
    const int token = row.rewardGoods * percent / 100;
    Add(trial.season, "token", token);
    Add(trial.season, "total_token", token);
    call.packet["rewards"] = std::move(rewards);
    trial.Tell();
}

// Whether the exchanges of this season, the present one included, are as many as the offer's tier allows.
bool IsInStockOfTier(const Trial& trial, const WorldBossShop& offer) {
    const WorldBossTier* const tier = Rows<WorldBossTier>().First([&](const WorldBossTier& each) {
        return each.seasonId == offer.seasonId && each.grade == offer.grade;
    });
    std::int64_t count = 0;
    // All offers of the same grade share the tier's stock. The history keeps one record for each
    // offer, and records of earlier seasons don't count.
    for (const auto& [id, history] : trial.call.player["_worldBossShop"]) {
        const WorldBossShop* const other = Rows<WorldBossShop>()[static_cast<int>(id)];
        if (other && other->grade == offer.grade && history.at("yyyymmdd") == trial.season["yyyymmdd"])
            count += NumberOf(history, "purchase_count");
    }
    // A tier without a row or with a stock of 0 sets no limit. With a stock of 5 and three
    // exchanges so far, two more pass and three don't.
    return !tier || tier->maxRewardStock <= 0 || count <= tier->maxRewardStock;
}

void BuyShopProduct(Call& call) {
    Trial trial(call);
    const int amount = call.arguments.Get("amount", 0);
    const WorldBossShop* const offer = Rows<WorldBossShop>()[call.arguments.Get("shop_id", 0)];
    // The shop opens when the phases are over and closes with the season, as the trial then begins
    // a new one whose "off_date" lies ahead.
    Require(offer && amount > 0 && amount <= 10 && DateOf(trial.season, "off_date") <= call.world.Now(),
            "closed");
    const auto [place, percent] = PlaceInRanking(call.world, call.player.uid, Ids::worldBossRanking);
    const WorldBossTier* const tier = Worldboss::WorldBossUtil::getMyTier(
        seasonId, static_cast<int>(place) + 1, static_cast<float>(percent));
    // Smaller grades are better: a player of grade 2 may buy offers of grade 2 and 3, but not of
    // grade 1.
    Require(tier && tier->grade <= offer->grade, "grade");
    json::object& history =
        call.player["_worldBossShop"].ChangeOrAdd(static_cast<ServerRecords::Key>(offer->id));
    // A record of an earlier season is replaced, so the count of purchases begins anew.
    if (JsonObject(history).Get("yyyymmdd", "") != trial.season["yyyymmdd"].as_string())
        history = {{"srl", offer->id}, {"yyyymmdd", trial.season["yyyymmdd"]}, {"shop_id", offer->id}};
    // Counted before the check, because IsInStockOfTier reads the history and expects this
    // exchange in it.
    const std::int64_t bought = Add(history, "purchase_count", amount);
    Require(offer->stock <= 0 || (bought <= offer->stock && IsInStockOfTier(trial, *offer)), "sold out");
    Require(NumberOf(trial.season, "token") >= std::int64_t{offer->cost} * amount, "token");
    Add(trial.season, "token", -std::int64_t{offer->cost} * amount);
    // Each piece is drawn by itself and comes in its own letter, so the rewards of one exchange
    // can differ.
    for (int i = 0; i < amount; ++i)
        SendMail(call.world, call.player,
                 {{"type", mailOfTheGame},
                  {"title", "논공행상"},
                  {"message", "무훈으로 교환한 보상입니다."},
                  {"rewards", DrawReward(call.world, call.player, EnumData::RewardType{}, offer->rewardId)}});
    trial.Tell();
}

const Serves worldBoss({{"/worldboss/getWorldbossInfo", GetInfo},
                        {"/worldboss/sync", GetInfo},
                        {"/worldboss/getSeasonResult", GetSeasonResult},
                        {"/worldboss/contributeItem", ContributeItem},
                        {"/worldboss/release", Release},
                        {"/worldboss/buyParticipationCount", BuyParticipation},
                        {"/worldboss/start", Start},
                        {"/worldboss/saveDamage", SaveDamage},
                        {"/worldboss/getSavedDamage", GetSavedDamage},
                        {"/worldboss/applySavedDamage", ApplySavedDamage},
                        {"/worldboss/end", End},
                        {"/worldboss/getReward", GetReward},
                        {"/worldboss/buyShopProduct", BuyShopProduct}});

}  // namespace

// Reads the records without moving the trial on, so the season found may be over already. Then its
// damage is the answer for the season before, and the present one has 0.
std::int64_t BestBlow(const World& world, Holder& player, bool isBefore) {
    const json::object* const season = player["_worldBossSeason"].Find(1);
    if (!season) return 0;
    const DateTime end = DateOf(*season, "end_date"), now = world.Now();
    // While the season runs, the best of the one before comes from "before", since the records it
    // was reckoned from are gone.
    if (now < end) return isBefore ? NumberOf(*season, "before") : BestIn(player, *season);
    // The season of a player who stays away is the last one only for a while.
    return isBefore && now < end + LengthOfSeason(world) ? BestIn(player, *season) : 0;
}
