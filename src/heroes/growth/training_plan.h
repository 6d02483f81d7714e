// What the player is about to make of a hero's training: more manuals, or those that were used dealt out
// anew.
//
// Manuals that the player lacks are bought, but never by accident: a stat first stops where they run out, and
// only goes on when the player pushes again.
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

    const GeneralStat& values() const { return m_values; }  // of the hero's training, as it would be
    GeneralStat change() const;                             // against what it is
    int GetLeast(Stat stat) const;
    int GetMost(Stat stat) const;  // as long as the other stats stay
    void Choose(Stat stat, int value);

    int GetRest(Stat stat) const;  // manuals that are left for it; below 0: to be bought
    GeneralStat ToBuy() const;
    int cost() const;         // gold
    bool usesTicket() const;  // in its place
    // Something is trained, or everything dealt out.
    bool IsReady() const;
    bool IsOther() const;  // than what the hero has
    bool IsOld() const;    // the hero has been trained further since

private:
    std::shared_ptr<const UserUnit> m_hero;
    bool m_redistributes = false;
    GeneralStat m_values;
    std::array<bool, 5> m_mayBuy{};
};
