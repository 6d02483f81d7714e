/*
 * Draws the two kinds of marks by switching child objects on and off. A hero's mark cycles through
 * three states held by the hero itself, and reports a change to OnClickHandler. A bond's mark only
 * asks UserUnitRelations for the change on a tap; it is redrawn when UpdateUI is called next,
 * which compares with m_prevFavorite to send the effect just once.
 */
#include "ui/widgets/heroes/favorite_marks.h"

#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/units/user_unit_relations.h"
#include "ui/widget_util.h"

COMPONENT(UnitFavoriteUI)
COMPONENT(RelationFavoriteUI)

void UnitFavoriteUI::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &UnitFavoriteUI::OnClick);
}

void UnitFavoriteUI::SetUserUnit(std::shared_ptr<UserUnit> hero) {
    m_userUnit = std::move(hero);
    UpdateUI();
}
void UnitFavoriteUI::UpdateUI() const {
    // 0 is favourite, 1 none and 2 set aside; without a hero the mark shows none.
    const int state = m_userUnit ? m_userUnit->isFavorite() : 1;
    Util::SetObjectVisible(object().Find("selected"), state == 0);
    Util::SetObjectVisible(object().Find("notSelected"), state == 1);
    Util::SetObjectVisible(object().Find("OutSelected"), state == 2);
}
void UnitFavoriteUI::OnClick() {
    if (!m_userUnit) return;
    const int before = m_userUnit->isFavorite();
    // Goes from 0 to 1 to 2 and back to 0.
    m_userUnit->SetIsFavorite((before + 1) % 3);
    if (m_userUnit->isFavorite() == before) return;  // the last change is still on its way to the server
    UpdateUI();
    OnClickHandler(*this);
}

void RelationFavoriteUI::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &RelationFavoriteUI::OnClick);
}
void RelationFavoriteUI::SetRelation(int relationId) {
    m_relationId = relationId;
    // Set first, so that UpdateUI sees no change and a bond that is already a favourite plays no
    // effect.
    m_prevFavorite = favorite();
    UpdateUI();
}
bool RelationFavoriteUI::favorite() const {
    const auto& relation = (*Mine().unitRelations)[m_relationId];
    return relation && relation->favorite;
}
void RelationFavoriteUI::UpdateUI() {
    const bool isFavorite = favorite();
    Util::SetObjectVisible(object().Find("selected"), isFavorite);
    Util::SetObjectVisible(object().Find("notSelected"), !isFavorite);
    if (std::exchange(m_prevFavorite, isFavorite) != isFavorite)
        Util::SendFsmEvent(object().Find("selected"), isFavorite ? "PLAY" : "STOP");
}
void RelationFavoriteUI::StopEffect() const { Util::SendFsmEvent(object().Find("selected"), "STOP"); }
void RelationFavoriteUI::OnClick() {
    // 0 means that no bond was set.
    if (m_relationId != 0) UserUnitRelations::SetFavorite(m_relationId, !favorite());
}
