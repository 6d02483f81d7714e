// Questions about the player's account: heroes, equipment, towns, progress.

#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/enums/signs.h"
#include "core/features.h"
#include "core/loaded_scene_check_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/missions.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "guild/guild_manager.h"
#include "player/goods/user_items.h"
#include "player/land/user_towns.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/units/unit_growth.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "world/map/world_map_control_flow.h"

using EnumData::CheckCompare;
using EnumData::CompareSign;
using EnumData::ItemSlotType;

namespace {

// Answers a script's questions about the player by comparing the account with the values that the
// command holds. The first condition joins many optional questions, and those that need more than
// one lookup have a private method of their own. The second finds the furthest open part of the
// story, imports its scripts and looks for a demanded hero who is absent. Both read Mine() and
// TheBattle() when they are asked and keep no result, so the same command can answer differently
// later. A missing record mostly counts as a plain no or as zero, but the scenario question lets
// it pass.
bool HasHero(const auto& matches) { return Mine().units->Any(matches); }
// Stops at the first slot for which matches says yes. It doesn't look whether the slot holds
// anything, so that is left to matches.
bool WearsAny(const UserUnit& hero, std::initializer_list<ItemSlotType> slots, const auto& matches) {
    return std::ranges::any_of(slots, [&](ItemSlotType slot) { return matches(hero, slot); });
}
// Gives null for an unknown town, for one with another player's uid and for one that isn't own
// territory. The caller gets a bare pointer into the player's towns, doesn't own it and must test
// it first.
const UserTown* OwnTown(int id) {
    const auto& town = (*Mine().towns)[id];
    return town && town->uid == Mine().info->uid && town->IsOwnTerritory() ? town.get() : nullptr;
}

// Each question counts only when it is switched on.
struct EventCmd718 final : EventCondition {
    COMMAND(EventCmd718, 718, "CheckUserContext", checkCountry, country, checkLordRank, lordRank,
            lordRankCalSignIdx, checkUnitLv, unitLv, unitLvCalSignIdx, canPromote, canReinforce,
            checkIsItemMaxLv, checkIsAvailableItemUpgrde, checkItemExist, itemID, itemCnt, itemCntCalSignIdx,
            checkConsumableItemExist, checkUnitExist, unitID, isExistUnit, checkTechLv, techID, techLv,
            techLvCalSignIdx, checkCMComplete, commonMissionID, checkScenario, scenarioID, isHardMode,
            isScenarioWin, checkInstanceWinCnt, instanceID, instanceWinCnt, instanceWinCalSignIdx,
            checkTownCnt, townCnt, townCntCalSignIdx, checkUnequppedItem, unequippedItemID, checkTownOwned,
            townId, checkTownBuildingLv, townBuildingType, townBuildingLv, townBuildingLvCalSignIdx,
            checkTownNotOwned, notOwnedTownId, checkHarvestRate, harvestTownId, checkSilverRate, silverRate,
            silverRateCalSignIdx, checkFoodRate, foodRate, foodRateCalSignIdx, checkCloudOpen, cloudId,
            isCloudOpened, checkBattleMode, battleMode, checkTownIdInTownScene, townIdInTownScene,
            checkGuildExist)
    bool checkCountry = false;
    int country = 0;  // a digit for each country, 1 where the content is open
    bool checkLordRank = false;
    int lordRank = 0;
    CompareSign lordRankCalSignIdx = {};
    // looks for a hero of this level for whom canPromote and canReinforce are right
    bool checkUnitLv = false;
    int unitLv = 0;
    CompareSign unitLvCalSignIdx = {};
    bool canPromote = false, canReinforce = false;
    bool checkIsItemMaxLv = false, checkIsAvailableItemUpgrde = false;
    bool checkItemExist = false;
    int itemID = 0, itemCnt = 0;
    CompareSign itemCntCalSignIdx = {};
    bool checkConsumableItemExist = false;
    bool checkUnitExist = false;
    int unitID = 0;
    // False turns the question round: it then holds only while the hero is missing.
    bool isExistUnit = true;
    bool checkTechLv = false;
    int techID = 0, techLv = 0;
    CompareSign techLvCalSignIdx = {};
    bool checkCMComplete = false;
    int commonMissionID = 0;
    bool checkScenario = false;
    int scenarioID = 0;
    bool isHardMode = false;
    bool isScenarioWin = false;  // true: the scenario isn't won yet
    bool checkInstanceWinCnt = false;
    int instanceID = 0, instanceWinCnt = 0;
    CompareSign instanceWinCalSignIdx = {};
    bool checkTownCnt = false;
    int townCnt = 0;
    CompareSign townCntCalSignIdx = {};
    bool checkUnequppedItem = false;
    int unequippedItemID = 0;
    bool checkTownOwned = false;
    int townId = 0;
    // Read only inside HoldsTown, so it has no effect unless checkTownOwned is on too.
    bool checkTownBuildingLv = false;  // asks for a building of the town townId
    EnumData::TownBuildingType townBuildingType = {};
    int townBuildingLv = 0;
    CompareSign townBuildingLvCalSignIdx = {};
    bool checkTownNotOwned = false;
    int notOwnedTownId = 0;
    bool checkHarvestRate = false;
    int harvestTownId = 0;
    // This switch and checkFoodRate are read only in HasHarvest, so they need checkHarvestRate as
    // well.
    bool checkSilverRate = false;
    int silverRate = 0;  // in percent
    CompareSign silverRateCalSignIdx = {};
    bool checkFoodRate = false;
    int foodRate = 0;
    CompareSign foodRateCalSignIdx = {};
    bool checkCloudOpen = false;
    int cloudId = 0;
    bool isCloudOpened = false;
    bool checkBattleMode = false;
    EnumData::BattleMode battleMode = {};
    bool checkTownIdInTownScene = false;
    int townIdInTownScene = 0;
    bool checkGuildExist = false;

    // Each part has the form "switched off, or true". A command with no switch on therefore holds,
    // and with several on, all of them must be true.
    bool Holds() override {
        using UnitGrowth::IsEquipMaxLevel;
        using enum ItemSlotType;
        const UserItems& items = *Mine().items;
        // The parts are tried in order and the first failure ends the chain. For a tech this means
        // that its value is compared only while the feature is enabled: a disabled one fails even
        // if the script asks for a low value. The question about the town scene works the other
        // way and passes in every scene but the town map.
        return (!checkCountry || Util::OpenedContentByCountryCode(country)) &&
               (!checkLordRank || CheckCompare(Mine().info->level(), lordRank, lordRankCalSignIdx)) &&
               (!checkUnitLv || HasHero([this](const UserUnit& hero) { return HasRisen(hero); })) &&
               (!checkIsItemMaxLv || HasHero([](const UserUnit& hero) {
                   // One piece at its highest level is enough, on any hero. KIT isn't looked at
                   // here, unlike in the next question.
                   return WearsAny(hero, {WEAPON, ARMOR}, IsEquipMaxLevel);
               })) &&
               (!checkIsAvailableItemUpgrde || HasHero([](const UserUnit& hero) {
                   return WearsAny(hero, {WEAPON, ARMOR, KIT}, [](const UserUnit& unit, ItemSlotType slot) {
                       // All three must be true of the same slot on the same hero. A finished
                       // weapon and an armor whose successor is ready don't add up to a yes.
                       return IsEquipMaxLevel(unit, slot) && UnitGrowth::CanEquipNextItem(unit, slot) &&
                              UnitGrowth::IsNextItemReady(unit, slot);
                   });
               })) &&
               (!checkItemExist || CheckCompare(items.GetItemCount(itemID), itemCnt, itemCntCalSignIdx)) &&
               (!checkConsumableItemExist || items.HasConsumables()) &&
               (!checkUnitExist || Mine().units->HaveUnit(unitID) == isExistUnit) &&
               (!checkTechLv ||
                (Features::Manager::IsEnabled(techID) &&
                 CheckCompare(Features::Manager::GetValue(techID), techLv, techLvCalSignIdx))) &&
               (!checkCMComplete || HasFinishedMission()) && (!checkScenario || HasComeSoFar()) &&
               (!checkInstanceWinCnt ||
                CheckCompare(InstanceWins(), instanceWinCnt, instanceWinCalSignIdx)) &&
               (!checkTownCnt || CheckCompare(static_cast<int>(Mine().towns->GetMyTownIDs().size()), townCnt,
                                              townCntCalSignIdx)) &&
               (!checkUnequppedItem || items.GetItemCountNotEquipped(unequippedItemID) != 0) &&
               (!checkTownOwned || HoldsTown()) && (!checkTownNotOwned || !OwnTown(notOwnedTownId)) &&
               (!checkHarvestRate || HasHarvest()) && (!checkCloudOpen || IsCloudOpen() == isCloudOpened) &&
               (!checkBattleMode || TheBattle().battleMode() == battleMode) &&
               (!checkTownIdInTownScene || !LoadedSceneCheckUtil::isTownMap() ||
                ActingTownId() == townIdInTownScene) &&
               (!checkGuildExist || GuildManager::isGuildMember());
    }

private:
    // One hero must meet all three demands. The two flags are compared for equality, so leaving
    // them false doesn't ignore them: it demands a hero who can be neither promoted nor
    // reinforced.
    bool HasRisen(const UserUnit& hero) const {
        return CheckCompare(hero.level(), unitLv, unitLvCalSignIdx) &&
               UnitGrowth::canPromote(hero) == canPromote && UnitGrowth::canReinforce(hero) == canReinforce;
    }
    // Needs both the player's record and the table's row, and without either the mission counts as
    // unfinished. With a checkVal of 5, a value of 4 fails, while 5 and anything above it holds.
    bool HasFinishedMission() const {
        const auto& mission = (*Mine().commonMissions)[commonMissionID];
        const CommonMission* const row = Rows<CommonMission>()[commonMissionID];
        return mission && row && mission->value >= row->checkVal;
    }
    bool HasComeSoFar() const {
        using EnumData::ScenarioModeLevel;
        const auto& scenario = (*Mine().scenarios)[scenarioID];
        // Without a record there is no count to compare, and the question passes whatever
        // isScenarioWin says.
        if (!scenario) return true;
        // Victories are counted for each mode, so a win in Normal says nothing about Hard.
        const auto mode = isHardMode ? ScenarioModeLevel::Hard : ScenarioModeLevel::Normal;
        // With isScenarioWin true, a count of 0 holds and a count of 2 fails. With it false, 0
        // fails and 2 holds.
        return ((*scenario)[mode].victoryCount < 1) == isScenarioWin;
    }
    // An instance without a record counts as 0 wins, so a comparison can also hold for a player
    // who has none.
    int InstanceWins() const {
        const auto& instance = (*Mine().instances)[instanceID];
        return instance ? instance->totalCnt : 0;
    }
    // The town is tested before its building, because OwnTown may give null.
    bool HoldsTown() const {
        const UserTown* const town = OwnTown(townId);
        return town && (!checkTownBuildingLv || CheckCompare(town->GetBuildingLevel(townBuildingType),
                                                             townBuildingLv, townBuildingLvCalSignIdx));
    }
    // With both rates switched off, this only asks whether the town is the player's. With both on,
    // silver and food must each pass their own comparison.
    bool HasHarvest() const {
        using EnumData::GoodsType;
        const UserTown* const town = OwnTown(harvestTownId);
        return town &&
               (!checkSilverRate || CheckCompare(town->GetHarverstableRate(GoodsType::Silver), silverRate,
                                                 silverRateCalSignIdx)) &&
               (!checkFoodRate ||
                CheckCompare(town->GetHarverstableRate(GoodsType::Food), foodRate, foodRateCalSignIdx));
    }
    // One town of the list with this cloud is enough. Ids without a row in the table are passed
    // over. The caller compares the result with isCloudOpened, so false there demands that no
    // listed town has the cloud.
    bool IsCloudOpen() const {
        return std::ranges::any_of(Util::GetTowns(EnumData::OccupyType::ALL), [this](int id) {
            const Town* const town = Rows<Town>()[id];
            return town && town->cloud == cloudId;
        });
    }
};

// The latest open part of the story demands a hero whom the player doesn't have.
struct EventCmd719 final : EventCondition {
    COMMAND(EventCmd719, 719, "CheckScenarioHeroCondition")
    bool Holds() override {
        const SceneDataPipe& battle = TheBattle();
        const UserScenarios& scenarios = *Mine().scenarios;
        // The storybook and the mode are used only on the stage selection. In other scenes the
        // condition is false.
        if (!LoadedSceneCheckUtil::isStageSelect()) return false;
        // Being open is judged for the mode that the battle data holds now, both for a scenario
        // and for those that follow it.
        const auto isOpen = [&](int id) { return scenarios.CanPlayScenario(id, battle.scenarioModeLevel); };
        // Stays 0 when no scenario qualifies, and the row looked up below then decides.
        int latest = 0;
        for (const auto& each : scenarios.GetPlayableStorybookScenarios(battle.storybookId)) {
            const Scenario* const row = Rows<Scenario>()[each->id];
            // Only the end of an open chain counts. If 11 leads to 12, 12 to 13, and 13 to a
            // closed 14, then 11 and 12 drop out and 13 remains. Where branches leave several
            // ends, the highest id wins. A scenario without a row has no known successors and
            // counts as an end.
            if (isOpen(each->id) && (!row || std::ranges::none_of(row->nextScenario, isOpen)))
                latest = std::max(latest, each->id);
        }
        const Scenario* const row = Rows<Scenario>()[latest];
        if (!row) return false;
        const BattleMap* const map = Rows<BattleMap>()[row->BattlemapId];
        // Heroes can be demanded by the scenario's own script or by that of its map, and one
        // absent hero in either is enough. The map's script is imported only if the first demands
        // nobody absent.
        return AsksForAbsent(row->eventScript) || (map && AsksForAbsent(map->eventScript));
    }
    static bool AsksForAbsent(std::string_view scriptName) {
        EventScenes scenes;
        // A script that can't be imported demands nobody. The import must come first, since it
        // fills the scenes that are searched for forced units.
        return XmlImporter::Import(scriptName, scenes) &&
               std::ranges::any_of(EventScenario::ExtractForcedUnit(scenes),
                                   [](int id) { return !Mine().units->HaveUnit(id); });
    }
};

}  // namespace
