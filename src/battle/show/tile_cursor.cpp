/*
 * Lets the player work the map by keys: a frame stands on one tile, and the functions move it or
 * turn it into a point on the screen. Go is the one place that sets m_tile and shows the frame;
 * moving, aiming and choosing all pass through it. Confirm, ChooseHero and ChooseNext return a
 * point when a tap should follow there, and nothing when only the frame moved or the key had no
 * effect.
 */
#include "battle/show/tile_cursor.h"

#include "battle/field/geo_man.h"
#include "battle/flow/control_flow.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/selection_display.h"
#include "battle/units/troop_man.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "engine/device/device.h"
#include "engine/device/pointers.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(TileCursor)

using Zorvik::UnitSide;
using enum ControlStatus;

// While a script runs, the keys work only if it is a tutorial.
static bool IsPlayersTurn() {
    return runningBattle.isUserMode() && (!runningScript.isRunning || runningScript.isTutorial);
}

template <class Condition>
static std::vector<const UnitData*> FindUnits(Condition isWanted) {
    std::vector<const UnitData*> units;
    for (const UnitData* const unit : TroopMan::instance().allUnitData())
        if (unit->isActive() && unit->isAlive() && !unit->isExtraTile() && isWanted(*unit))
            units.push_back(unit);
    return units;
}
static std::vector<const UnitData*> FindReady() {
    return FindUnits(
        [](const UnitData& unit) { return unit.unitSide() == UnitSide::OWN && !unit.isCompleteAction(); });
}
static std::vector<const UnitData*> FindTargets() {
    return FindUnits([&marks = SelectionDisplay::instance().marks()](const UnitData& unit) {
        const EnumData::TileStatus status = marks.StatusOf(unit.gridPos());
        // Relies on the order of TileStatus: the values behind AvailableToMove are taken as marks
        // of targets. Tiles marked as not enabled don't count.
        return status > EnumData::TileStatus::AvailableToMove && marks.IsEnabled(unit.gridPos());
    });
}

// Whether the player has begun nothing yet, so that a tap on a hero selects that one.
static bool CanSelect() {
    return runningBattle.controlStatus == IDLE || runningBattle.controlStatus == SELECT_UNIT;
}

void TileCursor::Go(IntVector2 tile) {
    const IntVector2 size = GeoMan::instance().dimension();
    // Keeps the frame on the map: with a width of 20, x = 20 becomes 19 and x = -1 becomes 0.
    m_tile = {std::clamp(tile.x, 0, size.x - 1), std::clamp(tile.y, 0, size.y - 1)};
    const engine::Vec2 place = CoordinateSystem::convertGridPosToWorldPos(m_tile);
    if (!m_frame) m_frame = Util::InstantiateOn(PrefabsLib::m_prefabTargetFocusungObj(), nullptr);
    if (m_frame) {
        m_frame->SetActive(true);
        m_frame->SetPosition(place);
    }
    auto* const camera = BattleCameraController::Main();
    // The camera isn't moved for the frame while the battle is in DOSOMETHING.
    if (camera && runningBattle.controlStatus != DOSOMETHING) camera->KeepClear(place);
}

void TileCursor::Leave() {
    if (m_frame) m_frame->SetActive(false);
}
bool TileCursor::IsFree() const { return !UIComponents::instance().IsActiveSelf("TurnUnDo1ActionPanel"); }

// What the next tap does is told in the same place, and comes first.
void TileCursor::ShowKeys(bool isShown) {
    const engine::Object* const guide = object().Find("Buttons/ActionGuide/Guide");
    engine::Object* const keys = object().Find("Buttons/ActionGuide/Keys");
    if (guide && guide->IsActive()) isShown = false;
    // The label is set only when the keys appear, not on each late update.
    if (!keys || keys->IsActiveSelf() == isShown) return;
    keys->SetActive(isShown);
    const auto key = [](KeyBindId action) {
        return KeyCodeUtil::ToName(KeyBindingSettingDatas::GetBindKey(action));
    };
    Util::SetUILabel(keys->Find("Label"),
                     {"방향키: 칸 고르기 · {0}: 실행\n{1}: 다음 장수 · {2}: 공격할 적 · {3}: 단축키",
                      key(KeyBindId::ENTER), key(KeyBindId::MOVE_TAB_RIGHT), key(KeyBindId::NORMAL_ATTACK),
                      key(KeyBindId::SHOW_HELP)});
}

// The first lesson tells newcomers that they can use keys.
void TileCursor::OnLateUpdate() {
    const bool isTurn = IsPlayersTurn();
    if (!isTurn) Leave();
    if (engine::IsDesktop() && TheBattle().battleMode() == EnumData::BattleMode::Tutorial) ShowKeys(isTurn);
}

void TileCursor::Move(IntVector2 direction) {
    if (!IsPlayersTurn()) return;
    // Grid rows count against the direction given: y = 1 leads from row 5 to row 4. If the frame
    // is hidden, the first press only shows it, on the controlled unit or else on the first one
    // that is ready.
    if (m_frame && m_frame->IsActive()) return Go({m_tile.x + direction.x, m_tile.y - direction.y});
    const UnitData* const selected = Turns().controllingUnit();
    if (const UnitData* const first = selected ? selected : Next(FindReady())) Go(first->gridPos());
}

// Goes round the list, starting from the unit under the frame: from the second of three to the
// third, and from there to the first. If the frame is on none of them, the first is taken.
const UnitData* TileCursor::Next(const std::vector<const UnitData*>& units) const {
    if (units.empty()) return nullptr;
    const auto now = std::ranges::find(units, m_tile, &UnitData::gridPos);
    return now == units.end() || std::next(now) == units.end() ? units.front() : *std::next(now);
}

bool TileCursor::Aim() {
    const UnitData* const target = IsPlayersTurn() ? Next(FindTargets()) : nullptr;
    if (target) Go(target->gridPos());
    return target;
}

std::optional<engine::Vec2> TileCursor::Confirm() {
    if (!m_frame || !m_frame->IsActive()) {
        Move({});
        return std::nullopt;
    }
    // Lets the camera bring the tile into view before its place on the screen is worked out.
    Go(m_tile);
    const engine::Vec2 place =
        engine::Camera::Main()->WorldToScreen(CoordinateSystem::convertGridPosToWorldPos(m_tile));
    // A widget at this point would receive the tap instead of the tile.
    if (engine::Pointers::Current().FindWidget(place)) return std::nullopt;
    return place;
}

// Heroes are numbered as in the strip of the player's troops.
std::optional<engine::Vec2> TileCursor::ChooseHero(int index) {
    const auto heroes = TroopMan::instance().GetOrderedUnits(UnitSide::OWN);
    // An index past the end or a fallen hero gives nothing. The index must not be negative, as
    // only the upper end is checked.
    const bool isThere = index < std::ssize(heroes) && heroes[static_cast<std::size_t>(index)]->isAlive();
    return isThere && IsPlayersTurn() ? Choose(*heroes[static_cast<std::size_t>(index)]) : std::nullopt;
}

std::optional<engine::Vec2> TileCursor::ChooseNext() {
    // Before an action has begun this steps through heroes who can still act, afterwards through
    // marked targets. For those Choose only moves the frame, and the player has to confirm.
    const UnitData* const next = IsPlayersTurn() ? Next(CanSelect() ? FindReady() : FindTargets()) : nullptr;
    return next ? Choose(*next) : std::nullopt;
}

std::optional<engine::Vec2> TileCursor::Choose(const UnitData& unit) {
    Go(unit.gridPos());
    // The unit already under control isn't tapped again; only the frame goes there.
    return CanSelect() && &unit != Turns().controllingUnit() ? Confirm() : std::nullopt;
}
