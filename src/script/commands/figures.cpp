// Commands that let units act in a story: they appear, turn, take poses, or look like another unit.

#include "battle/field/map_loader.h"
#include "battle/flow/control_flow.h"
#include "battle/record/unit_records.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/magic_effects.h"
#include "battle/show/unit_animation_event_handler.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/units.h"
#include "engine/drawing/tint.h"
#include "modes/duel/duel_manager.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "script/commands/ongoing.h"
#include "script/commands/placements.h"
#include "script/commands/run_memory.h"
#include "script/event_scenario.h"
#include "script/show/popup_dialog.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

using EnumData::BattleUnitAnimFsmState;
using EnumData::EventUnitAnimFsmState;
using Zorvik::UnitDirection;

namespace {

// Lets units act in a story: it places, turns and poses them, changes their looks, and shows
// marks, effects and bubbles. Commands mostly find their units through TargetInfo; poses enter the
// queue of the figure as names of states, and a unit without a figure is passed over. What has to
// last over a wait is held in engine::Ref and tested again afterwards. Changes of looks are noted
// for each run in a RunMemory, from which _Revert takes them back.
void Pose(const UnitData& unit, std::string_view state) {
    if (unit.figure) unit.figure->Enqueue(state);
}

// Units that several of these commands in a row place appear at once.
struct EventCmd0x30 final : PlacementCmd {
    COMMAND(EventCmd0x30, 311, "UnitSpawnInner", unitInfo, position, direction, action)
    UnitInfo unitInfo;
    IntVector2 position;
    UnitDirection direction = {};
    EventUnitAnimFsmState action = {};

    engine::Routine Run() override {
        // Place fills this in. Without the reset, a run that places nobody would pose the unit of
        // an earlier run.
        m_last = nullptr;
        co_await PlacementCmd::Run();
        if (!m_last || !m_last->figure) co_return;
        const bool isSeen = !runningScript.isFastForwardProcess;
        if (isSeen) {
            // The figure is made invisible before its first pose is queued, so that it isn't seen
            // standing there at once. In fast-forward both are left out and the unit simply stands
            // there.
            engine::SetAlpha(m_last->figure->object(), 0);
            Pose(*m_last, "WarpEnd");  // the unit comes out of nothing
        }
        // Queued after WarpEnd, so the unit takes this pose once it has appeared.
        Pose(*m_last, EnumName(action));
        const EventCmdBase* const next = Seek(1);
        // Only the last command of a row waits. Of three in a row the first two go on without a
        // pause and the third waits 0.2 seconds, so all three units appear together.
        if (isSeen && (!next || next->id() != id())) co_await EventScenario::Wait(0.2f);
    }
    // When a script is loaded, the unit gets its final pose without the effect of appearing and
    // without a wait. The answer of the base class is passed on unchanged.
    bool _ApplyOnLoading() override {
        const bool needsFrame = PlacementCmd::_ApplyOnLoading();
        if (m_last) Pose(*m_last, EnumName(action));
        return needsFrame;
    }

protected:
    UnitData* Place() override {
        constexpr int standsStill = 9500002;
        // An id without a row in Units places nobody; Run then ends after the base class has
        // finished.
        if (!Rows<Unit>()[unitInfo.unitID]) return nullptr;
        // Side, behaviour, experience and job level are the same for each unit placed here; the
        // script only chooses the unit, its name, position and direction.
        m_last = &MapLoader::instance().InstantiateNewUnit({.unitId = unitInfo.unitID,
                                                            .nick = unitInfo.nickName,
                                                            .unitSide = Zorvik::UnitSide::OWN,
                                                            .deployPos = position,
                                                            .direction = direction,
                                                            .aiType = standsStill,
                                                            .exp = 100,
                                                            .jobLevel = 0});
        return m_last;
    }

private:
    // Carries the new unit from Place to the code that poses it. As a Ref it is empty once the
    // unit is gone.
    engine::Ref<UnitData> m_last;
};

// A unit that is still walking takes its pose after arriving.
struct EventCmd0x33 final : EventCmdBase {
    COMMAND(EventCmd0x33, 312, "UnitDirectionEvent", targetUnitInfo, action, direction)
    TargetInfo targetUnitInfo;
    EventUnitAnimFsmState action = {};
    UnitDirection direction = {};  // num: the unit keeps its direction
    engine::Routine Run() override {
        const engine::Ref<UnitData> unit = targetUnitInfo.GetUnit();
        co_await UntilFree(unit);
        // The unit can disappear while it is still walking, so it is tested after the wait and not
        // before.
        if (!unit) co_return;
        // The turn goes through the recorder instead of being set on the unit, and comes before
        // the pose.
        BattleRecorder::Manager::RecordChangeDirection(*unit, direction);
        Pose(*unit, EnumName(action));
    }
};
struct EventCmd0x34 final : EventCmdBase {
    COMMAND(EventCmd0x34, 313, "UnitAniEvent", targetUnitInfo, action)
    TargetInfo targetUnitInfo;
    EventUnitAnimFsmState action = {};
    engine::Routine Run() override {
        const engine::Ref<UnitData> unit = targetUnitInfo.GetUnit();
        co_await UntilFree(unit);
        if (unit) Pose(*unit, EnumName(action));
    }
};

// Poses in battles. With useMultiTargetOption all units act at the same time, and the script goes on.
struct EventCmd0x50 final : EventCmdBase {
    COMMAND(EventCmd0x50, 508, "UnitAniBattle", targetUnitInfo1, targetUnitInfo2, battleAction, beforeDelay,
            afterDelay, useMultiTargetOption)
    TargetInfo targetUnitInfo1, targetUnitInfo2;
    BattleUnitAnimFsmState battleAction = {};
    bool beforeDelay = false, afterDelay = false, useMultiTargetOption = false;

    engine::Routine Run() override {
        std::vector<UnitData*> units = targetUnitInfo1.GetUnits();
        // Must come before the first unit is picked: the camera, and without useMultiTargetOption
        // the action too, go to units[0] alone.
        std::erase_if(units, [](const UnitData* unit) { return !unit->isActive(); });
        if (units.empty()) co_return;
        if (BattleView* const view = Turns().view) view->MoveCamera(*units[0]);
        if (!useMultiTargetOption) {
            co_await Act(units[0]);
            co_return;
        }
        // These routines aren't awaited, so the poses overlap and the next command starts at once.
        // Act reads fields of this command, which must therefore live until the last of them has
        // ended.
        for (UnitData* const unit : units) EventScenario::instance().StartRoutine(Act(unit));
    }
    engine::Routine Skip() override { co_return; }

private:
    // Takes a Ref because the unit may fall during the delay or, when several act, while the
    // script has already gone on.
    engine::Routine Act(engine::Ref<UnitData> unit) const {
        if (beforeDelay) co_await engine::Seconds(0.2f);
        if (!unit || !unit->figure) co_return;
        // Looked up after the delay, so the unit turns to where the other one stands now. Without
        // another unit it keeps its direction and counts as its own attacker.
        const UnitData* const other = targetUnitInfo2.GetUnit();
        if (other) BattleRecorder::Manager::RecordTurnTowards(*unit, *other);
        // a plain blow, whatever has last struck the unit
        if (auto* const clips = unit->figure->object().Get<UnitAnimationEventHandler>())
            clips->show = {.blow = {.attacker = (other ? *other : *unit).look()}};
        // The blow must be set before this, because the handler of the animation's events uses it
        // while the strike plays.
        co_await unit->figure->Strike(EnumName(battleAction));
        if (afterDelay) co_await engine::Seconds(0.2f);
    }
};

// ---- Looks

struct LookCmd : RecordedCmd {
    TargetInfo targetUnitInfo;

    void _Apply() override {
        const UnitData* const unit = targetUnitInfo.GetUnit();
        // A unit on the map changes its own hero, even an enemy's. If there is none, the player's
        // hero with that id is taken, so that looks can change in scenes where the hero doesn't
        // stand on the map.
        UserUnit* const hero =
            unit ? &unit->userUnit() : Mine().units->GetUserUnitFromID(targetUnitInfo.unitID).get();
        // A look of 0 or less and one that the hero already wears change nothing.
        const bool isChange = hero && LookId() > 0 && hero->lookUnitID != LookId();
        m_changed = isChange ? hero->id : 0;
        // A run without a change leaves an empty note, so that each _Revert finds the note of its
        // own run. If the first run changes look 5 to 8 and the second asks for 8 again, taking
        // back the second does nothing and taking back the first restores 5.
        m_before.Note(isChange ? Before{hero, hero->lookUnitID} : Before());
        if (isChange) Set(*hero, LookId());
    }
    void _Revert() override {
        if (const Before before = m_before.Take(); before.hero) Set(*before.hero, before.look);
    }

protected:
    virtual int LookId() const = 0;  // Units id
    int m_changed = 0;               // Units id of the hero whom the latest run has changed; 0 for none

private:
    struct Before {
        // A plain pointer: the hero must still exist when the run is taken back.
        UserUnit* hero = nullptr;  // none when the run has changed nobody
        int look = 0;
    };
    // Stores the look first, because the figure and the open duel are then told to show what the
    // hero wears. A hero without a unit on the map only gets the new value.
    static void Set(UserUnit& hero, int look) {
        hero.lookUnitID = look;
        const auto* const unit = static_cast<const UnitData*>(hero.unitData.get());
        if (unit && unit->figure) unit->figure->OnUnitChanged();
        if (unit && DuelManager::duelStarted()) DuelManager::instance().Dress(*unit);
    }
    RunMemory<Before> m_before;
};

// The server keeps the new look, unless applyOneTime is set.
struct EventCmd0x35 final : LookCmd {
    COMMAND(EventCmd0x35, 314, "UnitImageChangeEvent", targetUnitInfo, targetInfo, applyOneTime)
    UnitInfo targetInfo;
    bool applyOneTime = false;
    // The base class goes first, since its run decides m_changed. The request stands here and not
    // in _Apply, so that applying again or taking back a change sends nothing. It is sent only for
    // a hero whom the player has and whom this run has changed.
    void Do() override {
        LookCmd::Do();
        if (!applyOneTime && Mine().units->HaveUnit(m_changed))
            HttpRequest::Send("/unit/changeUnitLooks",
                              {{"unitId", m_changed}, {"lookUnitId", targetInfo.unitID}});
    }

protected:
    int LookId() const override { return targetInfo.unitID; }
};
// Shows the unit as another one in any battle, whatever it wears.
struct EventCmd335 final : LookCmd {
    COMMAND(EventCmd335, 335, "ChangeUnitShape", targetUnitInfo, unitId)
    int unitId = 0;
    void Do() override {
        // Needs a unit on the map and fails without one, where LookCmd alone would turn to the
        // player's heroes.
        isFailed = !targetUnitInfo.GetUnit();
        if (!isFailed) LookCmd::Do();
    }
    void _Apply() override {
        LookCmd::_Apply();
        UnitData* const unit = targetUnitInfo.GetUnit();
        // Noted even without a unit, so that this memory has as many entries as that of the base
        // class and both are taken back in step.
        m_shapeBefore.Note({unit, unit ? unit->look().unitId : 0});
        if (unit) unit->ChangeShapeByUnitId(unitId);
    }
    void _Revert() override {
        LookCmd::_Revert();
        // A unit that showed its own shape before gets 0, which takes the other shape off, and not
        // its own id. For unit 12, a noted 12 becomes 0, while a noted 30 is set again as 30.
        if (const auto [unit, shape] = m_shapeBefore.Take(); unit)
            unit->ChangeShapeByUnitId(shape == unit->unitId() ? 0 : shape);
    }

protected:
    int LookId() const override { return unitId; }

private:
    RunMemory<std::pair<UnitData*, int>> m_shapeBefore;
};

// ---- Signs

// A boss or another important unit bears a mark from then on, and a banner tells its name.
struct EventCmd0x5C final : EventCmdBase {
    COMMAND(EventCmd0x5C, 316, "ImportantUnit", targetUnitInfo, type)
    TargetInfo targetUnitInfo;
    int type = 0;  // 0: a boss
    engine::Routine Run() override {
        UnitData* const unit = targetUnitInfo.GetUnit();
        const Unit* const row = unit ? Rows<Unit>()[unit->unitId()] : nullptr;
        // Without a unit or its row there is neither mark nor banner, as the banner takes both
        // parts of the name from the row.
        if (!row) co_return;
        if (BattleView* const view = Turns().view) view->MoveCamera(*unit);
        if (unit->figure) {  // the new mark replaces an older one, such as a leader's
            // Removed at once and not at the end of the frame: the new mark gets the same name,
            // and a later search for RoleMarker must find only that one.
            if (engine::Object* const old = unit->figure->object().Find("RoleMarker")) old->DestroyNow();
            Util::InstantiateOn(
                type == 0 ? PrefabsLib::m_CharacterRoleBossTarget() : PrefabsLib::m_CharacterRoleVIPTarget(),
                &unit->figure->object(), {.preserveLocalPosition = true, .targetName = "RoleMarker"});
        }
        // Held in a Ref because the banner may be removed by others during the wait below.
        const engine::Ref<engine::Object> banner =
            Util::InstantiateOnUIRoot(PrefabsLib::m_CharacterRoleTargetName());
        if (banner)
            Util::SetUILabel(banner->Find("BG/Label"), {"{0} {1}", LocalizedText(row->name).Build(),
                                                        LocalizedText(row->name2).Build()});
        co_await EventScenario::Wait(2.5f);
        if (banner) banner->Destroy();
    }
    engine::Routine Skip() override { co_return; }
};

// A skill's effect without a caster: on the position if a unit stands there, or else in the middle of the
// screen.
struct EventCmd0x6B final : EventCmdBase {
    COMMAND(EventCmd0x6B, 317, "DisplaySkill", flag, position, skillId, skillsfxPrefab)
    bool flag = false;  // the camera moves to the position
    IntVector2 position;
    int skillId = 2000066;
    bool skillsfxPrefab = true;  // the skill's large effect, or the one on its target
    engine::Routine Run() override {
        engine::Vec2 place = CoordinateSystem::convertGridPosToWorldPos(position);
        auto* const camera = BattleCameraController::Main();
        if (camera && flag) camera->MoveCamera(place);
        // Without a camera the effect stays on the position even if nobody stands there.
        if (camera && !TroopMan::instance().FindUnitOnGrid(position))
            place = camera->object().position().xy();
        co_await MagicEffects::ShowUncast(skillId, skillsfxPrefab, place);
    }
    engine::Routine Skip() override { co_return; }
};

// Emoticon bubbles over the heads of units.
struct EventCmd521 final : EventCmdBase {
    COMMAND(EventCmd521, 521, "TargetUnitEmoticon", targetUnit, emoticonType, timeWait, waitDestroy)
    TargetInfo targetUnit;
    EnumData::DialogType emoticonType = {};
    // A value of 15 keeps the bubbles for 1.5 seconds; the default of 1 gives a tenth of a second.
    float timeWait = 1;  // tenths of a second
    bool waitDestroy = true;
    engine::Routine Run() override {
        std::vector<engine::Ref<engine::Object>> signs;
        for (const UnitData* const unit : targetUnit.GetUnits()) {
            engine::Object* const sign = ShowTalkEmoticon(unit, emoticonType);
            if (!sign) break;  // the first unit that can't be seen ends the list
            signs.emplace_back(sign);
        }
        // The bubbles are removed by Stay in either case; waitDestroy only decides whether the
        // script waits for that.
        const engine::RoutineHandle show = EventScenario::instance().StartRoutine(Stay(std::move(signs)));
        if (waitDestroy) co_await show;
    }
    engine::Routine Skip() override { co_return; }

private:
    // Owns the list, since Run may have ended long before the bubbles go.
    engine::Routine Stay(std::vector<engine::Ref<engine::Object>> signs) const {
        co_await EventScenario::Wait(timeWait * 0.1f);
        // A bubble may have vanished together with its unit and is then left out. The others go
        // back to the pool for later use instead of being destroyed.
        for (const auto& sign : signs)
            if (sign) GameObjectPool::instance().DisposeObject(sign);
    }
};

}  // namespace
