/*
 * Supplies the texts, sprites and colours with which the war's goods, towns and corps are shown,
 * and gathers passives for display. The plain lookups return views of string literals, which stay
 * valid for the whole run. Passive texts and time spans are built as new strings, already
 * translated and with the number filled in. PassiveSummary groups passives by attribute: Add takes
 * them one at a time, and Sorted hands over the result.
 */
#include "guildwar/entities/names.h"

#include "core/rounding.h"
#include "core/texts/format.h"
#include "core/texts/localization.h"
#include "data/tables/guild_war.h"
#include "guildwar/entities/effects.h"

namespace GuildWar {

namespace {

// As bytes the yellow is 255, 235, 4: 0.92156863 x 255 = 235 and 0.015686275 x 255 = 4.
constexpr engine::Color white{1, 1, 1, 1}, red{1, 0, 0, 1}, green{0, 1, 0, 1},
    yellow{1, 0.92156863f, 0.015686275f, 1};

// Turns a stored rate into the number shown, rounded down: 1550 as TenThousandRate and 155 as
// TenRate both become 15. Other types show the value as it is.
int ShownValue(const GuildWarPassiveAttribute& attribute, int value) {
    const auto type = static_cast<GuildWarValueDisplayType>(attribute.valueDisplayType);
    if (type == GuildWarValueDisplayType::TenThousandRate) return FloorToInt(static_cast<float>(value) / 100);
    if (type == GuildWarValueDisplayType::TenRate) return FloorToInt(static_cast<float>(value) / 10);
    return value;
}

}  // namespace

GoodsLook LookOf(GuildWarGoods goods) {
    using enum GuildWarGoods;
    switch (goods) {
        case Food:
            return {"군량", "topinfo_icon_guildfood", "item_icon_food"};
        case Sword:
            return {"검", "GuildWarGoods_Sword", "item_n_sword1"};
        case Spear:
            return {"창", "GuildWarGoods_Spear", "item_n_spear04"};
        case Bow:
            return {"활", "GuildWarGoods_Arrow", "item_n_bow1"};
        case Horse:
            return {"말", "GuildWarGoods_Horse", "item_n_horse1"};
        case MilitaryCommand:
            return {"편성 허가서", "topinfo_icon_mail", ""};
        case FamiliarPoint:
            return {"숙련도", "", "item_dex"};
        case GuildFood:
            return {"연합군자금", "", "item_icon_food"};
        case TechPoint:
            return {"연구점수", "", "item_s_book1"};
        default:
            return {};
    }
}

StatusLook LookOf(EGuildWarTownUIStatus status) {
    if (status == EGuildWarTownUIStatus::None) return {"점령중", white};
    if (status == EGuildWarTownUIStatus::Attend) return {"선전포고", yellow};
    // Battle and every remaining status share red; only the word differs.
    return {status == EGuildWarTownUIStatus::Battle ? "전투중" : "실패", red};
}
StatusLook LookOf(EGuildWarAttendStatus status) {
    if (status == EGuildWarAttendStatus::Attend) return {"진행중", yellow};
    if (status == EGuildWarAttendStatus::Complete) return {"확정", green};
    return {"실패", red};
}

std::string_view GetCorpsJobName(GuildWarCorpsJobType type) {
    constexpr std::string_view names[] = {"", "방어대", "돌격대", "기마대", "사격대", "공성 병기"};
    // A negative type turns into a huge index here, so the one comparison below covers both ends.
    const auto index = static_cast<std::size_t>(ToInt(type));
    return index < std::size(names) ? names[index] : "";
}
std::string_view GetTownSpriteName(int sizeGrade) {
    constexpr std::string_view names[] = {"GuildWarTownD", "GuildWarTownC", "GuildWarTownB", "GuildWarTownA",
                                          "GuildWarTownS"};
    // Grades count from 1: grade 3 takes names[2], and a grade outside 1 to 5, such as 0 or 6,
    // gets the sprite of grade 1.
    return sizeGrade >= 1 && sizeGrade <= 5 ? names[sizeGrade - 1] : names[0];
}
std::string_view GetTownSizeString(int sizeGrade) {
    constexpr std::string_view names[] = {"초소형", "소형", "중형", "대형", "초대형"};
    return sizeGrade >= 1 && sizeGrade <= 5 ? names[sizeGrade - 1] : names[0];
}

std::string GetPassiveAttributeName(const GuildWarPassiveAttribute& attribute, int passiveValue) {
    return Format(Localization::Get(attribute.passiveName), ShownValue(attribute, passiveValue));
}
std::string GetPassiveAttributeDescription(const GuildWarPassiveAttribute& attribute, int passiveValue) {
    return Format(Localization::Get(attribute.desc), ShownValue(attribute, passiveValue));
}
std::string GetShortTimeSpanText(std::int64_t milliseconds) {
    const std::int64_t seconds = milliseconds / 1000;
    // Runs from the largest unit down and stops at the first that fits: 7,500 seconds are less
    // than a day but give 2 hours, and the remaining 300 seconds are dropped.
    for (const auto& [unit, text] : {std::pair(86400, "{0}일"), {3600, "{0}시간"}, {60, "{0}분"}})
        if (seconds >= unit) return Format(Localization::Get(text), seconds / unit);
    return Format(Localization::Get("{0}초"), seconds);
}

void PassiveSummary::Add(const PassiveRows& rows, int end_date) {
    if (!rows.p_passive) return;
    auto kind =
        std::ranges::find(m_kinds, rows.p_passiveAttribute, &UIGuildWarPassiveData::p_passiveAttribute);
    if (kind == m_kinds.end()) kind = m_kinds.insert(kind, {rows.p_passive, rows.p_passiveAttribute, 0, {}});
    const int value = rows.p_passiveList->passiveValue;
    const bool addsUp = rows.p_passiveAttribute->accumulate == 1;
    // The first part counts whatever its value, even below 0. Values of 5, 8 and 3 give 16 when
    // they add up; otherwise 8 displaces 5, 3 is listed as disabled, and the result is 8. An equal
    // value doesn't displace the earlier one.
    const bool counts = addsUp || kind->parts.empty() || value > kind->passiveValue;
    if (!addsUp && counts)
        for (auto& part : kind->parts) part.enabled = false;
    if (counts) kind->passiveValue = addsUp ? kind->passiveValue + value : value;
    kind->parts.push_back({rows.p_passiveList, end_date, counts});
}

std::vector<UIGuildWarPassiveData> PassiveSummary::OfAlways(std::span<const int> passiveListIds) {
    PassiveSummary summary;
    for (const int id : passiveListIds) {
        PassiveRows rows;
        rows.Find(id);
        // The 0 means without end, just as Of keeps passives whose end_date is below 1.
        summary.Add(rows, 0);
    }
    return summary.Sorted();
}

std::vector<UIGuildWarPassiveData> PassiveSummary::Sorted() {
    // A higher orderNumber comes first, and the stable sort leaves equal ones in the order they
    // were added.
    std::ranges::stable_sort(m_kinds, std::greater(), [](const UIGuildWarPassiveData& kind) {
        return kind.p_passiveAttribute->orderNumber;
    });
    // Moves the kinds out, so the summary is spent after this call.
    return std::move(m_kinds);
}

}  // namespace GuildWar
