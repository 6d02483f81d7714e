// The days on which the player has checked in. Screens go by UserDailyCounts.
#pragma once

#include "player/records.h"

struct UserAttend {
    std::uint64_t srl = 0;
    std::string yyyymm = "000000";
    int seq = 1;  // the day's number within the month
    DateTime regdate;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("yyyymm", yyyymm);
        json.Read("seq", seq);
        json.Read("reg_date", regdate);
    }
};

class UserAttends : public Records<UserAttend> {
public:
    UserAttends() : Records("attends") {}

    DateTime lastRegDate() const;  // the last attendance; the last day of 1900 when none is later
    int lastSeq() const;           // the greatest seq; 0 without any attendance
    const Pointer& GetUserAttend(int seq) const { return First(&UserAttend::seq, seq); }
};
