// Short effects on the screen and in the scene.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

namespace Util {

// An effect in the scene, taken from the pool of that name, which is made of
// "Prefabs/EffectPrefabs/{templateName}" when there is none yet, and which takes it back when it is over.
// None without that template.
engine::Object* ShowEffect(std::string_view poolName, std::string_view templateName, engine::Object* parent,
                           engine::Vec2 place);
// Waits until one from a pool is over: it has gone back by itself, or its sparks have died; then it goes back
// now.
engine::Routine AwaitEffect(engine::Ref<engine::Object> effect);

// Over the screen, until the last of its tweens has run. Takes no touches.
engine::Object* PlayOnUIRoot(const engine::Object* original);
engine::Object* PlayOn(const engine::Object* original, engine::Object* parent);  // … or over a part of it
// On the icon of some goods in the bar at the top; none when they aren't shown there.
engine::Object* InstantiateOnTopGoods(const engine::Object* original, EnumData::GoodsType goodsType);
// … until its sparks have died.
void PlayOnTopGoods(const engine::Object* original, EnumData::GoodsType goodsType);
// What all towns together have brought in.
void ShowHarvestAll(int sumFood, int sumSilver);

}  // namespace Util
