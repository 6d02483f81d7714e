// Shows an event script: its commands tell the view what happens, and wait for what takes time. A script that
// nobody watches has no view.
#pragma once

#include "core/enums/scripts.h"
#include "core/texts/localized_text.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class UnitData;

class StoryView : public engine::Component {
public:
    // A spoken line.
    struct Line {
        const UnitData* speaker = nullptr;  // the unit on the map; none for a speaker who isn't there
        int unitId = 0;                     // Units id
        int faceId = 0, faceType = 0;       // Faces id, and which of its expressions
        std::string faceName = {};          // the name of another face picture; empty: that of faceId
        std::string name = {};              // a key of Localization; empty: the unit's own name
        std::string text = {};              // a key of Localization
        EnumData::DialogType type = EnumData::DialogType::NORMAL;
        EnumData::DialogPortraitPosition direct = EnumData::DialogPortraitPosition::AUTO;
        EnumData::DialogVoice voice = EnumData::DialogVoice::NONE;
        bool waiting = false;  // the line waits for the player's touch, unless lines go on by themselves
        bool movesCamera = false;
        bool staysInPlace = false;  // the window doesn't move out of the speaker's way
    };
    virtual engine::Routine Say(Line line) = 0;
    // A question to the player. The answer is the place of the choice.
    struct Question {
        int faceId = 0;  // Faces id of who asks
        std::string text = {};
        std::vector<std::string> choices = {};  // in the player's language
        int before = -1;                        // the player's choice of the last time
    };
    virtual engine::RoutineOf<int> Ask(Question question) = 0;

    // A title: a chapter, what happens, or where and when.
    struct Title {
        int chapter = 0;
        std::string title = {}, accident = {}, place = {};  // keys of Localization
        LocalizedText time = {};
    };
    virtual engine::Routine ShowTitle(Title title) = 0;

    // Shows that a hero (Units id) joins, dies or comes back. The player closes the message, or it goes by
    // itself after a while.
    virtual engine::Routine ShowJoining(int unitId, EnumData::UnitJoining joining,
                                        bool goesByItself = false) = 0;

    // ---- Around a battle

    virtual engine::Routine ShowBattleTitle() = 0;
    // how the battle is won and lost: runningScript has the texts
    virtual engine::Routine ShowConditions() = 0;
    virtual engine::Routine ShowBattleStart() = 0;
    virtual engine::Routine ShowTurnLimit(int before) = 0;  // tells that the turn limit has changed
};
