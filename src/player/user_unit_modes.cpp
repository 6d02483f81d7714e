// Battles that are not fought by heroes as their player has built them: what they dictate stands beside the
// hero's own, and gives way to it when the battle is over.

#include "core/scene_data_pipe.h"
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/user_unit.h"

// The hero's flag alone isn't enough: the scene must be in the mode too. A flag left on after the
// battle therefore has no effect elsewhere.
bool UserUnit::useCustomLevelMode() const {
    return m_usingCustomLevelMode && SceneDataPipe::instance().isUsingUnitCustomLevel();
}
bool UserUnit::useTreasureFilterMode() const {
    return m_usingTreasureFilterMode && SceneDataPipe::instance().isScenarioClassicMode();
}
bool UserUnit::useRuneFilterMode() const {
    return m_usingRuneFilterMode && SceneDataPipe::instance().isScenarioClassicMode();
}

namespace {

// The item of the last step whose level is reached.
int ItemAtLevel(const AutoEquip* equip, int level) {
    int item = 0;
    // Needs steps in rising order, since the last match wins. With steps 1, 20 and 40, level 25
    // takes the second item; a level below the first step, or no table, gives 0.
    for (std::size_t i = 0; equip && i < static_cast<std::size_t>(equip->Lv.size()); ++i)
        if (equip->Lv[i] <= level) item = equip->equip[i];
    return item;
}

// Below 99 the result is one past the last index reached. With steps 1, 10 and 20, level 15
// reaches index 1 and gives 2, while level 99 reaches index 2 and gives 2. A level under the first
// step gives 0.
int JobLevelAt(const JobType& jobType, int level) {
    int reached = -1;
    for (int i = 0; i < jobType.lv.size(); ++i)
        if (jobType.lv[static_cast<std::size_t>(i)] <= level) reached = i;
    return level >= 99 ? reached : reached + 1;
}

}  // namespace

// Everything is gathered in a local Growth first, so a false return leaves the hero as it was.
bool UserUnit::SetCustomLevelMode(int level) {
    const PermanentData& data = PermanentData::instance();
    if (m_unitInfo->id == 0 || m_jobDesc->id == 0) return false;
    Growth dictated;
    const int equipIds[] = {m_jobDesc->autoWeaponId, m_jobDesc->autoArmorId, m_jobDesc->autoAccId};
    for (std::size_t i = 0; i < dictated.pieces.size(); ++i) {
        const AutoEquip* const equip = data.autoEquips[equipIds[i]];
        // An id below 1 means no table for this piece and leads to item 0; a real id without a row
        // is an error.
        if (equipIds[i] >= 1 && !equip) return false;
        dictated.pieces[i].id = ItemAtLevel(equip, level);
        UpdateBaseItem(dictated.pieces[i]);
    }
    dictated.level = level;
    dictated.exp = LevelUtil::GetUnitExpSum(level);
    dictated.jobLevel = JobLevelAt(*m_jobDesc, level);
    dictated.reinforceLevel = LevelUtil::GetSoldierReinforce(level, jobType());
    // The job stays the hero's own; only the level and what follows from it are dictated.
    dictated.job = m_real.job;

    m_usingCustomLevelMode = true;
    m_custom = std::move(dictated);
    UpdatePermanentData();
    UpdateJobPassives();
    // The hero's own training counts at the dictated level too.
    SetTrainStat(m_real.trainStat);
    UpdateBasePassives();
    return true;
}
void UserUnit::ResetCustomLevelMode() {
    // Clears the flag and stops if it was already off, so a second reset costs nothing. m_custom
    // keeps its old values, which the next SetCustomLevelMode replaces.
    if (!std::exchange(m_usingCustomLevelMode, false)) return;
    UpdateJobPassives();
    UpdateBasePassives();
}
// After another level counts, with all that goes by it.
void UserUnit::UpdateBasePassives() {
    for (const EquipSlot slot : {EquipSlot::Weapon, EquipSlot::Armor, EquipSlot::Kit})
        UpdateEquipmentPassives(slot);
    InvalidateSkillArr();
    SetStat(true);
}

void UserUnit::SetCustomRuneFilterMode(bool filter) {
    // Switching on recomputes even when the filter was on already; switching off does so only if
    // it was on.
    if (std::exchange(m_usingRuneFilterMode, filter) || filter) UpdateRuneStat();
}
void UserUnit::SetCustomTreasureFilterMode(bool filter) {
    if (!filter && !m_usingTreasureFilterMode) return;
    m_usingTreasureFilterMode = filter;
    // Raised before the treasure slots are recomputed; DeepCopy raises it too when it replaces
    // treasures.
    ++s_treasureVersion;
    for (const EquipSlot slot : {EquipSlot::WeaponTreasure, EquipSlot::ArmorTreasure, EquipSlot::KitTreasure})
        UpdateEquipmentPassives(slot);
    SetStat(true);
}

void UserUnit::DeepCopy(UserUnit& target, bool copyUid) const {
    // Items of its own, so that what the copy goes through doesn't reach the hero.
    const auto copyItem = [](const ItemPointer& item) {
        return item ? UserItem::MakeBaseEquipableItem(0, item->id, item->exp()) : nullptr;
    };
    const auto copyGrowth = [&](const Growth& growth) {
        // This copy still points to the hero's items, so each piece gets a new item of the same id
        // and experience. Empty pieces stay empty.
        Growth copy = growth;
        for (Growth::Piece& piece : copy.pieces) piece.item = copyItem(piece.item);
        return copy;
    };
    if (copyUid) target.uid = uid;
    target.id = id;
    target.nickName = nickName;
    target.m_custom = copyGrowth(m_custom);
    target.m_usingCustomLevelMode = m_usingCustomLevelMode;
    target.m_real = copyGrowth(m_real);
    target.relationStat = relationStat;
    target.unitSideManually = unitSide();
    // The treasure keeps its serial although its item is a new one.
    for (std::size_t i = 0; i < m_treasures.size(); ++i)
        target.m_treasures[i] = {m_treasures[i].srl, copyItem(m_treasures[i].item)};
    ++s_treasureVersion;
    target.m_passives = m_passives;
    // Recomputed only when growth, treasures and passives are all in place.
    target.UpdatePermanentData();
    target.SetStat(true);
    for (int place = 0; place < 3; ++place) target.UpdateUnitPassive(place);
}
