/*
 * Fills a sortable table with the deeds of those who fought in a guild war. Show takes the rows
 * from the tables of a war in memory, and OutGameShow asks the server for them; both open the
 * popup first and end in SetData. From there UpdateUI sorts the rows in place and hands them to
 * the grid, whose cells draw one member each. The columns table ties a header's object to its
 * comparison, and its index is also the index into the popup's remembered directions.
 */
#include "guildwar/lobby/popup_guild_war_battle_history.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "guildwar/entities/data_tables.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PopupGuildWarBattleHistory)
COMPONENT(GuildWarBattleHistoryListItem)

using GuildWar::EGuildWarUserHistory;

namespace {

// Negative when the first stands before the second.
template <auto member>
int Compare(const GuildWarDeeds& a, const GuildWarDeeds& b) {
    // Texts are compared by the rules of Localization, numbers by two tests whose difference is
    // -1, 0 or 1: 5 against 3 gives 1 - 0 = 1. Unlike a subtraction this can't overflow.
    if constexpr (std::is_same_v<std::remove_cvref_t<decltype(a.*member)>, std::string>) {
        return Localization::CompareTexts(a.*member, b.*member);
    } else {
        return (a.*member > b.*member) - (a.*member < b.*member);
    }
}

using enum EGuildWarUserHistory;
// The order matters outside this table: m_column starts at 6, which is Contribution here, and
// m_isAscending has eight places, one for each entry. A new column has to keep both in step.
constexpr struct {
    const char* header;
    int (*compare)(const GuildWarDeeds&, const GuildWarDeeds&);
} columns[] = {{"Guild", Compare<&GuildWarDeeds::guildName>},
               {"Name", Compare<&GuildWarDeeds::nationName>},
               {"Kill", Compare<&GuildWarDeeds::kills>},
               {"Death", Compare<&GuildWarDeeds::deaths>},
               {"Occupation", Compare<&GuildWarDeeds::occupations>},
               {"Destroy", Compare<&GuildWarDeeds::destructions>},
               {"Contribution", Compare<&GuildWarDeeds::contribution>},
               {"UsedGold", Compare<&GuildWarDeeds::usedGold>}};

}  // namespace

// Reads the deeds of a member of the player's guild.
void GuildWarDeeds::Read(const JsonObject& json) {
    // The mark, rank and name of the guild come from the player's own guild, since the JSON is
    // read for the member's name and numbers alone.
    const GuildInfo& guild = GuildManager::myGuild();
    emblem = guild.markTextureIndex();
    guildWarRank = guild.guildwarRank();
    guildName = guild.name;
    json.Read("nation_name", nationName);
    json.Read("kill_count", kills);
    json.Read("death_count", deaths);
    json.Read("occupation_count", occupations);
    json.Read("destroy_count", destructions);
    json.Read("used_gold", usedGold);
    json.Read("contribution", contribution);
}

void GuildWarBattleHistoryListItem::UpdateData(const GuildWarDeeds& deeds) {
    Util::ShowGuildMark(object().Find("Mark"), deeds.emblem, deeds.guildWarRank);
    Util::SetUILabel(object().Find("Guild"), {"{0}", text::AsWritten(deeds.guildName)});
    Util::SetUILabel(object().Find("Name"), {"{0}", text::AsWritten(deeds.nationName)});
    // The labels in a row bear the same names as the column headers, apart from the two texts,
    // which are set above because they aren't numbers.
    for (const auto& [name, value] : {std::pair("Kill", deeds.kills),
                                      {"Death", deeds.deaths},
                                      {"Occupation", deeds.occupations},
                                      {"Destroy", deeds.destructions},
                                      {"Contribution", deeds.contribution},
                                      {"UsedGold", deeds.usedGold}})
        Util::SetUILabel(object().Find(name), Util::Commify(value));
}

PopupGuildWarBattleHistory* PopupGuildWarBattleHistory::Open() {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupGuildWarBattleHistory>(PrefabsLib::GuildWarBattleHistory());
    if (!popup) return nullptr;
    // The index is copied into the handler, so each header keeps its own column after the loop has
    // ended.
    for (std::size_t i = 0; i < std::size(columns); ++i)
        Util::ReplaceButtonClick(popup->object().Find(std::string("Column/") + columns[i].header),
                                 {popup, [popup, i] { popup->SortBy(i); }});
    popup->ShowPanel();
    return popup;
}

// Guilds of the computer are left out.
void PopupGuildWarBattleHistory::Show(const GuildWar::DataTables& war) {
    PopupGuildWarBattleHistory* const popup = Open();
    if (!popup) return;
    std::vector<GuildWarDeeds> all;
    for (const GuildWar::GuildData& guild : war.guildDataTables) {
        if (GuildWar::IsNpcGuild(guild.guild_id())) continue;
        for (const GuildWar::UserData& user : guild.users) {
            const auto count = [&](EGuildWarUserHistory history) { return user.HistoryValue(history); };
            // The values are matched to the fields of GuildWarDeeds by position, so their order
            // must follow the declaration there. A user without a trading post counts as having
            // spent no gold.
            all.push_back({guild.emblem_sprite_index(), guild.guildwar_rank(), guild.guild_name(),
                           user.nation_name(), count(TotalDestroyCorpsCount), count(TotalCorpsDeathCount),
                           count(TotalBaseOccupationCount), count(TotalOtherBuildingOccupationCount),
                           user.contribution(), user.tradingPost ? user.tradingPost->use_gold() : 0});
        }
    }
    popup->SetData(std::move(all));
}

void PopupGuildWarBattleHistory::OutGameShow(int worldId, int battleWorldId, int townId,
                                             std::uint64_t guildId) {
    // The routine is started on the popup that it fills, and the window is already open while the
    // request is on its way.
    if (PopupGuildWarBattleHistory* const popup = Open())
        popup->StartRoutine(popup->Load(worldId, battleWorldId, townId, guildId));
}
engine::Routine PopupGuildWarBattleHistory::Load(int worldId, int battleWorldId, int townId,
                                                 std::uint64_t guildId) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/guildWar/getGuildWarHistory", {{"worldId", worldId},
                                                                           {"p_battleWorldId", battleWorldId},
                                                                           {"p_townId", townId},
                                                                           {"guildId", guildId}});
    // After a failed request the popup stays open with the rows it had, which is none at first. A
    // reply without the list gives an empty table.
    if (reply.success()) SetData(reply.packet().Get("guildWarResultData", std::vector<GuildWarDeeds>()));
}

void PopupGuildWarBattleHistory::SetData(std::vector<GuildWarDeeds> deeds) {
    m_deeds = std::move(deeds);
    UpdateUI();
}

void PopupGuildWarBattleHistory::SortBy(std::size_t column) {
    // A direction is kept per column. Tapping Contribution right after opening turns it to
    // ascending; tapping Kill next selects that column in its own direction, and going back finds
    // Contribution still ascending.
    if (std::exchange(m_column, column) == column) m_isAscending[column] = !m_isAscending[column];
    UpdateUI();
}

void PopupGuildWarBattleHistory::UpdateUI() {
    for (std::size_t i = 0; i < std::size(columns); ++i) {
        const engine::Object* const header = object().Find(std::string("Column/") + columns[i].header);
        if (!header) continue;
        // Both arrows are set in every header that exists, which also removes the arrow from the
        // column sorted before.
        Util::SetObjectVisible(header->Find("Up"), i == m_column && m_isAscending[i]);
        Util::SetObjectVisible(header->Find("Down"), i == m_column && !m_isAscending[i]);
    }
    const auto compare = columns[m_column].compare;
    std::ranges::stable_sort(m_deeds, [&](const GuildWarDeeds& a, const GuildWarDeeds& b) {
        // Members who are equal in the column are ordered by nation name. The direction applies to
        // that as well, so in a descending column equal kills list the names backwards.
        const int order = compare(a, b) != 0 ? compare(a, b) : Compare<&GuildWarDeeds::nationName>(a, b);
        // Both tests are strict, as a sort demands: two equal rows must not each claim to stand
        // before the other. The stable sort then leaves them in their present order.
        return m_isAscending[m_column] ? order < 0 : order > 0;
    });
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_deeds);
}
