// The constants that the game server sends after login, into ClientConst.
#pragma once

#include "core/json.h"

namespace ClientConstParser {

// Takes the reply of "/option/getConstData". Whatever it leaves out stays as it is.
void Deserialize(const JsonObject& reply);

}  // namespace ClientConstParser
