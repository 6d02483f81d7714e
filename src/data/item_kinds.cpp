/*
 * Answers questions about items: what their types and slots are called, which picture stands for
 * them, where they may be used and who may use them. The names come from fixed lists indexed by an
 * enum's number, mostly through NameIn, which gives an empty text for values outside the list. The
 * questions about classes and recipes read the loaded tables instead.
 */
#include "data/item_kinds.h"

#include "core/texts/localization.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"

using namespace EnumData;

namespace {

// A name for each item type, from a table of ranges.
constexpr auto itemTypeNames = [] {
    using enum ItemType;
    // Both ends belong to a range, so a type added to the enum between them takes its name without
    // a new line here.
    struct {
        ItemType first, last;
        std::string_view name;
    } constexpr ranges[] = {
        {SWORD, SWORD, "검"},
        {SPEAR, SPEAR, "창"},
        {BOW, BOW, "궁"},
        {CROSSBOW, CROSSBOW, "노"},
        {CLUB, CLUB, "곤"},
        {CANNON, CANNON, "포"},
        {FAN, FAN, "선"},
        {KNIFE, KNIFE, "보도"},
        {ItemType::ARMOR, ItemType::ARMOR, "갑옷"},
        {DRESS, DRESS, "도포"},
        {COAT, COAT, "전포"},
        {KIT_COMMON, KIT_MOUNTAIN_CAVALRY, "보조구"},
        {CONSUME_HPMP_HEAL, CONSUME_SPACTION, "소모품"},
        {GOODS_CASH, GOODS_CASH, "현금"},
        {GOODS_REAL_GOLD, GOODS_FREE_GOLD, "금전"},
        {GOODS_SILVER, GOODS_SILVER, "은전"},
        {GOODS_FOOD, GOODS_FOOD, "군량"},
        {GOODS_STAMP, GOODS_STAMP, "인장"},
        {EXP_USER, EXP_USER, "군주경험치"},
        {EXP_UNIT, EXP_UNIT, "장수경험치"},
        {KIT_AllAROUND_CLASS, KIT_CIVILOFFICIAL_CLASS, "보조구"},
        {CONSUME_ENERGY_HEAL, CONSUME_ENERGY_HEAL, "소모품"},
        {CRAFT_INGREDIENT, CRAFT_INGREDIENT, "조합재료"},
        {TOKEN_UNIT, TOKEN_UNIT, "상품권"},
        {TOKEN_TREASUREBOX, ROYAL_LETTER, "기타"},
        {TICKET_RAND_TIER_ITEM, TICKET_SPEC_TIER_ITEM, "상품권"},
        {ENHANCE_TICKET, BLACKTORTOISE_STELE, "기타"},
        {ItemType::RUNE, ItemType::RUNE, "보패"},
        {VERMILIONBIRD_SOUL, ENHANCE_GUARANTEE, "기타"},
        {TICKET_RAND_TIER_RUNE, TICKET_SPEC_TIER_RUNE, "상품권"},
        {UNIT_SKIN, UNIT_SKIN, "장수 외형"},
        {SCENARIO_CLASSIC_STAMP, SCENARIO_CLASSIC_RESET, "기타"},
        {EMOTICON, EMOTICON, "감정 표현"},
        {ItemType::PASSIVE_POINT, TRAIN_RESET_TICKET, "기타"},
        {EVENT_ITEM, EVENT_ITEM, "이벤트"},
        {KIT_GROUP1, KIT_GROUP12, "보조구"},
        {ENERGY_SUBSCRIPTION, PELBOWRIAL_TICKET, "기타"},
        {KIT_SWORDMAN, KIT_SWORDMAN, "보조구"},
        {EXCLUSIVE_TREASURE_TICKET, TICKET_ENHANCE_PASSIVE, "기타"},
        {ItemType::ACTIVITY_POINT, ItemType::ACTIVITY_POINT, "활동력"},
    };
    // Types in no range keep an empty name. The array is filled while compiling, so a range that
    // reached beyond COUNT would not compile.
    std::array<std::string_view, ToInt(COUNT)> names;
    for (const auto& range : ranges)
        for (int type = ToInt(range.first); type <= ToInt(range.last); ++type)
            names[static_cast<std::size_t>(type)] = range.name;
    return names;
}();

template <class List, class E>
std::string_view NameIn(const List& names, E value) {
    // A negative value becomes a huge number in this cast, so the one comparison below covers both
    // ends.
    const auto place = static_cast<std::size_t>(ToInt(value));
    return place < std::size(names) ? names[place] : std::string_view();
}

ItemSlotType SlotOf(const Item& item) { return ItemSlotType{item.slot}; }

}  // namespace

std::string_view Util::GetItemTypeDesc(ItemType itemType) { return NameIn(itemTypeNames, itemType); }

std::string_view Util::GetItemFilterTypeDesc(ItemFilterType filterType) {
    // The order must follow the numbers of ItemFilterType.
    static constexpr std::string_view names[] = {"전체",   "무기",      "방어구", "보조구",
                                                 "소모품", "조합 재료", "상품권"};
    return NameIn(names, filterType);
}

std::string_view Util::GetItemSlotTypeDesc(ItemSlotType slotType) {
    using enum ItemSlotType;
    // Pairs rather than places, since several slots share a name and others, such as TOKEN, have
    // none and give an empty text.
    static constexpr std::pair<ItemSlotType, std::string_view> names[] = {
        {WEAPON, "무기"},
        {WEAPON_TREASURE, "무기"},
        {ItemSlotType::ARMOR, "방어구"},
        {ARMOR_TREASURE, "방어구"},
        {KIT, "보조구"},
        {KIT_TREASURE, "보조구"},
        {CONSUMABLE, "소모품"},
        {FRUIT, "교본"},
        {CRAFT, "조합 재료"},
        {SKIN, "장수 외형"},
        {ALL, "전체"},
    };
    const auto name = std::ranges::find(names, slotType, &std::pair<ItemSlotType, std::string_view>::first);
    return name == std::end(names) ? std::string_view() : name->second;
}

std::string_view Util::GetItemStatLabel(StatType type) {
    // Other labels may be empty, but a stat outside ATK to MOVE throws.
    if (type < StatType::ATK || type > StatType::MOVE) throw std::invalid_argument("처리되지 않은 스탯타입");
    return NameIn(DescriptionsOf(type), type);
}

std::string_view Util::GetDefaultItemIcon(ItemType itemType) {
    // The place is the number of the item type, from 0 to 11. Any other type gets the picture for
    // extras below.
    static constexpr std::string_view pictures[] = {
        "itembox_noitem",        "item_icon_bg_sword", "item_icon_bg_spear", "item_icon_bg_bow",
        "item_icon_bg_crossbow", "item_icon_bg_stick", "item_icon_bg_capta", "item_icon_bg_fan",
        "item_icon_bg_formal",   "item_icon_bg_heavy", "item_icon_bg_dress", "item_icon_bg_dress"};
    const std::string_view picture = NameIn(pictures, itemType);
    return picture.empty() ? "item_icon_bg_extra" : picture;
}

bool Util::IsUnique(const Item& item) {
    // Either the type or the slot together with the treasure type is enough.
    return isUniqueItem(ItemType{item.itemType}) ||
           isUniqueTreasure(SlotOf(item), EnumData::TreasureType{item.tresureType});
}
bool Util::IsEquip(const Item* item) {
    // Relies on the order of ItemSlotType: every slot from WEAPON to KIT_TREASURE counts as
    // equipment, so a new slot placed between them would too. No item is no equipment.
    return item && SlotOf(*item) >= ItemSlotType::WEAPON && SlotOf(*item) <= ItemSlotType::KIT_TREASURE;
}
bool Util::IsBattleItem(const Item* item) {
    // IsEquip comes first because it turns away a null item before its slot is read.
    return IsEquip(item) && SlotOf(*item) != ItemSlotType::KIT && SlotOf(*item) != ItemSlotType::KIT_TREASURE;
}

bool Util::IsCountable(ItemSlotType slotType) {
    switch (slotType) {
        using enum ItemSlotType;
        case CONSUMABLE:
        case FRUIT:
        case CRAFT:
        case TOKEN:
        case PASSIVE_POINT:
        case SUBSCRIPTION:
        case ETC:
            return true;
        // A slot type added later is not countable until it is listed above.
        default:
            return false;
    }
}

bool Util::CanUseItemInBattleMode(BattleMode battleMode, const Item* item) {
    if (!item) return false;
    if (battleMode == BattleMode::WorldBoss) return item->canUseWorldBoss == 1;
    if (battleMode == BattleMode::ThousandBattle) return item->canUseThousandBattle == 1;
    // Only the two modes above restrict items; in the others every item that exists may be used.
    return true;
}

bool Util::IsAvailableItemWithItemType(const JobType& jobType, ItemType itemType) {
    // One fitting job of the class is enough. Job ids without a row are passed over.
    return std::ranges::any_of(jobType.job, [&](int jobId) {
        const Job* const job = Rows<Job>()[jobId];
        return job && job->itemType.Contains(ToInt(itemType));
    });
}

std::string Util::GetItemJobTypes(int itemId, int currJobType) {
    const Item* const item = Rows<Item>()[itemId];
    // An unknown item is treated as type 0.
    const ItemType itemType{item ? item->itemType : 0};
    // Common kits get one word instead of a list of classes.
    if (itemType == ItemType::KIT_COMMON) return "공용";
    std::string names;
    for (const JobType& jobType : Rows<JobType>()) {
        // Classes with an npcCheck of 0 are never listed.
        if (jobType.npcCheck == 0 || !IsAvailableItemWithItemType(jobType, itemType)) continue;
        if (!names.empty()) names += ", ";
        const std::string name = Localization::Get(jobType.name);
        // The colour marks set off the present class, and the second one returns the names behind
        // it to white.
        names += jobType.id == currJobType ? "[FFC000]" + name + "[FFFFFF]" : name;
    }
    return names;
}

int Util::GetMaterialCount(const Mix* recipe, int itemId) {
    // Without a recipe in use the count is 1, whatever the item.
    if (!recipe || recipe->isUse == 0) return 1;
    const int place = recipe->mixId.IndexOf(itemId);
    // mixId and cnt belong together by place, so cnt must be as long. With mixId 7, 9 and cnt 2,
    // 5, item 9 gives 5, and item 8, which isn't in the recipe, gives 0.
    return place < 0 ? 0 : recipe->cnt[static_cast<std::size_t>(place)];
}
