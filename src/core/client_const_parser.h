// The constants that the game server sends after login, into ClientConst.
#pragma once

#include "core/json.h"

namespace ClientConstParser {

// Takes the reply of "/option/getConstData". Constants that the reply leaves out stay as they are.
void Deserialize(const JsonObject& reply);

}  // namespace ClientConstParser
