// The choice of a battle's visible buttons.

#include "battle/record/battle_recorder.h"
#include "core/battle/running_match.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_maps.h"
#include "player/user_options.h"
#include "ui/ui_components.h"
#include "ui/zorvik_ui_panel.h"

using EnumData::BattleMode;
using UIState = UIComponents::UIStateByCF;
using Zorvik::UnitSide;

namespace battle_buttons {

using enum UIState;

// ---- Facts that decide beside the state

enum Fact : unsigned {
    // Facts of the battle
    competition = 1u << 0,
    annihilation = 1u << 1,  // annihilation and brawl are competitions
    brawl = 1u << 2,
    arena = 1u << 3,
    worldBoss = 1u << 4,
    unitInfo = 1u << 5,  // the player can look through the units
    viewed = 1u << 6,    // the player only watches
    // Facts of the battle's progress
    started = 1u << 7,
    unitsInTurn = 1u << 8,  // units take turns one by one, and the battle has started
    turnCounts = 1u << 9,
    ownTurn = 1u << 10,
    opponentsTurn = 1u << 11,  // another player's turn
    transition = 1u << 12,
    moving = 1u << 13,
    spell = 1u << 14,
    // Facts of the player
    entrusted = 1u << 15,
    byHand = 1u << 16,
    miniMap = 1u << 17,
    undoAction = 1u << 18,
    undoTurn = 1u << 19,
    queue = 1u << 20,
    // Facts of the selected unit
    foreignUnit = 1u << 21,  // the unit can only be looked at
    unitActs = 1u << 22,
    unitDecides = 1u << 23,  // the unit can act, and it is its turn
    attack = 1u << 24,
    artifice = 1u << 25,
    quickArtifice = 1u << 26,
    item = 1u << 27,
    quickItem = 1u << 28,
    pincer = 1u << 29,
    change = 1u << 30
};

// Turns the selected unit into facts, given the battle's facts in the same bit set. No unit gives
// 0, so rows that require a fact of the unit fail. foreignUnit is returned alone, without the
// facts that bring up action buttons.
unsigned FactsOfUnit(unsigned battle) {
    const auto& unit = runningBattle.controllingUnit;
    if (!unit) return 0;
    const bool isForeign = unit->isDone || unit->side != runningBattle.currentTurnOwner;
    const bool isOthersTurn = runningBattle.unitTurnOwner && *runningBattle.unitTurnOwner != UnitSide::OWN;
    // In battles with unitInfo, a finished unit or one of another side can be looked at while it
    // isn't the player's turn; a unit of the side in turn can be when unitTurnOwner names another
    // side than the player's. A finished unit on the player's own turn is not foreignUnit and ends
    // with 0 in the next line.
    if ((battle & unitInfo) && (isForeign ? !(battle & ownTurn) : isOthersTurn)) return foreignUnit;
    if (isForeign) return 0;
    // In a competition a unit of the right side still waits for its own turn; elsewhere a unit
    // that got this far decides. Attack and artifice need this, while the quick artifice, items
    // and the pincer don't ask for it.
    const bool decides = !(battle & competition) || unit->isItsTurn;
    const bool hasQuickItem = UserOptions::instance().quickSlot && runningBattle.lastControlItemId != 0;
    return unitActs | (decides ? unitDecides : 0u) | (decides && unit->canAttack ? attack : 0u) |
           (decides && unit->canUseArtifice ? artifice : 0u) |
           (unit->canUseArtifice && unit->hasQuickArtifice ? quickArtifice : 0u) |
           (unit->canUseItem ? item : 0u) | (unit->canUseItem && hasQuickItem ? quickItem : 0u) |
           (unit->canPincer ? pincer : 0u);
}

// Collects what decides about buttons beside the state. The facts of battle and player come first,
// because FactsOfUnit reads competition, unitInfo and ownTurn from them; its bits are then added.
unsigned FactsNow(ControlStatus status) {
    const RunningBattle& battle = runningBattle;
    const BattleMode mode = TheBattle().battleMode();
    const GameModeRule* const rule = Rows<GameModeRule>()[ToInt(mode)];
    // A mode without a row in GameModeRule has no undo.
    const bool canUndo = rule && rule->isUndoOn;
    const bool isOwnTurn = battle.currentTurnOwner == UnitSide::OWN;
    const bool isMatch = TheBattle().isMultiplayMode();
    // The replay and watching flags count in a multiplayer battle only; elsewhere viewed stays off
    // whatever they say.
    const bool isViewed = isMatch && (runningMatch.isReplayBattle || runningMatch.isWatchingBattle);
    // Since this asks for SELECT_UNIT, the AIMode in the row of BtnUnitChange covers a unit
    // selected while the battle is entrusted: the status is still SELECT_UNIT, but the state is
    // AIMode.
    const bool canChange = !runningMatch.isReplayBattle && isOwnTurn &&
                           status == ControlStatus::SELECT_UNIT && battle.controllingUnit &&
                           battle.controllingUnit->isItsTurn && battle.controllingUnit->canBeChanged;

    const std::pair<Fact, bool> facts[] = {
        {competition, isMatch},
        {annihilation, mode == BattleMode::Competition_Annihilation},
        {brawl, mode == BattleMode::Competition_Brawl},
        {arena, mode == BattleMode::Arena},
        {worldBoss, mode == BattleMode::WorldBoss},
        {unitInfo, isMatch || mode == BattleMode::AnnihilationWar || mode == BattleMode::BattleField ||
                       mode == BattleMode::Arena},
        {viewed, isViewed},
        {started, battle.isBattleStart},
        {unitsInTurn, battle.isBattleStart && battle.isOrderedUnitTurn},
        {turnCounts, battle.currentTurn >= 0},
        {ownTurn, isOwnTurn},
        {opponentsTurn, isMatch && !isOwnTurn},
        {transition, status == ControlStatus::TURN_TRANSITION},
        {moving, status == ControlStatus::MOVING},
        {spell, status == ControlStatus::USER_SPELL},
        {entrusted, battle.isEntrust()},
        {byHand, battle.isUserMode()},
        {miniMap, UserOptions::instance().showMiniMap},
        {undoAction, canUndo && BattleRecorder::Manager::CanRevertHand()},
        {undoTurn, canUndo && BattleRecorder::Manager::CanRevertTurn()},
        {queue, mode == BattleMode::Competition_Brawl && battle.hasQueuedUnits},
        {change, canChange}};
    unsigned holding = 0;
    for (const auto& [fact, holds] : facts)
        if (holds) holding |= fact;
    return holding | FactsOfUnit(holding);
}

// ---- The buttons

struct States {
    unsigned bits = 0;
    constexpr States() = default;
    // Each state has one bit: a state of value 3 becomes 1 << 3 = 8. The values of UIState must
    // therefore not be negative and must stay below the number of bits in unsigned, usually 32.
    constexpr States(UIState state) : bits(1u << ToInt(state)) {}
    constexpr bool Have(UIState state) const { return bits >> ToInt(state) & 1; }
    friend constexpr States operator|(States a, States b) {
        a.bits |= b.bits;
        return a;
    }
};
// Needed for the first | of a chain, where both sides are still plain enum values.
constexpr States operator|(UIState a, UIState b) { return States(a) | States(b); }

constexpr States selected = SelectUnit | Moved;
constexpr States targeting = AttackOrPincer | SelectArt | ArtOrMultiArt;
constexpr States viewing = ReplayMode | WatchMode | ReplayModeShowUnitInfo | WatchModeShowUnitInfo;
constexpr States acting = DoSomething | NotOwnTurn | AIMode | Moving | targeting | UseItem | ActionDone;

// A button is shown in these states, as long as all facts of the one kind hold and none of the other. Several
// rows for a button add up.
struct ButtonRow {
    std::string_view button;
    States states;
    // One fact out of none is enough to rule a row out, while those in all must hold together.
    // With none = arena | viewed, a row fails in the arena and also for a mere watcher.
    unsigned all = 0, none = 0;
};
// The order of rows has no effect, since one that fits is enough. BtnAIFast has two rows for the
// same states: the first serves battles that are neither competition nor arena, the second the
// arena once turnCounts holds, so in a competition neither fits. An empty set {} fits no state and
// keeps a button hidden even in Idle, where a button without rows would be shown.
constexpr ButtonRow buttonTable[] = {
    // Pace and automatic play
    {"BtnFast", NotOwnTurn | ArenaDeckSetting},
    {"BtnFast", DoSomething | AIMode | TurnStartDirection | Idle, 0, competition},
    {"BtnAIFast", DoSomething | NotOwnTurn | AIMode | TurnStartDirection | Idle, 0, competition | arena},
    {"BtnAIFast", DoSomething | NotOwnTurn | AIMode | TurnStartDirection | Idle, arena | turnCounts},
    {"BtnAICancel", AIMode | Idle, 0, arena},
    {"BtnAICancel", DoSomething | TurnStartDirection, entrusted, arena},
    {"BtnAICancel", NotOwnTurn, entrusted, competition | arena},
    {"BtnAi", {}},
    {"BtnEndTurn", Idle, 0, competition},
    {"BtnEndTurn", Idle, byHand | ownTurn},
    {"BtnUndo1Action", Idle, undoAction},
    {"BtnUndo1Turn", Idle, undoTurn},
    {"TurnUnDo1ActionPanel", ShowUndoAction},

    {"Btn_Setting", acting | selected | viewing | Idle | TurnStartDirection | ArenaDeckSetting},
    {"BtnChat", acting | selected | viewing | Idle | TurnStartDirection | ArenaDeckSetting},

    // Actions of the selected unit
    {"BgCancelSelection", selected | targeting | UseItem | ArenaDeckSetting},
    {"BtnCancel", selected | targeting | UseItem, 0, opponentsTurn},
    {"BtnArtificeCancel", ArtOrMultiArt},
    {"BtnConfirm", selected, unitDecides},
    {"BtnAttack", selected, attack},
    {"BtnArtifice", selected, artifice},
    {"BtnArtifice_Activate", {}},
    {"QuickArtifice", selected, quickArtifice},
    {"BtnUseItem", selected, item},
    {"QuickItem", selected, quickItem},
    {"BtnPincer", selected, pincer},
    {"BtnUnitChange", SelectUnit | AIMode, brawl | change},

    // Information
    {"UnitInfo", selected, 0, arena | viewed | foreignUnit},
    {"UnitInfo", SelectArt, 0, arena | viewed},
    {"UnitInfo", Moving, 0, arena | opponentsTurn},
    {"UnitInfo", AIMode, moving, arena | opponentsTurn},
    {"BtnUnitInfo", Idle, unitInfo},
    {"BtnUnitInfo", DoSomething, unitInfo | entrusted},
    {"BtnUnitInfo", DoSomething, unitInfo, ownTurn},
    {"BtnUnitInfo", selected, foreignUnit},
    {"BtnUnitInfo", selected, arena | unitActs},
    {"BtnUnitInfo", acting, arena},
    {"BtnUnitInfo", viewing, miniMap},
    {"BtnUnitInfo", ArenaDeckSetting},
    {"BtnTroopInfo", Idle, 0, competition},
    {"OwnTroopPanel", ShowOwnTroopInfo},
    {"BtnBattleInfo", Idle, miniMap, competition},
    {"BtnBattleInfo", selected, arena | unitActs},
    {"BtnBattleInfo", acting, arena},
    {"BtnBattleInfo", ArenaDeckSetting},
    {"BtnMapInfo", viewing | Idle, miniMap, brawl},
    {"MiniMapBtnPanel", viewing | Idle, miniMap, brawl},
    {"BtnDamageArea", viewing, miniMap, brawl},
    {"BtnDamageArea", Idle, annihilation},
    {"BtnGridShow", Idle, miniMap, arena},
    {"Battle_OccupiedUI", DoSomething | NotOwnTurn | AIMode | TurnStartDirection},
    {"Battle_OccupiedUI", Idle, miniMap},
    {"Battle_WorldBossDamageReward", Idle, worldBoss},
    {"TurnCount", Idle},
    {"TurnCount", AIMode, arena},

    // Matches against other players
    {"BtnEmoticon", DoSomething | AIMode | selected | Moving | targeting | ActionDone | Idle, competition},
    {"BattleVoiceChatInfoUI", Idle, competition | unitsInTurn, viewed},
    {"BtnShareWatch", Idle, competition, viewed},
    {"BtnUserSpellInfo", Idle, competition | ownTurn, viewed},
    {"UnitOrderPanel", Idle, annihilation | unitsInTurn},
    {"UnitOrderPanel", viewing, annihilation | unitsInTurn},
    {"UnitOrderPanel", ArtOrMultiArt | AIMode, annihilation | ownTurn | spell},
    {"UnitOrderPanel_Brawl", viewing | Idle, brawl | unitsInTurn},
    {"BtnChangeUnitList", Idle, brawl},
    {"BtnChangeUnitList", DoSomething | targeting, brawl | entrusted},
    {"BtnChangeUnitList", DoSomething | targeting, brawl, ownTurn},
    {"BtnChangeUnitList", selected, brawl | foreignUnit},
    {"Battle_CahngeUnitList", Idle, queue},
    {"Battle_CahngeUnitList", selected, queue | foreignUnit},
    {"Battle_CahngeUnitList", targeting, brawl | entrusted, queue},
    {"Battle_CahngeUnitList", targeting, brawl, queue | ownTurn},

    // The arena
    {"BtnRetreat", Idle | viewing},
    {"BtnRetreat", selected, arena | unitActs},
    {"BtnRetreat", acting, arena},
    {"BtnRetreat", TurnStartDirection, arena, transition},
    {"BtnArenaBattleInfo", selected, arena | unitActs},
    {"BtnArenaBattleInfo", acting | Idle, arena},
    {"BtnArenaBattleInfo", ArenaDeckSetting},
    {"UnitOrderPanel", AIMode | Idle, arena | started},
    {"UnitOrderPanel", TurnStartDirection, arena | started, transition},
    {"ArenaBattleController", ArenaDeckSetting},
    {"BtnArenaBack", ArenaDeckSetting},
};

// Whether the table shows a button; none for a button that the table doesn't know.
std::optional<bool> IsShown(std::string_view button, UIState state, unsigned facts) {
    std::optional<bool> isShown;
    for (const ButtonRow& row : buttonTable) {
        if (row.button != button) continue;
        // The button's first row turns the empty value into false or true, and later ones can only
        // raise it to true. For all = arena | turnCounts, facts with arena alone leave just arena
        // after the &, which differs from all, so the row fails.
        isShown = isShown.value_or(false) ||
                  (row.states.Have(state) && (facts & row.all) == row.all && (facts & row.none) == 0);
    }
    return isShown;
}

}  // namespace battle_buttons

// The first condition that fits decides: the tutorial before open panels, scripts before turn
// changes, and only then whose turn it is and what the player is doing. Moving a test changes
// which buttons appear.
UIState UIComponents::GetUIStateByCFStatus(ControlStatus status) const {
    using enum ControlStatus;
    using enum UIState;
    if (runningScript.isTutorial) {
        // The tutorial's script names the state itself, in any case; an unknown name gives
        // EventOnGoing instead of falling through to the battle's real status.
        for (const EnumMember& state : TableOf<UIState>().members())
            if (text::EqualsIgnoreCase(state.name, runningScript.uiCompStatus)) return UIState{state.value};
        return EventOnGoing;
    }
    if (IsActiveSelf("VictoryPanel")) return ShowVictoryPanel;
    if (IsActiveSelf("TileInfo")) return ShowTileInfo;
    // A replay or watched match returns from this block whatever the turn or script, so its viewer
    // gets none of the states below.
    if (TheBattle().isMultiplayMode()) {
        const bool showsUnit = status == SELECT_UNIT || status == MOVED, turns = status == TURN_TRANSITION;
        if (runningMatch.isReplayBattle)
            return showsUnit ? ReplayModeShowUnitInfo : turns ? ReplayModeTurnDirection : ReplayMode;
        if (runningMatch.isWatchingBattle)
            return showsUnit ? WatchModeShowUnitInfo : turns ? WatchModeTurnDirection : WatchMode;
    }
    if (IsActiveSelf("OwnTroopPanel")) return ShowOwnTroopInfo;
    if (IsActiveSelf("TurnUnDo1ActionPanel")) return ShowUndoAction;
    if (status == ARENA_SETTING) return ArenaDeckSetting;
    if (runningScript.isRunning) return EventOnGoing;
    if (status == DOSOMETHING) return DoSomething;
    // A side's banner follows the end of the other side's turn.
    if (status == END_OWN_TURN || status == TURN_TRANSITION || status == TURN_START)
        return TurnStartDirection;
    // Comes after the banners, so a change of turn gives TurnStartDirection for either side. With
    // isAllControlMode the turns of other sides go on to the states below as well.
    if (!runningBattle.isAllControlMode && runningBattle.currentTurnOwner != UnitSide::OWN) return NotOwnTurn;
    // Automatic play hides what the status says: a selected or moving unit gives AIMode from here
    // on, which is why one of UnitInfo's rows asks for the moving fact.
    if (runningBattle.isEntrust()) return AIMode;
    switch (status) {
        case SELECT_UNIT:
            return SelectUnit;
        case MOVING:
            return Moving;
        case MOVED:
            return Moved;
        case ATTACK:
        case PINCER:
        case MULTI_TARGET_ATK:
            return AttackOrPincer;
        case ARTIFICE:
        case MULTI_TARGET_ART:
            // A controlSkillId of 0 means that no artifice is chosen yet, so the choice itself is
            // shown.
            return runningBattle.controlSkillId != 0 ? ArtOrMultiArt : SelectArt;
        case QUICK_ARTIFICE:
        case USER_SPELL:
            return ArtOrMultiArt;
        case USEITEM:
        case QUICK_USEITEM:
            return UseItem;
        case DONE:
            return ActionDone;
        default:
            return Idle;
    }
}

// Forces a new evaluation for facts that change while the state stays the same, such as the option
// for the mini map. Listeners are told even when there is no control status and no button was
// touched.
void UIComponents::UpdateButtonStates() {
    if (runningBattle.controlStatus) ShowButtons(*runningBattle.controlStatus, true);
    OnUpdateButtonStates.Raise();
}

void UIComponents::TurnOffAllButtons() {
    // Panels are closed before the buttons are hidden, since a closing panel shows buttons again.
    for (const engine::Ref<engine::Object> button : buttons())
        if (auto* const panel = button ? button->Get<ZorvikUIPanel>() : nullptr) panel->ClosePanel();
    for (const engine::Ref<engine::Object> button : buttons())
        if (button) button->SetActive(false);
    // Makes the next ShowButtons work through the table even if the state is the same as before;
    // otherwise an unforced call could return early and leave everything hidden.
    m_areButtonsOff = true;
}

void UIComponents::ShowButtons(ControlStatus status, bool isForced) {
    using namespace battle_buttons;
    const UIState state = GetUIStateByCFStatus(status);
    const bool wereOff = std::exchange(m_areButtonsOff, false);
    const bool isViewed = (viewing | ReplayModeTurnDirection | WatchModeTurnDirection).Have(state);
    // The new state is stored before the event is raised, and the facts are read after it, so what
    // listeners change still counts for this pass.
    if (std::exchange(m_lastUIState, state) != state) {
        OnUIStateChanged.Raise();
    } else if (!isForced && !isViewed && !wereOff) {
        // Unforced calls with an unchanged state end here; viewed battles are exempt and refresh
        // on each call.
        return;
    }
    const unsigned facts = FactsNow(status);
    for (const engine::Ref<engine::Object> button : buttons()) {
        if (!button) continue;  // another button's hook has destroyed it
        // A button without rows in the table is shown in Idle alone.
        const bool isShown = IsShown(button->name(), state, facts).value_or(state == Idle);
        auto* const panel = button->Get<ZorvikUIPanel>();
        // In a viewed battle a panel goes through ClosePanel instead of merely being set inactive.
        if (panel && isViewed && !isShown) {
            panel->ClosePanel();
        } else {
            button->SetActive(isShown);
        }
    }
    // The gauge and the timer show themselves, but make way when a turn begins.
    if (state == TurnStartDirection && (facts & byHand) && (facts & unitInfo)) {
        SetVisible("TopUserSpellGauge", false);
        // The timer gives way only if the turn number has grown, as from prevTurn 3 to currentTurn
        // 4; a banner within the same turn leaves it as it is.
        if ((facts & competition) && runningBattle.prevTurn < runningBattle.currentTurn)
            SetVisible("BattleTimer", false);
    }
}
