#include "battle/units/unit_data.h"

#include "battle/field/geo_man.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/running_battle.h"

UnitData::UnitData(std::shared_ptr<UserUnit> userUnit, UnitSide side, IntVector2 gridPos)
    : nickName(userUnit->nickName),
      reservedPos(gridPos),
      spawnGridPos(gridPos),
      m_userUnit(std::move(userUnit)),
      m_unitSide(side),
      m_gridPos(gridPos) {
    m_userUnit->unitData = this;
    m_userUnit->unitSideManually = side;
    m_userUnit->ResetStatesforBattleStart();
    m_userUnit->RemoveBlacklistSpActions();
}

UnitData::~UnitData() {
    if (m_userUnit->unitData != this) return;  // it is another unit's hero by now, or a tile's of a large one
    m_userUnit->ResetStatesforBattleStart();
    m_userUnit->RestoreBlacklistSpActions();
    m_userUnit->resChangeCallback.Clear();
    m_userUnit->ClearEventSkill();
}

void UnitData::Turn(Zorvik::UnitDirection direction) {
    faceDirection = direction;
    if (figure) figure->OnTurned();
}

void UnitData::SetUnitSide(UnitSide side) {
    m_unitSide = m_userUnit->unitSideManually = side;
    if (figure) figure->OnUnitChanged();
}

bool UnitData::IsEnemySide(UnitSide side) const {
    const auto isOurs = [](UnitSide of) { return of == UnitSide::OWN || of == UnitSide::ALLY; };
    return m_unitSide != UnitSide::NUM && side != UnitSide::NUM && isOurs(m_unitSide) != isOurs(side);
}

bool UnitData::IsSameUnit(const UnitData& other) const {
    return unitId() == other.unitId() && nickName == other.nickName && m_unitSide == other.m_unitSide &&
           srl() == other.srl();
}

void UnitData::SetGridPos(IntVector2 gridPos) {
    m_gridPos = reservedPos = gridPos;
    if (figure) figure->OnMoved();
}

int UnitData::GetTileId() const { return GeoMan::instance().GetTileByGridPos(m_gridPos); }

void UnitData::SetUnitSize(IntVector2 size) {
    m_unitSize = size;
    const IntVector2 half = size / 2.0f;
    m_unitGridList.clear();
    for (int x = -half.x; x <= half.x; ++x)
        for (int y = -half.y; y <= half.y; ++y) m_unitGridList.emplace_back(x, y);
}

void UnitData::SetActive(bool active) {
    if (std::exchange(m_isActive, active) != active && figure) figure->OnActiveChanged();
}

void UnitData::SetHiddenByEvent(bool hidden) {
    m_isHiddenByEvent = hidden;
    SetActive(!hidden);
}

void UnitData::SetCompleteMove(bool complete) {
    m_userUnit->isCompleteMove = complete;
    TroopMan::instance().InvalidateAllUnitStats();
}

int UnitData::OnGetCalculatedInt(spAction id, int value, bool isSimulate) const {
    SpActionBase* const passive = Get(id);
    return passive ? passive->OnGetCalculatedInt(value, isSimulate) : value;
}
float UnitData::OnGetCalculatedFloat(spAction id, float value, bool isSimulate) const {
    SpActionBase* const passive = Get(id);
    return passive ? passive->OnGetCalculatedFloat(value, isSimulate) : value;
}
float UnitData::OnGetCalculatedFloatBySkillID(spAction id, int skillId, float value, bool isSimulate) const {
    SpActionBase* const passive = Get(id);
    return passive ? passive->OnGetCalculatedFloatBySkillID(skillId, value, isSimulate) : value;
}
float UnitData::OnGetCalculatedFloatByUnitData(spAction id, UnitData& other, float value,
                                               bool isSimulate) const {
    SpActionBase* const passive = Get(id);
    return passive ? passive->OnGetCalculatedFloatByUnitData(other, value, isSimulate) : value;
}

void UnitData::SetCauseOfDamage(spAction id) {
    if (std::ranges::find(causeOfDamage, id) == causeOfDamage.end()) causeOfDamage.push_back(id);
}

UnitData::UnitData(const UnitData& parent, IntVector2 offset)
    : nickName(parent.nickName),
      reservedPos(parent.m_gridPos + offset),
      spawnGridPos(reservedPos),
      m_userUnit(parent.m_userUnit),
      m_unitSide(parent.m_unitSide),
      m_gridPos(reservedPos) {}

ExtremeUnitData::ExtremeUnitData(UnitData& parentData, IntVector2 offset)
    : UnitData(parentData, offset), parentData(parentData), offset(offset) {
    isExUnit = true;
}

UnitSurroundings UnitData::LookAround() const { return NOT_BUILT("who stands around a unit"); }
void UnitData::UpdateAuraUnits(const UnitCondition&) { NOT_BUILT("auras"); }
void UnitData::RemoveCondAuraUnit(int) { NOT_BUILT("auras"); }
