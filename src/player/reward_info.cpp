/*
 * Turns the reward part of a server reply into one flat list of RewardInfo. Deserialize walks
 * through the groups of the reply in a fixed order, which is also the order of the list. Rows of
 * items, plain or mailed, pass through DeserializeItem to CreateItemInfo, which needs the item
 * table of PermanentData to find the slot and, from that, the level.
 */
#include "player/reward_info.h"

#include "core/enums/items.h"
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "engine/log.h"

std::vector<RewardInfo> RewardInfo::Deserialize(const JsonObject& rewardSet) {
    std::vector<RewardInfo> rewards;
    for (const json::value& row : rewardSet.Array("goods")) {
        const JsonObject json(row);
        rewards.push_back(
            {.type = Type::Good, .id = json.Get("goodsType", 0), .level = 1, .count = json.Get("amount", 1)});
    }
    for (const json::value& row : rewardSet.Array("items")) rewards.push_back(DeserializeItem(row));
    for (const json::value& row : rewardSet.Array("units")) {
        const JsonObject json(row);
        const int exp = json.Get("exp", 0);
        // The row holds only experience, so the level is worked out from it here.
        rewards.push_back({.type = Type::Unit,
                           .id = json.Get("unitID", 0),
                           .exp = exp,
                           .level = LevelUtil::GetUnitLevel(exp),
                           .count = 1});
    }
    for (const json::value& row : rewardSet.Array("runes")) {
        const JsonObject json(row);
        rewards.push_back({.type = Type::Rune,
                           .id = json.Get("runeId", 0),
                           .count = json.Get("amount", 1),
                           .passiveId = json.Get("passiveId", 0)});
    }
    // Boxes are merged from this place on, so that a rune or item with the same id isn't counted
    // as a box. It is an index because push_back can invalidate iterators. Ids 3, 3, 5 become box
    // 3 with a count of 2 and box 5 with a count of 1.
    const auto boxes = static_cast<std::ptrdiff_t>(rewards.size());
    for (const int boxId : rewardSet.Get("timeBoxes", std::vector<int>())) {
        const auto same = std::ranges::find(rewards.begin() + boxes, rewards.end(), boxId, &RewardInfo::id);
        if (same == rewards.end())
            rewards.push_back({.type = Type::TimeBox, .id = boxId, .count = 1});
        else
            ++same->count;
    }
    // Only the first slot is read, and an index or box id of 0 means that there is none. This box
    // keeps an entry of its own even if its id was counted above, since it carries a slotIndex.
    if (const json::array& slots = rewardSet.Array("timeboxslots"); !slots.empty()) {
        const JsonObject json(slots[0]);
        const int index = json.Get("index", 0), boxId = json.Get("box_id", 0);
        if (index != 0 && boxId != 0)
            rewards.push_back({.type = Type::TimeBox, .id = boxId, .count = 1, .slotIndex = index});
    }
    for (const json::value& row : rewardSet.Array("mails")) {
        // An unknown item is added too, with a count of 0, so back() is the entry of this very
        // row.
        rewards.push_back(DeserializeItem(row));
        rewards.back().isMail = true;
    }
    for (const json::value& row : rewardSet.Array("rewards")) {
        const JsonObject json(row);
        std::ranges::copy(
            GetRewardInfos(json.Get("rewardID", 0), json.Get("type", EnumData::RewardType::Normal)),
            std::back_inserter(rewards));
    }
    return rewards;
}

RewardInfo RewardInfo::DeserializeItem(const JsonObject& json) {
    return CreateItemInfo(json.Get("itemID", 0), json.Get("amount", 1), json.Get("exp", 0));
}

RewardInfo RewardInfo::CreateItemInfo(int id, int amount, int exp) {
    const Item* const item = PermanentData::instance().items[id];
    if (!item) return {};
    const auto slot = static_cast<EnumData::ItemSlotType>(item->slot);
    // Experience raises only weapons and armour; what goes in another slot stays at level 1.
    const int level = slot == EnumData::ItemSlotType::WEAPON  ? LevelUtil::GetWeaponLevel(exp)
                      : slot == EnumData::ItemSlotType::ARMOR ? LevelUtil::GetArmorLevel(exp)
                                                              : 1;
    return {.id = id, .exp = exp, .level = level, .count = amount};
}

std::vector<RewardInfo> RewardInfo::GetRewardInfos(int, EnumData::RewardType) {
    return NOT_BUILT("rewards of the game data");
}
