// Instances on the world map: where each marker finds room, and how a tap leads into the battle.
#pragma once

namespace engine {
class Object;
}
class UserInstance;

namespace WorldMapInstance {

// Gives the instance a place: its own, a town's, or a free one beside a town or in a state. The server is
// told of places found here, and of the places of new instances. False when there is no room.
bool TrySetPosition(UserInstance& instance);

// The instance's marker; null while it isn't on the map.
engine::Object* Find(int instanceId);
// Moves the map to the instance and opens the panel about it, as a tap on its marker does.
void Select(int instanceId);
// Allocate opens the instance and shows its marker, Deallocate closes the instance.
void Allocate(UserInstance& instance, bool isNewInst);
void Deallocate(UserInstance& instance);
// Puts instances into the places of their towns. Until the server has told which are open, those that may open
// hide their towns already.
void CoverTowns(bool isTold);
void Remove(int instanceId);  // removes only the marker: the instance's record may be gone
// Goes to the instance's story scene, or to the deck for its battle: from the world map, and from the
// instances' own screen.
void EnterInstance(UserInstance& instance);
void EnterRenewalInstance(UserInstance& instance);

}  // namespace WorldMapInstance
