// Sets up the field of a battle from its map's file, and brings units onto it.
#pragma once

#include "battle/field/map_files.h"
#include "core/enums/units.h"

class UnitData;
class UserUnit;

// A unit as it joins the battle.
struct NewUnit {
    int unitId = 0;         // Units id
    std::string nick = {};  // by which event scripts call it; empty: its own name
    Zorvik::UnitSide unitSide = Zorvik::UnitSide::ENEMY;
    IntVector2 deployPos;
    Zorvik::UnitDirection direction = Zorvik::UnitDirection::front;
    bool hiddenByEvent = false;
    Zorvik::TroopsGrade troopsGrade = Zorvik::TroopsGrade::Common;
    int bfIndex = -1, group = 0;  // in the map's plan
    int aiType = 11;
    bool isMapObjectUnit = false;
    IntVector2 unitSize{1, 1};

    // The hero: the player's own when there is one of that serial and name. UnitSpawn finds these by itself.
    std::uint64_t unitSrl = 0;
    int exp = 0, jobLevel = 1, tier = 0;
    int levelCorrect = 0, aiPriorityCorrect = 0;

    static NewUnit Of(const UserUnit& hero);  // who stands nowhere yet
};

class MapLoader : public SceneSingleton<MapLoader> {
public:
    // Once in a battle's scene, before any unit is there. False without a file: the map is empty.
    bool Load(int battleMapId);
    const BattleMapFile& file() const { return m_file; }  // for what only the eye sees

    // ---- Units

    struct SpawnLevel {
        int level = 0;  // above or below the average of the player's deck, unless one of these holds:
        bool isSoldier = false, isOwnNPC = false, forceAbsoluteLevel = false;
    };
    UnitData& UnitSpawn(NewUnit unit, SpawnLevel level);
    UnitData& InstantiateNewUnit(const NewUnit& unit);
    // One of the player's own, as it is arranged for the defence.
    UnitData& InstantiateArrangedUnit(NewUnit unit);
    // Whoever recalls a double (passive 180) gets it once all units are there: of its kind, beside it, and
    // always on the player's side. None for others, and for doubles.
    UnitData* CreateCloneUnit(const UnitData& unit);
    void RecallDoubles();  // of all who have none yet: is recorded

    // ---- The level at which the computer's units fight

    struct LevelBounds {
        int minLv, maxLv, lvCorrect;
        int minLvH, maxLvH, lvCorrectH;  // for hard scenarios; -1: like the others, 20 levels up
        int lvCorrectC, lvClassicMy;     // for classic ones
    };
    static std::vector<int> GetDeckLevels();
    static int GetAdjustedLevelAvg(const LevelBounds& bounds);
    static int GetLevelCorrected(int deckLevelAvg, int levelCorrect, int jobType);

    // ---- Marks on tiles

    std::vector<IntVector2> destinations;
    engine::Event<> OnMarksChanged;  // told by whoever changes them

private:
    BattleMapFile m_file;
};
