// One of the things that a player gets, or can get: goods, items, heroes, runes, boxes.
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
    int id = 0;  // by type: an EnumData::GoodsType, or of Items, Units, Runes or TimeBoxes
    int exp = 0, level = 0;
    int count = 0;         // 0 for what the game data gives: how many is drawn then
    int min = 0, max = 0;  // … between these
    int setId = 0;         // … by this row of SetGoods, SetItems or SetTimeBoxes
    int passiveId = 0;     // of a rune: RunePassives id
    int slotIndex = 0;     // of a time box that stands in its place already
    bool isMail = false;   // it came by mail
    // Whose frame its icon has.
    EnumData::GuildJopType guildJopType = EnumData::GuildJopType::Independent;
    std::string_view iconFrame() const;
    // None while it is uncertain.
    int amountToShow() const { return count >= 1 ? count : min == max ? min : 0; }

    std::string_view GetName() const;         // a key; empty for runes and boxes
    LocalizedText GetNameWithAmount() const;  // of goods, if it is certain

    // What a reply tells: goods first, then items, heroes, runes, boxes, what came by mail, and rewards of
    // the game data.
    static std::vector<RewardInfo> Deserialize(const JsonObject& rewardSet);
    static RewardInfo DeserializeItem(const JsonObject& json);
    // Nothing, with a count of 0, for an unknown item.
    static RewardInfo CreateItemInfo(int id, int amount, int exp = 0);
    static RewardInfo CreateRuneInfo(int id, int passiveId, int amount);

    // What a reward of the game data can give the player here. Goods and items that several parts of it give
    // are told once, as the first gives them.
    static std::vector<RewardInfo> GetRewardInfos(int rewardID, EnumData::RewardType type,
                                                  float bonusRate = 1);
    static std::vector<RewardInfo> GetRewardInfos(const Instance* instance, float bonusRate);
    static std::vector<RewardInfo> GetRewardInfosFromBattlemap(int battlemapId);
    static std::vector<RewardInfo> GetRewardInfosFromScenario(int scenarioId);
    static std::vector<RewardInfo> GetMissionRewardInfosFromArenaLevel(int arenaLevelId);

    // Each id once, with all that there is of it.
    static std::vector<RewardInfo> DistinctRewards(const std::vector<RewardInfo>& rewards);
    // Items, boxes, and the goods that are collected like items.
    static std::vector<RewardInfo> ExceptNotItemRewards(const std::vector<RewardInfo>& rewards);

    // In the save of a battle: what it is and how much.
    void ReadRewardInfo(OptimizedBinaryReader& reader);
    void WriteRewardInfo(OptimizedBinaryWriter& writer) const;
};

namespace Util {

// How much of some goods is given, each time drawn anew: for a mission, by a set, by the sets of several.
int GetGoodsReward(const CommonMission* mission, EnumData::GoodsType type);
int GetGoodsReward(const SetGood* set, EnumData::GoodsType type);
int GetGoodsReward(const std::vector<RewardInfo>& rewards, EnumData::GoodsType type);

// A ticket among an achievement's rewards that lets the player choose or draw a treasure: the first.
struct TreasureTicket {
    bool isTreasure = false;     // of any kind, or of a tier …
    int tier = -1, boxType = 0;  // … which comes out of this box
    int itemType = 0;            // of a ticket for a unique treasure: its kind, EnumData::ItemType, and name
    std::string_view itemName = {};
};
TreasureTicket CheckTreasureTicketExist(const Achievement* achievement);

}  // namespace Util
