// Shows the hero popup for a fighter of the arena, where all heroes have the stage's level and treasures
// count as fully grown.
#pragma once

struct ArenaUnitEntry;

void ShowHeroInArena(const ArenaUnitEntry& fighter, int unitLevel, int skinItemId = 0);
