// The pages of the hall of instances: one for each state, for each category of special instances, with its
// days, and for those that are open for a limited time. A place in the hall is a LastInstanceInfo; that of
// special instances without a category is the list of categories.
#pragma once

#include "core/battle/battle_info.h"
#include "core/texts/localized_text.h"

struct Instance;
struct SpecialInstance;

struct InstancePage {
    LocalizedText title, levels;
    std::string picture;  // the picture's name in the hall
    std::vector<const Instance*> instances;
    std::string_view previous, next;  // names of the neighbouring pages; empty where there is one page only
};

namespace InstancePages {

// SpecialInstances ids.
inline constexpr int weekdays = 4790001, silverMines = 4790002, training = 4790003;

InstancePage Get(const LastInstanceInfo& place);
// The page that a tab opens with: a conquered state with something left to do, the list of categories, or
// today.
LastInstanceInfo First(EnumData::EventType mode);
LastInstanceInfo Category(int categoryId);
void Turn(LastInstanceInfo& place, int step);  // the last page is followed by the first

// The instance that is selected when a page opens: on a day of the week the one played on that day before,
// else the best.
const Instance* Choose(const LastInstanceInfo& place, const std::vector<const Instance*>& seen);
void Remember(const LastInstanceInfo& place);
bool IsThere(const LastInstanceInfo& place);  // false once the instance has expired
bool IsCleared(DayOfWeek day);                // whether the instances that only that day offers were cleared

// The line below a category's name: how often it can be entered today, or from which rank on.
LocalizedText EntranceText(const SpecialInstance& category);
LocalizedText TimeText(const SpecialInstance& category);  // the time until the next day begins

// The category's instances that are open today.
std::vector<const Instance*> OpenToday(int categoryId);

}  // namespace InstancePages
