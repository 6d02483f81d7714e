/*
 * Feeds the bars of the meters with numbers from heroes, jobs and items. Tables pair the name of a
 * child with pointers to the fields it shows, so one loop can serve a whole set of stats, and
 * BarOf finds the bar below the named child. The troop and general meters keep their last base
 * stats, so that SetBuffStat can redraw them with another bonus. Limits belong to the bars and are
 * set before the values, which are drawn against them.
 */
#include "ui/widgets/heroes/stat_meters.h"

#include "core/texts/number_util.h"
#include "data/tables/jobs.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/ui_stat_progress_bar.h"

COMPONENT(TroopsStatMeter)
COMPONENT(GeneralStatMeter)
COMPONENT(UnitStatMeter)
COMPONENT(ItemExpMeter)

namespace {

// Gives null if the child or its bar is missing. The callers skip such a bar, so a layout may
// leave out stats that it doesn't show.
UIStatProgressBar* BarOf(const engine::Component& meter, std::string_view name) {
    const engine::Object* const holder = meter.object().Find(name);
    return holder ? holder->GetInChildren<UIStatProgressBar>(true) : nullptr;
}

// Says where a bar gets its numbers. Movement has neither max nor grade, and the null pointers
// make SetMaxStat and ShowGrades pass over it.
struct TroopBar {
    const char* name;
    int TroopStat::*stat;
    int JobType::*max = nullptr;
    int JobType::*grade = nullptr;
};
constexpr TroopBar troopBars[] = {
    {"progress_atk", &TroopStat::atk, &JobType::maxAtk, &JobType::atkLv},
    {"progress_int", &TroopStat::inte, &JobType::maxInt, &JobType::intLv},
    {"progress_def", &TroopStat::def, &JobType::maxDef, &JobType::defLv},
    {"progress_agi", &TroopStat::agi, &JobType::maxAgi, &JobType::agiLv},
    {"progress_mor", &TroopStat::mor, &JobType::maxMor, &JobType::morLv},
    {"progress_mov", &TroopStat::move},
};

struct GeneralBar {
    const char* name;
    int GeneralStat::*stat;
};
constexpr GeneralBar generalBars[] = {
    {"progress_str", &GeneralStat::str},   {"progress_wis", &GeneralStat::wis},
    {"progress_cha", &GeneralStat::cha},   {"progress_dex", &GeneralStat::dex},
    {"progress_luck", &GeneralStat::luck},
};

template <class Stat, class Bars>
void ShowStats(const engine::Component& meter, const Bars& bars, const Stat& baseStat, const Stat& buffStat,
               bool immediately = false) {
    for (const auto& each : bars) {
        UIStatProgressBar* const bar = BarOf(meter, each.name);
        if (!bar) continue;
        // The table holds pointers to members, so the same entry reads the base value from one
        // struct and the bonus from the other.
        const int value = baseStat.*each.stat, buff = buffStat.*each.stat;
        immediately ? bar->SetDataImmediately(value, buff) : bar->SetData(value, buff);
    }
}

// The hero's stats with the player's research and with the conditions that hold the hero back.
TroopStat FullStat(const UserUnit& hero) {
    // The values go by position, with defence before intelligence, unlike the rows of troopBars.
    // Keep them in the order that TroopStat takes.
    return {hero.atk(), hero.def(), hero.inte(), hero.agi(), hero.mor(), hero.move()};
}

}  // namespace

// ---- TroopsStatMeter

void TroopsStatMeter::SetUserUnit(const UserUnit& hero) {
    SetStats(hero.troopStatWithoutBuff(), hero.troopStatBuff());
    ShowGrades(*hero.jobDesc());
}
void TroopsStatMeter::SetUserUnitInBattle(const UserUnit& hero) {
    // Research counts as part of the base here, so only the adjustment is coloured as a bonus or
    // loss. Movement is passed whole, and the overload below works out its difference.
    SetStats(hero.troopStatWithoutAdjust() + hero.GetTechTroopsStat(), hero.troopStatAdjust(), hero.move());
    ShowGrades(*hero.jobDesc());
}
void TroopsStatMeter::SetUserUnitStat(const UserUnit& hero) {
    // The limits come first, because a bar that isn't animated draws once, inside SetStats, and
    // would keep the share of its old limit.
    SetMaxStat(*hero.jobDesc());
    SetStats(FullStat(hero), {});
    ShowGrades(*hero.jobDesc());
}
void TroopsStatMeter::SetUserUnitSimplifyStat(const UserUnit& hero) {
    SetMaxStat(*hero.jobDesc());
    SetStats(hero.troopStat(), {});
    ShowGrades(*hero.jobDesc());
}

void TroopsStatMeter::SetStats(const TroopStat& baseStat, const TroopStat& buffStat) {
    m_baseStat = baseStat;
    ShowStats(*this, troopBars, baseStat, buffStat);
}
void TroopsStatMeter::SetStats(const TroopStat& baseStat, TroopStat buffStat, int move) {
    // The bar wants a difference, not a total: a base of 5 and a whole movement of 7 give +2,
    // while a hero who can't move gives -5, shown as a loss. The struct is taken by value so that
    // it can be changed here.
    buffStat.move = move - baseStat.move;
    SetStats(baseStat, buffStat);
}
void TroopsStatMeter::SetStatsImmediately(const TroopStat& baseStat, const TroopStat& buffStat) {
    m_baseStat = baseStat;
    ShowStats(*this, troopBars, baseStat, buffStat, true);
}
void TroopsStatMeter::SetNextStats(const UserUnit& hero) const {
    // This only fills in the labels beside the bars. Setting stats hides those labels again, so
    // call it after SetStats.
    const TroopStat stat = FullStat(hero);
    for (const TroopBar& each : troopBars)
        if (UIStatProgressBar* const bar = BarOf(*this, each.name)) bar->SetNextData(stat.*each.stat);
}
void TroopsStatMeter::SetMaxStat(const JobType& jobType) const {
    for (const TroopBar& each : troopBars)
        if (UIStatProgressBar* const bar = BarOf(*this, each.name); bar && each.max)
            bar->max = jobType.*each.max;
}

void TroopsStatMeter::ShowGrades(const JobType& jobType) const {
    struct Grade {
        const char* letter;
        engine::Color color;
    };
    constexpr engine::Color gray{0.62f, 0.62f, 0.62f};
    constexpr Grade grades[] = {
        {"D", gray}, {"C", gray}, {"B", {1, 0.89f, 0}}, {"A", {0.36f, 1, 0}}, {"S", {0, 0.92f, 1}}};
    for (const TroopBar& each : troopBars) {
        const engine::Object* const holder = each.grade ? object().Find(each.name) : nullptr;
        if (!holder) continue;
        // The grade is an index from 0 for D to 4 for S, so 3 gives a green A. A number outside
        // that range, also a negative one, which becomes huge in the cast, leaves the letter
        // empty.
        const auto grade = static_cast<std::size_t>(jobType.*each.grade);
        const auto& [letter, color] = grade < std::size(grades) ? grades[grade] : Grade{"", gray};
        Util::SetUILabel(holder->Find("grade"), color, letter);
    }
}

// ---- GeneralStatMeter

void GeneralStatMeter::SetStats(const GeneralStat& baseStat, const GeneralStat& buffStat) {
    m_baseStat = baseStat;
    ShowStats(*this, generalBars, baseStat, buffStat);
}
void GeneralStatMeter::SetStatsImmediately(const GeneralStat& baseStat, const GeneralStat& buffStat) {
    m_baseStat = baseStat;
    ShowStats(*this, generalBars, baseStat, buffStat, true);
}

// ---- UnitStatMeter

void UnitStatMeter::Describe(engine::ComponentClass& type) {
    type.Field("animImmediately", &UnitStatMeter::m_animImmediately);
}

// The index is cast to UnitResType in ValueOf, so the order must be that of the enum. The same
// names complete those of the child widgets, such as "progress_hp".
static constexpr std::string_view resources[] = {"hp", "mp", "ep"};

static int ValueOf(const UserUnit::UnitRes& res, std::size_t type) {
    return res[static_cast<EnumData::UnitResType>(type)];
}

void UnitStatMeter::SetUserUnit(const UserUnit* hero) {
    for (std::size_t i = 0; i < std::size(resources); ++i) {
        const std::string type(resources[i]);
        Util::SetUILabel(object().Find("currentValue_" + type),
                         Util::Commify(hero ? ValueOf(hero->res(), i) : 0));
        // The preview of an earlier SetNextStat is taken away here, so that call has to come after
        // this one.
        Util::SetObjectVisible(object().Find("comingValue_" + type), false);
        Util::SetObjectVisible(object().Find("arrow_" + type), false);
    }
    // Experience is stored as a running total: with 1250 points and 1000 used up by earlier
    // levels, the bar shows 250 of needExp().
    if (hero)
        return SetData(hero->maxRes(), hero->res(), {hero->needExp(), hero->exp() - hero->baseExpSum()});
    Show({});
    ShowBar("progress_exp", {});
}
void UnitStatMeter::SetNextStat(const UserUnit& hero) const {
    for (std::size_t i = 0; i < std::size(resources); ++i) {
        const std::string type(resources[i]);
        Util::SetObjectVisible(object().Find("comingValue_" + type), true);
        Util::SetObjectVisible(object().Find("arrow_" + type), true);
        Util::SetUILabel(object().Find("comingValue_" + type), Util::Commify(ValueOf(hero.res(), i)));
    }
}

void UnitStatMeter::SetData(const UserUnit::UnitRes& maxRes, const UserUnit::UnitRes& res,
                            Experience experience) {
    std::array<Amount, 3> amounts;
    for (std::size_t i = 0; i < amounts.size(); ++i) amounts[i] = {ValueOf(maxRes, i), ValueOf(res, i)};
    Show(amounts);
    ShowBar("progress_exp", {experience.needed, experience.gained});
}
void UnitStatMeter::SetDataExceptExp(const UserUnit::UnitRes& maxRes, const UserUnit::UnitRes& res) {
    std::array<Amount, 3> amounts;
    // The missing points are passed as the bonus: 60 of 100 gives a base of 60 and a bonus of 40,
    // so both parts together fill the bar. The experience bar is left as it is.
    for (std::size_t i = 0; i < amounts.size(); ++i)
        amounts[i] = {ValueOf(maxRes, i), ValueOf(res, i), ValueOf(maxRes, i) - ValueOf(res, i)};
    Show(amounts);
}

void UnitStatMeter::Show(const std::array<Amount, 3>& amounts) const {
    // Bars without a value take no room, except that there are always two bars.
    const bool hasOnlyHp = amounts[1].max == 0 && amounts[2].max == 0;
    for (std::size_t i = 0; i < amounts.size(); ++i) {
        const std::string type(resources[i]);
        // Maximums of 500, 0 and 80 show the first and third bar; 500, 0 and 0 show the first and
        // an empty second one.
        const bool isShown = i == 0 || amounts[i].max != 0 || (i == 1 && hasOnlyHp);
        Util::SetObjectVisible(object().Find("progress_" + type), isShown);
        Util::SetObjectVisible(object().Find("icon_" + type), isShown);
        ShowBar("progress_" + type, amounts[i]);
    }
}
void UnitStatMeter::ShowBar(std::string_view name, const Amount& amount) const {
    UIStatProgressBar* const bar = BarOf(*this, name);
    if (!bar) return;
    // The limit has to be in place before the data, which may be drawn at once.
    bar->max = amount.max;
    m_animImmediately ? bar->SetDataImmediately(amount.value, amount.buff)
                      : bar->SetData(amount.value, amount.buff);
}

// ---- ItemExpMeter

void ItemExpMeter::SetUserUnit(const UserUnit& hero) const {
    // The bare pointer is used only during the call and isn't kept by SetItem. A hero without a
    // weapon passes null, which sets the value to 0.
    SetWeapon(hero.weaponItem().get());
    SetArmor(hero.armorItem().get());
}
void ItemExpMeter::SetItem(std::string_view name, const UserItem* item) const {
    UIStatProgressBar* const bar = BarOf(*this, name);
    if (!bar) return;
    if (item) bar->max = item->needExp();
    bar->SetData(item ? item->expOnCurrentLev() : 0, 0);
}
