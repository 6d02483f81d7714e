// Clips of animated sprites. A library is a component of a template, beside which its clips stand in a text
// file ("TextureAtlas/Unit/0012.clips"):
//
//     atlas TextureAtlas/Unit/0012
//     clip Idle_F fps=6 wrap=Loop
//     idle_f_0 idle_f_1 idle_f_2                          frames, by their names in the atlas
//     clip Attack_F fps=10 wrap=Once
//     attack_f_0 attack_f_1
//     attack_f_2 : hit effect=BeShotBy_Sword_Front@0.1,0.2 sound=1041 shake=0.05,0.2      sets something off
//     attack_f_3
//
// Behind the colon: hit, directionHit, common=ID, effect=NAME@x,y, color=RRGGBB, shake=intensity,seconds,
// move=x,y,seconds, zoom=ratio,seconds, time=speed,seconds, sound=ID, addedSound=ID, info=TEXT, int=N,
// float=N.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/looks/kit2d_custom_trigger.h"
#include "engine/drawing/texture.h"
#include "engine/objects/object.h"

struct kit2dSpriteAnimationFrame {
    std::shared_ptr<const engine::Atlas> spriteCollection;
    int spriteId = -1;  // the sprite's place in the collection
    bool triggerEvent = false;
    std::string eventInfo;
    int eventInt = 0;
    float eventFloat = 0;
    kit2dCustomTrigger customTrigger;

    engine::SpriteFrame sprite() const;
};

struct kit2dSpriteAnimationClip {
    enum class WrapMode { Loop, LoopSection, Once, PingPong, RandomFrame, RandomLoop, Single };

    std::string name;
    std::vector<kit2dSpriteAnimationFrame> frames;
    float fps = 30;
    int loopStart = 0;  // LoopSection returns to it
    WrapMode wrapMode = WrapMode::Loop;

    bool Empty() const { return frames.empty(); }
    const kit2dSpriteAnimationFrame& GetFrame(int index) const {
        return frames.at(static_cast<std::size_t>(index));
    }
};

class kit2dSpriteAnimation : public engine::Component {
public:
    using ClipPtr = std::shared_ptr<kit2dSpriteAnimationClip>;
    static void Describe(engine::ComponentClass& type);

    // None, or -1, when there is no such clip.
    ClipPtr GetClipByName(std::string_view name) const;
    int GetClipIdByName(std::string_view name) const;
    ClipPtr GetClipById(int id) const;
    ClipPtr FirstValidClip() const;

    std::vector<ClipPtr> clips;  // copies of the library share them

private:
    const std::string& path() const { return m_path; }
    void SetPath(const std::string& path);

    std::string m_path;
};

// Reads the events behind the colon of a frame, such as "hit sound=1041". Answers whether all of them were
// understood.
bool ReadEvents(std::string_view words, kit2dSpriteAnimationFrame& frame);

// The clips of a text; lines that can't be read are told in the log and left out.
std::vector<kit2dSpriteAnimation::ClipPtr> ReadClips(std::string_view text, std::string_view source);
