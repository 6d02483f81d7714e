/*
 * Puts units on the battle map for script commands and lets each placement be undone and redone. A
 * command's Place or PlaceAll finds out who belongs on the position, from the script, the player's
 * data, an opponent's data or a data table, and has MapLoader create the unit. Settings that need
 * the living unit follow: AI level and target, extra strength, fixed HP and MP. PlacementCmd keeps
 * the results as batches on two stacks, m_placed and m_takenBack, and undo and redo move a batch
 * between them. A null in a batch stands for a position where nobody was placed, so loops over a
 * batch must skip it.
 */
#include "script/commands/placements.h"

#include "battle/field/geo_man.h"
#include "battle/field/map_loader.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/localized_text.h"
#include "data/level_util.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/map_objects.h"
#include "data/tables/raids.h"
#include "data/tables/soldiers.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "data/tables/world_boss.h"
#include "data/town_util.h"
#include "modes/raids/raid_battle.h"
#include "modes/raids/raid_manager.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "modes/world_boss/world_boss_battle.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "player/contests/opponent_user_data.h"
#include "player/contests/user_arenas.h"
#include "player/land/tech_effect_judgment.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/missions/user_raids.h"
#include "player/my_user_data.h"
#include "player/units/npc_data.h"
#include "player/units/user_soldiers.h"
#include "player/units/user_units.h"
#include "player/user_data_util.h"
#include "player/user_info.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/brawl/brawl_tags.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "script/commands/ongoing.h"
#include "script/event_scenario.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;
using Zorvik::TroopsGrade;
using Zorvik::UnitSide;

static const EventScenario::MapVariable& Leaders() { return EventScenario::instance().mapVariable; }
// The match is by unit id alone. A caller that has no leader to name can pass 0, as PlaceInCamp
// does, and a hero with any other id is then Common.
static TroopsGrade GradeOf(int unitId, int leaderId) {
    return unitId == leaderId ? TroopsGrade::Leader : TroopsGrade::Common;
}

// ---- PlacementCmd

engine::Routine PlacementCmd::Run() {
    Do();
    for (UnitData* const unit : m_placed.empty() ? std::vector<UnitData*>() : m_placed.back())
        if (unit) EnterTurn(*unit);
    // A row of commands with the same id is run without a pause, so that their units appear
    // together. Of three equal commands in a row, the first two return here, and the third waits a
    // frame and recalls the doubles for all of them.
    const EventCmdBase* const next = Seek(1);
    if (next && next->id() == id()) co_return;
    co_await engine::NextFrame();
    // Asked after the wait and not before it, since the scene may have changed while the routine
    // was suspended.
    if (LoadedSceneCheckUtil::isBattleState()) MapLoader::instance().RecallDoubles();
}
// A unit that an undo has removed is put back itself, not made anew, so that the record's later changes find
// it.
void PlacementCmd::_Apply() {
    // Anything in m_takenBack means that this is a redo. PlaceAll is then not called, so lookups
    // that might now give another answer are not repeated.
    if (m_takenBack.empty()) {
        m_placed.push_back(PlaceAll());
    } else {
        for (UnitData* const unit : m_takenBack.back())
            if (unit) TroopMan::instance().RegisterUnit(*unit);
        m_placed.push_back(std::move(m_takenBack.back()));
        m_takenBack.pop_back();
    }
    for (UnitData* const unit : m_placed.back())
        if (unit) EnterTurn(*unit);
}
void PlacementCmd::_Revert() {
    if (m_placed.empty()) return;
    // Units leave in the opposite order to the one in which they were registered.
    for (UnitData* const unit : m_placed.back() | std::views::reverse)
        if (unit) TroopMan::instance().UnregisterUnit(*unit);
    // The batch keeps its plain pointers for a later redo, so the units have to outlive their
    // unregistering. Nulls move along with it, and the batch keeps its shape.
    m_takenBack.push_back(std::move(m_placed.back()));
    m_placed.pop_back();
}

// ---- Units of the player

// Research lets the player's units fight with more sense when they are left to the computer.
static void LeadWithSense(UnitData& unit) {
    constexpr int eliteCommand = 2500001;
    // A negative result from Best is raised to 0, so aiLevel never drops below 0 here.
    unit.aiOrders.aiLevel = std::max(0, TechEffectJudgment::Best(Mine().info->uid, {eliteCommand}));
}

// Gives null both when nobody was picked for bfIndex and when the picked serial number finds no
// unit. Callers treat the two alike and leave the position empty.
static UserUnit* PickedHero(int bfIndex) {
    const auto* const picked = TheBattle().pickedUnitSrls.Find(bfIndex);
    return picked ? TheBattle().GetUserUnit(picked->srl) : nullptr;
}
static NewUnit FromHero(const UserUnit& hero, int leaderId, IntVector2 deployPos) {
    NewUnit unit = NewUnit::Of(hero);
    unit.deployPos = deployPos;
    unit.troopsGrade = GradeOf(hero.id, leaderId);
    return unit;
}

// Places a hero of a match. The same player begins on the left on every device, and the other one on the
// right.
static UnitData* PlaceInCamp(EnumData::CampLocation camp, int formationIndex, const NewUnit& place) {
    // The camp decides which hero is fetched, while SideOf decides whether he is friend or enemy
    // on this device. The two must not be mixed up: a hero of the left camp can be an enemy here.
    BattlePlayManager& match = BattlePlayManager::instance();
    const auto hero = match.GetHeroAt(camp, formationIndex);
    if (!hero) return nullptr;
    NewUnit unit = FromHero(*hero, 0, place.deployPos);
    unit.unitSide = match.SideOf(camp);
    unit.direction = place.direction;
    unit.hiddenByEvent = place.hiddenByEvent;
    unit.bfIndex = place.bfIndex;
    // scripts name no aiType on the left
    if (camp == EnumData::CampLocation::Right) unit.aiType = place.aiType;
    UnitData& placed = MapLoader::instance().InstantiateNewUnit(unit);
    // Depends on the side and not on the camp, so the player's research helps his own heroes in
    // whichever camp he plays.
    if (unit.unitSide == UnitSide::OWN) LeadWithSense(placed);
    if (TheBattle().isCompetitionBrawlMode()) BrawlTags::Prepare(placed);
    return &placed;
}

// The hero who belongs on the place; in the annihilation war the formation decides that.
static const UserUnit* HeroOf(const EventCmd0x4B& place) {
    // With null here FindDeployed finds nobody, so in a match _Apply takes the path that places a
    // unit and never the one that moves a unit already deployed.
    if (TheBattle().isMultiplayMode()) return nullptr;
    if (!TheBattle().isAnnihilationWarMode()) return PickedHero(place.bfIndex);
    const MyUserData& mine = Mine();
    const int unitId = AnnihilationWarManager::GetUnitIdAt(mine, place.formationIndex);
    return mine.units->GetUserUnitFromID(unitId).get();
}
// Looks for the hero by id, nickname and side together. A unit of the same id on another side is
// therefore not taken for the player's hero.
UnitData* EventCmd0x4B::FindDeployed() const {
    const UserUnit* const hero = HeroOf(*this);
    return hero ? TroopMan::instance().GetUnitID2Unit(hero->id, hero->nickName, UnitSide::OWN) : nullptr;
}
UnitData* EventCmd0x4B::Place() {
    if (TheBattle().isMultiplayMode())
        return PlaceInCamp(
            EnumData::CampLocation::Left, formationIndex,
            {.deployPos = position, .direction = direction, .hiddenByEvent = hide, .bfIndex = bfIndex});
    const UserUnit* const hero = HeroOf(*this);
    if (!hero) return nullptr;
    NewUnit unit = FromHero(*hero, Leaders().nOwnLeaderID, position);
    unit.unitSide = UnitSide::OWN;
    unit.direction = direction;
    unit.hiddenByEvent = hide;
    unit.bfIndex = bfIndex;
    UnitData& placed = MapLoader::instance().InstantiateNewUnit(unit);
    LeadWithSense(placed);
    GeoMan::instance().CaptureMapObjects(position, UnitSide::OWN);
    return &placed;
}
// A hero who already stands on the map is moved instead of being placed a second time. Each run
// notes exactly one entry in m_before, either the old state or nullopt, and _Revert reads from
// that entry which of the two paths to undo.
void EventCmd0x4B::_Apply() {
    UnitData* const unit = FindDeployed();
    if (!unit) {
        m_before.Note(std::nullopt);
        return PlacementCmd::_Apply();
    }
    // Copied before SetGridPos changes it; both the undo entry and the capture below need the old
    // position.
    const IntVector2 from = unit->gridPos();
    m_before.Note(Before{unit, from, unit->isHiddenByEvent(), unit->faceDirection});
    unit->SetGridPos(position);
    unit->SetHiddenByEvent(hide);
    unit->Turn(direction);
    GeoMan::instance().CaptureMapObjects(from, UnitSide::OWN);
}
void EventCmd0x4B::_Revert() {
    const std::optional<Before> before = m_before.Take();
    // An empty entry says that the unit was placed by the base class, which then also takes it off
    // the map. Otherwise the unit stays on the map and gets back its position, visibility and
    // direction.
    if (!before) return PlacementCmd::_Revert();
    before->unit->SetGridPos(before->gridPos);
    before->unit->SetHiddenByEvent(before->isHidden);
    before->unit->Turn(before->direction);
}

UnitData* EventCmd621::Place() {
    // The AI type is not in the script but in the job, reached by way of unit, job type and job
    // level. A missing row for the unit, its job type or its job means that nobody is placed.
    const Unit* const row = Rows<Unit>()[unitInfo.unitID];
    const JobType* const jobType = row ? Rows<JobType>()[row->jobType] : nullptr;
    if (!jobType) return nullptr;
    // grade serves as the unit's level: it picks the job here and is handed to UnitSpawn as the
    // level below.
    const int jobLevel = LevelUtil::GetJobLevelFromUnitLevel(row->jobType, grade);
    const Job* const job = Rows<Job>()[jobType->job[static_cast<std::size_t>(jobLevel)]];
    if (!job) return nullptr;
    UnitData& placed =
        MapLoader::instance().UnitSpawn({.unitId = unitInfo.unitID,
                                         .nick = unitInfo.nickName,
                                         .unitSide = UnitSide::OWN,
                                         .deployPos = position,
                                         .direction = direction,
                                         .hiddenByEvent = hide,
                                         .troopsGrade = GradeOf(unitInfo.unitID, Leaders().nOwnLeaderID),
                                         .aiType = job->aiType},
                                        {.level = grade, .isOwnNPC = true});
    LeadWithSense(placed);
    GeoMan::instance().CaptureMapObjects(position, UnitSide::OWN);
    return &placed;
}

// ---- Units that the computer leads

UnitData* EventCmd0x46::Place() {
    // An id of -1 marks a position that the script leaves empty.
    if (unitInfo.unitID == -1) return nullptr;
    UnitData& placed = MapLoader::instance().UnitSpawn({.unitId = unitInfo.unitID,
                                                        .nick = unitInfo.nickName,
                                                        .unitSide = UnitSide::ALLY,
                                                        .deployPos = position,
                                                        .direction = direction,
                                                        .hiddenByEvent = hide,
                                                        .bfIndex = bfIndex,
                                                        .aiType = aiType},
                                                       {.level = levelPlus});
    // The orders belong to the living unit, so the target can be set only after the spawn. It
    // pairs a unit with a position, both as the script gives them.
    placed.aiOrders.target = {aiTargetUnitInfo, aiTargetPos};
    GeoMan::instance().CaptureMapObjects(position, UnitSide::ALLY);
    return &placed;
}

UnitData* EventCmd0x47::Place() {
    if (unitInfo.unitID == -1) return nullptr;
    // The copy goes to the soldier lookup and to the spawn, while the leader checks further down
    // compare the script's own unitID. Keep the two apart when changing either.
    UnitInfo placedInfo = unitInfo;
    const auto soldier = Util::GetSoldierInfo(placedInfo.unitID, placedInfo.nickName, deckID);
    // A soldier found in the deck brings his own level, and otherwise the script's levelPlus
    // counts.
    MapLoader::SpawnLevel level{.level = soldier ? soldier->soldierLevel : levelPlus,
                                .isSoldier = soldier != nullptr};
    const bool isBossBattle = TheBattle().isRaidMode() || TheBattle().isWorldBossMode();
    // In a raid or world boss battle the map's level replaces the one chosen above. A soldier of
    // level 30 on a map with minLv 50 is spawned with 50. Without a map row the earlier level
    // stands.
    if (const BattleMap* const map = Rows<BattleMap>()[TheBattle().battlemapID]; map && isBossBattle)
        level = {.level = map->minLv, .isSoldier = true};
    UnitData& placed =
        MapLoader::instance().UnitSpawn({.unitId = placedInfo.unitID,
                                         .nick = placedInfo.nickName,
                                         .unitSide = relief ? UnitSide::ENEMYALLY : UnitSide::ENEMY,
                                         .deployPos = position,
                                         .direction = direction,
                                         .hiddenByEvent = hide,
                                         .troopsGrade = GradeOf(unitInfo.unitID, Leaders().nEnemyLeaderID),
                                         .bfIndex = bfIndex,
                                         .aiType = aiType},
                                        level);
    placed.aiOrders.target = {aiTargetUnit, aiTargetPos};
    // The script's unit must be the enemy leader and the spawned unit must be the boss of this
    // battle. Other enemies in a world boss battle keep the HP and MP that their level gives them.
    const bool isWorldBoss = TheBattle().isWorldBossMode() && unitInfo.unitID == Leaders().nEnemyLeaderID &&
                             placed.unitId() == TheBattle().worldBossInfo.BossUnitId;
    if (const Unit* const row = Rows<Unit>()[placed.unitId()]; row && isWorldBoss) {
        placed.userUnit().SetFixedMaxHpMp(row->hp, row->mp, row->hp, row->mp);
        placed.userUnit().SetStat(true);
    }
    return &placed;
}

UnitData* EventCmd620::Place() {
    // The order of the checks decides where the opponent comes from: arena line-up, match,
    // annihilation formation, then the defenders of a town. In a mode that fits none of them the
    // position stays empty.
    const BattleMode mode = TheBattle().battleMode();
    if (mode == BattleMode::Arena) return PlaceOpponentOfArena();
    if (TheBattle().isMultiplayMode())
        return PlaceInCamp(EnumData::CampLocation::Right, formationIndex,
                           {.deployPos = position,
                            .direction = direction,
                            .hiddenByEvent = hide,
                            .bfIndex = bfIndex,
                            .aiType = aiType});
    const UserData& opponent = OpponentUserData::instance();
    if (mode == BattleMode::AnnihilationWar)
        return PlaceHero(opponent, AnnihilationWarManager::GetUnitIdAt(opponent, formationIndex));
    const bool isTown = mode == BattleMode::Siege || mode == BattleMode::Sham;
    if (!isTown || !TheBattle().opponentTown) return nullptr;
    UnitData* placed = nullptr;
    // The town's defenders are searched for those whose BFIndex is this command's position. If a
    // defender's hero cannot be found, PlaceHero gives null and an earlier result is kept.
    for (const auto& defender : opponent.defenseDecks->GetUnitsIn(TheBattle().opponentTown->id))
        if (defender->BFIndex == bfIndex)
            if (UnitData* const unit = PlaceHero(opponent, defender->unitID)) placed = unit;
    return placed;
}
// The arena's line-up says which opponent stands on the place.
UnitData* EventCmd620::PlaceOpponentOfArena() const {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    const ArenaNPCFormation* const formation = level ? level->GetNpcFormationPd() : nullptr;
    const NPCData* const enemy = EnemyData::instance();
    // npcSetting and npcGroup run side by side: entry i of the first gives the tile, entry i of
    // the second the unit. With tiles 4, 7, 2 and bfIndex 7 the match is i = 1, so npcGroup[1] is
    // placed. The size check covers a group that is shorter than the formation.
    for (int i = 0; formation && enemy && i < formation->npcSetting.size(); ++i) {
        const ArenaNPCSetting* const setting = Rows<ArenaNPCSetting>()[formation->npcSetting[i]];
        if (!setting || setting->tileIndex != bfIndex || i >= static_cast<int>(level->npcGroup.size()))
            continue;
        const int unitId = level->npcGroup[static_cast<std::size_t>(i)].unitId;
        // A unit that already stands on the enemy side is passed over, and the search goes on to a
        // later entry with the same tile.
        if (!TroopMan::instance().GetUnitID2Unit(unitId, "", UnitSide::ENEMY))
            return PlaceHero(*enemy, unitId);
    }
    return nullptr;
}
UnitData* EventCmd620::PlaceHero(const UserData& opponent, int unitId) const {
    const auto& hero = opponent.units->GetUserUnitFromID(unitId);
    if (!hero) return nullptr;
    NewUnit unit = FromHero(*hero, Leaders().nEnemyLeaderID, position);
    unit.direction = direction;
    unit.hiddenByEvent = hide;
    unit.bfIndex = bfIndex;
    unit.aiType = aiType;
    UnitData& placed = MapLoader::instance().InstantiateNewUnit(unit);
    placed.aiOrders.target = {aiTargetUnitInfo, aiTargetPos};
    return &placed;
}

// One command fills a whole area, so this overrides PlaceAll and returns one batch, which is
// undone as a whole. Outside the battle field mode, or without a defense group for the area, the
// batch is empty.
std::vector<UnitData*> EventCmd631::PlaceAll() {
    std::vector<UnitData*> placed;
    const UserData& opponent = OpponentUserData::instance();
    const auto& group = opponent.battleFieldDefenseGroups->GetDefenseGroupForArea(ActingFieldId(), bfGroup);
    if (!TheBattle().isBattleFieldMode() || !group) return placed;
    // unitId has two meanings. In a soldier area it is the id of a deck, which can yield several
    // soldiers; elsewhere it is a hero, and pos is his place within rect.
    for (const BattleFieldDefenseUnit& defender : group->Units)
        if (group->isSoldierArea())
            std::ranges::copy(PlaceSoldiers(opponent, defender.unitId, UnitSide::ENEMY),
                              std::back_inserter(placed));
        else
            placed.push_back(PlaceHero(opponent, defender.unitId, defender.pos));
    return placed;
}
UnitData* EventCmd631::PlaceHero(const UserData& opponent, int unitId, int place) const {
    const auto& hero = opponent.units->GetUserUnitFromID(unitId);
    // Besides a missing hero this rules out a width of 0, by which the position below would
    // otherwise be divided.
    if (!hero || rect.width <= 0) return nullptr;
    // Places are counted row by row from the corner of rect. With the corner at (10, 5) and a
    // width of 4, place 6 is column 2 of row 1, so the hero stands at (12, 6).
    NewUnit unit =
        FromHero(*hero, Leaders().nEnemyLeaderID, {rect.x + place % rect.width, rect.y + place / rect.width});
    unit.direction = direction;
    unit.hiddenByEvent = true;
    unit.bfIndex = place;
    unit.group = bfGroup;
    unit.aiType = aiType;
    UnitData& placed = MapLoader::instance().InstantiateNewUnit(unit);
    placed.aiOrders.target = {aiTargetUnit, aiTargetPos};
    return &placed;
}
std::vector<UnitData*> EventCmd631::PlaceSoldiers(const UserData& owner, int deckId, UnitSide side) const {
    // Offsets from the corner of rect, in the order of the deck's soldiers. With the corner at
    // (10, 5) they stand at (10, 4), (11, 5), (9, 5) and (10, 6). The index is also cast to the
    // direction they face, so reordering the offsets changes where each soldier looks.
    constexpr std::array<IntVector2, ClientConst::BattleFieldMaxSoldierCount> sides{
        {{0, -1}, {1, 0}, {-1, 0}, {0, 1}}};
    std::vector<UnitData*> placed;
    const auto& deck = (*owner.soldierDecks)[deckId];
    for (std::size_t i = 0; deck && i < sides.size(); ++i) {
        const auto& soldier = owner.soldiers->GetUserSoldier(deck->soldierIds[i]);
        const Soldier* const row = Rows<Soldier>()[deck->soldierIds[i]];
        const Unit* const kind = row ? Rows<Unit>()[row->unitId] : nullptr;
        // The first gap ends the deck. If the second soldier is missing, the third and fourth are
        // not placed either, even if they exist.
        if (!soldier || !kind) break;
        UnitData& unit = MapLoader::instance().UnitSpawn(
            {.unitId = kind->id,
             .nick = LocalizedText("{0}({1})", kind->name, LocalizedText("유저 편성 용병").Build()).Build(),
             .unitSide = side,
             .deployPos = {rect.x + sides[i].x, rect.y + sides[i].y},
             .direction = Zorvik::UnitDirection{static_cast<int>(i)},
             .hiddenByEvent = side == UnitSide::ENEMY,
             .group = bfGroup,
             .aiType = aiType},
            {.level = soldier->soldierLevel});
        unit.aiOrders.target = {aiTargetUnit, aiTargetPos};
        placed.push_back(&unit);
    }
    return placed;
}

UnitData* EventCmd623::Place() {
    const int townId = ActingTownId();
    const Town* const place = Rows<Town>()[townId];
    if (!place || place->type != 0) return nullptr;
    const MyUserData& mine = Mine();
    const auto& known = (*mine.towns)[townId];
    // In a sham battle a town of the player's counts as the opponent's, so its towers come from
    // opponentTown and stand on the enemy side.
    const bool isOwn = known && known->IsOwnTerritory() && !TheBattle().isShamMode();
    const auto& town = isOwn ? known : TheBattle().opponentTown;
    if (!town) return nullptr;
    // The towers depend on two values: the town's present durability must equal castleLv, and its
    // grade from the table must equal castleGrade. No matching row means no tower.
    const auto row = std::ranges::find_if(Rows<Tower>(), [&](const Tower& towers) {
        return towers.castleLv == town->durability && towers.castleGrade == place->grade;
    });
    // The test against end() has to come first, because the size check already reads from the row.
    if (row == Rows<Tower>().end() || slotIdx < 0 || slotIdx >= std::ssize(row->tower)) return nullptr;
    const UserInfo& owner = isOwn ? *mine.info : *OpponentUserData::instance().info;
    constexpr int shootsAtWhoeverComes = 9500003;
    // The nickname ends in slotIdx, which keeps towers apart that share a unit id. The level is
    // worked out from the town and its owner's level, so an enemy tower follows the opponent and
    // not the player.
    return &MapLoader::instance().UnitSpawn(
        {.unitId = row->tower[slotIdx],
         .nick = LocalizedText("{0}{1}", LocalizedText("방어 시설").Build(), slotIdx).Build(),
         .unitSide = isOwn ? UnitSide::OWN : UnitSide::ENEMY,
         .deployPos = position,
         .aiType = shootsAtWhoeverComes},
        {.level = Util::CalculateTowerLevel(town->uid, owner.level()), .isSoldier = true});
}

// The percentages are taken from the basic stats but added to the trained ones. With a basic str
// of 80 and addStrPct 25, trained str grows by 80 * 25 / 100 = 20. The sum starts from what the
// unit already has, so call this once per spawned unit; addPct, by contrast, is simply replaced.
void StatBonus::Strengthen(UserUnit& unit) const {
    const GeneralStat basic = unit.basicStat();
    GeneralStat trained = unit.trainStatByLevelMode();
    trained.str += basic.str * addStrPct / 100;
    trained.cha += basic.cha * addChaPct / 100;
    trained.wis += basic.wis * addWisPct / 100;
    trained.dex += basic.dex * addDexPct / 100;
    trained.luck += basic.luck * addLuckPct / 100;
    unit.SetTrainStatByLevelMode(trained);
    unit.addPct = {addAtkPct, addDefPct, addIntePct, addAgiPct, addMorPct, addHpPct, addMpPct};
}

// A script has a BattleBossSet for each difficulty; only the chosen one places its boss.
UnitData* EventCmd633::Place() {
    const RaidSelectInfo& chosen = TheBattle().raidSelectInfo;
    const Raid* const raid =
        PermanentDataUtil::GetRaidData(ToInt(raidType), ToInt(raidUseType), ToInt(raidDifficulty));
    // The three keys must all match the raid that the player chose; the other sets in the script
    // return null and leave no boss behind.
    if (!TheBattle().isRaidMode() || !raid || chosen.RaidType != raid->raidType ||
        chosen.UseType != raid->useType || chosen.Difficulty != raid->difficulty)
        return nullptr;
    // The player's own record of this raid supplies the HP and MP below, so without one there is
    // no boss.
    const auto info = RaidManager::FindMyRaidInfo(raid->raidType, raid->useType, raid->difficulty);
    if (!info || !Rows<Unit>()[raid->unitId]) return nullptr;
    UnitData& boss = MapLoader::instance().UnitSpawn(
        {.unitId = raid->unitId,
         .nick = nick,
         .unitSide = UnitSide::ENEMY,
         .deployPos = position,
         .direction = direction,
         .hiddenByEvent = hide,
         .troopsGrade = GradeOf(raid->unitId, Leaders().nEnemyLeaderID),
         .aiType = aiType,
         .levelCorrect = raid->uiLv},
        {.level = raid->unitLv, .isSoldier = true, .forceAbsoluteLevel = true});
    boss.aiOrders.target = {aiTargetUnitInfo, aiTargetPos};
    using enum EnumData::UnitResType;
    Strengthen(boss.userUnit());
    // Maximum and starting values are read separately, so a boss whose starting HP is lower than
    // its maximum enters the battle already wounded.
    boss.userUnit().SetFixedMaxHpMp(info->GetMaxRes(HP), info->GetMaxRes(MP), info->GetBattleStartRes(HP),
                                    info->GetBattleStartRes(MP));
    boss.userUnit().SetStat(true);
    // Comes last, when the boss has its strength, HP and MP.
    RaidBattleController::instance().Initialize(boss, *info);
    return &boss;
}

UnitData* ThousandSlotCmd::PlaceEnemy(int unitId, TroopsGrade grade) const {
    const Unit* const row = Rows<Unit>()[unitId];
    const ThousandBattle* const stage = RideOfThousand().currentStage();
    // Without a current stage or its map the base level is 0, and correctedLevel alone counts.
    // With minLv 40 and correctedLevel 3 the enemy gets level 43, without a map level 3.
    const BattleMap* const map = stage ? Rows<BattleMap>()[stage->battleMap] : nullptr;
    if (!row) return nullptr;
    // bfIndex is appended to the name, so that several enemies of one kind have different
    // nicknames, such as the same name ending in 1 and in 2.
    UnitData& placed = MapLoader::instance().UnitSpawn(
        {.unitId = unitId,
         .nick = std::string(row->name) + std::to_string(bfIndex),
         .unitSide = UnitSide::ENEMY,
         .deployPos = position,
         .direction = direction,
         .hiddenByEvent = hide,
         .troopsGrade = grade,
         .bfIndex = bfIndex,
         .aiType = aiType},
        {.level = (map ? map->minLv : 0) + correctedLevel, .isSoldier = true});
    placed.aiOrders.target = {aiTargetUnitInfo, aiTargetPos};
    Strengthen(placed.userUnit());
    placed.userUnit().SetStat(true);
    return &placed;
}

static bool IsTreasureFor(UserUnit::EquipSlot slot, int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    // Item slots are numbered from WEAPON while EquipSlot has its own numbering, so the slot is
    // shifted before the two are compared. An unknown item fits no slot, and that slot is left as
    // it was.
    return item && item->slot == ToInt(slot) + ToInt(EnumData::ItemSlotType::WEAPON);
}
// Bosses and elites fight with the passives and treasures that the server has given them.
UnitData* EventCmd628::Place() {
    const ThousandBattleInfo::UnitInfo& enemies = RideOfThousand().currentInfo.unitInfo;
    const auto& units = isElite ? enemies.elites : enemies.bosses;
    // The server's list may be shorter than the slots in the script; a slot beyond its end stays
    // empty.
    if (slotIndex < 0 || slotIndex >= std::ssize(units)) return nullptr;
    const ThousandBattleInfo::UnitInfoBase& boss = units[static_cast<std::size_t>(slotIndex)];
    UnitData* const placed = PlaceEnemy(boss.GetUnitId(false), isElite ? TroopsGrade::ThousandBattle_Elite
                                                                       : TroopsGrade::ThousandBattle_Boss);
    if (!placed) return nullptr;
    UserUnit& hero = placed->userUnit();
    for (const int id : boss.passives)
        if (const ThousandPassive* const passive = Rows<ThousandPassive>()[id])
            hero.AddSpAction(passive->PassiveId, passive->value, SpActionBase::Origin::ThousandBattleBoss);
    for (const auto& [slot, itemId, hasLevels] :
         {std::tuple(UserUnit::EquipSlot::WeaponTreasure, boss.weaponTreasureId, true),
          {UserUnit::EquipSlot::ArmorTreasure, boss.armorTreasureId, true},
          {UserUnit::EquipSlot::KitTreasure, boss.kitTreasureId, false}}) {
        // Weapon and armor treasures grow with the boss's level, which is why the unit must exist
        // first. The kit treasure stays at level 1.
        const int level = hasLevels ? UserDataUtil::GetItemLvByUnitLv(hero.level(), itemId) : 1;
        if (IsTreasureFor(slot, itemId))
            hero.SetEquippedTreasure(
                slot, UserDataUtil::MakeNewEquipable(*EnemyData::instance()->items, itemId, level));
    }
    // PlaceEnemy has already called this, but before the passives and treasures were added, so it
    // is needed again to take them in.
    hero.SetStat(true);
    return placed;
}
// Common soldiers need nothing beyond PlaceEnemy, which already strengthens them and sets their
// stats.
UnitData* EventCmd629::Place() {
    const auto& soldiers = RideOfThousand().currentInfo.unitInfo.soldiers;
    if (slotIndex < 0 || slotIndex >= std::ssize(soldiers)) return nullptr;
    return PlaceEnemy(soldiers[static_cast<std::size_t>(slotIndex)].unitId,
                      TroopsGrade::ThousandBattle_Soldier);
}

UnitData* EventCmd641::Place() {
    const WorldBossInfo& chosen = TheBattle().worldBossInfo;
    const WorldBoss* const boss = Rows<WorldBoss>()[chosen.WorldBossId];
    const Unit* const unit = boss ? Rows<Unit>()[boss->bossUnitID] : nullptr;
    const BattleMap* const map = Rows<BattleMap>()[TheBattle().battlemapID];
    if (!TheBattle().isWorldBossMode() || !unit || !map) return nullptr;
    UnitData& placed =
        MapLoader::instance().UnitSpawn({.unitId = unit->id,
                                         .nick = nick,
                                         .unitSide = UnitSide::ENEMY,
                                         .deployPos = pos,
                                         .direction = direct,
                                         .hiddenByEvent = hide,
                                         .troopsGrade = GradeOf(unit->id, Leaders().nEnemyLeaderID),
                                         .aiType = aiType,
                                         .levelCorrect = map->minLv},
                                        {.level = map->minLv, .isSoldier = true, .forceAbsoluteLevel = true});
    placed.aiOrders.target = {aiTargetUnitInfo, aiTargetPos};
    UserUnit& record = placed.userUnit();
    Strengthen(record);
    // The table's HP and MP serve as both maximum and starting value, so unlike the raid boss this
    // one begins at full strength.
    record.SetFixedMaxHpMp(unit->hp, unit->mp, unit->hp, unit->mp);
    // Fixed and random passives go through the same step, and an id without a row in the table is
    // skipped. Both lists are given before SetStat is called.
    const auto give = [&](int id) {
        if (const WorldBossPassive* const passive = Rows<WorldBossPassive>()[id])
            record.AddSpAction(passive->passiveId, passive->value, SpActionBase::Origin::Event);
    };
    std::ranges::for_each(boss->fixedBossPassive, give);
    std::ranges::for_each(chosen.randomPassives, give);
    record.SetStat(true);
    const WorldBossPhaseInfo* const mine = BossTrial().curPhaseInfo();
    // Without a current phase the controller starts from a maximum damage of 0.
    WorldBossBattleController::instance().Initialize(placed, *boss, mine ? mine->maxDamage : 0);
    return &placed;
}
