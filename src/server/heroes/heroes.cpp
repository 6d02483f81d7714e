// Heroes between battles: levels, reinforcement, promotion, and training.
#include "core/client_const.h"
#include "data/growth_price.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "server/goods.h"
#include "server/heroes/decks.h"

using EnumData::GoodsType;
using GrowthPrice::Kind;
using Key = ServerRecords::Key;

namespace {

// Refuses a hero without a row, so callers can use the result at once, while LevelOf and CostOf
// put up with such a hero.
const Unit& RowOf(const json::object& hero) {
    const Unit* const row = Rows<Unit>()[Number(hero, "unit_id")];
    Require(row, "invalid unit");
    return *row;
}

// ---- Levels

void PayLevels(Call& call, Kind kind, int itemId, int level, int exp, int targetLevel) {
    // Without an item the price is in stamps, else in pieces of that item, which has to suit the
    // kind. This only pays; the callers raise the exp.
    if (itemId == 0)
        return Pay(call.player, GoodsType::Stamp, GrowthPrice::InStamps(kind, level, exp, targetLevel));
    const Item* const item = Rows<Item>()[itemId];
    Require(item && GrowthPrice::Teaches(kind, *item), "invalid item");
    PayItems(call.player, itemId, GrowthPrice::InItems(kind, *item, exp, targetLevel));
}

void RaiseUnit(Call& call) {
    json::object& hero = HeroOf(call, "unitID");
    const int level = LevelOf(hero), targetLevel = call.arguments.Get("targetLevel", 0);
    const int most = LevelUtil::GetMaxLevel(Rows<JobType>()[RowOf(hero).jobType], Number(hero, "job_level"));
    Require(targetLevel > level && targetLevel <= most, "invalid level");
    // The price depends on the exp that the hero has so far, so it is paid before the exp is
    // overwritten. Afterwards the hero has exactly the sum for the target level. Levels beyond the
    // cap need a promotion first.
    PayLevels(call, Kind::unit, call.arguments.Get("itemID", 0), level, Number(hero, "exp"), targetLevel);
    hero["exp"] = LevelUtil::GetUnitExpSum(targetLevel);
}

void PracticeUnit(Call& call) {  // trains the hero to the next level
    json::object& hero = HeroOf(call, "unitID");
    const int level = LevelOf(hero);
    Require(level < LevelUtil::GetMaxLevel(Rows<JobType>()[RowOf(hero).jobType], Number(hero, "job_level")),
            "invalid level");
    PayLevels(call, Kind::unit, 0, level, Number(hero, "exp"), level + 1);
    hero["exp"] = LevelUtil::GetUnitExpSum(level + 1);
}

void ReinforceItem(Call& call) {
    json::object& hero = call.player["units"].Change(call.arguments.Get("unitSrl", Key{0}));
    const bool isWeapon = call.arguments.Get("slot", 0) == ToInt(EnumData::ItemSlotType::WEAPON);
    Require(isWeapon || call.arguments.Get("slot", 0) == ToInt(EnumData::ItemSlotType::ARMOR),
            "invalid slot");
    const Item* const item = Rows<Item>()[Number(hero, isWeapon ? "weapon" : "armor")];
    // The exp belongs to the hero's slot, not to the piece in it, so another weapon goes on from
    // the same weapon_exp. The piece only limits the level by its maxLv; without a piece the
    // request is refused below.
    const char* const member = isWeapon ? "weapon_exp" : "armor_exp";
    const int exp = Number(hero, member);
    const int level = isWeapon ? LevelUtil::GetWeaponLevel(exp) : LevelUtil::GetArmorLevel(exp);
    const int targetLevel = call.arguments.Get("targetLevel", level + 1);
    Require(item && targetLevel > level && targetLevel <= item->maxLv, "invalid level");
    PayLevels(call, isWeapon ? Kind::weapon : Kind::armor, call.arguments.Get("needItemId", 0), level, exp,
              targetLevel);
    hero[member] =
        isWeapon ? LevelUtil::GetWeaponExpSum(targetLevel) : LevelUtil::GetArmorExpSum(targetLevel);
}

bool IsTicket(int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    return item && item->itemType == ToInt(EnumData::ItemType::UNIT_LV_JUMPING_TICKET);
}
// Doesn't take the ticket away: UseTicket pays it from the items, UseTicketOfMail from the letter.
// IsTicket has to come first, because the row is dereferenced below without another test.
void RaiseByTicket(Call& call, int itemId) {
    Require(IsTicket(itemId), "invalid item");
    json::object& hero = call.player["units"].Change(call.arguments.Get("unitSrl", Key{0}));
    const int level =
        std::min(Rows<Item>()[itemId]->effectValue, LevelUtil::GetMaxLevel(RowOf(hero).jobType));
    Require(level > LevelOf(hero), "invalid level");
    const int unitId = Number(hero, "unit_id");
    hero["exp"] = LevelUtil::GetUnitExpSum(level);
    // LevelOf caps the level by the job level, so the job level has to rise with the exp, or the
    // new level wouldn't show. Both max calls make sure that a ticket never lowers what the hero
    // has already reached.
    const int jobLevel =
        std::max(Number(hero, "job_level"), LevelUtil::GetJobLevelThatReaches(RowOf(hero).jobType, level));
    hero["job_level"] = jobLevel;
    hero["reinforce_lev"] =
        std::max(Number(hero, "reinforce_lev"),
                 Util::GetReinforceLevelByLevel(unitId, Util::GetMinLevelByJobLevel(unitId, jobLevel)));
}
void UseTicket(Call& call) {
    const int ticket = call.arguments.Get("item_id", 0);
    RaiseByTicket(call, ticket);
    PayItems(call.player, ticket, 1);
}
// Uses a ticket that still lies in a letter. What else lies there stays.
void UseTicketOfMail(Call& call) {
    const Key srl = call.arguments.Get("srl", Key{0});
    if (!call.player["_mails"].Find(srl)) throw Refusal("", {{"srlInvalid", true}});
    json::object& mail = call.player["_mails"].Change(srl);
    if (Number(mail, "got_items") != 0) throw Refusal("", {{"alreadyGotItems", true}});
    // A copy, which is edited and put back into the letter only after the hero has been raised.
    json::object rewards = JsonObject(mail).Object("rewards").members();
    json::array left;
    int ticket = 0;
    for (const JsonObject item : JsonObject(rewards).Array("items")) {
        const int id = item.Get("itemID", 0);
        // Only the first ticket in the letter is used, and one piece of it. Of 3 pieces 2 stay; a
        // single one leaves an amount of 0 and drops out of the list. Further tickets stay whole.
        const bool isUsed = ticket == 0 && IsTicket(id);
        if (isUsed) ticket = id;
        if (const int amount = item.Get("amount", 1) - (isUsed ? 1 : 0); amount > 0)
            left.push_back({{"itemID", id}, {"amount", amount}, {"exp", item.Get("exp", 0)}});
    }
    if (ticket == 0) throw Refusal("", {{"noItems", true}});
    RaiseByTicket(call, ticket);
    SetAll(mail, {"read", "got_items"}, 1);
    // The letter counts as collected only if nothing is left. Other items, or any reward besides
    // "items", set the mark back to 0, so that the player can still fetch them.
    if (!left.empty() || rewards.size() > 1) mail["got_items"] = 0;
    rewards["items"] = std::move(left);
    mail["rewards"] = std::move(rewards);
    call.reply["mailSrl"] = srl;
}

// ---- Reinforcement: all three pieces that it wears are of the next tier first

void ReinforceUnit(Call& call) {
    json::object& hero = call.player["units"].Change(call.arguments.Get("unitSrl", Key{0}));
    const int level = Number(hero, "reinforce_lev") + 1;
    const int jobType = RowOf(hero).jobType;
    Require(level <= LevelUtil::GetMaxReinforceLevel(jobType), "invalid level");
    const Job* const job = Rows<Job>()[Util::GetJobId(jobType, Number(hero, "job_level"))];
    constexpr const char* pieces[] = {"weapon", "armor", "kit"};
    for (std::size_t slot = 0; slot < std::size(pieces); ++slot) {
        // The tier is one above the level to reach: a hero with reinforce_lev 2 goes to 3 and
        // needs pieces of tier 4. The order of the names above has to match that of itemType. An
        // unknown job gives no piece, and so a refusal.
        const Item* const next =
            job ? PermanentDataUtil::GetItemWithTier(level + 1, job->itemType[slot]) : nullptr;
        Require(next && Number(hero, pieces[slot]) == next->id, "invalid equipment");
        Require(LevelOf(hero) >= next->unitLv, "invalid level");
    }
    Pay(call.player, GoodsType::Silver, GrowthPrice::OfReinforcement(level));
    hero["reinforce_lev"] = level;
}

// ---- Promotion

bool IsOfLineage(const json::object& hero, int treeId) {
    // A hero belongs to a lineage if any node of that tree yields its Units id.
    return std::ranges::any_of(Rows<UnitTreeNode>(), [&](const UnitTreeNode& node) {
        return node.setId == treeId && node.getId == Number(hero, "unit_id");
    });
}
// Whether so many heroes have reached something: one hero, those of a lineage, or all.
bool HaveReached(Call& call, int scope, int unitId, int treeId, int count, const auto& hasReached) {
    enum Scope { oneHero = 1, lineage, everybody };
    // Goes through all heroes of the player and counts those that are within the scope and pass
    // the test. For one hero a single match is enough and the count is ignored; for a lineage with
    // a count of 3, three of its heroes have to pass. A scope other than 1 or 2 takes in
    // everybody.
    const auto reached = std::ranges::count_if(call.player["units"], [&](const auto& entry) {
        const json::object& hero = entry.second;
        const bool counts = scope == oneHero   ? Number(hero, "unit_id") == unitId
                            : scope == lineage ? IsOfLineage(hero, treeId)
                                               : true;
        return counts && hasReached(hero);
    });
    return reached >= (scope == oneHero ? 1 : count);
}
bool IsMet(Call& call, const UnitJobLv& row, std::size_t i) {
    // The numbers are those in the table's type column, so the order of these names matters. Each
    // kind reads its own set of columns, all at the same index i: heroLevel, for instance, takes
    // typeLv, unitId3, treeId3, num3 and lv.
    enum Kind { lordLevel = 1, recruits, reinforcement, heroLevel, jobLevel };
    switch (row.type[i]) {
        case lordLevel:
            return LordLevel(call.player) >= row.num5[i];
        case recruits:
            return HaveReached(call, row.typeTree[i], 0, row.treeId1[i], row.num1[i],
                               [](const json::object&) { return true; });
        case reinforcement:
            return HaveReached(
                call, row.typeUp[i], row.unitId2[i], row.treeId2[i], row.num2[i],
                [&](const json::object& hero) { return Number(hero, "reinforce_lev") >= row.equipLv[i]; });
        case heroLevel:
            return HaveReached(call, row.typeLv[i], row.unitId3[i], row.treeId3[i], row.num3[i],
                               [&](const json::object& hero) { return LevelOf(hero) >= row.lv[i]; });
        case jobLevel:
            return HaveReached(
                call, row.typejobLv[i], row.unitId4[i], row.treeId4[i], row.num4[i],
                [&](const json::object& hero) { return Number(hero, "job_level") >= row.jobLv4[i]; });
        default:
            // A kind that isn't listed counts as not met and so blocks the promotion.
            return false;
    }
}

void PromoteUnit(Call& call) {
    json::object& hero = HeroOf(call, "unitID");
    const int jobLevel = Number(hero, "job_level");
    const UnitJobLv* const next = Util::GetUnitJobLevel(Number(hero, "unit_id"), jobLevel + 1);
    Require(next && jobLevel < LevelUtil::GetMaxJobLevel(Rows<JobType>()[RowOf(hero).jobType]),
            "invalid level");
    // The hero must have reached the highest level that its present job level allows. Then each
    // entry of the next job level's row has to be met, not just one of them.
    Require(LevelOf(hero) >= LevelUtil::GetMaxLevel(Rows<JobType>()[RowOf(hero).jobType], jobLevel),
            "invalid level");
    for (std::size_t i = 0; i < static_cast<std::size_t>(next->type.size()); ++i)
        Require(IsMet(call, *next, i), "condition not met");
    // The price goes by the job level before the promotion, so it is worked out before the member
    // is raised.
    const int silver = GrowthPrice::OfPromotion(jobLevel);
    Pay(call.player, GoodsType::Silver, silver);
    hero["job_level"] = jobLevel + 1;
    call.reply["costSilver"] = silver;
}

// ---- Training

struct Stat {
    // The first name tells how many points to add, in TrainUnit, or how many manuals to buy, in
    // BuyManuals. The second tells the whole new value, in Redistribute.
    const char *delta, *plain;  // the names in requests
    const char* member;         // the member of a hero's record
    int manual;                 // Items id
    int Unit::*own;
    int most;  // of the hero's own and its training together
};
// The handlers below loop over this table instead of naming the stats, so a row added here is
// trained, bought, checked and withdrawn without further changes.
constexpr Stat stats[] = {
    {"deltaStr", "str", "delta_str", ClientConst::ITEM_STR_UP, &Unit::str, ClientConst::maxStr},
    {"deltaWis", "wis", "delta_wis", ClientConst::ITEM_WIS_UP, &Unit::wis, ClientConst::maxWis},
    {"deltaCha", "cha", "delta_cha", ClientConst::ITEM_CHA_UP, &Unit::cha, ClientConst::maxCha},
    {"deltaDex", "dex", "delta_dex", ClientConst::ITEM_DEX_UP, &Unit::dex, ClientConst::maxDex},
    {"deltaLuck", "luck", "delta_luck", ClientConst::ITEM_LUCK_UP, &Unit::luck, ClientConst::maxLuck}};

int Trained(const json::object& hero) {
    int total = 0;
    for (const Stat& stat : stats) total += Number(hero, stat.member);
    return total;
}
// Looks at the values that are already written into the record, so the callers store first and
// check then. Each stat has two limits, one for its training and one for training and own value
// together: with a limit of 100, an own 90 allows 10 more. The sum over all stats has a third.
void CheckTraining(const json::object& hero) {
    const int jobLevel = Number(hero, "job_level");
    const int most = Util::GetMaxTrainStat(CostOf(hero), jobLevel);
    for (const Stat& stat : stats) {
        const int trained = Number(hero, stat.member);
        Require(trained >= 0 && trained <= most && RowOf(hero).*stat.own + trained <= stat.most, "too much");
    }
    Require(Trained(hero) <= Util::GetMaxTotalTrainCount(jobLevel), "too much");
}

void TrainUnit(Call& call) {
    json::object& hero = HeroOf(call, "unitId");
    for (const Stat& stat : stats) {
        const int manuals = call.arguments.Get(stat.delta, 0);
        PayItems(call.player, stat.manual, manuals);
        hero[stat.member] = Number(hero, stat.member) + manuals;
    }
    // Comes after the loop, because the limit of the sum can only be judged once all five stats
    // are raised.
    CheckTraining(hero);
}

void BuyManuals(Call& call) {
    constexpr int most = 1000;  // of each manual: more than any hero can use
    for (const Stat& stat : stats) {
        const int manuals = call.arguments.Get(stat.delta, 0);
        // A negative amount would make the price below negative. An amount of 0, as for a stat
        // that isn't named, costs nothing and gives nothing.
        Require(manuals >= 0 && manuals <= most, "invalid amount");
        Pay(call.player, GoodsType::Gold, manuals * ClientConst::COST_GOLD_PER_STAT_UP);
        if (manuals > 0) GiveItems(call.player, stat.manual, manuals);
    }
}

void Redistribute(Call& call) {
    json::object& hero = HeroOf(call, "unit_id");
    const int before = Trained(hero);
    // These are whole values, not differences, and a stat that isn't named becomes 0, so a request
    // has to tell all that have points. The sum must stay the same: 10 and 5 may become 0 and 15,
    // but not 10 and 10.
    for (const Stat& stat : stats) hero[stat.member] = call.arguments.Get(stat.plain, 0);
    CheckTraining(hero);
    Require(Trained(hero) == before, "invalid distribution");
    // A ticket goes before gold, and either is paid only after the new distribution has passed.
    if (CountItems(call.player, ClientConst::REDISTRIBUTION_TICKET_ID) > 0)
        PayItems(call.player, ClientConst::REDISTRIBUTION_TICKET_ID, 1);
    else
        Pay(call.player, GoodsType::Gold, ClientConst::REDISTRIBUTION_TRAIN_COST);
}

void WithdrawTraining(Call& call) {
    json::object& hero = HeroOf(call, "unitId");
    Require(Trained(hero) > 0, "nothing trained");
    PayItems(call.player, ClientConst::RESET_TRAINED_UNIT, 1);
    json::array manuals;
    // Each trained point comes back as one manual of its stat, the reverse of TrainUnit. Stats
    // without training are left out of the reply, so it lists only what was given.
    for (const Stat& stat : stats) {
        const int trained = Number(hero, stat.member);
        hero[stat.member] = 0;
        if (trained == 0) continue;
        GiveItems(call.player, stat.manual, trained);
        manuals.push_back({{"itemID", stat.manual}, {"amount", trained}, {"exp", 0}});
    }
    call.reply["rewardSet"] = {{"items", manuals}};
}

// Without an item the hero wears its own clothes again.
void ChangeSkin(Call& call) {
    json::object& hero = HeroOf(call, "unitId");
    const auto srl = call.arguments.Get("skinItemSrl", std::uint64_t{0});
    // The request names a piece among the player's items, but the hero's record keeps its Items
    // id. Serial 0 gives id 0, which takes the skin off and passes the test below without a skin.
    const int itemId = srl == 0 ? 0 : Number(call.player["items"][srl], "item_id");
    const Item* const item = Rows<Item>()[itemId];
    const Skin* const skin = item ? Rows<Skin>()[item->skinId] : nullptr;
    Require(srl == 0 || (skin && skin->unitId == Number(hero, "unit_id")), "invalid items");
    hero["skinitem_id"] = itemId;
}

void SetFavorite(Call& call) {  // "Y", "N", or "O" for heroes set aside
    const std::string favorite = call.arguments.Get("isFavorite", "");
    Require(favorite == "Y" || favorite == "N" || favorite == "O", "invalid value");
    call.player["units"].Change(call.arguments.Get("unitSrl", Key{0}))["is_favorite"] = favorite;
}

// The paths are keys, so the odd spelling of the one for mail has to stay as it is.
const Serves heroes({{"/unit/unitLevPlus", RaiseUnit},
                     {"/unit/setUnitFavorite", SetFavorite},
                     {"/unit/changeUnitSkin", ChangeSkin},
                     {"/unit/unitLevPractice", PracticeUnit},
                     {"/unit/reinforceUnitItem", ReinforceItem},
                     {"/unit/requestUnitLevelUpByItem", UseTicket},
                     {"/mail/reuqestUnitLevelIUpFromMail", UseTicketOfMail},
                     {"/unit/reinforceUnit", ReinforceUnit},
                     {"/unit/promotionUnit", PromoteUnit},
                     {"/unit/trainingUnit", TrainUnit},
                     {"/item/buyTrainingItemByGold", BuyManuals},
                     {"/unit/redistributionTrainedUnit", Redistribute},
                     {"/unit/resetTrainedUnit", WithdrawTraining}});

}  // namespace
