// The story on the local game server: its battles, what they bring, and how far the player has come.
#include "data/tables/story.h"
#include "core/client_const.h"
#include "core/enums/missions.h"
#include "data/tables/battle_maps.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"
#include "server/land/towns.h"

using EnumData::GoodsType;
using EnumData::ScenarioModeLevel;

namespace {

const Scenario& ScenarioOf(int id) {
    const Scenario* const row = Rows<Scenario>()[id];
    Require(row, "no such scenario");
    return *row;
}

// Each mode has members of its own, such as "victorycnt", "victorycnt_h" and "victorycnt_c".
std::string Member(const char* name, ScenarioModeLevel mode) {
    // The number of the mode is the index, so the suffixes must keep the order of the enum's
    // values.
    constexpr const char* suffixes[] = {"", "_h", "_c"};
    return std::string(name) + suffixes[ToInt(mode)];
}
void Increase(json::object& record, const std::string& member, std::int64_t by = 1) {
    record[member] = NumberOf(record, member) + by;
}

// ---- Heroes whom the player sends

// Fighting the same battle again with the same heroes costs half of the food as long as the battle isn't
// over.
void UseFoodByReplay(Call& call) {
    const json::object& last = call.player["_battle"].ChangeOrAdd(1);
    const int scenarioId = call.arguments.Get("scenarioId", 0);
    // A request without a scenario means the battle fought last, whose kind its record keeps; when
    // the record doesn't say, it is taken for an instance.
    const EnumData::BattleMode mode{scenarioId != 0
                                        ? ToInt(EnumData::BattleMode::Scenario)
                                        : Number(last, "march", ToInt(EnumData::BattleMode::Instance))};
    const bool isFree = call.arguments.Get("isTutorial", false);
    // With no open march there is nothing to repeat, so nothing is paid and no cost is told. The
    // tutorial passes regardless and is handed on as free.
    if (!isFree && !IsMarchOpen(call, mode, scenarioId != 0 ? scenarioId : Number(last, "id"))) return;
    call.reply["cost"] = PayMarch(call,
                                  {.mode = mode,
                                   .scenarioId = scenarioId,
                                   .modeLevel = ModeOf(call.arguments, "isHardMode"),
                                   .isRestart = call.arguments.Get("isFighting", false)},
                                  isFree);
}

void RecoverUnitEnergy(Call& call) {
    const int most = MaxEnergyOf(call.player);
    int missing = 0;
    std::vector<std::uint64_t> tired;
    // Only heroes below the maximum are charged and filled. With a maximum of 100 and heroes at
    // 30, 80 and 100, two are tired and 90 points are paid for.
    for (const std::uint64_t srl : EachIn(call.arguments, "unitSrls")) {
        const int energy = EnergyOf(call, call.player["units"][srl]);
        if (energy >= most) continue;
        tired.push_back(srl);
        missing += most - energy;
    }
    // Payment comes before any hero changes, so a player who can't pay keeps both his gold and the
    // heroes as they were.
    Pay(call.player, GoodsType::Gold,
        Util::GetEnergyPrice(missing, VipValue(call.player, "장수활력충전(할인)")));
    for (const std::uint64_t srl : tired) SetEnergy(call, srl, most);
}

// ---- Battles

void StartBattle(Call& call) {
    const int id = call.arguments.Get("scenarioId", 0);
    const ScenarioModeLevel mode = ModeOf(call.arguments);
    // Coming back to a running battle leaves here, before the count of plays rises and new finds
    // are prepared. The mode must match as well, so the same scenario in another mode is a new
    // battle.
    if (IsContinued(call, "scenario", id, "mode", ToInt(mode))) return;
    json::object& record = call.player["scenarios"].Change(id);
    Require(NumberOf(record, Member("islock", mode)) != 1, "the scenario is locked");
    Increase(record, Member("playcnt", mode));
    BeginBattle(call, "scenario", id);
    if (const BattleMap* const map = Rows<BattleMap>()[ScenarioOf(id).BattlemapId])
        PrepareFinds(call, map->eventScript);
    // EndBattle compares this with the mode in its request, so a battle begun in one mode can't
    // bring the rewards of another.
    call.player["_battle"].ChangeOrAdd(1)["mode"] = ToInt(mode);
}

// What the player has decided in a storybook in one mode, and how far it has come.
json::object& CourseOf(Call& call, int book, ScenarioModeLevel mode) {
    ServerRecords& interactives = call.player["interactives"];
    // A book and a mode together name one course. It is made at the first need, so callers can
    // count on getting one.
    for (const auto& [srl, record] : interactives)
        if (NumberOf(record, "storybook_id") == book && NumberOf(record, "mode_level") == ToInt(mode))
            return interactives.Change(srl);
    return interactives.Add({{"storybook_id", book}, {"mode_level", ToInt(mode)}});
}
// The chart of a storybook that can lead back is open as far as the player has come. Only RollBack leads
// back.
void Reach(Call& call, const Scenario& scenario, ScenarioModeLevel mode) {
    const Storybook* const book = Rows<Storybook>()[scenario.StorybookId];
    if (!book || book->rollBack != 1) return;
    json::object& course = CourseOf(call, book->id, mode);
    const Scenario* const reached = Rows<Scenario>()[Number(course, "cur_scenario_id")];
    // Parts in the same row lie side by side, so the latest of them replaces the one before. From
    // row 5 the course moves on to rows 5 or 6, while playing row 3 again changes nothing. A new
    // course takes whatever comes first.
    if (!reached || reached->chartRow <= scenario.chartRow) course["cur_scenario_id"] = scenario.id;
}

void OpenNext(Call& call, const Scenario& scenario, ScenarioModeLevel mode, const std::vector<int>& locked) {
    for (const int next : scenario.nextScenario) {
        const Scenario* const row = Rows<Scenario>()[next];
        if (!row) continue;
        json::object& record = call.player["scenarios"].ChangeOrAdd(static_cast<std::uint64_t>(next));
        const bool isLocked = std::ranges::count(locked, next) > 0;
        // A part that was already won in this mode isn't locked again when an earlier battle is
        // repeated with another outcome. Opening, on the other hand, goes through in any case.
        if (!isLocked || NumberOf(record, Member("victorycnt", mode)) == 0)
            record[Member("islock", mode)] = isLocked ? 1 : 0;
        if (!isLocked) Reach(call, *row, mode);
    }
}

// Keeps the promises that the scripts of these battles make at their end: who joins the lord, unless he has
// decided otherwise, and which town opens its gates to him.
void KeepPromises(Call& call, int scenarioId) {
    // A 0 for the unit or the town means that the row doesn't promise one. A scenario can have
    // several rows, as 4110002 has, one of them depending on a decision, so the loop goes on after
    // a match.
    constexpr struct {
        int scenario, unit, unlessFlag, town;
    } promises[] = {{4110001, 1100010, 0, 0}, {4110002, 1100022, 0, 0}, {4110002, 1100019, 3001, 0},
                    {4110003, 1100014, 0, 0}, {4110004, 1100020, 0, 0}, {4110005, 0, 0, 4500003},
                    {4110011, 1100007, 0, 0}, {4110012, 1100015, 0, 0}, {4110013, 1100021, 0, 0},
                    {4110021, 1100026, 0, 0}};
    constexpr int exp = 700;
    for (const auto& promise : promises) {
        if (promise.scenario != scenarioId) continue;
        const json::object* const decision =
            call.player["saveFlags"].Find(static_cast<std::uint64_t>(promise.unlessFlag));
        if (promise.unit != 0 && !(decision && NumberOf(*decision, "save_value") != 0))
            GiveUnit(call.player, promise.unit, exp);
        if (promise.town == 0) continue;
        // The record is added here because Conquer changes one that must be there already. A town
        // that is his own is skipped: conquering it again after a repeated victory would start its
        // harvests anew and remove its mayor.
        const json::object& town = call.player["towns"].ChangeOrAdd(static_cast<std::uint64_t>(promise.town));
        if (!IsOwn(call.player, &town)) Conquer(call, promise.town, 0);
    }
}

void Win(Call& call, const Scenario& scenario, ScenarioModeLevel mode, int grade) {
    const auto rewards = PermanentDataUtil::GetStageRewards(scenario, mode);
    json::object& record = call.player["scenarios"].Change(static_cast<std::uint64_t>(scenario.id));
    // The old grade is read before it is overwritten, as the rewards below start from it. A worse
    // victory later doesn't lower the grade.
    const auto before = Number(record, Member("victorygrade", mode));
    Increase(record, Member("victorycnt", mode));
    // This count survives ResetClassicScenario, which sets the classic victories back to 0.
    if (mode == ScenarioModeLevel::Classic) Increase(record, "clear_c");
    record[Member("victorygrade", mode)] = std::max(before, grade);

    json::object given;
    const auto give = [&](const PermanentDataUtil::StageReward& reward) {
        GiveReward(call, EnumData::RewardType{reward.type}, reward.id, given);
    };
    give(rewards[0]);
    // Each seal's reward comes once.
    for (int seal = before + 1; seal <= grade; ++seal) give(rewards[static_cast<std::size_t>(seal)]);
    GiveProvisions(call, given);
    constexpr int expOfMode[] = {60, 120, 120};
    // Later rows of the chart are worth more: a hard battle in row 4 brings 120 + 80 = 200.
    const int exp = expOfMode[ToInt(mode)] + 20 * scenario.chartRow;
    GiveUserExp(call.player, exp);
    TellVictory(call, exp, std::move(given));
}

void EndBattle(Call& call) {
    const int id = call.arguments.Get("scenarioId", 0);
    const ScenarioModeLevel mode = ModeOf(call.arguments);
    const Scenario& scenario = ScenarioOf(id);
    // The test stands before the battle is closed, so a request with the wrong mode doesn't use it
    // up.
    Require(NumberOf(call.player["_battle"].ChangeOrAdd(1), "mode") == ToInt(mode), "duplicatedRequest");
    CloseBattle(call, "scenario", id);
    // The grade comes from the client and serves as an index into the stage's rewards in Win, so
    // it has to stay between 0 and 3.
    const int grade = std::clamp(call.arguments.Get("victoryGrade", 0), 0, 3);
    call.reply["victoryGrade"] = grade;
    // A defeat closes the battle but leaves the grades, the rewards and the ways onward untouched.
    if (!call.arguments.Get("isWin", false)) return;
    Win(call, scenario, mode, grade);
    KeepPromises(call, id);
    OpenNext(call, scenario, mode, call.arguments.Get("lockScenarioIds", std::vector<int>()));
}

// ---- The way through a storybook

int GradesIn(Call& call, int storybookId, ScenarioModeLevel mode) {
    std::int64_t grades = 0;
    // Records whose scenario has no row, or lies in another book, add nothing. Both the reset of
    // the classic mode and the rewards for seals rest on this sum.
    for (const auto& [id, record] : call.player["scenarios"])
        if (const Scenario* const row = Rows<Scenario>()[static_cast<int>(id)];
            row && row->StorybookId == storybookId)
            grades += NumberOf(record, Member("victorygrade", mode));
    return static_cast<int>(grades);
}

// Ends a part of the story without a battle, and begins the next one.
void AddScenario(Call& call) {
    const int id = call.arguments.Get("scenarioId", 0), current = call.arguments.Get("curScenarioId", 0);
    if (!Rows<Scenario>().Contains(id)) return;  // scripts also lead to battles outside the story
    const Scenario& scenario = ScenarioOf(id);
    ServerRecords& scenarios = call.player["scenarios"];
    if (current != 0) {
        const ScenarioModeLevel mode = ModeOf(call.arguments);
        const auto& ways = ScenarioOf(current).nextScenario;
        // The player must have the part that he leaves, and the chart must lead from it to the new
        // one; otherwise a request could jump anywhere in the story.
        Require(scenarios.Find(static_cast<std::uint64_t>(current)) && std::ranges::count(ways, id) > 0,
                "no way leads there");
        json::object& played = scenarios.Change(static_cast<std::uint64_t>(current));
        // The part without a battle counts as won, as OpenNext looks at this count before it locks
        // anything.
        Increase(played, Member("victorycnt", mode));
        Reach(call, scenario, mode);
    } else {
        // Without a part to come from, only the first row of a storybook that the player has can
        // be entered.
        Require(call.player["storybooks"].Find(static_cast<std::uint64_t>(scenario.StorybookId)) &&
                    scenario.chartRow == 1,
                "no way leads there");
    }
    scenarios.ChangeOrAdd(static_cast<std::uint64_t>(id));
}

void SetRecentScenario(Call& call) {
    const int id = call.arguments.Get("scenarioId", 0);
    static_cast<void>(call.player["scenarios"][static_cast<std::uint64_t>(id)]);
    call.player["_story"].ChangeOrAdd(1)["recent"] = id;
}

// Leads back to a part that the player has been in: what was decided since is forgotten.
void RollBack(Call& call) {
    const int book = call.arguments.Get("storybookId", 0);
    const Scenario& to = ScenarioOf(call.arguments.Get("scenarioId", 0));
    const ScenarioModeLevel mode = ModeOf(call.arguments);
    Require(to.StorybookId == book, "not in this storybook");
    json::object& story = CourseOf(call, book, mode);
    json::array kept;
    for (const JsonObject flag : JsonObject(story).Array("info")) {
        const SaveFlag* const row = Rows<SaveFlag>()[flag.Get("id", 0)];
        const Scenario* const where = row ? Rows<Scenario>()[row->useScenarioId] : nullptr;
        // Decisions made in the target part itself go as well, because it is played again. Going
        // back to row 4 keeps those of rows 2 and 3 and drops those of rows 4 and 6.
        if (where && where->chartRow < to.chartRow)
            kept.push_back({{"id", row->id}, {"value", flag.Get("value", 0)}});
    }
    story["info"] = std::move(kept);
    // Written directly, because Reach only moves a course forward.
    story["cur_scenario_id"] = to.id;
}

// The classic mode of a storybook begins anew, for a token for each of its battles.
void ResetClassicScenario(Call& call) {
    constexpr int resetToken = ClientConst::ScenarioClassicResetItemID;
    const int book = call.arguments.Get("storybook_id", 0);
    Require(GradesIn(call, book, ScenarioModeLevel::Classic) > 0, "nothing to reset");
    // A battle has three seals, so a book with 36 of them costs 12 tokens.
    const int cost = Util::GetTotalScenarioMissionCount(book) / 3;
    Require(CountItems(call.player, resetToken) >= cost, "not enough reset-token items");
    PayItems(call.player, resetToken, cost);
    ServerRecords& scenarios = call.player["scenarios"];
    // The keys are gathered first, so that no record is changed while the loop still goes through
    // them.
    std::vector<ServerRecords::Key> played;
    for (const auto& [id, record] : scenarios)
        if (const Scenario* const row = Rows<Scenario>()[static_cast<int>(id)];
            row && row->StorybookId == book)
            played.push_back(id);
    for (const auto id : played) {
        json::object& record = scenarios.Change(id);
        // The locks go too, so earlier choices no longer bar a way in the new run. The grades fall
        // to 0, and with them the seals' rewards can be earned again.
        for (const char* const member : {"victorygrade_c", "victorycnt_c", "islock_c"}) record[member] = 0;
        Increase(record, "resetcnt_c");
    }
}

// Flags keep what was decided in the story, or has happened.
void SetFlag(Holder& player, int id, int value) {
    // This has to happen before the flag is overwritten, because the flag may be the only trace
    // that the gift was given.
    if (value == 0 && WasGiven(player, id)) NoteGiven(player, id);  // older worlds know it by the flag alone
    player["saveFlags"].ChangeOrAdd(static_cast<std::uint64_t>(id))["save_value"] = value;
}
void SaveFlagValue(Call& call) {
    const int id = call.arguments.Get("flagID", 0);
    Require(Rows<SaveFlag>()[id], "no such flag");
    SetFlag(call.player, id, call.arguments.Get("saveValue", 0));
}
void SaveInteractiveFlags(Call& call) {
    const int book = call.arguments.Get("storybookId", 0), value = call.arguments.Get("saveValue", 0);
    const ScenarioModeLevel mode = ModeOf(call.arguments);
    Require(Rows<Storybook>()[book], "no such storybook");
    json::object& story = CourseOf(call, book, mode);
    json::array flags;
    const auto ids = EachIn<int>(call.arguments, "flagIdList");
    // Old entries stay unless the request names them, and the named ones are put at the end with
    // the new value, so no flag appears twice. With 1 and 2 stored and a request for 2 and 3, the
    // result is the old 1 and the new 2 and 3.
    for (const JsonObject flag : JsonObject(story).Array("info"))
        if (!ids.contains(flag.Get("id", 0)))
            flags.push_back({{"id", flag.Get("id", 0)}, {"value", flag.Get("value", 0)}});
    for (const int id : ids)
        if (Rows<SaveFlag>()[id]) flags.push_back({{"id", id}, {"value", value}});
    story["info"] = std::move(flags);
}

// ---- Rewards for seals

void RequestGradeReward(Call& call) {
    const int book = call.arguments.Get("storybookId", 0), grades = call.arguments.Get("gradeCount", 0);
    const ScenarioModeLevel mode = ModeOf(call.arguments, "isHard");
    // These two refusals go into the reply instead of being thrown, so the request itself succeeds
    // and the client reads the reason there.
    const auto refuse = [&](const char* why) { call.reply["requestError"] = {{"errorType", why}}; };
    ServerRecords& claims = call.player["storybookRewardHistories"];
    // A claim is known by the book, the number of seals and the mode, so the same step can be
    // claimed once in each mode.
    for (const auto& [srl, claim] : claims)
        if (NumberOf(claim, "storybook_id") == book && NumberOf(claim, "grade_count") == grades &&
            NumberOf(claim, "is_hard") == (mode == ScenarioModeLevel::Hard) &&
            NumberOf(claim, "is_classic") == (mode == ScenarioModeLevel::Classic))
            return refuse("already provided");
    if (GradesIn(call, book, mode) < grades) return refuse("lack grade");
    for (const StoryMission& ladder : Rows<StoryMission>()) {
        if (ladder.storyID != book || ladder.storyType != ToInt(mode)) continue;
        for (int i = 0; i < static_cast<int>(ladder.missionCount.size()); ++i) {
            // The number must be exactly a step of the ladder. With steps at 10, 20 and 30, a
            // player with 25 seals can claim 10 and 20, while asking for 25 ends in the refusal
            // below.
            if (ladder.missionCount[i] != grades) continue;
            json::object rewards;
            GiveReward(call, EnumData::RewardType{ladder.rewardType[i]}, ladder.reward[i], rewards);
            claims.Add({{"storybook_id", book},
                        {"grade_count", grades},
                        {"is_hard", mode == ScenarioModeLevel::Hard ? 1 : 0},
                        {"is_classic", mode == ScenarioModeLevel::Classic ? 1 : 0}});
            call.reply["rewardSet"] = rewards;
            return;
        }
    }
    throw Refusal("no such reward");
}

const Serves story({{"/battle/scenarioBattleStart", StartBattle},
                    {"/battle/scenarioBattleEnd", EndBattle},
                    {"/goods/UseFoodByReplay", UseFoodByReplay},
                    {"/unit/recoverUnitEnergy", RecoverUnitEnergy},
                    {"/scenario/AddScenario", AddScenario},
                    {"/scenario/SetRecentScenario", SetRecentScenario},
                    {"/interactive/rollback", RollBack},
                    {"/interactive/saveflags", SaveInteractiveFlags},
                    {"/saveflag/save", SaveFlagValue},
                    {"/scenario/ResetClassicScenario", ResetClassicScenario},
                    {"/storybookReward/getStorybookGradeRewardHistory",
                     [](Call&) {}},  // the login has told the history
                    {"/storybookReward/requestStorybookGradeReward", RequestGradeReward}});

}  // namespace

// ---- Results of all battles

void TakeOver(Call& call, const JsonObject& data) {
    constexpr int mostExp = 10000;
    std::set<std::uint64_t> taught;
    for (const JsonObject told : data.Array("units")) {
        const auto srl = told.Get("srl", std::uint64_t{0});
        // A hero counts once even if he is named twice; otherwise each entry could add the full
        // limit again. Heroes whom the player doesn't have are passed over.
        if (!call.player["units"].Find(srl) || !taught.insert(srl).second) continue;
        json::object& unit = call.player["units"].Change(srl);
        for (const char* const member : {"exp", "weapon_exp", "armor_exp"}) {
            const auto before = NumberOf(unit, member);
            // Experience can only grow, and by no more than the limit. From 500, a told 20000
            // becomes 10500 and a told 100 stays 500; a member that isn't told keeps its value.
            unit[member] = std::clamp<std::int64_t>(told.Get(member, before), before, before + mostExp);
        }
        unit["injury_yn"] = "N";  // who has fallen stands again after the battle
    }
    for (const JsonObject told : data.Array("items")) {
        const auto srl = told.Get("srl", std::uint64_t{0});
        const json::object* const item = call.player["items"].Find(srl);
        if (!item) continue;
        // A battle can use up items but not add any: of 5, a told 3 leaves 3 and a told 9 leaves
        // 5. With 0, or with no amount told, the item is removed.
        const auto left = std::min(told.Get("amount", std::int64_t{0}), NumberOf(*item, "amount"));
        if (left > 0)
            call.player["items"].Change(srl)["amount"] = left;
        else
            call.player["items"].Remove(srl);
    }
    for (const JsonObject told : data.Array("saveFlags"))
        if (const int id = told.Get("flag_id", 0); Rows<SaveFlag>()[id])
            SetFlag(call.player, id, told.Get("save_value", 0));
}

int VictoriesOf(Holder& player) {
    constexpr ServerRecords::Key veteran = 4900001;  // counts the victories of older worlds, up to a limit
    const json::object* const battle = player["_battle"].Find(1);
    const json::object* const achievement = player["achievements"].Find(veteran);
    // The server's own count goes first once it exists, and the achievement only gives it a start.
    // With 37 there, CountVictory writes 38, and from then on the achievement isn't asked.
    return battle && battle->contains("victories") ? Number(*battle, "victories")
           : achievement                           ? Number(*achievement, "record_value")
                                                   : 0;
}
void CountVictory(Call& call) {
    const int victories = VictoriesOf(call.player) + 1;
    call.player["_battle"].ChangeOrAdd(1)["victories"] = victories;
    json::object& today = CountsOfToday(call);
    today["victories"] = NumberOf(today, "victories") + 1;
}

void TellVictory(Call& call, int exp, json::object given) {
    for (const auto& [type, member] : {std::pair(GoodsType::Silver, "addSilver"),
                                       {GoodsType::Food, "addFood"},
                                       {GoodsType::Stamp, "addHonor"}})
        for (const JsonObject good : JsonObject(given).Array("goods"))
            if (good.Get("goodsType", 0) == ToInt(type)) Increase(call.reply, member, good.Get("amount", 0));
    call.reply["addUserExp"] = exp;
    // Moved away only now, since the loops above still read it.
    call.reply["sealRewardItems"] = std::move(given);
}
