// The page where runes become souls: some of one kind, or all that pass a filter.
#pragma once

#include "heroes/runes/rune_list_filter.h"
#include "heroes/runes/rune_list_item.h"

class RuneDecompositionPage : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

private:
    void Invalidate() { m_isOld = true; }
    void UpdateDecomposeGrid();
    void Select(const RuneCell::Pointer& cell);
    void CalcDecompositionResult(int amount);

    void OnBtnDecomposition();
    void OnBtnDecompositionAll();
    void DecomposeAll(const RuneListFilter& filter);
    void OnFilterPress();
    void SetFilter(bool isOn);
    void CheckAbledDecomposition() const;

    // The list as last shown, kept to find the place of a selection that is gone.
    std::vector<RuneCell::Pointer> m_cells;
    // One of m_cells, or null while the list is empty.
    RuneCell::Pointer m_selected;
    // Follows the slider and is passed on with the srl of the selected rune.
    int m_selectedNum = 1;
    RuneListFilter m_filter;
    bool m_turnOnFilter = false, m_isOld = false;
    // Tested before use, as the popup may be gone by then.
    engine::Ref<ZorvikUIModalPopup> m_filterPopup;
};
