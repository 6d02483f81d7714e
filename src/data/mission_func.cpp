/*
 * Builds the sentence that tells the player what a battle mission demands. GetMissionString reads
 * the mission's row, looks up the names of its units, and picks a format by the mission's type;
 * Within chooses between the wording with a turn limit and the one without. Unknown missions and
 * types give an empty text.
 */
#include "data/mission_func.h"

#include "data/item_kinds.h"
#include "data/tables/jobs.h"
#include "data/tables/missions.h"
#include "data/tables/texts.h"
#include "data/tables/units.h"

static std::string UnitName(int unitId) {
    const Unit* const unit = Rows<Unit>()[unitId];
    return unit ? std::string(unit->name) : "";
}
static std::string ForceName(int forceType) {
    constexpr int firstForce = 9009000;
    // The names of the forces stand in a row of consecutive text ids, so force 2 is text 9009002.
    const StringDefine* const force = Rows<StringDefine>()[firstForce + forceType];
    return force ? std::string(force->txt) : "";
}

// One of two formats: the second one begins with the turns within which it has to happen.
template <class... Values>
static LocalizedText Within(int turns, std::string_view always, std::string_view inTime,
                            const Values&... values) {
    // The turns take placeholder {0}, so each value moves up by one: what is {0} in the first
    // format must be {1} in the second. A limit of 0 or less means none.
    return turns >= 1 ? LocalizedText(inTime, turns, values...) : LocalizedText(always, values...);
}

LocalizedText MissionFunc::GetMissionString(int missionId) {
    using enum EnumData::BattleMissionType;
    const Mission* const row = Rows<Mission>()[missionId];
    if (!row) return {};
    const int turns = row->limitTurn, count = row->count;
    const std::string first = UnitName(row->unitId01), second = UnitName(row->unitId02),
                      third = UnitName(row->unitId03);
    // The highest unit id that is set decides the number of names, so units have to fill the
    // columns from the first one on.
    const int names = row->unitId03 > 0 ? 3 : row->unitId02 > 0 ? 2 : 1;
    switch (EnumData::BattleMissionType{row->mission}) {
        case Win:
            return turns >= 1 ? LocalizedText("{0}턴 이내 전투 승리", turns) : LocalizedText("전투 승리");
        case EntryCount:
            // The limit of turns has no part in this text, nor in those of the other types that
            // don't pass turns on.
            return {"출진 장수 {0}인 이하", count};
        case DuelCount:
            return Within(turns, "일기토 {0}회 이상 진행", "{0}턴 이내 일기토 {1}회 이상 진행", count);
        case Duel:
            return Within(turns, "{0}VS{1} 일기토 진행", "{0}턴 이내 {1}VS{2} 일기토 진행", first, second);
        case Meet:
            return Within(turns, "{0}, {1}의 대화", "{0}턴 이내 {1}, {2}의 대화", first, second);
        case Kill:
            if (names == 1) return Within(turns, "{0} 퇴각", "{0}턴 이내 {1} 퇴각", first);
            if (names == 2) return Within(turns, "{0},{1} 퇴각", "{0}턴 이내 {1},{2} 퇴각", first, second);
            return Within(turns, "{0},{1},{2} 퇴각", "{0}턴 이내 {1},{2},{3} 퇴각", first, second, third);
        case KillTarget:
            // The order of the units matters here: the first one has to defeat the second.
            return Within(turns, "{0}이(가) {1} 처치", "{0}턴 이내 {1}이(가) {2} 처치", first, second);
        case KillCount:
            return Within(turns, "{0} {1}부대 이상 퇴각", "{0}턴 이내 {1} {2}부대 이상 퇴각",
                          ForceName(row->forceType), count);
        case KillAll:
            return {"{0} 전원 퇴각", ForceName(row->forceType)};
        case Survive:
            if (names == 1) return {"{0} 생존", first};
            if (names == 2) return {"{0},{1} 생존", first, second};
            return {"{0},{1},{2} 생존", first, second, third};
        case SurviveAll:
            return {"{0} 전원 생존", ForceName(row->forceType)};
        case SurviveCount:
            // The count limits losses, not survivors: the text demands that fewer than this many
            // units retreat, so with 3 at most two may.
            return {"{0} {1}부대 미만 퇴각", ForceName(row->forceType), count};
        case NoPocket:
            return "주머니 미착용";
        case NoConsumables:
            return "소모품 미사용";
        case NoTreasure:
            return "전략보물 미착용";
        case LessCost:
            return {"{0} COST 미만으로 편성", count};
        case ExcludeJob: {
            const JobType* const job = Rows<JobType>()[row->jobType];
            // A class that isn't in the data gives an empty text rather than a sentence with a
            // gap.
            return job ? LocalizedText("{0} 미편성", job->name) : LocalizedText();
        }
        case NoTreasureItemType:
            // The column holds a kind of item as a number; kinds without a name leave the
            // placeholder empty.
            return {"{0} 미착용", Util::GetItemTypeDesc(EnumData::ItemType{row->treasureType})};
        default:
            return {};
    }
}
