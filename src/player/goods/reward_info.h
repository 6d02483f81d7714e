// A reward that a player gets or can get: goods, an item, a hero, a rune or a box.
#pragma once

#include "core/enums/guild.h"
#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "core/json.h"
#include "core/texts/localized_text.h"

struct Achievement;
struct CommonMission;
struct Instance;
struct SetGood;
class OptimizedBinaryReader;
class OptimizedBinaryWriter;

struct RewardInfo {
    CLASS_ENUM(Type, Good, Item, Unit, Rune, TimeBox)

    Type type = Type::Item;
    int id = 0;  // by type: an EnumData::GoodsType, or an id of Items, Units, Runes or TimeBoxes
    int exp = 0, level = 0;
    int count = 0;         // 0 for a reward of the game data, whose count is drawn
    int min = 0, max = 0;  // the bounds between which the count is drawn
    int setId = 0;         // the row of SetGoods, SetItems or SetTimeBoxes that draws the count
    int passiveId = 0;     // a rune's RunePassives id
    int slotIndex = 0;     // the slot of a time box that the player has already
    bool isMail = false;   // the reward came by mail
    // The guild job whose frame the reward's icon has.
    EnumData::GuildJopType guildJopType = EnumData::GuildJopType::Independent;
    std::string_view iconFrame() const;
    // The count, or 0 while it is uncertain.
    int amountToShow() const { return count >= 1 ? count : min == max ? min : 0; }

    std::string GetName() const;              // a key; a rune's name comes whole, with its prefix
    LocalizedText GetNameWithAmount() const;  // for goods; without the amount while it is uncertain

    // The rewards in a reply, in this order: goods, items, heroes, runes, boxes, mail, rewards of the game
    // data.
    static std::vector<RewardInfo> Deserialize(const JsonObject& rewardSet);
    static RewardInfo DeserializeItem(const JsonObject& json);
    // An unknown item gives an empty reward with a count of 0.
    static RewardInfo CreateItemInfo(int id, int amount, int exp = 0);
    static RewardInfo CreateRuneInfo(int id, int passiveId, int amount);

    // The possible contents of a reward of the game data. Goods and items that several of its sets give are
    // listed once, as the first set gives them.
    static std::vector<RewardInfo> GetRewardInfos(int rewardID, EnumData::RewardType type,
                                                  float bonusRate = 1);
    static std::vector<RewardInfo> GetRewardInfos(const Instance* instance, float bonusRate);
    static std::vector<RewardInfo> GetRewardInfosFromBattlemap(int battlemapId);
    static std::vector<RewardInfo> GetRewardInfosFromScenario(int scenarioId);
    static std::vector<RewardInfo> GetMissionRewardInfosFromArenaLevel(int arenaLevelId);

    // Each id once, with its counts added up.
    static std::vector<RewardInfo> DistinctRewards(const std::vector<RewardInfo>& rewards);
    // Only items, boxes, and the goods that are collected like items.
    static std::vector<RewardInfo> ExceptNotItemRewards(const std::vector<RewardInfo>& rewards);

    // A saved battle keeps a reward's type, id, experience, level and count.
    void ReadRewardInfo(OptimizedBinaryReader& reader);
    void WriteRewardInfo(OptimizedBinaryWriter& writer) const;
};

namespace Util {

// The amount of these goods that a mission, a set or a list of rewards gives; each call draws it anew.
int GetGoodsReward(const CommonMission* mission, EnumData::GoodsType type);
int GetGoodsReward(const SetGood* set, EnumData::GoodsType type);
int GetGoodsReward(const std::vector<RewardInfo>& rewards, EnumData::GoodsType type);

// The first ticket among an achievement's rewards that lets the player choose or draw a treasure.
struct TreasureTicket {
    bool isTreasure = false;     // the ticket is for a treasure of any kind or of a tier
    int tier = -1, boxType = 0;  // the tier, and the box that the treasure comes out of
    int itemType = 0;            // EnumData::ItemType of a unique treasure, whose ticket also has itemName
    std::string_view itemName = {};
};
TreasureTicket CheckTreasureTicketExist(const Achievement* achievement);

}  // namespace Util
