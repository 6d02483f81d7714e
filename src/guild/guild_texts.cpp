/*
 * Finds the text keys for a guild's jobs, permissions and boards, and switches the badge of a job.
 * Permissions and boards are places in a table, so the order of the names has to follow their
 * numbers.
 */
#include "guild/guild_texts.h"

#include "engine/objects/object.h"

using EnumData::GuildJopType;

std::string_view Util::GetGuildJobDesc(GuildJopType job) {
    switch (job) {
        case GuildJopType::Independent:
            return "무소속";
        case GuildJopType::Commander:
            return "사령관";
        case GuildJopType::Adviser:
            return "참모";
        case GuildJopType::General:
            return "장군";
        case GuildJopType::Admiral:
            return "교위";
        case GuildJopType::Applicant:
            return "대기자";
        default:
            return "";
    }
}

std::string_view Util::GetGuildPermissionDesc(EnumData::GuildPermission permission) {
    // Names by the number of the permission.
    static constexpr std::string_view names[] = {"가입 처리",        "추방",      "문장 변경", "공지 수정",
                                                 "가입 조건",        "연합 탈퇴", "연합 해산", "수여",
                                                 "공방전 참가 신청", "",          "",          "연합명 변경",
                                                 "각성 사신 예약"};
    // A negative number becomes a huge one here, so the single comparison below rejects both ends.
    // The empty names at 9 and 10 keep 11 and 12 in their places.
    const auto place = static_cast<std::size_t>(ToInt(permission));
    return place < std::size(names) ? names[place] : "";
}

std::string_view Util::GetGuildBoardTypeLocalString(int boardType) {
    static constexpr std::string_view names[] = {"전체 보기", "잡담", "정보", "연합전"};
    // The bound is the size of the table above; both have to change together.
    if (boardType < 0 || boardType >= 4) throw std::invalid_argument("type");
    return names[boardType];
}

// Child i stands for the job with the number of Commander plus i, so the order of the children
// matters. A job outside that range hides them all, and without a parent nothing happens.
void Util::SetGuildJobLabelObj(engine::Object* parent, GuildJopType job) {
    for (int i = 0; parent && i < parent->childCount(); ++i)
        parent->Child(i)->SetActive(ToInt(job) == ToInt(GuildJopType::Commander) + i);
}
