// Counts of what the player has done today and may do only so often a day. The server keeps a record for each
// day; the client asks for the new one when the day is over.
#pragma once

#include "core/enums/shops.h"
#include "engine/objects/ref.h"
#include "player/records.h"

struct UserDailyCount {
    std::uint64_t userId = 0;
    std::string yyyymmdd;  // the day in the game's time zone
    int loginCount = 0;
    int consequent = 0;  // the days in a row on which the player has logged in
    int freeUndo = 0, freeFastforward = 0;
    int generalShopReset = 0, vipShopReset = 0;
    int autoClearInstance = 0;
    int missionResetCount = 0;
    int freeEnhanceCount = 0, freeChangePassiveCount = 0;

    void Read(const JsonObject& json);
};

class UserDailyCounts : public Records<UserDailyCount>, public engine::Living {
public:
    UserDailyCounts() : Records("dailyCounts") {}
    void Deserialize(const JsonObject& myData);
    const Pointer& GetLastOne() const;  // today's record, which has the greatest serial

    // ---- What the player may still do today

    int GetFreeFastForwardCount() const;
    bool IsFreeFastForwardAvailable() const { return GetFreeFastForwardCount() > 0; }
    int GetFreeUndoCount() const;
    int GetFreeEnhanceCount() const;
    int GetFreeChangePassiveCount() const;
    int GetMaxAutoClearInstanceCount() const;
    // The number of free clears that were used today.
    int GetFreeAutoClearInstance() const { return Used(&UserDailyCount::autoClearInstance); }
    int GetCanFreeClearInstanceCount() const {  // negative when more were used than are allowed now
        return GetMaxAutoClearInstanceCount() - GetFreeAutoClearInstance();
    }
    int GetRemainedCommonMissionResetCount() const;

    // How often the shop's list was refreshed today.
    int GetCurrentRefreshCount(EnumData::ShopMode shopMode) const;
    bool IsFirstLoggedInToday() const { return Used(&UserDailyCount::loginCount) == 1; }
    // The day of attendance from 1 to 7, after which it begins again; -1 before the server has told.
    int GetConsequenceAttendanceSeqNum() const;

private:
    int Used(int UserDailyCount::*count) const;
    int Left(const char* feature, int UserDailyCount::*count) const;
    void TimerFuncDailyCheck();
};
