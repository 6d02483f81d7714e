#include "battle/show/battle_input.h"

#include "battle/effects/effect_use_item.h"
#include "battle/field/geo_man.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/flow/control_flow.h"
#include "battle/hud/battle_choice.h"
#include "battle/hud/panel_tile_info.h"
#include "battle/hud/popup_item_list.h"
#include "battle/hud/popup_skill_list.h"
#include "battle/record/battle_recorder.h"
#include "battle/rules/attack_targets.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/duel_marks.h"
#include "battle/show/selection_display.h"
#include "battle/show/unit_gauge.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/device/sound.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "pvp/user_spells/user_spell_action.h"
#include "script/event_scenario.h"
#include "ui/effects.h"
#include "ui/show_info_msg.h"
#include "ui/ui_components.h"

COMPONENT(BattleInput)

using BattlePlay::ControlType;
using EnumData::AttackType;
using EnumData::TileStatus;
using Zorvik::UnitSide;
using enum ControlStatus;

static SelectionDisplay& Display() { return SelectionDisplay::instance(); }

void BattleInput::Describe(engine::ComponentClass& type) {
    type.Operation("OnMouseDown", &BattleInput::OnMouseDown);
    type.Operation("OnMouseUpAsButton", &BattleInput::OnMouseUpAsButton);
}

void BattleInput::OnCreated() {
    const engine::Callback<void()> begin{this, [this] { m_isNewStep = true; }};
    ControlFlow& turns = Turns();
    turns.OnStatusChanged.Add({this, [this](ControlStatus) { m_isNewStep = true; }});
    for (engine::Event<>* const event : {&turns.OnControlSKillIdChanged, &turns.OnControlItemIdChanged,
                                         &turns.OnTurnReverted, &BattleRecorder::Manager::OnTimelineChange})
        event->Add(begin);
}

void BattleInput::Cover(engine::Vec2 mapSize) { object().GetOrAdd<engine::BoxCollider>()->SetSize(mapSize); }

// Orders go to both players then.
static bool IsMatch() { return TheBattle().isMultiplayMode(); }

// Once all that comes with a step has happened.
void BattleInput::OnLateUpdate() {
    if (std::exchange(m_isNewStep, false)) ShowStep();
}

static void ShowSpellTargets() {
    const auto& aim = UserSpellAction::instance().aim();
    for (const UnitData* const unit : TroopMan::instance().allUnitData())
        if (aim && !unit->isHiddenByEvent() && aim->Accepts(*unit))
            Display().marks().MarkAsAvailableToUseItem(unit->gridPos());
}

void BattleInput::ShowStep() {
    const ControlStatus status = runningBattle.controlStatus.value_or(IDLE);
    SelectionDisplay& display = Display();
    display.HideAllSelection();
    DuelMarks::instance().Clear();
    UnitGauge::UpdateAll(status);
    if (status == USER_SPELL) return ShowSpellTargets();
    UnitData* const unit = Turns().controllingUnit();
    if (!unit || !runningBattle.isUserMode() || (runningScript.isRunning && !runningScript.isTutorial))
        return;
    switch (status) {
        case SELECT_UNIT:
            DuelMarks::instance().Show(*unit);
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
            if (runningBattle.controlSkillId == 0) return PopupSkillList::Show();
            [[fallthrough]];
        case QUICK_ARTIFICE:
            return display.ShowArtificeSelection(*unit, runningBattle.controlSkillId);
        case USEITEM:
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
    m_pressedAt = engine::Application::instance().time().sinceStart;
    const engine::Pointers& pointers = engine::Pointers::Current();
    const engine::Camera* const camera = engine::Camera::Main();
    const UnitData* const inTurn = IsMatch() ? Turns().unitTurnOwner() : nullptr;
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

// A drag moves the camera, and a long press means something else.
static bool IsTap(const engine::Pointer& pointer, double pressedAt) {
    if (runningScript.isTutorial) return true;
    const engine::Camera& camera = *engine::Camera::Main();
    const engine::Vec2 way =
        camera.ScreenToViewport(pointer.position) - camera.ScreenToViewport(pointer.pressedAt);
    return way.Length() <= 0.1f && engine::Application::instance().time().sinceStart - pressedAt <= 0.5;
}

// Whoever isn't the player's can be looked at, and is refused by name; where the player leads all sides, or
// units take turns one by one, others only show where they could go.
static bool HasItsTurn(const UnitData& unit) {
    if (runningBattle.isOrderedUnitTurn) return &unit == Turns().unitTurnOwner();
    return !runningBattle.isAllControlMode || unit.unitSide() == runningBattle.currentTurnOwner;
}

void BattleInput::OnMouseUpAsButton() {
    const engine::Pointers& pointers = engine::Pointers::Current();
    const engine::Pointer* const pointer = pointers.current();
    const auto* const camera = BattleCameraController::Main();
    if (onArranging && pointer && engine::Camera::Main() && !pointers.IsOverUI() &&
        IsTap(*pointer, m_pressedAt))
        return onArranging(CoordinateSystem::convertWorldPosToGridPos(
            engine::Camera::Main()->ScreenToWorld(pointer->position)));
    if (!pointer || !engine::Camera::Main() || pointers.IsOverUI() || runningBattle.isEndBattle ||
        !runningBattle.isUserMode() || !IsTap(*pointer, m_pressedAt) ||
        (camera && (camera->isPinching || camera->isPanning)) ||
        (runningScript.isRunning && !runningScript.isTutorial) ||
        UIComponents::instance().IsActiveSelf("TurnUnDo1ActionPanel"))
        return;
    if (IsMatch() && !BattlePlayManager::instance().CanOrder()) return;
    const IntVector2 gridPos =
        CoordinateSystem::convertWorldPosToGridPos(engine::Camera::Main()->ScreenToWorld(pointer->position));
    if (PanelTileInfo* const ground = PanelTileInfo::Shown()) {
        if (const int tileId = GeoMan::instance().GetTileByGridPos(gridPos)) {
            ground->FocusTile(tileId);
            engine::SoundManager::PlaySE(SoundsLib::m_audioclip_confirm());
        }
        return;
    }
    UnitData* const selected = Turns().controllingUnit();
    const ControlStatus status = runningBattle.controlStatus.value_or(IDLE);
    if (status == USER_SPELL) {
        if (UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true))
            UserSpellAction::instance().SelectUnit(*target);
        return;
    }
    if (selected && selected->userUnit().inProgressingFlow) return;
    const bool isConfirming = status == MULTI_TARGET_ATK || status == MULTI_TARGET_ART;
    const TileStatus mark = Display().marks().StatusOf(gridPos);
    const bool canHelpItself = isConfirming ? selected == Turns().targetUnitData
                                            : mark == TileStatus::AvailableToUseItem ||
                                                  (mark == TileStatus::AvailableToUseArtificaial &&
                                                   Display().marks().IsEnabled(gridPos));
    if (selected && (isConfirming || mark != TileStatus::None) &&
        (canHelpItself || gridPos != selected->gridPos())) {
        if (!HasItsTurn(*selected)) return;
        if (!IsMatch() || !IsShared(status)) return SelectTile(gridPos);
        BattlePlayManager::instance().EmitControl(ControlType::SelectTile,
                                                  {.unit = *selected, .gridPos = gridPos});
        return;
    }
    UnitData* const unit = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    const bool isNew = unit && unit != selected && (status == IDLE || status == SELECT_UNIT);
    if (isNew && IsMatch() && unit == Turns().unitTurnOwner())
        BattlePlayManager::instance().EmitControl(ControlType::SelectUnit, {.unit = *unit});
    else if (isNew)
        SelectUnit(*unit);  // in a match others are only looked at
    else if (selected && IsMatch())
        BattlePlayManager::instance().CancelAction(gridPos);
    else if (selected)
        Turns().OnCancelAction(gridPos);
}

bool BattleInput::IsShared(ControlStatus status) {
    return status == SELECT_UNIT || status == MOVED || status == ATTACK || status == PINCER ||
           status == MULTI_TARGET_ATK;
}

void BattleInput::SelectUnit(UnitData& unit) {
    Turns().StopAllUnitFlickering();
    if (runningBattle.isUserMode()) {
        engine::SoundManager::PlaySE(SoundsLib::m_audioclip_confirm());
        engine::SoundManager::PlayVoice(SoundsLib::GetUnitVoice(&unit.userUnit()));
    }
    Turns().SetControllingUnit(&unit);
    Turns().SetControlStatus(SELECT_UNIT);
    UIComponents::instance().UpdateButtonStates();  // another unit can do other things
    runningScript.lastSelectedUnit = runningScript.lastActUnit = &unit;
    EventScenario::instance().Run();  // it may answer that
}

void BattleInput::Tell(const LocalizedText& text, float seconds) {
    if (runningBattle.isUserMode()) ShowInfoMsg::On(object(), text, seconds);
}
void BattleInput::Refuse(IntVector2 gridPos, const LocalizedText& reason) {
    Tell(reason, 0.8f);
    if (runningBattle.isUserMode()) engine::SoundManager::PlaySE(SoundsLib::m_audioclip_fail());
    if (runningBattle.controlStatus == SELECT_UNIT) Turns().OnCancelAction(gridPos);
}

// ---- Orders

void BattleInput::SelectTile(IntVector2 gridPos) {
    UnitData* const unit = Turns().controllingUnit();
    const bool isLed = unit && (IsMatch() || unit->unitSide() == UnitSide::OWN);
    if (!unit || (isLed && unit->HasConditions(EnumData::Conditions::CONFUSE_ID))) return;
    switch (runningBattle.controlStatus.value_or(IDLE)) {
        case SELECT_UNIT:
            return OrderSelected(*unit, gridPos);
        case MOVED:
        case ATTACK:
        case PINCER:
            return OrderAttack(*unit, gridPos);
        case MULTI_TARGET_ATK:
            return ConfirmAreaAttack(*unit, gridPos);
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

// The nearest tile from which it reaches the target; of several the first.
static std::optional<IntVector2> FindPlaceToStrike(UnitData& unit, const UnitData& target, bool isPincer) {
    QuickPathFinderContext context;
    context.Init(unit);
    context.BuildFindingArea();
    std::optional<IntVector2> nearest;
    for (const TileNode& node : context.nodes()) {
        const IntVector2 from = node.gridPos;
        if (!node.isMovableTile() ||
            (isPincer && (!UnitCommonFunc::IsAroundAtTargetPos(target.gridPos(), from) ||
                          !UnitCommonFunc::IsPincer(unit, target, from))) ||
            !unit.IsAvailableAttackByTargetObj(from, target, false))
            continue;
        if (!nearest || from.ManhattanDistance(unit.gridPos()) < nearest->ManhattanDistance(unit.gridPos()))
            nearest = from;
    }
    return nearest;
}

void BattleInput::OrderSelected(UnitData& unit, IntVector2 gridPos) {
    if (!runningBattle.isAllControlMode && !IsMatch() && unit.unitSide() != UnitSide::OWN) {
        constexpr std::array refusals{"", "우군은 조작할 수 없습니다", "적군은 조작할 수 없습니다",
                                      "적의 원군은 조작할 수 없습니다"};
        return Refuse(gridPos, refusals.at(static_cast<std::size_t>(unit.unitSide())));
    }
    if (unit.isCompleteAction()) return Refuse(gridPos, "행동을 마친 유닛은 조작할 수 없습니다");
    UnitData* const there =
        UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetOppositGroup(unit.unitSide()));
    if (!there) {
        StartRoutine(Move(&unit, gridPos));
        return;
    }
    UnitData& target = there->baseUnit();  // of which it may be a part
    for (const bool isPincer : {true, false})
        if (const auto from = FindPlaceToStrike(unit, target, isPincer)) {
            StartRoutine(MoveAndAttack(&unit, &target, *from, isPincer));
            return;
        }
}

static bool StrikesAnArea(const UnitData& unit, const UnitData& target) {
    return unit.Has(EnumData::spAction::WHEELS_UP) ||
           UnitMetaData::GetEffectAreaShape(unit.userUnit().normalAttackEffectRangeType(), unit.gridPos(),
                                            target.gridPos())
                   .Length() > 1;
}

// The player sees what it would strike. Another target can be picked, and what was aimed before is
// remembered.
void BattleInput::AskForArea(UnitData& target, ControlStatus status) {
    Turns().targetUnitData = &target;
    if (runningBattle.controlStatus == status)
        m_isNewStep = true;
    else
        Turns().SetControlStatus(status);
}

// Others join in as the marks tell, which only the player sees.
static void Strike(UnitData& unit, UnitData& target) {
    const ControlStatus status = runningBattle.controlStatus.value_or(IDLE);
    const bool isPincer = status == PINCER ||
                          (status == MOVED && UnitCommonFunc::IsPincer(unit, target, unit.gridPos())) ||
                          (status == MULTI_TARGET_ATK && SelectionDisplay::IsPincerWithArea(unit, target));
    Turns().Attack(unit, target, AttackType::normalAttack, isPincer);
}

void BattleInput::OrderAttack(UnitData& unit, IntVector2 gridPos) {
    if (unit.HasConditions(EnumData::Conditions::NOATK_ID))
        return Refuse(gridPos, "공격 금지 상태이상으로 공격할 수 없습니다.");
    UnitData* const target =
        UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetOppositGroup(unit.unitSide()));
    if (!target || !unit.IsAvailableAttackByTargetObj(target->baseUnit())) return;
    if (StrikesAnArea(unit, *target))
        AskForArea(*target, MULTI_TARGET_ATK);
    else
        Strike(unit, *target);
}

void BattleInput::ConfirmAreaAttack(UnitData& unit, IntVector2 gridPos) {
    UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    if (unit.isCompleteAction()) return;
    if (target && target == Turns().targetUnitData) return Strike(unit, *target);
    if (target && unit.IsAvailableAttackByTargetObj(target->baseUnit()))
        return AskForArea(*target, MULTI_TARGET_ATK);
    Turns().targetUnitData = nullptr;
    Turns().SetControlStatus(MOVED);
    Tell("공격 대상이 없습니다.", 1);
}

void BattleInput::OrderArtifice(UnitData& unit, IntVector2 gridPos) {
    UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    const int skillId = runningBattle.controlSkillId;
    if (unit.isCompleteAction() || skillId == 0) return;
    if (!target || !Display().marks().IsEnabled(gridPos)) {  // the player goes on aiming
        const std::string_view refusal = SelectionDisplay::GetRefusal(unit, gridPos, skillId);
        ShowInfoMsg::On(object(), refusal.empty() ? "책략 대상이 없습니다." : refusal,
                        refusal.empty() ? 1 : 1.5f);
        return;
    }
    const auto area = UnitMetaData::GetEffectAreaShape(UserUnit::GetSkillEffectRangeType(skillId),
                                                       unit.gridPos(), target->gridPos());
    if (area.Length() > 1 && !SkillUtil::ImmediatelyShotSkill(skillId))
        AskForArea(*target, MULTI_TARGET_ART);
    else
        BattleChoice::Cast(unit, *target, skillId);
}

void BattleInput::ConfirmAreaArtifice(UnitData& unit, IntVector2 gridPos) {
    UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    const int skillId = runningBattle.controlSkillId;
    if (unit.isCompleteAction()) return;
    if (target && target == Turns().targetUnitData) return BattleChoice::Cast(unit, *target, skillId);
    const auto range = UnitMetaData::GetAttackAreaShape(unit.GetSkillAttackRangeType(skillId));
    if (target && range.Contains(gridPos - unit.gridPos()) &&
        SelectionDisplay::GetRefusal(unit, gridPos, skillId).empty())
        return AskForArea(*target, MULTI_TARGET_ART);
    Turns().targetUnitData = nullptr;
    Turns().OnCancelAction();
    ShowInfoMsg::On(object(), "책략 대상이 없습니다.", 1);
}

void BattleInput::OrderItem(UnitData& unit, IntVector2 gridPos) {
    UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    if (unit.isCompleteAction() || !target) return;
    if (!UnitCommonFunc::CheckAvailableItemTarget(unit, *target, runningBattle.controlItemId))
        return Refuse(gridPos, "아이템을 사용할 수 없습니다");
    if (IsMatch()) {
        BattlePlayManager::instance().EmitControl(
            ControlType::UseItem, {.unit = unit, .target = target, .itemId = runningBattle.controlItemId});
        return;
    }
    Turns().targetUnitData = target;
    Turns().SetControlStatus(DOSOMETHING);
    Turns().UseItem(unit, *target, runningBattle.controlItemId);
}

// ---- Moves

engine::Routine BattleInput::Move(UnitData* unit, IntVector2 gridPos) {
    unit->userUnit().inProgressingFlow = true;
    co_await Turns().Move(unit, gridPos);
    unit->userUnit().inProgressingFlow = false;
}

engine::Routine BattleInput::MoveAndAttack(UnitData* unit, UnitData* target, IntVector2 from, bool isPincer) {
    unit->userUnit().inProgressingFlow = true;
    co_await Turns().Move(unit, from);
    if (!isPincer && StrikesAnArea(*unit, *target)) {
        unit->userUnit().inProgressingFlow = false;
        AskForArea(*target, MULTI_TARGET_ATK);
    } else {
        Turns().Attack(*unit, *target, AttackType::normalAttack, isPincer);
    }
}
