/*
 * Checks which kind of loading screen belongs to a change of scenes.
 */
#include "ui/loading_ui.h"

#include <gtest/gtest.h>

TEST(LoadingEntry, DependsOnTheScenesAndTheBattleMode) {
    using EnumData::BattleMode;
    using EnumData::LoadingEntry;
    // After a battle the scene ahead decides: the same Siege ends as a scenario on ScenarioMap and
    // as strategy on WorldMap. On the way into BattleMap the mode decides, so Relation starts a
    // scenario while GuildWar falls back to Common.
    const struct {
        std::string_view from, to;
        BattleMode mode;
        LoadingEntry entry;
    } cases[] = {
        {"WorldMap", "StageSelect", BattleMode::Siege, LoadingEntry::StageSelectEnter},
        {"BattleMap", "ScenarioMap", BattleMode::Siege, LoadingEntry::ScenarioBattleEnd},
        {"BattleMap", "WorldMap", BattleMode::Siege, LoadingEntry::StrategyBattleEnd},
        {"WorldMap", "BattleMap", BattleMode::Relation, LoadingEntry::ScenarioBattleStart},
        {"WorldMap", "BattleMap", BattleMode::GuildWar, LoadingEntry::Common},
        {"WorldMap", "Arena", BattleMode::Arena, LoadingEntry::Common},
    };
    for (const auto& [from, to, mode, entry] : cases) EXPECT_EQ(GetLoadingEntry(from, to, mode), entry) << to;
}
