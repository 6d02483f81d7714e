// An item in a shop's own template, with a mark for the chosen one.
#pragma once

#include "engine/objects/object.h"

class ShopItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override { DeactivateMarker(); }

    int itemId = 0;
    void ActivateMarker();
    void DeactivateMarker();

private:
    engine::Ref<engine::Object> m_marker;
};
