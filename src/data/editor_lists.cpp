/*
 * Fills the editors' lists from the loaded tables and searches them. Each Load copies id, name and
 * a shown text into entries, and the searches then read only those entries, from first to last.
 */
#include "data/editor_lists.h"

#include "core/texts/format.h"
#include "data/passive_util.h"
#include "data/tables/map_objects.h"
#include "data/tables/passives.h"

namespace {

// The filter keeps only a view, so the text must outlive it. Upper and lower case differ, and an
// empty text matches every entry.
auto Contains(std::string_view text) {
    return [text](const EditorList::Entry& entry) { return entry.text.find(text) != std::string::npos; };
}

// How a passive's value is shown, by its column "accumulate".
std::string_view GetDisplayType(int dspType) {
    // The place of a label is its number in the column, so the order is fixed.
    constexpr std::string_view labels[] = {"표시안함", "n%",     "+n",   "n",  "시전범위",
                                           "효과범위", "아이템", "사신", "ZOC"};
    return dspType >= 0 && dspType < static_cast<int>(std::size(labels)) ? labels[dspType] : "";
}

}  // namespace

std::vector<const EditorList::Entry*> EditorList::Search(std::string_view text) const {
    std::vector<const Entry*> found;
    // Stops at the 20th match. The pointers hold until the list is loaded again.
    for (const Entry& entry : m_entries | std::views::filter(Contains(text)) | std::views::take(20))
        found.push_back(&entry);
    return found;
}

Text EditorList::NameOf(int id) const {
    const auto entry = std::ranges::find(m_entries, id, &Entry::id);
    return entry == m_entries.end() ? Text() : entry->name;
}

void PassiveForEditor::Load() {
    for (const Passive& passive : Rows<Passive>()) {
        const Text name = Util::GetPassiveName(&passive, 0);
        m_entries.push_back(
            {passive.id, name,
             Format("{0} : {1}({2}) ", passive.id, name, GetDisplayType(passive.accumulate))});
    }
}

void PassiveListForEditor::Load() {
    for (const PassiveList& entry : Rows<PassiveList>())
        m_entries.push_back({entry.id, entry.name, Format("{0} : {1}", entry.id, entry.name)});
}

void MapObjectsForEditor::Load() {
    for (const MapObject& object : Rows<MapObject>())
        m_entries.push_back(
            {object.id, object.name, Format("{0} : {1}({2}) ", object.id, object.name, object.prefab)});
}

int MapObjectsForEditor::FindEditorMapObjectName(std::string_view text) const {
    const auto entry = std::ranges::find_if(m_entries, Contains(text));
    // The place counts from 0.
    return entry == m_entries.end() ? -1 : static_cast<int>(entry - m_entries.begin());
}
