// Actions that make up a battle: each can be undone and done again, and most are written into the battle's
// record, from which a battle that was left goes on.
#pragma once

#include "core/battle/record_stream.h"

class UnitData;

namespace BattleRecorder {

class HistoryElement {
public:
    HistoryElement() : sequence(++ms_sequence) {}
    HistoryElement(const HistoryElement&) = delete;
    virtual ~HistoryElement() = default;

    const int sequence;  // grows with every element that is made; undo finds its place by it

    virtual void _Apply() {}
    virtual void _Revert() {}
    virtual void Redo() { _Apply(); }
    // Applies the element while a record is read. True when the battle needs a frame before it goes on.
    virtual bool _ApplyOnLoading() {
        Redo();
        return false;
    }

private:
    static inline int ms_sequence = 0;
};

class Action : public HistoryElement, public IWritable, public std::enable_shared_from_this<Action> {
public:
    // Whether the action, once applied, is worth keeping.
    virtual bool NeedToRecord() const { return false; }
    // Whether undo leaves the action as it is, and in the record.
    virtual bool OutlastsUndo() const { return false; }
    std::uint8_t key() const override { return 0; }
    void Write(OptimizedBinaryWriter&) const override {}
};

// A unit in a record, by its index in the troop. The unit is looked up when it is asked for, since it may
// join later.
class UnitObject final : public IWritable {
public:
    UnitObject() = default;
    UnitObject(const UnitData* unit);
    RECORD(UnitObject, 1, m_unitIndex)

    UnitData* unitData() const;
    explicit operator bool() const { return unitData() != nullptr; }
    // For a change that can't be made without the unit: throws when there is none.
    UnitData& operator*() const;
    UnitData* operator->() const { return &**this; }

private:
    std::uint32_t m_unitIndex = 0;  // 0: nobody
};

}  // namespace BattleRecorder
