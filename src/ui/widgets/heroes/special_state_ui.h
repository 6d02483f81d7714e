// Small squares for what acts on a unit: a passive, a condition, or what a treasure's enhancement gives.
#pragma once

#include "core/enums/battle.h"
#include "core/enums/items.h"
#include "engine/drawing/texture.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

struct Condition;
struct Passive;
class UserItem;

class SpecialStateUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    CLASS_ENUM(EquipStateType, None, Equipped, EnableEquip)

    virtual bool hasData() const = 0;
    // What stands for it in an empty square; none of these can be tapped.
    void SetItemDefaultIcon(EnumData::ItemType itemType);
    void SetDefaultIcon(std::string_view atlas, std::string_view iconName);
    void SetWeaknessIcon(EnumData::WeaknessType weakness, bool isRevealed);  // None hides the square

    void SetIsDim(bool isDim) { m_isDim = isDim, ShowFrame(); }
    void SetIsLocked(bool isLocked);
    void SetIsNone(bool isNone) { m_isNone = isNone, ShowFrame(); }  // there is no place for it
    void SetEquipStateType(EquipStateType state) const;
    void SetButtonEnable(bool enable);  // dark when it isn't
    engine::Callback<void(SpecialStateUI&)> OnClickCallback;

protected:
    void ShowIcon(engine::SpriteFrame icon, bool canClick);
    void ShowFrame() const;
    virtual const char* frameName() const { return "itembox_n"; }

private:
    void OnClick();

    bool m_isDim = false, m_isLocked = false, m_isNone = false;
    bool m_canClick = true, m_buttonEnable = true;
};

class PassiveUI : public SpecialStateUI {
public:
    static void Describe(engine::ComponentClass& type) { SpecialStateUI::Describe(type); }

    static engine::SpriteFrame IconOf(const Passive& passive, int value);
    void SetPassive(const Passive* passive, int value);
    const Passive* passive() const { return m_passive; }
    int passiveValue() const { return m_passiveValue; }
    bool hasData() const override { return m_passive != nullptr; }

    void SetIsTreasurePassive(bool isTreasurePassive) {
        m_isTreasurePassive = isTreasurePassive, ShowFrame();
    }
    void SetShowMinusVal(bool showMinusVal) { m_showMinusVal = showMinusVal, ShowFrame(); }  // by its frame

private:
    const char* frameName() const override;

    const Passive* m_passive = nullptr;
    int m_passiveValue = 0;
    bool m_isTreasurePassive = false, m_showMinusVal = false;
};

class ConditionUI : public SpecialStateUI {
public:
    static void Describe(engine::ComponentClass& type) { SpecialStateUI::Describe(type); }

    void SetCondition(const Condition* condition);
    const Condition* condition() const { return m_condition; }
    bool hasData() const override { return m_condition != nullptr; }

private:
    const Condition* m_condition = nullptr;
};

// The passives of a treasure. One that is still closed is dark.
class EnhancePassiveUI : public engine::Component {
public:
    void UpdateUI(const UserItem* treasure, int index) const;  // of its two that were drawn
    void UpdateUI(int enhancePassiveId) const;                 // TreasureEnhancePassives
    void UpdateGrowPassiveUI(const UserItem& treasure) const;
    void UpdateGrowPassiveUI(int itemId, int enhanceLevel) const;
    void UpdateTreasureSocketPassiveUI(int socketPassiveId) const;  // CraftTreasurePassives
    void UpdateWithPassiveListId(int passiveListId) const;          // 0: closed
    void SetDim() const;
    void SetClickHandler(engine::Callback<void()> onClick) const;  // none: it can't be tapped

private:
    void Show(int passiveListId) const;  // 0: an open place without one
};
