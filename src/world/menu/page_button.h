// A button of the menus over the world map. It leads to one feature, and shows how much waits there for the
// player:
//     <use template="Prefabs/WorldMap/MenuPanels/PageButton"><PageButton feature="Inventory"/></use>
// The features are rows of a table in page_button.cpp.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

namespace WorldMapMenu {

class PageButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Call it when something may have changed. The button is hidden while its feature is closed to the
    // player.
    void UpdateUI() const;
    engine::Event<> OnClickCallback;  // raised before the feature opens; the menu closes then

private:
    void OnClick();

    std::string m_feature;
};

}  // namespace WorldMapMenu
