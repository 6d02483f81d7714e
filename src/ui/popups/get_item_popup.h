// The popup for an item that was found.
#pragma once

#include "engine/objects/object.h"

class GetItemPopup : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void Show(int itemId, bool showBottomDesc);
    void HidePanel() { object().Destroy(); }
};
