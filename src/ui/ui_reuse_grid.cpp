#include "ui/ui_reuse_grid.h"

COMPONENT(UIReuseGrid)

void UIReuseGrid::UpdateCellData(int index) {
    if (engine::Object* const cell = CellOf(index)) Bind(*cell, index);
}

void UIReuseGrid::SendMessageFromCellList(std::string_view operation, const engine::Value& argument) {
    for (const auto& cell : std::vector(cells()))
        if (cell) cell->Send(operation, argument);
}

// An entry that fails must not keep the others from being shown.
void UIReuseGrid::Bind(engine::Object& cell, int entry) {
    engine::Guard(cell.name(), [&] { m_updateCell(cell, entry); });
}
