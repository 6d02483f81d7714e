// Gates, fires, towers and whatever else stands on tiles. A file for each kind says which states there are,
// how one leads to another, and as what ground the tiles count meanwhile.
//
// Objects belong to GeoMan and stay for the whole battle; one that is gone is only inactive.
#pragma once

#include "battle/field/map_files.h"
#include "battle/record/history_element.h"

class MapObjectFigure;
struct MapObject;

class BattleMapObject : public engine::Living {
public:
    using UnitSide = Zorvik::UnitSide;
    CLASS_ENUM(ChangeResult, SUCCEED = 0, WRONG_TYPE = 10001, WRONG_VALUE = 10002,
               NOT_IMPLEMENTED_STATUS_ID = 10003)
    static constexpr int destroyStatusId = 99;  // event scripts take an object off the map with this state

    BattleMapObject(const MapObject& row, const MapObjectProperty& property, MapObjectPlacement placement,
                    const std::vector<IntVector2>& cells);
    // Called once the object stands on the map, with its unit.
    void Start();

    int mapObjectId() const { return placement.id; }
    IntVector2 pivotPos() const { return m_cells.front().gridPos; }  // the first of the object's tiles
    const MapObject& row;
    const MapObjectProperty& property;
    const MapObjectPlacement placement;
    UnitData* unitData = nullptr;  // the unit that the object also is, if any

    struct Cell {
        IntVector2 gridPos;
        int tileId = 0;  // the type that the tile has while this isn't 0
    };
    const std::vector<Cell>& cells() const { return m_cells; }
    int GetTileId(IntVector2 gridPos) const;

    bool isActive() const { return m_isActive; }
    void SetActive(bool active);

    int currentState() const { return m_currentState; }
    // Moves the object on to a state and those that follow it. A recorded change can be undone.
    ChangeResult ChangeStatus(int newStatusId, bool record);
    // Changes to the state that the object's behaviour has for this value of a condition type.
    ChangeResult ChangeStatus(std::string_view type, std::string_view value, bool record);
    // Changes the state for an event script: any state brings the object back onto the map, but for
    // destroyStatusId, which takes it off. Answers the state before.
    int ChangeStatusByEvent(int state);

    UnitSide owner() const { return m_owner; }
    UnitSide ChangeOwner(UnitSide side);  // answers the owner before

    // UpdateConditionCheckers watches what the object's conditions are about, from now on;
    // DetachConditionCheckers ends that.
    void UpdateConditionCheckers();
    void DetachConditionCheckers();
    // Moves the object on to the state that belongs to its unit's HP. This happens by itself once a unit has
    // acted; scripts, whose story goes on before that, call it.
    void CheckHP();

    engine::Ref<MapObjectFigure> figure;

    // A unit that has acted takes the objects on its tile for its side.
    static void CaptureBattleMapObjects(const UnitData& unit);

private:
    void Enter(int statusId);
    void LeaveGround();
    void ChangeUnitSize(const MapObjectStatus& status);
    void FollowHP(bool hasLost, bool hasGained, bool record);
    void ShowHP();
    void CheckTurn();
    void CheckTurnWithSide();
    void CheckTurnCondition(std::string_view type);
    void CountTurnsFromNow();
    void CheckWeather();
    float HPPercent() const;

    std::vector<Cell> m_cells;
    bool m_isActive = true;
    int m_currentState = 0;
    UnitSide m_owner = UnitSide::NUM;

    int m_goneTurn = -1;  // the turn in which the object went off the map
    // The turn and the owner with which watching the conditions began.
    int m_startTurn = 0;
    UnitSide m_startOwner = UnitSide::NUM;
    float m_lastHPPercent = 100;
};
