// Small squares for effects on a unit: a passive, a condition, or a treasure's enhancement.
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
    // The functions for an empty square show a picture that can't be tapped.
    void SetItemDefaultIcon(EnumData::ItemType itemType);
    void SetDefaultIcon(std::string_view atlas, std::string_view iconName);
    void SetWeaknessIcon(EnumData::WeaknessType weakness, bool isRevealed);  // None hides the square

    void SetIsDim(bool isDim) { m_isDim = isDim, ShowFrame(); }
    void SetIsLocked(bool isLocked);
    // shows that there is no place for an effect
    void SetIsNone(bool isNone) { m_isNone = isNone, ShowFrame(); }
    void SetEquipStateType(EquipStateType state) const;
    void SetButtonEnable(bool enable);  // a disabled square is dark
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
    // marks negative values with a frame
    void SetShowMinusVal(bool showMinusVal) { m_showMinusVal = showMinusVal, ShowFrame(); }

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

// A passive of a treasure; dark while it is closed.
class EnhancePassiveUI : public engine::Component {
public:
    void UpdateUI(const UserItem* treasure, int index) const;  // one of the two passives that were drawn
    void UpdateUI(int enhancePassiveId) const;                 // a TreasureEnhancePassives id
    void UpdateGrowPassiveUI(const UserItem& treasure) const;
    void UpdateGrowPassiveUI(int itemId, int enhanceLevel) const;
    void UpdateTreasureSocketPassiveUI(int socketPassiveId) const;  // a CraftTreasurePassives id
    void UpdateWithPassiveListId(int passiveListId) const;          // 0: the passive is closed
    void SetDim() const;
    void SetClickHandler(engine::Callback<void()> onClick) const;  // an empty callback makes it untappable

private:
    void Show(int passiveListId) const;  // 0: an open place without a passive
};
