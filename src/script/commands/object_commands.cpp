// Objects on the battle map: things that come, change and go, fire, ways from place to place.

#include "battle/effects/effect_create_object.h"
#include "battle/field/battle_map_object.h"
#include "battle/field/ignition.h"
#include "battle/field/map_common_func.h"
#include "battle/field/map_loader.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/magic_effects.h"
#include "battle/units/unit_data.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/format.h"
#include "data/kinds.h"
#include "data/tables/battle_maps.h"
#include "data/tables/map_objects.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "player/land/user_towns.h"
#include "player/user_data.h"
#include "player/user_data_set.h"
#include "player/user_data_util.h"
#include "script/castle_size.h"
#include "script/commands/ongoing.h"
#include "script/commands/placements.h"
#include "script/commands/run_memory.h"
#include "script/event_records.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;
using Zorvik::ObjectSide;

namespace {

// Changes what stands on the battle map and keeps enough to take each change back. In the object
// commands Run handles the camera and the pause, _Apply notes the old state and makes the change,
// and _Revert takes the last note back. Undoing never deletes an object: it returns to its former
// state, and this constant is the state of one that was not there. Random placements are recorded
// as results, so a replay need not draw them again. The building commands in a map's script also
// tell how large a town's castle is.
constexpr int gone = BattleMapObject::destroyStatusId;

// The placement is a copy, so the values filled in here do not reach the caller.
BattleMapObject& Create(MapObjectPlacement placement) {
    const MapObject* const row = Rows<MapObject>()[placement.id];
    placement.appearance = 1;
    // An object whose row names a unit also takes part in the battle as a unit. An id without a
    // row counts as a plain object.
    placement.isUnit = row && row->unit != 0;
    const BattleMode mode = TheBattle().battleMode();
    // While a defence is being arranged, the objects belong to the player, whichever side the
    // script names.
    if (mode == BattleMode::DefenseDeck || mode == BattleMode::BattleFieldDefenseDeck)
        placement.side = ObjectSide::OWN;
    return GeoMan::instance().CreateNewMapObject(placement);
}

// Lets an object appear, changes it or takes it off the map, and can undo that.
struct ObjectCmd : RecordedCmd {
    int objectID = 0;       // MapObjects id
    int creationIndex = 0;  // not 0: the object goes
    int attribution = 0;    // the object's new state
    IntVector2 position;
    bool focus = false;  // the camera moves to the object first
    bool waiting = false;

    engine::Routine Run() override {
        auto* const camera = focus ? BattleCameraController::Main() : nullptr;
        if (camera) camera->MoveCamera(CoordinateSystem::convertGridPosToWorldPos(position));
        Do();
        if (waiting) co_await EventScenario::Wait(m_pause);
    }
    // Loading repeats the change alone. The camera and the pause belong to Run and are left out.
    bool _ApplyOnLoading() override {
        _Apply();
        return true;
    }
    void _Apply() override {
        // Looked up anew by id and tile each time, since another command may have put the object
        // there.
        m_object = GeoMan::instance().GetMapObjectByGridPos(objectID, position);
        // Must be settled before an object is created, because afterwards m_object is set in both
        // cases.
        const bool isChange = m_object != nullptr;
        // An object that exists but is inactive counts as gone, so undoing leaves it off the map.
        Before before{m_object && m_object->isActive() ? m_object->currentState() : gone};
        // States set by scripts start at 1: an attribution of 0 becomes 1, and 3 stays 3.
        const int state = std::max(attribution, 1);
        // There are four cases. An object that is there goes when creationIndex is not 0 and
        // otherwise changes to state. If none is there, it is created when creationIndex is 0, and
        // otherwise nothing happens.
        if (m_object)
            m_object->ChangeStatusByEvent(creationIndex != 0 ? gone : state);
        else if (creationIndex == 0)
            m_object = &CreateObject(state);
        // Just a newly created object brings a new unit into the turn. One that was already there
        // is merely changed.
        if (m_object && !isChange && m_object->unitData) EnterTurn(*m_object->unitData);
        // Scorched earth on the same tile moves on to another stage.
        BattleMapObject* const earth =
            isChange && m_feedsFire
                ? GeoMan::instance().GetMapObjectByGridPos(EffectCreateObject::scorchedEarth, position)
                : nullptr;
        if (earth && earth->isActive()) {
            before.earth = earth;
            // A stage of 2 becomes 12, for example. The value that ChangeStatusByEvent returns is
            // kept as the state to go back to.
            before.earthState = earth->ChangeStatusByEvent(earth->currentState() + 10);
        }
        // Noted even when nothing was found or changed, so that every _Apply leaves one entry for
        // the _Revert that belongs to it.
        m_before.Note(before);
    }
    // The note is taken before the object is tested, which keeps the two in step even without an
    // object. An object that _Apply created is set to gone, not deleted, and the scorched earth
    // goes back with it.
    void _Revert() override {
        const Before before = m_before.Take();
        if (m_object) m_object->ChangeStatusByEvent(before.state);
        if (before.earth) before.earth->ChangeStatusByEvent(before.earthState);
    }

protected:
    // Called when no object was found and one is wanted. The state passed in is at least 1.
    virtual BattleMapObject& CreateObject(int state) = 0;
    float m_pause = 0.1f;      // seconds, when the script waits
    bool m_feedsFire = false;  // a change of the object also changes the scorched earth on its tile

private:
    struct Before {
        int state = gone;
        BattleMapObject* earth = nullptr;  // the scorched earth, when it has changed too
        int earthState = 0;
    };
    BattleMapObject* m_object = nullptr;
    RunMemory<Before> m_before;
};

// A fire that no unit can pass.
struct EventCmd0x21 final : RecordedCmd {
    COMMAND(EventCmd0x21, 504, "ObjectCreate", position, state, option1, option2)
    IntVector2 position;
    int state = 0;         // 0: the fire appears
    bool option1 = false;  // the camera moves to the fire
    bool option2 = false;  // the script waits a moment
    engine::Routine Run() override {
        auto* const camera = option1 ? BattleCameraController::Main() : nullptr;
        if (camera) camera->MoveCamera(CoordinateSystem::convertGridPosToWorldPos(position));
        // Any other state creates nothing, but the camera still moves and the pause still takes
        // place.
        if (state == 0) Do();
        if (option2 && !runningScript.isFastForwardProcess) co_await engine::Seconds(0.1f);
    }
    void _Apply() override {
        constexpr int fire = ClientConst::MAP_OBJECT_FIRE;
        // Before the first run there is no object, so the note says gone, and undoing that run
        // puts the fire out.
        m_before.Note(m_object && m_object->isActive() ? m_object->currentState() : gone);
        // The first run creates the fire and keeps the pointer. Later runs wake the same object if
        // it is inactive, and leave a fire that is still burning alone.
        if (!m_object)
            m_object = &GeoMan::instance().CreateNewMapObject(
                {.id = fire, .pivotPos = position, .appearance = 1, .side = ObjectSide::ENEMY});
        else if (!m_object->isActive())
            m_object->ChangeStatusByEvent(0);
    }
    void _Revert() override {
        if (m_object) m_object->ChangeStatusByEvent(m_before.Take());
    }

private:
    BattleMapObject* m_object = nullptr;
    RunMemory<int> m_before;  // the object's state before each run
};

struct EventCmd0x58 final : ObjectCmd {
    COMMAND(EventCmd0x58, 505, "ObjectCreate", objectID, creationIndex, attribution, position, focus, waiting,
            side, name, useAbsoluteLevel, absoluteLevel)
    ObjectSide side = ObjectSide::ENEMY;
    std::string name;
    bool useAbsoluteLevel = false;
    int absoluteLevel = 0;
    EventCmd0x58() { m_feedsFire = true; }
    // _Apply and _Revert must skip under the same condition. If just one of them did, the notes in
    // the base class would no longer match the runs.
    void _Apply() override {
        if (!IsUnscouted()) ObjectCmd::_Apply();
    }
    void _Revert() override {
        if (!IsUnscouted()) ObjectCmd::_Revert();
    }

protected:
    BattleMapObject& CreateObject(int state) override {
        // The level is passed on just when useAbsoluteLevel is set. Otherwise absoluteLevel has no
        // effect, whatever the script gives.
        return Create({.id = objectID,
                       .pivotPos = position,
                       .initState = state,
                       .levelCorrect = useAbsoluteLevel ? absoluteLevel : 0,
                       .forceAbsoluteLevel = useAbsoluteLevel,
                       .name = name,
                       .side = side});
    }

private:
    // Scouts see the objects of a battle field in their first state.
    bool IsUnscouted() const {
        const BattleMode mode = TheBattle().battleMode();
        // An attribution of 0 or 1 leads to the first state anyway, so such commands run for
        // scouts too. From 2 on they would show a later state and are left out.
        return attribution > 1 && LoadedSceneCheckUtil::isRecon() &&
               (mode == BattleMode::BattleField || mode == BattleMode::BattleFieldDefenseDeck);
    }
};

// The MapObjects id of a building's look at a level, full or empty. Levels without a look of their own look
// like the first.
int LookOfBuilding(int mapObjectId, int level, bool isFull) {
    using Looks = MapObjectLevel;
    // This list and the next are read with the same index, so they need the same length and order.
    // The entry for a level stands at level - 1.
    constexpr int Looks::*full[] = {&Looks::objectLV01_0, &Looks::objectLV02_0, &Looks::objectLV03_0,
                                    &Looks::objectLV04_0, &Looks::objectLV05_0, &Looks::objectLV06_0,
                                    &Looks::objectLV07_0, &Looks::objectLV08_0, &Looks::objectLV09_0,
                                    &Looks::objectLV10_0};
    constexpr int Looks::*empty[] = {&Looks::objectLV01_1, &Looks::objectLV02_1, &Looks::objectLV03_1,
                                     &Looks::objectLV04_1, &Looks::objectLV05_1, &Looks::objectLV06_1,
                                     &Looks::objectLV07_1, &Looks::objectLV08_1, &Looks::objectLV09_1,
                                     &Looks::objectLV10_1};
    const Looks* const looks = Rows<MapObjectLevel>()[mapObjectId];
    if (!looks) throw std::runtime_error(Format("mapObjectLevels has no row {0}", mapObjectId));
    // Level 3 reads entry 2. Level 0 gives -1, which as an unsigned number is huge, so one
    // comparison catches levels that are too low as well as those above 10. These get the full
    // look, even if isFull is false.
    const auto place = static_cast<std::size_t>(level - 1);
    if (place >= std::size(full)) return looks->objectLV01_0;
    return looks->*(isFull ? full : empty)[place];
}

// One of a town's buildings.
struct EventCmd520 final : ObjectCmd {
    COMMAND(EventCmd520, 520, "LevelObject", objectID, creationIndex, attribution, position, focus, waiting,
            objectType)
    EnumData::TownBuildingType objectType = {};
    EventCmd520() { m_pause = 0.5f; }

protected:
    BattleMapObject& CreateObject(int state) override {
        return Create({.id = LookInTown(),
                       .pivotPos = position,
                       .initState = state,
                       .levelCorrect = LevelOfFacility(),
                       .isCastle = true});
    }

private:
    // Without an opponent's town, or when the player arranges a defence, the script's own id is
    // used unchanged.
    int LookInTown() const {
        const SceneDataPipe& battle = TheBattle();
        const auto& town = battle.opponentTown;
        if (!town || battle.isDefenseDeckMode()) return objectID;
        using EnumData::GoodsType;
        using enum EnumData::TownBuildingType;
        // The castle's look follows the town's durability, which is used as if it were a level.
        if (objectType == CASTLE) return LookOfBuilding(objectID, town->durability, true);
        // Buildings other than the two storages have no level here. The 0 is outside the list, so
        // LookOfBuilding returns the first look.
        if (objectType != FOOD_STORAGE && objectType != SILVER_STORAGE)
            return LookOfBuilding(objectID, 0, true);
        constexpr int looksFull = 60;  // percent
        const GoodsType goods = objectType == FOOD_STORAGE ? GoodsType::Food : GoodsType::Silver;
        // A storage looks full from 60 percent on: at 59 it still has the empty look of its level.
        return LookOfBuilding(objectID, town->GetBuildingLevel(objectType),
                              town->GetHarverstableRate(goods) >= looksFull);
    }
    // The level of a building that fights: it grows with the town's defenders, as far as the castle allows.
    int LevelOfFacility() const {
        const MapObject* const row = Rows<MapObject>()[objectID];
        const Unit* const unit = row ? Rows<Unit>()[row->unit] : nullptr;
        // The rule below is for units of the Facility group. An object without a unit, or with one
        // of another group, has level 1.
        if (!unit || !Util::IsJobTypeGroup(unit->jobType, EnumData::JobTypeGroup::Facility)) return 1;
        const SceneDataPipe& battle = TheBattle();
        const bool isOwn = battle.isDefenseDeckMode();
        const int townId = isOwn ? ActingTownId() : battle.opponentTown ? battle.opponentTown->id : 0;
        const UserData* const owner = UserDataSet::instance().GetUserData(
            UserDataUtil::Side2UId(isOwn ? Zorvik::UnitSide::OWN : Zorvik::UnitSide::ENEMY));
        if (!owner) return 1;
        // The stronger of the two averages counts, whether it comes from the soldiers' deck or the
        // defence deck.
        const int deck =
            std::max(owner->GetSoldierDeckLevelAvg(townId), owner->GetDefenseDeckLevelAvg(townId));
        const int castle = owner->towns->GetTownBuildingLevel(townId, EnumData::TownBuildingType::CASTLE);
        // With a castle of level 5 and a deck average of 30 the level is 35. With an average of 50
        // the sum is 55, but the limit of 8 * 5 holds it at 40.
        return std::min(castle + deck, 8 * castle);
    }
};

// An object that chance has placed or removed: the record repeats the result without drawing again.
class ObjectScattered final : public BattleRecorder::Action {
public:
    ObjectScattered(int id, IntVector2 at, int state, ObjectSide side)
        : m_id(id), m_at(at), m_state(state), m_side(side) {}
    RECORD(ObjectScattered, 72, m_id, m_at, m_state, m_side)
    bool NeedToRecord() const override { return m_object != nullptr; }
    void _Apply() override {
        m_object = GeoMan::instance().GetMapObjectByGridPos(m_id, m_at);
        // Taken before the change below. One value is enough, because EventCmd531 makes a new
        // action for each result.
        m_before = m_object && m_object->isActive() ? m_object->currentState() : gone;
        // If nothing stands there and the state is gone, m_object stays null, and NeedToRecord
        // then reports that there is nothing to keep.
        if (m_object)
            m_object->ChangeStatusByEvent(m_state);
        else if (m_state != gone)
            m_object = &Create({.id = m_id, .pivotPos = m_at, .initState = m_state, .side = m_side});
    }
    void _Revert() override {
        if (m_object) m_object->ChangeStatusByEvent(m_before);
    }

private:
    int m_id = 0;  // MapObjects id
    IntVector2 m_at;
    int m_state = 0;
    ObjectSide m_side{};
    BattleMapObject* m_object = nullptr;
    int m_before = gone;
};

struct EventCmd531 final : EventCmdBase {
    COMMAND(EventCmd531, 531, "RandomObject", objectInfo, useArea, position, startPosition, endPosition, rate)
    struct MapObjectInfo {
        int objectId = 0, creation = 0, attribute = 0;
        ObjectSide side = {};
        PARAMETERS(objectId, creation, attribute, side)
    };
    std::vector<MapObjectInfo> objectInfo;  // one of these is drawn for each place
    bool useArea = false;                   // true: each tile of the area is tried, false: those of position
    std::vector<IntVector2> position;
    IntVector2 startPosition, endPosition;
    int rate = 0;  // in percent

    // The draws (whether, where, what) must keep their order and number: replays depend on them.
    void Do() override {
        if (!useArea) {
            // The list's length sets the number of tries, but the tile of each is drawn. With
            // three positions there are three tries, and one tile can be drawn twice while another
            // is left out.
            for (std::size_t i = 0; i < position.size(); ++i)
                if (Draws()) Set(Any(position));
            return;
        }
        // The corners can be given in any order: 7 and 3 become 3 to 7. Both ends belong to the
        // area.
        const auto [left, right] = std::minmax(startPosition.x, endPosition.x);
        const auto [top, bottom] = std::minmax(startPosition.y, endPosition.y);
        for (int x = left; x <= right; ++x)
            for (int y = top; y <= bottom; ++y)
                if (Draws()) Set({x, y});
    }
    bool Draws() const { return RandomGenerater::Next(100, false) <= rate; }
    // The list must not be empty. Set tests objectInfo beforehand, and Do draws from position just
    // inside a loop over that list.
    template <class T>
    static const T& Any(const std::vector<T>& list) {
        return list[static_cast<std::size_t>(RandomGenerater::Next(static_cast<int>(list.size()), false))];
    }
    void Set(IntVector2 at) const {
        if (objectInfo.empty()) return;
        const MapObjectInfo& info = Any(objectInfo);
        // As in ObjectCmd, a creation other than 0 removes the object, and an attribute below 1
        // becomes 1.
        const int state = info.creation != 0 ? gone : std::max(info.attribute, 1);
        const auto change = std::make_shared<ObjectScattered>(info.objectId, at, state, info.side);
        // Has to come before Record, because NeedToRecord is true just after _Apply has found or
        // made an object.
        change->_Apply();
        BattleRecorder::Manager::Record(change);
    }
};

struct EventCmd529 final : EventCmdBase {
    COMMAND(EventCmd529, 529, "Flamer", spawnType, targetUnitInfo, position, range, count)
    int spawnType = 0;  // 0: around position, 1: around the unit
    TargetInfo targetUnitInfo;
    IntVector2 position, range, count;  // count: the fewest and the most fires

    engine::Routine Run() override {
        const UnitData* const unit = spawnType == 1 ? targetUnitInfo.GetUnit() : nullptr;
        // Returns before the first draw, so a missing unit uses up no random numbers.
        if (spawnType != 0 && !unit) co_return;
        if (count.y < count.x) count.Swap();
        // The upper bound is not drawn itself, hence the + 1: a count of 2 and 4 gives 2, 3 or 4
        // fires.
        int left = RandomGenerater::Next(count.x, count.y + 1, false);
        // The larger side of range decides, less the tile in the middle: a range of 3 by 2
        // searches 2 rings.
        const int rings = std::max(range.x, range.y) - 1;
        for (const IntVector2 at :
             MapCommonFunc::GetClockwiseNearestPositions(unit ? unit->gridPos() : position, rings, true)) {
            if (left <= 0) break;
            const float rate = Battle::Ignition::GetIgnitionRate(at);
            // A tile that does not catch fire costs nothing from left, and the search goes on to
            // the next one. If the tiles run out first, there are fewer fires than were drawn.
            if (rate < static_cast<float>(RandomGenerater::NextDouble(false))) continue;
            --left;
            // A tile that passed the draw has already been counted, even if Ignite starts no new
            // fire there. A unit is burnt just by a new one.
            const bool isNew = Battle::Ignition::Ignite(Battle::Ignition::spreadingFire, at);
            UnitData* const victim = isNew ? UnitCommonFunc::GetUnitDataByGridPos(at, true) : nullptr;
            // The burning is awaited before the next tile is tried, so its effects and the later
            // draws keep their order.
            if (victim) co_await Turns().Carry(Battle::Ignition::Burn(*victim));
        }
        if (!runningScript.isFastForwardProcess) co_await EventScenario::Wait(0.1f);
    }
};

// A spawner, which brings further units: a building, or a unit that does nothing else.
struct EventCmd528 final : PlacementCmd {
    COMMAND(EventCmd528, 528, "Spawner")
    SpawnInfo info;
    // COMMAND names no parameters here. The values come from the SpawnInfo children, which fill
    // the one info.
    void ImportXmlData(const ScriptElement& script) override {
        for (const ScriptElement& element : script.Children("SpawnInfo")) {
            element.Read("ObjectId", info.objectId);
            element.Read("UnitId", info.unitId);
            element.Read("Level", info.unitLevel);
            element.Read("UnitAi", info.unitAi);
            element.Read("Position", info.pos);
            element.Read("Variable", info.triggerVariable);
            element.Read("Creature", info.creatureId);
            element.Read("CreatureLevel", info.creatureLevel);
            element.Read("Amount", info.spawnAmount);
            element.Read("Direction", info.spawnDirection);
            element.Read("Ai", info.aiIndex);
        }
    }
    void _Apply() override {
        // An objectId without a row means that the spawner is a unit. The base class then does the
        // work and calls Place for it.
        if (!Rows<MapObject>()[info.objectId]) return PlacementCmd::_Apply();
        m_before.Note(m_object && m_object->isActive() ? m_object->currentState() : gone);
        if (m_object)
            m_object->ChangeStatusByEvent(0);
        else
            m_object = &GeoMan::instance().CreateNewMapObject({.id = info.objectId,
                                                               .pivotPos = info.pos,
                                                               .appearance = 1,
                                                               .isUnit = true,
                                                               .isCastle = true});
        // Done on each run, not just at creation, so a building that is set up again has its
        // orders and spawn data too.
        if (m_object->unitData) MakeSpawner(*m_object->unitData);
    }
    void _Revert() override {
        // _Apply sets m_object just for buildings, so a null pointer here means that the unit's
        // way was taken and the base class must undo it.
        if (!m_object) return PlacementCmd::_Revert();
        m_object->ChangeStatusByEvent(m_before.Take());
    }

protected:
    UnitData* Place() override {
        // An unknown unit yields null, and nothing is placed.
        const Unit* const row = Rows<Unit>()[info.unitId];
        if (!row) return nullptr;
        UnitData& unit = MapLoader::instance().UnitSpawn({.unitId = info.unitId,
                                                          .nick = Format("spawner_{0}", row->name),
                                                          .unitSide = Zorvik::UnitSide::ENEMYALLY,
                                                          .deployPos = info.pos,
                                                          .direction = info.spawnDirection,
                                                          .aiType = info.unitAi},
                                                         {.level = info.unitLevel});
        MakeSpawner(unit);
        return &unit;
    }

private:
    void MakeSpawner(UnitData& unit) const {
        unit.aiOrders.isSpawner = true;
        unit.spawnInfo = info;
    }
    BattleMapObject* m_object = nullptr;
    RunMemory<int> m_before;  // the object's state before each run
};

// A gate that carries the unit on entryPos to exitPos.
struct EventCmd530 final : EventCondition {
    COMMAND(EventCmd530, 530, "WarpZone", entryPos, exitPos, count, variable, noEffect)
    IntVector2 entryPos, exitPos;
    int count = 1;  // how often the gate works; 0: without end
    // the gate opens once this is set: a decision of the player's or a variable of the script
    int variable = 0;
    bool noEffect = false;

    engine::Routine Run() override {
        Do();
        constexpr float arrival = 1;  // seconds in which the arrival is seen
        // The pause is for a gate that has worked. One that stayed shut lets the script go on at
        // once.
        if (!isFailed && Turns().view && !runningScript.isFastForwardProcess)
            co_await EventScenario::Wait(arrival);
    }
    // This condition also acts: when it holds, the unit has already been moved and the move
    // recorded.
    bool Holds() override {
        SpawnInfo gate;  // the gate opens under the same condition as a spawner
        gate.triggerVariable = variable;
        // Fetched before _Apply, because afterwards the unit no longer stands on entryPos and
        // could not be found there for the effect.
        UnitData* const unit = UnitCommonFunc::GetUnitDataByGridPos(entryPos);
        // With a count of 2 the gate works while m_used is 0 or 1 and stays shut at 2. A count of
        // 0 skips this limit.
        if ((count > 0 && m_used >= count) || !gate.isActiveSpawner() || !unit) return false;
        _Apply();
        BattleRecorder::Manager::RecordEventExecution(*this);
        if (!noEffect) MagicEffects::ShowArrival(*unit);
        return true;
    }
    void _Apply() override {
        // Looks the unit up for itself, since it can also run without Holds before it.
        UnitData* const unit = UnitCommonFunc::GetUnitDataByGridPos(entryPos);
        ++m_used;
        // A missing unit is noted as null, so that the counter and the notes stay in step with
        // _Revert.
        m_carried.Note(unit);
        // The unit may land beside exitPos, as the tile has to suit its job type.
        if (unit)
            unit->SetGridPos(MapCommonFunc::GetSettableGridPosAsJobType(exitPos, unit->userUnit().jobType()));
    }
    void _Revert() override {
        --m_used;
        // The way back leads to entryPos itself, where the unit stood when the gate took it.
        if (UnitData* const unit = m_carried.Take()) unit->SetGridPos(entryPos);
    }

private:
    int m_used = 0;
    RunMemory<UnitData*> m_carried;
};

}  // namespace

// Reads the map's script without running it and looks for the command that places the castle.
// Without a map the scenes stay empty, the loop has nothing to visit, and the default size is
// returned.
IntVector2 Util::GetCastleSize(const UserTown& town) {
    const BattleMap* const map = Rows<BattleMap>()[town.townInfo->battleMap];
    EventScenes scenes;
    if (map) XmlImporter::Import(map->eventScript, scenes);
    for (const EventCmd520* const building : EventScenario::Find<EventCmd520>(scenes, 0)) {
        if (building->objectType != EnumData::TownBuildingType::CASTLE) continue;
        // The size belongs to the look, so the castle's look is chosen by durability in the same
        // way as in LookInTown.
        const MapObject* const castle =
            Rows<MapObject>()[LookOfBuilding(building->objectID, town.durability, true)];
        // The first castle found decides, and later ones are not looked at. A look without a row
        // gives the default size.
        return castle ? IntVector2(castle->row, castle->col) : IntVector2();
    }
    return {};
}
