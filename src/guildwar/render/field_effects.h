// Effects on the field of a guild war, by the names that its tables give them, and the numbers that rise over
// whoever is hurt or healed.
#pragma once

#include "core/looks/play_sound_bridge.h"

namespace GuildWar {

// At a place of its parent. Heard by those whom it concerns. It goes by itself once it is over, unless it
// lasts. None without such an effect.
engine::Ref<engine::Object> ShowGuildWarEffect(std::string_view name, engine::Object& parent, bool isHeard,
                                               engine::Vec2 place = {});
engine::Ref<engine::Object> ShowLastingEffect(std::string_view name, engine::Object& parent,
                                              engine::Vec2 place = {});
void DisposeGuildWarEffect(engine::Object* effect);  // none is no matter

// Whether the player is one of the two.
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
