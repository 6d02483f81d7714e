// What a player is and has: name, level, goods, counters. Of other players as far as they show it.
#pragma once

#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "core/enums/world.h"
#include "core/json.h"
#include "engine/objects/callback.h"

class UserInfo {
public:
    static constexpr std::uint64_t initializeUid = 512;  // until it is read

    explicit UserInfo(std::uint64_t uid = initializeUid) : uid(uid) {}
    // Takes over "user" and "auth" of a reply's "myData".
    void Deserialize(const JsonObject& myData);
    bool deserialized = false;  // once it has been read
    engine::Event<> deserializeCallback;

    std::uint64_t uid;
    std::string authid = "512";  // the account
    std::string nationName;      // by which others know the player; empty until the player has chosen
    std::string nation;          // code of the country
    int kingUnit = 0;            // Units id of the lord
    int FaceUnitID = 0;          // … of the hero who shows the player's face; 0: the lord
    int SkinItemID = 0;
    int VisibleFaceUnitID() const { return FaceUnitID != 0 ? FaceUnitID : kingUnit; }
    bool IsKing(int unitId) const { return unitId == kingUnit; }
    bool isFirstName() const { return nationName.empty(); }
    std::uint64_t RepresentGroup = 0;  // the unit group that others see
    int FollowCnt = 0;

    // ---- Levels

    int exp() const { return m_exp; }
    void SetExp(int exp);  // the level follows without the notices of a level-up
    int level() const { return m_level; }
    void SetLevel(int level);
    bool isMaxLevel() const { return m_level > 254; }
    int baseExpSum() const;  // with which the level began
    int needExp() const;     // from there to the next
    int expOnCurrentLevToShow() const { return isMaxLevel() ? needExp() : m_exp - baseExpSum(); }

    int vipPoint = 0;
    int vipLevel() const { return m_vipLevel; }
    void SetVipLevel(int level);
    std::string vipGaugeText() const;
    float vipGaugeFillAmount() const;

    // ---- Goods

    int gold = 0, chargedGold = 0, freeGold = 0, chargedSilver = -1, freeSilver = -1;
    int exploit = 0, trace = 0, activityPoint = 0;
    // Missions count how these change. They are -1 until they are read.
    int silver() const { return m_silver; }
    int food() const { return m_food; }
    int stamp() const { return m_stamp; }
    int fame() const { return m_fame; }
    void SetSilver(int amount) { SetGoods(m_silver, amount, EnumData::GoodsType::Silver); }
    void SetFood(int amount) { SetGoods(m_food, amount, EnumData::GoodsType::Food); }
    void SetStamp(int amount) { SetGoods(m_stamp, amount, EnumData::GoodsType::Stamp); }
    void SetFame(int amount) { SetGoods(m_fame, amount, EnumData::GoodsType::Fame); }

    // Both throw for the kinds that nothing costs, or that nobody looks up.
    int GetOwnedGoods(EnumData::GoodsType type) const;
    bool CanUseGoods(EnumData::GoodsType type, int amount) const;

    int maxFoodLev = 1, maxSilverLev = 1;  // of all stores together
    void UpgradeGoodsMax(EnumData::TownBuildingType type);

    // ---- Battles

    int scenarioPlayCnt = 0, multiPlayCnt = 0, multiPlayWin = 0, multiPlayLose = 0;
    int multiPlayDailyCnt() const;
    int shamPoint = 0, shamWin = 0, shamLose = 0, shamReward = 0;
    float shamWinningRate() const;  // in percent

    // Tickets for the annihilation war come back one by one with time.
    int annihilationTicket();
    TimeSpan time2nextTicketCharge();         // below zero when it is overdue
    std::uint64_t anniTicketChargedTime = 0;  // from when the next one counts, in Unix milliseconds
    int annihilationPrevRank = 0;             // in the season before; 0: none

    // ---- Attendance: dates are digits, "yyyyMMdd"

    EnumData::AttendType attendType = EnumData::AttendType::NormalAttend;
    int attendSeq = 0;
    std::string lastAttendDate = "00000000";
    int eventAttendId = 0, eventAttendSeq = 0;
    std::string eventAttendDate = "00000000";
    int consecutiveAttendSeq = 0;
    std::string consecutiveAttendDate = "19000101";
    EnumData::SpecialAttendType specialAttendType = EnumData::SpecialAttendType::None;
    int specialAttendSeq = 0;
    DateTime lastAttendDateAdd1Day() const;
    DateTime eventAttendDateAdd1Day() const;

    // ---- Dates

    DateTime regDate = DateTime::Now(), updDate = regDate, LastPlayed;
    DateTime protectedLimitTime = regDate;  // nobody attacks the player until then
    DateTime lordEffectBegin;
    EnumData::UserStatus userStatus = EnumData::UserStatus::NormalUser;
    DateTime returnDate = DateTime::MaxValue;  // after a long absence

private:
    void SetGoods(int& goods, int amount, EnumData::GoodsType type);
    bool IsMine() const;

    int m_exp = 0, m_level = 1, m_vipLevel = 0;
    int m_silver = -1, m_food = -1, m_stamp = -1, m_fame = -1;
    int m_multiPlayDailyCnt = 0;
    DateTime m_multiPlayUpdateDate = regDate;  // until when the daily count stands
    int m_annihilationTicket = 0;
};
