/*
 * Builds one inventory entry and works out what follows from its id, experience and enhancement.
 * SetId picks the Items row, which decides the kind and, for weapons and armour, the level
 * columns; SetExp then derives level and base stats, so the id has to be set first. Levels stolen
 * in battle lower the experience and are remembered so that they can be given back. Enhancement is
 * held twice, as stored and as a fair rule lets it count, and UpdateEnhanceStat brings the stats
 * of both in line.
 */
#include "player/goods/user_item.h"

#include "core/client_const.h"
#include "core/enums/items.h"
#include "core/rounding.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "player/goods/item_stats.h"
#include "player/my_user_data.h"
#include "player/units/fair_rule.h"
#include "player/units/user_units.h"
#include "social/chat/chatting.h"

using enum EnumData::ItemSlotType;

namespace {

// Shared row for ids that the table lacks. A new entry starts with it too, so the methods here can
// read itemInfo without a null check.
constexpr Item unknownItem{};

bool IsIn(const Item& item, std::initializer_list<EnumData::ItemSlotType> slots) {
    return std::ranges::find(slots, static_cast<EnumData::ItemSlotType>(item.slot)) != slots.end();
}

// The columns of the level table for weapons or for armour.
struct Growth {
    int LevelExp::*expSum, LevelExp::*needExp, LevelExp::*honor;
    int (*levelOf)(int exp);
    int (*expSumOf)(int level);
};
constexpr Growth weaponGrowth = {&LevelExp::weaponExpSum, &LevelExp::weaponNeedEXP, &LevelExp::weaponExpHonor,
                                 LevelUtil::GetWeaponLevel, LevelUtil::GetWeaponExpSum};
constexpr Growth armorGrowth = {&LevelExp::armorExpSum, &LevelExp::armorNeedEXP, &LevelExp::armorExpHonor,
                                LevelUtil::GetArmorLevel, LevelUtil::GetArmorExpSum};

// The level columns for an item; none for items without levels.
const Growth* GrowthOf(const UserItem& item) {
    return item.isWeaponItem() ? &weaponGrowth : item.isArmorItem() ? &armorGrowth : nullptr;
}

// The column is a member of Growth, which in turn names a member of LevelExp. Goods without
// levels, and levels without a row, give 0.
int AtLevelOf(const UserItem& item, int LevelExp::*Growth::*column) {
    const Growth* const growth = GrowthOf(item);
    const LevelExp* const row = growth ? Rows<LevelExp>()[item.level()] : nullptr;
    return row ? row->*(growth->*column) : 0;
}

}  // namespace

UserItem::UserItem() : itemInfo(&unknownItem) {}

void UserItem::SetId(int newId) {
    const Item* const row = Rows<Item>()[newId];
    id = newId;
    itemInfo = row ? row : &unknownItem;
}

std::shared_ptr<UserItem> UserItem::MakeNPCEquipableItem(std::uint64_t srl, int id, int setLevel,
                                                         int enhanceLevel) {
    const auto item = std::make_shared<UserItem>();
    item->srl = srl;
    item->count = 1;
    item->SetId(id);
    // baseExpSum reads the row of the level, so id and level must be in place before it. For
    // weapons and armour SetExp then derives the level again; other items keep setLevel.
    item->m_level = setLevel;
    item->SetExp(item->baseExpSum());
    if (enhanceLevel > 0 && item->isTreasure()) item->ApplyEnhanceLevel(enhanceLevel, enhanceLevel);
    return item;
}
std::shared_ptr<UserItem> UserItem::MakeNPCConsumableItem(std::uint64_t srl, int id, int amount) {
    const auto item = std::make_shared<UserItem>();
    item->srl = srl;
    item->count = amount;
    item->SetId(id);
    return item;
}
std::shared_ptr<UserItem> UserItem::MakeBaseEquipableItem(std::uint64_t srl, int id, int setExp) {
    if (!Rows<Item>()[id]) return nullptr;
    const auto item = std::make_shared<UserItem>();
    item->srl = srl;
    item->count = 1;
    item->UpdateBaseEquipableItem(id, setExp);
    return item;
}
void UserItem::UpdateBaseEquipableItem(int newId, int setExp) {
    SetId(newId);
    SetExp(setExp);
}

void UserItem::Read(const JsonObject& json) {
    json.Read("srl", srl);
    SetId(json.Get("item_id", id));
    // The server's experience replaces the lowered one, so the remembered thefts must go: ownExp
    // would otherwise add them on top of it. Without "exp" in the reply both stay as they are.
    if (json.Find("exp")) m_stolenLevels.clear();
    SetExp(json.Get("exp", m_exp));
    json.Read("amount", count);
    locked = json.Get("locked", int{locked}) == 1;
    deserializeCallback.Raise();
}
void UserItem::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("srl", srl);
    writer.Write("item_id", id);
    writer.Write("exp", m_exp);
    writer.Write("amount", count);
    writer.Write("locked", int{locked});
    writer.EndObject();
}

// ---- Kinds

bool UserItem::isTreasure() const { return itemInfo->tresureType != 0; }
bool UserItem::isWeaponItem() const { return IsIn(*itemInfo, {WEAPON, WEAPON_TREASURE}); }
bool UserItem::isArmorItem() const { return IsIn(*itemInfo, {ARMOR, ARMOR_TREASURE}); }
bool UserItem::isKitItem() const { return IsIn(*itemInfo, {KIT, KIT_TREASURE}); }
bool UserItem::isSellable() const {
    return !isTreasure() && !IsIn(*itemInfo, {FRUIT, GOODS, EXP, ACTIVITY_POINT, TOKEN, ETC});
}
int UserItem::sellPrice() const {
    // A tenth of the price, rounded down to a multiple of 10: 1234 gives 123, then 12, then 120. A
    // price below 100 gives 0.
    return isTreasure() ? 0 : FloorToInt(static_cast<float>(itemInfo->price / 10) * 0.1f) * 10;
}
bool UserItem::IsAvailableForUnit(const UserUnit& userUnit) const {
    return Util::IsAvailableItemWithItemId(userUnit, id) && Util::CanUseTreasure(*this, userUnit);
}
bool UserItem::IsEquipped() const {
    // Without the player's data nobody can be a wearer. A treasure that its wearer can't use
    // counts as not equipped.
    const UserUnit* const wearer = MyUserData::hasInstance() ? Mine().units->WearerOf(srl) : nullptr;
    return wearer && Util::CanUseTreasure(*this, *wearer);
}

// ---- Levels

void UserItem::SetExp(int exp) {
    m_exp = exp;
    if (const Growth* const growth = GrowthOf(*this)) m_level = growth->levelOf(exp);
    m_baseStat = Util::GetItemBaseStat(*itemInfo, m_level);
}

bool UserItem::isMaxLevel() const { return !isBattleItem() || m_level >= itemInfo->maxLv; }
int UserItem::baseExpSum() const { return AtLevelOf(*this, &Growth::expSum); }
int UserItem::needExp() const { return AtLevelOf(*this, &Growth::needExp); }
float UserItem::levelPercentage() const {
    const int need = needExp();
    return need == 0 ? 0 : static_cast<float>(expOnCurrentLev()) / static_cast<float>(need);
}
int UserItem::needHonor() const {
    const int need = needExp();
    if (need == 0) return 0;
    // The honor price of the whole level shrinks with the experience already gained and is rounded
    // up: with 50 of 200 points and a price of 10, the missing part is 0.75 and the result 8.
    const float missing = static_cast<float>(need - expOnCurrentLev()) / static_cast<float>(need);
    return CeilToInt(static_cast<float>(AtLevelOf(*this, &Growth::honor)) * missing);
}

void UserItem::StealItemLev(int delta) {
    const Growth* const growth = GrowthOf(*this);
    if (!growth) return;
    // Searched from the newest theft back, so that of several thefts with the same delta the last
    // one is undone first.
    const auto undone = std::find_if(m_stolenLevels.rbegin(), m_stolenLevels.rend(),
                                     [delta](const StolenLevels& stolen) { return stolen.delta == -delta; });
    if (undone == m_stolenLevels.rend()) {
        // A negative delta takes levels. If levels 10 and 8 begin at 1000 and 700, a delta of -2
        // at 1050 experience takes 300 and leaves 750, so the 50 points of progress survive. The
        // amount is stored because a later +2 has to return exactly 300.
        const int taken = growth->expSumOf(m_level) - growth->expSumOf(m_level + delta);
        m_stolenLevels.push_back({delta, taken});
        SetExp(m_exp - taken);
    } else {
        SetExp(m_exp + undone->exp);
        // base() of a reverse iterator points one element further on, which std::next makes up
        // for. The entry goes only after SetExp has used its amount.
        m_stolenLevels.erase(std::next(undone).base());
    }
}

int UserItem::ownExp() const {
    int exp = m_exp;
    for (const StolenLevels& stolen : m_stolenLevels) exp += stolen.exp;
    return exp;
}
void UserItem::GiveBackStolenLevels() {
    if (m_stolenLevels.empty()) return;
    SetExp(ownExp());
    m_stolenLevels.clear();
}

// ---- Enhancement

void UserItem::DeserailizeEnhance(const JsonObject& json) {
    const int before = m_dbEnhance.level;
    json.Read("max_level", m_maxEnhanceLevel);
    json.Read("level", m_dbEnhance.level);
    int passive = 0;  // a missing passive2 is the same as passive1
    json.Read("passive1", passive);
    m_dbEnhance.passives[0] = passive;
    json.Read("passive2", passive);
    m_dbEnhance.passives[1] = passive;
    // The stored values count in full again until UpdateFairRule limits them.
    m_enhance = m_dbEnhance;

    const json::value suggested = json.Nested("suggested_passive");
    // A reply without a suggestion resets the place to -1 and the ids to zeros, so an old
    // suggestion doesn't linger.
    suggestedEnhancePassiveIndex = JsonObject(suggested).Get("index", -1);
    suggestedEnhancePassiveIDs = JsonObject(suggested).Get("ids", decltype(suggestedEnhancePassiveIDs){});

    UpdateEnhanceStat();
    constexpr int outstanding = ClientConst::ChattingNoticeTreasureEnhanceLevelLimit;
    // Only the single step onto the limit is announced. Were the limit 10, going from 9 to 10
    // would be, but not a first load that jumps from 0 to 10.
    if (before == outstanding - 1 && m_dbEnhance.level == outstanding)
        Chatting::Announce(ChatNotices::TreasureEnhanced(itemInfo->name, m_dbEnhance.level));
    deserializeCallback.Raise();
}

void UserItem::UpdateEnhanceStat() {
    m_growPassiveListId = Util::GetTreasureGrowPassiveListId(id, m_enhance.level);
    m_enhance.stat = Util::GetTreasurerEnhanceStat(id, m_enhance.level);
    m_dbEnhance.stat = Util::GetTreasurerEnhanceStat(id, m_dbEnhance.level);
}

bool UserItem::CheckEnhancePassiveUnlocked(int index) const {
    return (index == 0 || index == 1) &&
           m_maxEnhanceLevel >= ClientConst::treasureEnhancePassiveUnlockLevel[index];
}
bool UserItem::GetPassiveEnhanceable(int index) const {
    return (index == 0 || index == 1) &&
           m_dbEnhance.level >= ClientConst::treasureEnhancePassiveUnlockLevel[index] &&
           GetDBEnhancePassiveId(index) == 0;
}

void UserItem::UpdateFairRule(bool isEquipped, const FairRule& fairRule) {
    // Starts from the stored values, so a looser rule restores what a stricter one cut: stored
    // level 8 counts as 5 under a limit of 5, and as 8 again once the item is taken off.
    m_enhance = m_dbEnhance;
    if (isEquipped) {
        m_enhance.level = std::min(m_enhance.level, fairRule.treasureEnhance);
        for (std::size_t i = 0; i < passivePlaces; ++i)
            if (fairRule.treasureEnhancePassive < ClientConst::treasureEnhancePassiveUnlockLevel[i])
                m_enhance.passives[i] = 0;
    }
    UpdateEnhanceStat();
    updatedCallback.Raise();
}
void UserItem::UpdateFairRule(bool isEquipped) {
    const bool isLimited = isEquipped && isTreasure();
    UpdateFairRule(isLimited, isLimited ? FairRuleManager::instance().GetFairRule() : FairRule());
}

void UserItem::ApplyEnhanceLevel(int level, int dbLevel) {
    m_enhance.level = level;
    m_dbEnhance.level = dbLevel;
    m_maxEnhanceLevel = std::max(m_maxEnhanceLevel, level);
    UpdateEnhanceStat();
}
void UserItem::ApplyEnhancePassive(int passiveId, int dbPassiveId, int index) {
    m_enhance.passives.at(static_cast<std::size_t>(index)) = passiveId;
    m_dbEnhance.passives.at(static_cast<std::size_t>(index)) = dbPassiveId;
}

// The id, the experience and the base stats are left alone. Enhancement stats and passive list are
// copied, not worked out again, so they fit only an item of the same id.
void UserItem::DeepCopy(UserItem& newItem) const {
    newItem.m_enhance = m_enhance;
    newItem.m_dbEnhance = m_dbEnhance;
    newItem.m_maxEnhanceLevel = m_maxEnhanceLevel;
    newItem.m_growPassiveListId = m_growPassiveListId;
    newItem.suggestedEnhancePassiveIndex = suggestedEnhancePassiveIndex;
    newItem.suggestedEnhancePassiveIDs = suggestedEnhancePassiveIDs;
}
