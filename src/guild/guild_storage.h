// The property of a guild: its store of goods and items, from which members get presents.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "core/json.h"
#include "engine/objects/callback.h"

struct GuildItem {
    using GoodsType = EnumData::GoodsType;

    int srl = 0;
    std::uint64_t guildId = 0;
    std::string goodsType;  // the letter of the goods; empty for an item
    int itemId = 0;         // Items id, or the number of the goods
    int amount = 0;
    DateTime regDate, updDate;
    std::map<std::uint64_t, int> histories;  // how much each member has been given of this item

    void Read(const JsonObject& json);
    bool isGoods() const { return !goodsType.empty(); }
    int GetHistory(std::uint64_t uid) const;

    static GoodsType ShortcutToGoodsType(std::string_view letter);  // None for an empty text
    static std::string_view ShortcutOf(GoodsType type);             // empty for goods that no guild holds
};

class GuildStorage {
public:
    void Read(const json::array& items);
    void ReadPresentHistories(const json::array& histories);
    void Clear() { all.clear(); }
    // By Items id, or by the number of the goods; none when the guild has nothing of it.
    const GuildItem* operator[](int itemId) const;

    std::vector<GuildItem> all;
    engine::Event<> deserializeCallback, deserializePresentHistoryCallback;
};

struct GuildDonation {
    std::uint64_t srl = 0, userId = 0, guildId = 0;
    int gold = 0, silver = 0;
    std::string expireDate;
    DateTime regDate;
    void Read(const JsonObject& json);
};
