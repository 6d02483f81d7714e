/*
 * Lets the player arrange a defence by tapping on the map, and then save it or leave. The panel
 * itself remembers whether the list of heroes is open, which unit was tapped and which question is
 * running; the rest is read from the current controller. Taps and buttons call the controller, its
 * events mark the panel as old, and the next late update rebuilds the views in UpdateUI.
 * UnitWithButtons decides which unit has buttons around it, and both the views and the handling of
 * taps depend on it. Saving and leaving are routines that wait for the player and the server.
 */
#include "pvp/battlefield/panel_battle_field_defense.h"

#include "battle/rules/units_on_grid.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/battle_input.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/sounds_lib.h"
#include "engine/device/sound.h"
#include "engine/drawing/camera.h"
#include "pvp/battlefield/battle_field_camera_controller.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/hero_figure.h"
#include "world/recon/recon_controller.h"
#include "world/soldiers/panel_soldier_training.h"

COMPONENT(PanelBattleFieldDefense)

using DefenseMode = EnumData::BattleFieldDefenseMode;

void PanelBattleFieldDefense::Describe(engine::ComponentClass& type) {
    ZorvikUIPanel::Describe(type);
    type.Operation("OpenUnitList", &PanelBattleFieldDefense::OpenUnitList);
    type.Operation("CloseUnitList", &PanelBattleFieldDefense::CloseUnitList);
    type.Operation("OnClickConfirm", &PanelBattleFieldDefense::OnClickConfirm);
    type.Operation("OnClickCancel", &PanelBattleFieldDefense::OnClickCancel);
    type.Operation("OnClickPullout", &PanelBattleFieldDefense::OnClickPullout);
    type.Operation("OnClickMove", &PanelBattleFieldDefense::OnClickMove);
    type.Operation("OnBtnBattleFieldConfirm", &PanelBattleFieldDefense::OnBtnBattleFieldConfirm);
    type.Operation("GoWorldmap", &PanelBattleFieldDefense::GoWorldmap);
    type.Operation("ShowSoldierDeck", &PanelBattleFieldDefense::ShowSoldierDeck);
}

void PanelBattleFieldDefense::ShowPanelImpl() {
    BattleFieldDefenceController* const defence = FieldDefence();
    if (!defence) return;
    defence->onControlModeChanged.Add({this, &PanelBattleFieldDefense::OnChanged});
    defence->onUpdatePickedUnitIdsCallback.Add({this, &PanelBattleFieldDefense::OnChanged});
    defence->onOpenUnitList.Add({this, &PanelBattleFieldDefense::OpenUnitList});
    BattleInput::instance().onArranging = {this, &PanelBattleFieldDefense::OnTap};
    UpdateUI();
}

// ---- Views

void PanelBattleFieldDefense::ShowUnitList(bool isShown) {
    // Opening and closing both drop the tapped unit and the hero whose details are shown, so
    // neither view starts with an old selection.
    m_isListOpen = isShown;
    m_clicked = nullptr;
    if (FieldDefence()) FieldDefence()->SetArrangedUnitId(0);
    if (FieldDefence() && isShown) FieldDefence()->OpenUnitList();
    UpdateUI();
}

void PanelBattleFieldDefense::FocusUnit(const UnitData& unit) const {
    const engine::Camera* const view = engine::Camera::Main();
    if (auto* const camera = BattleCameraController::Main(); camera && view)
        camera->ZoomAndMoveCamera(CoordinateSystem::convertGridPosToWorldPos(unit.gridPos()), view->size(),
                                  0.2f);
}

// A hero on a tried place goes before the tapped unit, because his place still has to be confirmed
// or cancelled. A tapped unit counts only while it is active. The result is null when no unit has
// buttons.
UnitData* PanelBattleFieldDefense::UnitWithButtons() const {
    const BattleFieldDefenceController* const defence = FieldDefence();
    if (defence && defence->triedPlace()) return defence->moveUnitData();
    return m_clicked && m_clicked->isActive() ? m_clicked.get() : nullptr;
}

void PanelBattleFieldDefense::UpdateUI() {
    m_isOld = false;
    const BattleFieldDefenceController* const defence = FieldDefence();
    if (!defence) return;
    // An obstacle of another kind may have taken the place of the one that was tapped.
    if (m_clicked && !m_clicked->isActive())
        m_clicked = UnitCommonFunc::GetUnitDataByGridPos(m_clicked->gridPos(), true);
    const bool isArranging = defence->controlMode() != DefenseMode::None;
    // This has to come after m_clicked is renewed above: UnitWithButtons ignores an inactive unit,
    // and the buttons would vanish although another unit now stands on the tile.
    const bool isTried = defence->triedPlace().has_value(), hasButtons = UnitWithButtons() != nullptr;
    if (isArranging) m_isListOpen = false;
    // The views follow from the state. With nothing in hand, no list and no buttons, the board is
    // shown. A hero in hand without a place shows UnitMove; once he is tried on a place,
    // UnitSelect replaces it, with the confirm button. A unit that was merely tapped gets
    // UnitSelect without that button.
    Util::SetObjectVisible(object().Find("Board"), !isArranging && !m_isListOpen && !hasButtons);
    Util::SetObjectVisible(object().Find("UnitList"), m_isListOpen);
    Util::SetObjectVisible(object().Find("UnitInfo"), defence->arrangedUnitId() != 0 || hasButtons);
    Util::SetObjectVisible(object().Find("UnitMove"), isArranging && !isTried);
    Util::SetObjectVisible(object().Find("UnitSelect"), hasButtons);
    Util::SetObjectVisible(object().Find("UnitSelect/BtnConfirm"), isTried);
    BattleFieldCameraController::Show(UnitWithButtons());
    if (isArranging && !isTried) ShowUnitMove();

    Util::SetObjectVisible(object().Find("Board/BtnUnitform"), defence->hasSoldiers());
    Util::SetUILabel(object().Find("Board/TownName/Label"), defence->title());
    Util::SetUILabel(object().Find("Board/Guide/Label"),
                     TheBattle().IsInMode({EnumData::BattleMode::GuildSiegeWarDefenceDeck})
                         ? "방어 시설과 방어군을 배치합니다."
                         : "방어 부대 배치 지역을 결정합니다.");
    Util::SetUILabel(object().Find("Board/UnitNum/Label"),
                     {"방어 부대 ({0}/{1})", static_cast<int>(defence->pickedUnitIds().size()),
                      defence->GetDefUnitMaxNum()});
}

void PanelBattleFieldDefense::ShowUnitMove() const {
    const engine::Object* const strip = object().Find("UnitMove");
    const UnitData* const unit = FieldDefence()->moveUnitData();
    if (!strip || !unit) return;
    // In the mode ReadyArrange the hero is a new one, and the texts speak of placing him;
    // otherwise he already stood on the map and is being moved.
    const bool isMoving = FieldDefence()->controlMode() != DefenseMode::ReadyArrange;
    Util::SetUILabel(strip->Find("Title"), isMoving ? "이동 준비" : "배치 준비");
    Util::SetUILabel(strip->Find("BtnClose/Label"), isMoving ? "이동 취소" : "배치 취소");
    Util::SetUILabel(strip->Find("Name"), unit->userUnit().localizedName());
    engine::Object* const place = strip->Find("Figure");
    if (!place) return;
    // This runs at each update while a hero is in hand, so an existing figure is reused and a new
    // one is created only the first time.
    if (auto* const figure = place->GetInChildren<HeroFigure>())
        figure->Show(unit->look());
    else
        HeroFigure::Create(unit->look(), place, 72);
}

// Keeps the buttons around their unit when the camera moves.
void PanelBattleFieldDefense::OnLateUpdate() {
    if (m_isOld) UpdateUI();
    const UnitData* const unit = UnitWithButtons();
    engine::Object* const buttons = object().Find("UnitSelect");
    const engine::Camera *const map = engine::Camera::Main(), *const widgets = Util::GetUICamera();
    if (!unit || !buttons || !map || !widgets) return;
    // Map and widgets have different cameras, so the position goes from the map to the screen and
    // from there into the widgets' space. The buttons keep their own z, as only x and y follow the
    // unit.
    const engine::Vec2 onMap = CoordinateSystem::convertGridPosToWorldPos(unit->gridPos());
    const engine::Vec2 place = widgets->ScreenToWorld(map->WorldToScreen(onMap));
    buttons->SetPosition({place.x, place.y, buttons->position().z});
}

// ---- Taps on the map

void PanelBattleFieldDefense::OnTap(IntVector2 gridPos) {
    // The order of the checks matters. A running question blocks the map. If a unit has buttons, a
    // tap anywhere on the map only cancels, and a second tap is needed to choose something else.
    // With a hero in hand the tap tries a place; otherwise it selects the unit on the tile.
    BattleFieldDefenceController* const defence = FieldDefence();
    if (!defence || m_question.IsRunning()) return;
    if (UnitWithButtons()) return OnClickCancel();
    if (defence->controlMode() != DefenseMode::None) {
        const auto place = defence->PlaceAt(gridPos);
        // A tile that isn't a place, or a place that is refused, leaves the hero in hand, so the
        // player can tap again.
        if (!place || !defence->TryPlace(*place)) return;
        engine::SoundManager::PlaySE(SoundsLib::m_audioclip_confirm());
        return FocusUnit(*defence->moveUnitData());
    }
    UnitData* const unit = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
    if (!unit || !defence->ClickArrangedUnit(*unit)) return;
    m_isListOpen = false;
    m_clicked = unit;
    // The tapped unit is known only to this panel, so the update is requested here rather than
    // left to the controller's events.
    OnChanged();
    FocusUnit(*unit);
}

void PanelBattleFieldDefense::OnClickConfirm() {
    FieldDefence()->CompleteArrangeUnit();
    FieldDefence()->SetArrangedUnitId(0);
}
void PanelBattleFieldDefense::OnClickCancel() {
    m_clicked = nullptr;
    FieldDefence()->CancelMoveUnitArrange();
    FieldDefence()->SetArrangedUnitId(0);
    OnChanged();
}
void PanelBattleFieldDefense::OnClickPullout() {
    // The unit must be read before m_clicked is cleared, since UnitWithButtons may return just
    // that unit. OnClickMove keeps the same order.
    if (UnitData* const unit = UnitWithButtons()) FieldDefence()->PullOutUniArrange(*unit);
    m_clicked = nullptr;
}
void PanelBattleFieldDefense::OnClickMove() {
    if (UnitData* const unit = UnitWithButtons()) FieldDefence()->MoveUnitArrange(*unit);
    m_clicked = nullptr;
}

// ---- Saving and leaving

bool PanelBattleFieldDefense::HasEnough() const {
    // With a minimum of 3, two picked heroes bring up the message and false, and three are enough.
    const int least = FieldDefence()->GetDefUnitMinNum();
    if (std::ssize(FieldDefence()->pickedUnitIds()) >= least) return true;
    PanelPopup1BtnConfirm::ShowPopup("안내", {"최소 {0}명을 배치해야 합니다.", least});
    return false;
}

static engine::RoutineOf<PopupAnswer> Ask(LocalizedText title, LocalizedText text, LocalizedText yes) {
    auto* const popup = PanelPopup2Buttons::CreateInstance<OptionalQuestion>();
    // Without a popup the answer is none, which both callers treat as a reason to stop: nothing is
    // saved and the scene stays open.
    if (!popup) co_return PopupAnswer::none;
    // "no" is an answer of its own, so the popup can't just be tapped away
    popup->IgnoreTappingOutSide = true;
    popup->SetTitle(title);
    popup->SetLabel2(text);
    popup->SetYes(yes);
    popup->SetCancel("취소");
    popup->ShowPanel();
    co_return co_await WaitForAnswer(popup);
}

engine::Routine PanelBattleFieldDefense::AskAndSave() {
    if (!HasEnough()) co_return;
    // With a maximum of 10 and 8 picked heroes, 2 remain, and the question mentions them. A text
    // about changes goes first; the number of free places is mentioned only if that text is empty.
    const int remaining = FieldDefence()->GetRemainedSlotCount();
    LocalizedText text = FieldDefence()->GetChangeEquippedItemDefenseUnit(false);
    if (text.IsEmpty())
        text = remaining > 0
                   ? LocalizedText("{0}명을 더 배치할 수 있습니다.\n이대로 완료하시겠습니까?", remaining)
                   : LocalizedText("부대 배치 완료하시겠습니까?");
    if (co_await Ask("확인", text, "확인") != PopupAnswer::yes) co_return;
    if (co_await FieldDefence()->Save())
        PanelPopup1BtnConfirm::ShowPopup("안내", "부대 배치를 완료했습니다.");
}

engine::Routine PanelBattleFieldDefense::AskAndLeave() {
    ReconController* const scene = ReconController::instance();
    const LocalizedText question = FieldDefence()->GetChangeEquippedItemDefenseUnit(true);
    // An empty question means that nothing has changed, so the player leaves without being asked.
    if (question.IsEmpty()) {
        scene->GoWorldmap();
        co_return;
    }
    // This text stays when the player declines to save; the answer yes replaces it with the
    // outcome of saving.
    LocalizedText result = "상태 변경을 취소했습니다.\n전략지도로 나갑니다.";
    const PopupAnswer answer = co_await Ask("정찰 끝내기", question, "변경");
    if (answer == PopupAnswer::none) co_return;  // the back key returns to the arrangement
    if (answer == PopupAnswer::yes) {
        // With too few heroes the player stays here and can add more.
        if (!HasEnough()) co_return;
        // A refusal by the server doesn't keep the player here: only the message differs, and the
        // way to the world map is the same.
        result = co_await FieldDefence()->Save()
                     ? "상태를 변경했습니다.\n전략지도로 나갑니다."
                     : "상태 변경에 실패했습니다.\n(통신 장애, 광산 점유 실패 등)\n전략지도로 나갑니다.";
    }
    // The scene is left only when the player confirms this message.
    PanelPopup1BtnConfirm::ShowPopup("안내", result, {.onConfirm = {scene, &ReconController::GoWorldmap}});
}

void PanelBattleFieldDefense::OnBtnBattleFieldConfirm() {
    // Saving and leaving share m_question, so only one of them can run at a time; further clicks
    // are ignored until it ends, and OnTap ignores the map meanwhile.
    if (!m_question.IsRunning()) m_question = StartRoutine(AskAndSave());
}
void PanelBattleFieldDefense::GoWorldmap() {
    if (!m_question.IsRunning()) m_question = StartRoutine(AskAndLeave());
}
void PanelBattleFieldDefense::ShowSoldierDeck() { PanelSoldierTraining::Show(); }
