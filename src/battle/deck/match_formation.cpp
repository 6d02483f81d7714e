// The deck of a match: the heroes who can be sent, and their places. Between the bans and the order the
// player places the heroes who remain. The computer completes what isn't done when the time ends.

#include "battle/deck/battle_deck.h"
#include "battle/deck/deck_formation.h"
#include "battle/deck/deck_rules.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/battle_formations.h"
#include "player/contests/user_battle_formations.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "pvp/annihilation/annihilation_war_decks.h"
#include "pvp/competition/draft_clock.h"
#include "pvp/competition/popup_draft.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/top_goods_info.h"

using Multiplay::Step;

// ---- Heroes whom the player can send

// Whether the hero is banned in the match that is being prepared. The record of the last match stays until
// then.
static bool IsBanned(int unitId) {
    return Match().IsStepGTE(Multiplay::Step::Formation) && Match().IsBannedUnit(Mine().info->uid, unitId);
}
// Heroes who keep their place come first. A hero whom the player doesn't have leaves a gap.
void SceneDataPipe::ApplyMultiplayUnitsToPickedUnit() {
    pickedUnitSrls.Clear();
    const auto group = Mine().currentUserCompetitionUnitGroup();
    if (!group) return;
    int place = 0;
    for (const bool held : {true, false})
        for (const auto& unit : group->unitList) {
            if (unit->unitId == 0 || unit->holdUnit != held || IsBanned(unit->unitId)) continue;
            if (const std::uint64_t srl = Mine().units->GetSrlFromID(unit->unitId))
                PickUnit(srl, unit->unitId, false, place);
            ++place;
        }
}

std::optional<std::vector<int>> DeckRules::GetUnitsLeftInMatch() {
    if (!TheBattle().isMultiplayMode() || !Match().IsStepGTE(Step::Ban) || !MatchRecord())
        return std::nullopt;
    std::vector<int> unitIds;
    for (const auto& picked : MatchRecord()->host()->battleUnits()) unitIds.push_back(picked->id);
    return unitIds;
}

// ---- The heroes' places

bool BattleDeck::IsMatchFormation() const {
    return m_type == Type::BattleDeck && TheBattle().isMultiplayMode() && Match().IsStep(Step::Formation);
}

void BattleDeck::InitMatch() {
    if (!IsMatchFormation()) {  // there is no opponent yet
        CompetitionBattle::MakeSpawnInfos();
        return TheBattle().ApplyMultiplayUnitsToPickedUnit();
    }
    if (DeckFormation* const formation = deckFormation()) formation->Begin(CompetitionBattle::GetFormation());
    TheBattle().ApplyMultiplayUnitsToPickedUnit();
    Match().OnMatchmakingCanceledCallback.Add({this, &BattleDeck::OnMatchCanceled});
    TopGoodsInfo::Hide();
    Util::SetObjectVisible(object().Find("MatchTime"), true);
    if (auto* const clock = object().GetInChildren<DraftClock>(true))
        clock->Begin(Step::Formation, ClientConst::competitionFormationTime,
                     {this, &BattleDeck::OnFormationTimeUp});
}
void BattleDeck::EndMatchFormation() {
    Match().OnMatchmakingCanceledCallback.Remove({this, &BattleDeck::OnMatchCanceled});
    Util::SetObjectVisible(object().Find("MatchTime"), false);
    if (m_question) m_question->ClosePanel();
}

void BattleDeck::OnFormationTimeUp() {
    SceneDataPipe& battle = TheBattle();
    battle.AutoAssignDeck(false);
    if (battle.GetRemainedSlotCount() > 0) battle.ApplyMultiplayUnitsToPickedUnit();
    OnPicksChanged();
    Confirm();
}
void BattleDeck::OnMatchCanceled() {
    TheBattle().pickedUnitSrls.Clear();
    ClosePanel();
}
void BattleDeck::LeaveMatch() {
    if (!m_question) m_question = Match().CancelMatchmaking();
}

// The formation stays the player's choice for the next match. This match goes on even when the formation
// couldn't be stored.
engine::Routine BattleDeck::SetMatchFormation() {
    const SceneDataPipe& battle = TheBattle();
    const DeckFormation* const shown = deckFormation();
    const auto formation = shown ? shown->formation() : nullptr;
    const BattleFormation* const row = formation ? formation->battleFormation() : nullptr;
    if (!row || Match().isStepInvalid()) co_return;
    if (battle.GetRemainedSlotCount() > 0) {
        IsAllowed("유닛을 선택하십시오");
        co_return;
    }
    const auto* const clock = object().GetInChildren<DraftClock>(true);
    const float secondsLeft = clock ? clock->secondsLeft() : 0;
    Match().battlePlayData->host()->EquipAnew();
    BattlePlay::BattleFormationData& places = Match().battlePlayData->host()->formation;
    places.Clear();
    places.SetBattleFormation(*formation);
    // A place that was freed and taken again stands elsewhere in the dictionary.
    std::map<int, int> units;
    for (const auto& [place, pick] : battle.pickedUnitSrls) units[place] = pick.unitID;
    for (const auto& [place, unitId] : units)
        if (place < row->formationIdx.size()) places.Add(row->formationIdx[place], unitId);
    Match().SetFormation();

    const MyUserData& mine = Mine();
    const auto group = mine.currentUserCompetitionUnitGroup();
    if (!Match().isFriendly() && group) {
        UserUnitGroup::UnitList order;
        for (const auto& [place, unitId] : units) {
            order.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
            order.back()->unitId = unitId;
        }
        UserUnitGroup reordered;
        for (const auto& unit : group->unitList) reordered.unitList.push_back(unit->DeepCopy());
        reordered.UpdateFormation(order);
        for (int idx = 0; const auto& unit : reordered.unitList) unit->idx = idx++;
        co_await AnnihilationWarDecks::SaveFor(Competition().competitionId(), reordered.unitList,
                                               formation->formationName);
    }
    if (!Match().IsStep(Step::Formation)) co_return;  // a player has left meanwhile
    ClosePanel();
    PopupCompetitionOrderSelect::Show(secondsLeft);
}
