// Talking by voice: with those who watch one's match, and within a guild at war.
#pragma once

#include "core/enums/modes.h"
#include "core/singleton.h"
#include "engine/callback.h"
#include "engine/log.h"

class VoiceChatController : public Singleton<VoiceChatController> {
public:
    enum class NetStatus { Disconnected, Connecting, Connected };
    NetStatus status() const { return m_status; }

    // Of a purpose. The status tells how far it has come; a failure ends in Disconnected, too.
    void OpenRoom(EnumData::VoiceChatUseScene /*useScene*/) { NOT_BUILT("talking by voice"); }
    void LeaveRoom() { m_status = NetStatus::Disconnected; }

    // The player has changed what UserOptions keep of it.
    engine::Event<> onOptionChangeCallback, onChangeChannelCallback;

private:
    NetStatus m_status = NetStatus::Disconnected;
};
