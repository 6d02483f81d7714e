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
    std::vector<int> rewardIds;   // HotTimeRewards that tell what it brings
    DateTime startDate, endDate;  // by the clock of the game's zone
    int startHour = 0, endHour = 0;
    int weekDay = 0;  // as Util::IsValidWeekDay reads it

    void Read(const JsonObject& json);
    // Until today's hours are over; 0 when it isn't on. The time is that of the game's zone.
    TimeSpan RemainTime(DateTime now) const;
    TimeSpan RemainTime() const;
    bool IsActivated() const { return RemainTime() > TimeSpan(); }
};

class CustomEventHotTimes {
public:
    static CustomEventHotTimes& instance() {  // what the server has told
        static CustomEventHotTimes hotTimes;
        return hotTimes;
    }
    // Takes the place of all, when the packet tells of any.
    void Deserialize(const JsonObject& packet);
    // The one that is on for battles of that mode, or none.
    const CustomEventHotTime* GetActivatedByContentType(EnumData::BattleMode mode) const;

private:
    std::vector<CustomEventHotTime> m_hotTimes;
};

namespace PopupHotTimeReward {

void Show(const CustomEventHotTime& hotTime);

}
