// Effects of potions and other items. Players pay with their own; the computer has as many as it wants.
#pragma once

#include "battle/effects/effect_base.h"

struct Item;

// Takes the item from its player, and does nothing else.
class EffectThrowItem : public EffectBase {
public:
    EffectThrowItem(const UnitData& trigger, const UnitData& target,
                    int itemId);  // throws for an unknown one
    RECORD(EffectThrowItem, 39, m_triggerUnit, m_targetUnit, m_itemId)
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

protected:
    EffectThrowItem() = default;
    const Item& item() const;

    int m_itemId = 0;
    std::uint64_t m_removed = 0;  // the serial of the item's pile; 0: nothing was taken
};

// The effects of the item are settled when this is made: heals, cures and passives are its children. Nothing
// happens when the player has no such item.
class EffectUseItem final : public EffectThrowItem {
public:
    EffectUseItem(UnitData& trigger, UnitData& target, int itemId);
    RECORD(EffectUseItem, 27, m_triggerUnit, m_targetUnit, m_itemId)
    engine::Routine Animate() override;
    void _Apply() override;

private:
    void Heal(UnitData& trigger, UnitData& target);
    void Cure(UnitData& trigger, UnitData& target);
    void GivePassives(UnitData& trigger, UnitData& target);
};

// Passive 91: a unit that was hurt uses an item by itself, if that isn't wasted. The effect is made before
// the hit; call CacheHpMp after it.
class EffectAutoUseItem final : public EffectBase {
public:
    EffectAutoUseItem(const UnitData& trigger, const UnitData& target);
    void CacheHpMp();
    void _Apply() override;

private:
    bool HasLost(const Item& item) const;

    int m_beforeHp, m_beforeMp, m_resultHp, m_resultMp;
};

namespace UnitCommonFunc {

// Whether the battle allows items, and no condition keeps the unit from them.
bool IsAvailableUserItem(const UnitData& unit);
// Whether a unit can use an item on a target that needs it.
bool CheckAvailableItemTarget(const UnitData& unit, const UnitData& target, int itemId);

}  // namespace UnitCommonFunc
