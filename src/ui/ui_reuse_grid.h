// A grid for long lists, such as histories, rankings and shops. It keeps all entries, and a few cells show
// those that are in sight.
//
//     class RankRow : public UIReuseScrollViewCell<Rank> {
//         void UpdateData(const Rank& rank) override { … }      // fills the row's widgets
//     };
//     m_grid->ChangeItem(std::move(ranks));                    // a std::vector<Rank>
#pragma once

#include "engine/objects/callback.h"
#include "engine/widgets/recycling_grid.h"

template <class Entry>
class UIReuseScrollViewCell : public engine::Component {
public:
    virtual void UpdateData(const Entry& entry) = 0;
    int Index = -1;  // the entry's place in the list
};

class UIReuseGrid : public engine::RecyclingGrid {
public:
    // Replaces the entries. The grid stays scrolled as far as the new list allows.
    template <class Entry>
    void ChangeItem(std::vector<Entry> entries) {
        m_count = static_cast<int>(entries.size());
        m_updateCell = [entries = std::move(entries)](engine::Object& object, int index) {
            auto* const cell = object.Get<UIReuseScrollViewCell<Entry>>();
            if (!cell) throw std::logic_error(object.name() + " shows other entries than its list has");
            cell->Index = index;
            cell->UpdateData(entries[static_cast<std::size_t>(index)]);
        };
        MakeCells();
        Refresh();
    }
    int MaxCellData() const { return m_count; }
    void UpdateCellData(int index);  // call it when the entry's content has changed
    void SetPostion(int index) { ScrollToEntry(index); }
    void SendMessageFromCellList(std::string_view operation, const engine::Value& argument = {});

    // Called when the end of the list has come into sight: time to ask for more.
    engine::Callback<void()> callBackNextLoading;

private:
    int entryCount() const override { return m_count; }
    void Bind(engine::Object& cell, int entry) override;
    void OnEndInSight() override { callBackNextLoading(); }

    int m_count = 0;
    std::function<void(engine::Object& cell, int index)> m_updateCell;
};
