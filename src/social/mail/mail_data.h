// A letter, as it lies in the player's mail: from another player, from the game, or with something in it.
#pragma once

#include "core/enum.h"
#include "core/json.h"
#include "player/goods/reward_info.h"

struct MailData {
    CLASS_ENUM(MailType, Normal, GM, UPDATE_USER_NOTI, EventCommand, Refund, Guild, CustomEvent, Kiv)

    int srl = 0, mailId = 0;  // mailId: Mails id of letters that the game writes
    std::uint64_t senderId = 0, receiverId = 0;
    std::string receiverName, title, message;
    MailType type = MailType::Normal;
    bool didRead = false, didGotItem = false;
    std::vector<RewardInfo> rewards;
    DateTime time,
        // both by the server's clock; without an expireTime a letter stays for a week
        expireTime = DateTime::MinValue;

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;  // as the server expects a new letter

    bool isFromPlayer() const { return type == MailType::Normal || type == MailType::Guild; }
    bool isDone() const { return rewards.empty() ? didRead : didGotItem; }
    std::string sendTime() const;  // by the device's clock
    TimeSpan leftTime() const;
    bool isExpired() const { return leftTime().totalSeconds() < 0; }

    // Texts as players read them: those of the game are translated, those of players aren't.
    std::string shownTitle() const;
    std::string shownMessage() const;
};

// Sorts letters with waiting rewards first, then the newest.
bool ComesBefore(const MailData& one, const MailData& other);
