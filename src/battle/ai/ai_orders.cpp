/*
 * Changes a unit's orders to the computer and keeps each change as a recorder action that can be
 * applied and reverted. A setter first compares the serialized bytes of the present and the new
 * orders, and returns when they are equal. Otherwise Make builds the change, applies it and hands
 * it to the recorder. The change must be built before it is applied, since its constructor reads
 * the old values from the unit.
 */
#include "battle/ai/ai_orders.h"

#include "battle/record/battle_recorder.h"
#include "battle/units/unit_data.h"

namespace {

class AIChange final : public BattleRecorder::Action {
public:
    AIChange(const UnitData& unit, int aiType, AiOrders::Target target)
        : m_unitObj(&unit),
          m_prevAIType(unit.userUnit().aiType),
          m_prev(unit.aiOrders.target),
          m_aiType(aiType),
          m_new(std::move(target)) {}
    RECORD(AIChange, 6, m_unitObj, m_prevAIType, m_prev.unit, m_prev.position, m_aiType, m_new.unit,
           m_new.position)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { Set(m_aiType, m_new); }
    void _Revert() override { Set(m_prevAIType, m_prev); }

private:
    void Set(int aiType, const AiOrders::Target& target) const {
        UnitData* const unit = m_unitObj.unitData();
        // The unit is looked up anew on each apply and revert. When the lookup finds none, the
        // change does nothing.
        if (!unit) return;
        unit->userUnit().aiType = aiType;
        unit->aiOrders.target = target;
    }
    BattleRecorder::UnitObject m_unitObj;
    int m_prevAIType = 0;
    AiOrders::Target m_prev;
    int m_aiType = 0;
    AiOrders::Target m_new;
};

class AIMovableAreaChange final : public BattleRecorder::Action {
public:
    AIMovableAreaChange(const UnitData& unit, AiOrders::Area area)
        : m_unitObj(&unit), m_prev(unit.aiOrders.area), m_new(std::move(area)) {}
    RECORD(AIMovableAreaChange, 57, m_unitObj, m_prev.type, m_prev.rects, m_prev.pivot, m_prev.attackArea,
           m_prev.pivotUnit, m_new.type, m_new.rects, m_new.pivot, m_new.attackArea, m_new.pivotUnit)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { Set(m_new); }
    void _Revert() override { Set(m_prev); }

private:
    // Replaces the area as a whole, so a revert can't leave new rects beside an old pivot.
    void Set(const AiOrders::Area& area) const {
        if (UnitData* const unit = m_unitObj.unitData()) unit->aiOrders.area = area;
    }
    BattleRecorder::UnitObject m_unitObj;
    AiOrders::Area m_prev, m_new;
};

// Lets orders be compared as plain bytes. Both sides of a comparison must pass the same fields in
// the same order.
std::vector<std::uint8_t> BytesOf(const auto&... fields) {
    OptimizedBinaryWriter writer;
    writer.WriteAll(fields...);
    return writer.Take();
}

template <class Change>
void Make(UnitData& unit, auto&&... orders) {
    // The orders are moved into the change, so a caller must have finished its comparison before
    // it comes here.
    const auto change = std::make_shared<Change>(unit, std::move(orders)...);
    change->_Apply();
    BattleRecorder::Manager::Record(change);
}

}  // namespace

// Scripts give the same orders again and again, so only a change is recorded.
void SetUnitAiInfo(UnitData& unit, int aiType, AiOrders::Target target) {
    const AiOrders::Target& now = unit.aiOrders.target;
    // The bytes of a recorded TargetInfo lack fields by which some ranges tell units apart, so these are
    // added.
    const auto bytesOf = [](const AiOrders::Target& of) {
        return BytesOf(of.unit, of.position, of.unit.unitID, of.unit.slotNumber, of.unit.coordIndex);
    };
    // Either difference is enough: the same target under another aiType is still recorded.
    if (unit.userUnit().aiType == aiType && bytesOf(now) == bytesOf(target)) return;
    Make<AIChange>(unit, aiType, std::move(target));
}
void SetUnitAiMovableArea(UnitData& unit, AiOrders::Area area) {
    const auto bytesOf = [](const AiOrders::Area& of) {
        return BytesOf(of.type, of.rects, of.pivot, of.attackArea, of.pivotUnit);
    };
    if (bytesOf(unit.aiOrders.area) == bytesOf(area)) return;
    Make<AIMovableAreaChange>(unit, std::move(area));
}
