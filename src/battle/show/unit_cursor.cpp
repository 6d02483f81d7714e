/*
 * Keeps one frame object, created for the first unit in focus and reused for later ones, and moves
 * it along with that unit's figure.
 */
#include "battle/show/unit_cursor.h"

#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/looks/prefabs_lib.h"
#include "ui/construction.h"

void UnitCursor::Focus(const UnitData* unit) {
    m_unit = unit ? &unit->baseUnit() : nullptr;
    if (m_unit && !m_cursor)
        m_cursor = Util::InstantiateOn(PrefabsLib::m_prefabTargetFocusungObj(), &object());
    if (!m_cursor) return;
    m_cursor->SetActive(m_unit != nullptr);
    if (m_unit) m_cursor->SetLocalScale(m_unit->unitSize().ToVector());
    // Places the frame at once, so it isn't seen at the former unit's spot.
    OnLateUpdate();
}

void UnitCursor::OnLateUpdate() {
    if (!m_unit || !m_cursor) return;
    const UnitFigure* const figure = m_unit->figure;
    // Once hidden here, the frame stays so until the next Focus.
    if (figure && figure->object().IsActive())
        m_cursor->SetPosition(figure->object().position().xy());
    else
        m_cursor->SetActive(false);
}
