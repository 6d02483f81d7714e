// Battles that the computer plays against itself, unseen. The same luck gives the same battle, whatever was
// taken back in between, and whether the client was left or not.
#include <gtest/gtest.h>

#include "whole_battle.h"

namespace {

void ExpectToGoOnAlike(int mapId, const Troops& troops = {}) {
    SCOPED_TRACE(mapId);
    Files save;
    std::string saved, next;
    {
        WholeBattle battle(mapId, {}, BattleMode::Scenario, troops);
        battle.PlayTurn(2);
        saved = battle.State();
        save = battle.Save();
        if (battle.IsDecided()) return;
        battle.PlayTurn(3);
        next = battle.State();
        if (battle.IsDecided()) return;
        BattleRecorder::Manager::RevertOneTurn();
        battle.WaitForPlayer();
        EXPECT_EQ(battle.State(), saved);
        battle.PlayTurn(3);
        EXPECT_EQ(battle.State(), next);
    }
    WholeBattle again(mapId, save, BattleMode::Scenario, troops);
    EXPECT_EQ(again.State(), saved);
    again.PlayTurn(3);
    EXPECT_EQ(again.State(), next);
}

}  // namespace

// Whoever stands there: gates, towers, boats, fires.
TEST(WholeBattle, IsPlayedToItsEndOnEveryMap) {
    std::vector<int> maps;
    for (const auto& file : std::filesystem::directory_iterator(SOURCE_FOLDER "/sample/Map"))
        if (const auto id = text::Parse<int>(file.path().stem().string())) maps.push_back(*id);
    ASSERT_GT(maps.size(), 10u);
    for (const int mapId : maps) {
        WholeBattle battle(mapId);
        constexpr int mostTurns = 40;
        for (int turn = 0; turn < mostTurns && !battle.IsDecided(); ++turn) battle.PlayTurn(mapId + turn);
        EXPECT_TRUE(battle.IsDecided()) << mapId << ' ' << battle.State();
    }
}

// The second map has fires that spread.
TEST(WholeBattle, GoesOnAlikeAfterItWasLeftOrTakenBack) {
    for (const int mapId : {4000001, 4000006}) ExpectToGoOnAlike(mapId);
}

TEST(WholeBattle, UnitsTakeTheirTurnsAlikeAfterItWasLeft) {
    const auto play = [](const Files& save) {
        WholeBattle battle(4000001, save, BattleMode::Arena);
        battle.app.StepUntil([] { return runningBattle.currentTurn > 2; }, 5000);
        return battle.unitTurns;
    };
    const auto all = play({});
    ASSERT_GT(all.size(), 15u);
    for (const int place : {1, 5, 8, 14}) {
        const auto& [left, then] = *std::next(all.begin(), place);
        SCOPED_TRACE(left);
        const auto rest = play(then.save);
        EXPECT_EQ(rest.begin()->first, left);
        for (const auto& [turn, now] : rest) EXPECT_EQ(now.state, all.at(turn).state) << turn;
    }
}

// All who fight have the same passive. Some of them here; PASSIVES_OF_A_NIGHT tells how many.
TEST(WholeBattle, GoesOnAlikeWhateverUnitsAreCapableOf) {
    const char* const wanted = std::getenv("PASSIVES_OF_A_NIGHT");
    const std::vector<EnumMember>& passives = TableOf<EnumData::spAction>().members();
    const std::size_t all = passives.size(),
                      step = all / (wanted ? text::Parse<std::size_t>(wanted).value() : 8);
    for (std::size_t i = 1; i < all; i += std::max(step, std::size_t{1})) {
        const auto& [name, id, order] = passives[i];
        if (id == ToInt(EnumData::spAction::AUTOUSE_ITEM)) continue;  // its value is an item
        SCOPED_TRACE(name);
        const int strength = id == ToInt(EnumData::spAction::GUARD_WEAKNESS) ? 1 : 30;
        const auto give = [id = id, strength](UnitData& unit) {
            unit.userUnit().AddSpAction(id, strength, SpActionBase::Origin::Cheat);
        };
        ExpectToGoOnAlike(std::array{4000001, 4000006, 4000002}[i % 3], {i % 2 ? 40 : 99, give});
    }
}
