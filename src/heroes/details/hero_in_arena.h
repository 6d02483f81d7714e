// Shows the hero popup for a fighter of the arena, where all heroes have the stage's level and treasures
// count as fully grown.
#pragma once

#include "ui/depth_manager.h"

struct ArenaUnitEntry;
class UserUnit;

void ShowHeroInArena(const ArenaUnitEntry& fighter, int unitLevel, int skinItemId = 0,
                     DepthManager::Grade depth = DepthManager::Grade::Normal5th);
// Whether the hero is seen as he fights in the arena: there, and wherever ShowHeroInArena shows him.
bool IsSeenInArena(const UserUnit& hero);
