// A picture that appears by and by. The frames of a mask, which lie in a grid on one small picture, tell
// where it is seen already: white shows it, black hides it.
//
//     <UITextureMaterialAnimation texture="…" mask="TextureAtlas/UI/Ink" Rows="3" FPS="16" loop="false"/>
#pragma once

#include "engine/widgets/sprite.h"

class UITextureMaterialAnimation : public engine::TextureView {
public:
    static void Describe(engine::ComponentClass& type);

    void Play();  // from the first frame on

    void OnEnabled() override;
    void OnUpdate() override;
    void Draw(engine::Canvas& canvas) override;

private:
    void ReadMask();

    std::string m_maskPath;
    int m_columns = 4, m_rows = 4, m_FPS = 5;
    bool m_Loop = true;            // false: the whole picture is seen after the last frame
    bool m_replayOnEnable = true;  // plays whenever the picture is shown

    bool m_isPlaying = false;
    float m_shownFor = 0;  // seconds of real time
    engine::Pixels m_mask;
    int m_width = 0, m_height = 0;  // of a frame
    // The picture is drawn on a grid with a corner for each pixel of a frame.
    std::vector<engine::Vertex> m_corners;
    std::vector<int> m_triangles;
};
