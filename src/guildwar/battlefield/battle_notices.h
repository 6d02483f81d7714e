// News of the battle, one at a time: who has opened a gate, who has fallen. The guild that a message concerns
// reads other words than the rest.
#pragma once

#include <deque>
#include <map>

#include "guildwar/entities/data_tables.h"

class GuildWarBattleNotices : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}

    void OnStarted() override;
    void OnUpdate() override;

private:
    struct CombatMessage {
        int faceId;
        std::string text;
    };
    void OnDirectionCombatMessage(const GuildWar::DirectionCombatMessageData& message);

    std::deque<CombatMessage> m_messages;  // messages that are still to be shown
    // The times from which messages may be shown again, by its id and custom key.
    std::map<std::pair<int, int>, std::int64_t> m_mutedUntil;
    engine::Ref<engine::Object> m_shown;
    float m_left = 0;  // seconds for which the message still stands there
};
