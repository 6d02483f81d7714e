#pragma once

#include "core/int_vector2.h"

class UserTown;

namespace Util {

// How many rows and columns of its battle map the town's castle covers at its level; 0 without a castle
// there.
IntVector2 GetCastleSize(const UserTown& town);

}  // namespace Util
