// A player who plays battles by taps: each unit goes for the nearest enemy and strikes when it can.
//
//     BattlePlayer player(app);
//     EXPECT_TRUE(player.PlayUntil([] { return runningBattle.isEndBattle; }));
#pragma once

#include "battle/field/geo_man.h"
#include "battle/flow/control_flow.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/selection_display.h"
#include "battle/units/troop_man.h"
#include "core/battle/coordinate_system.h"
#include "core/zorvik_load_indicator.h"
#include "engine/drawing/camera.h"
#include "script/event_scenario.h"
#include "support/test_application.h"
#include "ui/input_state.h"
#include "ui/popups/panel_popup_base.h"

// PlayUntil alternates between ReadUntil, which gets through story and waiting, and ActOnce, which
// gives one unit its order. Where a unit can go or strike is read from the marks that the game
// shows for the selected unit. The application is held by reference and must outlive the player.
class BattlePlayer {
public:
    explicit BattlePlayer(TestApplication& app) : m_app(app) {}

    // All of these must hold before PlayUntil gives an order; otherwise ReadUntil goes on stepping
    // or answers the story.
    static bool IsTurn() {
        return runningBattle.isUserMode() && runningBattle.controlStatus == ControlStatus::IDLE &&
               !runningScript.isRunning && !ZorvikLoadIndicator::instance().isLoading();
    }
    // Reads what the story says, and goes on until the condition holds.
    bool ReadUntil(const std::function<bool()>& condition, int taps = 60) {
        // Each pass steps 15 frames, so 60 passes are 900 frames at most, besides the taps. The
        // condition is asked again after the steps, so that no tap follows once it holds. While no
        // script runs, a pass only waits.
        for (int i = 0; i < taps && !condition(); ++i) {
            m_app.Step(15);
            if (condition() || !runningScript.isRunning) continue;
            // A choice comes before a guide's open area, and the first choice is taken each time.
            // With neither, a tap on a fixed place moves the text on.
            const engine::Object* const choices = m_app.stage().Find("PopUpSelectWindow/Choices");
            const engine::Object* const shown =  // a choice, or what a guide shows
                choices && choices->childCount() > 0 ? choices->Child(0) : m_app.stage().Find("OpenArea");
            shown ? m_app.Tap(*shown) : m_app.Tap(engine::Vec2{640, 300});
        }
        return condition();
    }
    bool PlayUntil(const std::function<bool()>& condition, int orders = 150) {
        for (int i = 0; i < orders; ++i) {
            // False here means that neither the condition nor a turn came within ReadUntil's
            // passes, so the battle is stuck. When both hold, the condition wins and no further
            // order is given.
            if (!ReadUntil([&] { return condition() || IsTurn(); })) return false;
            if (condition()) return true;
            ActOnce();
        }
        return condition();
    }
    void ActOnce() {
        if (m_app.stage().FindComponent<PanelPopupBase>())
            m_app.PressKey(engine::Key::Escape);  // a question that a guide has led to
        else if (UnitData* const unit = NextUnit())
            Act(*unit);
    }
    void TapTile(IntVector2 gridPos) {
        // The camera moves first, and the place on the screen is worked out only after the steps
        // and the wait for input; worked out earlier, it would belong to the old view.
        const engine::Vec2 place = CoordinateSystem::convertGridPosToWorldPos(gridPos);
        if (auto* const camera = BattleCameraController::Main()) camera->MoveCamera(place, true);
        m_app.Step(30);
        m_app.WaitUntil(Util::GetInputState);
        m_app.Tap(engine::Camera::Main()->WorldToScreen(place));
    }
    void Act(UnitData& unit) {
        TapTile(unit.gridPos());
        // Selecting a unit can start a script, which has to end before the marks are read.
        if (!ReadUntil([] { return !runningScript.isRunning; })) return;
        m_app.Step(2);
        if (UnitData* const target = Target(unit)) {
            TapTile(target->gridPos());
        } else {
            // With nobody in reach the unit first moves toward an enemy. Then the marks are read
            // again: it strikes if someone is in reach now, and otherwise its own new tile is
            // tapped.
            TapTile(Nearest(unit));
            m_app.StepUntil([] { return runningBattle.controlStatus == ControlStatus::MOVED; }, 300);
            m_app.Step(2);
            const UnitData* const near = Target(unit);
            TapTile(near ? near->gridPos() : unit.gridPos());
        }
        const auto isDone = [&] {
            return unit.isCompleteAction() || unit.isDead() || runningBattle.isEndBattle;
        };
        if (ReadUntil(isDone, 30)) return;
        // Reached only when the unit hasn't finished within 30 passes. BtnConfirm goes before
        // BtnCancel, and at most one of them is tapped.
        for (const char* const button : {"BtnConfirm", "BtnCancel"})  // the unit waits or gives up
            if (const engine::Object* const shown = m_app.stage().Find(button); shown && shown->IsActive())
                return m_app.Tap(*shown);
    }

private:
    using Units = std::vector<UnitData*>;
    // Takes the first unit in the troop's order that can still act, or null once all are done;
    // ActOnce then does nothing.
    static UnitData* NextUnit() {
        for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN))
            if (unit->isActive() && unit->isAlive() && !unit->isCompleteAction()) return unit;
        return nullptr;
    }
    static Units Enemies() {
        // This is a list of its own, so dropping the dead and inactive leaves the troop's list
        // alone.
        Units enemies = TroopMan::instance().GetUnitsByGroup(Zorvik::UnitGroup::ENEMYALLY);
        std::erase_if(enemies, [](const UnitData* unit) { return !unit->isActive() || unit->isDead(); });
        return enemies;
    }
    // The weakest enemy in reach.
    static UnitData* Target(const UnitData&) {
        // The marks belong to the unit selected on the screen, not to the argument, so that unit
        // must be tapped first. Equal hit points keep the earlier enemy: of 40, 25 and 25 the
        // second is chosen. Null means nobody is in reach.
        UnitData* weakest = nullptr;
        const auto hp = [](const UnitData* unit) {
            return unit->userUnit().res()[EnumData::UnitResType::HP];
        };
        for (UnitData* const enemy : Enemies())
            if (SelectionDisplay::instance().marks().StatusOf(enemy->gridPos()) ==
                    EnumData::TileStatus::AvailableToAttack &&
                (!weakest || hp(enemy) < hp(weakest)))
                weakest = enemy;
        return weakest;
    }
    static IntVector2 Nearest(const UnitData& unit) {
        // Stays at the unit's own tile if no tile is marked for moving. The distance is shared by
        // all enemies: for one at (5,2), tile (3,2) is 2 away and (4,4) is 3, so (3,2) wins unless
        // another pair is closer. Ties keep the tile found first.
        IntVector2 best = unit.gridPos();
        int distance = 1000;
        const IntVector2 size = GeoMan::instance().dimension();
        for (const UnitData* const enemy : Enemies())
            for (int y = 0; y < size.y; ++y)
                for (int x = 0; x < size.x; ++x) {
                    const IntVector2 tile(x, y);
                    if (SelectionDisplay::instance().marks().StatusOf(tile) !=
                            EnumData::TileStatus::AvailableToMove ||
                        tile.ManhattanDistance(enemy->gridPos()) >= distance)
                        continue;
                    distance = tile.ManhattanDistance(enemy->gridPos());
                    best = tile;
                }
        return best;
    }

    TestApplication& m_app;
};
