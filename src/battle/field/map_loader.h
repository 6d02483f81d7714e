// Sets up the field of a battle from its map's file, and brings units onto it.
#pragma once

#include "battle/field/map_files.h"
#include "core/enums/missions.h"
#include "core/enums/units.h"

class UnitData;
class UserUnit;
struct BattleMap;

// A unit as it joins the battle.
struct NewUnit {
    int unitId = 0;         // Units id
    std::string nick = {};  // event scripts call the unit by this name; empty: its own name
    Zorvik::UnitSide unitSide = Zorvik::UnitSide::ENEMY;
    IntVector2 deployPos;
    Zorvik::UnitDirection direction = Zorvik::UnitDirection::front;
    bool hiddenByEvent = false;
    Zorvik::TroopsGrade troopsGrade = Zorvik::TroopsGrade::Common;
    int bfIndex = -1, group = 0;  // the unit's place and group in the map's plan
    int aiType = 11;
    bool isMapObjectUnit = false;
    IntVector2 unitSize{1, 1};

    // The unit's hero: the player's own when there is one of that serial and name. UnitSpawn finds these
    // values by itself.
    std::uint64_t unitSrl = 0;
    int exp = 0, jobLevel = 1, tier = 0;
    int levelCorrect = 0, aiPriorityCorrect = 0;
    const UserUnit* doubled = nullptr;  // the hero whose double the unit is

    static NewUnit Of(const UserUnit& hero);  // the new unit stands nowhere yet
};

class MapLoader : public SceneSingleton<MapLoader> {
public:
    // Called once in a battle's scene, before any unit is there. False when the map has no file: it is empty
    // then.
    bool Load(int battleMapId);
    const BattleMapFile& file() const { return m_file; }  // also has the decorations, which are only seen

    // ---- Units

    struct SpawnLevel {
        int level = 0;  // above or below the average of the player's deck, unless a flag below is set
        bool isSoldier = false, isOwnNPC = false, forceAbsoluteLevel = false;
    };
    UnitData& UnitSpawn(NewUnit unit, SpawnLevel level);
    UnitData& InstantiateNewUnit(const NewUnit& unit);
    // Makes one of the player's own units, as it is arranged for the defence.
    UnitData& InstantiateArrangedUnit(NewUnit unit);
    // Makes the double of a unit that recalls one (passive 180), once all units are there: of the same kind,
    // beside the unit, and always on the player's side. None for other units, and for doubles.
    UnitData* CreateCloneUnit(const UnitData& unit);
    void RecallDoubles();  // makes all doubles that are still missing, and records them

    // ---- The level at which the computer's units fight

    struct LevelBounds {
        int minLv, maxLv, lvCorrect;
        int minLvH, maxLvH, lvCorrectH;  // for hard scenarios; -1: like the others, 20 levels up
        int lvCorrectC, lvClassicMy;     // for classic scenarios
    };
    static LevelBounds BoundsOf(const BattleMap& map);
    static std::vector<int> GetDeckLevels();
    static int GetAdjustedLevelAvg(const LevelBounds& bounds);  // against the picked heroes
    static int GetAdjustedLevelAvg(const LevelBounds& bounds, const std::vector<int>& levels,
                                   EnumData::ScenarioModeLevel mode, bool isInstance = false);
    static int GetLevelCorrected(int deckLevelAvg, int levelCorrect, int jobType);

    // ---- Marks on tiles

    std::vector<IntVector2> destinations;
    engine::Event<> OnMarksChanged;  // raised by code that changes the marks

private:
    BattleMapFile m_file;
};
