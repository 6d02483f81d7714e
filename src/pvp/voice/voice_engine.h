// What carries voices between those who have joined the same room of a voice server. The client has none:
// each connection fails until another engine is put in its place.
#pragma once

#include <memory>

#include "core/json.h"

class VoiceEngine {
public:
    static VoiceEngine& instance();
    static void SetInstance(std::unique_ptr<VoiceEngine> engine);
    virtual ~VoiceEngine() = default;

    // The server is told as the game server names it. What becomes of it, and who speaks, is reported to
    // VoiceChatController on the main thread.
    virtual void Join(const std::string& roomName, const JsonObject& server);
    virtual void Leave() {}
    virtual void Mute(bool /*isMute*/) {}  // the player isn't heard
    // The player doesn't hear that one.
    virtual void MuteSpecificUser(std::uint64_t /*uid*/, bool /*isMute*/) {}
    virtual void SetVolumes(float /*speaking*/, float /*listening*/) {}
};
