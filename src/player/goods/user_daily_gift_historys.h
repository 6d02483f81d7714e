// The gifts for days in a row that the player has reached or received.
#pragma once

#include "core/enums/shops.h"
#include "player/records.h"

struct DailyGiftHistory {
    std::uint64_t srl = 0;
    int dailyGiftId = 0;  // DailyGifts id
    EnumData::DailyGiftState state = EnumData::DailyGiftState::None;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("daily_gift_id", dailyGiftId);
        json.Read("state", state);
    }
};

class UserDailyGiftHistorys : public Records<DailyGiftHistory> {
public:
    UserDailyGiftHistorys() : Records("dailyGiftHistorys") {}
    // The merge keeps all gifts: the server never removes any.
    void Deserialize(const JsonObject& myData) {
        Changes changes;
        Upsert(DeltaOf(myData).Array("upserted"), changes);
        if (changes) deserializeCallback.Raise();
    }

    // One gift can have several states.
    bool CheckState(int dailyGiftId, EnumData::DailyGiftState state) const {
        return Any([=](const DailyGiftHistory& history) {
            return history.dailyGiftId == dailyGiftId && history.state == state;
        });
    }
    bool Contain(int dailyGiftId) const { return Any(&DailyGiftHistory::dailyGiftId, dailyGiftId); }
};
