#include "player/my_user_data.h"

#include "engine/log.h"

MyUserData& MyUserData::instance() {
    static MyUserData data;
    return data;
}
bool MyUserData::hasInstance() { return true; }

std::uint64_t MyUserData::uid() const { return NOT_BUILT("the player's account"); }
void MyUserData::Deserialize(JsonObject) { NOT_BUILT("the player's data"); }
