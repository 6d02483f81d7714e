// One entry of an inventory: a pile of goods, a weapon that grows with experience, a treasure that is
// enhanced.
#pragma once

#include "core/battle/troop_stat.h"
#include "core/json.h"
#include "engine/objects/callback.h"

struct FairRule;
struct Item;
class UserUnit;

class UserItem {
public:
    UserItem();
    // Make items that the server doesn't know, for the computer's side and for displays.
    static std::shared_ptr<UserItem> MakeNPCEquipableItem(std::uint64_t srl, int id, int setLevel,
                                                          int enhanceLevel);
    static std::shared_ptr<UserItem> MakeNPCConsumableItem(std::uint64_t srl, int id, int amount);
    // Makes a weapon or an armour with this experience; none for an unknown id.
    static std::shared_ptr<UserItem> MakeBaseEquipableItem(std::uint64_t srl, int id, int setExp);
    void UpdateBaseEquipableItem(int newId, int setExp);

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
    engine::Event<> deserializeCallback;  // raised after each reading
    engine::Event<> updatedCallback;      // raised after a reply or a fair rule has changed the item

    std::uint64_t srl = 0;
    int id = 0;
    const Item* itemInfo;  // the Items row; an empty one for an unknown id
    int count = 0;
    bool locked = false;
    bool isAdded = false;  // new to the player, until a screen has shown it

    bool isTreasure() const;
    bool isWeaponItem() const;
    bool isArmorItem() const;
    bool isKitItem() const;
    bool isBattleItem() const { return isWeaponItem() || isArmorItem(); }
    bool isSellable() const;
    int sellPrice() const;
    bool IsAvailableForUnit(const UserUnit& userUnit) const;
    bool IsEquipped() const;  // one of the player's heroes wears it

    // ---- Levels, of weapons and armour

    int level() const { return m_level; }
    int exp() const { return m_exp; }
    void SetExp(int exp);  // also updates the level
    bool isMaxLevel() const;
    int baseExpSum() const;  // the experience at which the level began
    int needExp() const;     // the experience from this level to the next
    int expOnCurrentLev() const { return m_exp - baseExpSum(); }
    int expOnCurrentLevToShow() const { return isMaxLevel() ? needExp() : expOnCurrentLev(); }
    float levelPercentage() const;  // 0 to 1
    int needHonor() const;          // the price of the experience that is missing to the next level
    // Takes levels for as long as a battle's effect lasts. A call with the opposite delta gives them back.
    void StealItemLev(int delta);
    int ownExp() const;  // the experience with the stolen levels, which are lost for the battle only
    void GiveBackStolenLevels();

    // ---- Enhancement of treasures: "db" is what is stored, of which a fair rule may let only a part count

    void DeserailizeEnhance(const JsonObject& json);
    int EnhanceLevel() const { return m_enhance.level; }
    int dbEnhanceLevel() const { return m_dbEnhance.level; }
    bool isFairRuleAppliedToEnhanceLevel() const { return EnhanceLevel() != dbEnhanceLevel(); }
    int GetEnhancePassiveId(int index) const { return PassiveOf(m_enhance, index); }
    int GetDBEnhancePassiveId(int index) const { return PassiveOf(m_dbEnhance, index); }
    int GetGrowPassiveListId() const { return m_growPassiveListId; }
    // Whether the highest level that the treasure has ever reached unlocks the place.
    bool CheckEnhancePassiveUnlocked(int index) const;
    bool GetPassiveEnhanceable(int index) const;  // the place is unlocked and still empty
    // The place for which the player may choose one of the suggested passives.
    int suggestedEnhancePassiveIndex = -1;
    std::array<int, 5> suggestedEnhancePassiveIDs{};

    void UpdateFairRule(bool isEquipped, const FairRule& fairRule);
    void UpdateFairRule(bool isEquipped);
    void UpdateFairRule() { UpdateFairRule(IsEquipped()); }
    // The Apply functions set the enhancement that a recorded battle tells.
    void ApplyEnhanceLevel(int level, int dbLevel);
    void ApplyEnhancePassive(int passiveId, int dbPassiveId, int index);
    void DeepCopy(UserItem& newItem) const;  // gives newItem the same enhancement

    // ---- Stats for the wearer

    TroopStat stat() const { return m_baseStat + m_enhance.stat; }
    TroopStat dbStat() const { return m_baseStat + m_dbEnhance.stat; }
    const TroopStat& EnhanceStat() const { return m_enhance.stat; }
    const TroopStat& dbEnhanceStat() const { return m_dbEnhance.stat; }

private:
    static constexpr int passivePlaces = 2;
    struct Enhance {
        int level = 0;
        std::array<int, passivePlaces> passives{};
        TroopStat stat;
    };
    struct StolenLevels {
        int delta, exp;
    };

    static int PassiveOf(const Enhance& enhance, int index) {
        return index == 0 || index == 1 ? enhance.passives[static_cast<std::size_t>(index)] : 0;
    }
    void SetId(int newId);
    void UpdateEnhanceStat();

    int m_exp = 0, m_level = 1;
    TroopStat m_baseStat;
    Enhance m_enhance, m_dbEnhance;
    int m_maxEnhanceLevel = 0, m_growPassiveListId = 0;
    std::vector<StolenLevels> m_stolenLevels;
};
