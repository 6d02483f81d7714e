// What the rest of the game asks of the battle that is going on. The battle keeps it.
#pragma once

#include <algorithm>
#include <optional>

#include "core/enums/sides.h"

// What the player, or the computer in the player's place, is doing. Event scripts name these.
ENUM(ControlStatus, IDLE, TURN_START, SELECT_UNIT, MOVING, MOVED, ATTACK, ARTIFICE, USEITEM, DOSOMETHING,
     PINCER, END_OWN_TURN, MULTI_TARGET_ATK, MULTI_TARGET_ART, DONE, CHECK_RESULT, TURN_TRANSITION,
     QUICK_ARTIFICE, QUICK_USEITEM, USER_SPELL, ARENA_SETTING)

struct RunningBattle {
    std::optional<ControlStatus> controlStatus = {};            // none outside of battles
    Zorvik::UnitSide currentTurnOwner = Zorvik::UnitSide::NUM;  // whose turn it is; NUM outside of battles
    int currentTurn = -1, prevTurn = -1;                        // from 0 on; below it before the first
    Zorvik::Weather weather = Zorvik::Weather::serenity;
    int originalTurnLimitation = 0;  // that of the map; 0: not known yet
    int turnLimitation() const { return originalTurnLimitation + used.turnExtended; }
    int remainedTurn() const { return std::max(originalTurnLimitation - currentTurn - 1, 0); }
    bool isBattleStart = false, isEndBattle = false;
    bool isTimeOver = false;  // it has ended by the clock, and is lost

    // Who moves: the player, or the computer.
    bool isAllControlMode = false;                    // the player moves every side
    bool entrustTurn = false, entrustBattle = false;  // the player leaves it to the computer, for so long
    bool isEntrust() const;                           // … or the arena does
    bool isUserMode() const;                          // the player moves now
    bool canTouchUnits = false;                       // … and chooses a unit by touching it
    bool isFastforwardOn = false;                     // as the player has set it …
    bool fastforward() const;                         // … and whether the battle goes so fast now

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
