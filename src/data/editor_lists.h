// Lists in which the editing tools find rows of the game data by their text. A list shows the rows as they
// stood when it was loaded; loading it once more adds them again.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/columns.h"

class EditorList {
public:
    struct Entry {
        int id;
        Text name;
        std::string text;  // the text that is shown and searched
    };

    const std::vector<Entry>& entries() const { return m_entries; }

protected:
    // The first 20 entries whose text contains this one.
    std::vector<const Entry*> Search(std::string_view text) const;
    Text NameOf(int id) const;

    std::vector<Entry> m_entries;
};

class PassiveForEditor : public EditorList {
public:
    void Load();
    auto GetSearchedEditorPassives(std::string_view nameText) const { return Search(nameText); }
    Text GetPassiveName(int id) const { return NameOf(id); }
};

class PassiveListForEditor : public EditorList {
public:
    void Load();
    auto GetSearchedEditorPassiveList(std::string_view nameText) const { return Search(nameText); }
    Text GetPassiveListName(int id) const { return NameOf(id); }
};

class MapObjectsForEditor : public EditorList {
public:
    void Load();
    auto GetSearchedEditorObjects(std::string_view nameText) const { return Search(nameText); }
    Text GetUnitName(int id) const { return NameOf(id); }
    // The position of the first entry whose text contains this one, or -1.
    int FindEditorMapObjectName(std::string_view text) const;
};
