// What is told of an instance, in a panel of the world map and in the hall of instances: "Title" and the
// parts of "Scroll View/Table". The record is the player's, if there is one.
#pragma once

namespace engine {
class Object;
}
class UserInstance;
struct Instance;

namespace InstanceDetails {

void Show(const engine::Object& list, const Instance& row, const UserInstance* record);
// "AutoClear" with the stamps, and "AutoClearState", which tells whether it can be cleared at once.
void ShowStamps(const engine::Object& panel, const Instance& row, const UserInstance* record);
void ResetScroll(const engine::Object* list);

}  // namespace InstanceDetails
