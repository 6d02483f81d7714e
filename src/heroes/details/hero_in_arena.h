// The hero popup for somebody who fights or fought in the arena, where all heroes have the level of the stage
// and treasures count as fully grown.
#pragma once

struct ArenaUnitEntry;

void ShowHeroInArena(const ArenaUnitEntry& fighter, int unitLevel, int skinItemId = 0);
