/*
 * Prepares what a competition's battle needs and then leads into it. SetBattleMapInfo turns a
 * competition's id into mode, map and numbers of heroes, SetDeck fills the host from the player's
 * own data, and GetFormation finds a formation that fits those numbers. These functions keep no
 * state themselves: they write to the battle, the match and the competition, which other functions
 * here read again. GotoBattleMap comes last, as it hands the picked heroes to the battle and loads
 * the map.
 */
#include "pvp/multiplay/competition_battle.h"

#include "battle/flow/unit_turn_order.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_formations.h"
#include "player/contests/user_battle_formations.h"
#include "player/land/user_techs.h"
#include "player/my_user_data.h"
#include "player/units/fair_rule.h"
#include "player/units/user_unit_relations.h"
#include "player/units/user_units.h"
#include "player/user_options.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/match_records.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/input_state.h"

using BattlePlay::BattleUser;
using EnumData::BattleMode;
using Multiplay::Step;

// ---- The player's heroes

void CompetitionBattle::MakeSpawnInfos() {
    // Cleared first, because there can be fewer places than at the last call: going from five
    // picks to three fighters would otherwise leave places 3 and 4 behind.
    TheBattle().spawnInfos.clear();
    const CompetitionManager& competition = Competition();
    const int places =
        Match().IsStepGTE(Step::Match) ? competition.battleUnitCount() : competition.pickCount();
    for (int i = 0; i < places; ++i) TheBattle().spawnInfos[i] = {.bfIndex = i, .formationIndex = i};
}

void CompetitionBattle::SetDeck(BattleUser& host) {
    const MyUserData& mine = Mine();
    // Without a chosen group the host keeps the heroes it has.
    if (const auto group = mine.currentUserCompetitionUnitGroup()) host.SetDeckUnit(*group);
    // Research and relations come from the player's own data, so they are given only to a host who
    // is that player.
    if (host.uid != mine.info->uid) return;
    host.techs.clear();
    for (const auto& tech : *mine.techs) host.techs.push_back({tech->techId, tech->level});
    std::vector<int> unitIds;
    // Must follow SetDeckUnit, since the relations are asked for by the heroes who are now picked.
    for (const BattlePlay::BattleUnit& unit : host.pickedUnits) unitIds.push_back(unit.unitId);
    host.unitRelations.clear();
    for (const auto& relation : mine.unitRelations->GetCompletedListInMultiplay(unitIds))
        host.unitRelations.push_back(relation->relationId);
}

int CompetitionBattle::GetUserUnitId(std::uint64_t uid, int formationIndex) {
    const BattleUser* const user = Match().battlePlayData ? (*Match().battlePlayData)[uid] : nullptr;
    if (!user) return 0;
    // Outside brawls the index is a position in the formation. In brawls it is the place in the
    // list of picked heroes, counted from 0.
    if (!TheBattle().isCompetitionBrawlMode()) return user->formation.GetUnitIdByIndex(formationIndex);
    // A negative index becomes a huge number here, so the one comparison below turns it away too.
    const auto place = static_cast<std::size_t>(formationIndex);
    return place < user->pickedUnits.size() ? user->pickedUnits[place].unitId : 0;
}

UserBattleFormation CompetitionBattle::GetFormation() {
    // A formation fits when it has exactly as many places as heroes fight; a larger one doesn't.
    const auto hasAPlaceForEach = [](const BattleFormation* row) {
        return row && row->formationIdx.size() == Competition().battleUnitCount();
    };
    const auto chosen = Mine().currentUserCompetitionBattleFormation();
    // The chosen formation can be one for another number of heroes: with five places it is passed
    // over when three fight. The first fitting row with a cost of 0 then takes its place.
    if (chosen && hasAPlaceForEach(chosen->battleFormation())) return *chosen;
    const auto& rows = Rows<BattleFormation>();
    auto first = std::ranges::find_if(
        rows, [&](const BattleFormation& row) { return hasAPlaceForEach(&row) && row.cost == 0; });
    if (first == rows.end()) first = rows.begin();  // brawls need no formation
    UserBattleFormation formation;
    // If the table has no rows, the formation is returned as it was made, without a deck.
    if (first != rows.end()) formation.ApplyDeck(*first);
    return formation;
}
void CompetitionBattle::ApplyBattleFormationPassives() {
    if (!Match().battlePlayData) return;
    for (const BattleUser& user : Match().battlePlayData->users()) {
        const BattleFormation* const row = Rows<BattleFormation>()[user.formation.id];
        // A player without a formation, or with an id that the table lacks, gets no passives, and
        // the other player is still handled.
        if (!row) continue;
        std::vector<AnnihilationWarManager::Placed> units;
        // Banned heroes are already left out. One who has no position is passed on with 0. The
        // plain pointers stay valid during the call because pickedUnits owns the heroes.
        for (const auto& hero : user.battleUnits())
            units.push_back({user.formation.GetIndexByUnitId(hero->id), hero.get()});
        AnnihilationWarManager::ApplyPassives(*row, units, [&](EnumData::BattleFormationEffectType type) {
            // Looks the value up at the level of this player's formation, so the same row can give
            // the two players different values.
            return user.formation.GetEffectValue(type);
        });
    }
}

// ---- The map

void CompetitionBattle::SetBattleMapInfo(int competitionId) {
    const CompetitionMap* const map = Rows<CompetitionMap>()[competitionId];
    const CompetitionMode* const mode = PermanentDataUtil::GetCompetitionModeByBattleMapId(competitionId);
    // Both rows are needed before anything is set, so an unknown id leaves battle and match as
    // they were.
    if (!map || !mode) return;
    const auto battleMode = static_cast<BattleMode>(map->battleMode);
    // Spells need both an annihilation map and the player's own option.
    const bool hasSpells =
        battleMode == BattleMode::Competition_Annihilation && UserOptions::instance().userSpellEnabled;
    TheBattle().SetBattleMode(battleMode);
    TheBattle().SetBattleOption(battleMode,
                                hasSpells ? EnumData::BattleOption::UserSpell : EnumData::BattleOption::None);
    TheBattle().battlemapID = map->battleMapId;
    Match().playerCount = 2;
    Match().pickCount = mode->countUnit;
    Match().banCount = mode->countBanUnit;
    // Those who fight are the picked ones less the banned and the waiting: of six picked, with one
    // banned and two waiting, three fight.
    Match().battleUnitCount = mode->countUnit - mode->countBanUnit - mode->countQueueUnit;
}
bool CompetitionBattle::SetBattleMapInfo(const std::string& battleKey, bool isReplay) {
    const int id = Multiplay::BattleIdOf(battleKey, isReplay);
    // Checked here because the overload that takes an id returns nothing and would pass over an
    // unknown one in silence.
    if (!Rows<CompetitionMap>()[id]) return false;
    SetBattleMapInfo(id);
    // A friendly match must not change which map the player has chosen.
    if (Match().isFriendly()) return true;
    CompetitionManager& competition = Competition();
    competition.SetCompetitionId(id);
    // Uses the mode that SetBattleMapInfo has just set, so it can't come earlier.
    FairRuleManager::instance().SetApplyFairRule(TheBattle().battleMode(), competition.applyFairRule);
    return true;
}
bool CompetitionBattle::SetBattleMapInfoForFriendlyMatch() {
    if (!Match().isFriendly()) return false;
    SetBattleMapInfo(Competition().friendlyMatchId());
    return true;
}

// ---- Entering the battle

engine::Routine CompetitionBattle::LearnFairRules() {
    if (!LoadedSceneCheckUtil::isCompetitionScene()) co_await Competition().GetStat(false);
}

engine::Routine CompetitionBattle::GotoBattleMap() {
    // Input is off during the wait and on again before the check below, whose early return would
    // otherwise leave the player without it.
    Util::UseInput(false);
    co_await engine::RealSeconds(3);
    Util::UseInput(true);
    MultiplayIndicator::Off();
    if (Match().isStepInvalid()) co_return Match().GoToCompetitionLobby();  // it has ended meanwhile
    UnitTurnOrder::PvpTurnType = UnitTurnOrder::TurnType::OneByOne;
    UnitTurnOrder::SaveTurnTypeTo(UnitTurnOrder::PvpTurnType);
    // Set before the scene is loaded, and just for those who watch.
    if (Match().isWatchingBattle()) Match().isWatchBattleLoading = true;
    // The heroes must be handed to the battle before the map's scene is loaded.
    TheBattle().ApplyMultiplayUnitsToPickedUnit();
    Match().GoToStep(Step::Ready);
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
}
