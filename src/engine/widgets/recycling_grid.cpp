/*
 * Shows a long list with few cells by giving them new places and entries as the scroll view moves.
 * MakeCells must come first: it builds the cells, and FitWindow notes the scroll view's position
 * as the beginning from which Scrolled measures. From then on OnUpdate watches the window's length
 * and the scrolled distance, while Refresh binds the cells in use anew. m_cells and m_shown run in
 * parallel, one slot for each column of each line, so columns must stay the same while there are
 * cells.
 */
#include "engine/widgets/recycling_grid.h"

#include "engine/application.h"
#include "engine/objects/template.h"

namespace engine {

bool ReadField(Object&, std::string_view text, RecyclingGrid::Direction& value) {
    return ReadNamed(text, {"down", "up", "right"}, value);
}

void RecyclingGrid::Describe(ComponentClass& type) {
    type.Field("direction", &RecyclingGrid::direction);
    type.Field("cellSize", &RecyclingGrid::cellSize);
    type.Field("columns", &RecyclingGrid::columns);
    type.Field("isCentered", &RecyclingGrid::isCentered);
    type.Field("scrollView", &RecyclingGrid::scrollView);
    type.Field("cellTemplate", &RecyclingGrid::cellTemplate);
}

void RecyclingGrid::MakeCells(const std::function<Object*()>& make) {
    if (HasCells() || !scrollView || LineLength() <= 0) return;
    if (!make && !Application::instance().templates().Load(cellTemplate))
        return LogWarning(object().name() + " has no cells: " + cellTemplate);
    m_make = make;
    FitWindow();
}

// The window has got its length, or another one: there are cells enough, and the list is at its beginning.
void RecyclingGrid::FitWindow() {
    m_fittedLength = windowLength();
    // A window of 450 with lines of 100 needs 5, and one more for when the lines at both ends are
    // partly seen: 6. A shorter window later drops none.
    const int needed = static_cast<int>(std::ceil(m_fittedLength / LineLength())) + 1;
    for (; m_lines < needed; ++m_lines)
        for (int column = 0; column < columns; ++column) AddCell(m_lines, column);
    UpdateBounds(m_lines);
    scrollView->ScrollTo({0, direction == Direction::up ? 1.0f : 0.0f});
    m_startPosition = scrollView->object().localPosition().xy();
    m_startOffset = scrollView->panel().clipOffset;
    // Differs from the present distance, which is 0, so the next OnUpdate lays out the cells even
    // without a Refresh.
    m_lastScrolled = -1;
}

void RecyclingGrid::AddCell(int line, int column) {
    Object* const cell = m_make ? m_make()
                                : Stage::Current().Instantiate(
                                      *Application::instance().templates().Load(cellTemplate), &object());
    cell->SetParent(&object());
    cell->SetLocalScale({1, 1});
    cell->SetLocalPosition({});
    const std::string place = columns > 1 ? std::to_string(column) + "x" : "";
    cell->SetName(cell->name() + ": " + place + std::to_string(line));
    cell->SetActive(false);
    m_cells.emplace_back(cell);
    m_shown.push_back(-1);
}

void RecyclingGrid::OnAlive(bool alive) {
    if (!alive) DropCells();
}

void RecyclingGrid::DropCells() {
    // The list is emptied before the cells are destroyed, so HasCells is already false while that
    // happens.
    for (const Ref<Object>& cell : std::exchange(m_cells, {}))
        if (cell) cell->Destroy();
    m_shown.clear();
    m_lines = 0;
}

Object* RecyclingGrid::CellOf(int entry) const {
    const auto place = std::ranges::find(m_shown, entry);
    // Empty slots hold -1, so a negative entry would otherwise find one of them.
    return entry < 0 || place == m_shown.end()
               ? nullptr
               : m_cells[static_cast<std::size_t>(place - m_shown.begin())].get();
}

float RecyclingGrid::windowLength() const {
    const Vec2 window = scrollView->panel().viewSize;
    return IsVertical() ? window.y : window.x;
}

float RecyclingGrid::scrollRange() const {
    // 25 entries in 4 columns make 7 lines; at 100 each in a window of 450 the range is 250.
    return std::max(0.0f, static_cast<float>(LinesOf(entryCount())) * LineLength() - windowLength());
}

// The way that content goes while the list is scrolled towards its end.
static Vec2 WayOf(RecyclingGrid::Direction direction) {
    return direction == RecyclingGrid::Direction::down ? Vec2{0, 1}
           : direction == RecyclingGrid::Direction::up ? Vec2{0, -1}
                                                       : Vec2{-1, 0};
}

float RecyclingGrid::Scrolled() const {
    const Vec2 moved = (scrollView->object().localPosition().xy() - m_startPosition) * WayOf(direction);
    return moved.x + moved.y;
}

void RecyclingGrid::ScrollTo(float distance) {
    if (!HasCells() || !scrollView) return;
    scrollView->Stop();
    const Vec2 move = WayOf(direction) * distance;
    Object& view = scrollView->object();
    // Reckoned from the beginning, not from the present place, so repeated calls don't add up. A
    // distance past the end is pulled back by UpdateBounds within Refresh.
    view.SetLocalPosition({m_startPosition.x + move.x, m_startPosition.y + move.y, view.localPosition().z});
    scrollView->panel().clipOffset = m_startOffset - move;
    scrollView->UpdateBars();
    Refresh();
}

void RecyclingGrid::ScrollToEntry(int entry) {
    if (!HasCells() || !scrollView) return;
    // Upwards the last entry comes first: of 25 entries, entry 24 is at place 0.
    const int place = direction == Direction::up ? entryCount() - 1 - entry : entry;
    ScrollTo(std::clamp(static_cast<float>(place / columns) * LineLength(), 0.0f, scrollRange()));
}

void RecyclingGrid::UpdateBounds(int lines) {
    const Vec2 start = object().localPosition().xy();
    const float length = static_cast<float>(std::max(lines, 1)) * LineLength();
    const Vec2 end = start - WayOf(direction) * length;
    Rect all{start.x, start.y, 0, 0};
    // The list runs from the grid's place, and across it reaches to the mirrored coordinate. From
    // -200,150 downwards with 10 lines of 100: x from -200 to 200, y from -850 to 150.
    all = all.With(IsVertical() ? Rect{-start.x, end.y, 0, 0} : Rect{end.x, -start.y, 0, 0});
    scrollView->SetBounds(all);
    scrollView->RestrictWithinBounds(true);
}

Vec2 RecyclingGrid::PlaceOf(int line, int column) const {
    const float along = static_cast<float>(line) * LineLength() + (isCentered ? LineLength() / 2 : 0);
    const Vec2 place = WayOf(direction) * -along;
    return {place.x + static_cast<float>(column) * cellSize.x, place.y};
}

void RecyclingGrid::Refresh() {
    if (!HasCells() || !scrollView) return;
    scrollView->Stop();
    // May move the content, so it comes before LayOut, which depends on the distance scrolled.
    UpdateBounds(LinesOf(entryCount()));
    scrollView->UpdateBars();
    LayOut(true);
    m_lastScrolled = Scrolled();
}

void RecyclingGrid::OnUpdate() {
    if (!HasCells() || !scrollView) return;
    if (windowLength() != m_fittedLength) {
        FitWindow();
        Refresh();
    } else if (std::exchange(m_lastScrolled, Scrolled()) != Scrolled()) {
        LayOut(false);
    }
}

void RecyclingGrid::LayOut(bool bindAll) {
    const int entries = entryCount(), all = LinesOf(entries);
    // Content pulled back past its beginning gives a negative distance, which counts as 0; a
    // negative line would give a negative slot.
    const int first = static_cast<int>(std::max(0.0f, Scrolled()) / LineLength());
    for (int line = first; line < first + m_lines; ++line) {
        for (int column = 0; column < columns; ++column) {
            const auto slot = static_cast<std::size_t>(line % m_lines * columns + column);
            Object* const cell = m_cells[slot];
            if (!cell) continue;
            const int place = line * columns + column;
            const int entry = place >= entries             ? -1
                              : direction == Direction::up ? entries - 1 - place
                                                           : place;
            cell->SetActive(entry >= 0);
            if (entry >= 0) {
                cell->SetLocalPosition(PlaceOf(line, column));
                if (bindAll || m_shown[slot] != entry) Bind(*cell, entry);
            }
            m_shown[slot] = entry;
        }
    }
    // Told only on the change from out of sight to in sight, and last, when the cells and m_shown
    // are up to date.
    const bool wasInSight = std::exchange(m_isEndInSight, first + m_lines >= all);
    if (m_isEndInSight && !wasInSight) OnEndInSight();
}

}  // namespace engine
