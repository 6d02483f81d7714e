// Popups that raise heroes, weapons and armour by several levels.
#pragma once

#include "data/growth_price.h"
#include "heroes/growth/popup_level_plus.h"

class UserItem;
class UserUnit;

// Screens find this popup as "PopupUnitLevelPlus". A ticket can lift a hero beyond the highest level of its
// class.
class PopupUnitLevelPlus : public PopupLevelPlus {
public:
    static PopupUnitLevelPlus* Show(std::shared_ptr<UserUnit> userUnit);
    const std::shared_ptr<UserUnit>& userUnit() const { return m_userUnit; }

private:
    Target GetTarget() const override;
    std::pair<int, int> GetExpOfLevel(int level) const override;
    std::vector<Means> GetMeans() const override;
    int GetLevelUpCost(int toLevel, const Means& means) const override;
    int GetFirstChoice(const Target& target) const override;
    Words GetWords() const override;
    engine::RoutineOf<bool> Request(int toLevel, Means means, int cost) override;
    void UpdateUI() override;
    void ShowTicket(const Item& ticket) const;
    engine::RoutineOf<bool> UseTicket(int itemId);

    std::shared_ptr<UserUnit> m_userUnit;
};

class PopupItemLevelPlus : public PopupLevelPlus {
public:
    static PopupItemLevelPlus* Show(std::uint64_t unitSrl, std::shared_ptr<UserItem> userItem);

private:
    GrowthPrice::Kind kind() const;
    Target GetTarget() const override;
    std::pair<int, int> GetExpOfLevel(int level) const override;
    std::vector<Means> GetMeans() const override;
    int GetLevelUpCost(int toLevel, const Means& means) const override;
    int GetFirstChoice(const Target& target) const override { return target.maxLevel; }
    Words GetWords() const override;
    engine::RoutineOf<bool> Request(int toLevel, Means means, int cost) override;
    void UpdateUI() override;

    std::uint64_t m_unitSrl = 0;  // the hero who wears the item
    std::shared_ptr<UserItem> m_userItem;
};
