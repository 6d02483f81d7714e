// Along the top of a guild war's field: how long it lasts, what the player has for it, and how many have
// joined.
#pragma once

#include <set>

#include "engine/objects/object.h"

class UIGuildWarTopGoodsInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnUpdate() override;

private:
    void OnClickBattleHistory();

    int m_shownSecond = -1;
};

// Buttons for the guild's voice chat during the war.
class UIGuildWarTopButtons : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    void UpdateUI() const;
    void OnLeft(const std::string& room);
    void OnSpeaking(std::uint64_t uid, bool isSpeaking);
    void Show(const char* button, bool isWanted, bool isMute) const;
    void OnClickBtnSay();
    void OnClickBtnListen();

    bool m_isSayMute = false, m_isListenMute = false;
    std::set<std::uint64_t> m_speakers;
};
