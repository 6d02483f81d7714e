// Commands of the arena: units return to their starting tiles, the computer gets its orders, and heroes who
// meet speak.

#include "battle/ai/ai_orders.h"
#include "battle/flow/control_flow.h"
#include "battle/record/unit_records.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/enums/signs.h"
#include "data/tables/arena.h"
#include "data/tables/units.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/my_user_data.h"
#include "script/commands/dialogue.h"
#include "script/commands/ongoing.h"
#include "script/event_scenario.h"

using Zorvik::UnitSide;

namespace {

using enum UnitData::SpecificCount;
int CountOf(const UnitData& unit, UnitData::SpecificCount count) {
    return unit.specificCounts[static_cast<std::size_t>(count)];
}
// The starting tile lies in two of the unit's counters, so it can be read wherever the unit now
// stands.
IntVector2 StartOf(const UnitData& unit) { return {CountOf(unit, StartPosX), CountOf(unit, StartPosY)}; }

// Sends living, active units back to their starting tiles in up to two passes, one walk after
// another; outside the arena it does nothing.
struct EventCmd542 final : EventCmdBase {
    COMMAND(EventCmd542, 542, "ArenaResetPosition", targetUnitInfo)
    TargetInfo targetUnitInfo;

    engine::Routine Run() override {
        if (!TheBattle().isArenaMode()) co_return;
        std::vector<UnitData*> units = targetUnitInfo.GetUnits();
        std::erase_if(units, [](const UnitData* unit) { return unit->IsDead() || !unit->isActive(); });
        // A unit whose starting tile is taken waits for the second pass, which also sends the unit that still
        // stands there to its own tile.
        for (const bool isLast : {false, true}) {
            // The first pass goes from the last unit to the first, and the second turns the
            // waiting ones round again. With A, B and C the first pass takes C, B, A; if C and A
            // must wait, the second takes A, then C.
            std::ranges::reverse(units);
            std::vector<UnitData*> waiting;
            for (UnitData* const unit : units) {
                UnitData* const other = UnitCommonFunc::GetUnitDataByGridPos(StartOf(*unit), true);
                // A unit that already stands on its starting tile doesn't block itself; it goes on
                // to the move and its direction.
                if (other && other != unit) {
                    if (!isLast) {
                        waiting.push_back(unit);
                        continue;
                    }
                    // Two units on each other's tiles both wait in the first pass. Here the second
                    // pass breaks the deadlock: the one in the way is put on its own tile at once,
                    // and then the other walks. Its old tile is read first because the record
                    // needs it after SetGridPos.
                    const IntVector2 from = other->gridPos();
                    other->SetGridPos(StartOf(*other));
                    BattleRecorder::Manager::RecordMovement(*other, from, other->faceDirection);
                }
                co_await Turns().MoveByEvent(unit, StartOf(*unit));
                BattleRecorder::Manager::RecordChangeDirection(
                    *unit, static_cast<Zorvik::UnitDirection>(CountOf(*unit, StartDir)));
            }
            units = std::move(waiting);
        }
    }
};

// An own unit gets its orders from the preset in its arena record, an enemy from the setting of
// its entry in the level; where a row is missing, the orders stay as they are.
struct EventCmd544 final : EventCmdBase {
    COMMAND(EventCmd544, 544, "ArenaAISetting")
    void Do() override {
        const auto level = Mine().userArenas->GetCurrentArenaLevel();
        if (!level) return;
        // The target that the unit already has is kept.
        const auto order = [](UnitData* unit, int ai) {
            if (const ArenaAI* const row = Rows<ArenaAI>()[ai]; unit && row)
                SetUnitAiInfo(*unit, row->ai, unit->aiOrders.target);
        };
        for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(UnitSide::OWN))
            if (const auto& known = Mine().userArenaUnits->GetArenaUnit(&unit->userUnit()))
                if (const ArenaPreset* const preset = Rows<ArenaPreset>()[known->presetId])
                    order(unit, preset->ai);
        for (const ArenaUnitEntry& enemy : level->npcGroup)
            if (const ArenaNPCSetting* const setting = Rows<ArenaNPCSetting>()[enemy.settingId])
                order(TroopMan::instance().GetUnitID2Unit(enemy.unitId, "", UnitSide::ENEMY), setting->ai);
    }
};

// The dialog is chosen by the run's story, the stage's theme and the level.
struct EventCmd545 final : EventCmdBase {
    COMMAND(EventCmd545, 545, "ArenaDialog", speechType)
    EnumData::ArenaSpeechType speechType = EnumData::ArenaSpeechType::BattleStart;

    engine::Routine Run() override {
        const auto run = Mine().userArenas->GetCurrentArenaInfo();
        const auto level = Mine().userArenas->GetCurrentArenaLevel();
        const ArenaStage* const stage = level ? level->GetStagePd() : nullptr;
        const ArenaDialog* const dialog =
            run && stage
                ? PermanentDataUtil::GetArenaDialog(run->scenario, speechType, stage->theme, level->level)
                : nullptr;
        if (!dialog || !IsEverybodyThere(*dialog)) co_return;
        // The shorter list ends the dialogue: three speakers with two texts give two lines.
        for (int i = 0; i < dialog->speechUnit.size() && i < dialog->speech.size() && !IsUnheard(); ++i) {
            const Unit* const speaker = Rows<Unit>()[dialog->speechUnit[i]];
            // An unknown speaker loses its own line, and later texts keep their speakers.
            if (!speaker) continue;
            // A hero who isn't on the field can still speak: unit is null then, the id and face
            // stand for the hero, and the camera isn't asked to move.
            UnitData* const unit = TroopMan::instance().GetUnitID2Unit(speaker->id, "", UnitSide::OWN);
            const auto& hero = ArenaOwnData::instance().units->GetUserUnitFromID(speaker->id);
            const int face =
                PermanentDataUtil::GetFaceIdFromUnitIdAndSkinItemId(speaker->id, hero ? hero->skinItemId : 0);
            co_await SayLine({unit, speaker->id, "", face},
                             {.text = std::string(dialog->speech[i]),
                              .type = EnumData::DialogType{dialog->speechWindow.Nearest(i)},
                              .direct = EnumData::DialogPortraitPosition::AUTO,
                              .waiting = true,
                              .movesCamera = unit != nullptr});
        }
    }
    static bool IsEverybodyThere(const ArenaDialog& dialog) {
        // Where needAllUnit is above 0, a single absent speaker silences the whole dialogue.
        return dialog.needAllUnit <= 0 || std::ranges::all_of(dialog.speechUnit, [](int unitId) {
                   return TroopMan::instance().GetUnitID2Unit(unitId, "", UnitSide::OWN) != nullptr;
               });
    }
};

struct EventCmd737 final : EventCondition {
    COMMAND(EventCmd737, 737, "CheckArenaLevel", level, sign)
    int level = 0;
    EnumData::CompareSign sign = EnumData::CompareSign::EQUAL;
    bool Holds() override {
        // Without a run the condition fails whatever the sign. The run's level is the left side of
        // the comparison, the script's the right.
        const auto run = Mine().userArenas->GetCurrentArenaInfo();
        return run && EnumData::CheckCompare(run->curLevel, level, sign);
    }
};

}  // namespace
