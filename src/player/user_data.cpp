#include "player/user_data.h"

#include "engine/log.h"

const UserData* UserData::Of(std::uint64_t) { return NOT_BUILT("player data"); }
