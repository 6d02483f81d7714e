/*
 * Keeps the one engine in use, which SetInstance destroys when it puts in another, so references
 * from instance() shouldn't be stored.
 */
#include "pvp/voice/voice_engine.h"

#include "pvp/voice/voice_chat_controller.h"

static std::unique_ptr<VoiceEngine>& Current() {
    static std::unique_ptr<VoiceEngine> engine = std::make_unique<VoiceEngine>();
    return engine;
}
VoiceEngine& VoiceEngine::instance() { return *Current(); }
void VoiceEngine::SetInstance(std::unique_ptr<VoiceEngine> engine) { Current() = std::move(engine); }

// Reports failure at once, so the controller doesn't remain in Connecting.
void VoiceEngine::Join(const std::string&, const JsonObject&) {
    VoiceChatController::instance().OnSocketConnectionFail();
}
