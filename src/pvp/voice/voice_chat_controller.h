// Talking by voice: with those who watch one's match, in the room of a friendly match, or with oneself to try
// the microphone. The voice server has a room for each; VoiceEngine carries what is said there.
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
    const std::string& roomName() const { return m_roomName; }  // that the player is in, or on the way to

    static std::string TestRoom();
    static std::string RoomOf(std::uint64_t host);  // where a player is heard by those who watch
    static std::string FriendlyRoom();              // of the friendly match that the player is in

    static bool CheckServerOption(UseScene useScene);  // whether the server offers it there
    // Out of another room first. The status tells how far it has come; a failure ends in Disconnected, too.
    // Whoever hasn't asked for it isn't told of one.
    void JoinRoom(UseScene useScene, std::string roomName, bool isAsked = true);
    void LeaveRoom();

    engine::Event<> SocketConnected;
    engine::Event<const std::string& /*roomName*/> LeftTheRoom;  // or the connection was lost
    engine::Event<std::uint64_t /*uid*/> PlayerStartedSpeaking, PlayerStoppedSpeaking;
    engine::Event<std::uint64_t /*uid*/, const std::string& /*roomName*/> PlayerEnteredRoom;
    // The player has changed what UserOptions keep of it.
    engine::Event<> onOptionChangeCallback, onChangeChannelCallback;

    // ---- For the engine

    void OnSocketConnected();
    void OnSocketConnectionFail();
    void OnSocketDisconnected();  // not because the player has left

    void OnCreated() override;

private:
    engine::Routine Connect(std::string roomName);
    void ApplyVolumes();

    NetStatus m_status = NetStatus::Disconnected;
    std::string m_roomName;
    bool m_isAsked = false;  // by the player
    engine::RoutineHandle m_connecting;
};
