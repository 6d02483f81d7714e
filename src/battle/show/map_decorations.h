// What only decorates the battle map, below the object that this hangs on: trees, birds, smoke. Some of it
// shows in certain weathers only.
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
