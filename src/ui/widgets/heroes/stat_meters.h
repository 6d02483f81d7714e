// Bars for the numbers of heroes and of what they wear. Each meter's bars stand on children of their own:
// "progress_atk", "progress_hp" …, with what belongs to a bar beside it.
#pragma once

#include "core/battle/troop_stat.h"
#include "player/units/user_unit.h"

class UIStatProgressBar;

// Attack, intelligence, defence, agility, morale and movement, with grades for what the class is good at.
class TroopsStatMeter : public engine::Component {
public:
    void SetUserUnit(const UserUnit& hero);              // with what battles add
    void SetUserUnitInBattle(const UserUnit& hero);      // … and research, and what holds the unit now
    void SetUserUnitStat(const UserUnit& hero);          // against what its class can reach, with research
    void SetUserUnitSimplifyStat(const UserUnit& hero);  // … and without
    void SetStats(const TroopStat& baseStat, const TroopStat& buffStat);
    void SetStats(const TroopStat& baseStat, TroopStat buffStat, int move);  // movement as a whole
    void SetStatsImmediately(const TroopStat& baseStat, const TroopStat& buffStat);
    void SetBuffStat(const TroopStat& buffStat) { SetStats(m_baseStat, buffStat); }
    void SetNextStats(const UserUnit& hero) const;  // what they would become, beside the bars
    void SetMaxStat(const JobType& jobType) const;

private:
    void ShowGrades(const JobType& jobType) const;

    TroopStat m_baseStat;
};

// Strength, wisdom, charisma, dexterity and luck.
class GeneralStatMeter : public engine::Component {
public:
    void SetUserUnit(const UserUnit& hero) { SetStats(hero.generalStat(), {}); }
    void SetStats(const GeneralStat& baseStat, const GeneralStat& buffStat);
    void SetStatsImmediately(const GeneralStat& baseStat, const GeneralStat& buffStat);
    void SetBuffStat(const GeneralStat& buffStat) { SetStats(m_baseStat, buffStat); }

private:
    GeneralStat m_baseStat;
};

// Hit points, magic points and energy points, and experience.
class UnitStatMeter : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetUserUnit(const UserUnit* hero);  // none empties it
    struct Experience {
        int needed = 0, gained = 0;  // from this level to the next
    };
    void SetData(const UserUnit::UnitRes& maxRes, const UserUnit::UnitRes& res, Experience experience);
    void SetDataExceptExp(const UserUnit::UnitRes& maxRes,
                          const UserUnit::UnitRes& res);  // with what is missing
    void SetNextStat(const UserUnit& hero) const;

private:
    struct Amount {
        int max = 0, value = 0, buff = 0;
    };
    void Show(const std::array<Amount, 3>& amounts) const;
    void ShowBar(std::string_view name, const Amount& amount) const;

    bool m_animImmediately = false;
};

// How far a hero's weapon and armour have come within their levels.
class ItemExpMeter : public engine::Component {
public:
    void SetUserUnit(const UserUnit& hero) const;
    void SetWeapon(const UserItem* weapon) const { SetItem("progress_weapon", weapon); }
    void SetArmor(const UserItem* armor) const { SetItem("progress_armor", armor); }

private:
    void SetItem(std::string_view name, const UserItem* item) const;
};
