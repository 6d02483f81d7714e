/*
 * Shows how many towns have revolted and their names, then passes control on when it closes. Show
 * builds the texts and keeps the callback in the popup; ClosePanelImpl runs that callback, or
 * without one lets the world map open its history panel.
 */
#include "world/nation/popup_riot_occurred.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/localization.h"
#include "data/tables/towns.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "world/map/world_map_controller.h"

COMPONENT(PopupRiotOccurred)

void PopupRiotOccurred::Show(const std::vector<int>& townsList, engine::Callback<void()> callback) {
    if (townsList.empty()) return;
    // If no popup can be created, the callback is dropped without being called, just as for an
    // empty list. Callers must not rely on it to continue in those cases.
    auto* const popup = Util::InstantiateOnUIRoot<PopupRiotOccurred>(PrefabsLib::riotOccurredPopup(),
                                                                     {.targetName = "PopupRiotOccurred"});
    if (!popup) return;
    popup->m_callback = std::move(callback);
    std::string names;
    // An id without a town row adds no name. The separator goes in only once names has content, so
    // two towns read "A, B".
    for (const int id : townsList)
        if (const Town* const town = Rows<Town>()[id])
            names += (names.empty() ? "" : ", ") + Localization::Get(town->name);
    Util::SetUILabel(popup->object().Find("Desc"),
                     {"다음 {0}개 거점에서 반란이 발생했습니다!", static_cast<int>(townsList.size())});
    Util::SetUILabel(popup->object().Find("Towns"), {"{0}", names});
    popup->ShowPanel();
}

void PopupRiotOccurred::ClosePanelImpl() {
    object().SetActive(false);  // the map checks whether this popup is still active
    if (m_callback)
        engine::TakeAndCall(m_callback);
    else if (WorldMapController* const map = WorldMapController::instance())
        map->AutoShowHistoryPanel();
}
