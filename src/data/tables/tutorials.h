#pragma once

#include "data/table.h"

// A step of the tutorial.
struct TutorialFlow {
    int id;
    int type;          // 0: a story, 1: a battle
    Text EventScript;  // the event script of the step
    int battleMap;     // BattleMaps
    int nextId;        // 0: the last step
    Text placeName;
    int year;  // year of the story; 0: unknown
    Text eraName;
    int eraYear;  // the year within that era
    int mission1;
    int mission2;  // second mission id; 0 or below: none
    int mission3;  // third mission id; 0 or below: none
    int type1, reward1;
    COLUMNS(id, type, EventScript, battleMap, nextId, placeName, year, eraName, eraYear, mission1, mission2,
            mission3, type1, reward1)
};

struct TutorialUI {
    int id;
    Texts scene;       // scenes in which the entry applies
    Text head;         // where to look, from the root of all widgets
    Text mid;          // a part below head that is made later
    Text tail;         // the way on from mid, or from head without one
    int action;        // the kind of change
    int saveflagId;    // SaveFlags
    int compare;       // EnumData::CompareSign
    int value;         // the value compared with
    Text checkObject;  // the object that must not be open, for action 2
    int onlyTutorial;  // 1: beginners only
    Text script;       // of the actions 2, 3 and 6
    int useFlag;       // 0: the entry is ignored everywhere
    Text unableMsg;    // for a tap on what is closed
    COLUMNS(id, scene, head, mid, tail, action, saveflagId, compare, value, checkObject, onlyTutorial, script,
            useFlag, unableMsg)
};

// A way through the screens that a button takes the player.
struct Shortcut {
    int id, popupButton;
    Text quickText;
    Ints quick;         // EnumData::ShortCutType, one after the other
    Ints quickDetail;   // the place to which each entry of quick leads
    int checkTutorId1;  // TutorialUIs; 0: none
    COLUMNS(id, popupButton, quickText, quick, quickDetail, checkTutorId1)
};
