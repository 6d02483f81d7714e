// Stickers that players send each other in a match. They go through the match's server like orders, stand in
// its record, and are seen again in replays.
#pragma once

#include <deque>

#include "core/singleton.h"
#include "engine/objects/routine.h"
#include "ui/messages/popup_emoticon.h"

class StickerManager : public SceneSingleton<StickerManager> {
public:
    // Sends a sticker, unless the player has sent too many in a short time.
    void EmitSticker(int stickerId);
    void OnUpdate() override;

    engine::Event<std::uint64_t /*uid*/, int /*stickerId*/> OnStickerCallback;

private:
    std::deque<double> m_emitTime;  // when the last stickers were sent, in real time
    double m_blockTime = 0;         // no stickers are sent until then
};

// The stickers and the voice of a player, below the name at the top of the screen. The opponent's name opens
// a menu to block them.
class BattleCommunicationUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void OnUpdate() override;

private:
    bool IsHosts() const;
    void OnSticker(std::uint64_t uid, int stickerId);
    void OnNameClick();
    void OnBlockSticker();
    void OnBlockVoiceChat();
    void OnSpeaking(std::uint64_t uid, bool isSpeaking) const;

    bool leftSide = false;
    bool m_stickerBlock = false, m_voiceChatBlock = false;
    double m_stickerSince = -100;  // when the shown sticker came, in real time
};
