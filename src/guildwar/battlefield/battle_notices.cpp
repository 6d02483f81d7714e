/*
 * Turns the combat messages of a war into notices that follow one another on the screen. OnStarted
 * subscribes to the event of the data tables; if there are no tables at that moment, nothing will
 * be queued. The handler drops repeats that come too soon, picks the wording for the player's own
 * guild or for the others, and queues the finished text. OnUpdate shows the front of the queue
 * once the notice before it is gone, so a burst of messages waits instead of overlapping.
 */
#include "guildwar/battlefield/battle_notices.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/josa.h"
#include "core/texts/localization.h"
#include "data/tables/guild_war.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "guildwar/backend/manager.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(GuildWarBattleNotices)

namespace {

// Each part of the parameters is a value. "N" stands before a name, "T" before a text to translate.
std::string Compose(std::string_view key, std::string_view parameters) {
    constexpr std::string_view separator = "::";
    std::vector<std::string> texts;
    // "N7::5" has size 5: the first part ends at 2, the second starts at 4 and ends at 5, and
    // start = 7 ends the loop. Because of <=, empty parameters still give one empty value.
    for (std::size_t start = 0; start <= parameters.size();) {
        const std::size_t end = std::min(parameters.find(separator, start), parameters.size());
        std::string part(parameters.substr(start, end - start));
        if (part.starts_with('T'))
            texts.push_back(Localization::Get(part.substr(1)));
        else
            texts.push_back(text::AsWritten(part.starts_with('N') ? part.substr(1) : part));
        start = end + separator.size();
    }
    const std::vector<FormatValue> values(texts.begin(), texts.end());
    // Josa are Korean particles whose form depends on the word before them, so they can be settled
    // only after the values are filled in.
    return Util::ReplaceJosa(FormatWith(Localization::Get(key), values));
}

}  // namespace

void GuildWarBattleNotices::OnStarted() {
    if (auto* const tables = GuildWar::WarTables())
        tables->onDirectionCombatMessage.Add({this, &GuildWarBattleNotices::OnDirectionCombatMessage});
}

void GuildWarBattleNotices::OnDirectionCombatMessage(const GuildWar::DirectionCombatMessageData& message) {
    const GuildWar::DataTables& tables = *GuildWar::Manager::instance().GetDataTable();
    const GuildWarCombatMessage* const row = Rows<GuildWarCombatMessage>()[message.p_combat_message()];
    if (!row) return;
    if (row->coolTime > 0) {
        const std::int64_t now = tables.GetCurrentTimeStamp();
        // A new pair of id and key starts at 0, so its first message passes. The time is set
        // before the wording is chosen, so a message without text mutes its repeats too.
        std::int64_t& until = m_mutedUntil[{row->id, message.custom_key()}];
        if (now < until) return;
        until = now + std::int64_t{1000} * row->coolTime;
    }
    // A player without a guild reads the words for the others.
    const bool isOurs = tables.myGuild() && tables.myGuild()->guild_id() == message.guild_id();
    const Text& text = isOurs ? row->allyDesc : row->globalDesc;
    if (!text.empty())
        m_messages.push_back(
            {row->faceId, Compose(text, isOurs ? message.paramsGuild : message.paramsOther)});
}

void GuildWarBattleNotices::OnUpdate() {
    constexpr float toRead = 3.5f;  // seconds
    m_left -= engine::Application::instance().time().unscaledDelta;
    if (m_shown && m_left <= 0) m_shown->Destroy();
    if (m_shown || m_messages.empty()) return;
    const CombatMessage message = m_messages.front();
    // The message leaves the queue before its notice is created; if that fails, it isn't tried
    // again.
    m_messages.pop_front();
    m_shown = Util::InstantiateOn(PrefabsLib::GuildWarBattleNotice(), &object(),
                                  {.preserveLocalPosition = true, .preserveLocalScale = true});
    if (!m_shown) return;
    m_left = toRead;
    Util::SetUITexture(m_shown->Find("Face"), SpritesLib::GetFaceTextureByFaceId(message.faceId));
    Util::SetUILabel(m_shown->Find("Desc"), {"{0}", message.text});
}
