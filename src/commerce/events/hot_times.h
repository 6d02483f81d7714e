// Hours in which battles of one kind bring more: on some days of the week, between two dates.
#pragma once

#include "core/enum.h"
#include "core/enums/battle.h"
#include "core/json.h"

namespace EnumData {

ENUM(CustomEventContentsType, instance, thousand, anihillation, battlefield, raid_user, raid_guild,
     competition, worldboss)

}  // namespace EnumData

struct CustomEventHotTime {
    std::uint64_t id = 0;
    int contentType = 0;  // CustomEventContentsType
    std::string title, description;
    std::vector<int> rewardIds;   // HotTimeRewards ids, which tell what the hot time brings
    DateTime startDate, endDate;  // by the clock of the game's zone
    int startHour = 0, endHour = 0;
    int weekDay = 0;  // a digit for each day, as Util::IsValidWeekDay reads them

    void Read(const JsonObject& json);
    // The time until today's hours are over, 0 outside of them. `now` is a time of the game's zone.
    TimeSpan RemainTime(DateTime now) const;
    TimeSpan RemainTime() const;
    bool IsActivated() const { return RemainTime() > TimeSpan(); }
};

class CustomEventHotTimes {
public:
    static CustomEventHotTimes& instance() {  // the hot times that the server has told
        static CustomEventHotTimes hotTimes;
        return hotTimes;
    }
    // The packet's hot times replace all known ones; a packet without any changes nothing.
    void Deserialize(const JsonObject& packet);
    // The hot time that is on for battles of the mode, or none.
    const CustomEventHotTime* GetActivatedByContentType(EnumData::BattleMode mode) const;

private:
    std::vector<CustomEventHotTime> m_hotTimes;
};

namespace PopupHotTimeReward {

void Show(const CustomEventHotTime& hotTime);

}
