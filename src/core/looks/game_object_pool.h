// Ready-made copies of templates that screens and battle shows use again and again for the life of a scene.
//
//     auto& pool = GameObjectPool::instance();
//     if (!pool.IsExist("hit")) pool.MakePool("hit", PrefabsLib::GetPrefab("hit"), true, 1);
//     Object* hit = pool.GetObject("hit");      // hidden until it moves under a visible parent
//     …  pool.DisposeObject(hit);
#pragma once

#include "core/singleton.h"
#include "engine/drawing/renderer.h"

class kit2dSpriteAnimator;

class GameObjectPool : public SceneSingleton<GameObjectPool> {
public:
    // An object's layer tells pools of one name apart that serve different layers.
    bool IsExist(std::string_view poolName, engine::Name layer = {}) const { return Find(poolName, layer); }
    // Does nothing when the pool exists. Effects start afresh whenever they are shown.
    void MakePool(std::string_view poolName, const engine::Object* prefab, bool isEffect, int initialCount,
                  engine::Name layer = {});
    // A waiting object, or one more; none without a pool or a template.
    engine::Object* GetObject(std::string_view poolName, engine::Name layer = {});
    // Hides the object in the pool that made it, or destroys it when none did and answers false.
    bool DisposeObject(engine::Object* object);

    // Where objects wait: one is back in its pool exactly when this is its parent.
    engine::Object& parentTrans() const { return *m_parentTrans; }

    void OnCreated() override;

private:
    struct Pool {
        std::string name;
        engine::Name layer;
        engine::Ref<const engine::Object> prefab;
        bool isEffect;
        std::vector<engine::Ref<engine::Object>> waiting;
    };
    // An object that a pool has made.
    struct Pooled {
        Pool* pool;
        bool isWaiting;
    };
    Pool* Find(std::string_view poolName, engine::Name layer) const;
    void Allocate(Pool& pool);

    engine::Ref<engine::Object> m_parentTrans;
    std::vector<std::unique_ptr<Pool>> m_pools;
    std::unordered_map<std::int64_t, Pooled> m_pooled;  // by the object's id
};

// Puts a pooled effect back into its first state each time it is shown.
class EffectPool : public engine::Component {
public:
    void Init();
    void OnCreated() override { Init(); }
    void OnEnabled() override;

private:
    struct Look {
        engine::Ref<engine::Renderer> renderer;
        engine::Color color;
    };

    bool m_inited = false;
    engine::Vec3 m_orgLocalPosition;
    engine::Vec2 m_orgLocalScale;
    float m_orgLocalRotation = 0;
    std::vector<Look> m_looks;
    std::vector<engine::Ref<kit2dSpriteAnimator>> m_animators;
};
