// Triggers in the frames of an animated sprite: hits, effects, colours, camera and sounds.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"

struct kit2dNamed {
    std::string Label;
};
struct kit2dNamedFloat : kit2dNamed {
    float Value = 0;
};
struct kit2dNamedVector2 : kit2dNamed {
    engine::Vec2 Value;
};
struct kit2dCameraMove : kit2dNamed {
    bool IsUse = false;
    engine::Vec2 Amount;
    float Duration = 0;
};
struct kit2dCameraShake : kit2dNamed {
    bool IsUse = false;
    float Intensity = 0, Duration = 0;
};
struct kit2dCameraZoom : kit2dNamed {
    bool IsUse = false;
    float Ratio = 1, Duration = 0;
};
struct kit2dEffect : kit2dNamed {
    std::string Name;
    engine::Vec2 Position;
};
struct kit2dSpriteColor : kit2dNamed {
    bool IsUse = false;
    engine::Color SpriteColor;
};
struct kit2dTimeControl : kit2dNamed {
    bool IsUse = false;
    float Speed = 1, Duration = 0;
};

struct kit2dCustomTrigger {
    std::string displayName;
    std::string commonTriggerID;  // of the shared triggers that the battle adds
    bool Hit = false, DirectionHit = false;
    std::vector<kit2dEffect> EffectList;
    kit2dSpriteColor SpriteColor;
    kit2dCameraShake CameraShake;
    kit2dCameraMove CameraMove;
    kit2dCameraZoom CameraZoom;
    kit2dTimeControl TimeControl;
    std::vector<int> AudioIDs, AudioIDsAdded;

    void Reset() { *this = {}; }
    void IgnoreEffectList() { EffectList.clear(); }
    void IgnoreSound();
    // Takes over what the source sets, and adds its added sounds.
    void OverrideValue(const kit2dCustomTrigger& source);
    friend kit2dCustomTrigger operator+(kit2dCustomTrigger left, const kit2dCustomTrigger& right) {
        left.OverrideValue(right);
        return left;
    }

    // "BeShotBy_Sword_Front" with the postfix "Critical" becomes "BeShotBy_Sword_Critical_Front"; effects of
    // other kinds lose their direction: "Blood_Front", "Blood_Critical". Only damage has postfixes.
    static std::string GetOverridenDamageEffect(std::string_view effect, std::string_view postfix,
                                                std::string_view triggerId);
};
