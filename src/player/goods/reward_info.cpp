/*
 * Turns server replies and rows of the game data into lists of rewards, and names, folds, saves
 * and draws them. Deserialize makes rewards whose count is known, while GetRewardInfos lists what
 * a player could get: Util::GetRewardID picks the Rewards rows for the player's level and VIP
 * level, and MergeReward gathers their sets into one list that holds bounds and a setId instead of
 * a count. The look-ups for events, arena missions and tickets all go through GetRewardInfos.
 * GetGoodsReward stores nothing, so a caller that needs the same amount twice must keep the
 * result.
 */
#include "player/goods/reward_info.h"

#include "core/battle/random_generater.h"
#include "core/battle/record_stream.h"
#include "core/client_const.h"
#include "core/enums/items.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "data/level_util.h"
#include "data/tables/arena.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/missions.h"
#include "data/tables/rewards.h"
#include "data/tables/runes.h"
#include "data/tables/story.h"
#include "data/tables/time_boxes.h"
#include "data/tables/units.h"
#include "player/goods/goods.h"
#include "player/goods/rune_util.h"
#include "player/my_user_data.h"

using EnumData::ItemSlotType;
using EnumData::RewardType;
using Rewards = std::vector<RewardInfo>;

// A known amount fills count and both bounds alike, so code that reads only min and max sees the
// same number.
static RewardInfo Make(RewardInfo::Type type, int id, int amount) {
    return {.type = type, .id = id, .count = amount, .min = amount, .max = amount};
}

std::string RewardInfo::GetName() const {
    // An id without a row gives the name of a default Text instead of reading through a null
    // pointer.
    const auto nameOf = [](const auto* row) { return std::string(row ? row->name : Text()); };
    switch (type) {
        case Type::Good:
            return std::string(Util::GetGoodsTypeName(EnumData::GoodsType{id}));
        case Type::Item:
            return nameOf(Rows<Item>()[id]);
        case Type::Unit:
            return nameOf(Rows<Unit>()[id]);
        case Type::Rune: {
            // A rune whose passive is unknown still gets its name, with a default Text as prefix.
            const RunePassive* const passive = Rows<RunePassive>()[passiveId];
            return RuneUtil::GetRuneNameWithPrefix(nameOf(Rows<Rune>()[id]),
                                                   passive ? passive->prefix : Text());
        }
        case Type::TimeBox:
            return nameOf(Rows<TimeBox>()[id]);
    }
    return {};
}
LocalizedText RewardInfo::GetNameWithAmount() const {
    if (type == Type::Good && amountToShow() > 0)
        return {"{0} {1}", GetName(), Util::Commify(amountToShow())};
    return GetName();
}

// ---- Reading replies

Rewards RewardInfo::Deserialize(const JsonObject& rewardSet) {
    Rewards rewards;
    for (const json::value& row : rewardSet.Array("goods")) {
        const JsonObject json(row);
        // A row without an amount stands for one.
        rewards.push_back(Make(Type::Good, json.Get("goodsType", 0), json.Get("amount", 1)));
        rewards.back().level = 1;
    }
    for (const json::value& row : rewardSet.Array("items")) rewards.push_back(DeserializeItem(row));
    for (const json::value& row : rewardSet.Array("units")) {
        const JsonObject json(row);
        rewards.push_back(Make(Type::Unit, json.Get("unitID", 0), 1));
        rewards.back().exp = json.Get("exp", 0);
        // The reply tells only experience; the level is derived from it and must be set after exp.
        rewards.back().level = LevelUtil::GetUnitLevel(rewards.back().exp);
    }
    for (const json::value& row : rewardSet.Array("runes")) {
        const JsonObject json(row);
        rewards.push_back(
            CreateRuneInfo(json.Get("runeId", 0), json.Get("passiveId", 0), json.Get("amount", 1)));
    }
    // The place where the boxes begin is kept as an offset, because push_back can move the
    // vector's storage and would invalidate an iterator. Searching from there also keeps a box id
    // from matching goods or items with the same number.
    const auto boxes = static_cast<std::ptrdiff_t>(rewards.size());
    // The reply repeats an id for each further box: 5, 5, 7 becomes box 5 with a count of 2 and
    // box 7 with a count of 1.
    for (const int boxId : rewardSet.Get("timeBoxes", std::vector<int>())) {
        const auto same = std::ranges::find(rewards.begin() + boxes, rewards.end(), boxId, &RewardInfo::id);
        if (same == rewards.end())
            rewards.push_back(Make(Type::TimeBox, boxId, 1));
        else
            same->min = same->max = ++same->count;
    }
    if (const json::array& slots = rewardSet.Array("timeboxslots"); !slots.empty()) {
        const JsonObject json(slots[0]);
        const int index = json.Get("index", 0), boxId = json.Get("box_id", 0);
        // Only the first slot is read, and an index or box id of 0 adds nothing. The box gets an
        // entry of its own even if the same box is listed above, since slotIndex belongs to this
        // one.
        if (index != 0 && boxId != 0) {
            rewards.push_back(Make(Type::TimeBox, boxId, 1));
            rewards.back().slotIndex = index;
        }
    }
    for (const json::value& row : rewardSet.Array("mails")) {
        rewards.push_back(DeserializeItem(row));
        rewards.back().isMail = true;
    }
    for (const json::value& row : rewardSet.Array("rewards")) {
        const JsonObject json(row);
        // These rows name rewards of the game data, so what is added are possible contents with a
        // count of 0 and bounds, not received amounts.
        std::ranges::copy(GetRewardInfos(json.Get("rewardID", 0), RewardType{json.Get("type", 0)}),
                          std::back_inserter(rewards));
    }
    return rewards;
}

RewardInfo RewardInfo::DeserializeItem(const JsonObject& json) {
    return CreateItemInfo(json.Get("itemID", 0), json.Get("amount", 1), json.Get("exp", 0));
}

RewardInfo RewardInfo::CreateItemInfo(int id, int amount, int exp) {
    const Item* const item = Rows<Item>()[id];
    // The default reward has id 0. Deserialize still adds it, so an unknown item leaves an empty
    // entry in the list rather than shortening it.
    if (!item) return {};
    const ItemSlotType slot{item->slot};
    RewardInfo reward = Make(Type::Item, id, amount);
    reward.exp = exp;
    // Weapons and armor have different experience curves. Any other slot stays at level 1,
    // whatever its experience.
    reward.level = slot == ItemSlotType::WEAPON  ? LevelUtil::GetWeaponLevel(exp)
                   : slot == ItemSlotType::ARMOR ? LevelUtil::GetArmorLevel(exp)
                                                 : 1;
    return reward;
}
RewardInfo RewardInfo::CreateRuneInfo(int id, int passiveId, int amount) {
    RewardInfo reward = Make(Type::Rune, id, amount);
    reward.passiveId = passiveId;
    return reward;
}

std::string_view RewardInfo::iconFrame() const {
    switch (guildJopType) {
        using enum EnumData::GuildJopType;
        case Commander:
            return "itembox_treasure";
        case Adviser:
            return "itembox_treasure6";
        case General:
            return "itembox_green";
        default:
            return "itembox";
    }
}

// ---- Rewards of the game data

namespace {

// Adds the rewards of a set that the list doesn't have yet.
template <class Set>
void Merge(Rewards& rewards, RewardInfo::Type type, const Set* set, const Ints Set::*ids,
           const Ints Set::*max, float bonusRate) {
    // A Rewards row need not have each kind of set; a missing one adds nothing.
    if (!set) return;
    const auto withBonus = [bonusRate](int amount) {
        // A rate of 1 skips the way through float, which can't hold every int above 16,777,216.
        // Otherwise the fraction is dropped: 15 at a rate of 1.5 gives 22.
        return bonusRate == 1 ? amount : TruncToInt(static_cast<float>(amount) * bonusRate);
    };
    for (std::size_t i = 0; i < static_cast<std::size_t>((set->*ids).size()); ++i) {
        const int id = (set->*ids)[i];
        if (const auto known = std::ranges::find(rewards, id, &RewardInfo::id); known != rewards.end()) {
            // Repeated boxes add up, so a box listed with 1 and again with 2 ends with both bounds
            // at 3. Other repeated rewards keep the bounds of their first entry.
            if (type == RewardInfo::Type::TimeBox && known->type == type) {  // a set can list a box twice
                known->min += withBonus(set->min[i]);
                known->max += withBonus((set->*max)[i]);
            }
            continue;
        }
        // count stays 0, so amountToShow gives a number only when both bounds are equal. setId
        // lets GetGoodsReward find the row to draw from later.
        rewards.push_back({.type = type,
                           .id = id,
                           .min = withBonus(set->min[i]),
                           .max = withBonus((set->*max)[i]),
                           .setId = set->id});
    }
}

void MergeReward(Rewards& rewards, int rewardId, float bonusRate) {
    using Type = RewardInfo::Type;
    const Reward* const reward = Rows<Reward>()[rewardId];
    if (!reward) return;
    Merge(rewards, Type::Good, Rows<SetGood>()[reward->setGood], &SetGood::good, &SetGood::max, bonusRate);
    // Unlike goods and boxes, items can come from several sets. Earlier sets win, so the order of
    // setItem decides whose bounds are listed.
    for (const int setId : reward->setItem)
        Merge(rewards, Type::Item, Rows<SetItem>()[setId], &SetItem::item, &SetItem::max, bonusRate);
    // Boxes have no range: min is passed for both bounds. The rate is fixed at 1, so a bonus
    // doesn't multiply boxes.
    Merge(rewards, Type::TimeBox, Rows<SetTimeBox>()[reward->setTimeBox], &SetTimeBox::timeBox,
          &SetTimeBox::min, 1);
}

// Each event's rewards are appended as a list of their own, so an id that two events give appears
// twice; DistinctRewards can fold such lists.
template <class Matches>
Rewards OfEvents(Matches matches) {
    Rewards rewards;
    for (const EventReward& event : Rows<EventReward>())
        if (matches(event.mapId))
            std::ranges::copy(RewardInfo::GetRewardInfos(event.rewardId, RewardType{event.rewardType}),
                              std::back_inserter(rewards));
    return rewards;
}

}  // namespace

Rewards RewardInfo::GetRewardInfos(int rewardID, RewardType type, float bonusRate) {
    Rewards rewards;
    const UserInfo& player = *Mine().info;
    // All picked rows merge into the same list, so an id is also listed once across rows, not just
    // within one.
    for (const int id : Util::GetRewardID(type, rewardID, {.lord = player.level(), .vip = player.vipLevel()}))
        MergeReward(rewards, id, bonusRate);
    return rewards;
}
Rewards RewardInfo::GetRewardInfos(const Instance* instance, float bonusRate) {
    return instance ? GetRewardInfos(instance->reward0, RewardType{instance->type0}, bonusRate) : Rewards();
}
Rewards RewardInfo::GetRewardInfosFromBattlemap(int battlemapId) {
    return OfEvents([=](int mapId) { return mapId == battlemapId; });
}
Rewards RewardInfo::GetRewardInfosFromScenario(int scenarioId) {
    const Scenario* const scenario = Rows<Scenario>()[scenarioId];
    // An event can name the scenario itself or its battle map. For an unknown scenario only the
    // first comparison counts.
    return OfEvents(
        [=](int mapId) { return mapId == scenarioId || (scenario && mapId == scenario->BattlemapId); });
}
Rewards RewardInfo::GetMissionRewardInfosFromArenaLevel(int arenaLevelId) {
    Rewards rewards;
    const ArenaLevel* const level = Rows<ArenaLevel>()[arenaLevelId];
    for (const int rewardId : level ? level->rewardMission : Ints())
        std::ranges::copy(GetRewardInfos(rewardId, RewardType::Normal), std::back_inserter(rewards));
    return rewards;
}

// ---- Lists

Rewards RewardInfo::DistinctRewards(const Rewards& rewards) {
    Rewards distinct;
    for (const RewardInfo& reward : rewards) {
        // Bounds add up along with counts: 1 to 3 and 2 to 5 become 3 to 8. The other fields, such
        // as level and setId, stay those of the first entry.
        const auto same = std::ranges::find(distinct, reward.id, &RewardInfo::id);
        if (same == distinct.end()) {
            distinct.push_back(reward);
            continue;
        }
        same->count += reward.count;
        same->min += reward.min;
        same->max += reward.max;
    }
    return distinct;
}

Rewards RewardInfo::ExceptNotItemRewards(const Rewards& rewards) {
    Rewards items;
    std::ranges::copy_if(rewards, std::back_inserter(items), [](const RewardInfo& reward) {
        // Trace is the one kind of goods that is kept; heroes are always dropped.
        if (reward.type == Type::Good) return reward.id == ToInt(EnumData::GoodsType::Trace);
        if (reward.type == Type::Unit) return false;
        const Item* const item = Rows<Item>()[reward.id];
        // Items that stand for goods or experience are dropped by slot, and also by id, for the
        // whole range from ITEM_ID_GOLD_CHARGED to ITEM_ID_EXP with both ends included.
        return item && item->slot != ToInt(ItemSlotType::GOODS) && item->slot != ToInt(ItemSlotType::EXP) &&
               (reward.id < ClientConst::ITEM_ID_GOLD_CHARGED || reward.id > ClientConst::ITEM_ID_EXP);
    });
    return items;
}

// ---- Writing into a battle's save

void RewardInfo::ReadRewardInfo(OptimizedBinaryReader& reader) {
    type = Type{reader.ReadInt32()};
    // The order must match WriteRewardInfo, since the values carry no names. Fields that aren't
    // saved, such as min, max and passiveId, keep what they had before.
    for (int* const member : {&id, &exp, &level, &count}) *member = reader.ReadInt32();
}
void RewardInfo::WriteRewardInfo(OptimizedBinaryWriter& writer) const {
    for (const int member : {ToInt(type), id, exp, level, count}) writer.Write(member);
}

// ---- Goods that are drawn

int Util::GetGoodsReward(const SetGood* set, GoodsType type) {
    int total = 0;
    // A null set ends the loop before its first step and gives 0. Goods listed more than once in a
    // set are drawn separately and added.
    for (std::size_t i = 0; set && i < static_cast<std::size_t>(set->good.size()); ++i)
        if (set->good[i] == ToInt(type)) total += RandomGenerater::Next(set->min[i], set->max[i] + 1, true);
    return total;
}
int Util::GetGoodsReward(const CommonMission* mission, GoodsType type) {
    // reward0 is used directly as a Rewards id, without the choice by level and VIP level that
    // GetRewardInfos makes.
    const Reward* const reward = mission ? Rows<Reward>()[mission->reward0] : nullptr;
    return reward ? GetGoodsReward(Rows<SetGood>()[reward->setGood], type) : 0;
}
int Util::GetGoodsReward(const Rewards& rewards, GoodsType type) {
    int total = 0;
    for (const RewardInfo& reward : rewards) total += GetGoodsReward(Rows<SetGood>()[reward.setId], type);
    return total;
}

// ---- Tickets

Util::TreasureTicket Util::CheckTreasureTicketExist(const Achievement* achievement) {
    if (!achievement) return {};
    for (const RewardInfo& reward :
         RewardInfo::GetRewardInfos(achievement->reward0, RewardType{achievement->type0})) {
        const Item* const item = reward.type == RewardInfo::Type::Item ? Rows<Item>()[reward.id] : nullptr;
        // Rewards that aren't items, or whose item is unknown, count as NONE. The default case
        // leaves only the switch, so the search goes on with the next reward.
        switch (item ? EnumData::ItemType{item->itemType} : EnumData::ItemType::NONE) {
            using enum EnumData::ItemType;
            case TICKET_RAND_TIER_ITEM:
                // A ticket for a random tier leaves tier at -1, which tells it apart from one for
                // a given tier.
                return {.isTreasure = true};
            case TICKET_SPEC_TIER_ITEM:
                return {.isTreasure = true, .tier = item->tier, .boxType = item->boxType};
            case TICKET_RAND_UNIQUE:
                // isTreasure stays false here; callers recognize a unique treasure's ticket by its
                // itemType.
                return {.boxType = item->boxType, .itemType = item->itemType, .itemName = item->name};
            default:
                break;
        }
    }
    return {};
}
