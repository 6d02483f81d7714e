// Decorations of the battle map, below this component's object: trees, birds, smoke. Some show in certain
// weathers only.
#pragma once

#include "engine/objects/object.h"

class MapDecorations : public engine::Component {
public:
    void OnCreated() override;  // called once the map is loaded

private:
    void FollowWeather();

    // decorations with the flags of their weathers
    std::vector<std::pair<engine::Ref<engine::Object>, int>> m_byWeather;
};
