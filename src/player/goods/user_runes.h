// A player's runes: those in the inventory, and the pages of four that heroes wear.
#pragma once

#include <map>

#include "core/battle/troop_stat.h"
#include "core/enums/items.h"
#include "core/enums/units.h"
#include "player/records.h"

class UserUnit;
struct FairRule;
struct Rune;
struct RunePassive;
struct RuneSet;

// A rune on a page. Under a fair rule that forbids runes (isRestricted) it gives nothing, and its level may
// be limited; "db" names the values without the fair rule.
struct RuneItemSlot {
    int SlotNumBaseOne;
    const Rune* runePd;
    const RunePassive* runePassiveInfo;  // an empty one for an unknown passive
    int exp = 0, level = 1, dbLevel = 1;
    bool isRestricted = false;

    int id() const;
    int passiveId() const;
    int passiveValue() const { return ValueAt(level); }
    int dbPassiveValue() const { return ValueAt(dbLevel); }
    bool isMaxLevel() const;
    float levelPercentage() const;
    std::string nameWithPrefix() const;

    TroopStat troopStat() const;
    int unitRes(EnumData::UnitResType type) const;  // HP and MP
    // HP or MP, with what the rune's passive gives the hero.
    int GetExpectedUnitRes(const UserUnit& userUnit, EnumData::UnitResType type) const;

    bool CheckRuneSetCondition(int type, int mainStat, int tier) const;  // the rune is of at least that tier

private:
    int ValueAt(int level) const;
};

// A page of runes. A hero can have several pages and uses one. The classic scenario may take runes away from
// some heroes; functions with "Equipped" in their names ignore that.
class UserRuneSlot {
public:
    void Read(const JsonObject& json);
    engine::Event<> deserializeCallback;

    std::uint64_t Srl = 0, UserId = 0;
    int UnitId = 0, Index = 0;

    // Places count from 1.
    const RuneItemSlot* GetEquippedRune(int idxBaseOne) const;
    const RuneItemSlot* GetRune(int idxBaseOne) const {
        return CanUseRune() ? GetEquippedRune(idxBaseOne) : nullptr;
    }
    // Places count from 0. An unknown rune leaves the place empty.
    void InvalidateRuneItemSlot(int id, int passive, int exp, int idxBaseZero);
    bool CanUseRune() const;
    bool IsEquipped(int id, int passiveId) const;
    bool IsEquippedLike(int type, int mainStat, int minTier) const;
    bool IsEquippedAny(int level) const;  // has a rune above that level

    TroopStat totalTroopStat() const;
    int GetTotalRes(EnumData::UnitResType type) const;
    int GetExpectedTotalRes(const UserUnit& userUnit, EnumData::UnitResType type) const;

    // ---- The rune set that the page's runes complete; it gives the hero a passive (PassiveLists id)

    void CheckRuneSet();
    int runeSetId() const;
    int runeSetPassiveListId() const { return CanUseRune() ? equippedRuneSetPassiveListId() : 0; }
    int equippedRuneSetPassiveListId() const { return m_isSetRestricted ? 0 : dbRuneSetPassiveListId(); }
    int dbRuneSetPassiveListId() const;
    bool runeSetActivated() const;
    // Tries runeId in slotId (from 0) and answers the RuneSets id that results.
    int GetExpectedRuneSetIdForZtLog(int slotId, int runeId) const;

    void UpdateFairRule(const FairRule& fairRule);

private:
    std::array<int, 4> runeIds() const;
    template <class ValueOf>
    auto Sum(ValueOf valueOf) const;

    std::array<std::optional<RuneItemSlot>, 4> m_runes;
    const RuneSet* m_runeSet = nullptr;
    bool m_isSetRestricted = false;
};

class UserRuneSlots : public Records<UserRuneSlot> {
public:
    using Pages = std::map<int, Pointer>;  // by index

    UserRuneSlots() : Records("runeSlots") {}
    void Deserialize(const JsonObject& myData);

    // A hero's pages; none for a hero who never had any. The map stays in place, so heroes may keep the
    // pointer.
    const Pages* GroupByUnitId(int unitId) const;
    const Pointer& GetPage(int unitId, int index) const;  // none before the page had a rune

private:
    std::unordered_map<int, Pages> m_unitId2RuneSlots;
};

// Runes of one kind, with the same passive.
struct UserRuneItem {
    std::uint64_t srl = 0;
    int id = 0, passiveId = 0;  // Runes id, RunePassives id
    int amount = 0;
    bool isAdded = false;  // new to the player, until a screen has shown it

    void Read(const JsonObject& json);
    engine::Event<> deserializeCallback;
    const Rune* runeInfo() const;
    const RunePassive* runePassiveInfo() const;
    std::string nameWithPrefix() const;
};

class UserRuneItems : public Records<UserRuneItem> {
public:
    UserRuneItems() : Records("runeItems") {}
    void Deserialize(const JsonObject& myData);

    const Pointer& GetUserRuneItem(int id, int passiveId) const;
    bool IsExistRuneId(int id) const;
    int TotalAmount() const;
    bool isInvenMaxAmount(int addAmount) const;  // the inventory has no place for so many more
    bool isAdded() const { return Any(&UserRuneItem::isAdded); }
    void ClearIsAdded();
};

// UserRuneSetHistory stays when the runes are taken out again.
struct UserRuneSetHistory {
    std::uint64_t srl = 0;
    int id = 0;  // RuneSets id

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("rune_set_id", id);
    }
};

class UserRuneSetHistories : public Records<UserRuneSetHistory> {
public:
    UserRuneSetHistories() : Records("runeSetHistory") {}
    bool HaveRuneSetHistory(int runeSetId) const { return Any(&UserRuneSetHistory::id, runeSetId); }
};
