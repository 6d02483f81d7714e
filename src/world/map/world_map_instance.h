// Instances on the world map: where each finds room, and how a tap leads into its battle.
#pragma once

namespace engine {
class Object;
}
class UserInstance;

namespace WorldMapInstance {

// Gives it a place: its own, a town's, or a free one beside a town or in a state. The server hears of a place
// that was found here, and of those of new instances. False when there is none.
bool TrySetPosition(UserInstance& instance);

// Its object, or none while it isn't seen.
engine::Object* Find(int instanceId);
// What a tap on it does: the map moves there and tells of it.
void Select(int instanceId);
// Opens it and shows its object, and closes it.
void Allocate(UserInstance& instance, bool isNewInst);
void Deallocate(UserInstance& instance);
void Remove(int instanceId);  // only the marker: its record may be gone
// Goes to its story scene, or to the deck for its battle: from the world map, and from the instances' own
// screen.
void EnterInstance(UserInstance& instance);
void EnterRenewalInstance(UserInstance& instance);

}  // namespace WorldMapInstance
