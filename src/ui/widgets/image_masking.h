// Shows the frames of a small animation one after the other in the sprite beside it.
#pragma once

#include "engine/objects/object.h"

class ImageMasking : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnUpdate() override;

private:
    int m_FPS = 15;
    bool m_Loop = true;                 // false: stops at the last frame
    std::vector<std::string> m_frames;  // names in the sprite's atlas

    float m_shownFor = 0;  // seconds of real time
    std::size_t m_index = 0;
};
