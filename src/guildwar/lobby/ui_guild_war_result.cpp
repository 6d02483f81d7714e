/*
 * Asks the server for the ranking of the previous season and fills the popup with the best guilds
 * and the player's own place. Show creates the popup with its content hidden, because the popup
 * has to exist to run the routine that waits for the reply. Load then either closes it unseen or
 * reveals and fills it.
 */
#include "guildwar/lobby/ui_guild_war_result.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarResult)

void UIGuildWarResult::Show(engine::Callback<void()> onTold) {
    auto* const popup = Util::InstantiateOnUIRoot<UIGuildWarResult>(PrefabsLib::PopupGuildWarSeasonResult());
    if (!popup) return;
    popup->object().Find("Content")->SetActive(false);
    popup->StartRoutine(popup->Load(std::move(onTold)));
}

engine::Routine UIGuildWarResult::Load(engine::Callback<void()> onTold) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/ranking/getRankInfo",
        {{"rankID", ClientConst::RANK_GUILD_WAR_RANKER}, {"targetId", GuildManager::myGuildId()}});
    const JsonObject body = reply.body();
    const json::array& best = body.Array("prevRankList");
    if (!reply.success()) co_return ClosePanel();
    // The callback comes before the check for an empty list, so a season without guilds also
    // counts as told; a failed request doesn't.
    onTold();
    if (best.empty()) co_return ClosePanel();
    object().Find("Content")->SetActive(true);
    ShowPanel();

    const bool isRanked = body.Find("prevMyRank") != nullptr;
    const engine::Object* const mine = object().Find("Content/Mine");
    Util::SetObjectVisible(mine->Find("Dim"), !isRanked);
    Util::SetObjectVisible(mine->Find("Info"), isRanked);
    if (isRanked) {
        // The server counts places from 0, so index 0 is shown as 1. A missing index gives -1 + 1
        // = 0, which also means no special mark below.
        const int place = body.Get("prevMyRankIdx", -1) + 1;
        Util::SetUILabel(mine->Find("Info/Name"), {"{0}", text::AsWritten(GuildManager::myGuild().name)});
        Util::SetUILabel(mine->Find("Info/Rank"), {"순위 {0}", Util::Commify(place)});
        Util::SetUILabel(mine->Find("Info/Score"),
                         {"점수 {0}", Util::Commify(body.Object("prevMyRank").Get("point", 0))});
        // Only the first three places are passed on: place 2 gives 2, place 7 gives 0.
        Util::ShowGuildMark(mine->Find("Info/Mark"), GuildManager::myGuild().markTextureIndex(),
                            place <= 3 ? place : 0);
    }
    for (int i = 0; i < 3; ++i) {
        engine::Object* const row = object().Find("Content/Place" + std::to_string(i + 1));
        // With two guilds in the list, the first two rows are shown and the third is hidden.
        const bool isThere = i < static_cast<int>(best.size());
        Util::SetObjectVisible(row, isThere);
        if (!isThere || !row) continue;
        const JsonObject guild(best[static_cast<std::size_t>(i)]);
        GuildInfo info;
        info.Read(guild);
        Util::SetUILabel(row->Find("Name"), {"{0}", text::AsWritten(info.name)});
        Util::SetUILabel(row->Find("Score"), Util::Commify(guild.Get("point", 0)));
        // The best guilds get a mark by place, not their own: the first has GuildRankMarkMin + 1,
        // the third GuildRankMarkMin + 3.
        Util::ShowGuildMark(row->Find("Mark"), ClientConst::GuildRankMarkMin + i + 1, i + 1);
    }
}
