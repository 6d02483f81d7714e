// The land of the world map: one picture of all of it, and sharp ones of its parts where the camera is near.
#pragma once

#include "engine/objects/object.h"

class WorldMapGround : public engine::Component {
public:
    void OnStarted() override;
    void OnUpdate() override;

private:
    static constexpr int columns = 6, rows = 4;
    std::array<engine::Ref<engine::Object>, std::size_t{columns} * rows> m_parts;
};
