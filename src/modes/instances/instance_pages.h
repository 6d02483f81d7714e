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
    std::string picture;  // its name in the hall
    std::vector<const Instance*> instances;
    std::string_view previous, next;  // names; empty where there is one page only
};

namespace InstancePages {

InstancePage Get(const LastInstanceInfo& place);
// Where the player begins: in a conquered state that still has something to do, in the list, or today.
LastInstanceInfo First(EnumData::EventType mode);
LastInstanceInfo Category(int categoryId);
void Turn(LastInstanceInfo& place, int step);  // round and round

// Which of these the player sees first. On each day of the week it is what he has played on that day before.
const Instance* Choose(const LastInstanceInfo& place, const std::vector<const Instance*>& seen);
void Remember(const LastInstanceInfo& place);
bool IsThere(const LastInstanceInfo& place);  // its instance hasn't expired
bool IsCleared(DayOfWeek day);                // what only that day offers

// What a category tells of today.
LocalizedText EntranceText(const SpecialInstance& category);
LocalizedText TimeText(const SpecialInstance& category);  // until the next day begins

// Those of its kind that are open today.
std::vector<const Instance*> OpenToday(int categoryId);

}  // namespace InstancePages
