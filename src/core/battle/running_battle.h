// The running battle, for the rest of the game. The battle keeps these values.
#pragma once

#include <algorithm>
#include <optional>

#include "core/enums/sides.h"

// The current step of the player, or of the computer in the player's place. Event scripts use these names.
ENUM(ControlStatus, IDLE, TURN_START, SELECT_UNIT, MOVING, MOVED, ATTACK, ARTIFICE, USEITEM, DOSOMETHING,
     PINCER, END_OWN_TURN, MULTI_TARGET_ATK, MULTI_TARGET_ART, DONE, CHECK_RESULT, TURN_TRANSITION,
     QUICK_ARTIFICE, QUICK_USEITEM, USER_SPELL, ARENA_SETTING)

struct RunningBattle {
    std::optional<ControlStatus> controlStatus = {};  // none outside of battles
    // the side whose turn it is; NUM outside of battles
    Zorvik::UnitSide currentTurnOwner = Zorvik::UnitSide::NUM;
    int currentTurn = -1, prevTurn = -1;  // from 0; -1 before the first turn
    Zorvik::Weather weather = Zorvik::Weather::serenity;
    int originalTurnLimitation = 0;  // the map's turn limit; 0 while it isn't known
    int turnLimitation() const { return originalTurnLimitation + used.turnExtended; }
    int remainedTurn() const { return std::max(originalTurnLimitation - currentTurn - 1, 0); }
    bool isBattleStart = false, isEndBattle = false;
    bool isTimeOver = false;  // the battle's time is up, and it is lost

    // Members that tell whether the player or the computer gives the orders.
    bool isAllControlMode = false;  // the player moves every side
    // Auto-play, switched on by the player: entrustTurn ends with the turn.
    bool entrustTurn = false, entrustBattle = false;
    bool isEntrust() const;   // the computer leads the player's units: by the player's wish, or in the arena
    bool isUserMode() const;  // the player gives the orders now
    bool canTouchUnits = false;    // the player may choose a unit by touching it
    bool isFastforwardOn = false;  // the player has switched fast-forward on
    bool fastforward() const;      // whether the battle is hurried now

    int controlSkillId = 0;             // the skill that the player has chosen
    int controlItemId = 0;              // the item that the player has chosen
    int lastControlItemId = 0;          // the item that was used last
    int ownerActionCount = 0;           // actions that the player's units have completed in this turn
    int usedUndoActionCountByTurn = 0;  // actions that the player has taken back in this turn

    // The player's uses and payments in this battle, which are saved with it.
    struct Used {
        bool AIModeSilverPaid = false;
        int usedUndoActionCount = 0;
        int turnExtended = 0;
        bool fastforwardPaid = false;
        float battlePlayTime = 0;  // in seconds
        bool unitExpBoost = false;
    };
    Used used = {};

    bool isOwnGroupFirst = true;  // whether the player's side acts first in each turn

    // In battles where units take turns one by one: the unit whose turn it is, by its side, its index and its
    // place in the order.
    bool isOrderedUnitTurn = false;
    std::uint32_t unitInTurn = 0;
    int currentUnitIdx = 0;
    std::optional<Zorvik::UnitSide> unitTurnOwner = {};
    bool hasQueuedUnits = false;  // some of the player's units wait to take another's place

    // The unit that is selected.
    struct ControllingUnit {
        Zorvik::UnitSide side = Zorvik::UnitSide::OWN;
        bool isDone = false;     // the unit has acted in this turn
        bool isItsTurn = false;  // it is this unit's turn
        bool canAttack = false, canUseArtifice = false, hasQuickArtifice = false;
        bool canUseItem = false;    // the unit can use items, and the player has some
        bool canPincer = false;     // an ally stands near enough for a pincer attack
        bool canBeChanged = false;  // a waiting unit can take this one's place
    };
    std::optional<ControllingUnit> controllingUnit = {};
};

inline RunningBattle runningBattle;
