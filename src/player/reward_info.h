// One of the things that a player gets: goods, items, heroes, runes, boxes.
#pragma once

#include "core/enums/guild.h"
#include "core/enums/shops.h"
#include "core/json.h"

struct RewardInfo {
    enum class Type { Good, Item, Unit, Rune, TimeBox };

    Type type = Type::Item;
    int id = 0;  // by type: an EnumData::GoodsType, or of Items, Units, Runes or TimeBoxes
    int exp = 0, level = 0;
    int count = 0;
    int min = 0, max = 0;  // of what is still to be drawn, and has no count yet
    int passiveId = 0;     // of a rune: RunePassives id
    int slotIndex = 0;     // of a time box that stands in its place already
    bool isMail = false;   // it came by mail
    EnumData::GuildJopType guildJopType = EnumData::GuildJopType::Independent;  // whose frame its icon has
    // None while it is uncertain.
    int amountToShow() const { return count >= 1 ? count : min == max ? min : 0; }

    // What a reply tells: goods first, then items, heroes, runes, boxes, and what came by mail.
    static std::vector<RewardInfo> Deserialize(const JsonObject& rewardSet);
    static RewardInfo DeserializeItem(const JsonObject& json);
    // Nothing, with a count of 0, for an unknown item.
    static RewardInfo CreateItemInfo(int id, int amount, int exp = 0);

    // What a reward of the game data can give.
    static std::vector<RewardInfo> GetRewardInfos(int rewardID, EnumData::RewardType type);
};
