// Short effects on the screen and in the scene.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

namespace Util {

// Plays an effect in the scene; none without its template. The effect comes from the pool of that name, which
// is made of "Prefabs/EffectPrefabs/{templateName}" when it is missing, and goes back there when it is over.
engine::Object* ShowEffect(std::string_view poolName, std::string_view templateName, engine::Object* parent,
                           engine::Vec2 place);
// Waits until an effect from a pool has gone back, or until its sparks have died and it can be put back.
engine::Routine AwaitEffect(engine::Ref<engine::Object> effect);

// Plays an effect over the whole screen until the last of its tweens has run. The effect takes no touches.
engine::Object* PlayOnUIRoot(const engine::Object* original);
// the same over a part of the screen
engine::Object* PlayOn(const engine::Object* original, engine::Object* parent);
// Plays an effect on the icon of some goods in the bar at the top; none when the bar doesn't show them.
engine::Object* InstantiateOnTopGoods(const engine::Object* original, EnumData::GoodsType goodsType);
// Shows an effect on the icon of some goods in the bar at the top, until the effect's sparks have died.
void PlayOnTopGoods(const engine::Object* original, EnumData::GoodsType goodsType);
// Shows what all towns together have brought in.
void ShowHarvestAll(int sumFood, int sumSilver);

}  // namespace Util
