/*
 * When the object starts, overwrites the layer and order of its drawables once; changing the
 * fields afterwards moves nothing by itself.
 */
#include "core/looks/sorting_layer_exposed.h"

#include "engine/drawing/drawable.h"

void SortingLayerExposed::Describe(engine::ComponentClass& type) {
    type.Field("m_applyToChild", &SortingLayerExposed::m_applyToChild);
    type.Field("m_sortingLayer", &SortingLayerExposed::m_sortingLayer);
    type.Field("m_sortingOrder", &SortingLayerExposed::m_sortingOrder);
}
COMPONENT(SortingLayerExposed)

void SortingLayerExposed::OnStarted() {
    for (auto* const drawable : object().GetAllInChildren<engine::Drawable>(true)) {
        // The search returns the whole tree, so drawables on other objects are left out here.
        if (!m_applyToChild && &drawable->object() != &object()) continue;
        drawable->SetSortingLayer(m_sortingLayer);
        drawable->SetOrder(m_sortingOrder);
    }
}
