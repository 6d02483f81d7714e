// Another lord for the nation, or another mayor for the acting town.
#pragma once

#include "engine/log.h"

namespace PanelChangeKing {

inline void ShowChangeMayor() { NOT_BUILT("choosing another mayor"); }

}  // namespace PanelChangeKing
