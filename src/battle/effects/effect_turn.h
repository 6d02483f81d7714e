// The state of the turn flow, as effects: it is restored when the battle is undone or resumed.
#pragma once

#include "battle/effects/effect_base.h"
#include "battle/units/unit_data.h"

class EffectTurn final : public EffectBase {
public:
    explicit EffectTurn(int turnCount) : m_turnCount(turnCount) {}
    RECORD(EffectTurn, 52, m_turnCount)
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

private:
    int m_turnCount = 0, m_prevTurnCount = 0;
};

// EffectTurnOwner only sets whose turn it is, and raises no event.
class EffectTurnOwner final : public EffectBase {
public:
    explicit EffectTurnOwner(Zorvik::UnitSide turnOwner) : m_turnOwner(turnOwner) {}
    RECORD(EffectTurnOwner, 53, m_turnOwner)
    Zorvik::UnitSide turnOwner() const { return m_turnOwner; }
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

private:
    Zorvik::UnitSide m_turnOwner{}, m_prevTurnOwner{};
};

// EffectUnitTurnIdx passes the turn to a single unit, in battles with isOrderedUnitTurn.
class EffectUnitTurnIdx final : public EffectBase {
public:
    explicit EffectUnitTurnIdx(int unitTurnIdx) : m_unitTurnIdx(unitTurnIdx) {}
    RECORD(EffectUnitTurnIdx, 64, m_unitTurnIdx)
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

private:
    int m_unitTurnIdx = 0, m_prevUnitTurnIdx = 0;
};

class EffectUnitSpecificCount final : public EffectBase {
public:
    EffectUnitSpecificCount(UnitData::SpecificCount type, const UnitData& unit, int deltaCount);
    RECORD(EffectUnitSpecificCount, 65, m_type, m_unitSide, m_unitId, m_deltaCount)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { Count(m_deltaCount); }
    void _Revert() override { Count(-m_deltaCount); }

private:
    void Count(int delta) const;

    UnitData::SpecificCount m_type{};
    Zorvik::UnitSide m_unitSide{};
    int m_unitId = 0;  // negative: the index of a unit that side and id don't lead to
    int m_deltaCount = 0;
};

// From now on the battle draws from a random list of its own. This can't be undone.
class EffectSetRandomTable final : public EffectBase {
public:
    EffectSetRandomTable();
    explicit EffectSetRandomTable(OptimizedBinaryReader& reader);
    RECORD_KEY(EffectSetRandomTable, 66)
    void Write(OptimizedBinaryWriter& writer) const override { writer.Write(m_table); }
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

private:
    std::vector<int> m_table;
};
// From now on the battle draws from this place in its random list.
class EffectStoreRandomTableIndex final : public EffectBase {
public:
    EffectStoreRandomTableIndex();
    RECORD(EffectStoreRandomTableIndex, 67, m_index)
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override { _Apply(); }

private:
    int m_index = 0;
};
