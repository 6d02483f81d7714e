/*
 * Checks the texts that players type for a guild, words entries of the present log and claims the
 * weekly mission reward. Both validators pass their text to Util::CheckString and answer false
 * through a helper that shows the reason. The weekly claim notes a settled week in the device's
 * preferences, so that later calls return without a request. Both mission routines leave at once
 * for a player who isn't a member.
 */
#include "guild/guild_rules.h"

#include "core/game_time.h"
#include "core/looks/filter_manager.h"
#include "data/tables/guilds.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "guild/guild_manager.h"
#include "guild/missions/guild_popup_mission.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "ui/popups/panel_popup_center_text.h"

using EnumData::StringValidation;

namespace GuildManager {

namespace {

// Answers false so that a validator can show the reason and fail in a single return statement.
bool Refuse(const LocalizedText& reason) {
    PanelPopupCenterText::Show(reason, 1.6f);
    return false;
}

}  // namespace

// A result without a case here leaves the switch and counts as valid, so a new kind of refusal
// needs its own case.
bool ValidateGuildName(const std::string& guildName) {
    switch (Util::CheckString(guildName, Util::LongestName(), false)) {
        case StringValidation::Empty:
            return Refuse("연맹명을 입력해 주세요.");
        case StringValidation::Invalid:
            return Refuse("부적절한 단어가 포함되어 있습니다.");
        case StringValidation::NotMarketLanguage:
            return Refuse("연맹명은 소속 국가 언어와 영어, 숫자만 사용할 수 있습니다.");
        case StringValidation::OverRange:
            return Refuse("한글 8자 / 영어 16자 이내로 입력해 주세요.");
        case StringValidation::Valid:
            break;
    }
    return true;
}

// An empty message is allowed, unlike an empty guild name, and text in another language than the
// market's isn't refused either.
bool ValidateRecruitMsg(const std::string& recruitMsg, int limitLength) {
    if (recruitMsg.empty()) return true;
    const StringValidation result = Util::CheckString(recruitMsg, limitLength, true);
    if (result == StringValidation::OverRange) return Refuse({"{0}자 이내로 입력해 주세요.", limitLength});
    if (result == StringValidation::Invalid) return Refuse("부적절한 단어가 포함되어 있습니다.");
    return true;
}

std::string_view GetPresentTypeText(const GuildPresentHistory& history) {
    if (history.isPresent()) return "수여";
    if (history.isSpent()) return "지출";
    const bool isGoods = history.goodsType != EnumData::GoodsType::None;
    // The present table is searched by item id, so goods are turned into their item first.
    const int item = isGoods ? Util::GoodTypeToItemID(history.goodsType) : history.itemId;
    const GuildPresent* const present = Rows<GuildPresent>().First(&GuildPresent::item, item);
    // A row whose limits are all 0 makes a gift; limits such as {0, 3}, or no row at all, make an
    // acquisition.
    const bool isGift =
        present && std::ranges::none_of(present->maxLimit, [](int limit) { return limit > 0; });
    return isGift ? "기부" : "획득";
}

std::string GetDonationExpireDate() {
    // The end of today on the server: 15:30 on 9 March 2020 gives "2020031000".
    return (ServerTime::Now().date() + TimeSpan::FromDays(1)).ToString("yyyyMMddHH");
}

engine::Routine CheckGuildWeeklyMission() {
    const DateTime monday = Util::BeginOfWeek(Util::GetGMTTime(ServerTime::Now()), DayOfWeek::Monday);
    // Only members who joined before the week began get a reward.
    if (!isGuildMember() || Util::GetGMTTime(myInfo()->joinDate) >= monday) co_return;
    engine::Preferences& stored = engine::Stored();
    const std::string key = "GuildRewardReceivedDate_" + std::to_string(myInfo()->uid);
    // Year, month and day in this order make later weeks larger numbers, such as 20200309 before
    // 20200316, so a plain comparison tells whether a week is settled.
    const int week = monday.year() * 10000 + monday.month() * 100 + monday.day();
    if (stored.GetInt(key, 0) >= week) co_return;
    const Reply reply = co_await RequestMissionReward();
    const std::string error = reply.errorType();
    // These two errors are final for the week, so they are stored like a success. After other
    // failures the key stays as it was, and the next call asks again.
    if (reply.success() || error == "joined in this week" || error == "already rewarded")
        stored.SetInt(key, week);
    if (!reply.success()) co_return;
    // Show gives null when no mission was completed; the wait below then ends at once.
    const engine::Ref popup =
        GuildPopupMissionReward::Show(GuildMissions::MissionReward::Read(reply.packet()));
    co_await engine::While([popup] { return popup && popup->object().IsActive(); });
}

engine::Routine Request4thStampMission(engine::Callback<void(const GuildWeeklyMission&)> callback) {
    if (!isGuildMember()) co_return;
    // Without this week's missions the search below would find nothing or a row of an old week.
    if (!GuildMissions::isValid()) co_await RequestGuildMissions(false);
    if (const GuildWeeklyMission* const row = GuildMissions::Get4thStampMission()) callback(*row);
}

}  // namespace GuildManager
