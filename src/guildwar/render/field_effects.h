// Effects on the field of a guild war, by the names that its tables give them, and the numbers that rise over
// corps and buildings that are hurt or healed.
#pragma once

#include "core/looks/play_sound_bridge.h"

namespace GuildWar {

// Shows an effect at a place of its parent. Only the players whom the effect concerns hear its sound. The
// effect goes by itself once it is over, unless it lasts. None when there is no such effect.
engine::Ref<engine::Object> ShowGuildWarEffect(std::string_view name, engine::Object& parent, bool isHeard,
                                               engine::Vec2 place = {});
engine::Ref<engine::Object> ShowLastingEffect(std::string_view name, engine::Object& parent,
                                              engine::Vec2 place = {});
void DisposeGuildWarEffect(engine::Object* effect);  // does nothing without an effect

// Whether the player is one of the two users.
bool IsMyEffect(std::uint64_t sourceUserId, std::uint64_t targetUserId);

void ShowStrengthChange(const engine::Object& over, int change, bool isMine);

}  // namespace GuildWar

// The sound of an effect that not everybody hears.
class GuildWarPlaySoundBridge : public PlaySoundBridge {
public:
    static void Describe(engine::ComponentClass& type);
    GuildWarPlaySoundBridge() { playOnAwake = false; }

    void PlaySound(bool concernsMe) const;
    bool IsAlwaysPlay = false;
};
