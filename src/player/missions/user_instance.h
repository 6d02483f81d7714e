// How far the player has come with an instance: a battle outside of the story that opens and closes.
#pragma once

#include "core/enum.h"
#include "core/json.h"
#include "core/texts/time_texts.h"
#include "engine/math.h"
#include "engine/objects/callback.h"

struct Instance;

class UserInstance {
public:
    static constexpr int autoClearTicket = 3050002;  // Items id

    UserInstance();
    void Read(const JsonObject& json);
    engine::Event<> deserializeCallback;  // after each reading

    int instId = 0;
    const Instance* instData;  // its row; an empty one, of no kind, for an unknown id

    bool active() const { return m_active; }  // open for the player
    void SetActive(bool active) { Set(m_active, active); }
    bool isNew() const { return m_isNew; }  // opened, and not seen yet
    void SetIsNew(bool isNew) { Set(m_isNew, isNew); }
    bool needUpdate = false;  // the world map doesn't show this yet

    int posX = 0, posY = 0;  // on the world map, in pixels
    int dayCnt = 0;          // battles today
    int totalCnt = 0, tryCnt = 0;
    int stamp = 0;
    bool HasAllStamps() const { return stamp == 3; }

    // ---- Times

    DateTime openDate, closedDate, lastPlay;
    DateTime startDate, endDate;  // the time in which it can be played, if it has such a limit
    bool hasTimeLimit = false;
    bool isDateValid() const;
    TimeSpan remainedTime() const;  // until it closes, below zero after that
    bool isExpired() const;
    TimeSpan remainedCoolTime() const;  // until it can open again
    bool isOnCoolTime() const;
    // The end of its cool time sets a save flag, of which the server is still to be told.
    bool NeedToUpdateCoolTimeFlag() const;
    std::string remainedTimeString() const { return Util::GetRemainingTime(remainedTime(), 2); }
    std::string remainEndDateString() const;

    // ---- What can be done with it

    bool IsCleared() const;  // for today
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
