// Mixed battles: a number tells the map, the mode, the weather, who fights and what the units are capable of.
// BATTLES_OF_A_NIGHT tells which numbers are played, "from-to".
#include <gtest/gtest.h>

#include <random>

#include "data/tables/battle_maps.h"
#include "data/tables/skills.h"
#include "player/goods/user_items.h"
#include "whole_battle.h"

namespace {

// Draws the whole line-up in the constructor and leaves it unchanged from then on, so Begin can
// set up the same battle as often as a test needs it. What a number stands for hangs on the order
// and count of the draws: one more or less shifts those that come after it.
class MixedBattle {
public:
    explicit MixedBattle(int number) : m_chance(static_cast<std::uint32_t>(number)) {
        using enum BattleMode;
        m_mapId = Pick(Maps());
        // The annihilation war can't be gone on with: each time it draws anew who begins.
        m_mode = Pick(std::vector{Scenario, Siege, Instance, Sham, ThousandBattle, BattleField, Raid,
                                  GuildSiegeWar, WorldBoss, Relation});
        m_level = Pick(std::vector{1, 15, 30, 50, 75, 99});
        for (int i = 0; i < 11; ++i) m_troops.push_back(Draw(i));
    }
    std::string ToString() const {
        std::string text = Format("map {0} mode {1} level {2}", m_mapId, ToInt(m_mode), m_level);
        for (const Soldier& soldier : m_troops) {
            text += Format("\n{0} side {1} ai {2}", soldier.unitId, ToInt(soldier.side), soldier.aiType);
            for (const int id : soldier.passives) text += Format(" p{0}", id);
            for (const int id : soldier.skills) text += Format(" s{0}", id);
        }
        return text;
    }
    // A mode handed over goes before the drawn one. The battle gets Place through a pointer to
    // this object, so the object has to outlive it.
    std::unique_ptr<WholeBattle> Begin(const Files& save = {}, std::optional<BattleMode> mode = {}) const {
        return std::make_unique<WholeBattle>(m_mapId, save, mode.value_or(m_mode),
                                             Troops{.place = [this] { Place(); }});
    }

private:
    struct Soldier {
        int unitId = 0;
        Zorvik::UnitSide side{};
        IntVector2 fromMiddle;
        int aiType = 0;
        bool isLeader = false;
        std::vector<int> passives, skills;
    };

    // Gives 0 to count - 1. count must not be 0, so Pick needs a list that isn't empty. The
    // standard distributions may differ between libraries, while mt19937 with a plain remainder
    // gives a number the same draws with each of them.
    int Next(int count) { return static_cast<int>(m_chance() % static_cast<std::uint32_t>(count)); }
    template <class T>
    T Pick(const std::vector<T>& list) {
        return list[static_cast<std::size_t>(Next(static_cast<int>(list.size())))];
    }
    static std::vector<int> Maps() {
        std::vector<int> maps;
        for (const auto& map : Rows<BattleMap>()) maps.push_back(map.id);
        return maps;
    }
    Soldier Draw(int place) {
        using Zorvik::UnitSide;
        Soldier soldier;
        std::vector<int> units, skills;
        for (const Unit& unit : Rows<Unit>()) units.push_back(unit.id);
        for (const Skill& skill : Rows<Skill>()) skills.push_back(skill.id);
        soldier.unitId = Pick(units);
        // Places 0 to 4 are the player's, 5 is the ally and 6 to 10 are enemies; 0 and 6 are
        // leaders.
        soldier.side = place < 5 ? UnitSide::OWN : place < 6 ? UnitSide::ALLY : UnitSide::ENEMY;
        soldier.isLeader = place == 0 || place == 6;
        const int away = 1 + Next(4);
        // Own and allied units start 1 to 4 columns left of the middle, enemies as far to the
        // right, up to 3 rows off. At place 2, draws of 3 and 0 give -4, -3.
        soldier.fromMiddle = {place < 6 ? -away : away, Next(7) - 3};
        // 7 and 8 stand here three times, so each comes up three times as often as any other kind.
        soldier.aiType = Pick(std::vector{1, 2, 3, 4, 6, 7, 7, 7, 8, 8, 8, 9, 10, 11});
        // The value of the first is an item, that of the second a kind of weakness.
        using enum EnumData::spAction;
        // Place gives the drawn passives the value 30, which can't serve these two.
        constexpr std::array unfit{AUTOUSE_ITEM, GUARD_WEAKNESS};
        const auto& passives = TableOf<EnumData::spAction>().members();
        // Up to three passives. An unfit one is dropped without a new draw, and the first member
        // of the table is never picked, as the index begins at 1.
        for (int i = Next(4); i > 0; --i) {
            const int id =
                passives[static_cast<std::size_t>(1 + Next(static_cast<int>(passives.size()) - 1))].value;
            if (std::ranges::count(unfit, id, &ToInt<EnumData::spAction>) == 0)
                soldier.passives.push_back(id);
        }
        for (int i = Next(4); i > 0; --i) soldier.skills.push_back(Pick(skills));
        return soldier;
    }
    void Place() const {
        MyUserData::instance().Deserialize(ParseJson(R"({"items":{"upserted":[
            {"srl":1,"item_id":3000396,"amount":3},{"srl":2,"item_id":3000398,"amount":3},
            {"srl":3,"item_id":3000399,"amount":3},{"srl":4,"item_id":3000401,"amount":3}]}})"));
        // Needs the map to be loaded already, as the middle is worked out from its size: on 15 by
        // 11 tiles it's 7, 5, and an offset of -4, -3 asks for 3, 2.
        const IntVector2 size = GeoMan::instance().dimension();
        constexpr int dragon = 1100501;
        for (const Soldier& soldier : m_troops) {
            const Unit* const unit = Rows<Unit>()[soldier.unitId];
            const IntVector2 wanted = IntVector2(size.x / 2, size.y / 2) + soldier.fromMiddle;
            UnitData& placed = MapLoader::instance().UnitSpawn(
                {.unitId = soldier.unitId,
                 .nick = std::string(unit->name),
                 .unitSide = soldier.side,
                 .deployPos = MapCommonFunc::GetSettableGridPosAsJobType(wanted, unit->jobType),
                 .direction =
                     soldier.fromMiddle.x < 0 ? Zorvik::UnitDirection::right : Zorvik::UnitDirection::left,
                 .troopsGrade = soldier.isLeader ? Zorvik::TroopsGrade::Leader : Zorvik::TroopsGrade::Common,
                 .aiType = soldier.aiType,
                 .unitSize = soldier.unitId == dragon ? IntVector2(3, 3) : IntVector2(1, 1)},
                {.level = m_level, .forceAbsoluteLevel = true});
            for (const int id : soldier.passives)
                placed.userUnit().AddSpAction(id, 30, SpActionBase::Origin::Cheat);
            for (const int id : soldier.skills) placed.userUnit().AddEventSkill(id);
        }
    }

    std::mt19937 m_chance;
    int m_mapId = 0, m_level = 0;
    BattleMode m_mode{};
    std::vector<Soldier> m_troops;
};

// Plays a turn action by action: each state that the player can look back at, or go back to, is as it was.
void PlayByActions(const MixedBattle& mixed) {
    using namespace BattleRecorder::Manager;
    std::vector<std::string> states;
    Files save;
    // An entry without a marker has no sequence to go by, so it's left out.
    const auto timelines = [] {
        auto all = GetTimelines();
        std::erase_if(all, [](const auto& timeline) { return !timeline.marker; });
        return all;
    };
    {
        const auto battle = mixed.Begin();
        battle->PlayTurn(2);
        if (battle->IsDecided()) return;
        std::vector<int> markers;
        // State, marker and save are taken before each action, so index i of both lists is the
        // moment after i single actions, and save ends up with the last of them.
        do {
            if (timelines().empty()) return;
            states.push_back(battle->State());
            markers.push_back(timelines().back().marker->sequence);
            save = battle->Save();
        } while (battle->PlayAction(static_cast<int>(states.size())));
        if (battle->IsDecided() || states.size() < 2) return;
        RevertOneTurn();
        battle->WaitForPlayer();
        ExpectState(battle->State(), states[0], "turn taken back after single actions");
        for (std::size_t i = 1; i < states.size(); ++i) {
            // The argument is the same as in the first run, where PlayAction(1) followed
            // states[0].
            battle->PlayAction(static_cast<int>(i));
            ExpectState(battle->State(), states[i], "single action again");
            // Actions played again get timelines of their own, so the old markers are replaced.
            markers[i] = timelines().back().marker->sequence;
        }
        OnOpenUI();
        // One step back, to the beginning, forward again and up to the present. There are at least
        // two states here, so the index can't fall below 0.
        for (std::size_t i : {states.size() - 2, std::size_t{0}, states.size() - 2, states.size() - 1}) {
            ChangeTimeline(GetTimeline(markers[i])->marker);
            ExpectState(battle->State(), states[i], "looked back at");
        }
        ChangeTimeline(GetTimeline(markers[states.size() / 2])->marker);
        OnConfirmUndo(false);
        battle->WaitForPlayer();
        ExpectState(battle->State(), states[states.size() / 2], "action taken back");
        runningBattle.usedUndoActionCountByTurn = 0;  // units strike better after an undo
        // With five states the undo goes back to index 2, and actions 3 and 4 are played again.
        for (std::size_t i = states.size() / 2 + 1; i < states.size(); ++i) {
            battle->PlayAction(static_cast<int>(i));
            ExpectState(battle->State(), states[i], "action after undo");
        }
    }
    // The first battle is gone since the end of the block above, which matters as both work on the
    // one shared runningBattle.
    const auto battle = mixed.Begin(save);
    ExpectState(battle->State(), states.back(), "gone on with in the middle of a turn");
}

// Plays a battle whose units take their turns one by one: the unit that was next when the battle was left
// goes on with it.
void PlayByUnits(const MixedBattle& mixed, int number) {
    const auto play = [&](const Files& save) {
        const auto battle = mixed.Begin(save, BattleMode::Arena);
        battle->app.StepUntil([&] { return battle->IsDecided() || runningBattle.currentTurn > 2; }, 5000);
        EXPECT_TRUE(battle->IsDecided() || runningBattle.currentTurn > 2) << battle->State();
        return battle->unitTurns;
    };
    const auto all = play({});
    if (all.size() < 3) return;
    // Never the first unit's turn: with 10 turns and number 6 it's index 1 + 6 % 9 = 7.
    const auto left = std::next(all.begin(), 1 + number % (std::ssize(all) - 1));
    for (const auto& [turn, now] : play(left->second.save)) {
        if (!all.contains(turn) || now.state == all.at(turn).state) continue;
        return ExpectState(now.state, all.at(turn).state,
                           Format("unit turn {0}, left in {1}", turn, left->first));
    }
}

// Plays turns in which the client is killed at any moment, in the enemies' turn, too: the battle goes on with
// the player's last decision, and takes the same course, although the player looks around now.
void PlayUntilKilled(const MixedBattle& mixed, int number) {
    std::map<int, std::string> states;  // by the player's decisions
    std::vector<std::pair<int, Files>> saves;
    {
        const auto battle = mixed.Begin();
        battle->FollowSaves();
        while (!battle->IsDecided() && runningBattle.currentTurn < 3) {
            states[battle->Decision()] = battle->State();
            battle->PlayAction(battle->Decision());
        }
        saves = std::move(battle->saves);
    }
    // A save is of use only if its decision has a state to be compared with.
    std::erase_if(saves, [&](const auto& save) { return !states.contains(save.first); });
    // Some modes keep no battles.
    for (std::size_t i = 0; i < 3 && !saves.empty(); ++i) {
        // Spreads up to three picks over the saves: number 2 with 10 saves takes 62, 79 and 96
        // modulo 10, that is 2, 9 and 6.
        const auto& [left, save] = saves[(static_cast<std::size_t>(number) * 31 + i * 17) % saves.size()];
        const auto battle = mixed.Begin(save);
        EXPECT_EQ(battle->Decision(), left);
        for (auto then = states.find(left); then != states.end(); ++then) {
            const int decision = then->first;
            const std::string state = battle->State();
            ExpectState(state, then->second, Format("decision {0}, killed after {1}", decision, left));
            if (state != then->second || decision >= left + 200) break;
            // The questions come between the check and the action: if they drew a random number,
            // the action could take another course.
            battle->TryLuck(decision);
            battle->LookAround();
            EXPECT_EQ(RandomGenerater::randomIdx(), 0) << "questions draw nothing";
            battle->PlayAction(decision);
        }
    }
}

// Plays turns and takes some of them back; then plays the same once more from a save.
void Play(int number) {
    // Has to come first, as MixedBattle draws from the tables.
    const SampleData data;
    const MixedBattle mixed(number);
    SCOPED_TRACE(Format("battle {0}: {1}", number, mixed.ToString()));
    constexpr int turns = 4;
    std::vector<std::string> states;
    std::vector<Files> saves;
    {
        const auto battle = mixed.Begin();
        for (int turn = 0; turn < turns && !battle->IsDecided(); ++turn) {
            // states[i] and saves[i] are the moment before turn i. If the battle is still
            // undecided after four turns, a fifth state follows.
            states.push_back(battle->State());
            saves.push_back(battle->Save());
            battle->PlayTurn(turn + 2);
        }
        if (battle->IsDecided()) {
            if (states.size() < 2) return;
        } else {
            states.push_back(battle->State());
            for (int back = 0; back < 2; ++back) {
                BattleRecorder::Manager::RevertOneTurn();
                battle->WaitForPlayer();
                // From states[4] the two turns back lead to states[3] and states[2]; the loop
                // below then plays turns 2 and 3 again, up to states[3] and states[4].
                ExpectState(battle->State(), states[static_cast<std::size_t>(turns - 1 - back)],
                            "taken back");
            }
            for (int turn = turns - 2; turn < turns; ++turn) {
                battle->PlayTurn(turn + 2);
                ExpectState(battle->State(), states[static_cast<std::size_t>(turn + 1)], "again");
            }
        }
    }
    PlayUntilKilled(mixed, number);
    PlayByActions(mixed);
    PlayByUnits(mixed, number);
    // Leaves out the last state, so that left + 1 exists: number 6 with five states gives 6 % 4 =
    // 2, and the battle from saves[2] is compared with states[2] and, a turn later, with
    // states[3].
    const std::size_t left = static_cast<std::size_t>(number) % (states.size() - 1);
    const auto battle = mixed.Begin(saves[left]);
    ExpectState(battle->State(), states[left], "gone on with");
    battle->PlayTurn(static_cast<int>(left) + 2);
    ExpectState(battle->State(), states[left + 1], "after that");
}

}  // namespace

TEST(MixedBattles, GoOnAlike) {
    int first = 1, last = 6;
    if (const char* const wanted = std::getenv("BATTLES_OF_A_NIGHT"))
        ASSERT_EQ(std::sscanf(wanted, "%d-%d", &first, &last), 2);
    // A range whose start lies above its end plays nothing.
    for (int number = first; number <= last; ++number) {
        Play(number);
    }
}
