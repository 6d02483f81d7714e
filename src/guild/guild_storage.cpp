/*
 * Reads a guild's store, the amounts its members were given and its donations from JSON. Goods and
 * items share the number in itemId: goods arrive as a letter and are turned into the number of
 * their GoodsType. The store has to be read before the present histories, since these are attached
 * to entries already in the list. Reading the store again builds new entries without histories, so
 * these have to be read again as well.
 */
#include "guild/guild_storage.h"


using EnumData::GoodsType;

namespace {

// Serves both directions of the lookup. Letters have to be lower case, because ShortcutToGoodsType
// lowers its input before it compares.
constexpr std::pair<GoodsType, std::string_view> shortcuts[] = {
    {GoodsType::Fame, "a"},       {GoodsType::ChargedGold, "c"}, {GoodsType::Exploit, "e"},
    {GoodsType::Food, "f"},       {GoodsType::FreeGold, "g"},    {GoodsType::AnnihilationTicket, "k"},
    {GoodsType::FreeSilver, "m"}, {GoodsType::GuildPoint, "p"},  {GoodsType::Stamp, "s"},
    {GoodsType::Gold, "t"},       {GoodsType::GuildMoney, "u"},  {GoodsType::VipPoint, "v"}};

template <class T>
void Need(const JsonObject& json, const char* key, T& value) {
    // Throws, so that an entry lacking a vital field isn't taken for one with the value 0.
    if (!json.Find(key)) throw JsonError("an entry of a guild's store without " + std::string(key));
    json.Read(key, value);
}

}  // namespace

GoodsType GuildItem::ShortcutToGoodsType(std::string_view letter) {
    if (letter.empty()) return GoodsType::None;
    // Just the first letter counts, in either case: "G" and "gold" both give FreeGold.
    const std::string first = text::ToLower(letter.substr(0, 1));
    for (const auto& [type, shortcut] : shortcuts)
        if (shortcut == first) return type;
    return GoodsType{first[0]};  // goods of a newer server keep their letter as number
}
std::string_view GuildItem::ShortcutOf(GoodsType type) {
    for (const auto& [known, shortcut] : shortcuts)
        if (known == type) return shortcut;
    return {};
}

void GuildItem::Read(const JsonObject& json) {
    Need(json, "srl", srl);
    Need(json, "guild_id", guildId);
    Need(json, "amount", amount);
    json.Read("goods_type", goodsType);
    // isGoods() looks at goodsType, which therefore has to be read before this line.
    if (isGoods()) {
        itemId = ToInt(ShortcutToGoodsType(goodsType));
    } else {
        json.Read("item_id", itemId);
    }
    json.Read("reg_date", regDate);
    json.Read("upd_date", updDate);
}

int GuildItem::GetHistory(std::uint64_t uid) const {
    const auto found = histories.find(uid);
    return found == histories.end() ? 0 : found->second;
}

const GuildItem* GuildStorage::operator[](int itemId) const {
    const auto found = std::ranges::find(all, itemId, &GuildItem::itemId);
    return found == all.end() ? nullptr : &*found;
}

void GuildStorage::Read(const json::array& items) {
    // Filled apart from `all`, so that an exception from a bad entry leaves the former store in
    // place.
    std::vector<GuildItem> read;
    for (const json::value& json : items) {
        GuildItem item;
        item.Read(json);
        // Used-up entries are dropped, so operator[] answers null for them.
        if (item.amount <= 0) continue;
        // Entries of the same item are merged: amounts 3 and 4 become one entry of 7, which keeps
        // the srl and dates of the first.
        const auto known = std::ranges::find(read, item.itemId, &GuildItem::itemId);
        if (known == read.end()) {
            read.push_back(std::move(item));
        } else {
            known->amount += item.amount;
        }
    }
    all = std::move(read);
    deserializeCallback.Raise();
}

void GuildStorage::ReadPresentHistories(const json::array& histories) {
    for (const json::value& json : histories) {
        const JsonObject history(json);
        int itemId = history.Get("item_id", 0);
        // When both keys are there, the letter of the goods wins over item_id.
        if (history.Find("goods_type"))
            itemId = ToInt(GuildItem::ShortcutToGoodsType(history.Get("goods_type", "")));
        const auto item = std::ranges::find(all, itemId, &GuildItem::itemId);
        // Presents of something that the store no longer holds have no entry to go to and are
        // skipped.
        if (itemId == 0 || item == all.end()) continue;
        std::uint64_t uid = 0;
        Need(history, "user_id", uid);
        // Sets the member's amount instead of adding to it, so a repeated entry replaces the
        // earlier one.
        Need(history, "amount", item->histories[uid]);
    }
    deserializePresentHistoryCallback.Raise();
}

void GuildDonation::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("guild_id", guildId);
    json.Read("gold", gold);
    json.Read("silver", silver);
    json.Read("expire_date", expireDate);
    json.Read("reg_date", regDate);
}
