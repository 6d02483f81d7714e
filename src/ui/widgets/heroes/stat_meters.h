// Bars for the stats of heroes and the levels of their equipment. The bars of a meter stand on its children
// "progress_atk", "progress_hp" and so on, each with its other widgets beside it.
#pragma once

#include "core/battle/troop_stat.h"
#include "player/units/user_unit.h"

class UIStatProgressBar;

// Shows attack, intelligence, defence, agility, morale and movement, with grades for the strengths of the
// class.
class TroopsStatMeter : public engine::Component {
public:
    void SetUserUnit(const UserUnit& hero);  // shows the stats with the bonuses of battles
    // also with research and with conditions that hold the unit
    void SetUserUnitInBattle(const UserUnit& hero);
    void SetUserUnitStat(const UserUnit& hero);  // measured by the limits of the class, with research
    // measured by the limits of the class, without research
    void SetUserUnitSimplifyStat(const UserUnit& hero);
    void SetStats(const TroopStat& baseStat, const TroopStat& buffStat);
    void SetStats(const TroopStat& baseStat, TroopStat buffStat, int move);  // move is the whole movement
    void SetStatsImmediately(const TroopStat& baseStat, const TroopStat& buffStat);
    void SetBuffStat(const TroopStat& buffStat) { SetStats(m_baseStat, buffStat); }
    void SetNextStats(const UserUnit& hero) const;  // shows the stats after a change beside the bars
    void SetMaxStat(const JobType& jobType) const;

private:
    void ShowGrades(const JobType& jobType) const;

    TroopStat m_baseStat;
};

// Shows strength, wisdom, charisma, dexterity and luck.
class GeneralStatMeter : public engine::Component {
public:
    void SetUserUnit(const UserUnit& hero) { SetStats(hero.generalStat(), {}); }
    void SetStats(const GeneralStat& baseStat, const GeneralStat& buffStat);
    void SetStatsImmediately(const GeneralStat& baseStat, const GeneralStat& buffStat);
    void SetBuffStat(const GeneralStat& buffStat) { SetStats(m_baseStat, buffStat); }

private:
    GeneralStat m_baseStat;
};

// Shows hit points, magic points, energy points and experience.
class UnitStatMeter : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetUserUnit(const UserUnit* hero);  // null empties the bars
    struct Experience {
        int needed = 0, gained = 0;  // counted from this level to the next
    };
    void SetData(const UserUnit::UnitRes& maxRes, const UserUnit::UnitRes& res, Experience experience);
    void SetDataExceptExp(const UserUnit::UnitRes& maxRes,
                          const UserUnit::UnitRes& res);  // shows missing points, too
    void SetNextStat(const UserUnit& hero) const;

private:
    struct Amount {
        int max = 0, value = 0, buff = 0;
    };
    void Show(const std::array<Amount, 3>& amounts) const;
    void ShowBar(std::string_view name, const Amount& amount) const;

    bool m_animImmediately = false;
};

// Shows the experience of a hero's weapon and armour within their levels.
class ItemExpMeter : public engine::Component {
public:
    void SetUserUnit(const UserUnit& hero) const;
    void SetWeapon(const UserItem* weapon) const { SetItem("progress_weapon", weapon); }
    void SetArmor(const UserItem* armor) const { SetItem("progress_armor", armor); }

private:
    void SetItem(std::string_view name, const UserItem* item) const;
};
