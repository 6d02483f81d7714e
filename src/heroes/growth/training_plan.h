// The player's plan for a hero's training: more manuals, or another distribution of those already used.
//
// Missing manuals are bought, but never by accident: a stat first stops where the manuals run out, and only
// goes on when the player moves the slider again.
#pragma once

#include <array>

#include "core/battle/troop_stat.h"

class UserUnit;

class TrainingPlan {
public:
    using Stat = EnumData::UnitStatUpType;
    static constexpr std::array stats = {Stat::Str, Stat::Wis, Stat::Cha, Stat::Dex, Stat::Luck};
    static int GetTrainItemId(Stat stat);

    void Begin(std::shared_ptr<const UserUnit> hero, bool redistributes);
    bool redistributes() const { return m_redistributes; }

    const GeneralStat& values() const { return m_values; }  // the hero's training after the plan
    GeneralStat change() const;                             // the difference from the hero's training now
    int GetLeast(Stat stat) const;
    int GetMost(Stat stat) const;  // the highest value while the other stats stay
    void Choose(Stat stat, int value);

    int GetRest(Stat stat) const;  // manuals left for the stat; below 0: the number to buy
    GeneralStat ToBuy() const;
    int cost() const;         // in gold
    bool usesTicket() const;  // a ticket is used in place of gold
    // True when the plan trains something, or distributes all manuals.
    bool IsReady() const;
    bool IsOther() const;  // the plan differs from the hero's training
    bool IsOld() const;    // the hero's training has changed since the plan was begun

private:
    std::shared_ptr<const UserUnit> m_hero;
    bool m_redistributes = false;
    GeneralStat m_values;
    std::array<bool, 5> m_mayBuy{};
};
