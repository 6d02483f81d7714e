// A hero of a player: the server's data, and what follows from them and the game data. Heroes of opponents
// and of computer-controlled sides, and copies for previews, are of this class too.
//
// Stats are computed when they are read after a change. Call InvalidateStat after changing anything that
// stats go by; the functions here do so themselves. Reading stats often is cheap.
#pragma once

#include "core/battle/troop_stat.h"
#include "core/date_time.h"
#include "core/enums/battle.h"
#include "core/enums/items.h"
#include "core/json.h"
#include "data/job_util.h"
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
    // Describes a hero that doesn't come from a reply.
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
    void Serialize(JsonWriter& writer) const;             // for a battle's report
    void SerializeDefenceInfo(JsonWriter& writer) const;  // the defender's state after a battle
    engine::Event<> deserializeCallback;                  // raised after a reply has changed the hero

    std::uint64_t uid = 0;  // the player's id
    std::uint64_t srl = 0;
    int id = 0;  // Units id; change it with SetId, which also looks up its rows
    std::string nickName;
    bool persist = false;  // the server knows the hero
    int skinItemId = 0, lookUnitID = 0;
    std::string m_defenseTownName;  // the town that the hero defends; set by UserUnits::UpdateDefenseInfo
    bool m_isMayorCached = false;   // the hero is that town's mayor

    void SetId(int newId);
    UserData* owner() const;  // null when the player's data isn't loaded
    // Sets an owner who can't be found by uid. The hero's treasures and runes are taken from the owner's
    // data.
    void BelongTo(std::weak_ptr<UserData> player);
    bool isMyUnit() const;
    // The player's own heroes are always on the side OWN.
    UnitSide unitSide() const { return isMyUnit() ? UnitSide::OWN : unitSideManually; }
    UnitSide unitSideManually = UnitSide::OWN;
    std::string localizedName() const;
    std::string ToString() const;

    // ---- Class. Rows are empty for ids that the game data doesn't have.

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
    // Call this after the id, the job level or the game data has changed.
    void UpdatePermanentData();

    // ---- Level, experience and job level. A battle can dictate them; "real" names the hero's own

    int level() const { return growth().level; }
    int exp() const { return growth().exp; }
    int jobLevel() const { return growth().jobLevel; }
    int reinforceLevel() const { return growth().reinforceLevel; }
    int realLevel() const { return m_real.level; }
    int realJobLevel() const { return m_real.jobLevel; }
    void SetExp(int exp);      // limited by the job level
    void SetLevel(int level);  // also sets the experience at which the level begins
    void SetJobLevel(int jobLevel);
    void SetReinforceLevel(int reinforceLevel) { growth().reinforceLevel = reinforceLevel; }
    bool isMaxLevel() const;               // the highest level for the job level
    bool isAvailableMaxUnitLevel() const;  // the highest level for the class
    int baseExpSum() const;                // the experience at which the level began
    int needExp() const;                   // the length of this level; -1 at the last one
    int expOnCurrentLevToShow() const { return isMaxLevel() ? needExp() : exp() - baseExpSum(); }
    float expPercentage() const;  // 0 to 1

    // ---- Weapon, armour and kit, of which the server keeps ids and experience with the hero

    int weapon() const { return growth().pieces[0].id; }
    int armor() const { return growth().pieces[1].id; }
    int kit() const { return growth().pieces[2].id; }
    int weapon_exp() const { return growth().pieces[0].exp; }
    int armor_exp() const { return growth().pieces[1].exp; }
    void SetPiece(EquipSlot slot, int itemId);
    void SetPieceExp(EquipSlot slot, int exp);  // for weapon and armour only

    // ---- Treasures, by the serial of the player's item; 0: none. The classic scenario may forbid some of
    // them; functions with "Equipped" in their names ignore that.

    std::uint64_t weaponTre() const { return TreasureSrl(EquipSlot::WeaponTreasure); }
    std::uint64_t armorTre() const { return TreasureSrl(EquipSlot::ArmorTreasure); }
    std::uint64_t kitTre() const { return TreasureSrl(EquipSlot::KitTreasure); }
    std::uint64_t EquippedTreasureSrl(EquipSlot slot) const { return m_treasures[TreasureIndex(slot)].srl; }
    void SetEquippedTreasure(EquipSlot slot, std::uint64_t itemSrl);
    // Call this after a worn treasure was enhanced or got another passive.
    void CheckTreasurePassives(EnumData::ItemSlotType slotType);
    // The version changes whenever any hero changes treasures.
    static int treasureVersion() { return s_treasureVersion; }

    // ---- All six pieces of equipment

    const ItemPointer& GetEquipment(EquipSlot slot) const;
    // The hero's own equipment, even when a battle dictates another.
    const ItemPointer& GetEquippedEquipment(EquipSlot slot) const;
    const ItemPointer& GetEquipment(EnumData::ItemSlotType slotType) const;
    const ItemPointer& GetEquippedEquipment(EnumData::ItemSlotType slotType) const;
    bool IsEquippedItemId(int itemId) const;
    std::string_view GetEquipmentName(EnumData::ItemSlotType slotType) const;
    // A weapon, armour or kit is lent for one battle: it hides the hero's own, which stays as it is.
    void SetEquipment(ItemPointer item, EquipSlot slot);
    void TakeBackLentEquipment();
    const ItemPointer& weaponItem() const { return GetEquipment(EquipSlot::Weapon); }
    const ItemPointer& armorItem() const { return GetEquipment(EquipSlot::Armor); }
    const ItemPointer& kitItem() const { return GetEquipment(EquipSlot::Kit); }
    const ItemPointer& weaponTreItem() const { return GetEquipment(EquipSlot::WeaponTreasure); }
    const ItemPointer& armorTreItem() const { return GetEquipment(EquipSlot::ArmorTreasure); }
    const ItemPointer& kitTreItem() const { return GetEquipment(EquipSlot::KitTreasure); }
    const ItemPointer& equippedWeaponTreItem() const { return m_treasures[0].item; }
    const ItemPointer& equippedArmorTreItem() const { return m_treasures[1].item; }
    const ItemPointer& equippedKitTreItem() const { return m_treasures[2].item; }

    // ---- Learnt passives: PassiveLists ids in three places, 0 for none

    int GetUnitPassive(int place) const { return m_passives.at(static_cast<std::size_t>(place)); }
    void SetUnitPassive(int place, int passiveListId);
    int GetUnitPassiveIndex(int passiveListId) const;  // -1 for a passive that the hero hasn't learnt
    bool IsAnyUnitPassive() const;
    int GetEquippedPassivePoint() const;
    int GetUsedPassivePoint() const;  // the points paid for the hero's passives
    // The most points that passives and runes can bring a hero in guild wars, and the points for one percent.
    static constexpr int mostPassivePoints = 150, mostRunePoints = 300, pointsOfOnePercent = 15;

    // ---- Runes. A hero has several pages of them and uses one

    int runeSlotIndex() const { return m_runeSlotIndex; }
    void SetRuneSlotIndex(int index);
    const UserRuneSlot* runeSlot() const;  // null before the player has put a rune on the page
    TroopStat runeStat() const;
    int runeRes(UnitResType type) const;  // the bonus of the runes for HP or MP
    int GetRunePoint() const;             // the runes' worth in guild wars
    void UpdateRuneStat();                // call this after the page has changed

    // ---- Skills, by Skills id

    const std::vector<int>& skillArr();  // sorted ids
    bool CheckSkillLevel(int skillId) const;
    std::vector<int> AddSkillByLevelUp();  // returns the skills that the new level has brought
    void AddSkill(int skillId);            // adds the skill until skills are gathered anew
    void RemoveSkill(int skillId) { std::erase(m_skillArr, skillId); }
    // Event scripts add skills for the current battle only.
    void AddEventSkill(int skillId);
    void RemoveEventSkill(int skillId);
    void ClearEventSkill();
    void InvalidateSkillArr() { ++m_skillVersion; }  // makes the hero gather its skills anew

    // ---- Stats

    const GeneralStat& generalStat() const { return stats().generalStat; }
    const GeneralStat& basicStat() const { return stats().basicStat; }  // without the changes by battles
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
    int atk() const;  // includes the player's research
    TroopStat GetTechTroopsStat() const;
    int def() const { return stats().troopStat.def; }
    int inte() const { return stats().troopStat.inte; }
    int agi() const { return stats().troopStat.agi; }
    int mor() const { return stats().troopStat.mor; }
    int move() const;
    int combatPower() const;
    int nonCombatPower() const;  // without what passives add in this battle only

    engine::Event<UserUnit&> onChangedStat;  // raised when computing the troop stats has changed them
    const GeneralStat& buffStat() const { return m_buffStat; }
    void SetBuffStat(const GeneralStat& stat);
    // relationStat and addPct count from the next InvalidateStat on.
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
    int maxTotalTrainCount() const { return Util::GetMaxTotalTrainCount(realJobLevel()); }
    int maxTotalTrainCountByLevelMode() const { return Util::GetMaxTotalTrainCount(jobLevel()); }
    int maxTrainStatByJobLevel() const { return Util::GetMaxTrainStatByJobLevel(jobLevel()); }
    int maxTrainStatByUnitCost() const;
    int maxTrainStat() const { return maxTrainStatByUnitCost() + maxTrainStatByJobLevel(); }
    int GetMaxTrainStat() const {
        return maxTrainStatByUnitCost() + Util::GetMaxTrainStatByJobLevel(realJobLevel());
    }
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
    // Raised by code that changes the points in a battle.
    engine::Event<UserUnit&, UnitResType> resChangeCallback;
    // Computes the highest values anew, and fills the points up to them.
    void SetStat(bool reset);
    // For bosses whose points an event script sets.
    void SetFixedMaxHpMp(int maxHp, int maxMp, int hp, int mp);

    // ---- In battle

    void SetUnitInfo(bool reset);
    // Call this when the hero enters or leaves a battle: it removes everything that a battle has added.
    void ResetStatesforBattleStart();
    int aiType = 9500002, levelCorrect = 0, aiPriorityCorrect = 0, group = 0, troopsGrade = 0;
    bool isClone = false, showDefeatMsg = true;
    bool isCompleteMove = false, isCompleteAction = false, inProgressingFlow = false;
    void SetCompleteAction(bool complete) { isCompleteMove = isCompleteAction = complete; }
    bool isAlive() const { return m_res[UnitResType::HP] > 0; }
    bool isDead() const { return !isAlive(); }
    bool isExhausted() const { return m_res[UnitResType::HP] <= 40; }
    UnitWeaknessInfo WeaknessInfo;

    // Shapes of ranges, numbered as in the range tables.
    int normalAttackRangeType() const;
    int normalAttackEffectRangeType() const;
    static int GetSkillAttackRangeType(int skillId);
    static int GetSkillEffectRangeType(int skillId);
    static constexpr int wholeMap = 9;  // the range type of what reaches everybody at once
    static int GetItemRangeType(int itemId);
    bool expendAttackRange() const { return HasActiveSpAction(spAction::LONG_DISTANCE_ARCHERY); }
    bool hasShortDistanceArchery() const { return HasActiveSpAction(spAction::SHORT_DISTANCE_ARCHERY); }
    bool isNonAggressionUnit() const { return HasActiveSpAction(spAction::NONAGGRESSION); }
    bool isProjectile() const;
    bool isCatapult() const;
    struct SkillCost {
        UnitResType type = UnitResType::Num;
        int amount = 99999999;  // keeps everybody from using an unknown skill
    };
    static SkillCost GetSkillCost(int skillId);

    // The hero's defence on a kind of tile, in percent, and whether a tile is an advantage.
    int GetTileJobDefenese(int tileId) const;
    bool ContainsTilePassive(int tileId) const;
    bool IsAnnihilationWarTileJobDefensePositive(int annihilationWarId) const;
    bool IsTileJobDefensePositive(EnumData::BattleMode battleMode, int mapId, int tileId) const;

    // ---- Energy, injuries, favourites

    int energy() const;  // the energy now: it recovers with time
    int maxEnergy() const;
    bool isMaxEnergy() const { return energy() >= maxEnergy(); }
    bool isEnoughEnergy() const;  // enough to go into battle
    double time2NextEnergyChargeMilliSecs() const;
    DateTime nextEnergyChargeTime() const;
    float remainedSecondsToMinEnergy() const;  // the time until the hero can go into battle again

    bool isInjury = false, isDemise = false;
    bool canHeal() const { return persist && isInjury; }
    int unitHealCost() const;

    int isFavorite() const { return m_isFavorite; }  // 0 a favourite, 1 neither, 2 set aside
    void SetIsFavorite(int favorite);                // also tells the server; only one change at a time
    engine::Callback<void()> favoriteCallback;

    // ---- Battle modes that dictate levels, treasures or runes. Each counts only in battles of that mode.

    bool useCustomLevelMode() const;
    bool useTreasureFilterMode() const;
    bool useRuneFilterMode() const;
    // Returns false when the game data doesn't say how to equip the hero at this level.
    bool SetCustomLevelMode(int level);
    void ResetCustomLevelMode();
    void SetCustomTreasureFilterMode(bool filter = true);
    void SetCustomRuneFilterMode(bool filter = true);
    // The values of these modes in a saved battle. ReadInvariants returns false for damaged data.
    void WriteInvariants(OptimizedBinaryWriter& writer) const;
    bool ReadInvariants(OptimizedBinaryReader& reader);

    // Gives target the same identity, level, equipment and passives. Treasures become bare items.
    void DeepCopy(UserUnit& target, bool copyUid) const;

    // Promotion and reinforcement are in player/units/unit_growth.h.

private:
    // Values that a battle can dictate: m_real has the hero's own values, m_custom the dictated ones.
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

    // The player whose hero this is, and the player whose runes a copy shares.
    std::weak_ptr<UserData> m_owner, m_runeOwner;
    const Unit* m_unitInfo;
    const JobType* m_jobDesc;
    Growth m_real, m_custom;
    bool m_usingCustomLevelMode = false, m_usingTreasureFilterMode = false, m_usingRuneFilterMode = false;
    int m_runeSlotIndex = 0;
    std::array<ItemPointer, 3> m_lent;  // weapon, armour, kit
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
    std::optional<int> m_fixedHp, m_fixedMp;  // hold until the next SetStat

    std::vector<int> m_skillArr, m_eventSkillArr;
    int m_skillVersion = 0, m_skillCacheVersion = -1;
    bool m_updatingSkillArr = false;

    int m_energy = 0;  // the energy at m_lastRecoverTime
    DateTime m_lastRecoverTime;
    int m_isFavorite = 0;
    bool m_isUpdatingFavorite = false;
};

namespace Util {

// Whether the classic scenario allows the hero its treasure.
bool CanUseTreasure(const UserItem& item, const UserUnit& unit);
// Whether a hero can use an item, by its class or by a passive.
bool IsAvailableItemWithItemId(const UserUnit& unit, int itemId);

}  // namespace Util
