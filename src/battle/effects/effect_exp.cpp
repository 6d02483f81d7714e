/*
 * Gives experience to units and their equipment, and takes it back. Each _Apply asks Gainer who
 * gets it, notes the old values, has Settle fix the amount and then sets the new total. _Revert
 * sets the noted total again, so it relies on an earlier _Apply.
 */
#include "battle/effects/effect_exp.h"

#include "battle/record/battle_recorder.h"
#include "battle/rules/game_mode.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "player/missions/common_missions_distribution.h"

using EnumData::UnitResType;

// All classes are instantiated here, since records can hold them before any such effect is made.
template class EffectUnitExpFrom<13>;
template class EffectUnitExpFrom<14>;
template class EffectUnitExpFrom<15>;
template class EffectEquipmentExpFrom<16, UserUnit::EquipSlot::Armor>;
template class EffectEquipmentExpFrom<17, UserUnit::EquipSlot::Armor>;
template class EffectEquipmentExpFrom<18, UserUnit::EquipSlot::Armor>;
template class EffectEquipmentExpFrom<19, UserUnit::EquipSlot::Weapon>;
template class EffectEquipmentExpFrom<20, UserUnit::EquipSlot::Weapon>;

UserUnit* EffectExp::Gainer() const {
    const UnitData* const unit = targetUnitData();
    return unit && unit->isAlive() && unit->unitSide() == Zorvik::UnitSide::OWN ? &unit->userUnit() : nullptr;
}
void EffectExp::Settle() {
    // Without a function the amount is already settled or came from a record, and m_delta stays as
    // it is.
    if (!m_amount) return;
    m_delta = CurrentGameModeRule().canGetExp == 1 ? m_amount() : 0;
    m_amount = nullptr;
}

// ---- Experience of units

static bool FillsUpAtLevelUp() {
    const SceneDataPipe& battle = TheBattle();
    return battle.isScenarioMode() && battle.scenarioModeLevel == EnumData::ScenarioModeLevel::Normal;
}

void EffectUnitExpBase::_Apply() {
    UserUnit* const hero = Gainer();
    if (!hero) return;
    // Both levels start out equal, so isLevelUp is false if this returns early below.
    m_prevLevel = m_level = hero->level();
    m_prevHp = hero->res()[UnitResType::HP];
    m_prevMp = hero->res()[UnitResType::MP];
    m_fromValue = m_toValue = hero->exp();
    Settle();
    if (m_delta == 0) return;
    hero->skillArr();  // skills are gathered before the level rises, so that new ones are told apart
    hero->SetExp(m_fromValue + m_delta);
    // Read back instead of computed, so that the noted values are what the unit really has after
    // SetExp.
    m_toValue = hero->exp();
    m_level = hero->level();
    if (!isLevelUp()) return;
    // Comes before the filling up below, which reads maxRes.
    hero->SetStat(false);
    if (FillsUpAtLevelUp()) {
        for (const UnitResType type : {UnitResType::HP, UnitResType::MP, UnitResType::EP})
            hero->res().Set(type, hero->maxRes()[type]);
        if (UnitFigure* const figure = targetUnitData()->figure) figure->Enqueue("FsmStart");
    }
    m_earnedSkills = hero->AddSkillByLevelUp();
    // A saved battle that is resumed has counted the level-up before.
    if (!std::exchange(m_isCounted, true) && !BattleRecorder::Manager::Replay::isGoingOn)
        CommonMissionsDistribution::CheckUnitUpgrade(1);
}
void EffectUnitExpBase::_Revert() {
    UserUnit* const hero = Gainer();
    if (!hero || m_delta == 0) return;
    hero->SetExp(m_fromValue);
    // isLevelUp compares the noted levels, not the unit's present one, so it still holds after the
    // experience was set back.
    if (isLevelUp()) hero->SetStat(false);
    if (!FillsUpAtLevelUp()) return;
    // Comes after SetStat, and only in the mode where a level-up had filled the points.
    hero->res().Set(UnitResType::HP, m_prevHp);
    hero->res().Set(UnitResType::MP, m_prevMp);
}

// ---- Experience of weapons and armour

void EffectEquipmentExp::_Apply() {
    UserUnit* const hero = Gainer();
    const UserUnit::ItemPointer item = hero ? hero->GetEquipment(slot()) : nullptr;
    if (!item) return;
    // Stats and level are noted before SetPieceExp changes the piece.
    m_beforeStats = item->stat();
    m_prevLevel = item->level();
    Settle();
    const bool isArmor = slot() == UserUnit::EquipSlot::Armor;
    const int maxLv = item->itemInfo->maxLv;
    m_fromValue = item->exp();
    // The total stops at the sum for the highest level: if that is 1000, a piece at 980 that gains
    // 50 ends at 1000. m_delta stays 50, and that is what a record gets.
    m_toValue = std::min(m_fromValue + m_delta,
                         isArmor ? LevelUtil::GetArmorExpSum(maxLv) : LevelUtil::GetWeaponExpSum(maxLv));
    hero->SetPieceExp(slot(), m_toValue);
    m_level = item->level();
}
void EffectEquipmentExp::_Revert() {
    UserUnit* const hero = Gainer();
    // Setting the noted total is exact even where the cap cut the gain: taking 50 from 1000 would
    // give 950 instead of 980.
    if (hero && hero->GetEquipment(slot())) hero->SetPieceExp(slot(), m_fromValue);
}
