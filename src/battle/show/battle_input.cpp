/*
 * Turns taps on the battle map into selections, orders and steps back, and marks the tiles for the
 * next step. A press stores its time; the release filters out drags, long presses and taps that an
 * open screen takes, and OnTileTapped() then reads the tap by the control status and the mark on
 * the tile. From there it goes to the match, if there is one, or to SelectTile() and SelectUnit().
 * Changes in the turn flow only set a flag, and OnLateUpdate() redraws the marks, by which the
 * next tap is judged.
 */
#include "battle/show/battle_input.h"

#include "battle/effects/effect_use_item.h"
#include "battle/field/geo_man.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/orders.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/hud/battle_choice.h"
#include "battle/hud/panel_tile_info.h"
#include "battle/hud/popup_item_list.h"
#include "battle/hud/popup_skill_list.h"
#include "battle/record/battle_recorder.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_targets.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/duel_marks.h"
#include "battle/show/selection_display.h"
#include "battle/show/unit_gauge.h"
#include "battle/units/troop_man.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/device/sound.h"
#include "pvp/user_spells/user_spell_action.h"
#include "script/event_scenario.h"
#include "ui/effects.h"
#include "ui/show_info_msg.h"
#include "ui/ui_components.h"
#include "ui/zorvik_ui_panel.h"

COMPONENT(BattleInput)

using EnumData::TileStatus;
using Zorvik::UnitSide;
using enum ControlStatus;

static SelectionDisplay& Display() { return SelectionDisplay::instance(); }

void BattleInput::Describe(engine::ComponentClass& type) {
    type.Operation("OnMouseDown", &BattleInput::OnMouseDown);
    type.Operation("OnMouseUpAsButton", &BattleInput::OnMouseUpAsButton);
}

void BattleInput::OnCreated() {
    // Listeners only set the flag. When the status and the skill id change in the same frame, two
    // events arrive but the marks are drawn once, from the final values.
    const engine::Callback<void()> begin{this, [this] { m_isNewStep = true; }};
    ControlFlow& turns = Turns();
    turns.OnStatusChanged.Add({this, [this](ControlStatus) { m_isNewStep = true; }});
    for (engine::Event<>* const event : {&turns.OnControlSKillIdChanged, &turns.OnControlItemIdChanged,
                                         &turns.OnTurnReverted, &BattleRecorder::Manager::OnTimelineChange})
        event->Add(begin);
}

// A tap on the clouds around the map takes a step back, too.
void BattleInput::Cover(engine::Vec2 mapSize) {
    // A map 20 wide gets a box 30 wide, which reaches 5 beyond either side. GetOrAdd keeps it to
    // one collider when another map is shown.
    object().GetOrAdd<engine::BoxCollider>()->SetSize(mapSize * 1.5f);
}

// A target that stands under a button couldn't be tapped. Scripts lead the camera themselves, and their texts
// cover the whole map.
static void UncoverTargets() {
    if (runningScript.isRunning) return;
    const UnitData* const unit = Turns().controllingUnit();
    const ControlStatus status = runningBattle.controlStatus.value_or(IDLE);
    // Once an area attack or skill waits for its confirming tap, the target has been picked, and
    // the view stays as it is.
    const bool isAiming = status != MULTI_TARGET_ATK && status != MULTI_TARGET_ART;
    auto* const camera = BattleCameraController::Main();
    if (!unit || unit->unitSide() != UnitSide::OWN || !isAiming || !camera) return;
    // Only the first covered target moves the camera. The others can't be judged before the move
    // is over, as their places on the screen change with it.
    for (const UnitData* const target : Display().targets()) {
        const engine::Vec2 place = CoordinateSystem::convertGridPosToWorldPos(target->gridPos());
        if (engine::Pointers::Current().FindWidget(engine::Camera::Main()->WorldToScreen(place)))
            return camera->KeepClear(place, 0.3f,
                                     CoordinateSystem::convertGridPosToWorldPos(unit->gridPos()));
    }
}

// The next step is shown once everything that comes with it has happened.
void BattleInput::OnLateUpdate() {
    // The flag is cleared before the step is drawn, so a change that drawing itself sets off isn't
    // lost but shown in the next frame. UncoverTargets() must come last, because it goes through
    // the targets that ShowStep() has just marked.
    if (!std::exchange(m_isNewStep, false)) return;
    ShowStep();
    UncoverTargets();
}

// The mark is only a sign for the player here: with the status USER_SPELL, OnTileTapped() passes
// on whichever unit was tapped without looking at marks. Without an aim nothing is marked.
static void ShowSpellTargets() {
    const auto& aim = UserSpellAction::instance().aim();
    for (const UnitData* const unit : TroopMan::instance().allUnitData())
        if (aim && !unit->isHiddenByEvent() && aim->Accepts(*unit))
            Display().marks().MarkAsAvailableToUseItem(unit->gridPos());
}

void BattleInput::ShowStep() {
    const ControlStatus status = runningBattle.controlStatus.value_or(IDLE);
    SelectionDisplay& display = Display();
    // Clearing comes before all the checks, so each early return below leaves a map without old
    // marks.
    display.HideAllSelection();
    DuelMarks::instance().Clear();
    UnitGauge::UpdateAll(status);
    // This stands before the check for a controlling unit, since a user's spell is cast without
    // one.
    if (status == USER_SPELL) return ShowSpellTargets();
    UnitData* const unit = Turns().controllingUnit();
    if (!unit || !runningBattle.isUserMode() || (runningScript.isRunning && !runningScript.isTutorial))
        return;
    switch (status) {
        case SELECT_UNIT:
            DuelMarks::instance().Show(*unit);
            // An own unit that has acted shows its duel marks but no tiles to go to. Units of
            // other sides show their tiles in any case, as the player is only looking.
            if (unit->unitSide() == UnitSide::OWN && unit->isCompleteAction()) return;
            return display.ShowMoveSelection(*unit);
        case MOVED:
            return display.ShowAttackSelection(*unit, true);
        case ATTACK:
            return display.ShowAttackSelection(*unit, false);
        case PINCER:
            return display.ShowPincerSelection(*unit);
        case MULTI_TARGET_ATK:
            if (UnitData* const target = Turns().targetUnitData)
                display.ShowMultiTargetNormalAttackSelection(*unit, *target);
            return;
        case MULTI_TARGET_ART:
            if (UnitData* const target = Turns().targetUnitData)
                display.ShowMultiTargetArtificeSelection(*unit, *target, runningBattle.controlSkillId);
            return;
        case ARTIFICE:
            // Skill 0 means that none is chosen yet, so the list opens instead of the marks. When
            // the id changes, the flag is set again and this case runs a second time, now falling
            // through to the marks.
            if (runningBattle.controlSkillId == 0) return PopupSkillList::Show();
            [[fallthrough]];
        case QUICK_ARTIFICE:
            return display.ShowArtificeSelection(*unit, runningBattle.controlSkillId);
        case USEITEM:
            // Works in two passes like the skills above: first the list, then the marks for the
            // chosen item.
            if (runningBattle.controlItemId == 0) return PopupItemList::Show();
            [[fallthrough]];
        case QUICK_USEITEM:
            return display.ShowItemSelection(*unit, runningBattle.controlItemId);
        default:
            return;
    }
}

// ---- Taps

void BattleInput::OnMouseDown() {
    // Stored before any return, because IsTap() measures from here even when the press shows no
    // ripple.
    m_pressedAt = engine::Application::instance().time().sinceStart;
    const engine::Pointers& pointers = engine::Pointers::Current();
    const engine::Camera* const camera = engine::Camera::Main();
    // In multiplayer the ripple is left out while another side's unit has the turn. The tap itself
    // isn't stopped by this.
    const UnitData* const inTurn = TheBattle().isMultiplayMode() ? UnitTurns().unitTurnOwner() : nullptr;
    if (!pointers.current() || !camera || pointers.IsOverUI() ||
        (inTurn && inTurn->unitSide() != UnitSide::OWN))
        return;
    GameObjectPool& pools = GameObjectPool::instance();
    if (const engine::Object* const prefab = PrefabsLib::m_touchEffect())
        pools.MakePool("touchEffect", prefab, true, 1);
    if (engine::Object* const ripple = pools.GetObject("touchEffect")) {
        ripple->SetParent(&object(), false);
        ripple->SetPosition(camera->ScreenToWorld(pointers.current()->position));
        StartRoutine(Util::AwaitEffect(ripple));
    }
}

// A tap is short and stays in place: a drag moves the camera, and a long press means something else.
static bool IsTap(const engine::Pointer& pointer, double pressedAt) {
    if (runningScript.isTutorial) return true;
    const engine::Camera& camera = *engine::Camera::Main();
    // Measured in shares of the view, not in pixels, so that the limit suits every screen: on a
    // view 1000 pixels wide a sideways slip of 80 is still a tap, one of 120 is a drag.
    const engine::Vec2 way =
        camera.ScreenToViewport(pointer.position) - camera.ScreenToViewport(pointer.pressedAt);
    return way.Length() <= 0.1f && engine::Application::instance().time().sinceStart - pressedAt <= 0.5;
}

// Whether it is the unit's turn, where units take turns one by one or the player leads all sides. A tap on
// any other unit only shows where that unit could go.
static bool HasItsTurn(const UnitData& unit) {
    // With ordered turns the unit itself must be the owner of the turn; being on the same side
    // isn't enough.
    if (runningBattle.isOrderedUnitTurn) return &unit == UnitTurns().unitTurnOwner();
    return !runningBattle.isAllControlMode || unit.unitSide() == runningBattle.currentTurnOwner;
}

static void Refuse(const char* reason) {
    if (Turns().view) Turns().view->ShowRefusal(reason, true);
}

void BattleInput::OnMouseUpAsButton() {
    const engine::Pointers& pointers = engine::Pointers::Current();
    const engine::Pointer* const pointer = pointers.current();
    const engine::Camera* const camera = engine::Camera::Main();
    if (!pointer || !camera || pointers.IsOverUI() || !IsTap(*pointer, m_pressedAt)) return;
    const IntVector2 gridPos =
        CoordinateSystem::convertWorldPosToGridPos(camera->ScreenToWorld(pointer->position));
    // Arranging comes before the battle's own checks, since no battle is under way yet that could
    // pass them.
    if (onArranging) return onArranging(gridPos);

    const auto* const battleCamera = BattleCameraController::Main();
    UIComponents& screens = UIComponents::instance();
    // A finger lifted after a zoom isn't a tap. Scripts block taps too, except in a tutorial,
    // which needs them.
    if (runningBattle.isEndBattle || !runningBattle.isUserMode() ||
        (battleCamera && battleCamera->isPinching) ||
        (runningScript.isRunning && !runningScript.isTutorial) ||
        screens.IsActiveSelf("TurnUnDo1ActionPanel"))
        return;
    if (screens.IsActiveSelf("MiniMapPanel"))  // a tap beside the map closes it
        return screens.Item("MiniMapPanel")->Get<ZorvikUIPanel>()->ClosePanel();
    // The strip of units would hide the orders of the unit that the tap selects.
    if (screens.IsActiveSelf("OwnTroopPanel"))
        screens.Item("OwnTroopPanel")->Get<ZorvikUIPanel>()->ClosePanel();
    const BattleMatch* const match = BattleMatch::Current();
    if (match && !match->CanOrder()) return;
    PanelTileInfo* const ground = PanelTileInfo::Shown();
    // While the tile panel is open, taps only move its focus and give no orders. Tile id 0 means
    // there is no tile at that place, and the panel keeps what it shows.
    if (!ground) return OnTileTapped(gridPos);
    if (const int tileId = GeoMan::instance().GetTileByGridPos(gridPos)) {
        ground->FocusTile(tileId);
        engine::SoundManager::PlaySE(SoundsLib::m_audioclip_confirm());
    }
}

// The checks go from the most special meaning to the most general: spell, order, refused item,
// drag, near miss, new selection, step back. Whichever returns first uses up the tap, so their
// order decides what a tap means.
void BattleInput::OnTileTapped(IntVector2 gridPos) {
    BattleMatch* const match = BattleMatch::Current();
    UnitData* const selected = Turns().controllingUnit();
    const ControlStatus status = runningBattle.controlStatus.value_or(IDLE);
    if (status == USER_SPELL) {
        if (UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true))
            UserSpellAction::instance().SelectUnit(*target);
        return;
    }
    // A unit that is still carrying out an order takes no further taps, not even a step back.
    if (selected && selected->userUnit().inProgressingFlow) return;
    // While confirming, a tap on any tile counts as an order, marked or not. A tap elsewhere thus
    // reaches ConfirmAreaArtifice(), which can move the aim or drop it.
    const bool isConfirming = status == MULTI_TARGET_ATK || status == MULTI_TARGET_ART;
    const TileStatus mark = Display().marks().StatusOf(gridPos);
    // A tap on the unit's own tile normally means a step back. It is an order only if the unit is
    // the aimed target itself, or its tile is marked for an item or enabled for a skill. If the
    // tile is marked for a skill but not enabled, the tap falls through to the step back.
    const bool canHelpItself = isConfirming ? selected == Turns().targetUnitData
                                            : mark == TileStatus::AvailableToUseItem ||
                                                  (mark == TileStatus::AvailableToUseArtificaial &&
                                                   Display().marks().IsEnabled(gridPos));
    if (selected && (isConfirming || mark != TileStatus::None) &&
        (canHelpItself || gridPos != selected->gridPos())) {
        if (!HasItsTurn(*selected)) return;
        // Outside a match everything goes to SelectTile(). In a match only the steps that Orders
        // calls shared go through the match, while the others, such as aiming a skill, are handled
        // here.
        if (!match || !Orders::IsShared(status)) return SelectTile(gridPos);
        match->TapTile(*selected, gridPos);
        return;
    }
    UnitData* const unit = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    // What gets here while an item is aimed wasn't taken as an order. The unit itself and units on
    // marked tiles get a refusal; a tap on an unmarked unit goes on and takes a step back.
    if (unit && (status == USEITEM || status == QUICK_USEITEM) &&
        (unit == selected || Display().marks().IsMarked(gridPos)))
        return Refuse("아이템을 사용할 수 없습니다");
    const auto* const camera = BattleCameraController::Main();
    if (camera && camera->isPanning) return;  // orders may slip a little, all else gives way to the drag
    // A tap on a marked tile beside a target is a near miss, and mustn't take the move back.
    if (selected && gridPos != selected->gridPos() && Display().marks().IsMarked(gridPos)) return;
    // Another unit can be selected only before the current one has begun something. After a move,
    // for instance, a tap on a different unit is a step back and doesn't switch.
    const bool isNew = unit && unit != selected && (status == IDLE || status == SELECT_UNIT);
    if (isNew && match && unit == UnitTurns().unitTurnOwner())
        match->Select(*unit);
    else if (isNew)
        SelectUnit(*unit);  // in a match others are only looked at
    else if (selected && match)
        match->CancelAction(gridPos);
    else if (selected)
        Turns().OnCancelAction(gridPos);
}

void BattleInput::SelectUnit(UnitData& unit) {
    Turns().StopAllUnitFlickering();
    if (runningBattle.isUserMode()) {
        engine::SoundManager::PlaySE(SoundsLib::m_audioclip_confirm());
        engine::SoundManager::PlayVoice(SoundsLib::GetUnitVoice(&unit.userUnit()));
    }
    // The unit is set before the status, so that whoever hears of SELECT_UNIT already finds the
    // right unit.
    Turns().SetControllingUnit(&unit);
    Turns().SetControlStatus(SELECT_UNIT);
    UIComponents::instance().UpdateButtonStates();  // another unit can do other things
    // Both are set before the script runs, since it may ask for the unit that was just selected.
    runningScript.lastSelectedUnit = runningScript.lastActUnit = &unit;
    EventScenario::instance().Run();  // the event script may answer the selection
}

// ---- Orders

void BattleInput::SelectTile(IntVector2 gridPos) {
    UnitData* const unit = Turns().controllingUnit();
    const ControlStatus status = runningBattle.controlStatus.value_or(IDLE);
    // A confused unit obeys nobody, so the order is dropped without a message.
    if (!unit || unit->HasConditions(EnumData::Conditions::CONFUSE_ID)) return;
    if (Orders::IsShared(status)) return Orders::TapTile(*unit, gridPos);
    switch (status) {
        case ARTIFICE:
        case QUICK_ARTIFICE:
            return OrderArtifice(*unit, gridPos);
        case MULTI_TARGET_ART:
            return ConfirmAreaArtifice(*unit, gridPos);
        case USEITEM:
        case QUICK_USEITEM:
            return OrderItem(*unit, gridPos);
        default:
            return;
    }
}

void BattleInput::OrderArtifice(UnitData& unit, IntVector2 gridPos) {
    UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    const int skillId = runningBattle.controlSkillId;
    if (unit.isCompleteAction() || skillId == 0) return;
    // Nothing is cancelled here: status and skill stay, and the next tap aims again. A specific
    // refusal stays for 1.5 seconds, the general text for 1.
    if (!target || !Display().marks().IsEnabled(gridPos)) {  // the player goes on aiming
        const std::string_view refusal = UnitCommonFunc::GetSkillRefusal(unit, gridPos, skillId);
        ShowInfoMsg::On(object(), refusal.empty() ? "책략 대상이 없습니다." : refusal,
                        refusal.empty() ? 1 : 1.5f);
        return;
    }
    const auto area = UnitMetaData::GetEffectAreaShape(UserUnit::GetSkillEffectRangeType(skillId),
                                                       unit.gridPos(), target->gridPos());
    // A skill whose area has more than one tile needs a second tap: with 5 tiles the first tap
    // only aims and sets MULTI_TARGET_ART, with 1 tile it casts at once. Skills that are shot
    // immediately skip the second tap whatever their area.
    if (area.Length() > 1 && !SkillUtil::ImmediatelyShotSkill(skillId))
        Orders::AimAt(*target, MULTI_TARGET_ART);
    else
        BattleChoice::Cast(unit, *target, skillId);
}

// The second tap on an area skill. The same target again casts it, another valid target takes over
// the aim, and anything else drops the aim and goes one step back.
void BattleInput::ConfirmAreaArtifice(UnitData& unit, IntVector2 gridPos) {
    UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    const int skillId = runningBattle.controlSkillId;
    if (unit.isCompleteAction()) return;
    if (target && target == Turns().targetUnitData) return BattleChoice::Cast(unit, *target, skillId);
    // The rules are asked directly, because the marks now show the aimed area and no longer the
    // targets within reach.
    if (target && UnitCommonFunc::CanAimSkill(unit, unit.gridPos(), *target, skillId) &&
        UnitCommonFunc::GetSkillRefusal(unit, gridPos, skillId).empty())
        return Orders::AimAt(*target, MULTI_TARGET_ART);
    // Cleared before the step back, so that nothing that follows it finds the dropped target.
    Turns().targetUnitData = nullptr;
    Turns().OnCancelAction();
    ShowInfoMsg::On(object(), "책략 대상이 없습니다.", 1);
}

void BattleInput::OrderItem(UnitData& unit, IntVector2 gridPos) {
    UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    if (unit.isCompleteAction() || !target) return;
    // Checked here again, since SelectTile() is public and can be called without a tap that went
    // through the marks.
    if (!UnitCommonFunc::CheckAvailableItemTarget(unit, *target, runningBattle.controlItemId))
        return Refuse("아이템을 사용할 수 없습니다");
    Orders::Give(
        {.deed = Order::Deed::Item, .unit = unit, .target = target, .itemId = runningBattle.controlItemId});
}
