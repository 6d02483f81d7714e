// Battles that are not fought by heroes as their player has built them: what the battle dictates is kept
// beside the hero's own values, which count again when the battle is over.

#include "core/battle/record_stream.h"
#include "core/battle/scene_data_pipe.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/units/user_unit.h"
#include "player/user_data.h"

// A hero without a player is only looked at, as a fighter of the arena: no battle changes the level.
bool UserUnit::useCustomLevelMode() const {
    // Both the hero's flag and the battle must agree. Once the battle no longer uses custom
    // levels, the hero's own values count even before ResetCustomLevelMode is called.
    return m_usingCustomLevelMode && (uid == 0 || TheBattle().isUsingUnitCustomLevel());
}
bool UserUnit::useTreasureFilterMode() const {
    return m_usingTreasureFilterMode && TheBattle().isScenarioClassicMode();
}
bool UserUnit::useRuneFilterMode() const {
    return m_usingRuneFilterMode && TheBattle().isScenarioClassicMode();
}

namespace {

// The equipment at a level: the item of the last step that the level reaches.
int ItemAtLevel(const AutoEquip* equip, int level) {
    int item = 0;
    // The last match wins, so the steps must rise by level. With steps at 1, 10 and 20, level 15
    // gives the item of step 10. Without a table row, or below the first step, the result is 0.
    for (std::size_t i = 0; equip && i < static_cast<std::size_t>(equip->Lv.size()); ++i)
        if (equip->Lv[i] <= level) item = equip->equip[i];
    return item;
}

}  // namespace

bool UserUnit::SetCustomLevelMode(int level) {
    if (m_unitInfo->id == 0 || m_jobDesc->id == 0) return false;
    // Built aside, so that a return of false leaves the hero as it was.
    Growth dictated;
    const int equipIds[] = {m_jobDesc->autoWeaponId, m_jobDesc->autoArmorId, m_jobDesc->autoAccId};
    for (std::size_t i = 0; i < dictated.pieces.size(); ++i) {
        const AutoEquip* const equip = Rows<AutoEquip>()[equipIds[i]];
        // An id below 1 means that the class has no equipment for this slot, which then stays
        // empty. A real id without a row makes the whole call fail.
        if (equipIds[i] >= 1 && !equip) return false;
        dictated.pieces[i].id = ItemAtLevel(equip, level);
        UpdateBaseItem(dictated.pieces[i]);
    }
    dictated.level = level;
    // Exp is set to the sum that belongs to the level, so that the two agree.
    dictated.exp = LevelUtil::GetUnitExpSum(level);
    dictated.jobLevel = Util::GetDictatedJobLevel(*m_jobDesc, level);
    dictated.reinforceLevel = LevelUtil::GetSoldierReinforce(level, jobType());
    dictated.job = m_real.job;

    // The flag and the new growth must be in place before the updates below, which work on the
    // growth that counts.
    m_usingCustomLevelMode = true;
    m_custom = std::move(dictated);
    UpdatePermanentData();
    UpdateJobPassives();
    // Training isn't dictated by the level, so the player's real training is applied to it.
    SetTrainStat(m_real.trainStat);
    UpdateBasePassives();
    return true;
}
void UserUnit::ResetCustomLevelMode() {
    // Does nothing if the mode was off. m_custom keeps its old values, but with the flag cleared
    // they no longer count.
    if (!std::exchange(m_usingCustomLevelMode, false)) return;
    UpdateJobPassives();
    UpdateBasePassives();
}
// Updates everything that depends on the level, after another level counts.
void UserUnit::UpdateBasePassives() {
    // Treasures are left out, because a dictated level replaces only these three pieces.
    for (const EquipSlot slot : {EquipSlot::Weapon, EquipSlot::Armor, EquipSlot::Kit})
        UpdateEquipmentPassives(slot);
    UpdateRunePassives();
    InvalidateSkillArr();
    // Comes last, after the passives of the equipment and runes have been replaced.
    SetStat(true);
}

void UserUnit::SetCustomTreasureFilterMode(bool filter) {
    // Switching off twice does nothing, but switching on again does rebuild, so the passives
    // follow what the battle allows at present.
    if (!filter && !m_usingTreasureFilterMode) return;
    m_usingTreasureFilterMode = filter;
    ++s_treasureVersion;
    for (const EquipSlot slot : {EquipSlot::WeaponTreasure, EquipSlot::ArmorTreasure, EquipSlot::KitTreasure})
        UpdateEquipmentPassives(slot);
    SetStat(true);
}
void UserUnit::SetCustomRuneFilterMode(bool filter) {
    if (!filter && !m_usingRuneFilterMode) return;
    m_usingRuneFilterMode = filter;
    UpdateRuneStat();
}

void UserUnit::DeepCopy(UserUnit& target, bool copyUid) const {
    // The copy gets items of its own, so that changes to them don't reach the hero.
    const auto copyItem = [](const ItemPointer& item) {
        // The copy has srl 0, so it can't be taken for the item in the player's inventory.
        return item ? UserItem::MakeBaseEquipableItem(0, item->id, item->exp()) : nullptr;
    };
    const auto copyGrowth = [&](const Growth& growth) {
        Growth copy = growth;
        for (Growth::Piece& piece : copy.pieces) piece.item = copyItem(piece.item);
        return copy;
    };
    // Remembered before the growth is replaced, because the passives of the class are rebuilt
    // further down only if the class has changed.
    const Job* const jobBefore = target.job();
    if (copyUid) target.uid = uid;
    target.id = id;
    target.nickName = nickName;
    target.m_custom = copyGrowth(m_custom);
    target.m_usingCustomLevelMode = m_usingCustomLevelMode;
    target.m_real = copyGrowth(m_real);
    std::ranges::transform(m_lent, target.m_lent.begin(), copyItem);
    target.relationStat = relationStat;
    // The side is fixed by hand to the one the hero has now, whatever would otherwise decide it
    // for the copy.
    target.unitSideManually = unitSide();
    // The treasure keeps its real number here although the copied item has srl 0, so TreasureSrl
    // gives the same number for the copy.
    for (std::size_t i = 0; i < m_treasures.size(); ++i)
        target.m_treasures[i] = {m_treasures[i].srl, copyItem(m_treasures[i].item)};
    ++s_treasureVersion;
    target.m_passives = m_passives;
    target.m_runeSlotIndex = m_runeSlotIndex;
    // Held weakly, so the copy doesn't keep the player alive.
    if (UserData* const player = runeOwner()) target.m_runeOwner = player->weak_from_this();
    target.UpdatePermanentData();
    if (target.job() != jobBefore) target.UpdateJobPassives();
    for (const EquipSlot slot : {EquipSlot::Weapon, EquipSlot::Armor, EquipSlot::Kit})
        target.UpdateEquipmentPassives(slot);
    target.SetStat(true);
    // The ids were copied above, but the passives themselves must be built for the target. The
    // bound of 3 has to match the number of places.
    for (int place = 0; place < 3; ++place) target.UpdateUnitPassive(place);
}

// ---- Saved battles

void UserUnit::WriteInvariants(OptimizedBinaryWriter& writer) const {
    // ReadInvariants reads this field by field, so order, widths and conditions must change in
    // both together. The flag comes first because it tells whether the dictated growth follows.
    writer.Write(m_usingCustomLevelMode);
    if (m_usingCustomLevelMode) {
        const auto& [weapon, armor, kit] = m_custom.pieces;
        const GeneralStat& training = m_custom.trainStat;
        for (const int value : {m_custom.jobLevel, m_custom.exp, weapon.id, armor.id, kit.id, weapon.exp,
                                armor.exp, kit.exp, training.str, training.cha, training.wis, training.dex,
                                training.luck, m_custom.reinforceLevel, m_custom.level})
            writer.Write(value);
        writer.Write(static_cast<int>(m_custom.pieces.size()));
        for (const auto& [pieceId, exp, item] : m_custom.pieces) {
            // The srl is 64 bits wide and the two values after it are 32, as the reader expects.
            // An empty piece still writes three zeros to keep the layout fixed.
            writer.Write(item ? item->srl : 0);
            writer.Write(item ? item->id : 0);
            writer.Write(item ? item->exp() : 0);
        }
        writer.Write(m_custom.job->id);
        writer.Write(m_custom.job->id);
        // The defence on tiles depends on the class.
        std::vector<const MatrixRow*> defenses;
        for (const MatrixRow& row : Tables().tileJobDefenses)
            if (row.left == jobType()) defenses.push_back(&row);
        // The count is written only after a true flag. Two rows give true, 2 and two pairs of tile
        // and defence; no rows give a single false.
        writer.Write(!defenses.empty());
        if (!defenses.empty()) writer.Write(static_cast<int>(defenses.size()));
        for (const MatrixRow* const row : defenses) {
            writer.Write(row->right);
            writer.Write(row->value);
        }
    }
    // The hero's own flags are saved, not useTreasureFilterMode() and useRuneFilterMode(), which
    // also depend on the battle that is running.
    writer.Write(m_usingTreasureFilterMode);
    writer.Write(m_usingRuneFilterMode);
}

bool UserUnit::ReadInvariants(OptimizedBinaryReader& reader) {
    m_usingCustomLevelMode = false;
    if (reader.ReadBoolean()) {
        Growth saved;
        auto& [weapon, armor, kit] = saved.pieces;
        GeneralStat& training = saved.trainStat;
        // The order must be that of the list in WriteInvariants.
        for (int* const value : {&saved.jobLevel, &saved.exp, &weapon.id, &armor.id, &kit.id, &weapon.exp,
                                 &armor.exp, &kit.exp, &training.str, &training.cha, &training.wis,
                                 &training.dex, &training.luck, &saved.reinforceLevel, &saved.level})
            *value = reader.ReadInt32();
        // Another number of pieces means that the rest can't be read. The hero is left without a
        // custom level and m_custom is unchanged, but the reader stands in the middle of the
        // record, so the caller can't read on from there.
        if (reader.ReadInt32() != static_cast<int>(saved.pieces.size())) return false;
        for (Growth::Piece& piece : saved.pieces) {
            const std::uint64_t itemSrl = reader.ReadUInt64();
            const int itemId = reader.ReadInt32(), exp = reader.ReadInt32();
            piece.item = UserItem::MakeBaseEquipableItem(itemSrl, itemId, exp);
        }
        // Skips the class, written twice, and its defence on tiles, which all follow from the job level.
        reader.ReadInt32();
        reader.ReadInt32();
        // The count is read only if the flag is true, and each row takes two integers. Skipping
        // too few or too many would shift the filter flags below.
        for (int left = reader.ReadBoolean() ? reader.ReadInt32() : 0; left > 0; --left) {
            reader.ReadInt32();
            reader.ReadInt32();
        }
        saved.job = m_real.job;
        m_custom = std::move(saved);
        m_usingCustomLevelMode = true;
        // As in SetCustomLevelMode, this comes after the flag and the growth are set. The training
        // needs no step of its own, as it was read with the growth.
        UpdatePermanentData();
        UpdateJobPassives();
        UpdateBasePassives();
    }
    // Separate declarators are evaluated from left to right, so the flag for treasures is read
    // first. As arguments of one call, the order of the two reads wouldn't be guaranteed.
    const bool filtersTreasures = reader.ReadBoolean(), filtersRunes = reader.ReadBoolean();
    SetCustomTreasureFilterMode(filtersTreasures);
    SetCustomRuneFilterMode(filtersRunes);
    return true;
}
