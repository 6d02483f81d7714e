/*
 * Fills the lobby's three pages from the league data and the guild's records; UpdateUI of the
 * lobby calls the function of the visible page. Each function returns without touching its page
 * while the guild is in no league. The guild view, the ranking rows and the battle counts are
 * shared helpers, so attack and defence differ only in the data passed to them.
 */
#include "core/texts/number_util.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_facility_view.h"
#include "guild/siege/siege_lobby.h"
#include "ui/widget_util.h"

static void ShowGuild(const engine::Object* view, GuildData& guild) {
    if (!view) return;
    const GuildSiegeWarStat& stat = guild.siegeWar().stat;
    if (auto* const tag = view->Get<GuildUIMarkName>()) tag->ShowGuild(&guild.info);
    Util::SetUILabel(view->Find("Record"), {"{0}승 {1}패 ({2}위)", stat.win, stat.lose, stat.rank});
    Util::SetUILabel(view->Find("Score"), {"{0}점", stat.mmr});
}

void SiegeLobbyPages::ShowLeagueInfo(engine::Object& page) {
    if (!SiegeWar().isInLeagueNow()) return;
    ShowGuild(page.Find("Mine"), MyGuildData::instance());
    // There may be no data of the enemy guild; then only the own side is filled.
    if (const auto enemy = SiegeWar().GetEnemyGuildData()) ShowGuild(page.Find("Enemy"), *enemy);
}

// ---- The best members

static LocalizedText RankOf(const GuildSiegeWarRankInfo& info) {
    // Ranks count from 1, so 0 or less stands for a member without a rank and is shown as a dash.
    return info.rank < 1 ? LocalizedText("{0}위", "-") : LocalizedText("{0}위", info.rank);
}
static void ShowRanking(const engine::Object* view, const GuildSiegeWarRankInfo& mine,
                        const std::vector<GuildSiegeWarRankInfo>& ranking) {
    if (!view) return;
    const auto show = [](const engine::Object* row, const GuildSiegeWarRankInfo& info) {
        if (!row) return;
        Util::SetUILabel(row->Find("Rank"), RankOf(info));
        Util::SetUILabel(row->Find("Name"), {"{0}", text::AsWritten(info.name)});
        Util::SetUILabel(row->Find("Score"), {"{0}기여도", Util::Commify(info.score)});
    };
    show(view->Find("Mine"), mine);
    // The template has three rows. With two entries in the ranking, rows 0 and 1 are filled and
    // row 2 is hidden.
    for (std::size_t i = 0; i < 3; ++i) {
        engine::Object* const row = view->Find(std::to_string(i));
        Util::SetObjectVisible(row, i < ranking.size());
        if (i < ranking.size()) show(row, ranking[i]);
    }
}

// Tells how the player's own battles have ended; those that were left are among the defeats.
template <class Battle>
static void ShowBattles(engine::Object* label, const Records<Battle>& battles, bool areAttacks) {
    int won = 0, lost = 0;
    // atkWin tells the result from the attacker's view, so a battle is won when it equals
    // areAttacks. An own attack with atkWin true counts as a win, while an own defence with atkWin
    // true counts as a defeat.
    for (const auto& battle : battles)
        if (battle->userId == GuildManager::myInfo()->uid) ++(battle->atkWin == areAttacks ? won : lost);
    Util::SetUILabel(label, {"{0}승 {1}패", won, lost});
}

void SiegeLobbyPages::ShowWeeklyRecord(engine::Object& page) {
    if (!SiegeWar().isInLeagueNow()) return;
    // Has to come before the members' rank data and the rankings are read below.
    SiegeWar().UpdateMemberRankInfo();
    const GuildMember* const me = GuildManager::myInfo();
    // ShowBattles reads the uid from myInfo() without a test of its own and relies on this return.
    if (!me) return;
    const GuildSiegeWarLeague& league = SiegeWar().league;
    ShowRanking(page.Find("Attack"), me->atkInfo, league.atkRanking);
    ShowRanking(page.Find("Defence"), me->defInfo, league.defRanking);
    ShowBattles(page.Find("Attack/Mine/Battles"), league.atks, true);
    ShowBattles(page.Find("Defence/Mine/Battles"), league.defs, false);
}

// ---- The state of the defence

void SiegeLobbyPages::ShowDefenceStatus(engine::Object& page) {
    if (!SiegeWar().isInLeagueNow()) return;
    if (const auto enemy = SiegeWar().GetEnemyGuildData()) ShowGuild(page.Find("Enemy"), *enemy);
    const GuildSiegeWarWar* const war = SiegeWar().GetCurrentDefWar();
    // The preparation takes precedence over a war's phase; with neither, the label is emptied.
    Util::SetUILabel(page.Find("Enemy/Phase"), SiegeWar().isSetDefenceSequence() ? "방어 준비 단계"
                                               : war                             ? war->GetPhaseStr()
                                                                                 : "");
    // True includes the inactive markers. Initiate switches off the marker of an empty place, and
    // a place filled later couldn't return if such markers were skipped.
    for (GuildSiegeUIFacility* const facility : page.GetAllInChildren<GuildSiegeUIFacility>(true))
        facility->Initiate(MyGuildData::instance(), EnumData::GuildSiegeWarOrderType::Defence);
}
