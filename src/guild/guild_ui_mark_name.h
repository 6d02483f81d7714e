// A player's guild beside that player: its emblem, name and level.
//
//     <use template="Prefabs/GUIPrefabs/Guild/GuildTag"/>      holds one
//     m_tag->SetUserId(opponent.uid);
#pragma once

#include "engine/objects/object.h"

class GuildInfo;

class GuildUIMarkName : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Shows the guild of a player, and "none" until the server has answered; 0 for nobody.
    void SetUserId(std::uint64_t uid);
    std::uint64_t user_id() const { return m_uid; }
    void ShowGuild(const GuildInfo* guild);
    void Hide();

    void OnEnabled() override;
    void OnDisabled() override { SetUserId(0); }

private:
    engine::Routine Ask(std::uint64_t uid);
    void SetVisible(bool isVisible) const;

    engine::Ref<engine::Object> m_mark, m_name, m_level;
    std::uint64_t m_uid = 0;
};

namespace Util {

// Shows an emblem, with the frame for the guild's rank in the guild war. Emblem 0 is that of players without
// a guild.
void ShowGuildMark(engine::Object* mark, int textureIndex, int guildWarRank, bool isBig = false);

}  // namespace Util
