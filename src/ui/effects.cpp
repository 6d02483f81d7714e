/*
 * Starts effects and sees to their end. ShowEffect takes an object from a named pool and leaves a
 * routine behind that gives it back; UntilPlayed destroys an effect after its longest tween, and
 * DestroyOnceOver after its particles. The routines run on GameObjectPool. What
 * InstantiateOnTopGoods returns has no such end: its caller must see to that, as PlayOnTopGoods
 * does.
 */
#include "ui/effects.h"

#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/drawing/particle_system.h"
#include "engine/objects/stage.h"
#include "engine/objects/tweener.h"
#include "ui/construction.h"
#include "ui/ui_components.h"

using EnumData::GoodsType;

engine::Object* Util::ShowEffect(std::string_view poolName, std::string_view templateName,
                                 engine::Object* parent, engine::Vec2 place) {
    GameObjectPool& pools = GameObjectPool::instance();
    // The template counts only while the pool is missing. A later call with the same pool name and
    // another templateName still gets what the pool was made from.
    if (!pools.IsExist(poolName)) {
        const engine::Object* const original =
            PrefabsLib::GetPrefab("Prefabs/EffectPrefabs/" + std::string(templateName));
        if (original) pools.MakePool(poolName, original, true, 1);
    }
    engine::Object* const effect = pools.GetObject(poolName);
    if (!effect) return nullptr;
    effect->SetParent(parent);
    // An object from the pool may still have the place and scale of its last showing, so both are
    // set anew, relative to the parent just given.
    effect->SetLocalPosition(place);
    effect->SetLocalScale({1, 1});
    pools.StartRoutine(AwaitEffect(effect));
    return effect;
}

engine::Routine Util::AwaitEffect(engine::Ref<engine::Object> effect) {
    const engine::Ref<engine::ParticleSystem> particles = effect->GetInChildren<engine::ParticleSystem>();
    // Noted before the wait, since an empty reference later on could also mean that the particles
    // were destroyed. Without particles the wait lasts until the effect is inactive or gone.
    const bool hasSparks = particles != nullptr;
    co_await engine::Until([=] {
        return !effect || !effect->IsActive() || (hasSparks && (!particles || !particles->IsAlive()));
    });
    GameObjectPool::instance().DisposeObject(effect);
}

engine::Object* Util::InstantiateOnTopGoods(const engine::Object* original, GoodsType goodsType) {
    constexpr std::pair<GoodsType, std::string_view> icons[] = {{GoodsType::Food, "FoodsUI/Goods/Icon"},
                                                                {GoodsType::Silver, "SilverUI/Goods/Icon"},
                                                                {GoodsType::Stamp, "StampUI/Goods/Icon"},
                                                                {GoodsType::Fame, "HonorUI/Goods/Icon"}};
    const auto path = std::ranges::find(icons, goodsType, &std::pair<GoodsType, std::string_view>::first);
    const engine::Object* const bar = UIComponents::instance().Item("TopGoodsInfo");
    if (!original || !bar || path == std::end(icons)) return nullptr;
    engine::Object* const icon = bar->Find(path->second);
    if (!icon) return nullptr;
    engine::Object* const effect = engine::Stage::Current().Instantiate(*original, icon);
    const float scale = 1 / GetAspectMagic();
    effect->SetLocalScale({scale, scale});
    effect->SetLocalPosition({});
    return effect;
}

static engine::Object* UntilPlayed(engine::Object* effect) {
    if (!effect) return nullptr;
    const auto tweens = effect->GetAllInChildren<engine::Tweener>();
    // The delay counts as well: 0.5 and a duration of 0.7 end at 1.2, after a tween that runs from
    // 0 to 1. An effect without tweens is destroyed at once.
    const auto last = std::ranges::max_element(
        tweens, {}, [](const engine::Tweener* tween) { return tween->delay + tween->duration; });
    if (last == tweens.end())
        effect->Destroy();
    else
        (*last)->finished.Add({effect, [effect] { effect->Destroy(); }});
    return effect;
}
engine::Object* Util::PlayOnUIRoot(const engine::Object* original) {
    return UntilPlayed(InstantiateOnUIRoot(original));
}
engine::Object* Util::PlayOn(const engine::Object* original, engine::Object* parent) {
    return UntilPlayed(parent ? InstantiateOn(original, parent) : nullptr);
}
static engine::Routine DestroyOnceOver(engine::Ref<engine::Object> effect) {
    const engine::Ref<engine::ParticleSystem> particles = effect->GetInChildren<engine::ParticleSystem>();
    // Without particles there is nothing to wait for. The effect itself may go during the wait,
    // hence the check afterwards.
    co_await engine::While([=] { return particles && particles->IsAlive(); });
    if (effect) effect->Destroy();
}
void Util::PlayOnTopGoods(const engine::Object* original, GoodsType goodsType) {
    if (engine::Object* const effect = InstantiateOnTopGoods(original, goodsType))
        GameObjectPool::instance().StartRoutine(DestroyOnceOver(effect));
}
void Util::ShowHarvestAll(int sumFood, int sumSilver) {
    using namespace PrefabsLib;
    const int most = std::max(sumFood, sumSilver);
    // The larger sum sets the size for both: 2500 gives 0, 2501 gives 1 and 15001 gives 2, so 100
    // food with 20000 silver plays both effects from index 2.
    const int size = most <= 2500 ? 0 : most <= 15000 ? 1 : 2;
    constexpr Prefab food[] = {m_harvest_all_food1, m_harvest_all_food2, m_harvest_all_food3};
    constexpr Prefab silver[] = {m_harvest_all_silver1, m_harvest_all_silver3, m_harvest_all_silver2};
    if (sumFood > 0) PlayOnTopGoods(food[size](), GoodsType::Food);
    if (sumSilver > 0) PlayOnTopGoods(silver[size](), GoodsType::Silver);
}
