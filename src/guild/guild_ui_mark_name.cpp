/*
 * Fills a tag with the emblem, name and level of a player's guild. SetUserId notes the player and
 * clears the tag, Ask fetches the guild, and ShowGuild writes it to the widgets. Since the answer
 * comes later, Ask compares its player with the current one before it shows anything. While the
 * guild option is off, ShowGuild draws nothing.
 */
#include "guild/guild_ui_mark_name.h"

#include "core/looks/sprites_lib.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "player/user_options.h"
#include "ui/guild_mark.h"
#include "ui/widget_util.h"

COMPONENT(GuildUIMarkName)

void Util::ShowGuildMark(engine::Object* mark, int textureIndex, int guildWarRank, bool isBig) {
    if (!mark) return;
    SetUITexture(mark, SpritesLib::GetGuildMarkTexture(textureIndex));
    SetUISprite(mark->Find("Frame"), GetGuildWarkFrameSpriteName(guildWarRank, isBig));
}

void GuildUIMarkName::Describe(engine::ComponentClass& type) {
    type.Field("guildMark", &GuildUIMarkName::m_mark);
    type.Field("guildName", &GuildUIMarkName::m_name);
    type.Field("guildLv", &GuildUIMarkName::m_level);
}

void GuildUIMarkName::OnEnabled() {
    // The option is read again whenever the tag is enabled, so a change of it takes effect then.
    if (UserOptions::instance().guildEnabled)
        SetVisible(true);
    else
        Hide();
    // Makes up for a SetUserId on an inactive tag, which notes the player but starts no request.
    if (m_uid != 0) StartRoutine(Ask(m_uid));
}

void GuildUIMarkName::SetUserId(std::uint64_t uid) {
    // The same player needs no second request. 0 passes, so that a tag for nobody is reset even
    // when it was empty before.
    if (uid == m_uid && uid != 0) return;
    m_uid = uid;
    // Removes the former player's guild at once. This also writes the text for "no guild", which
    // is blanked below for a real player until the answer is in.
    ShowGuild(nullptr);
    if (uid == 0) return;
    Util::SetUILabel(m_name, "");  // not known yet
    if (IsActive()) StartRoutine(Ask(uid));
}

engine::Routine GuildUIMarkName::Ask(std::uint64_t uid) {
    const GuildSummary summary = co_await GuildManager::RequestGuildSummary(uid);
    if (uid != m_uid) co_return;  // the tag stands beside another player by now
    // A guild in the summary isn't enough: without an entry that counts as a member, the player is
    // shown without a guild.
    const bool isMember = summary.guild && summary.member && summary.member->isGuildMember();
    ShowGuild(isMember ? &summary.guild->info : nullptr);
}

void GuildUIMarkName::ShowGuild(const GuildInfo* guild) {
    if (!UserOptions::instance().guildEnabled) return;
    // The size of the frame follows from the name of the emblem's parent in the template, so
    // renaming that object changes the frame.
    const bool isBig = m_mark && m_mark->parent() && m_mark->parent()->name() == "GuildMarkBig";
    Util::ShowGuildMark(m_mark, guild ? guild->markTextureIndex() : 0, guild ? guild->guildwarRank() : 0,
                        isBig);
    const bool hasName = guild && !guild->name.empty();
    Util::SetUILabel(m_name, hasName ? LocalizedText("{0}", text::AsWritten(guild->name)) : "연합 없음");
    Util::SetUILabel(m_level, {"{0}", guild ? guild->level : 1});
    // Without a guild the emblem and level are hidden, while the name stays to say that there is
    // none.
    for (engine::Object* const part : {m_mark.get(), m_level.get()}) Util::SetObjectVisible(part, guild);
}

void GuildUIMarkName::Hide() { SetVisible(false); }
void GuildUIMarkName::SetVisible(bool isVisible) const {
    for (engine::Object* const part : {m_mark.get(), m_name.get(), m_level.get()})
        Util::SetObjectVisible(part, isVisible);
}
