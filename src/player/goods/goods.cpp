/*
 * Maps goods types and item types to names, pictures and item ids, and answers how much the player
 * owns, what a reward gives at least and what an exchange for gold costs. The looks of all goods
 * sit in one table behind LookOf, which the name, picture and item id functions read. Guild money
 * is the one kind whose amount comes from the guild manager; other goods are asked of the player's
 * info.
 */
#include "player/goods/goods.h"

#include "core/client_const.h"
#include "core/rounding.h"
#include "data/tables/items.h"
#include "data/tables/rewards.h"
#include "guild/guild_manager.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"

namespace {

// Leaving out itemId in an entry makes it 0, and GoodTypeToItemID then throws for these goods;
// goods that merely lack an item need an explicit -1.
struct Look {
    std::string_view name, topBar, icon, item;
    int itemId = 0;  // the item that stands for the goods; -1: there is none, 0: these goods are never given
};

// Entries are found by position, so a new goods type needs its entry at exactly its number, and a
// gap needs `unknown` to keep the later ones in place.
const Look& LookOf(EnumData::GoodsType type) {
    static constexpr Look unknown{"미지정", "", "", ""};
    // Shared by free, charged and plain silver, which therefore all stand for the same item.
    static constexpr Look silver{"은전", "topinfo_icon_coin_silver", "icon_coin_silver_80x80",
                                 "item_icon_silver", ClientConst::ITEM_ID_SILVER};
    // Plain and charged gold share the charged item; free gold borrows only the pictures and has
    // an item of its own.
    static constexpr Look gold{"금전", "topinfo_icon_coin_gold", "icon_coin_gold_80x80", "item_icon_gold",
                               ClientConst::ITEM_ID_GOLD_CHARGED};
    // The index is the number of the goods type.
    static constexpr Look looks[] = {
        {"미지정", "", "item_icon_noitem", "item_icon_noitem"},
        {"군량", "topinfo_icon_food", "icon_coin_food_80x80", "item_icon_food", ClientConst::ITEM_ID_FOOD},
        {"무료은전", silver.topBar, silver.icon, silver.item, silver.itemId},
        {"무료금전", gold.topBar, gold.icon, gold.item, ClientConst::ITEM_ID_GOLD_FREE},
        {"유료금전", gold.topBar, gold.icon, gold.item, gold.itemId},
        gold,
        {"공적", "topinfo_icon_seal", "icon_seal_80x80", "item_icon_stamp", ClientConst::ITEM_ID_STAMP},
        {"공훈", "", "", "", -1},
        {"명예", "icon_honor_new", "item_icon_honer_80x80", "item_icon_honer", -1},
        {"출정서", "", "", ""},
        unknown,
        {"전공", "topinfo_icon_guildpoint", "icon_coin_guildpoint_80x80", "item_icon_exploits",
         ClientConst::ITEM_ID_ALLIENCE_POINT},
        {"사신의 흔적", "", "icon_raid_ticket_80x80", "item_icon_raid_ticket", ClientConst::ITEM_ID_TRACE},
        {"유료은전", silver.topBar, silver.icon, silver.item, silver.itemId},
        silver,
        {"연합 거점 성장", "", "", "", silver.itemId},
    };
    // A negative number becomes a huge index in the cast, so the single comparison below catches
    // it too.
    const auto index = static_cast<std::size_t>(ToInt(type));
    return index < std::size(looks) ? looks[index] : unknown;
}

}  // namespace

namespace Util {

std::string_view GetGoodsTypeName(GoodsType type) { return LookOf(type).name; }
std::string_view GetCommonMoneySpriteName(GoodsType type) { return LookOf(type).topBar; }
std::string_view GetGoodsSpriteNameOfIconAtlas(GoodsType type) { return LookOf(type).icon; }
std::string_view GetGoodsSpriteNameOfItemAtlas1(GoodsType type) { return LookOf(type).item; }

// Finds the type in the item table and hands over to the overload below; an unknown id gives an
// empty name.
std::string_view GetItemSpriteNameOfIconAtlas(int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    return item ? GetItemSpriteNameOfIconAtlas(EnumData::ItemType{item->itemType}, itemId) : "";
}

std::string_view GetItemSpriteNameOfIconAtlas(EnumData::ItemType itemType, int itemId) {
    // The item id matters only for TOKEN_TREASUREBOX, where two tickets have pictures of their own
    // and the others share one.
    switch (itemType) {
        using enum EnumData::ItemType;
        case CRAFT_INGREDIENT:
            return "icon_TreasureCreatTicket";
        case TOKEN_TREASUREBOX:
            return itemId == ClientConst::BIGWARBOX_TICKET_ID   ? "icon_BigWarBoxTicket"
                   : itemId == ClientConst::WEAPONBOX_TICKET_ID ? "icon_WeaponBoxTicket"
                                                                : "icon_treasureticket";
        case ENHANCE_TICKET:
            return "icon_enhanceTicket";
        case ENHANCE_KEEPER:
            return "icon_enhanceKeepTicket";
        case MATERIAL_TICKET:
            return "icon_material_ticket";
        case SCENARIO_CLASSIC_STAMP:
            return "icon_stamp_80x80";
        case PASSIVE_POINT:
            return "icon_coin_passivepoint";
        case CRAFT_TREASURE_STONE:
            return "icon_abrasivestone";
        case TOKEN11_TREASUREBOX:
            return "icon_treasureticket11";
        default:
            return "";
    }
}

std::string_view GetCommonMoneySpriteName(EnumData::ItemType itemType) {
    return itemType == EnumData::ItemType::MATERIAL_TICKET ? "topinfo_icon_material_ticket" : "";
}

// This and CanUseGoods must send guild money to the same source, or the shown amount and the check
// would disagree.
int GetOwnedGoods(GoodsType type) {
    return type == GoodsType::GuildMoney ? GuildManager::guildMoney() : Mine().info->GetOwnedGoods(type);
}
bool CanUseGoods(GoodsType type, int amount) {
    return type == GoodsType::GuildMoney ? GuildManager::guildMoney() >= amount
                                         : Mine().info->CanUseGoods(type, amount);
}
int GetItemCount(int itemId) { return Mine().items->GetItemCount(itemId); }

int GoodTypeToItemID(GoodsType type) {
    // Only 0 throws. A -1 is returned as it is, so callers have to expect it.
    const int itemId = LookOf(type).itemId;
    if (itemId == 0) throw std::invalid_argument("unsupported goodType" + EnumName(type));
    return itemId;
}
// Goods can be in a reward in two ways, and both are added: a set of goods with at least 100
// silver and an item set with at least 50 of the silver item make 150. An unknown reward gives 0,
// and a missing set adds nothing.
int GetGoodFromReward(int rewardID, GoodsType type) {
    const Reward* const reward = Rows<Reward>()[rewardID];
    if (!reward) return 0;
    // Adds up the least amounts of an id in a set.
    const auto sum = [](const Ints& ids, const Ints& amounts, int id) {
        int total = 0;
        // An id that is listed more than once counts each time.
        for (std::size_t i = 0; i < static_cast<std::size_t>(ids.size()); ++i)
            if (ids[i] == id) total += amounts[i];
        return total;
    };
    const SetGood* const goods = Rows<SetGood>()[reward->setGood];
    int total = goods ? sum(goods->good, goods->min, ToInt(type)) : 0;
    // The item id is looked up only when an item set exists, so goods that stand for no item throw
    // here but not for a reward made of goods alone.
    for (const int setId : reward->setItem)
        if (const SetItem* const items = Rows<SetItem>()[setId])
            total += sum(items->item, items->min, GoodTypeToItemID(type));
    return total;
}

// Completes GetBattleFieldRewardItemId: a type that yields goods gives 0 there, and one that
// yields an item gives None here.
GoodsType GetBattleFieldRewardGoodsType(EnumData::BattleFieldRewardType type) {
    switch (type) {
        using enum EnumData::BattleFieldRewardType;
        case FoodsHourly:
            return GoodsType::Food;
        case SilverHourly:
            return GoodsType::Silver;
        case GoldHourly:
            return GoodsType::Gold;
        default:
            return GoodsType::None;
    }
}
int GetBattleFieldRewardItemId(EnumData::BattleFieldRewardType type) {
    switch (type) {
        using enum EnumData::BattleFieldRewardType;
        case EnhanceTicketHourly:
            return ClientConst::treasureEnhanceTicketId;
        case EnhanceKeeperHourly:
            return ClientConst::treasureEnhanceKeeperId;
        case TreasureCreateTicketHourly:
            return ClientConst::treasureCreateTicketId;
        default:
            return 0;
    }
}

// Accepts the same three types as IsExchangeable and throws for others, so a type added there
// needs a rate here.
float ExchangeGoldRate(GoodsType type) {
    if (type == GoodsType::Food || type == GoodsType::Silver) return ClientConst::goldExchangeRate;
    if (type == GoodsType::Trace) return ClientConst::RaidExchangeRate;
    throw std::invalid_argument("unsupported type " + EnumName(type));
}
int GetExchangeGold(int value, float goldRate) {
    // Rounds up, so that a started unit costs a whole gold: at a rate of 100, an amount of 250
    // costs 3.
    return std::max(1, CeilToInt(static_cast<float>(value) / goldRate));
}

}  // namespace Util
