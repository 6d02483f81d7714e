// The player's progress with an instance: a battle outside of the story that opens and closes.
#pragma once

#include "core/client_const.h"
#include "core/enum.h"
#include "core/json.h"
#include "core/texts/time_texts.h"
#include "engine/objects/callback.h"

struct Instance;

class UserInstance {
public:
    static constexpr int autoClearTicket = 3050002, expBoostTicket = 3100076;  // Items ids

    UserInstance();
    void Read(const JsonObject& json);
    engine::Event<> deserializeCallback;  // raised after each reading

    int instId = 0;
    const Instance* instData;  // the Instances row; an empty one with the eventType -1 for an unknown id

    bool active() const { return m_active; }  // the instance is open for the player
    void SetActive(bool active) { Set(m_active, active); }
    bool isNew() const { return m_isNew; }  // the instance has opened, and the player hasn't seen it yet
    void SetIsNew(bool isNew) { Set(m_isNew, isNew); }
    bool needUpdate = false;  // the world map doesn't show the last change yet

    int posX = 0, posY = 0;  // the place on the world map, in pixels
    int dayCnt = 0;          // the number of battles today
    int totalCnt = 0, tryCnt = 0;
    int stamp = 0;
    bool HasAllStamps() const { return stamp == ClientConst::MAX_MISSION_SEAL; }

    // ---- Times

    DateTime openDate, closedDate, lastPlay;
    DateTime startDate, endDate;  // the period in which the instance can be played, if hasTimeLimit
    bool hasTimeLimit = false;
    bool isDateValid() const;
    TimeSpan remainedTime() const;  // until the instance closes; below zero after that
    bool isExpired() const;
    TimeSpan remainedCoolTime() const;  // until the instance can open again
    bool isOnCoolTime() const;
    // Whether the cool time is over and the server still has to set the save flag for that.
    bool NeedToUpdateCoolTimeFlag() const;
    std::string remainedTimeString() const { return Util::GetRemainingTime(remainedTime(), 2); }
    std::string remainEndDateString() const;

    // ---- Clearing

    bool IsCleared() const;  // cleared for today
    CLASS_ENUM(AutoClearState, NotAvailableInstance, NotEnoughStamp, NotEnoughTicket, CanFreeAutoClear,
               CanTicketAutoClear, CanTicketAutoClearWithFree)
    AutoClearState GetAutoClearState() const;
    bool IsAbleAutoClear() const {
        return !IsCleared() && GetAutoClearState() >= AutoClearState::CanFreeAutoClear;
    }
    bool IsAbleExpedition() const;

private:
    void Set(bool& flag, bool value) { needUpdate |= std::exchange(flag, value) != value; }

    bool m_active = false, m_isNew = false;
};
