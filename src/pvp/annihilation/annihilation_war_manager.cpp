/*
 * Keeps what the server has told about the war, and carries decks from the player data into the
 * battle. ReadWarInfo and ReadOpponents fill the shared state; while an enemy is read, his heroes
 * are built only to sum up their combat power. The deck code rests on one pairing: slot i of a
 * unit group stands on cell formationIdx[i] of the formation. LineOf turns such a cell into a
 * front, middle or rear line, which helps to decide the passives of a hero. Passives for both
 * sides need the opponent's data to be in OpponentUserData already.
 */
#include "pvp/annihilation/annihilation_war_manager.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/texts/format.h"
#include "data/kinds.h"
#include "data/tables/battle_formations.h"
#include "data/war_score.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/contests/opponent_user_data.h"
#include "player/contests/user_battle_formations.h"
#include "player/contests/user_pvp_stats.h"
#include "player/my_user_data.h"
#include "player/units/sp_action_base.h"
#include "player/units/user_units.h"

using EnumData::BattleFormationEffectType;
using EnumData::BattleFormationTarget;
using EnumData::PvpPositionType;

// ---- The enemies

// Reads an enemy's heroes, with the treasures and runes in the same message. Heroes and rune pages get
// serials of their own, since those of computer players may have none.
static std::shared_ptr<UserData> HeroesOf(const JsonObject& enemy) {
    json::object records;
    for (const char* const kind : {"items", "treasureEnhances", "runeSlots", "units"})
        records[kind] = {{"upserted", enemy.Array(kind)}};
    for (const char* const kind : {"runeSlots", "units"}) {
        // The count starts again for each kind, so three heroes get 1, 2 and 3, and the first rune
        // page gets 1 as well.
        std::uint64_t srl = 0;
        for (json::value& row : records[kind].at("upserted").as_array())
            if (row.is_object()) row.get_object()["srl"] = ++srl;
    }
    const auto player = std::make_shared<UserData>(false);
    player->Deserialize(records);
    return player;
}
// Expects a fresh enemy, since heroes are appended to unitList and combatPower is added up without
// a reset.
void AnnihilationWarEnemy::Read(const JsonObject& json) {
    json.Read("id", userId);
    json.Read("rank", rank);
    // The message counts places from 0: a 0 becomes 1, and a missing value becomes -1 + 1 = 0,
    // which stands for no place.
    anniPrevRank = json.Get("prevRank", -1) + 1;
    json.Read("tier", tier);
    json.Read("point", point);
    json.Read("mmr", mmr);
    json.Read("nation_name", nationName);
    json.Read("formation_name", formationName);
    json.Read("isNPC", isNpc);
    const auto player = HeroesOf(json);
    for (const json::value& row : json.Array("unit_list")) {
        const auto& entry = unitList.emplace_back(std::make_shared<UserUnitGroup::UnitInfo>());
        entry->Read(JsonObject(row));
        const auto& hero = player->units->GetUserUnitFromID(entry->unitId);
        // The entry stays in the list even without a hero, so that later heroes keep their slots;
        // it just adds no combat power.
        if (!hero) continue;
        entry->EquipOn(*hero);
        combatPower += hero->combatPower();
    }
}

// Passes on the enemy's lead in points, negative if he is behind, and the player's streak. Against
// 1,200 points, a player with 1,050 and three wins in a row gives 150 and 3; one without a
// standing gives 200 and 0.
int AnnihilationWarEnemy::winningScore() const {
    const UserPvpInfo* const mine = Mine().pvpStats->getLatest();
    constexpr int atFirst = 1000;  // points of a player who hasn't fought yet
    return WarScore::OfVictory(isNpc, point - (mine ? mine->point : atFirst), mine ? mine->streakWinCnt : 0)
        .sum();
}
// Compares ratings, not points. If the player has 1,500, enemies from 1,481 to 1,519 are Normal,
// 1,520 is Hard and 1,480 is Easy.
AnnihilationWarEnemy::DifficultyType AnnihilationWarEnemy::difficulty() const {
    constexpr int equal = 20;
    const int ahead = mmr - WarOfAnnihilation().mmr;
    return std::abs(ahead) < equal ? DifficultyType::Normal
           : ahead > 0             ? DifficultyType::Hard
                                   : DifficultyType::Easy;
}

// ---- Replies of the server

void AnnihilationWarManager::ReadWarInfo(const Reply& reply) {
    const JsonObject body = reply.body();
    body.Read("warOfWeek", selectedAnnihilationWarId);
    body.Read("endTime", warEndTime);
    body.Read("refreshGold", matchInfo.refreshGold);
    body.Read("ticketFee", matchInfo.ticketFee);
    // The cooldown comes in minutes: 30 becomes 1,800,000 ms.
    matchInfo.ticketCooltimeMs = body.Get("ticketCooltime", std::uint64_t{0}) * 60'000;
}
void AnnihilationWarManager::ReadOpponents(const Reply& reply) {
    const JsonObject body = reply.body();
    mmr = body.Get("mmr", 0);
    body.Read("selectedWarId", selectedAnnihilationWarId);
    // A reply without opponents still updates the rating, but leaves the old enemies in place.
    if (!body.Find("opponents")) return;
    matchInfo.enemies.clear();
    for (const json::value& row : body.Array("opponents"))
        matchInfo.enemies.emplace_back().Read(JsonObject(row));
    // False sorts before true and the points are negated, so players with 900 and 1,200 and a
    // computer opponent with 1,500 end up as 1,200, 900, 1,500. Ties keep the order of the reply.
    std::ranges::stable_sort(matchInfo.enemies, {}, [](const AnnihilationWarEnemy& enemy) {
        return std::pair(enemy.isNpc, -enemy.point);
    });
}

TimeSpan AnnihilationWarManager::SeasonRemainingTime() const { return warEndTime - ServerTime::Now(); }
bool AnnihilationWarManager::CanEnterBattle() const {
    return SeasonRemainingTime().totalMinutes() > ClientConst::AnnihilationWarEnterRemainingTime;
}

// ---- The deck

static PvpPositionType LineOf(const BattleFormation& formation, int cell) {
    const int line = formation.width > 0 ? cell / formation.width : 0;
    return line < formation.frontLine                          ? PvpPositionType::FRONT_LINE
           : line < formation.frontLine + formation.middleLine ? PvpPositionType::MIDDLE_LINE
                                                               : PvpPositionType::REAR_LINE;
}

void AnnihilationWarManager::MakeSpawnInfos(const UserBattleFormation& formation) const {
    const BattleFormation* const row = formation.battleFormation();
    if (!row) return;
    auto& places = TheBattle().spawnInfos;
    places.clear();
    for (int i = 0; i < row->formationIdx.size(); ++i)
        places[i] = {.bfIndex = i,
                     .formationIndex = row->formationIdx[i],
                     .pvpPositionType = LineOf(*row, row->formationIdx[i])};
}
void AnnihilationWarManager::ApplyUnitsToPickedUnit() const {
    SceneDataPipe& battle = TheBattle();
    const MyUserData& mine = Mine();
    // Cleared before the deck is looked up, so that a player without a deck has no picks left from
    // earlier.
    battle.pickedUnitSrls.Clear();
    const auto group = mine.currentUserUnitGroup();
    if (!group) return;
    const int most = std::min(static_cast<int>(group->unitList.size()), battle.GetBattleUnitCount());
    for (int i = 0; i < most; ++i) {
        const int unitId = group->unitList[static_cast<std::size_t>(i)]->unitId;
        // A slot without an owned hero is skipped, but i counts on, so the others keep their slot
        // numbers.
        if (const auto& unit = mine.units->GetUserUnitFromID(unitId))
            battle.PickUnit(unit->srl, unitId, false, i);
    }
}

// Goes from the cell back to the slot: with formationIdx {1, 4, 7}, cell 4 is slot 1 and gives the
// second unit of the group. A cell outside the formation or a slot beyond the group gives 0.
int AnnihilationWarManager::GetUnitIdAt(const UserData& player, int formationIndex) {
    const auto formation = player.currentUserBattleFormation();
    const auto group = player.currentUserUnitGroup();
    const BattleFormation* const row = formation ? formation->battleFormation() : nullptr;
    if (!row || !group) return 0;
    const auto cell = std::ranges::find(row->formationIdx, formationIndex);
    const auto slot = static_cast<std::size_t>(cell - row->formationIdx.begin());
    return cell != row->formationIdx.end() && slot < group->unitList.size() ? group->unitList[slot]->unitId
                                                                            : 0;
}

// ---- Passives of formations

static bool IsMeant(const UserUnit& unit, PvpPositionType line, BattleFormationEffectType type,
                    BattleFormationTarget target) {
    // The type limits the line and the target limits the hero; both must fit. Types other than
    // these three aren't bound to a line.
    if ((type == BattleFormationEffectType::Front && line != PvpPositionType::FRONT_LINE) ||
        (type == BattleFormationEffectType::Middle && line != PvpPositionType::MIDDLE_LINE) ||
        (type == BattleFormationEffectType::Rear && line != PvpPositionType::REAR_LINE))
        return false;
    const bool isCavalry = Util::IsJobTypeGroup(unit.jobType(), EnumData::JobTypeGroup::Cavalry);
    const auto style = unit.jobStyle();
    switch (target) {
        using enum BattleFormationTarget;
        case JobTypeCavalry:
            return isCavalry;
        case NotJobTypeCavalry:
            return !isCavalry;
        case Melee:
            return !unit.isProjectile();
        case Projectile:
            return unit.isProjectile();
        case JobStyleCivilOfficialOrAlmighty:
            return style == EnumData::unitType::Almighty || style == EnumData::unitType::civilOfficial;
        case JobStyleMilitaryOfficialOrAlmighty:
            return style == EnumData::unitType::Almighty || style == EnumData::unitType::militaryOfficial;
        case All:
            return true;
    }
    throw std::invalid_argument(Format("[GetBattleFormationTargetUnits] {0} is missing!", ToInt(target)));
}

// The lists effectType, effectAttribute and effectTarget run in parallel: index n of each
// describes effect n. A hero who fits several effects gets the passives of each. The heroes are
// changed in place.
void AnnihilationWarManager::ApplyPassives(
    const BattleFormation& formation, const std::vector<Placed>& units,
    engine::Callback<int(EnumData::BattleFormationEffectType)> valueOf) {
    for (int effect = 0; effect < formation.effectType.size(); ++effect) {
        const BattleFormationEffectType type{formation.effectType[effect]};
        const auto passives = Util::GetPassivesForBattleFormationAttribute(
            EnumData::BattleFormationAttribute{formation.effectAttribute[effect]});
        for (const auto& [cell, unit] : units) {
            if (!IsMeant(*unit, LineOf(formation, cell), type,
                         BattleFormationTarget{formation.effectTarget[effect]}))
                continue;
            for (const EnumData::spAction passive : passives)
                unit->AddSpAction(ToInt(passive), valueOf(type),
                                  SpActionBase::Origin::AnnihilationBattleFormation);
        }
    }
}
static void ApplyFormationOf(const UserData& player) {
    const auto formation = player.currentUserBattleFormation();
    const auto group = player.currentUserUnitGroup();
    const BattleFormation* const row = formation ? formation->battleFormation() : nullptr;
    if (!row || !group) return;
    // Holds raw pointers borrowed from the player's units, needed only during the ApplyPassives
    // call.
    std::vector<AnnihilationWarManager::Placed> units;
    for (int slot = 0;
         slot < std::min<int>(row->formationIdx.size(), static_cast<int>(group->unitList.size())); ++slot)
        if (const auto& unit =
                player.units->GetUserUnitFromID(group->unitList[static_cast<std::size_t>(slot)]->unitId))
            units.push_back({row->formationIdx[slot], unit.get()});
    AnnihilationWarManager::ApplyPassives(
        *row, units, [&](BattleFormationEffectType type) { return formation->GetEffectValue(type); });
}
void AnnihilationWarManager::ApplyBattleFormationPassives() {
    ApplyFormationOf(Mine());
    ApplyFormationOf(OpponentUserData::instance());
}
