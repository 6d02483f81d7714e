// A player's name, level, goods and counters. For other players only the public part is known.
#pragma once

#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "core/enums/world.h"
#include "core/json.h"
#include "engine/objects/callback.h"

class UserInfo {
public:
    static constexpr std::uint64_t initializeUid = 512;  // the uid before the first reply

    explicit UserInfo(std::uint64_t uid = initializeUid) : uid(uid) {}
    // Takes over "user" and "auth" of a reply's "myData".
    void Deserialize(const JsonObject& myData);
    bool deserialized = false;  // true after the first reply
    engine::Event<> deserializeCallback;

    std::uint64_t uid;
    std::string authid = "512";  // the id of the account
    std::string nationName;      // the name that others see; empty until the player has chosen one
    std::string nation;          // the country code
    int kingUnit = 0;            // Units id of the lord
    int FaceUnitID = 0;          // Units id of the hero whose face others see; 0: the lord
    int SkinItemID = 0;
    int VisibleFaceUnitID() const { return FaceUnitID != 0 ? FaceUnitID : kingUnit; }
    bool IsKing(int unitId) const { return unitId == kingUnit; }
    bool isFirstName() const { return nationName.empty(); }
    std::uint64_t RepresentGroup = 0;  // srl of the unit group that others see
    int FollowCnt = 0;

    // ---- Levels

    int exp() const { return m_exp; }
    void SetExp(int exp);  // also updates the level, without the notices of a level-up
    int level() const { return m_level; }
    void SetLevel(int level);
    bool isMaxLevel() const { return m_level > 254; }
    int baseExpSum() const;  // the experience at which the level began
    int needExp() const;     // the experience from this level to the next
    int expOnCurrentLevToShow() const { return isMaxLevel() ? needExp() : m_exp - baseExpSum(); }

    int vipPoint = 0;
    int vipLevel() const { return m_vipLevel; }
    void SetVipLevel(int level);
    std::string vipGaugeText() const;
    float vipGaugeFillAmount() const;

    // ---- Goods

    int gold = 0, chargedGold = 0, freeGold = 0, chargedSilver = -1, freeSilver = -1;
    int exploit = 0, trace = 0, activityPoint = 0;
    // Changes of these goods count towards missions. The amounts are -1 before the first reply.
    int silver() const { return m_silver; }
    int food() const { return m_food; }
    int stamp() const { return m_stamp; }
    int fame() const { return m_fame; }
    void SetSilver(int amount) { SetGoods(m_silver, amount, EnumData::GoodsType::Silver); }
    void SetFood(int amount) { SetGoods(m_food, amount, EnumData::GoodsType::Food); }
    void SetStamp(int amount) { SetGoods(m_stamp, amount, EnumData::GoodsType::Stamp); }
    void SetFame(int amount) { SetGoods(m_fame, amount, EnumData::GoodsType::Fame); }

    // Both throw for kinds of goods that they don't support.
    int GetOwnedGoods(EnumData::GoodsType type) const;
    bool CanUseGoods(EnumData::GoodsType type, int amount) const;

    int maxFoodLev = 1, maxSilverLev = 1;  // the levels of the nation's stores
    void UpgradeGoodsMax(EnumData::TownBuildingType type);

    // ---- Battles

    int scenarioPlayCnt = 0, multiPlayCnt = 0, multiPlayWin = 0, multiPlayLose = 0;
    int multiPlayDailyCnt() const;
    int shamPoint = 0, shamWin = 0, shamLose = 0, shamReward = 0;
    float shamWinningRate() const;  // in percent

    // The tickets for the annihilation war, which come back one by one with time.
    int annihilationTicket();
    TimeSpan time2nextTicketCharge();         // below zero when the next ticket is overdue
    std::uint64_t anniTicketChargedTime = 0;  // when the wait for the next ticket began, in Unix milliseconds
    int annihilationPrevRank = 0;             // the rank in the previous season; 0: none

    // ---- Attendance. Dates are texts in the form "yyyyMMdd"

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
    DateTime protectedLimitTime = regDate;  // nobody can attack the player until then
    DateTime lordEffectBegin;
    EnumData::UserStatus userStatus = EnumData::UserStatus::NormalUser;
    DateTime returnDate = DateTime::MaxValue;  // when the player came back after a long absence

private:
    void SetGoods(int& goods, int amount, EnumData::GoodsType type);
    bool IsMine() const;

    int m_exp = 0, m_level = 1, m_vipLevel = 0;
    int m_silver = -1, m_food = -1, m_stamp = -1, m_fame = -1;
    int m_multiPlayDailyCnt = 0;
    DateTime m_multiPlayUpdateDate = regDate;  // m_multiPlayDailyCnt counts until then
    int m_annihilationTicket = 0;
};
