// Rules for texts of players: the length of names and messages, and the words and letters that they can hold.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/enums/screens.h"

// Forbidden words, one a line. A text holds one whatever its letter case. A Latin word counts only where it
// stands alone; one that ends in a letter of an eastern script counts anywhere.
class WordFilter {
public:
    WordFilter() = default;
    // With marks, a word that ends in "#" counts anywhere too.
    WordFilter(std::string_view lines, bool withMarks);
    bool IsIn(std::string_view text) const;

private:
    struct Word {
        std::u16string letters;
        bool countsAnywhere;
    };
    std::vector<Word> m_words;  // sorted: those that begin alike are neighbours
};

namespace FilterManager {

// Reads the words for names and those for chat. Nothing is forbidden before, and a list that is missing
// changes nothing.
void LoadFilters();
bool IsFilteredName(std::string_view text);
bool IsFilteredChat(std::string_view text);

}  // namespace FilterManager

namespace Util {

// Checks a name or a message, and names its first fault; the width is counted as CountAsNarrow does.
EnumData::StringValidation CheckString(std::string_view text, int width, bool isChat);
// Whether the text is written in letters and digits of the build's own market only: no spaces, no signs.
bool IsVaildMarketLanguage(std::string_view text);

// Rules for names of nations and guilds: the greatest width, and whether letters and width are those of a
// name. Words aren't looked at, since only clients know the forbidden ones.
int LongestName();
bool IsPossibleName(std::string_view name);

}  // namespace Util
