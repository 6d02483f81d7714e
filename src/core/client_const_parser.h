// The constants that the game server sends after login, into ClientConst.
#pragma once

#include "core/json.h"

namespace ClientConstParser {

// Handles the reply of "/bancontents/getContentsList": asks for the constants once it has come.
void GetConstData(const JsonObject& reply);
// Whatever the reply leaves out stays as it is.
void Deserialize(const JsonObject& reply);

}  // namespace ClientConstParser
