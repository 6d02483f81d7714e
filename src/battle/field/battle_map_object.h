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
    static constexpr int destroyStatusId = 99;  // by which event scripts take it off the map

    BattleMapObject(const MapObject& row, const MapObjectProperty& property, MapObjectPlacement placement,
                    const std::vector<IntVector2>& cells);
    // Once it stands on the map, with its unit.
    void Start();

    int mapObjectId() const { return placement.id; }
    IntVector2 pivotPos() const { return m_cells.front().gridPos; }  // the first of its tiles
    const MapObject& row;
    const MapObjectProperty& property;
    const MapObjectPlacement placement;
    UnitData* unitData = nullptr;  // the unit that it also is

    struct Cell {
        IntVector2 gridPos;
        int tileId = 0;  // what the tile counts as while it isn't 0
    };
    const std::vector<Cell>& cells() const { return m_cells; }
    int GetTileId(IntVector2 gridPos) const;

    bool isActive() const { return m_isActive; }
    void SetActive(bool active);

    int currentState() const { return m_currentState; }
    // Moves on to a state and those that follow it. Recorded changes can be undone.
    ChangeResult ChangeStatus(int newStatusId, bool record);
    // … as a condition of its behaviour has it for a value.
    ChangeResult ChangeStatus(std::string_view type, std::string_view value, bool record);
    // … as event scripts do: any state brings it back onto the map, but for the one that takes it off.
    // Answers the state before.
    int ChangeStatusByEvent(int state);

    UnitSide owner() const { return m_owner; }
    UnitSide ChangeOwner(UnitSide side);  // answers the one before

    // Starts to watch what its conditions are about, from now on; or ends it.
    void UpdateConditionCheckers();
    void DetachConditionCheckers();

    engine::Ref<MapObjectFigure> figure;

    // A unit that has acted takes what it stands on for its side.
    static void CaptureBattleMapObjects(const UnitData& unit);

private:
    void Enter(int statusId);
    void ChangeUnitSize(const MapObjectStatus& status);
    void CheckHP();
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

    int m_goneTurn = -1;  // in which it went off the map
    // When it began to watch.
    int m_startTurn = 0;
    UnitSide m_startOwner = UnitSide::NUM;
    float m_lastHPPercent = 100;
};
