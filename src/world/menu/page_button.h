// A button of the menus over the world map. It leads to one feature, and tells what waits there for the
// player:
//     <use template="Prefabs/WorldMap/MenuPanels/PageButton"><PageButton feature="Inventory"/></use>
// What each one does is a row in page_button.cpp.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

namespace WorldMapMenu {

class PageButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Shows what has changed; it is hidden while its feature is closed to the player.
    void UpdateUI() const;
    engine::Event<> OnClickCallback;  // before it opens its feature, such as the menu's close

private:
    void OnClick();

    std::string m_feature;
};

}  // namespace WorldMapMenu
