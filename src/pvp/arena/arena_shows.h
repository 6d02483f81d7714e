// How the arena's screens show what a run offers and what has joined it.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

struct ArenaGetBonus;
struct ArenaLevel;
struct ArenaNPCSetting;
struct ArenaPreset;
struct ArenaStage;
struct ArenaUnitEntry;
struct UserArenaLevel;

namespace ArenaUtil {

// Templates "ArenaHeroCard" and "ArenaBonusCard". The hero's passives are ArenaPassiveLists ids.
void ShowHeroCard(engine::Object& card, const ArenaPreset& preset, const ArenaUnitEntry& hero,
                  const ArenaLevel& level);
void ShowBonusCard(engine::Object& card, const ArenaGetBonus& bonus);

// Somebody whom the player could get, or will meet.
void ShowArenaUnitInfoPopup(const ArenaUnitEntry& hero, const ArenaLevel& level);
void ShowNpcUnitInfo(const ArenaUnitEntry& enemy, const ArenaNPCSetting* setting, const ArenaLevel& level);

// It is the player's now: told, counted, and then the callback.
void ShowSelectedUnit(int unitId, const UserArenaLevel& level, engine::Callback<void()> callback);
void ShowSelectedBonus(int bonusId, engine::Callback<void()> callback);

void SetTileInfoUI(engine::Object* tile, const ArenaStage& stage);
void SetWeatherUI(const engine::Object* weathers, const ArenaStage& stage);

}  // namespace ArenaUtil
