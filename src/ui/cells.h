// Fills the cells of a short list: new cells are made when the list has more entries than before, and hidden
// when it has fewer.
//
//     Util::Cells cells(object().Find("Towns"), townCell());
//     for (const Town& town : towns)
//         if (engine::Object* const cell = cells.Next()) Util::SetUILabel(cell->Find("Name"), town.name);
//     cells.End();
#pragma once

#include "engine/widgets/grid.h"
#include "ui/construction.h"

namespace Util {

class Cells {
public:
    Cells(engine::Object* list, const engine::Object* cell) : m_list(list), m_cell(cell) {}

    // The next cell; none without a list or a template.
    engine::Object* Next() {
        if (!m_list) return nullptr;
        engine::Object* const at =
            m_count < m_list->childCount() ? m_list->Child(m_count) : InstantiateOn(m_cell, m_list);
        if (!at) return nullptr;
        ++m_count;
        at->SetActive(true);
        return at;
    }
    void End() const {
        if (!m_list) return;
        for (int i = m_count; i < m_list->childCount(); ++i) m_list->Child(i)->SetActive(false);
        if (auto* const grid = m_list->Get<engine::Grid>()) grid->Reposition();
    }
    int count() const { return m_count; }

private:
    engine::Object* const m_list;
    const engine::Object* const m_cell;
    int m_count = 0;
};

// Shows or hides a cell; its row closes up.
inline void ShowInRow(engine::Object& cell, bool isShown) {
    cell.SetActive(isShown);
    engine::Object* const row = cell.parent();
    if (auto* const grid = row ? row->Get<engine::Grid>() : nullptr) grid->Reposition();
}

}  // namespace Util
