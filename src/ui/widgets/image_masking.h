// Shows the frames of a small animation one after the other in the sprite beside it.
#pragma once

#include "engine/objects/object.h"

class ImageMasking : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnUpdate() override;

private:
    int m_FPS = 15;
    bool m_Loop = true;                 // otherwise it stops at the last one
    std::vector<std::string> m_frames;  // names of the sprite's atlas

    float m_shownFor = 0;  // real seconds
    std::size_t m_index = 0;
};
