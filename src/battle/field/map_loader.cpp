/*
 * Builds the battle map from its file and creates the units that stand on it. Load sets the tiles,
 * works out the average level of the player's deck and then creates the map objects. UnitSpawn
 * turns that average into a level, experience and rank and passes the plan to InstantiateNewUnit,
 * which finds or makes the hero, wraps it in a UnitData and gives that to TroopMan. Since the
 * average is kept in the shared battle data, Load has to run before units are spawned by it.
 * RecallDoubles adds doubles by the same path, as recorded actions.
 */
#include "battle/field/map_loader.h"

#include "battle/field/battle_map_object.h"
#include "battle/flow/battle_match.h"
#include "battle/record/battle_recorder.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/resource_manager.h"
#include "core/texts/format.h"
#include "data/level_util.h"
#include "data/tables/ai.h"
#include "data/tables/battle_maps.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_data_set.h"
#include "player/user_data_util.h"
#include "script/event_scenario.h"

using EnumData::BattleMode;
using EnumData::ScenarioModeLevel;

bool MapLoader::Load(int battleMapId) {
    GeoMan& map = GeoMan::instance();
    map.mapID = battleMapId;
    const auto text =
        ResourceManager::instance().LoadResource<std::string>(Format("Map/{0}.xml", battleMapId));
    // When the file is missing, the mapID has changed already, but the tiles and m_file are still
    // the old ones. A faulty file throws instead of returning false.
    if (!text) {
        engine::LogWarning(Format("no map {0}", battleMapId));
        return false;
    }
    m_file = ReadBattleMap(*text);
    map.SetTiles(m_file.dimension, m_file.cells);

    SceneDataPipe& battle = TheBattle();
    const BattleMap* const row = Rows<BattleMap>()[battleMapId];
    // A battle that was loaded keeps the average it came with, or its enemies could get other
    // levels than before.
    if (row && !battle.isLoadedBattle) battle.deckLevelAvg = GetAdjustedLevelAvg(BoundsOf(*row));

    const bool isOurs = battle.isDefenseDeckMode() || battle.isBattleFieldDefenseMode();
    // The loop works on copies, so m_file keeps the placements as they were read.
    for (MapObjectPlacement object : m_file.mapObjects) {
        object.side = isOurs ? Zorvik::ObjectSide::OWN : Zorvik::ObjectSide::ENEMY;
        map.CreateNewMapObject(object);
    }
    return true;
}

// ---- Levels

MapLoader::LevelBounds MapLoader::BoundsOf(const BattleMap& map) {
    return {map.minLv,  map.maxLv,      map.lvCorrect,  map.minLvH,
            map.maxLvH, map.lvCorrectH, map.lvCorrectC, map.lvClassicMy};
}

std::vector<int> MapLoader::GetDeckLevels() {
    const SceneDataPipe& battle = TheBattle();
    std::vector<int> levels;
    const UserData* user = UserDataSet::instance().GetUserData(UserDataUtil::Side2UId(Zorvik::UnitSide::OWN));
    if (!user) user = &Mine();
    for (const auto& [place, picked] : battle.pickedUnitSrls) {
        // Arena picks hold serials of arena units, which must be translated to those of the heroes
        // first. Picks whose hero isn't found are left out of the average.
        const auto srl = battle.isArenaMode() ? user->userArenaUnits->Srl2UnitSrl(picked.srl) : picked.srl;
        if (const auto& unit = (*user->units)[srl]) levels.push_back(unit->level());
    }
    if (!battle.isSiegeMode())
        for (const int level : EventScenario::instance().GetScriptedDeckLevels()) levels.push_back(level);
    return levels;
}

int MapLoader::GetAdjustedLevelAvg(const LevelBounds& bounds) {
    const SceneDataPipe& battle = TheBattle();
    // Outside scenarios the difficulty counts as Normal, whatever scenarioModeLevel holds.
    const auto mode = battle.isScenarioMode() ? battle.scenarioModeLevel : ScenarioModeLevel::Normal;
    return GetAdjustedLevelAvg(bounds, GetDeckLevels(), mode, battle.isInstanceMode());
}
int MapLoader::GetAdjustedLevelAvg(const LevelBounds& bounds, const std::vector<int>& levels,
                                   ScenarioModeLevel mode, bool isInstance) {
    using namespace ClientConst;
    // Without levels there is no average, and the division below would be by zero. This comes
    // before the Classic case, so even there an empty deck gives 1.
    if (levels.empty()) return 1;
    int min = bounds.minLv, max = bounds.maxLv, correct = bounds.lvCorrect;
    if (mode == ScenarioModeLevel::Hard) {
        // A bound of -1 means that the map sets none for this mode. The normal bound is shifted by
        // a constant then, and the normal correction stays as it is.
        min = bounds.minLvH == -1 ? min + m_scenarioHardModeModifyMinLv : bounds.minLvH;
        max = bounds.maxLvH == -1 ? max + m_scenarioHardModeModifyMaxLv : bounds.maxLvH;
        if (bounds.lvCorrectH != -1) correct = bounds.lvCorrectH;
    }
    // Classic takes its level from the map alone; the deck plays no part.
    if (mode == ScenarioModeLevel::Classic)
        return bounds.lvClassicMy + (bounds.lvCorrectC == -1 ? correct : bounds.lvCorrectC);

    int sum = 0;
    // Weak units are raised to the minimum before the average is taken, so they can't pull it down
    // further. With min 10, correct 2 and levels 8, 20 and 25, the sum is 10 + 20 + 25 = 55, the
    // average 18 and the wanted level 20.
    for (const int level : levels) sum += std::max(level, min);
    const int wanted = std::max(min, sum / static_cast<int>(levels.size()) + correct);
    constexpr int leeway = avrgLevAdjust;  // enemies more than this far above the map's levels aren't easy
                                           // prey
    if (wanted <= max) return wanted;
    // Just above the maximum the level is capped; beyond the leeway it rises again with the deck.
    // With a max of 30 and a leeway of 5, say, 33 gives 30 but 40 gives 35. Instances stay at the
    // maximum.
    return !isInstance && wanted > max + leeway ? wanted - leeway : max;
}

int MapLoader::GetLevelCorrected(int deckLevelAvg, int levelCorrect, int jobType) {
    const SceneDataPipe& battle = TheBattle();
    // The class limit is applied to the average before the corrections, so the result can lie
    // above it. It can also fall below 1, which UnitSpawn guards against.
    const int level = std::min(deckLevelAvg, LevelUtil::GetMaxLevel(jobType));
    const bool isHard = battle.isScenarioHardMode();
    return level + levelCorrect + (isHard ? ClientConst::m_scenarioHardModeModifyLv : 0);
}

// ---- Units

// The hero's orders and group are those of the last battle, or of the last defence that was arranged.
NewUnit NewUnit::Of(const UserUnit& hero) {
    // The position is left blank for the caller to fill in. The serial and name are those by which
    // InstantiateUserUnit finds this same hero again.
    return {.unitId = hero.id,
            .nick = hero.nickName,
            .deployPos = {},
            .aiType = hero.job()->aiType,
            .unitSrl = hero.srl,
            .exp = hero.exp(),
            .jobLevel = hero.jobLevel(),
            .tier = hero.reinforceLevel()};
}

// Makes the hero a double of the other, which wears the same treasures and runes.
static void Double(const UserUnit& hero, UserUnit& copy) {
    constexpr auto ofArena = SpActionBase::Origin::Arena;
    copy.isClone = true;
    hero.DeepCopy(copy, false);
    if (UserData* const owner = hero.owner()) copy.BelongTo(owner->weak_from_this());
    for (const auto& passive : hero.spActions())
        if (passive->origin() == ofArena)
            copy.AddSpAction(passive->id(), passive->rawSpActionValue(), ofArena);
}

// The hero with the unit's serial and name, or else one that is made for this battle. Two units never share a
// hero: they would fall together.
static std::shared_ptr<UserUnit> InstantiateUserUnit(const NewUnit& unit) {
    UserData* user = UserDataSet::instance().GetUserData(UserDataUtil::Side2UId(unit.unitSide));
    if (!user) user = &Mine();
    // In a match its own heroes come first, before the name or the units on the field are looked
    // at.
    if (const BattleMatch* const match = BattleMatch::Current())
        if (auto hero = match->GetHero(unit.unitSide, unit.unitSrl)) return hero;
    const auto& known = (*user->units)[unit.unitSrl];
    const auto fights = [&](const UnitData* other) { return &other->userUnit() == known.get(); };
    // A known hero is used as it is, without the plan's experience, rank or tier. For a double,
    // the serial and name fit the original, but that one is fighting already, so a new hero is
    // made below.
    if (known && known->nickName == unit.nick &&
        std::ranges::none_of(TroopMan::instance().allUnitData(), fights))
        return known;
    const std::uint64_t srl =
        user->AddUnit(unit.unitId, unit.nick, unit.jobLevel, LevelUtil::GetUnitLevel(unit.exp));
    const std::shared_ptr<UserUnit> hero = (*user->units)[srl];
    hero->SetReinforceLevel(unit.tier);
    // The mark is cleared before Double sets it. In the other order the double would pass for an
    // ordinary hero, and RecallDoubles wouldn't recognise it.
    hero->isClone = false;
    hero->SetExp(unit.exp);
    if (unit.doubled) Double(*unit.doubled, *hero);
    return hero;
}

// TroopMan owns the unit from Add on. The reference taken before stays valid, as moving the
// pointer doesn't move the unit.
UnitData& MapLoader::InstantiateNewUnit(const NewUnit& plan) {
    auto made = std::make_unique<UnitData>(InstantiateUserUnit(plan), plan.unitSide, plan.deployPos);
    UnitData& unit = *made;
    if (plan.doubled) unit.nickName += "_clone";  // scripts that call the hero don't mean the double
    unit.bfIndex = plan.bfIndex;
    unit.faceDirection = plan.direction;
    unit.isMapObjectUnit = plan.isMapObjectUnit;
    unit.SetUnitSize(plan.unitSize);
    // These values are written to the hero itself, even to one that the player had before, not
    // just to the unit of this battle.
    UserUnit& hero = unit.userUnit();
    hero.troopsGrade = ToInt(plan.troopsGrade);
    hero.levelCorrect = plan.levelCorrect;
    hero.aiPriorityCorrect = plan.aiPriorityCorrect;
    hero.group = plan.group;
    hero.SetUnitInfo(true);
    hero.aiType = plan.aiType;

    TroopMan::instance().Add(std::move(made));
    unit.isExUnit = plan.unitSize.x > 1 || plan.unitSize.y > 1;
    // A large unit gets one part for each tile it covers, its own included, with offsets around
    // its position. A size of 3 by 2 gives x from -1 to 1 and y from -1 to 0: six parts.
    if (unit.isExUnit)
        for (int x = 0; x < plan.unitSize.x; ++x)
            for (int y = 0; y < plan.unitSize.y; ++y)
                TroopMan::instance().Add(std::make_unique<ExtremeUnitData>(
                    unit, IntVector2(x - plan.unitSize.x / 2, y - plan.unitSize.y / 2)));
    if (plan.hiddenByEvent) unit.SetHiddenByEvent(true);
    if (LoadedSceneCheckUtil::isBattleState())
        unit.drawOffset = static_cast<float>(RandomGenerater::Next(1, 11, false)) * 0.00001f;
    return unit;
}

UnitData& MapLoader::InstantiateArrangedUnit(NewUnit unit) {
    unit.unitSide = Zorvik::UnitSide::OWN;
    unit.hiddenByEvent = false;
    // The rank, tier and experience matter just when a new hero has to be made; a hero that is
    // found keeps its own. The two corrections are written in either case.
    unit.levelCorrect = unit.aiPriorityCorrect = unit.jobLevel = unit.tier = unit.exp = 1;
    return InstantiateNewUnit(unit);
}

UnitData* MapLoader::CreateCloneUnit(const UnitData& unit) {
    const UserUnit& hero = unit.userUnit();
    // Doubles are refused here, so a double can't bring forth another.
    if (!unit.Has(EnumData::spAction::RECALL_CLONE) || hero.isClone) return nullptr;
    return &InstantiateNewUnit({.unitId = hero.id,
                                .nick = hero.nickName,
                                .unitSide = Zorvik::UnitSide::OWN,
                                .deployPos = UnitCommonFunc::SearchEmptyGrid(unit),
                                .direction = unit.faceDirection,
                                .hiddenByEvent = unit.isHiddenByEvent(),
                                .bfIndex = unit.bfIndex,
                                .group = hero.group,
                                .aiType = hero.aiType,
                                .unitSrl = unit.srl(),
                                .exp = hero.exp(),
                                .jobLevel = hero.jobLevel(),
                                .tier = hero.reinforceLevel(),
                                .levelCorrect = hero.levelCorrect,
                                .aiPriorityCorrect = hero.aiPriorityCorrect,
                                .doubled = &hero});
}

namespace {

// The first _Apply creates the double; after a _Revert, the next one registers the same unit again
// instead of making a second. The double isn't among the recorded fields, so on loading m_double
// is null and the double is created anew from its unit.
class DoubleCame final : public BattleRecorder::Action {
public:
    explicit DoubleCame(const UnitData& unit) : m_unitObj(&unit) {}
    RECORD(DoubleCame, 71, m_unitObj)
    bool NeedToRecord() const override { return m_double != nullptr; }
    void _Apply() override {
        if (m_double)
            TroopMan::instance().RegisterUnit(*m_double);
        else
            m_double = MapLoader::instance().CreateCloneUnit(*m_unitObj);
    }
    void _Revert() override {
        if (m_double) TroopMan::instance().UnregisterUnit(*m_double);
    }
    bool _ApplyOnLoading() override {
        _Apply();
        return true;
    }

private:
    BattleRecorder::UnitObject m_unitObj;
    UnitData* m_double = nullptr;
};

}  // namespace

// Matches have no doubles: each player would have them on the own side.
void MapLoader::RecallDoubles() {
    if (TheBattle().isMultiplayMode()) return;
    // This is a copy, as applying the action adds units to TroopMan during the loop. Doubles made
    // here are therefore not visited.
    const TroopMan::Units units = TroopMan::instance().allUnitData();
    for (const UnitData* const unit : units) {
        const auto isItsDouble = [unit](const UnitData* other) {
            return other->userUnit().isClone && other->unitId() == unit->unitId();
        };
        // A unit whose double is there already gets no second one, so calling this again adds
        // nothing. A double counts as its own double here and is passed over, too.
        if (!unit->Has(EnumData::spAction::RECALL_CLONE) || std::ranges::any_of(units, isItsDouble)) continue;
        const auto came = std::make_shared<DoubleCame>(*unit);
        // The action must be applied before it is recorded, because NeedToRecord asks whether a
        // double was made.
        came->_Apply();
        BattleRecorder::Manager::Record(came);
    }
}

UnitData& MapLoader::UnitSpawn(NewUnit unit, SpawnLevel spawn) {
    using enum BattleMode;
    constexpr BattleMode withSoldiers[] = {Siege, Sham,          DefenseDeck,       ThousandBattle,
                                           Raid,  GuildSiegeWar, GuildSiegeWarSham, WorldBoss};
    const SceneDataPipe& battle = TheBattle();
    const UserData* const user =
        UserDataSet::instance().GetUserData(spawn.isOwnNPC ? 0 : UserDataUtil::Side2UId(unit.unitSide));
    // With the serial of the user's own hero of this id, InstantiateUserUnit can find that hero
    // instead of making one.
    if (user) unit.unitSrl = user->units->GetSrlFromID(unit.unitId);

    const Unit* const row = Rows<Unit>()[unit.unitId];
    if (!row) throw std::invalid_argument(Format("there is no unit {0}", unit.unitId));
    // The wish for a soldier counts in the modes of the list alone; elsewhere the unit gets its
    // level like the others.
    const bool isSoldier =
        spawn.isSoldier && std::ranges::find(withSoldiers, battle.battleMode()) != std::end(withSoldiers);
    // The given level is either the level itself or a correction to the deck's average. With an
    // average of 20 within the class limit and no hard mode, -3 gives 17, and -25 gives -5, which
    // is raised to 1.
    const int level = spawn.forceAbsoluteLevel || isSoldier || spawn.isOwnNPC
                          ? spawn.level
                          : std::max(GetLevelCorrected(battle.deckLevelAvg, spawn.level, row->jobType), 1);
    // From here on levelCorrect holds the full level, not the correction. Experience, rank and
    // tier are derived from the same level, so that a newly made hero is consistent.
    unit.levelCorrect = level;
    unit.exp = LevelUtil::GetUnitExpSum(level);
    unit.jobLevel = LevelUtil::GetJobLevelFromUnitLevel(row->jobType, level);
    unit.tier = LevelUtil::GetSoldierReinforce(level, row->jobType);
    return InstantiateNewUnit(unit);
}
