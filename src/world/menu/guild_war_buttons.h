// What the menu asks of the server before it leads to the guild war.
#pragma once

#include "engine/objects/routine.h"

namespace WorldMapMenu {

// Only nations whose five camps have heroes can declare war; others are led to the preparation.
engine::Routine DeclareGuildWar();
engine::Routine PrepareGuildWar();

}  // namespace WorldMapMenu
