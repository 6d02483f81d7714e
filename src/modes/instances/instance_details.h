// The description of an instance, in a panel of the world map and in the hall of instances: "Title" and the
// parts of "Scroll View/Table". The record is the player's, if there is one.
#pragma once

#include "core/texts/localized_text.h"

namespace engine {
class Object;
}
class UserInstance;
struct Instance;

namespace InstanceDetails {

// The condition tells what the player has to do first, or else the rank that is needed.
void Show(const engine::Object& list, const Instance& row, const UserInstance* record,
          const LocalizedText& condition = {});
// Fills "AutoClear" with the stamps, and "AutoClearState" with whether the instance can be cleared at once.
void ShowStamps(const engine::Object& panel, const Instance& row, const UserInstance* record);
void ResetScroll(const engine::Object* list);

}  // namespace InstanceDetails
