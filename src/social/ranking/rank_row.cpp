/*
 * Turns a server's entry about a player or guild into a shared row, and draws such rows into the
 * cells of a reused list. RankRow::Read fills the row, and its texts and flags are then worked out
 * on demand from the place, the period and the settings of the ranking. The functions for rewards
 * and rivals take rows that stand from best to worst. RankListItem keeps the row it was last
 * given, fills its child objects from it, and passes taps back through the callbacks stored in
 * that row.
 */
#include "social/ranking/rank_row.h"

#include "core/client_const.h"
#include "core/enums/modes.h"
#include "core/looks/sprites_lib.h"
#include "core/rounding.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/rankings.h"
#include "data/tables/units.h"
#include "guild/guild_ui_mark_name.h"
#include "ui/profile/popup_user_info.h"
#include "ui/profile/user_common_profile_small.h"
#include "ui/widget_util.h"

COMPONENT(RankListItem)

// ---- The row

bool RankRow::isGuild() const { return ranking->rankGroups == ToInt(EnumData::rankGroup::Guild); }
bool RankRow::isGuildRanker() const { return CountsRankers(ranking->id); }

// Place, percentage and period come from the caller, not from the entry. lastWeekRank isn't set
// here and stays 0 until someone fills it in; FluctuationText takes that 0 for a newcomer.
RankRow::Pointer RankRow::Read(const Ranking& ranking, const JsonObject& entry, int rank, float rankPct,
                               bool isCurrent) {
    const auto row = std::make_shared<RankRow>();
    // The row only points to the ranking, which therefore has to outlive it.
    row->ranking = &ranking;
    row->rank = rank;
    row->rankPct = rankPct;
    row->isCurrent = isCurrent;
    entry.Read("point", row->point);
    if (row->isGuild()) {
        // The guild's own data may be nested or lie directly in the entry. Points and best members
        // are read from the outer entry in both cases.
        const JsonObject guild = entry.Find("guildInfo") ? entry.Object("guildInfo") : entry;
        row->guildInfo.Read(guild);
        guild.Read("ownerName", row->ownerNickName);
        entry.Read("topRankers", row->topRankers);
        return row;
    }
    entry.Read("id", row->userId);
    entry.Read("kingUnit", row->kingUnitID);
    entry.Read("userLev", row->userLev);
    entry.Read("nickName", row->nickName);
    entry.Read("skinItemId", row->skinItemId);
    entry.Read("faceUnitId", row->faceUnitId);
    // A player without a name is told by the number of the account, so that the label isn't blank.
    if (row->nickName.empty()) row->nickName = std::to_string(row->userId);
    return row;
}

std::string RankRow::PlaceText() const {
    constexpr int lastNumber = 100;
    // This has to come first, as 0 would also pass for a place up to 100. Place 100 is still told
    // as a number; place 101 with a percentage of 12.4 becomes "12%".
    if (rank == 0) return LocalizedText("순위권밖").Build();
    return rank <= lastNumber ? LocalizedText("{0}위", rank).Build()
                              : LocalizedText("{0}%", RoundToInt(rankPct)).Build();
}

std::string RankRow::FluctuationText() const {
    if (isGuild() || ranking->rankingType != ToInt(EnumData::rankType::Annihilation) || !isCurrent ||
        rank < 1 || rank > 100)
        return "";
    // Without this case, a newcomer at place 5 would be shown as fallen by 5 places, since 5 is
    // greater than 0.
    if (lastWeekRank == 0) return LocalizedText("신규").Build();
    if (rank == lastWeekRank) return "[FFFFFFFF]-[-]";
    // A smaller number is the better place: from 8 to 5 is a rise of 3, from 5 to 8 a fall of 3.
    return rank < lastWeekRank ? Format("[FF0000FF]▲{0}[-]", lastWeekRank - rank)
                               : Format("[2789FFFF]▼{0}[-]", rank - lastWeekRank);
}

bool RankRow::showsLastWeek() const {
    constexpr int withoutMark = ClientConst::RANK_GUILD_WAR_RANKER;
    return isCurrent && ranking->usePrevRank == 1 && ranking->id != withoutMark && lastWeekRank >= 1 &&
           lastWeekRank <= 10;
}

const RankingReward* GetRankReward(int rankingId, int rank, float rankPct) {
    constexpr int lastPlace = 100;
    const auto rewards = Rows<RankingReward>().Where(
        [rankingId](const RankingReward& row) { return row.rankingsID == rankingId; });
    // Up to the hundredth place the ranges count places, beyond it percentages. Place 250 with 7.5
    // percent is compared as 7.5, and only with rows of the percent type.
    const float place = rank > lastPlace ? rankPct : static_cast<float>(rank);
    // Both ends of a range belong to it, so where two ranges share a value, the row that comes
    // first in the table wins.
    for (const RankingReward* const row : rewards) {
        const bool isShare = row->rankRangeType == ToInt(EnumData::rankRewardTargetType::percent);
        if (isShare == (rank > lastPlace) && static_cast<float>(row->minVal) <= place &&
            place <= static_cast<float>(row->maxVal))
            return row;
    }
    return rank == 0 && !rewards.empty() ? rewards.back() : nullptr;
}
RankRow::Pointer GetHighRank(const std::vector<RankRow::Pointer>& rows, int rank,
                             const RankingReward& reward) {
    // Nobody stands above the first place.
    if (rank == 1 || rows.empty()) return nullptr;
    // The row of place n is expected at index n - 1. A reward for places 11 to 20 gives 10, and so
    // the row at index 9. A player without a place has to overtake the last one listed.
    const int above = rank < 1 ? std::ssize(rows) : reward.minVal - 1;
    // A reward that begins at place 1 has no better one above it. The minimum keeps the index
    // inside a list that is shorter than the range.
    return above < 1 ? nullptr : rows[std::min(static_cast<std::size_t>(above), rows.size()) - 1];
}

void SortGuildRankers(std::vector<RankRow::Pointer>& rows) {
    // Points are negated to put the highest first, and false sorts before true. Of three guilds
    // with equal points, whose best members are at 5, at 2 and unknown, the one with 2 leads and
    // the unknown one ends. The first member listed is taken for the best; full ties keep their
    // order.
    std::ranges::stable_sort(rows, {}, [](const RankRow::Pointer& row) {
        return std::tuple(-row->point, row->topRankers.empty(),
                          row->topRankers.empty() ? 0 : row->topRankers.front().rank);
    });
    // Guilds that tie still get different, consecutive numbers.
    for (int place = 0; const RankRow::Pointer& row : rows) row->rank = ++place;
}

// ---- RankListItem

void RankListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &RankListItem::OnClick);
    type.Operation("OnListBtnClick", &RankListItem::OnListBtnClick);
    type.Operation("OnBtnLordInfo", &RankListItem::OnBtnLordInfo);
}

// A cell is used again for other rows, so each part is switched on or off explicitly; whatever is
// left out here would keep the look of the row before.
void RankListItem::UpdateData(const RankRow::Pointer& row) {
    m_row = row;
    const int medal = row->rank >= 1 && row->rank <= 3 ? row->rank : 0;
    for (int i = 1; i <= 3; ++i)
        Util::SetObjectVisible(object().Find("Medal" + std::to_string(i)), i == medal);
    Util::SetUILabel(object().Find("Rank"), {"{0}", row->PlaceText()});
    Util::SetUILabel(object().Find("Fluctuation"), {"{0}", row->FluctuationText()});
    if (engine::Object* const lastWeek = object().Find("LastWeek")) {
        lastWeek->SetActive(row->showsLastWeek());
        lastWeek->SetLocalPosition(row->isGuild() ? engine::Vec3{46, 0, 0} : engine::Vec3{-202, -30, 0});
        Util::SetUILabel(lastWeek, {"지난 주 {0}위", row->lastWeekRank});
        Util::SetUISprite(lastWeek->Find("Icon"), Format("PVPRankingIcon{0:00}", row->lastWeekRank));
    }
    const std::string points = Util::Commify(row->point);
    // In rankings that count members the points are a number of people, and none is shown as a
    // dash.
    Util::SetUILabel(object().Find("Point"), row->isGuildRanker()
                                                 ? LocalizedText("{0}명", row->point == 0 ? "-" : points)
                                                 : LocalizedText(points));
    for (const char* const part : {"Face", "Name"})
        Util::SetObjectVisible(object().Find(part), !row->isGuild());
    // The guild's mark gives way to the button for the profile; a player's row shows one or the
    // other.
    Util::SetObjectVisible(object().Find("Guild"), !row->isGuild() && !row->showsLordInfo);
    Util::SetObjectVisible(object().Find("BtnLordInfo"), row->showsLordInfo);
    for (const char* const part : {"OwnGuild", "Owner"})
        Util::SetObjectVisible(object().Find(part), row->isGuild());
    Util::SetObjectVisible(object().Find("Rankers"), row->isGuildRanker());
    // Hidden for a start, because only ShowUser brings it back, and guilds don't pass through
    // there.
    Util::SetObjectVisible(object().Find("Tier"), false);
    // ShowGuild already names up to three members, so the full list is offered from the fourth on.
    Util::SetObjectVisible(object().Find("BtnList"), row->isGuildRanker() && row->point > 3);
    row->isGuild() ? ShowGuild() : ShowUser();
}

void RankListItem::ShowUser() const {
    const RankRow& row = *m_row;
    Util::SetUILabel(object().Find("Name"), {"{0}", text::AsWritten(row.nickName)});
    const Tier* const tier = row.ranking->rankingType == ToInt(EnumData::rankType::Competition)
                                 ? Util::GetTierByPoint(EnumData::TierType::Competition, row.point)
                                 : nullptr;
    Util::SetObjectVisible(object().Find("Tier"), tier);
    if (tier)
        Util::SetUITexture(
            object().Find("Tier"),
            SpritesLib::GetTexture("TextureAtlas/UI/PVP/CompetitionTierIcon/" + std::string(tier->icon)));
    const int unit = row.VisibleFaceUnitId();
    if (auto* const face = Util::GetSpecificComponent<UserCommonProfileSmall>(&object(), "Face"))
        face->UpdateUI(PermanentDataUtil::GetFaceIdFromUnitIdAndSkinItemId(unit, row.skinItemId), unit,
                       row.userLev);
    if (auto* const guild = Util::GetSpecificComponent<GuildUIMarkName>(&object(), "Guild"))
        guild->SetUserId(row.userId);
}

void RankListItem::ShowGuild() const {
    const RankRow& row = *m_row;
    if (auto* const guild = Util::GetSpecificComponent<GuildUIMarkName>(&object(), "OwnGuild"))
        guild->ShowGuild(&row.guildInfo);
    Util::SetUILabel(object().Find("Owner"), {"{0}", text::AsWritten(row.ownerNickName)});
    constexpr std::size_t most = 3;
    std::string rankers;
    // Members without a place are skipped but still count towards the three entries looked at, so
    // a fourth doesn't move up.
    for (std::size_t i = 0; i < std::min(row.topRankers.size(), most); ++i)
        if (const auto& [name, rank] = row.topRankers[i]; rank > 0)
            rankers += (rankers.empty() ? "" : "\n") +
                       LocalizedText("{0}위 {1}", rank, text::AsWritten(name)).Build();
    Util::SetUILabel(object().Find("Rankers"), {"{0}", rankers});
}

void RankListItem::OnClick() {
    if (m_row && m_row->onClick) m_row->onClick(m_row);
}
void RankListItem::OnListBtnClick() {
    if (m_row && m_row->onViewRankerList) m_row->onViewRankerList(m_row);
}
void RankListItem::OnBtnLordInfo() {
    // Copied first, since the callback may redraw the list and give this cell another row.
    const std::uint64_t userId = m_row->userId;
    m_row->onClick(m_row);  // hides the button again
    PopupUserInfo::Show(userId);
}
