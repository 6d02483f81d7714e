/*
 * Takes a player's state from replies and derives levels, gauges, win rates and ticket counts from
 * the raw numbers. Deserialize reads the uid first and then passes silver, food, stamps, fame and
 * both levels through their setters. Those setters compare the old value with the new one and
 * report to missions, achievements and plugins, so assigning the members directly skips these
 * reports. The deserialize callback comes last, when all fields are in place.
 */
#include "player/user_info.h"

#include "core/client_const.h"
#include "core/game_time.h"
#include "core/texts/number_util.h"
#include "data/level_util.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/units.h"
#include "data/war_tickets.h"
#include "guild/guild_manager.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/own_nation_name.h"
#include "player/user_data.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "ui/celebrations/vip_level_up_effect.h"

PLAYER_PART(UserInfo)

using EnumData::GoodsType;

namespace {

// Reads a kind of player: "normal", "return", or anything else for a new player.
template <class Kind>
void ReadKind(const JsonObject& json, const char* key, Kind& kind, Kind normal, Kind returned, Kind newbie) {
    // Without the key the kind stays as it was; the empty default text would otherwise turn the
    // player into a new one.
    if (!json.Find(key)) return;
    const std::string text = json.Get(key, "");
    kind = text == "normal" ? normal : text == "return" ? returned : newbie;
}

// Since this never returns, GetOwnedGoods can end in it without a value, and the refused kinds in
// CanUseGoods don't fall through to the default case.
[[noreturn]] void Refuse(GoodsType type) {
    throw std::invalid_argument("unsupported type " + EnumName(type));
}

// The VIP points at which the next VIP level begins.
int NextVipPoint(int level) {
    // A level without a row gives 0, which the gauge shows as empty. A negative need counts as 0:
    // a sum of 300 with a need of 200 gives 500, with a need of -1 it gives 300.
    const Vip* const vip = Rows<Vip>()[level];
    return vip ? vip->vipPointSum + std::max(vip->needVipPoint, 0) : 0;
}

}  // namespace

void UserInfo::Deserialize(const JsonObject& myData) {
    // A reply with "auth" but no "user" changes nothing and raises no callback.
    if (!myData.Find("user")) return;
    const JsonObject user = myData.Object("user"), auth = myData.Object("auth");
    // The uid must be known before the setters below run, as they hand it to the missions and
    // compare it in IsMine.
    user.Read("user_id", uid);
    auth.Read("auth_id", authid);
    auth.Read("nation_name", nationName);
    auth.Read("country_code", nation);

    user.Read("gold", gold);
    user.Read("charged_gold", chargedGold);
    user.Read("free_gold", freeGold);
    user.Read("charged_silver", chargedSilver);
    user.Read("free_silver", freeSilver);
    // Each of these setters runs even when its key is missing; the current amount is then the
    // default, so the value stays.
    SetSilver(user.Get("silver", m_silver));
    SetFood(user.Get("food", m_food));
    SetStamp(user.Get("stamp", m_stamp));
    SetFame(user.Get("fame", m_fame));
    user.Read("exploit", exploit);
    user.Read("trace", trace);
    user.Read("activity_point", activityPoint);
    user.Read("max_food_lev", maxFoodLev);
    user.Read("max_silver_lev", maxSilverLev);

    user.Read("king_unit", kingUnit);
    user.Read("face_unit_id", FaceUnitID);
    user.Read("skinitem_id", SkinItemID);
    user.Read("represent_group", RepresentGroup);
    user.Read("follow_cnt", FollowCnt);
    user.Read("exp", m_exp);
    // Goes through SetLevel rather than SetExp so that a rise in level is reported.
    SetLevel(LevelUtil::GetUserLevel(m_exp));
    user.Read("vip_point", vipPoint);
    // Kept before SetVipLevel overwrites it, because the effect needs the level from which the
    // player rose.
    const int formerVipLevel = m_vipLevel;
    SetVipLevel(LevelUtil::GetVipLevel(vipPoint));
    if (user.Get("vip_level_up", false)) VipLevelUpEffect::ShowVipLevelUpEffect(formerVipLevel);

    user.Read("scenario_playcnt", scenarioPlayCnt);
    user.Read("multi_playcnt", multiPlayCnt);
    user.Read("multi_play_win", multiPlayWin);
    user.Read("multi_play_lose", multiPlayLose);
    user.Read("multi_play_daily_cnt", m_multiPlayDailyCnt);
    user.Read("multi_play_update_date", m_multiPlayUpdateDate);
    user.Read("shamPoint", shamPoint);
    user.Read("shamWin", shamWin);
    user.Read("shamLose", shamLose);
    user.Read("shamReward", shamReward);
    user.Read("annihilation_ticket", m_annihilationTicket);
    user.Read("anni_ticket_charged_time", anniTicketChargedTime);
    // The reply counts ranks from 0, the member from 1: 0 becomes 1. With -1 or no rank the former
    // value stays.
    if (const int rank = user.Get("prevRank", -1); rank != -1) annihilationPrevRank = rank + 1;

    using enum EnumData::AttendType;
    ReadKind(user, "attend_type", attendType, NormalAttend, ReturnAttend, NewbieAttend);
    user.Read("attend_seq", attendSeq);
    user.Read("last_attend_date", lastAttendDate);
    user.Read("event_attend_id", eventAttendId);
    user.Read("event_attend_seq", eventAttendSeq);
    user.Read("event_attend_date", eventAttendDate);
    user.Read("consecutive_attend_seq", consecutiveAttendSeq);
    user.Read("consecutive_attend_date", consecutiveAttendDate);
    user.Read("special_attend_type", specialAttendType);
    user.Read("special_attend_seq", specialAttendSeq);

    using enum EnumData::UserStatus;
    ReadKind(user, "user_status", userStatus, NormalUser, ReturnUser, NewbieUser);
    user.Read("return_date", returnDate);
    user.Read("reg_date", regDate);
    // A reply without this date resets it to MinValue instead of keeping the former one.
    updDate = user.Get("upd_date", DateTime::MinValue);
    user.Read("last_played", LastPlayed);
    user.Read("protect_limit_time", protectedLimitTime);
    user.Read("lordeffect_begin_time", lordEffectBegin);

    // Set before the callback, so that listeners already see the player as known.
    deserialized = true;
    deserializeCallback.Raise();
}

// Compares uids, not objects, so a second UserInfo with the same uid also counts as the own
// player.
bool UserInfo::IsMine() const { return MyUserData::hasInstance() && uid == Mine().info->uid; }

// ---- Levels

void UserInfo::SetExp(int exp) {
    m_exp = exp;
    m_level = LevelUtil::GetUserLevel(exp);
}

void UserInfo::SetLevel(int level) {
    // A rise over several levels is reported once: from 4 to 6 gives a single call with 6. Equal
    // or lower levels are stored silently.
    if (level >= 2 && level > m_level) {
        CommonMissionsDistribution::CheckUserLevelUp(uid, level);
        if (IsMine()) PluginManager::SetUserLevel(level);
        if (level == 99)
            HttpRequest::Send("/user/checkNotiSettingByLevel", {{"auth_id", Mine().info->authid}});
    }
    m_level = level;
}

int UserInfo::baseExpSum() const { return LevelUtil::GetUserExpSum(m_level); }
int UserInfo::needExp() const {
    const LevelExp* const row = Rows<LevelExp>()[m_level];
    return row ? row->userNeedEXP : 0;
}

void UserInfo::SetVipLevel(int level) {
    // Replies repeat the VIP points, so an unchanged level must stop here or the achievement would
    // be updated each time.
    if (level == m_vipLevel) return;
    m_vipLevel = level;
    if (!IsMine()) return;
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::DO_LEVELUP_VIP, 0, level, true);
    PluginManager::SetUserCustomCohort(EnumData::ZZCohort::VIPLevel, std::to_string(level));
}

std::string UserInfo::vipGaugeText() const {
    return Util::Commify(vipPoint) + '/' + Util::Commify(NextVipPoint(m_vipLevel));
}
float UserInfo::vipGaugeFillAmount() const {
    const int next = NextVipPoint(m_vipLevel);
    // 450 points of 600 fill 0.75 of the gauge, and 700 are capped to a full one. The test for 0
    // prevents a division by zero.
    return next > 0 ? static_cast<float>(std::min(vipPoint, next)) / static_cast<float>(next) : 0;
}

// ---- Goods

void UserInfo::SetGoods(int& goods, int amount, GoodsType type) {
    // Runs before the assignment because the missions get both the old and the new amount. An old
    // amount of -1 means that nothing was known yet, so the step from -1 to 5000 in the first
    // reply doesn't count as a gain.
    if (uid != initializeUid && goods >= 0) CommonMissionsDistribution::CheckGoods(uid, goods, amount, type);
    goods = amount;
}

int UserInfo::GetOwnedGoods(GoodsType type) const {
    switch (type) {
        case GoodsType::None:
            return 0;
        case GoodsType::Food:
            return m_food;
        case GoodsType::Silver:
            return m_silver;
        case GoodsType::FreeSilver:
            return freeSilver;
        case GoodsType::ChargedSilver:
            return chargedSilver;
        case GoodsType::Gold:
            return gold;
        case GoodsType::FreeGold:
            return freeGold;
        case GoodsType::ChargedGold:
            return chargedGold;
        case GoodsType::Stamp:
            return m_stamp;
        case GoodsType::Fame:
            return m_fame;
        case GoodsType::Trace:
            return trace;
        case GoodsType::GuildPoint:
            // Comes from the GuildManager and not from this object, so it doesn't depend on which
            // player is asked.
            return GuildManager::guildPoint();
        default:
            Refuse(type);
    }
}

bool UserInfo::CanUseGoods(GoodsType type, int amount) const {
    switch (type) {
        case GoodsType::None:
            // False even for an amount of 0, although GetOwnedGoods answers 0 for this kind.
            return false;
        case GoodsType::Exploit:
            // Has its own case because GetOwnedGoods throws for exploit.
            return exploit >= amount;
        case GoodsType::FreeSilver:  // no price is in these kinds of goods
        case GoodsType::ChargedSilver:
        case GoodsType::FreeGold:
        case GoodsType::ChargedGold:
            Refuse(type);
        default:
            return GetOwnedGoods(type) >= amount;
    }
}

void UserInfo::UpgradeGoodsMax(EnumData::TownBuildingType type) {
    // Raises the level locally; a later reply brings the server's number. Other buildings change
    // nothing.
    if (type == EnumData::TownBuildingType::USER_TOTAL_SILVER) ++maxSilverLev;
    if (type == EnumData::TownBuildingType::USER_TOTAL_FOOD) ++maxFoodLev;
}

// ---- Battles and attendance

int UserInfo::multiPlayDailyCnt() const {
    // This is midnight, when the current GMT day began. A date of 10:00 today lies after it and
    // keeps the count; 23:00 yesterday lies before it and gives 0.
    const DateTime today = Util::GetGMTTime(ServerTime::Now()).date();
    return today < Util::GetGMTTime(m_multiPlayUpdateDate) ? m_multiPlayDailyCnt : 0;
}
float UserInfo::shamWinningRate() const {
    const int battles = shamWin + shamLose;
    // 3 wins and 1 loss give 75. The conversion to float comes before the division, which would
    // otherwise drop the fraction.
    return battles < 1 ? 0 : static_cast<float>(shamWin) / static_cast<float>(battles) * 100;
}

int UserInfo::annihilationTicket() {
    WarTickets tickets{m_annihilationTicket, anniTicketChargedTime};
    // A negative time is raised to 0 first, because converting a negative double to an unsigned
    // integer is undefined.
    tickets.Recharge(static_cast<std::uint64_t>(std::max(0.0, ServerTime::GetNowUnixTime())),
                     WarOfAnnihilation().matchInfo.ticketCooltimeMs, ClientConst::AWTicket_MaxCount);
    // The start of the wait is written back together with the tickets; otherwise the next call
    // would credit the same time again.
    anniTicketChargedTime = tickets.since;
    return m_annihilationTicket = tickets.held;
}
TimeSpan UserInfo::time2nextTicketCharge() {
    // This call also moves anniTicketChargedTime forward, on which the sum below relies. With full
    // tickets the wait is zero.
    if (annihilationTicket() >= ClientConst::AWTicket_MaxCount) return {};
    const std::uint64_t cooltime = WarOfAnnihilation().matchInfo.ticketCooltimeMs;
    return ServerTime::GetDateTime(anniTicketChargedTime + cooltime) - ServerTime::Now();
}

DateTime UserInfo::lastAttendDateAdd1Day() const {
    return Util::GetDateTime(lastAttendDate) + TimeSpan::FromDays(1);
}
DateTime UserInfo::eventAttendDateAdd1Day() const {
    return Util::GetDateTime(eventAttendDate) + TimeSpan::FromDays(1);
}

std::string NationNameOf(const UserInfo& player) {
    // The lord's name stands in while the player has no name. If the lord has no row either,
    // NationName gets the uid and the empty name.
    const Unit* const lord = player.nationName.empty() ? Rows<Unit>()[player.kingUnit] : nullptr;
    return lord ? std::string(lord->name) : NationName(player.uid, player.nationName);
}
std::string OwnNationName() { return NationNameOf(*Mine().info); }
