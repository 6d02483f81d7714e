// What the rest of the game asks of the battle that is going on. The battle keeps it.
#pragma once

#include <optional>

#include "core/enums/sides.h"

// What the player, or the computer in the player's place, is doing. Event scripts name these.
ENUM(ControlStatus, IDLE, TURN_START, SELECT_UNIT, MOVING, MOVED, ATTACK, ARTIFICE, USEITEM, DOSOMETHING,
     PINCER, END_OWN_TURN, MULTI_TARGET_ATK, MULTI_TARGET_ART, DONE, CHECK_RESULT, TURN_TRANSITION,
     QUICK_ARTIFICE, QUICK_USEITEM, USER_SPELL, ARENA_SETTING)

struct RunningBattle {
    std::optional<ControlStatus> controlStatus = {};            // none outside of battles
    Zorvik::UnitSide currentTurnOwner = Zorvik::UnitSide::NUM;  // whose turn it is; NUM outside of battles
    int currentTurn = 0, prevTurn = 0;                          // below 0 before the first
    Zorvik::Weather weather = Zorvik::Weather::serenity;
    int turnLimitation = 0;
    bool isBattleStart = false, isEndBattle = false;
    bool isAllControlMode = false;      // the player moves every side
    bool isEntrust = false;             // the computer moves the player's side …
    bool isUserMode = false;            // … or the player does
    int controlSkillId = 0;             // chosen
    int controlItemId = 0;              // chosen
    int lastControlItemId = 0;          // used last
    int ownerActionCount = 0;           // actions that the player's units have completed in this turn
    int usedUndoActionCountByTurn = 0;  // actions that the player has taken back in this turn

    // What the player has used and paid for so far: kept when the battle is left.
    struct Used {
        bool AIModeSilverPaid = false;
        int usedUndoActionCount = 0;
        int turnExtended = 0;
        bool fastforwardPaid = false;
        float battlePlayTime = 0;  // in seconds
        bool unitExpBoost = false;
    };
    Used used = {};

    bool isOwnGroupFirst = true;  // before the enemy's, in each turn

    // In battles where units take turns one by one: whose turn it is, by its side, its index and its place in
    // that order.
    bool isOrderedUnitTurn = false;
    std::uint32_t unitInTurn = 0;
    int currentUnitIdx = 0;
    std::optional<Zorvik::UnitSide> unitTurnOwner = {};
    bool hasQueuedUnits = false;  // of the player's own, that wait to take another's place

    // The unit that is selected.
    struct ControllingUnit {
        Zorvik::UnitSide side = Zorvik::UnitSide::OWN;
        bool isDone = false;     // has acted in this turn
        bool isItsTurn = false;  // it is the one whose turn it is
        bool canAttack = false, canUseArtifice = false, hasQuickArtifice = false;
        bool canUseItem = false;    // and its player has some
        bool canPincer = false;     // somebody who is near enough
        bool canBeChanged = false;  // for one that waits
    };
    std::optional<ControllingUnit> controllingUnit = {};
};

inline RunningBattle runningBattle;
