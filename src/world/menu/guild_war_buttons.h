// The ways from the menu to the guild war: both ask the server for the camps first.
#pragma once

#include "engine/objects/routine.h"

namespace WorldMapMenu {

// War can be declared only when all five camps have heroes; otherwise the player is led to the preparation.
engine::Routine DeclareGuildWar();
engine::Routine PrepareGuildWar();

}  // namespace WorldMapMenu
