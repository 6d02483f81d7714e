/*
 * Ties a view to one hero at a time and gathers changes into one refresh. The callbacks only set a
 * flag, which OnLateUpdate clears before it calls UpdateUI.
 */
#include "heroes/details/hero_view.h"

#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_info.h"

void HeroView::ShowPanel(bool show, const UnitPointer& userUnit) {
    // Must be found before Follow and SetActive, which change both things it compares.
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
    // The same callback is added and removed, so each hero left behind stops reporting here.
    const engine::Callback<void()> invalidate{this, &HeroView::Invalidate};
    UserInfo* const info = MyUserData::hasInstance() ? &*Mine().info : nullptr;  // knows who can pay
    if (m_userUnit) {
        m_userUnit->deserializeCallback.Remove(invalidate);
        if (info) info->deserializeCallback.Remove(invalidate);
    }
    m_userUnit = std::move(userUnit);
    if (m_userUnit) {
        m_userUnit->deserializeCallback.Add(invalidate);
        if (info) info->deserializeCallback.Add(invalidate);
    }
}

void HeroView::OnLateUpdate() {
    // Cleared first, so an Invalidate during UpdateUI still counts for the next frame.
    if (std::exchange(m_isOld, false) && m_userUnit) UpdateUI();
}
void HeroView::OnAlive(bool alive) {
    if (!alive) Follow(nullptr);
}
