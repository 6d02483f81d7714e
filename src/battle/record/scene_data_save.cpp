// All that a battle was begun with, as the header of its save keeps it.

#include "core/battle/record_stream.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/battle_maps.h"
#include "data/tables/story.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "player/contests/opponent_user_data.h"
#include "player/goods/reward_info.h"
#include "player/units/user_unit.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

// A mode without a rule row can't be continued. Guild raids share the Raid mode with other raids,
// so UseType tells them apart; they and multiplayer battles are refused even where the rule allows
// continuing.
bool SceneDataPipe::isBattleSave() const {
    const GameModeRule* const rule = Rows<GameModeRule>()[ToInt(mode)];
    const bool isGuildRaid =
        mode == BattleMode::Raid && raidSelectInfo.UseType == ToInt(EnumData::RaidUseType::GUILD);
    return rule && rule->canContinue == 1 && !isGuildRaid && !isMultiplayMode();
}

static bool IsAgainstTown(BattleMode mode) { return mode == BattleMode::Siege || mode == BattleMode::Sham; }

// An empty set restricts nothing, and is written as none.
template <class T>
static void Write(OptimizedBinaryWriter& writer, const std::set<T>& set) {
    // The flag goes first so that Read knows whether a list follows: {3, 5} becomes true and the
    // list 3, 5, while an empty set becomes a single false.
    writer.Write(!set.empty());
    if (!set.empty()) writer.Write(std::vector<T>(set.begin(), set.end()));
}
template <class T>
static void Read(OptimizedBinaryReader& reader, std::set<T>& set) {
    // Whatever the set held before is replaced: a false flag leaves entries empty, which clears
    // the set.
    std::vector<T> entries;
    if (reader.ReadBoolean()) reader.ReadAll(entries);
    set = {entries.begin(), entries.end()};
}

// The order of the values is the format. Nothing in the stream names them, so ReadInvariants must
// take them in the same order, with the same types and under the same conditions; ReadSavedAuthId
// also counts on the first eleven. The branches depend on mode, which isn't written here, so it
// has to be set before the header is read.
void SceneDataPipe::WriteInvariants(OptimizedBinaryWriter& writer) const {
    const auto& kept = engine::Stored();
    writer.WriteAll(lastBattleMode, scenarioModeLevel, lastScenarioModeLevel, isRestartBattle, scenarioId,
                    relationId, arenaStageId, battlemapID, battleStartDateTime.ToString(), deckLevelAvg,
                    kept.GetText(ClientConst::STORED_UID_KEY, "0"));
    Write(writer, treasureFilterTypeRestriction);
    Write(writer, treasureFilterUnitSideRestriction);
    Write(writer, runeFilterUnitSideRestriction);
    Write(writer, techIDsToRestrict);
    const WorldMapControlFlow& worldMap = WorldMapControlFlow::instance();
    writer.WriteAll(worldMap.controlTownId, worldMap.controlInstanceId);
    if (mode == BattleMode::Raid)
        writer.WriteAll(raidSelectInfo.RaidType, raidSelectInfo.UseType, raidSelectInfo.Difficulty,
                        raidSelectInfo.RaidId);
    if (mode == BattleMode::Instance) writer.Write(oldInstanceStamp);
    writer.Write(defaultUnitCustomLevel);

    writer.Write(static_cast<std::int32_t>(pickedUnitSrls.size()));
    for (const auto& [place, pick] : pickedUnitSrls) {
        writer.WriteAll(place, pick.srl, pick.unitID, pick.forceOrManual, pick.order);
        const UserUnit* const hero = GetUserUnit(pick.srl);
        // Without the hero there is nothing to write for the block that the reader expects after
        // each pick, so the save is given up.
        if (!hero) throw std::runtime_error("a hero that was sent into battle is gone");
        hero->WriteInvariants(writer);
    }
    writer.Write(static_cast<std::int32_t>(battleRewardItems.size()));
    for (const BattleReward& reward : battleRewardItems) {
        // The flag is written as false whatever the reward holds. ReadInvariants puts it into
        // applyed, so a loaded battle begins with its rewards not yet applied.
        writer.WriteAll(reward.setId, false, static_cast<std::int32_t>(reward.rewardInfo->size()));
        for (const RewardInfo& each : *reward.rewardInfo)
            writer.WriteAll(each.type, each.id, each.exp, each.level, each.count);
    }
    if (IsAgainstTown(mode)) writer.Write(json::serialize(opponentData));
    if (mode == BattleMode::ThousandBattle) writer.Write(RideOfThousand().jsonThousandBattleInfo);
}

bool SceneDataPipe::ReadInvariants(OptimizedBinaryReader& reader) {
    std::string startedAt, authId;
    reader.ReadAll(lastBattleMode, scenarioModeLevel, lastScenarioModeLevel, isRestartBattle, scenarioId,
                   relationId, arenaStageId, battlemapID, startedAt, deckLevelAvg, authId);
    // A start time that can't be parsed doesn't stop the loading; it becomes a default DateTime.
    battleStartDateTime = DateTime::Parse(startedAt).value_or(DateTime());
    // The storybook isn't in the header but follows from the scenario. Without a row for it,
    // storybookId keeps the value it had.
    if (const Scenario* const scenario = Rows<Scenario>()[scenarioId]) storybookId = scenario->StorybookId;
    Read(reader, treasureFilterTypeRestriction);
    Read(reader, treasureFilterUnitSideRestriction);
    Read(reader, runeFilterUnitSideRestriction);
    Read(reader, techIDsToRestrict);
    WorldMapControlFlow& worldMap = WorldMapControlFlow::instance();
    reader.ReadAll(worldMap.controlTownId, worldMap.controlInstanceId);
    if (mode == BattleMode::Raid)
        reader.ReadAll(raidSelectInfo.RaidType, raidSelectInfo.UseType, raidSelectInfo.Difficulty,
                       raidSelectInfo.RaidId);
    if (mode == BattleMode::Instance) reader.ReadAll(oldInstanceStamp);
    reader.ReadAll(defaultUnitCustomLevel);

    // When the map has no row the scenes stay empty, and both extractions still run on them.
    EventScenes scenes;
    if (const BattleMap* const map = Rows<BattleMap>()[battlemapID])
        XmlImporter::Import(map->eventScript, scenes);
    EventScenario::ExtractForcedAndBannedUnit(scenes);
    EventScenario::ExtractSpawInfo(scenes, 0);
    // Emptied only after the extractions, so that the picks that count are those of the save.
    pickedUnitSrls.Clear();
    for (int left = reader.ReadInt32(); left > 0; --left) {
        int place = 0;
        UnitPickInfo pick;
        reader.ReadAll(place, pick.srl, pick.unitID, pick.forceOrManual, pick.order);
        UserUnit* const hero = GetUserUnit(pick.srl);
        // The hero's own values follow each pick. If the hero is gone they can't be taken from the
        // stream, and everything behind them would be read from the wrong place, so loading ends
        // here.
        if (!hero || !hero->ReadInvariants(reader)) return false;
        pickedUnitSrls[place] = pick;
    }
    battleRewardItems.clear();
    for (int left = reader.ReadInt32(); left > 0; --left) {
        BattleReward& reward = battleRewardItems.emplace_back();
        int count = 0;
        reader.ReadAll(reward.setId, reward.applyed, count);
        std::vector<RewardInfo> infos;
        for (; count > 0; --count) {
            RewardInfo& each = infos.emplace_back();
            reader.ReadAll(each.type, each.id, each.exp, each.level, each.count);
        }
        reward.rewardInfo = std::make_shared<const std::vector<RewardInfo>>(std::move(infos));
    }
    if (IsAgainstTown(mode)) {
        opponentData = ParseJson(reader.ReadString());
        // The opponent has to be filled in from the JSON before the town is set.
        OpponentUserData::instance().Deserialize(opponentData);
        SetOpponentTown();
    }
    if (mode == BattleMode::ThousandBattle) RideOfThousand().Restore(reader.ReadString());
    // Set as the last step, so a load that was given up above never sets it.
    return isLoadedBattle = true;
}

// Gets at the id without changing the battle. The skipped reads mirror WriteInvariants: three
// numbers, the restart flag, four numbers from scenarioId to battlemapID, the start time and
// deckLevelAvg. A value added before the id there needs a read here too.
std::string SceneDataPipe::ReadSavedAuthId(OptimizedBinaryReader& reader) {
    for (int i = 0; i < 3; ++i) reader.ReadInt32();  // skips what the header has before the id
    reader.ReadBoolean();
    for (int i = 0; i < 4; ++i) reader.ReadInt32();
    reader.ReadString();
    reader.ReadInt32();
    return reader.ReadString();
}
