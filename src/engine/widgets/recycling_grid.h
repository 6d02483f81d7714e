// Shows a list of any length with as many cells as its scroll view's window holds, and one line more: what
// leaves the window at one end comes back at the other and shows the next entry. Derived classes hold the
// entries.
#pragma once

#include "engine/widgets/scroll_view.h"

namespace engine {

class RecyclingGrid : public Component {
public:
    static void Describe(ComponentClass& type);

    enum class Direction { down, up, right } direction = Direction::down;
    Vec2 cellSize{100, 100};
    int columns = 1;          // cells in a line; only when it goes downwards
    bool isCentered = false;  // cells stand in the middle of their places, not at the edge
    Ref<ScrollView> scrollView;
    std::string cellTemplate;

    // Makes the cells, once: by the function, or from the template. They begin hidden.
    void MakeCells(const std::function<Object*()>& make = nullptr);
    bool HasCells() const { return !m_cells.empty(); }
    void DropCells();

    // Lines of cells, of which at least one is out of sight.
    int lineCount() const { return m_lines; }
    const std::vector<Ref<Object>>& cells() const { return m_cells; }
    Object* CellOf(int entry) const;  // none while it is out of sight

    // Shows the entries in sight anew; call it when entries have changed.
    void Refresh();
    // Moves the content so far from where it began when the cells were made.
    void ScrollTo(float distance);
    void ScrollToEntry(int entry);  // as far towards it as the list goes
    // The longest distance for ScrollTo, and the window's length.
    float scrollRange() const;
    float windowLength() const;

    void OnUpdate() final;

protected:
    void OnAlive(bool alive) override;
    virtual int entryCount() const = 0;
    virtual void Bind(Object& cell, int entry) = 0;
    virtual void OnEndInSight() {}  // once each time that the last line comes into view

private:
    bool IsVertical() const { return direction != Direction::right; }
    float LineLength() const { return IsVertical() ? cellSize.y : cellSize.x; }
    int LinesOf(int entries) const { return (entries + columns - 1) / columns; }
    void FitWindow();
    void AddCell(int line, int column);
    float Scrolled() const;
    void UpdateBounds(int lines);
    void LayOut(bool bindAll);
    Vec2 PlaceOf(int line, int column) const;

    std::function<Object*()> m_make;
    std::vector<Ref<Object>> m_cells;  // line after line; line L uses those of L modulo the number of lines
    std::vector<int> m_shown;          // the entry of each cell, -1 for none
    int m_lines = 0;
    float m_fittedLength = 0;  // of the window for which there are cells
    Vec2 m_startPosition, m_startOffset;
    float m_lastScrolled = -1;
    bool m_isEndInSight = false;
};

}  // namespace engine
