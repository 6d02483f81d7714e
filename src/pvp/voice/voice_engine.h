// Transports voices between the people in a room of the voice server. The client has no such engine: each
// connection fails until SetInstance provides one.
#pragma once

#include <memory>

#include "core/json.h"

class VoiceEngine {
public:
    static VoiceEngine& instance();
    static void SetInstance(std::unique_ptr<VoiceEngine> engine);
    virtual ~VoiceEngine() = default;

    // Connects to the server that the game server has named. The engine reports the result, and who speaks,
    // to VoiceChatController on the main thread.
    virtual void Join(const std::string& roomName, const JsonObject& server);
    virtual void Leave() {}
    virtual void Mute(bool /*isMute*/) {}  // stops sending the player's voice
    // Stops playing that user's voice.
    virtual void MuteSpecificUser(std::uint64_t /*uid*/, bool /*isMute*/) {}
    virtual void SetVolumes(float /*speaking*/, float /*listening*/) {}
};
