// Talking by voice: with those who watch one's match, and within a guild at war. Nothing here carries voices, so
// that no connection ever comes about, and players are told so.
#pragma once

#include "core/enums/modes.h"
#include "core/singleton.h"
#include "engine/callback.h"
#include "engine/routine.h"

class VoiceChatController : public Singleton<VoiceChatController> {
public:
    using UseScene = EnumData::VoiceChatUseScene;
    enum class NetStatus { Disconnected, Connecting, Connected };
    NetStatus status() const { return m_status; }
    bool IsConnected() const { return m_status == NetStatus::Connected; }

    static bool CheckServerOption(UseScene useScene);  // whether the server offers it there
    // The status tells how far it has come; a failure ends in Disconnected, too.
    void OpenRoom(UseScene useScene);
    void LeaveRoom();

    // The player has changed what UserOptions keep of it.
    engine::Event<> onOptionChangeCallback, onChangeChannelCallback;

private:
    engine::Routine Connect(std::string roomName);

    NetStatus m_status = NetStatus::Disconnected;
};

// The microphone in matches: whether the player is heard, and if not, why.
class ButtonVoiceChatMike : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    void UpdateUI() const;
    void Talk();
};
