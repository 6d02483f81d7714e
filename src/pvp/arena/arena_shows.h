// Shows the offers of an arena run, and what has joined it.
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

// ShowHeroCard fills the template "ArenaHeroCard", ShowBonusCard "ArenaBonusCard". The hero's passives are
// ArenaPassiveLists ids.
void ShowHeroCard(engine::Object& card, const ArenaPreset& preset, const ArenaUnitEntry& hero,
                  const ArenaLevel& level);
void ShowBonusCard(engine::Object& card, const ArenaGetBonus& bonus);

// Shows the details of a hero who is offered, or of an enemy.
void ShowArenaUnitInfoPopup(const ArenaUnitEntry& hero, const ArenaLevel& level);
void ShowNpcUnitInfo(const ArenaUnitEntry& enemy, const ArenaNPCSetting* setting, const ArenaLevel& level);

// Tells that a hero or bonus has joined the run, and counts it for achievements. Then the callback is called.
void ShowSelectedUnit(int unitId, const UserArenaLevel& level, engine::Callback<void()> callback);
void ShowSelectedBonus(int bonusId, engine::Callback<void()> callback);

void SetTileInfoUI(engine::Object* tile, const ArenaStage& stage);
void SetWeatherUI(const engine::Object* weathers, const ArenaStage& stage);

}  // namespace ArenaUtil
