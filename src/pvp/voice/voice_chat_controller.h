// Voice chat: with the people who watch the player's match, in the room of a friendly match, or alone to try
// the microphone. The voice server has a room for each; VoiceEngine transports the voices.
#pragma once

#include "core/enums/modes.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"

class VoiceChatController : public Singleton<VoiceChatController> {
public:
    using UseScene = EnumData::VoiceChatUseScene;
    enum class NetStatus { Disconnected, Connecting, Connected };
    NetStatus status() const { return m_status; }
    bool IsConnected() const { return m_status == NetStatus::Connected; }
    // The room that the player is in, or is joining.
    const std::string& roomName() const { return m_roomName; }

    static std::string TestRoom();
    static std::string RoomOf(std::uint64_t host);  // the room in which people who watch the host hear him
    static std::string FriendlyRoom();              // the room of the player's current friendly match

    static bool CheckServerOption(UseScene useScene);  // whether the server offers voice chat there
    // Leaves the current room and joins another. status() shows the progress, and is Disconnected again after
    // a failure. The player is told of a failed connection only if isAsked.
    void JoinRoom(UseScene useScene, std::string roomName, bool isAsked = true);
    void LeaveRoom();

    engine::Event<> SocketConnected;
    engine::Event<const std::string& /*roomName*/> LeftTheRoom;  // also raised when the connection is lost
    engine::Event<std::uint64_t /*uid*/> PlayerStartedSpeaking, PlayerStoppedSpeaking;
    engine::Event<std::uint64_t /*uid*/, const std::string& /*roomName*/> PlayerEnteredRoom;
    // The player has changed the voice settings in UserOptions.
    engine::Event<> onOptionChangeCallback, onChangeChannelCallback;

    // ---- To be called by VoiceEngine

    void OnSocketConnected();
    void OnSocketConnectionFail();
    void OnSocketDisconnected();  // the connection was lost

    void OnCreated() override;

private:
    engine::Routine Connect(std::string roomName);
    void ApplyVolumes();

    NetStatus m_status = NetStatus::Disconnected;
    std::string m_roomName;
    bool m_isAsked = false;  // the player has asked for the connection
    engine::RoutineHandle m_connecting;
};
