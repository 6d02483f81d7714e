/*
 * Turns what the player does into events for the platform layer, in which words and numbers travel
 * as one text of fixed places. A typical function looks up the item or table row concerned, builds
 * its words, puts the player's present amounts before its own numbers with Owned, and hands both
 * to Track. Changes that a server reply brings take another path: BackUpUserData keeps a count
 * from before, and TrackEventByUserData counts again and reports the differences. Track and Owned
 * read the player's data through Mine(), so it must be loaded before an event is reported.
 */
#include "net/statistics.h"

#include "core/battle/troop_stat.h"
#include "core/rounding.h"
#include "core/texts/format.h"
#include "core/texts/languages.h"
#include "data/item_kinds.h"
#include "data/tables/guilds.h"
#include "data/tables/items.h"
#include "data/tables/missions.h"
#include "data/tables/shops.h"
#include "data/tables/towns.h"
#include "data/treasure_workshop.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/http_request.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/land/user_states.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"

using EnumData::GoodsType;
using Statistics::Owned;
using Statistics::Track;

namespace {

const char* DirectionOf(bool isConsumption) { return isConsumption ? "소비" : "획득"; }

// ---- The player's goods, and their changes by replies

constexpr GoodsType watchedGoods[] = {GoodsType::Gold, GoodsType::Food, GoodsType::Silver, GoodsType::Stamp,
                                      GoodsType::Fame};
// The ids must stay in ascending order, because Count finds them by binary search. The order also
// fixes the place of each amount in the snapshot, so an id inserted in the middle shifts those
// behind it.
constexpr std::array watchedMaterials{3043600, 3043601, 3043602, 3043603, 3043604, 3043605, 3043606,
                                      3043607, 3043608, 3043609, 3043610, 3043611, 3043612, 3043613,
                                      3043614, 3043615, 3043616, 3043617, 3043618, 3043619, 3043620,
                                      3043621, 3043622, 3043623, 3050002, 3050003, 3060149, 3100001};

struct Possessions {
    std::array<int, std::size(watchedGoods)> goods{};
    std::array<int, watchedMaterials.size()> materials{};
};
// Holds zeros until BackUpUserData fills it; compared with those, a whole amount would pass for a
// gain.
Possessions before;

Possessions Count() {
    Possessions owned;
    const auto& mine = Mine();
    const UserInfo& user = *mine.info;
    // The order must be that of watchedGoods, since TrackEventByUserData pairs the two by index.
    owned.goods = {user.gold, user.food(), user.silver(), user.stamp(), user.fame()};
    for (const auto& item : *mine.items) {
        // The search gives the first id that is not smaller, so equality has to be tested too: an
        // item 3043700 lands on 3050002 and is passed over. Amounts are added up because one id
        // may occur in several entries: 10 and 5 make 15.
        const auto place = std::ranges::lower_bound(watchedMaterials, item->id);
        if (place != watchedMaterials.end() && *place == item->id)
            owned.materials[static_cast<std::size_t>(place - watchedMaterials.begin())] += item->count;
    }
    return owned;
}

// The materials are more than an event has numbers: the last amounts stand among the words, three in each.
void TrackMaterialSnapshot(const std::array<int, watchedMaterials.size()>& amounts) {
    std::vector<int> numbers = Owned();
    std::vector<std::string> words;
    // Owned fills 7 of the 30 places, so the first 23 of the 28 materials go among the numbers.
    // The other 5 make two words, such as "4_0_12" and "7_1".
    constexpr std::size_t places = 30, inWord = 3;
    // Beginning with a full word makes the first amount that finds no number place open a new one;
    // otherwise words.back() would be called on an empty vector.
    std::size_t inLast = inWord;
    for (const int amount : amounts) {
        if (numbers.size() < places) {
            numbers.push_back(amount);
        } else if (inLast == inWord) {
            words.push_back(std::to_string(amount));
            inLast = 1;
        } else {
            words.back() += '_' + std::to_string(amount);
            ++inLast;
        }
    }
    Track("Item", "Materials_snapshot", words, numbers);
}

}  // namespace

void Statistics::Track(std::string_view category, std::string_view event,
                       const std::vector<std::string>& words, const std::vector<int>& numbers) {
    // Missing places are filled with nothing but their ';', so a text has 50 separators whatever
    // is passed: the words {"a", "b"} and the number 7 give "a;b;", 18 more ';', "7;" and 29 more.
    // Words past the 20th and numbers past the 30th are dropped. A word must not contain ';'
    // itself, or the places behind it shift.
    std::string told;
    for (std::size_t i = 0; i < 20; ++i) told += (i < words.size() ? words[i] : "") + ';';
    for (std::size_t i = 0; i < 30; ++i) told += (i < numbers.size() ? std::to_string(numbers[i]) : "") + ';';
    Platform::instance().Call("trackCustomEvent",
                              {category, event, std::to_string(Mine().info->level()), told, 0});
}

// The seven amounts keep their order, as readers know them by place. What the caller adds begins
// at the eighth number, and Track has room for 23 of those.
std::vector<int> Statistics::Owned(std::initializer_list<int> more) {
    const UserInfo& user = *Mine().info;
    std::vector<int> numbers{user.freeGold, user.vipLevel(), user.chargedGold, user.silver(),
                             user.stamp(),  user.food(),     user.fame()};
    numbers.insert(numbers.end(), more);
    return numbers;
}

void Statistics::TrackEnterWorldmap(const std::vector<int>& lostTownIds,
                                    const std::vector<int>& riotOccurredTownIds) {
    const MyUserData& mine = Mine();
    engine::Preferences& kept = engine::Stored();
    const std::string key = Format("enterWorldMap_{0}", mine.info->uid),
                      today = ServerTime::Now().ToString("yyMMdd");
    // The day is that of the server's clock and is kept for each uid, so a second account on the
    // device gets its own report. It is stored before the event goes out: a report that gets lost
    // is not repeated that day.
    if (kept.GetText(key) == today) return;
    kept.SetText(key, today);
    kept.Flush();
    // The order of these kinds is the order of the counts in the event, after the popularity.
    enum Kind { ownBase, lostBase, riot, ownOther, lostOther };
    std::array<int, 5> towns{};
    const auto has = [](const std::vector<int>& ids, int id) { return std::ranges::count(ids, id) > 0; };
    for (const auto& town : *mine.towns) {
        const Town* const row = Rows<Town>()[town->id];
        // A town without a row in the table counts as no base.
        const bool isBase = row && row->type == 0;
        // Each town is counted once at most, and being lost comes before a riot: a town in both
        // lists adds to the lost ones alone. A town in neither list that is not the player's own
        // territory is left out.
        if (has(lostTownIds, town->id))
            ++towns[isBase ? lostBase : lostOther];
        else if (has(riotOccurredTownIds, town->id))
            ++towns[riot];
        else if (town->IsOwnTerritory())
            ++towns[isBase ? ownBase : ownOther];
    }
    // These numbers do not begin with Owned: the event has six, the popularity times 100 (0.734
    // gives 73) and the five counts.
    std::vector<int> numbers{RoundToInt(mine.states->GetNationPopularityPercent() * 100)};
    numbers.insert(numbers.end(), towns.begin(), towns.end());
    Track("OnceADay", "EnterWorlmap", {}, numbers);
}

namespace PluginManager {

void BackUpUserData() { before = Count(); }

// Needs a BackUpUserData from before the change. The earlier count is not renewed here, so a
// second call without a new backup would report the same changes again.
void TrackEventByUserData(std::string_view url) {
    const Possessions now = Count();
    // Goods are reported here when they grew; spending is left to callers of TrackCommodity. An
    // earlier amount of -1 is no amount to compare with, so such goods are skipped.
    for (std::size_t i = 0; i < std::size(watchedGoods); ++i)
        if (now.goods[i] > before.goods[i] && before.goods[i] != -1)
            TrackCommodity(watchedGoods[i], url, now.goods[i] - before.goods[i], false);
    // Without a change among the materials, the snapshot is left out as well.
    if (now.materials == before.materials) return;
    for (std::size_t i = 0; i < watchedMaterials.size(); ++i) {
        // Materials are reported both ways, and the number keeps its sign: from 5 to 2 the event
        // says "소비" with -3, whereas goods above give a positive difference.
        const int change = now.materials[i] - before.materials[i];
        if (change != 0)
            Track("Item", "Materials",
                  {"C_" + std::to_string(watchedMaterials[i]), DirectionOf(change < 0), std::string(url)},
                  Owned({change}));
    }
    TrackMaterialSnapshot(now.materials);
}

void TrackCommodity(GoodsType goodsType, std::string_view cause, int amount, bool isConsumption) {
    Track("Currency", "Commodity",
          {std::string(Util::GetGoodsTypeName(goodsType)), std::string(cause), DirectionOf(isConsumption)},
          Owned({amount}));
}

void TrackGetEquipment(std::uint64_t itemSrl) {
    const auto& item = (*Mine().items)[itemSrl];
    // A serial that the player does not own, or that is no equipment, sends nothing, so this may
    // be called for whatever was received.
    if (!item || !Util::IsEquip(item->itemInfo)) return;
    Track("Item", "GetItem",
          {item->isTreasure() ? "보물" : "장비",
           item->isWeaponItem()  ? "무기"
           : item->isArmorItem() ? "방어구"
           : item->isKitItem()   ? "보조구"
                                 : "ERROR",
           Format("{0}_{1}_{2}", item->id, item->level(), item->itemInfo->tier)},
          Owned());
}

// The argument's type chooses the overload: an int is an item id looked up in the table, a
// std::uint64_t is the serial of an item the player owns. Other integer types, such as unsigned
// int, are ambiguous and need a cast.
void TrackManufactureItem(int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    if (!item) return;
    const bool isTreasure = Util::IsTreasure(EnumData::ItemSlotType{item->slot});
    Track("Item", "ManufactureItem", {isTreasure ? "보물" : "장비", Format("{0}_{1}", itemId, item->tier)},
          Owned());
}
void TrackManufactureItem(std::uint64_t itemSrl) {
    const auto& item = (*Mine().items)[itemSrl];
    if (!item) return;
    Track("Item", "ManufactureItem",
          {item->isTreasure()   ? "보물"
           : item->IsEquipped() ? "장비"
                                : "아이템",
           Format("{0}_{1}", item->id, item->itemInfo->tier)},
          Owned());
}

void TrackEnhance(std::uint64_t itemSrl, int levels, bool usedKeeper, int price) {
    const auto& treasure = (*Mine().items)[itemSrl];
    if (!treasure) return;
    // The treasure already has its new level here, so the level before is found by subtracting: at
    // level 5 with levels 1 the event says "1" and "4".
    const int level = treasure->EnhanceLevel(), tier = treasure->itemInfo->tier;
    // The step that was tried is the one to the present level after a success, and the one to the
    // next level otherwise. With level 4 and levels 0 that is the step to 5. Without a row the
    // keepers count as 0.
    const TreasureEnhance* const step = PermanentDataUtil::GetTreasureEnhanceData(
        tier, treasure->itemInfo->enhanceType, levels > 0 ? level : level + 1);
    Track("Item", "Enhance",
          {levels > 0 ? "1" : "0", std::to_string(level - levels),
           Format("{0}_{1}_{2}", treasure->id, level, tier)},
          Owned({usedKeeper && step ? step->needKeeper : 0, price}));
}

void TrackTraining(const GeneralStat& trained, int exp) {
    const std::pair<const char*, int> stats[] = {{"무력_", trained.str},   {"지력_", trained.wis},
                                                 {"통솔력_", trained.cha}, {"순발력_", trained.dex},
                                                 {"행운_", trained.luck},  {"경험치_", exp}};
    std::vector<std::string> words;
    // Name and value share a word, as in "무력_80", because the numbers hold just the player's
    // amounts.
    for (const auto& [name, value] : stats) words.push_back(name + std::to_string(value));
    Track("Training", "Training", words, Owned());
}

void TrackMission(int commonMissionId) {
    // An unknown mission is still reported, with an empty name, unlike an unknown state in
    // TrackCity.
    const CommonMission* const mission = Rows<CommonMission>()[commonMissionId];
    Track("Mission", "Mission", {std::string(mission ? mission->name : "")}, Owned());
}
void TrackCity(int stateId) {
    if (Rows<State>()[stateId]) Track("City", "City", {}, Owned({stateId}));
}
void TrackLogin() {
    if (Mine().dailyCounts->IsFirstLoggedInToday()) Track("OnceADay", "Login", {}, Owned());
}
void TrackGetGeneral(std::string_view treeName, int unitId) {
    Track("General", "GetGeneral", {std::string(treeName), std::to_string(unitId)}, Owned());
}

// ---- Shops

void TrackPurchase(std::string_view productId, std::string_view currency, double price) {
    // A purchase goes out twice: by a platform call of its own that has currency and price, and as
    // an event that has the product alone.
    Platform::instance().Call("trackPurchase", {productId, currency, price, nullptr});
    Track("Purchase", "Purchase", {std::string(productId)}, Owned());
}
// The gold from before the purchase must come from the caller, since Owned reads the amounts at
// the time of the call.
void TrackGoodsShop(std::string_view name, std::string_view limit, int cost, int freeGoldBefore,
                    int chargedGoldBefore) {
    Track("Shop", "GoodsShop", {std::string(name), std::string(limit)},
          Owned({cost, freeGoldBefore, chargedGoldBefore}));
}
// The first added number is the whole price: 3 pieces at a cost of 200 give 600, and the 3 follows
// as the last number.
void TrackUnionShop(const GuildShop& offer, int amount, int guildPoints, int guildLevel) {
    const Item* const item = Rows<Item>()[offer.item];
    Track("Shop", "Unionshop", {std::string(item ? item->name : "")},
          Owned({amount * offer.cost, guildPoints, guildLevel, amount}));
}
void TrackPurchaseTreasure(int itemId) {
    if (const Item* const item = Rows<Item>()[itemId])
        Track("Treasure", "TreasurePurchase", {Format("{0}_{1}", itemId, item->tier)}, Owned());
}
void TrackExchange(int ticketId, std::string_view cause, int amount, bool isConsumption) {
    Track("Item", "Exchange",
          {"EX_" + std::to_string(ticketId), DirectionOf(isConsumption), std::string(cause)},
          Owned({amount}));
}
void TrackGotcha(std::string_view openCostType, int boxId, std::string_view resultName, int amount) {
    const BoxShop* const box = Rows<BoxShop>()[boxId];
    // An unknown box or a result without a name sends nothing, but an unknown cost type is sent as
    // "ERROR".
    if (!box || resultName.empty()) return;
    const char* const kind = openCostType == "G"   ? "금전 상자"
                             : openCostType == "T" ? "교환권 상자"
                             : openCostType == "F" ? "쿨타임 상자"
                                                   : "ERROR";
    Track("Treasure", "Gotcha", {kind, std::string(box->name), Format("{0} x {1}", resultName, amount)},
          Owned());
}

// ---- New players and their kinds

void SendFunnelEvent(int group, int step) {
    // Group 1 is identified by the device, so it needs no player data; other groups need
    // Mine().info to be there.
    const std::string who = group == 1 ? Util::GetDeviceId() : Mine().info->authid;
    // The empty handler ignores the reply, and the options keep the network indicator and the
    // retry popup away, so the player notices nothing of it.
    HttpRequest::Send("/analytics/funnelEventsOccured",
                      {{"triggerId", who}, {"funnelGroup", group}, {"funnelStep", step}}, {},
                      {.showNetworkIndicator = false, .disableRetryPopup = true});
}
void SetUserCustomCohort(EnumData::ZZCohort cohort, std::string_view value) {
    Platform::instance().Call("setCustomCohort", {ToInt(cohort), value});
}

}  // namespace PluginManager
