// Names and icons of the guild war's objects. Names are keys, for labels to translate.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/enums/guild_war.h"
#include "engine/math.h"

struct GuildWarPassive;
struct GuildWarPassiveAttribute;
struct GuildWarPassiveList;

namespace GuildWar {

struct GoodsLook {
    std::string_view name;
    std::string_view sprite;  // empty for goods without a sprite
    std::string_view icon;    // in the atlas "Item1"
};
GoodsLook LookOf(GuildWarGoods goods);

struct StatusLook {
    std::string_view name;
    engine::Color color;
};
StatusLook LookOf(EGuildWarTownUIStatus status);
StatusLook LookOf(EGuildWarAttendStatus status);

std::string_view GetCorpsJobName(GuildWarCorpsJobType type);
std::string_view GetTownSpriteName(int sizeGrade);
std::string_view GetTownSizeString(int sizeGrade);

// The name or description in the player's language, with the value at its place.
std::string GetPassiveAttributeName(const GuildWarPassiveAttribute& attribute, int passiveValue);
std::string GetPassiveAttributeDescription(const GuildWarPassiveAttribute& attribute, int passiveValue);
std::string GetShortTimeSpanText(std::int64_t milliseconds);  // only the largest unit of the time

// All passives of one kind on a corps or building. Either they add up, or the strongest counts.
struct UIGuildWarPassiveData {
    struct Part {
        const GuildWarPassiveList* p_passiveList;
        int end_date;
        bool enabled;
    };
    const GuildWarPassive* p_passive = nullptr;
    const GuildWarPassiveAttribute* p_passiveAttribute = nullptr;
    int passiveValue = 0;
    std::vector<Part> parts;
};
class PassiveSummary {
public:
    // The passives that are active, the most important kind first.
    static std::vector<UIGuildWarPassiveData> Of(const auto& passives, int now) {
        PassiveSummary summary;
        for (const auto& passive : passives)
            if (passive.end_date() < 1 || passive.end_date() >= now)
                summary.Add(passive.rows, passive.end_date());
        return summary.Sorted();
    }
    // The passives that a job always has, by GuildWarPassiveLists ids.
    static std::vector<UIGuildWarPassiveData> OfAlways(std::span<const int> passiveListIds);

private:
    void Add(const struct PassiveRows& rows, int end_date);
    std::vector<UIGuildWarPassiveData> Sorted();
    std::vector<UIGuildWarPassiveData> m_kinds;
};

}  // namespace GuildWar
