#pragma once

#include "data/columns.h"

// A step of the tutorial.
struct TutorialFlow {
    int id;
    int type;          // 0: a scenario step; 1: a battle step; a step of any other type starts nothing
    Text EventScript;  // the event script of the step
    int battleMap;     // the battle map of a battle step (a BattleMaps id)
    int nextId;        // id of the step that follows; 0 or an id without a row ends the tutorial
    Text placeName;
    int year;  // the year (of the common era) of the step's setting; 0: the caption reads "(연도미상)"
    Text eraName;  // the name of the era of the setting
    int eraYear;   // the year within that era
    int mission1;  // first mission id of the step; 0 or below: none
    int mission2;  // second mission id; 0 or below: none
    int mission3;  // third mission id; 0 or below: none
    int type1, reward1;
    COLUMNS(id, type, EventScript, battleMap, nextId, placeName, year, eraName, eraYear, mission1, mission2,
            mission3, type1, reward1)
};

struct TutorialUI {
    int id;
    Texts scene;  // the names of the scenes in which the entry applies, compared ignoring case
    Text head;   // the name or path of the interface object, under the interface root, that the entry targets
    Text mid;    // the name of an object that comes into being at run time below a target parent
    Text tail;   // path below the matched object to the object actually affected
    int action;  // what the entry does
    int saveflagId;    // the save flag whose value the condition tests (the player's save flags)
    int compare;       // how the flag's value is compared with value, an EnumData::CompareSign
    int value;         // the value compared with
    Text checkObject;  // for action 2: the name of an object whose active presence suppresses the script
    int onlyTutorial;  // 1: the entry applies only until the tutorial is finished
    Text script;       // the script started by actions 2, 3 and 6
    int useFlag;       // 0: the entry is ignored everywhere
    Text unableMsg;    // the message shown when the player presses a dimmed button or a blocked shortcut
    COLUMNS(id, scene, head, mid, tail, action, saveflagId, compare, value, checkObject, onlyTutorial, script,
            useFlag, unableMsg)
};

// A way through the screens that a button takes the player.
struct Shortcut {
    int id, popupButton;
    Text quickText;     // caption of the button that takes the shortcut
    Ints quick;         // the moves of the shortcut, in order, each EnumData::ShortCutType
    Ints quickDetail;   // the parameter of the move at the same index
    int checkTutorId1;  // TutorialUIs id that can hold the shortcut back; 0 or less = none
    COLUMNS(id, popupButton, quickText, quick, quickDetail, checkTutorId1)
};
