/*
 * Tests heroes against the chosen options by means of one table. For each category, a row of that
 * table holds the storage key, a function that builds the options and a function that gives a
 * hero's value. A hero passes a category when its value is among the chosen ones, so both
 * functions must number things alike. The base class takes keys, options and categories from here
 * when it loads, stores or changes a choice.
 */
#include "heroes/lists/hero_list_filter.h"

#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/client_const.h"
#include "data/job_util.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/my_user_data.h"
#include "player/units/unit_growth.h"
#include "player/units/user_unit.h"
#include "player/units/user_unit_relations.h"
#include "player/user_info.h"

using Category = HeroListFilter::Category;
using Mode = HeroListFilter::Mode;
using Options = std::vector<HeroListFilter::Option>;

namespace {

// Gives the options numbers from 1 on, in this order.
Options Named(std::initializer_list<const char*> labels) {
    Options options;
    // The size is read before the push, so the first label gets 1. That leaves 0 free for "all".
    for (const char* const label : labels) options.push_back({static_cast<int>(options.size()) + 1, label});
    return options;
}
// Values and labels both run from 1 to count. Levels that start at 0 are therefore shifted by one
// in the table below: job level 0 is option 1, labelled "1단계".
Options Numbered(int count, const char* format) {
    Options options;
    for (int i = 1; i <= count; ++i) options.push_back({i, {format, i}});
    return options;
}
// The row ids serve as option values. A hero whose type is left out here matches no single option
// and passes only while "all" is chosen.
Options ShownJobTypes() {
    Options options;
    for (const JobType& row : Rows<JobType>())
        if (row.npcCheck != 0) options.push_back({row.id, row.name});
    return options;
}
// Uses row ids as values too, with the trees limited to those opened for the country.
Options OpenTrees() {
    Options options;
    for (const UnitTree& row : Rows<UnitTree>())
        if (Util::OpenedContentByCountryCode(row.country)) options.push_back({row.id, row.name});
    return options;
}

// Either ban is enough for 2, the second label of the entry category; otherwise the result is 1,
// the first.
int SortieOf(const UserUnit& hero) {
    const SceneDataPipe& battle = TheBattle();
    return battle.IsBannedByScenario(hero.id) || battle.IsBannedByMayor(hero) ? 2 : 1;
}

// The numbers that valueOf returns must be those that options gives out, or heroes end up under
// the wrong label.
struct Row {
    const char* key;
    Options (*options)();
    int (*valueOf)(const UserUnit&);
};
// The category's number is the index, without a range check. The rows must therefore stay in the
// order of the enum, and a new category needs a row here and a title at the same place in
// GetTitle.
const Row& RowOf(Category category) {
    static constexpr Row rows[] = {
        {"unitState",
         [] {
             // isFavorite() is a number, not a flag: 0 is a favourite and becomes option 1, while
             // 2 becomes option 3.
             return Named({"선호 부대", "선호 없음 부대", "비선호 부대"});
         },
         [](const UserUnit& hero) { return hero.isFavorite() + 1; }},
        {"entry",
         [] {
             return Named({"출진 가능", "출진 불가"});
         },
         SortieOf},
        {"gender",
         [] {
             return Named({"남성", "여성"});
         },
         [](const UserUnit& hero) { return Util::GetUnitGenderByUnitId(hero.id); }},
        {"relation",
         [] {
             return Named({"성사된 인연", "성사 안된 인연"});
         },
         [](const UserUnit& hero) { return Util::IsRelationCompleteUnit(hero.id) ? 1 : 2; }},
        {"jobType", ShownJobTypes, [](const UserUnit& hero) { return hero.jobType(); }},
        {"tree", OpenTrees, [](const UserUnit& hero) { return Util::GetUnitTreeId(hero.id); }},
        {"alarm",
         [] {
             return Named({"있음", "없음"});
         },
         [](const UserUnit& hero) {
             return UnitGrowth::canPromote(hero) || UnitGrowth::canReinforce(hero) ? 1 : 2;
         }},
        {"jobLevel", [] { return Numbered(ClientConst::maxJobLv + 1, "{0}단계"); },
         [](const UserUnit& hero) { return hero.jobLevel() + 1; }},
        {"reinforce", [] { return Numbered(ClientConst::MAX_UNIT_REINFORCE_LEVEL + 1, "{0}등급"); },
         [](const UserUnit& hero) { return hero.reinforceLevel() + 1; }},
        {"grade",
         [] {
             return Named({"S", "A", "B", "C", "D"});
         },
         [](const UserUnit& hero) { return HeroListFilter::GetUnitGradeValue(hero.id); }},
    };
    return rows[ToInt(category)];
}

}  // namespace

const char* HeroListFilter::GetKey(Category category) { return RowOf(category).key; }
const char* HeroListFilter::GetTitle(Category category) {
    constexpr const char* titles[] = {"선호", "출진 구분", "성별",      "인연",      "계열",
                                      "계보", "알람 구분", "승급 단계", "강화 등급", "등급"};
    return titles[ToInt(category)];
}

Options HeroListFilter::GetOptions(Category category) {
    Options options = RowOf(category).options();
    options.insert(options.begin(), {all, "전체"});
    return options;
}

std::vector<Category> HeroListFilter::GetCategories(Mode mode) {
    using enum Category;
    // InitData fills the choice from this list, so the deck's filter starts without Alarm and the
    // other modes' filters start without Entry.
    return {
        Unit, mode == Mode::BattleDeck ? Entry : Alarm, Gender, Relation, Grade, JobLevel, Reinforce, JobType,
        Tree};
}

// The user's id is part of the key, so accounts on one device keep separate choices. For uid 42
// the battle field list uses "BattleFieldFilter_42".
std::string HeroListFilter::GetFilterKey(Mode mode) {
    const char* const format = mode == Mode::UnitList      ? "ListFilter_{0}"
                               : mode == Mode::BattleField ? "BattleFieldFilter_{0}"
                                                           : "DeckFilter_{0}";
    return Format(format, Mine().info->uid);
}

// Options within a category are alternatives, while the categories must all agree. With grades 1
// and 2 and gender 2 chosen, a hero of grade value 2 and gender 1 fails. A category with nothing
// chosen lets no hero pass.
bool HeroListFilter::IsCheckedFilter(const UserUnit& hero) const {
    // categories with all options are skipped, since a hero's values cost time
    for (const auto& [category, chosen] : data)
        if (std::ranges::count(chosen, all) == 0 &&
            std::ranges::count(chosen, RowOf(category).valueOf(hero)) == 0)
            return false;
    return true;
}

int HeroListFilter::GetUnitGradeValue(int unitId) {
    const Unit* const row = Rows<Unit>()[unitId];
    const int grade = row ? row->grade : 0;
    // Table grades above 7 give 1, 7 gives 2, 6 gives 3, 3 to 5 give 4. Lower grades give 5, as
    // does a unit without a row.
    return grade > 7 ? 1 : grade == 7 ? 2 : grade == 6 ? 3 : grade >= 3 ? 4 : 5;
}
