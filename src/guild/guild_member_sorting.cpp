/*
 * Keeps the title, the comparison and the cell text of each sort type together in one table, which
 * the three public functions look up through OrderOf. Comparisons work on the raw values and cells
 * only on the text, so a member shown as "신규" is still sorted by the figure behind it. Whether a
 * member counts as new depends on the server's clock at the moment when the cell is filled.
 */
#include "guild/guild_member_sorting.h"

#include "core/game_time.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_member.h"
#include "guild/guild_texts.h"
#include "net/server_time.h"
#include "player/units/compare_func.h"

namespace {

std::string DateText(DateTime date) {
    // A date that was never set shows as "-". Others appear in the device's local time, while
    // weeks are reckoned in the game's zone.
    if (date <= DateTime::MinValue) return "-";
    const std::string am = Localization::Get("오전"), pm = Localization::Get("오후");
    return date.ToLocalTime().ToString("yyyy/M/d h:mm tt", {.am = am, .pm = pm});
}

// Weekly figures say nothing of members who have joined in this week.
bool IsFirstWeekSince(DateTime date) {
    // Somebody who joined on Wednesday, 11 March 2020, is new until Monday, 16 March, begins.
    return Util::GetGMTTime(ServerTime::Now()) < Util::NextWeekDay(date, DayOfWeek::Monday);
}
template <int (GuildMember::*figure)() const>
// In a new guild all members are new, so the figures are shown.
std::string OfRaids(const GuildMember& member) {
    // The guild looked at is the player's own, even if the member belongs to another.
    return IsFirstWeekSince(member.joinDate) && !IsFirstWeekSince(GuildManager::myGuild().regDate)
               ? "신규"
               : Util::Commify((member.*figure)());
}
template <int (GuildMember::*figure)() const>
std::string OfActivity(const GuildMember& member) {
    // Unlike raid figures, these stay hidden in a new guild too.
    return IsFirstWeekSince(member.joinDate) ? "신규" : Util::Commify((member.*figure)());
}
template <auto figure>
std::string Number(const GuildMember& member) {
    // std::invoke takes both fields and getters, so one template serves guildPoint and
    // weeklyContribution().
    return Util::Commify(std::invoke(figure, member));
}

// What a row of the table leaves out gets a harmless default: all members compare as equal, so the
// next column decides, and a null cell means that there is no text to show.
struct Order {
    std::string_view column;
    Util::GuildMemberComparison compare = [](auto&, auto&) { return 0; };
    std::string (*cell)(const GuildMember&) = nullptr;
};

// The position in the table is the number of the type, so a new row belongs where its enumerator
// stands; elsewhere it would shift all rows behind it. The rows with only an empty title hold such
// places. The table is static, so references into it stay valid.
const Order& OrderOf(EnumData::GuildMemberSortType type) {
    using namespace CompareFunc;
    using Member = GuildMember;
    // The orders by the number of their GuildMemberSortType.
    static const Order orders[] = {
        {"국명", ByMemberName, [](const Member& member) { return text::AsWritten(member.name); }},
        {"직위", ByMemberJob,
         [](const Member& member) { return std::string(Util::GetGuildJobDesc(member.guildJob)); }},
        {"RANK", ByMemberRank, [](const Member& member) { return std::to_string(member.rank); }},
        {"", ByGuildPoint, Number<&Member::guildPoint>},
        {"전투력", ByBattlePoint,
         [](const Member& member) {
             return member.combatPower < 1 ? "-" : Util::Commify(member.combatPower);
         }},
        {"최근 활동", ByActionDate, [](const Member& member) { return DateText(member.lastPlayedDate); }},
        {"신청일", ByJoinDate, [](const Member& member) { return DateText(member.joinDate); }},
        {"기여도(누적)", ByTotalContribution, Number<&Member::totalContribution>},
        {""},
        {"분노(오늘)", ByRaidRage, OfRaids<&Member::dailyRaidRage>},
        {"분노(이번 주)", ByWeeklyRaidRage, OfRaids<&Member::weeklyRaidRage>},
        {"기여도(이번 주)", ByWeeklyContribution, Number<&Member::weeklyContribution>},
        {"기여도(지난 주)", ByBeforeWeeklyContribution, Number<&Member::beforeWeeklyContribution>},
        {"등급", ByCompetitionTierName},
        {"현재 랭킹", ByCompetitionRank},
        {"현재 승점", ByCompetitionPoint},
        {"획득 승점", ByCompetitionWinningPoint},
        {"분노(지난 주)", ByBeforeWeeklyRaidRage, OfRaids<&Member::beforeWeeklyRaidRage>},
        {""},
        {"활동력(누적)", ByTotalActivityPoint,
         [](const Member& member) {
             // Newcomers have their total hidden as well, although the total contribution is shown
             // to everybody.
             return IsFirstWeekSince(member.joinDate) ? "신규" : Util::Commify(member.totalActivityPoint);
         }},
        {"활동력(이번 주)", ByWeeklyActivityPoint, OfActivity<&Member::weeklyActivityPoint>},
        {"활동력(지난 주)", ByBeforeWeeklyActivityPoint, OfActivity<&Member::beforeWeeklyActivityPoint>},
    };
    static const Order none{""};
    // A negative number becomes a huge one here, so the single check below catches both ends.
    const auto place = static_cast<std::size_t>(ToInt(type));
    return place < std::size(orders) ? orders[place] : none;
}

}  // namespace

std::string_view Util::GetGuildMemberSortingColumnName(GuildMemberSortType type) {
    return OrderOf(type).column;
}
const Util::GuildMemberComparison& Util::GetGuildMemberSortingFunc(GuildMemberSortType type) {
    return OrderOf(type).compare;
}
Util::GuildMemberCell Util::GetGuildMemberSortingValue(const GuildMember& member, GuildMemberSortType type) {
    const auto cell = OrderOf(type).cell;
    // Types such as the competition ones have an order but no cell, so they can be compared but
    // not shown through this function.
    if (!cell) throw std::invalid_argument("처리되지 않은 정렬타입");
    // The name is the player's own wording and must not be taken for a text key; the other cells
    // may hold keys such as "신규".
    return {cell(member), type != GuildMemberSortType::Name};
}
