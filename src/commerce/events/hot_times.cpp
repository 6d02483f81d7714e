/*
 * Reads the weekly hours in which battles bring more, finds the entry that is on for a battle
 * mode, and shows in a popup what it brings. Deserialize fills the list; GetActivatedByContentType
 * turns the mode into a content type and takes the first matching entry whose RemainTime is above
 * zero.
 */
#include "commerce/events/hot_times.h"

#include "core/game_time.h"
#include "core/texts/localization.h"
#include "data/tables/rewards.h"
#include "net/server_time.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using EnumData::BattleMode;
using EnumData::CustomEventContentsType;

void CustomEventHotTime::Read(const JsonObject& json) {
    json.Read("id", id);
    json.Read("content_type", contentType);
    json.Read("title", title);
    json.Read("description", description);
    for (auto [key, date] : {std::pair("start_date", &startDate), {"end_date", &endDate}})
        if (json.Find(key)) {
            json.Read(key, *date);
            // MinValue stands for no date and must stay recognizable, so it isn't converted.
            if (*date != DateTime::MinValue) *date = Util::GetGMTTime(*date);
        }
    json.Read("start_hour", startHour);
    json.Read("end_hour", endHour);
    json.Read("weekday", weekDay);
    json.Read("reward_ids", rewardIds);
}

TimeSpan CustomEventHotTime::RemainTime(DateTime now) const {
    if (now < startDate || now >= endDate || !Util::IsValidWeekDay(now.dayOfWeek(), weekDay) ||
        now.hour() < startHour || now.hour() >= endHour)
        return {};
    const bool isLastDay = now.date() == endDate.date();
    // With hours from 12 to 22, 1:30 are left at 20:30. If endDate is the same day at 21:00, only
    // 0:30 are left.
    const int closingHour = isLastDay ? std::min(endDate.hour(), endHour) : endHour;
    // Only the full hour of endDate counts above. If it is 21:30, the closing hour 21 is already
    // past at 21:10, and the maximum turns the negative rest into 0.
    return std::max(now.date() + TimeSpan::FromHours(closingHour) - now, TimeSpan());
}
TimeSpan CustomEventHotTime::RemainTime() const { return RemainTime(Util::GetGMTTime(ServerTime::Now())); }

void CustomEventHotTimes::Deserialize(const JsonObject& packet) {
    if (!packet.Find("eventHotTimes")) return;
    // Pointers that GetActivatedByContentType has given out are void from here on.
    m_hotTimes.clear();
    for (const json::value& told : packet.Object("eventHotTimes").Array("upserted"))
        m_hotTimes.emplace_back().Read(JsonObject(told));
}

// Only the players' own raids have hot times, not those of guilds.
static std::optional<CustomEventContentsType> ContentTypeOf(BattleMode mode) {
    switch (mode) {
        using enum CustomEventContentsType;
        case BattleMode::Instance:
            return instance;
        case BattleMode::AnnihilationWar:
            return anihillation;
        case BattleMode::ThousandBattle:
            return thousand;
        case BattleMode::BattleField:
            return battlefield;
        case BattleMode::Raid:
            return raid_user;
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:
            return competition;
        case BattleMode::WorldBoss:
            return worldboss;
        default:
            return std::nullopt;
    }
}

const CustomEventHotTime* CustomEventHotTimes::GetActivatedByContentType(BattleMode mode) const {
    const auto content = ContentTypeOf(mode);
    const auto found = std::ranges::find_if(m_hotTimes, [&](const CustomEventHotTime& hotTime) {
        // A mode without a content type matches no entry, because content is empty then.
        return content && hotTime.contentType == ToInt(*content) && hotTime.IsActivated();
    });
    return found == m_hotTimes.end() ? nullptr : &*found;
}

void PopupHotTimeReward::Show(const CustomEventHotTime& hotTime) {
    std::string rewards;
    // Ids without a row in the table are passed over, and the line break is put only before a text
    // that follows another.
    for (const int id : hotTime.rewardIds)
        if (const HotTimeReward* const row = Rows<HotTimeReward>()[id])
            rewards += (rewards.empty() ? "" : "\n") + Localization::Get(row->desc);
    PanelPopup1BtnConfirm::ShowPopup({"{0} 정보", LocalizedText(hotTime.title).Build()}, rewards);
}
