// The window for the lines of people in a story. The words appear letter by letter; a tap completes them, and
// the next one closes the window.
#pragma once

#include "script/story_view.h"

// The position behind the next letter and the colour codes around it, so that codes are never shown by
// halves.
std::size_t AfterLetter(std::string_view words, std::size_t from);

// Shows a bubble over the speaker's head, on the side to which the unit looks. The caller gives it back to
// its pool.
engine::Object* ShowTalkEmoticon(const UnitData* speaker, EnumData::DialogType type);

class PopUpDialog : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Shows a line, from the window's opening until it has gone. Nothing is shown of a speaker whom the game
    // data doesn't know.
    static engine::Routine Say(StoryView::Line line);

    // For a window that stays open between lines: Speak lasts until the words are read, Hide until the window
    // has gone.
    engine::Routine Speak(StoryView::Line line);
    engine::Routine Hide();

private:
    void Fill(const StoryView::Line& line) const;
    engine::Routine Type(std::string words);
    bool ClosesByItself(bool needsClick) const;
    void OnClick();
    void TakeTaps(bool takes) const;

    bool m_isOpen = false;
    enum class Stage { typing, complete, closing } m_stage = Stage::typing;
};
