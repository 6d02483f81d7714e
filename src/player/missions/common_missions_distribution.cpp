/*
 * Turns game events, server replies and the player's own data into counts for common missions and
 * achievements, and uploads those counts in batches. The Check functions add counts and mostly end
 * in CheckMissions, which first polls a few conditions in the player's data and then notes the
 * time of the report. OnUpdate waits until the reports pause and starts Send, which posts the
 * counts, clears those the server answered and reports again. Units defeated in a battle collect
 * in lists that can be taken back, and count only when CheckDefeatUnits runs. After a login, a
 * registered step installs the reply handlers and goes through all conditions once.
 */
#include "player/missions/common_missions_distribution.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "data/derived.h"
#include "data/item_kinds.h"
#include "data/level_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/missions.h"
#include "data/tables/story.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "guild/missions/guild_missions.h"
#include "net/login_steps.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/goods/user_items.h"
#include "player/land/user_states.h"
#include "player/land/user_techs.h"
#include "player/land/user_towns.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/units/unit_growth.h"
#include "player/units/user_units.h"

COMPONENT(CommonMissionsDistribution)

using EnumData::GoodsType;
using EnumData::GuildMissionCheckType;
using EnumData::SteamAchievement;
using GuildMissions::FlushType;
using AchievementType = EnumData::AchievementCheckType;
using MissionType = EnumData::CommonMissionCheckType;

namespace {

// Callers set isOverwrite when the amount is an absolute figure, such as a level or a total, and
// leave it out when the amount is an increase. Mixing them up would add a whole level again at
// each check.
void CountMission(MissionType what, int about, int amount, bool isOverwrite = false) {
    Mine().commonMissions->OnUpdateCommonMission(what, about, amount, isOverwrite);
}
void CountAchievement(AchievementType what, int about, int amount, bool isOverwrite = false) {
    Mine().achievements->OnUpdateAchievement(what, about, amount, isOverwrite);
}

// The check for an instance comes first, so that Mine() isn't reached while no player data exists.
bool IsMine(std::uint64_t uid) { return MyUserData::hasInstance() && uid == Mine().info->uid; }

}  // namespace

// Passes the mission type on as an achievement type by its number, so it may only be used for
// types that have the same number in both enums. Types that exist on one side only go through
// CountMission or CountAchievement.
void CommonMissionsDistribution::Count(MissionType what, int about, int amount, bool isOverwrite) {
    CountMission(what, about, amount, isOverwrite);
    CountAchievement(AchievementType{ToInt(what)}, about, amount, isOverwrite);
}

// ---- Sending counts to the server

namespace {

using Counted = MissionCounter::Counted;

// Reads a table field through an untyped pointer. The casts rely on column.type naming the exact
// type of the object at column.place. A type outside the four cases becomes a JSON null.
json::value ValueOf(const ColumnPlace& column) {
    switch (column.type) {
        case ColumnType::int_:
            return *static_cast<const int*>(column.place);
        case ColumnType::text:
            return json::string(*static_cast<const Text*>(column.place));
        case ColumnType::ints: {
            const auto& list = *static_cast<const Ints*>(column.place);
            return json::array(list.begin(), list.end());
        }
        case ColumnType::texts: {
            const auto& list = *static_cast<const Texts*>(column.place);
            return json::array(list.begin(), list.end());
        }
    }
    return nullptr;
}

// Fills the date fields of the uploaded rows, so no row carries a date from the player's data.
const std::string noDate = DateTime::MinValue.ToString();

// A mission as the server reads it. value is only what was counted since the server's own value.
json::value MissionRow(int id, const Counted& counted) {
    return json::object{{"srl", 0},
                        {"uid", 0},
                        {"missionId", id},
                        {"value", counted.value},
                        {"reward_date", noDate},
                        {"upd_date", noDate},
                        {"requestedValue", counted.requestedValue}};
}
// Besides the count, the row holds a copy of the achievement's table row under "achievement". That
// member stays null when the table has no such id, and "noticed" is false when the player holds no
// record of it.
json::value AchievementRow(int id, const Counted& counted) {
    const auto& held = (*Mine().achievements)[id];
    const auto& table = Rows<Achievement>();
    json::value row;
    if (const Achievement* const achievement = table[id]) {
        json::object& members = row.emplace_object();
        // Names and values come from two sequences that advance together, so Places() must give
        // its fields in the same order as the columns of the row type, and no more of them than
        // there are columns.
        auto column = table.rowType().columns.begin();
        for (const ColumnPlace& place : achievement->Places()) members[column++->name] = ValueOf(place);
    }
    return json::object{{"srl", 0},
                        {"uid", 0},
                        {"achievementId", id},
                        {"value", counted.value},
                        {"reward_date", noDate},
                        {"goal", UserAchievement::GetFinalCountValueOfGoup(id)},
                        {"noticed", held && held->noticed},
                        {"requestedValue", counted.requestedValue},
                        {"isValid", false},
                        {"achievement", row}};
}

}  // namespace

// What differs between uploading missions and uploading achievements. The counter is a function
// rather than a reference, so it's looked up in the current player data at each use.
struct CommonMissionsDistribution::Kind {
    const char *path, *argument;
    MissionCounter& (*counter)();
    json::value (*rowOf)(int id, const Counted& counted);
    void (*showNotice)();
};
// The position in this array is also the index into m_uploads, so both need matching sizes.
// Missions must stay first, because Send recognizes them by the address of the first entry.
const CommonMissionsDistribution::Kind CommonMissionsDistribution::kinds[] = {
    {"/commonMission/UpdateCommonMission", "missions",
     []() -> MissionCounter& { return *Mine().commonMissions; }, MissionRow,
     [] { Mine().commonMissions->ShowNotice(); }},
    {"/achievement/UpdateAchievement", "achievements",
     []() -> MissionCounter& { return *Mine().achievements; }, AchievementRow,
     [] { Mine().achievements->ShowNotice(); }}};

// Only notes the time of the report for each counter that has something to send; OnUpdate does the
// sending. A further call moves the time on, so a burst of events ends in one upload.
void CommonMissionsDistribution::CheckMissions() {
    // Must come before the loop, since the counts that it adds can make the mission counter
    // updatable.
    CheckWhatIsReached();
    const double now = engine::Application::instance().time().sinceStart;
    for (std::size_t i = 0; i < std::size(kinds); ++i)
        if (kinds[i].counter().isUpdatableState()) instance().m_uploads[i].lastReport = now;
}

void CommonMissionsDistribution::OnUpdate() {
    CheckGrownLineages();
    // Seconds that must pass without a new report. With reports at 10.0 and 10.6, the upload
    // starts in the first update after 11.6.
    constexpr double quiet = 1;
    for (std::size_t i = 0; i < std::size(kinds); ++i) {
        Upload& upload = m_uploads[i];
        // A lastReport of 0 means that nothing is due. While a request is on its way the report
        // keeps its time, so it's taken up after the answer instead of starting a second request
        // alongside.
        if (upload.lastReport == 0 || upload.isOnItsWay ||
            engine::Application::instance().time().sinceStart <= upload.lastReport + quiet)
            continue;
        // Reset before sending, so that a report made during the request sets a new time and isn't
        // lost.
        upload.lastReport = 0;
        if (kinds[i].counter().isUpdatableState()) StartRoutine(Send(i));
    }
}

// Uploads all counts of one kind and waits for the answer. The index is passed by value and the
// kind lives in a static array, so both remain valid while the routine is suspended.
engine::Routine CommonMissionsDistribution::Send(std::size_t index) {
    const Kind& kind = kinds[index];
    m_uploads[index].isOnItsWay = true;
    // Comes before the rows are built, because each row carries the requestedValue of its count.
    kind.counter().StoreRequestValues();
    json::array rows;
    // The ids in this request. The counter can gain others during the wait, so the list is fixed
    // here and used again once the answer is in.
    std::vector<int> ids;
    for (const auto& [id, counted] : kind.counter().counted()) {
        ids.push_back(id);
        rows.push_back(kind.rowOf(id, counted));
    }
    const Reply reply = co_await HttpRequest::SendAndWait(kind.path, {{kind.argument, json::value(rows)}});
    m_uploads[index].isOnItsWay = false;
    // Counts stay when no answer came, and go when the server has answered, even with a refusal, which it
    // would repeat.
    if (reply) {
        // Lets CheckWhatIsReached leave these missions alone. It reads conditions that remain
        // true, so a mission that the server refused would otherwise be counted and sent again
        // after every answer.
        if (&kind == &kinds[0]) m_answered.insert(ids.begin(), ids.end());
        // Clears just the ids that were sent; a mission first counted during the wait keeps its
        // count for the next upload.
        kind.counter().clearUpdateInfo(ids);
        kind.showNotice();
    }
    // Counts that came in the meantime are sent next. After an unreadable answer nothing is sent until the
    // next report, because the same answer would come again.
    if (reply || reply.wasDropped()) CheckMissions();
}

// Completing a mission is itself an event, since other missions ask for a number of finished epic,
// normal or daily ones within a subcategory. An id that isn't in the table is ignored, while a row
// with an unknown category throws.
void CommonMissionsDistribution::CheckCommonMissionComplete(int missionId) {
    const CommonMission* const mission = Rows<CommonMission>()[missionId];
    if (!mission) return;
    using enum EnumData::CommonMissionType;
    switch (EnumData::CommonMissionType{mission->category}) {
        case EPIC:
            CountMission(MissionType::DO_UP_COMMONMISSION_EPIC, mission->subcategory, 1);
            Mine().commonMissions->OnUpdateEpicMission(missionId);
            break;
        case NORMAL:
            CountMission(MissionType::DO_UP_COMMONMISSION_NORMAL, mission->subcategory, 1);
            break;
        case DAILY:
            CountMission(MissionType::DO_UP_COMMONMISSION_DAILY, mission->subcategory, 1);
            break;
        case RELATION:
        case SEASONPASS:
        case ETC:
            break;
        default:
            throw std::invalid_argument("no kind of mission: " + std::to_string(mission->category));
    }
    CheckMissions();
}

// ---- The player

void CommonMissionsDistribution::CheckGoods(std::uint64_t uid, int before, int now, GoodsType type) {
    // An unchanged amount and changes to other players' goods count for nothing.
    if (before == now || !IsMine(uid)) return;
    struct Types {
        GoodsType goods;
        AchievementType used;
        MissionType gained;
    };
    // Goods with their own counts. Spending counts for an achievement only, gaining for a mission
    // and an achievement. Silver going from 500 to 380 adds 120 to USE_GOODS_SILVER; going back to
    // 500 adds 120 to GET_GOODS_SILVER.
    static constexpr Types countedGoods[] = {
        {GoodsType::Food, AchievementType::USE_GOODS_FOOD, MissionType::GET_GOODS_FOOD},
        {GoodsType::Silver, AchievementType::USE_GOODS_SILVER, MissionType::GET_GOODS_SILVER},
        {GoodsType::Stamp, AchievementType::USE_GOODS_HONOR, MissionType::GET_GOODS_HONOR},
        {GoodsType::Fame, AchievementType::USE_GOODS_FAME, MissionType::GET_GOODS_FAME},
        {GoodsType::GuildPoint, AchievementType::USE_GOODS_GUILD_POINT, MissionType::GET_GOODS_GUILD_POINT}};
    for (const Types& types : countedGoods) {
        if (types.goods != type) continue;
        if (now < before)
            CountAchievement(types.used, 0, before - now);
        else
            Count(types.gained, 0, now - before);
    }
    // Outside the loop, so spending goods that aren't in the table above still counts for the
    // guild's missions.
    if (now < before)
        GuildMissions::OnUpdateMission(GuildMissionCheckType::USE_GOODS, before - now, FlushType::Immediately,
                                       {ToInt(type)});
}

void CommonMissionsDistribution::CheckUserLevelUp(std::uint64_t uid, int level) {
    if (!IsMine(uid)) return;
    // The level is the new total and replaces the old count, so gaining several levels at once
    // needs no special handling.
    Count(MissionType::DO_LEVELUP_LORD, 0, level, true);
    Mine().commonMissions->OnCheckCommonMission();
    CheckMissions();
}

void CommonMissionsDistribution::CheckItem(const std::vector<GainedItem>& items) {
    for (const auto& [item, count] : items) {
        // Treasures and equipment count once per entry, while GET_ITEM_ANY takes the entry's
        // amount. An entry with 3 pieces of one equipment item adds 1 to GET_ITEM_EQUIP and 3 to
        // GET_ITEM_ANY.
        if (item->tresureType != 0) CountAchievement(AchievementType::GET_ITEM_TREASURE, 0, 1);
        if (Util::IsEquip(item)) CountAchievement(AchievementType::GET_ITEM_EQUIP, 0, 1);
        CountAchievement(AchievementType::GET_ITEM_ANY, item->id, count);
        GuildMissions::OnUpdateMission(GuildMissionCheckType::GET_ITEM_ANY, count, FlushType::Immediately,
                                       {item->id});
    }
    CheckMissions();
}

void CommonMissionsDistribution::CheckSaveFlag() {
    // Goes through all flags at each call. Setting the count to 1 instead of adding 1 keeps
    // repeated calls from piling up.
    for (const auto& flag : *Mine().saveflags)
        if (flag->saveValue > 0) CountAchievement(AchievementType::GET_SAVEFLAG, flag->flagId, 1, true);
    CheckMissions();
}

// ---- Heroes and their lineages

namespace {

// The nodes of each lineage, grouped by setId, which is looked up with the id of a UnitTree.
Derived nodesByTree([] { return RowGroups(Rows<UnitTreeNode>(), &UnitTreeNode::setId); });

// The UnitTrees ids of lineages whose heroes the player has all recruited and who all meet the condition.
// Lineages of five heroes or fewer don't count.
template <class Condition>
std::vector<int> TreesWhoseHeroes(const Condition& meet) {
    // Indexes the heroes by id once, so that each node needs a single lookup rather than a search
    // through all heroes.
    std::unordered_map<int, const UserUnit*> heroes;
    for (const auto& hero : *Mine().units) heroes.emplace(hero->id, hero.get());
    std::vector<int> trees;
    for (const UnitTree& tree : Rows<UnitTree>()) {
        const auto nodes = (*nodesByTree)[tree.id];
        // One missing hero or one that fails the condition rules out the whole lineage. The
        // condition is called through std::invoke, so a member function of UserUnit works as well
        // as a free function.
        if (nodes.size() > 5 && std::ranges::all_of(nodes, [&](const UnitTreeNode* node) {
                const auto hero = heroes.find(node->getId);
                return hero != heroes.end() && std::invoke(meet, *hero->second);
            }))
            trees.push_back(tree.id);
    }
    return trees;
}

// Counts once for each finished lineage, where such an achievement exists, and sets the overall
// achievement to their number. With lineages 3 and 8 finished, `each` gets 1 about 3 and 1 about
// 8, and `all` becomes 2. With none finished, nothing is written, not even a 0.
void CountTrees(const std::vector<int>& trees, std::optional<AchievementType> each, AchievementType all,
                std::optional<SteamAchievement> ofStore = {}) {
    if (trees.empty()) return;
    const int count = static_cast<int>(trees.size());
    if (each)
        for (const int tree : trees) CountAchievement(*each, tree, 1);
    CountAchievement(all, 0, count, true);
    if (ofStore) PluginManager::SteamAchievementAdvance(*ofStore, count, true);
}

bool IsFullyReinforced(const UserUnit& hero) {
    return hero.reinforceLevel() >= LevelUtil::GetMaxReinforceLevel(hero.jobType());
}
// Needs both the highest unit level and the highest job level that the hero's job allows.
bool IsFullyGrown(const UserUnit& hero) {
    return hero.isAvailableMaxUnitLevel() && hero.jobLevel() >= LevelUtil::GetMaxJobLevel(hero.jobDesc());
}

}  // namespace

void CommonMissionsDistribution::CheckGetUnit(const std::vector<int>& unitIds, int gained) {
    Count(MissionType::GET_UNIT, 0, gained);
    for (const int id : unitIds) CountMission(MissionType::GET_SPECIFIC_UNIT, id, 1);
    // The condition accepts any hero, so having recruited the whole lineage is enough.
    CountTrees(TreesWhoseHeroes([](const UserUnit&) { return true; }),
               AchievementType::GET_UNIT_TREE_GET_ALL_UNIT, AchievementType::GET_ALL_UNIT_TREE_ALL_UNIT,
               SteamAchievement::ACH_GENEALOGY_DONE);
    CheckMissions();
}

void CommonMissionsDistribution::CheckUnitUpgrade(int levels) {
    Count(MissionType::DO_LEVELUP_UNIT, 0, levels);
    PluginManager::SteamAchievementAdvance(SteamAchievement::ACH_UNIT_LVUP, levels);
}

// Only marks the check as due: after a battle many heroes call this at once.
void CommonMissionsDistribution::CheckUnitMIssions() { instance().m_hasGrownHeroes = true; }

// Runs in each update but does its work only when CheckUnitMIssions has set the flag, so going
// through all lineages happens once for many grown heroes.
void CommonMissionsDistribution::CheckGrownLineages() {
    // A level that the battle dictates to all heroes doesn't count as reached.
    if (!m_hasGrownHeroes || TheBattle().isUsingUnitCustomLevel()) return;
    // Cleared only past the check above, so growth noted during a battle with dictated levels is
    // looked at once that battle no longer applies.
    m_hasGrownHeroes = false;
    CountTrees(TreesWhoseHeroes(IsFullyGrown), AchievementType::GET_UNIT_TREE_ALL_MAX_LEVEL,
               AchievementType::GET_ALL_UNIT_TREE_MAX_LEVEL);
    CountTrees(TreesWhoseHeroes(IsFullyReinforced), AchievementType::GET_UNIT_TREE_ALL_MAX_REINFORCE,
               AchievementType::GET_ALL_UNIT_TREE_MAX_REINFORCE, SteamAchievement::ACH_FINAL_REINFORCE_DONE);
    CheckMissions();
}

void CommonMissionsDistribution::CheckUnitTraining(int trainedPoints) {
    CountTrees(TreesWhoseHeroes(Util::IsMaxTraining), AchievementType::GET_UNIT_TREE_ALL_MAX_TRAINING,
               AchievementType::GET_ALL_UNIT_TREE_MAX_TRAINING, SteamAchievement::ACH_MAX_TRAINNING_DONE);
    CountAchievement(AchievementType::DO_UNIT_TRAINING, 0, trainedPoints);
    CheckMissions();
}

void CommonMissionsDistribution::CheckUnitPassive() {
    // There's no achievement for a single lineage here, so the empty argument skips those counts
    // and only the overall number is set.
    CountTrees(TreesWhoseHeroes(&UserUnit::IsAnyUnitPassive), {},
               AchievementType::GET_ALL_UNIT_TREE_MAX_PASSIVE);
    CheckMissions();
}

// ---- Defeated units

template <class T>
static void RemoveLast(std::vector<T>& all, const T& one) {
    // Searches from the back. The base() of a reverse iterator lies one element after the one it
    // refers to, so it's advanced once before the conversion. Taking A out of A, B, A, C finds the
    // second A and leaves A, B, C.
    const auto last = std::ranges::find(all.rbegin(), all.rend(), one);
    if (last != all.rend()) all.erase(std::next(last).base());
}
// Only records the unit. Nothing counts before CheckDefeatUnits, which is why a defeat can still
// be taken back with RevertUnitDefeatInfo.
void CommonMissionsDistribution::ApplyUnitDefeatInfo(const DefeatedUnit& unit) {
    instance().m_defeatUnits.push_back(unit);
}
// Takes back the latest equal entry and leaves earlier ones; without an equal entry nothing
// changes.
void CommonMissionsDistribution::RevertUnitDefeatInfo(const DefeatedUnit& unit) {
    RemoveLast(instance().m_defeatUnits, unit);
}
void CommonMissionsDistribution::ApplyDeed(const BattleDeed& deed) { instance().m_deeds.push_back(deed); }
void CommonMissionsDistribution::RevertDeed(const BattleDeed& deed) { RemoveLast(instance().m_deeds, deed); }
void CommonMissionsDistribution::ClearDefeatUnits() {
    instance().m_defeatUnits.clear();
    instance().m_deeds.clear();
}

// Turns the recorded defeats and deeds into counts, normally once their outcome is final, since
// they can't be reverted afterwards.
void CommonMissionsDistribution::CheckDefeatUnits() {
    // Both lists are emptied before the check for counting, so what was recorded while counting is
    // off is dropped and can't count later.
    const std::vector<DefeatedUnit> fallen = std::exchange(instance().m_defeatUnits, {});
    const std::vector<BattleDeed> deeds = std::exchange(instance().m_deeds, {});
    if (!MissionCounter::IsCounting()) return;
    for (const BattleDeed& deed : deeds) {
        // Deeds carry an achievement type. It's converted to a mission type by number only when
        // isForMissions says that a mission counterpart is meant.
        if (deed.isForMissions) CountMission(MissionType{ToInt(deed.what)}, 0, 1);
        CountAchievement(deed.what, 0, 1);
    }
    using enum Zorvik::UnitSide;
    for (const DefeatedUnit& unit : fallen) {
        if (unit.side == OWN) Count(MissionType::RETREAT_UNIT, unit.unitId);
        // The player's own fallen units have counted as retreats by now and stop here, as do units
        // of any side that isn't hostile.
        if (unit.side != ENEMY && unit.side != ENEMYALLY) continue;
        if (unit.isGeneral) Count(MissionType::DEFEAT_ENEMY_GENERAL);
        Count(MissionType::DEFEAT_ENEMY);
        Count(MissionType::DEFEAT_JOB, unit.jobType);
        // Both types get the plain cost of the unit; no limit is compared here.
        Count(MissionType::DEFEAT_COST_OVER, unit.cost);
        Count(MissionType::DEFEAT_COST_LOWER, unit.cost);
        Count(MissionType::DEFEAT_UNIT, unit.unitId);
        GuildMissions::OnUpdateMission(GuildMissionCheckType::DEFEAT_JOB, 1, FlushType::Manually,
                                       {unit.jobType});
    }
}

// ---- Counts after a login

namespace {

using Missions = std::vector<const CommonMission*>;

// The player's missions with this condition that aren't complete yet; with DO_LOGIN_COUNT also complete ones.
Missions MissionsThatAskFor(MissionType type) {
    Missions missions;
    for (const auto& held : *Mine().commonMissions) {
        const CommonMission* const row = held->mission();
        if (row && row->checkType == ToInt(type) &&
            (held->value < row->countVal || type == MissionType::DO_LOGIN_COUNT))
            missions.push_back(row);
    }
    return missions;
}

// The number of the player's victories on a battle map.
int VictoriesOn(int battleMapId) {
    const MyUserData& mine = Mine();
    const BattleMap* const map = Rows<BattleMap>()[battleMapId];
    if (map && map->mapType == ToInt(EnumData::BattleMapType::Instance)) {
        const Instance* const instance = Util::GetInscanceFromBattleMapId(battleMapId);
        const auto& held = (*mine.instances)[instance ? instance->id : 0];
        return held ? held->totalCnt : 0;
    }
    if (map && map->mapType == ToInt(EnumData::BattleMapType::Scenario)) {
        const Scenario* const scenario = Util::GetScenarioFromBattleMapId(battleMapId);
        const auto& held = (*mine.scenarios)[scenario ? scenario->id : 0];
        return held ? held->GetVictoryCount(EnumData::ScenarioModeLevel::Normal) : 0;
    }
    return 0;
}

// The two USER_TOTAL types are levels kept for the player as a whole. For others, the best of the
// player's own towns counts, and 0 when there's none.
int HighestLevelOf(EnumData::TownBuildingType building) {
    using enum EnumData::TownBuildingType;
    const MyUserData& mine = Mine();
    if (building == USER_TOTAL_SILVER) return mine.info->maxSilverLev;
    if (building == USER_TOTAL_FOOD) return mine.info->maxFoodLev;
    int highest = 0;
    for (const auto& town : *mine.towns)
        if (town->IsOwnTerritory()) highest = std::max(highest, town->GetBuildingLevel(building));
    return highest;
}

int LevelIn(const UserTown& town, MissionType type) {
    using enum MissionType;
    constexpr std::pair<MissionType, int UserTown::*> buildings[] = {
        {DO_UP_TOWN_CASTLE, &UserTown::durability},
        {DO_UP_TOWN_SILVER_STORAGE, &UserTown::silverStorage},
        {DO_UP_TOWN_FOOD_STORAGE, &UserTown::foodStorage},
        {DO_UP_TOWN_SILVER_PLANT, &UserTown::market},
        {DO_UP_TOWN_FOOD_PLANT, &UserTown::farm},
        {DO_UP_TOWN_SAFE, &UserTown::depository}};
    // DO_UP_TOWN_ALL matches no entry, so the loop runs to its end. With levels 5, 4, 4, 3, 6 and
    // 2 the result is 2: all buildings have reached a level only when the lowest has.
    int lowest = INT_MAX;  // the lowest level of all six buildings, for DO_UP_TOWN_ALL
    for (const auto& [of, level] : buildings) {
        if (of == type) return town.*level;
        lowest = std::min(lowest, town.*level);
    }
    return lowest;
}

// The login missions have one for each day on which the player comes back. The next one counts as soon as its
// day has come.
void CheckMissionOnLogin(Missions missions) {
    std::ranges::stable_sort(missions, {}, &CommonMission::checkVal);
    const UserCommonMissions& mine = *Mine().commonMissions;
    const auto next = std::ranges::find_if(
        missions, [&](const CommonMission* mission) { return !mine[mission->id]->AcceptedReward(); });
    if (next == missions.end() || mine[(*next)->id]->IsCompleted()) return;
    const CommonMission* const before = next == missions.begin() ? nullptr : *std::prev(next);
    // The wait starts at the last change of the previous mission, or of the next one itself when
    // it's the first.
    const DateTime since = mine[before ? before->id : (*next)->id]->upd_date;
    const int days = (*next)->checkVal - (before ? before->checkVal : 0);
    const DateTime tomorrow = (Util::GetGMTTime(ServerTime::Now()) + TimeSpan::FromDays(1)).date();
    // Comparing with the coming midnight makes the whole day count, whatever the hour. With
    // missions for days 3 and 5 the wait is 2 days: after a change on the 10th at 15:00, the sum
    // is the 12th at 15:00, which is before midnight for the first time on the 12th.
    if (since + TimeSpan::FromDays(days) < tomorrow)
        CountMission(MissionType::DO_LOGIN_COUNT, (*next)->checkVal, 1);
}

// Compares one mission with the player's data. Conditions that are either met or not add 1 when
// met; levels and numbers of finished missions are overwritten with the current figure.
void CheckMission(MissionType type, const CommonMission& mission) {
    using enum MissionType;
    const MyUserData& mine = Mine();
    const int about = mission.checkVal;
    const auto countIf = [&](bool isReached) {
        if (isReached) CountMission(type, about, 1);
    };
    switch (type) {
        case GET_SPECIFIC_UNIT:
            return countIf(mine.units->HaveUnit(about));
        case VICTORY_SPECIFIC_MAP:
            return countIf(VictoriesOn(about) > 0);
        case OCCUPY_TOWN:
            return countIf((*mine.towns)[about] && (*mine.towns)[about]->IsOwnTerritory());
        case GET_SPECIFIC_PROVINCE:
            return countIf((*mine.states)[about] && (*mine.states)[about]->everConquered);
        case DO_UP_TECH:
            return countIf((*mine.techs)[about] != nullptr);
        case EVOLVE_SPECIFIC_BUIDING:
            return CountMission(type, about, HighestLevelOf(EnumData::TownBuildingType{about}), true);
        case DO_UP_COMMONMISSION_EPIC:
        case DO_UP_COMMONMISSION_NORMAL:
        case DO_UP_COMMONMISSION_DAILY:
            return CountMission(type, mission.subcategory,
                                mine.commonMissions->GetFinishedMissionCount(
                                    EnumData::CommonMissionType{mission.category}, mission.subcategory),
                                true);
        case GET_SPECIFIC_UNIT_PROMOTION:
            if (const auto& hero = mine.units->GetUserUnitFromID(about))
                CountMission(type, about, hero->realJobLevel(), true);
            return;
        default:  // the level of a building in one town
            if (const auto& town = (*mine.towns)[about]; town && town->IsOwnTerritory())
                CountMission(type, about, LevelIn(*town, type), true);
    }
}

// The lord's level, searched regions and logins are handled once for the whole type, because their
// counts don't depend on a single mission's row. Other types are checked mission by mission.
void CheckEachMission(MissionType type, const Missions& missions) {
    const MyUserData& mine = Mine();
    if (missions.empty()) return;
    switch (type) {
        case MissionType::DO_LEVELUP_LORD:
            return CountMission(type, 0, mine.info->level(), true);
        case MissionType::GET_SEARCH_AREA:
            for (const int cloud : mine.towns->GetSearchedClouds()) CountMission(type, cloud, 1);
            return;
        case MissionType::DO_LOGIN_COUNT:
            return CheckMissionOnLogin(missions);
        default:
            for (const CommonMission* const mission : missions) CheckMission(type, *mission);
    }
}

void CheckCommonMissionManual() {
    using enum MissionType;
    for (const MissionType type : {DO_LEVELUP_LORD,
                                   GET_SPECIFIC_UNIT,
                                   GET_SEARCH_AREA,
                                   VICTORY_SPECIFIC_MAP,
                                   OCCUPY_TOWN,
                                   EVOLVE_SPECIFIC_BUIDING,
                                   GET_SPECIFIC_PROVINCE,
                                   DO_UP_TOWN_CASTLE,
                                   DO_UP_TOWN_SILVER_STORAGE,
                                   DO_UP_TOWN_FOOD_STORAGE,
                                   DO_UP_TOWN_SILVER_PLANT,
                                   DO_UP_TOWN_FOOD_PLANT,
                                   DO_UP_TOWN_SAFE,
                                   DO_UP_TOWN_ALL,
                                   DO_UP_TECH,
                                   DO_LOGIN_COUNT,
                                   DO_UP_COMMONMISSION_EPIC,
                                   DO_UP_COMMONMISSION_NORMAL,
                                   DO_UP_COMMONMISSION_DAILY,
                                   GET_SPECIFIC_UNIT_PROMOTION})
        CheckEachMission(type, MissionsThatAskFor(type));
}

// Adds up the fully enhanced MULTIPLAY1 treasures of tiers 6 and 7 and sets the sum, so repeated
// checks don't count a treasure twice.
void CheckSpecialAchievements() {
    constexpr int fullyEnhanced = ClientConst::maxTreasureEnhanceLevel;
    std::size_t count = 0;
    for (const int tier : {6, 7})
        count += Mine()
                     .items->GetItemWithTreasureType(EnumData::TreasureType::MULTIPLAY1, tier, fullyEnhanced)
                     .size();
    CountAchievement(AchievementType::DO_ENHANCE_TIER_67_FULL, 0, static_cast<int>(count), true);
}

}  // namespace

// Captured towns, victories on maps and new heroes aren't reported as events, so these missions look at the
// player's data.
void CommonMissionsDistribution::CheckWhatIsReached() {
    using enum MissionType;
    for (const MissionType type :
         {GET_SPECIFIC_UNIT, VICTORY_SPECIFIC_MAP, OCCUPY_TOWN, GET_SPECIFIC_PROVINCE})
        for (const CommonMission* const mission : MissionsThatAskFor(type))
            if (mission->countVal == 1 && !instance().m_answered.contains(mission->id))
                CheckMission(type, *mission);
}

// Forgets which missions were answered, so that a refused one gets another try after each login.
// CheckSaveFlag comes last because the CheckMissions call at its end reports the counts made
// before it.
void CommonMissionsDistribution::CheckAllCommonMissionsAndAchievements() {
    const UserInfo& player = *Mine().info;
    instance().m_answered.clear();
    CheckCommonMissionManual();
    CountAchievement(AchievementType::DO_LEVELUP_LORD, 0, player.level(), true);
    CountAchievement(AchievementType::DO_LEVELUP_VIP, 0, player.vipLevel(), true);
    // The player can have towns before the achievements for towns exist.
    CountAchievement(AchievementType::GET_TOWN, 0, Mine().towns->GetMyCastleCount(), true);
    CheckSpecialAchievements();
    CheckSaveFlag();
}

// ---- Events in replies

namespace {

void OnGetUnit(const Reply&) {
    CommonMissionsDistribution::Count(MissionType::GET_UNIT_PAY_SILVER);
    CommonMissionsDistribution::CheckMissions();
}
void OnGetUnitPurchase(const Reply&) {
    CommonMissionsDistribution::Count(MissionType::GET_UNIT_PAY_GOLD);
    CommonMissionsDistribution::CheckMissions();
}
void OnRefreshStoreItemList(const Reply&) {
    CountAchievement(AchievementType::DO_REFRESH_SHOP_LIST, 0, 1);
    CommonMissionsDistribution::CheckMissions();
}
void OnEquipItem(const Reply& reply) {
    // A reply without "itemSrl" is looked up as 0, and an item that isn't found counts for
    // nothing.
    const auto& item = (*Mine().items)[reply.body().Get("itemSrl", std::uint64_t{0})];
    if (!item) return;
    CountMission(MissionType::EQUIP_SPECIFIC_TREASURE, item->id, 1);
    CommonMissionsDistribution::CheckMissions();
}

void RegesterResponses() {
    HttpRequest& requests = HttpRequest::instance();
    requests.AddResponseHandler("/UnitTreeNode/purchase", OnGetUnit);
    requests.AddResponseHandler("/UnitTreeNode/bypass", OnGetUnitPurchase);
    requests.AddResponseHandler("/store/refreshStoreItemList", OnRefreshStoreItemList);
    requests.AddResponseHandler("/item/EquipItem", OnEquipItem);
    auto& refreshed = Mine().info->deserializeCallback;
    // Removing the callback before adding it leaves a single one when this step runs again at a
    // later login.
    refreshed.Remove(CommonMissionsDistribution::CheckMissions);
    refreshed.Add(CommonMissionsDistribution::CheckMissions);
}

// The variable exists so that its initializer registers the step at program start. The handlers
// are installed before the first check.
const bool checksAtLogin = Steps<LoginStep>::Fill(LoginStep::checkMissions, [] {
    RegesterResponses();
    CommonMissionsDistribution::CheckAllCommonMissionsAndAchievements();
});

}  // namespace
