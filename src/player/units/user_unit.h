// A hero of a player: what the server keeps of it, and what follows from that and the game data. The server's
// heroes, those of opponents and of computer-controlled sides, and copies for previews are all of this class.
//
// Stats are computed when they are read after something has changed: whoever changes what they go by calls
// InvalidateStat, which the operations here do by themselves. They can be asked for at any time, and often.
#pragma once

#include "core/battle/troop_stat.h"
#include "core/date_time.h"
#include "core/enums/battle.h"
#include "core/enums/items.h"
#include "core/json.h"
#include "data/table.h"
#include "player/goods/user_item.h"
#include "player/units/unit_sp_actions.h"
#include "player/units/unit_stats.h"
#include "player/units/unit_weakness_info.h"

struct Job;
struct JobType;
struct Unit;
class OptimizedBinaryReader;
class OptimizedBinaryWriter;
class UserData;
class UserRuneSlot;

class UserUnit : public UnitSpActions {
public:
    using UnitResType = EnumData::UnitResType;
    using UnitSide = Zorvik::UnitSide;
    using ItemPointer = std::shared_ptr<UserItem>;
    CLASS_ENUM(EquipSlot, Weapon, Armor, Kit, WeaponTreasure, ArmorTreasure, KitTreasure)

    UserUnit();
    UserUnit(const UserUnit&) = delete;
    // One that no reply has told of.
    struct Description {
        std::uint64_t uid = 0, srl = 0;
        int id = 0;
        std::string nickName = {};
        int jobLevel = 0, exp = 0;
        int weapon = 0, armor = 0, kit = 0;  // Items ids
        int weaponExp = 0, armorExp = 0;
        int skinItemId = 0;
    };
    explicit UserUnit(const Description& description);

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;             // for the report of a battle
    void SerializeDefenceInfo(JsonWriter& writer) const;  // what is left of a defender
    engine::Event<> deserializeCallback;                  // after it has changed

    std::uint64_t uid = 0;  // of its player
    std::uint64_t srl = 0;
    int id = 0;  // Units id; SetId also looks up what belongs to it
    std::string nickName;
    bool persist = false;  // the server has told of it
    int skinItemId = 0, lookUnitID = 0;
    std::string m_defenseTownName;  // the town that it defends, as its player's heroes know it …
    bool m_isMayorCached = false;   // … and whether as its mayor

    void SetId(int newId);
    UserData* owner() const;  // none when its player's data isn't there
    // Of a player whom others don't find by the id: its treasures and runes are there.
    void BelongTo(std::weak_ptr<UserData> player);
    bool isMyUnit() const;
    // The player's own heroes are always on their side.
    UnitSide unitSide() const { return isMyUnit() ? UnitSide::OWN : unitSideManually; }
    UnitSide unitSideManually = UnitSide::OWN;
    std::string localizedName() const;
    std::string ToString() const;

    // ---- Its class. Rows are empty for ids that the game data doesn't have.

    const Unit* unitInfo() const { return m_unitInfo; }
    const JobType* jobDesc() const { return m_jobDesc; }
    const Job* job() const { return growth().job; }
    int jobID() const;
    EnumData::unitType jobStyle() const;
    int jobType() const;
    int resourceType() const;
    int priority() const;
    int unitSynergyType() const;
    bool isSoldierUnit() const;
    int skinId() const;
    // After its id, its job level or the game data has changed.
    void UpdatePermanentData();

    // ---- Level, experience and job level: what a battle dictates, or else its own ("real")

    int level() const { return growth().level; }
    int exp() const { return growth().exp; }
    int jobLevel() const { return growth().jobLevel; }
    int reinforceLevel() const { return growth().reinforceLevel; }
    int realLevel() const { return m_real.level; }
    int realJobLevel() const { return m_real.jobLevel; }
    void SetExp(int exp);      // as far as its job level lets it
    void SetLevel(int level);  // with the experience with which that begins
    void SetJobLevel(int jobLevel);
    void SetReinforceLevel(int reinforceLevel) { growth().reinforceLevel = reinforceLevel; }
    bool isMaxLevel() const;               // of its job level
    bool isAvailableMaxUnitLevel() const;  // of its class
    int baseExpSum() const;                // with which the level began
    int needExp() const;                   // from there to the next; -1 for the last
    int expOnCurrentLevToShow() const { return isMaxLevel() ? needExp() : exp() - baseExpSum(); }
    float expPercentage() const;  // 0 to 1

    // ---- Weapon, armour and kit, of which the hero keeps ids and experience

    int weapon() const { return growth().pieces[0].id; }
    int armor() const { return growth().pieces[1].id; }
    int kit() const { return growth().pieces[2].id; }
    int weapon_exp() const { return growth().pieces[0].exp; }
    int armor_exp() const { return growth().pieces[1].exp; }
    void SetPiece(EquipSlot slot, int itemId);
    void SetPieceExp(EquipSlot slot, int exp);  // of weapon and armour

    // ---- Treasures, by the serial of an item of its player; 0: none. In the classic scenario some count as
    // not there, unless one asks for what is "equipped".

    std::uint64_t weaponTre() const { return TreasureSrl(EquipSlot::WeaponTreasure); }
    std::uint64_t armorTre() const { return TreasureSrl(EquipSlot::ArmorTreasure); }
    std::uint64_t kitTre() const { return TreasureSrl(EquipSlot::KitTreasure); }
    std::uint64_t EquippedTreasureSrl(EquipSlot slot) const { return m_treasures[TreasureIndex(slot)].srl; }
    void SetEquippedTreasure(EquipSlot slot, std::uint64_t itemSrl);
    // After a worn treasure was enhanced or got another passive.
    void CheckTreasurePassives(EnumData::ItemSlotType slotType);
    // Differs after any hero has changed treasures.
    static int treasureVersion() { return s_treasureVersion; }

    // ---- All six

    const ItemPointer& GetEquipment(EquipSlot slot) const;
    const ItemPointer& GetEquippedEquipment(EquipSlot slot) const;  // of its own, whatever a battle dictates
    const ItemPointer& GetEquipment(EnumData::ItemSlotType slotType) const;
    const ItemPointer& GetEquippedEquipment(EnumData::ItemSlotType slotType) const;
    bool IsEquippedItemId(int itemId) const;
    std::string_view GetEquipmentName(EnumData::ItemSlotType slotType) const;
    void SetEquipment(ItemPointer item, EquipSlot slot);
    const ItemPointer& weaponItem() const { return GetEquipment(EquipSlot::Weapon); }
    const ItemPointer& armorItem() const { return GetEquipment(EquipSlot::Armor); }
    const ItemPointer& kitItem() const { return GetEquipment(EquipSlot::Kit); }
    const ItemPointer& weaponTreItem() const { return GetEquipment(EquipSlot::WeaponTreasure); }
    const ItemPointer& armorTreItem() const { return GetEquipment(EquipSlot::ArmorTreasure); }
    const ItemPointer& kitTreItem() const { return GetEquipment(EquipSlot::KitTreasure); }
    const ItemPointer& equippedWeaponTreItem() const { return m_treasures[0].item; }
    const ItemPointer& equippedArmorTreItem() const { return m_treasures[1].item; }
    const ItemPointer& equippedKitTreItem() const { return m_treasures[2].item; }

    // ---- Passives that it has learnt: PassiveLists ids in three places, 0 for none

    int GetUnitPassive(int place) const { return m_passives.at(static_cast<std::size_t>(place)); }
    void SetUnitPassive(int place, int passiveListId);
    int GetUnitPassiveIndex(int passiveListId) const;  // -1 for one that it hasn't
    bool IsAnyUnitPassive() const;
    int GetEquippedPassivePoint() const;
    int GetUsedPassivePoint() const;  // what the player has paid for its passives, up to 150

    // ---- Runes, of which it has several pages and uses one

    int runeSlotIndex() const { return m_runeSlotIndex; }
    void SetRuneSlotIndex(int index);
    const UserRuneSlot* runeSlot() const;  // none before its player has put any runes on it
    TroopStat runeStat() const;
    int runeRes(UnitResType type) const;  // what they add to its points
    int GetRunePoint() const;             // what they are worth in guild wars
    void UpdateRuneStat();                // after the page has changed

    // ---- Skills, by Skills id

    const std::vector<int>& skillArr();  // in ascending order
    bool CheckSkillLevel(int skillId) const;
    std::vector<int> AddSkillByLevelUp();  // those that its level has just brought
    void AddSkill(int skillId);            // until the next time that they are gathered
    void RemoveSkill(int skillId) { std::erase(m_skillArr, skillId); }
    // For this battle, by an event script.
    void AddEventSkill(int skillId);
    void RemoveEventSkill(int skillId);
    void ClearEventSkill();
    void InvalidateSkillArr() { ++m_skillVersion; }  // they are gathered anew

    // ---- Stats

    const GeneralStat& generalStat() const { return stats().generalStat; }
    const GeneralStat& basicStat() const { return stats().basicStat; }  // without what battles do to it
    int str() const { return stats().generalStat.str; }
    int cha() const { return stats().generalStat.cha; }
    int wis() const { return stats().generalStat.wis; }
    int dex() const { return stats().generalStat.dex; }
    int luck() const { return stats().generalStat.luck; }

    const TroopStat& troopStat() const { return stats().troopStat; }
    const TroopStat& troopStatWithoutBuff() const { return stats().troopStatWithoutBuff; }
    const TroopStat& troopStatBuff() const { return stats().troopStatBuff; }
    const TroopStat& troopStatAdjust() const { return stats().troopStatAdjust; }
    const TroopStat& troopStatWithoutAdjust() const { return stats().troopStatWithoutAdjust; }
    const TroopStat& troopStatInBattle() const { return stats().troopStatInBattle; }
    const TroopStat& GuildWarTroopStat() const { return stats().GuildWarTroopStat; }
    const TroopStat& GuildWarTroopStatNoBuff() const { return stats().GuildWarTroopStatNoBuff; }
    int atk() const;  // with its player's research
    TroopStat GetTechTroopsStat() const;
    int def() const { return stats().troopStat.def; }
    int inte() const { return stats().troopStat.inte; }
    int agi() const { return stats().troopStat.agi; }
    int mor() const { return stats().troopStat.mor; }
    int move() const;
    int combatPower() const;
    int nonCombatPower() const;  // without what passives do in this battle only

    engine::Event<UserUnit&> onChangedStat;  // after the troop stats were computed, and differ
    const GeneralStat& buffStat() const { return m_buffStat; }
    void SetBuffStat(const GeneralStat& stat);
    // These count from the next change on.
    TroopStat relationStat;  // from the player's completed relations
    struct Percentages {
        int atk = 0, def = 0, inte = 0, agi = 0, mor = 0, hp = 0, mp = 0;
    };
    Percentages addPct;

    // ---- Training

    const GeneralStat& trainStat() const { return m_real.trainStat; }
    const GeneralStat& trainStatByLevelMode() const { return growth().trainStat; }
    void SetTrainStatByLevelMode(const GeneralStat& stat);
    int currentTotalTrainCount() const { return trainStat().sum(); }
    int currentTotalTrainCountByLevelMode() const { return trainStatByLevelMode().sum(); }
    int maxTotalTrainCount() const { return realJobLevel() * 100 + 100; }
    int maxTotalTrainCountByLevelMode() const { return jobLevel() * 100 + 100; }
    int maxTrainStatByJobLevel() const { return jobLevel() * 20 + 20; }
    int maxTrainStatByUnitCost() const;
    int maxTrainStat() const { return maxTrainStatByUnitCost() + maxTrainStatByJobLevel(); }
    int GetMaxTrainStat() const { return maxTrainStatByUnitCost() + realJobLevel() * 20 + 20; }
    int GetMaxTrainStatByLevelMode() const;
    int GetUnitConsumptionCost(int jobLevel) const;
    int unitConsumptionCost() const { return GetUnitConsumptionCost(jobLevel()); }

    // ---- Hit points, magic points, energy points

    class UnitRes {
    public:
        explicit UnitRes(UserUnit& ownerUnit) : m_ownerUnit(ownerUnit) {}
        int operator[](UnitResType type) const {
            const auto place = static_cast<std::size_t>(ToInt(type));
            return place < m_res.size() ? m_res[place] : 0;
        }
        void Set(UnitResType type, int value);

    private:
        UserUnit& m_ownerUnit;
        std::array<int, 3> m_res{};
    };
    UnitRes& res() { return m_res; }
    const UnitRes& res() const { return m_res; }
    const UnitRes& maxRes() const;
    float GetResPercentage(UnitResType type) const;  // 0 to 1
    bool IsInFullStrength() const;
    // Told by whoever changes them in a battle.
    engine::Event<UserUnit&, UnitResType> resChangeCallback;
    // Computes the highest values anew, and fills up to them.
    void SetStat(bool reset);
    // For bosses whose points the event script tells.
    void SetFixedMaxHpMp(int maxHp, int maxMp, int hp, int mp);

    // ---- In battle

    void SetUnitInfo(bool reset);
    // When it enters or leaves a battle: nothing of it stays.
    void ResetStatesforBattleStart();
    int aiType = 9500002, levelCorrect = 0, aiPriorityCorrect = 0, group = 0, troopsGrade = 0;
    bool isClone = false, showDefeatMsg = true;
    bool isCompleteMove = false, isCompleteAction = false, inProgressingFlow = false;
    void SetCompleteAction(bool complete) { isCompleteMove = isCompleteAction = complete; }
    bool isAlive() const { return m_res[UnitResType::HP] > 0; }
    bool isDead() const { return !isAlive(); }
    bool isExhausted() const { return m_res[UnitResType::HP] <= 40; }
    UnitWeaknessInfo WeaknessInfo;

    // Shapes of ranges, as the range tables number them.
    int normalAttackRangeType() const;
    int normalAttackEffectRangeType() const;
    static int GetSkillAttackRangeType(int skillId);
    static int GetSkillEffectRangeType(int skillId);
    static int GetItemRangeType(int itemId);
    bool expendAttackRange() const { return HasActiveSpAction(spAction::LONG_DISTANCE_ARCHERY); }
    bool hasShortDistanceArchery() const { return HasActiveSpAction(spAction::SHORT_DISTANCE_ARCHERY); }
    bool isNonAggressionUnit() const { return HasActiveSpAction(spAction::NONAGGRESSION); }
    bool isProjectile() const;
    bool isCatapult() const;
    struct SkillCost {
        UnitResType type = UnitResType::Num;
        int amount = 99999999;  // nobody can use a skill that isn't there
    };
    static SkillCost GetSkillCost(int skillId);

    // How well it defends on a kind of tile, in percent, and whether that is an advantage.
    int GetTileJobDefenese(int tileId) const;
    bool ContainsTilePassive(int tileId) const;
    bool IsAnnihilationWarTileJobDefensePositive(int annihilationWarId) const;
    bool IsTileJobDefensePositive(EnumData::BattleMode battleMode, int mapId, int tileId) const;

    // ---- Energy, injuries, favourites

    int energy() const;  // it comes back by itself
    int maxEnergy() const;
    bool isMaxEnergy() const { return energy() >= maxEnergy(); }
    bool isEnoughEnergy() const;  // to go into battle
    double time2NextEnergyChargeMilliSecs() const;
    DateTime nextEnergyChargeTime() const;
    float remainedSecondsToMinEnergy() const;  // until it can go into battle again

    bool isInjury = false, isDemise = false;
    bool canHeal() const { return persist && isInjury; }
    int unitHealCost() const;

    int isFavorite() const { return m_isFavorite; }  // 0 a favourite, 1 neither, 2 set aside
    void SetIsFavorite(int favorite);                // also on the server; one change at a time
    engine::Callback<void()> favoriteCallback;

    // ---- What a battle dictates in place of what the hero has reached. Each counts only in such battles.

    bool useCustomLevelMode() const;
    bool useTreasureFilterMode() const;
    bool useRuneFilterMode() const;
    // False when the game data doesn't know how to equip it.
    bool SetCustomLevelMode(int level);
    void ResetCustomLevelMode();
    void SetCustomTreasureFilterMode(bool filter = true);
    void SetCustomRuneFilterMode(bool filter = true);
    // What a saved battle keeps of it. False for what no hero has written.
    void WriteInvariants(OptimizedBinaryWriter& writer) const;
    bool ReadInvariants(OptimizedBinaryReader& reader);

    // Gives another hero the same identity, level, equipment and passives. Its treasures are bare items.
    void DeepCopy(UserUnit& target, bool copyUid) const;

    // What it needs to be promoted and reinforced stands in player/units/unit_growth.h.

private:
    // What there are two of: the hero's own, and what a battle dictates.
    struct Growth {
        struct Piece {
            int id = 0, exp = 0;
            ItemPointer item;
        };
        int level = 1, exp = 0, jobLevel = 0, reinforceLevel = 0;
        GeneralStat trainStat;
        std::array<Piece, 3> pieces;  // weapon, armour, kit
        const Job* job;
    };
    struct Treasure {
        std::uint64_t srl = 0;
        ItemPointer item;
    };

    static bool IsTreasure(EquipSlot slot) { return slot >= EquipSlot::WeaponTreasure; }
    static std::size_t TreasureIndex(EquipSlot slot) { return static_cast<std::size_t>(ToInt(slot)) - 3; }
    static void UpdateBaseItem(Growth::Piece& piece);

    const Growth& growth() const { return useCustomLevelMode() ? m_custom : m_real; }
    Growth& growth() { return useCustomLevelMode() ? m_custom : m_real; }
    int LimitExp(const Growth& growth, int exp) const;
    void SetTrainStat(const GeneralStat& stat);
    std::uint64_t TreasureSrl(EquipSlot slot) const;

    void UpdateUnitPassive(int place);
    void UpdateEquipmentPassives(EquipSlot slot);
    void UpdateJobPassives();
    void UpdateRunePassives();
    void UpdateBasePassives();
    void UpdateSkillArrCache();

    const UnitStats& stats() const {
        if (m_statCacheVersion != m_statVersion && !m_updatingStat)
            const_cast<UserUnit*>(this)->UpdateStatCache();
        return m_stats;
    }
    void UpdateStatCache();
    void InitHpmpMax();
    void OnChangedRes(UnitResType type);

    UserData* runeOwner() const;

    std::weak_ptr<UserData> m_owner, m_runeOwner;  // where it was told, and whose runes a copy shares
    const Unit* m_unitInfo;
    const JobType* m_jobDesc;
    Growth m_real, m_custom;
    bool m_usingCustomLevelMode = false, m_usingTreasureFilterMode = false, m_usingRuneFilterMode = false;
    int m_runeSlotIndex = 0;
    std::array<Treasure, 3> m_treasures;
    std::array<int, 3> m_passives{};
    static inline int s_treasureVersion = 0;

    GeneralStat m_buffStat;
    UnitStats m_stats;
    int m_statCacheVersion = -1;
    bool m_updatingStat = false;

    UnitRes m_res{*this}, m_maxRes{*this};
    int m_maxResCacheVersion = -1;
    bool m_updatingMaxRes = false;
    struct FixedRes {
        int maxHp, maxMp;
    };
    std::optional<FixedRes> m_fixedMaxRes;
    std::optional<int> m_fixedHp, m_fixedMp;  // until SetStat

    std::vector<int> m_skillArr, m_eventSkillArr;
    int m_skillVersion = 0, m_skillCacheVersion = -1;
    bool m_updatingSkillArr = false;

    int m_energy = 0;  // at that time
    DateTime m_lastRecoverTime;
    int m_isFavorite = 0;
    bool m_isUpdatingFavorite = false;
};

namespace Util {

// Whether the classic scenario leaves a hero its treasure.
bool CanUseTreasure(const UserItem& item, const UserUnit& unit);
// Whether a hero's class, or a passive, lets it use an item.
bool IsAvailableItemWithItemId(const UserUnit& unit, int itemId);

}  // namespace Util
