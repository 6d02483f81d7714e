/*
 * Turns the server's rune data into stats for heroes and into an inventory of runes. UserRuneSlots
 * merges the pages, files them by hero and index, and has a hero's rune stats updated when his
 * current page came with the reply. A page fills four places from rune id, passive and experience,
 * then looks for a complete set. UpdateFairRule may afterwards lower levels or restrict runes, and
 * the totals pass through Sum, which gives zero when the battle forbids runes. Places count from 0
 * inside the page but from 1 in GetEquippedRune.
 */
#include "player/goods/user_runes.h"

#include "core/battle/scene_data_pipe.h"
#include "core/rounding.h"
#include "data/level_util.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "player/goods/rune_util.h"
#include "player/units/fair_rule.h"
#include "player/units/user_units.h"
#include "player/user_data.h"
#include "player/user_options.h"

PLAYER_PART(UserRuneItems)
PLAYER_PART(UserRuneSlots)
PLAYER_PART(UserRuneSetHistories)

using EnumData::UnitResType;

namespace {

// Used for a passive id without a row, so that runePassiveInfo of a filled place isn't null.
constexpr RunePassive unknownPassive{};

// The hero who has the rune page, of the page's owner.
std::shared_ptr<UserUnit> HeroOf(const UserRuneSlot& page) {
    const UserData* const owner = UserData::Of(page.UserId);
    return owner ? owner->units->GetUserUnitFromID(page.UnitId) : nullptr;
}

}  // namespace

// ---- A rune on a page

int RuneItemSlot::id() const { return runePd->id; }
int RuneItemSlot::passiveId() const { return runePassiveInfo->id; }
// Levels start at 1 and the values at index 0, so level 3 reads val[2]. A level of 0 would turn
// into a huge index, which is why the floor of 1 in UpdateFairRule matters.
int RuneItemSlot::ValueAt(int atLevel) const {
    return runePassiveInfo->val[static_cast<std::size_t>(atLevel - 1)];
}
bool RuneItemSlot::isMaxLevel() const { return level >= LevelUtil::GetRuneMaxLevel(runePd->tier); }
float RuneItemSlot::levelPercentage() const {
    const RunePassiveExp* const levels = LevelUtil::GetCurrentRuneExpPd(exp, runePd->tier);
    const auto at = static_cast<std::size_t>(level - 1);
    const int need = levels ? levels->needEXP[at] : 0;
    // With 130 experience on a level that starts at 100 and needs 60, this is 30 / 60 = 0.5. A
    // need of 0 gives 0 instead of a division by zero.
    return need > 0 ? static_cast<float>(exp - levels->expSum[at]) / static_cast<float>(need) : 0;
}
std::string RuneItemSlot::nameWithPrefix() const {
    return RuneUtil::GetRuneNameWithPrefix(runePd->name, runePassiveInfo->prefix);
}

TroopStat RuneItemSlot::troopStat() const {
    if (isRestricted) return {};
    return {runePd->atk, runePd->def, runePd->inte, runePd->agi, runePd->mor, 0};
}
int RuneItemSlot::unitRes(UnitResType type) const {
    if (isRestricted) return 0;
    return type == UnitResType::HP ? runePd->hp : type == UnitResType::MP ? runePd->mp : 0;
}
int RuneItemSlot::GetExpectedUnitRes(const UserUnit& userUnit, UnitResType type) const {
    constexpr int moreHp = 2200503, moreMp = 2200504;  // Passives ids
    const int wanted = type == UnitResType::HP ? moreHp : type == UnitResType::MP ? moreMp : 0;
    const Passive* const passive = Rows<Passive>()[runePassiveInfo->passive];
    // Only a passive that raises the very resource asked for adds to the rune's own value. A
    // divisor of 0 is caught here, before the division.
    if (!passive || passive->id != wanted || passive->divisorVal == 0) return unitRes(type);
    const float value = Util::GetRunePassiveFixValue(userUnit, *passive, passiveValue());
    // Whole points, rounded down and not below 0: a value of 250 with a divisor of 100 adds 2.
    return unitRes(type) + std::max(0, FloorToInt(value / static_cast<float>(passive->divisorVal)));
}

bool RuneItemSlot::CheckRuneSetCondition(int type, int mainStat, int tier) const {
    return runePd->type == type && runePd->mainStat == mainStat && runePd->tier >= tier;
}

// ---- A page

void UserRuneSlot::Read(const JsonObject& json) {
    json.Read("srl", Srl);
    json.Read("user_id", UserId);
    json.Read("unit_id", UnitId);
    json.Read("slot_index", Index);
    for (int i = 0; i < 4; ++i) {
        const std::string rune = "slot_" + std::to_string(i + 1);
        // A missing key reads as 0, so what the place held before doesn't survive a reply that
        // leaves the key out.
        InvalidateRuneItemSlot(json.Get(rune, 0), json.Get(rune + "_passive", 0), json.Get(rune + "_exp", 0),
                               i);
    }
    CheckRuneSet();
    deserializeCallback.Raise();
}

// Replaces one place, counted from 0. An index outside 0 to 3 is ignored, and an unknown rune id
// empties the place. The set isn't looked up again here, so CheckRuneSet has to follow.
void UserRuneSlot::InvalidateRuneItemSlot(int id, int passive, int exp, int idxBaseZero) {
    if (idxBaseZero < 0 || idxBaseZero > 3) return;
    auto& place = m_runes[static_cast<std::size_t>(idxBaseZero)];
    const Rune* const rune = Rows<Rune>()[id];
    if (!rune) return place.reset();
    const RunePassive* const passiveInfo = Rows<RunePassive>()[passive];
    // Level and stored level start out equal; a limit applied earlier is gone until UpdateFairRule
    // runs again.
    const int level = LevelUtil::GetRunePassiveLevel(exp, rune->tier);
    place = RuneItemSlot{.SlotNumBaseOne = idxBaseZero + 1,
                         .runePd = rune,
                         .runePassiveInfo = passiveInfo ? passiveInfo : &unknownPassive,
                         .exp = exp,
                         .level = level,
                         .dbLevel = level};
}

// The pointer leads into the page itself, so it mustn't be kept beyond the next change of that
// place.
const RuneItemSlot* UserRuneSlot::GetEquippedRune(int idxBaseOne) const {
    if (idxBaseOne < 1 || idxBaseOne > 4) return nullptr;
    const auto& place = m_runes[static_cast<std::size_t>(idxBaseOne - 1)];
    return place ? &*place : nullptr;
}
// Runes are barred only in the classic scenario mode, for a hero with the rune filter on, when the
// battle refuses his side. A page without a known hero passes.
bool UserRuneSlot::CanUseRune() const {
    if (!TheBattle().isScenarioClassicMode()) return true;
    const auto hero = HeroOf(*this);
    return !hero || !hero->useRuneFilterMode() || TheBattle().CanUseRune(hero->unitSide());
}

bool UserRuneSlot::IsEquipped(int id, int passiveId) const {
    return std::ranges::any_of(m_runes, [&](const auto& rune) {
        return rune && rune->id() == id && rune->passiveId() == passiveId;
    });
}
bool UserRuneSlot::IsEquippedLike(int type, int mainStat, int minTier) const {
    return std::ranges::any_of(m_runes, [&](const auto& rune) {
        return rune && rune->CheckRuneSetCondition(type, mainStat, minTier);
    });
}
// Goes by the stored level, so a fair rule doesn't change the answer; a rune at exactly this level
// doesn't count.
bool UserRuneSlot::IsEquippedAny(int level) const {
    return std::ranges::any_of(m_runes, [&](const auto& rune) { return rune && rune->dbLevel > level; });
}

std::array<int, 4> UserRuneSlot::runeIds() const {
    std::array<int, 4> ids{};
    for (std::size_t place = 0; place < 4; ++place)
        if (m_runes[place]) ids[place] = m_runes[place]->id();
    return ids;
}

template <class ValueOf>
auto UserRuneSlot::Sum(ValueOf valueOf) const {
    decltype(valueOf(*m_runes[0])) sum{};
    if (!CanUseRune()) return sum;
    for (const auto& rune : m_runes)
        if (rune) sum += valueOf(*rune);
    return sum;
}
TroopStat UserRuneSlot::totalTroopStat() const {
    return Sum([](const RuneItemSlot& rune) { return rune.troopStat(); });
}
int UserRuneSlot::GetTotalRes(UnitResType type) const {
    return Sum([=](const RuneItemSlot& rune) { return rune.unitRes(type); });
}
int UserRuneSlot::GetExpectedTotalRes(const UserUnit& hero, UnitResType type) const {
    return Sum([&](const RuneItemSlot& rune) { return rune.GetExpectedUnitRes(hero, type); });
}

// ---- Sets

void UserRuneSlot::CheckRuneSet() {
    m_runeSet = PermanentDataUtil::GetCompleteRuneSet(runeIds());
    // A set without a passive list is dropped, so m_runeSet is either null or has a passiveListId
    // of 1 or more.
    if (m_runeSet && m_runeSet->passiveListId < 1) m_runeSet = nullptr;
    // Clears what UpdateFairRule set, so a fair rule has to be applied after this.
    m_isSetRestricted = false;
}
int UserRuneSlot::runeSetId() const { return m_runeSet && CanUseRune() ? m_runeSet->id : 0; }
int UserRuneSlot::dbRuneSetPassiveListId() const { return m_runeSet ? m_runeSet->passiveListId : 0; }
bool UserRuneSlot::runeSetActivated() const { return Rows<PassiveList>().Contains(runeSetPassiveListId()); }
int UserRuneSlot::GetExpectedRuneSetIdForZtLog(int slotId, int runeId) const {
    // Works on a copy, so the page doesn't change. slotId counts from 0 here.
    std::array<int, 4> expected = runeIds();
    if (!Rows<Rune>()[runeId] || slotId < 0 || slotId > 3) return 0;
    expected[static_cast<std::size_t>(slotId)] = runeId;
    const RuneSet* const set = PermanentDataUtil::GetCompleteRuneSet(expected);
    return set ? set->id : 0;
}

void UserRuneSlot::UpdateFairRule(const FairRule& fairRule) {
    for (auto& rune : m_runes) {
        if (!rune) continue;
        rune->isRestricted = !fairRule.rune;
        // Stored level 7 under a limit of 5 counts as 5, and a limit of 0 still leaves 1. Starting
        // from dbLevel lets a later, looser rule raise the level again.
        rune->level = std::max(1, std::min(rune->dbLevel, fairRule.runeEnhance));
    }
    m_isSetRestricted = !fairRule.rune || !fairRule.runeSet;
}

// ---- The rune pages of all heroes

void UserRuneSlots::Deserialize(const JsonObject& myData) {
    const Changes changes = Merge(myData);
    if (!changes) return;
    // Removed pages go first: a new page can take the place of one of them.
    for (const Pointer& page : changes.removed) m_unitId2RuneSlots[page->UnitId].erase(page->Index);
    for (const UserRuneSlot* const page : changes.added)
        if (const Pointer& kept = (*this)[page->Srl]) m_unitId2RuneSlots[page->UnitId][page->Index] = kept;
    // Comes after the map is up to date. Pages that a hero has but doesn't currently use leave his
    // stats alone.
    for (const UserRuneSlot* const page : changes.upserted)
        if (const auto hero = HeroOf(*page); hero && hero->runeSlotIndex() == page->Index)
            hero->UpdateRuneStat();
    deserializeCallback.Raise();
}
const UserRuneSlots::Pages* UserRuneSlots::GroupByUnitId(int unitId) const {
    const auto pages = m_unitId2RuneSlots.find(unitId);
    return pages == m_unitId2RuneSlots.end() ? nullptr : &pages->second;
}
const UserRuneSlots::Pointer& UserRuneSlots::GetPage(int unitId, int index) const {
    static const Pointer none;
    const Pages* const pages = GroupByUnitId(unitId);
    // The empty iterator is never compared, because the return tests pages first.
    const auto page = pages ? pages->find(index) : Pages::const_iterator();
    return pages && page != pages->end() ? page->second : none;
}

// ---- The inventory

void UserRuneItem::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("item_id", id);
    json.Read("amount", amount);
    json.Read("passive", passiveId);
    deserializeCallback.Raise();
}
const Rune* UserRuneItem::runeInfo() const { return Rows<Rune>()[id]; }
const RunePassive* UserRuneItem::runePassiveInfo() const { return Rows<RunePassive>()[passiveId]; }
std::string UserRuneItem::nameWithPrefix() const {
    return RuneUtil::GetRuneNameWithPrefix(runeInfo() ? runeInfo()->name : Text(),
                                           runePassiveInfo() ? runePassiveInfo()->prefix : Text());
}

void UserRuneItems::Deserialize(const JsonObject& myData) {
    const Changes changes = Merge(myData);
    if (!changes) return;
    for (UserRuneItem* const item : changes.added) item->isAdded = true;
    deserializeCallback.Raise();
}
const UserRuneItems::Pointer& UserRuneItems::GetUserRuneItem(int id, int passiveId) const {
    return First([&](const UserRuneItem& item) { return item.id == id && item.passiveId == passiveId; });
}
bool UserRuneItems::IsExistRuneId(int id) const {
    return Any([=](const UserRuneItem& item) { return item.id == id && item.amount > 0; });
}
int UserRuneItems::TotalAmount() const {
    int total = 0;
    for (const Pointer& item : *this) total += item->amount;
    return total;
}
bool UserRuneItems::isInvenMaxAmount(int addAmount) const {
    // Asks whether the addition would go over the limit: at 95 of 100, adding 5 still fits and 6
    // doesn't.
    return TotalAmount() + addAmount > UserOptions::instance().runeInvenMaxAmount;
}
void UserRuneItems::ClearIsAdded() {
    for (const Pointer& item : *this) item->isAdded = false;
}
