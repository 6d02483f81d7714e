#include "heroes/details/hero_view.h"

#include "player/units/user_unit.h"

void HeroView::ShowPanel(bool show, const UnitPointer& userUnit) {
    const bool isNew = show && (!object().IsActiveSelf() || m_userUnit != userUnit);
    Follow(userUnit);
    object().SetActive(show);
    Invalidate();
    if (!isNew || !m_userUnit) return;
    OnShow();
    OnLateUpdate();  // fills the view before it is first drawn
}

void HeroView::Follow(UnitPointer userUnit) {
    if (m_userUnit == userUnit) return;
    if (m_userUnit) m_userUnit->deserializeCallback.Remove({this, &HeroView::Invalidate});
    m_userUnit = std::move(userUnit);
    if (m_userUnit) m_userUnit->deserializeCallback.Add({this, &HeroView::Invalidate});
}

void HeroView::OnLateUpdate() {
    if (std::exchange(m_isOld, false) && m_userUnit) UpdateUI();
}
void HeroView::OnAlive(bool alive) {
    if (!alive) Follow(nullptr);
}
