// How often the player has done today what a day allows only so often. The server counts, and has a new
// record for each day, which is asked for once the old one is over.
#pragma once

#include "core/enums/shops.h"
#include "engine/objects/ref.h"
#include "player/records.h"

struct UserDailyCount {
    std::uint64_t userId = 0;
    std::string yyyymmdd;  // the day in the game's zone
    int loginCount = 0;
    int consequent = 0;  // days in a row on which the player was here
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
    const Pointer& GetLastOne() const;  // the one that counts: of the greatest serial

    // ---- What is left today

    int GetFreeFastForwardCount() const;
    bool IsFreeFastForwardAvailable() const { return GetFreeFastForwardCount() > 0; }
    int GetFreeUndoCount() const;
    int GetFreeEnhanceCount() const;
    int GetFreeChangePassiveCount() const;
    int GetMaxAutoClearInstanceCount() const;
    int GetFreeAutoClearInstance() const { return Used(&UserDailyCount::autoClearInstance); }  // those used
    int GetCanFreeClearInstanceCount() const {  // negative when there were more than are allowed now
        return GetMaxAutoClearInstanceCount() - GetFreeAutoClearInstance();
    }
    int GetRemainedCommonMissionResetCount() const;

    int GetCurrentRefreshCount(EnumData::ShopMode shopMode) const;  // of a shop's list, so far
    bool IsFirstLoggedInToday() const { return Used(&UserDailyCount::loginCount) == 1; }
    // 1 to 7, and then from 1 again; -1 before the server has told.
    int GetConsequenceAttendanceSeqNum() const;

private:
    int Used(int UserDailyCount::*count) const;
    int Left(const char* feature, int UserDailyCount::*count) const;
    void TimerFuncDailyCheck();
};
