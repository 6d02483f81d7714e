/*
 * Merges triggers of animation frames and works out the names of damage effects. A merge lets the
 * source win where it sets something, and the naming puts a postfix in front of a direction or in
 * place of it.
 */
#include "core/looks/kit2d_custom_trigger.h"

namespace {

constexpr std::string_view directions[] = {"_Front", "_Left", "_Back", "_Center"};

// The direction that is told at that place, or nothing.
std::string_view DirectionAt(std::string_view text, std::size_t place) {
    // The place must not lie beyond the end of the text, or substr throws. No direction begins
    // with another, so their order doesn't matter.
    for (const std::string_view direction : directions)
        if (text.substr(place).starts_with(direction)) return direction;
    return {};
}

}  // namespace

void kit2dCustomTrigger::IgnoreSound() {
    AudioIDs.clear();
    AudioIDsAdded.clear();
}

void kit2dCustomTrigger::OverrideValue(const kit2dCustomTrigger& source) {
    // These three are taken over even when the source has them empty or false.
    commonTriggerID = source.commonTriggerID;
    Hit = source.Hit;
    DirectionHit = source.DirectionHit;
    if (!source.EffectList.empty()) EffectList = source.EffectList;
    if (source.SpriteColor.IsUse) SpriteColor = source.SpriteColor;
    if (source.CameraShake.IsUse) CameraShake = source.CameraShake;
    if (source.CameraMove.IsUse) CameraMove = source.CameraMove;
    if (source.CameraZoom.IsUse) CameraZoom = source.CameraZoom;
    if (source.TimeControl.IsUse) TimeControl = source.TimeControl;
    // Sounds {1} overridden by {2} give {2}, but added sounds {1} and {2} give {1, 2}.
    if (!source.AudioIDs.empty()) AudioIDs = source.AudioIDs;
    AudioIDsAdded.insert(AudioIDsAdded.end(), source.AudioIDsAdded.begin(), source.AudioIDsAdded.end());
}

std::string kit2dCustomTrigger::GetOverridenDamageEffect(std::string_view effect, std::string_view postfix,
                                                         std::string_view triggerId) {
    std::string name(effect);
    if (postfix.empty() || triggerId.find("Damage") == std::string_view::npos) return name;
    const std::string added = "_" + std::string(postfix);
    if (name.find("BeShotBy") != std::string::npos) {
        // Searches from the end, so the last direction counts: in "BeShotBy_Sword_Front" it is
        // found at 14, and the postfix goes in there. Without a direction the code below just
        // appends the postfix.
        for (std::size_t place = name.size(); place-- > 0;)
            if (!DirectionAt(name, place).empty()) return name.insert(place, added);
    }
    for (std::size_t place = 0; place < name.size();) {
        const std::size_t length = DirectionAt(name, place).size();
        if (length == 0) ++place;
        // After a cut the place stays, since the rest has moved up to it: "Blood_Left_Front" loses
        // both directions. With length 0 nothing is erased.
        name.erase(place, length);
    }
    return name + added;
}
