/*
 * Lends out copies of templates and takes them back instead of destroying them. MakePool fills a
 * pool, GetObject takes a copy from it or makes one more, and DisposeObject finds the way back
 * through a table of ids. Waiting copies hang under an inactive parent, which hides them. An
 * effect also carries a component that records its first state and restores it whenever it is
 * enabled.
 */
#include "core/looks/game_object_pool.h"

#include "core/looks/kit2d_sprite_animator.h"
#include "engine/drawing/particle_system.h"
#include "engine/objects/stage.h"

using namespace engine;

COMPONENT(EffectPool)

void GameObjectPool::OnCreated() {
    m_parentTrans = Stage::Current().Create("PoolObjects", &object());
    m_parentTrans->SetActive(false);
}

GameObjectPool::Pool* GameObjectPool::Find(std::string_view poolName, Name layer) const {
    for (const auto& pool : m_pools)
        if (pool->name == poolName && pool->layer == layer) return pool.get();
    return nullptr;
}

void GameObjectPool::MakePool(std::string_view poolName, const Object* prefab, bool isEffect,
                              int initialCount, Name layer) {
    if (Find(poolName, layer)) return;
    // Each pool is allocated on its own, because the table of pooled objects keeps plain pointers
    // to pools, which must hold while the vector grows.
    Pool& pool = *m_pools.emplace_back(new Pool{std::string(poolName), layer, prefab, isEffect, {}});
    for (int i = 0; i < initialCount; ++i) Allocate(pool);
}

void GameObjectPool::Allocate(Pool& pool) {
    if (!pool.prefab) return;
    Object* const made = Stage::Current().Instantiate(*pool.prefab, m_parentTrans);
    made->SetName(pool.name);
    // Records the state before any user can change it. OnCreated calls Init as well, but the
    // second call does nothing.
    if (pool.isEffect) made->GetOrAdd<EffectPool>()->Init();
    m_pooled[made->id()] = {&pool, true};
    pool.waiting.push_back(made);
}

Object* GameObjectPool::GetObject(std::string_view poolName, Name layer) {
    Pool* const pool = Find(poolName, layer);
    if (!pool) return nullptr;
    for (;;) {
        if (pool->waiting.empty()) Allocate(*pool);
        // Still empty after Allocate means that there is no template; without this test the loop
        // wouldn't end.
        if (pool->waiting.empty()) return nullptr;
        const Ref<Object> object = pool->waiting.back();
        pool->waiting.pop_back();
        if (!object) continue;  // others have destroyed it meanwhile
        m_pooled[object->id()].isWaiting = false;
        return object;
    }
}

// The caller must bring back what it took, since the pool keeps no list of objects that are out,
// only their entries by id.
bool GameObjectPool::DisposeObject(Object* object) {
    if (!object) return false;
    const auto found = m_pooled.find(object->id());
    if (found == m_pooled.end()) {
        object->Destroy();
        return false;
    }
    auto& [pool, isWaiting] = found->second;
    // A second return must not queue the object again, or two later calls of GetObject would hand
    // out the same one.
    if (isWaiting) return true;
    isWaiting = true;
    object->SetParent(m_parentTrans);
    // Undoes any new name that a user gave it.
    object->SetName(pool->name);
    pool->waiting.push_back(object);
    return true;
}

void EffectPool::Init() {
    // A second pass would record a state that has been changed meanwhile and list each renderer
    // twice.
    if (std::exchange(m_inited, true)) return;
    m_orgLocalPosition = object().localPosition();
    m_orgLocalScale = object().localScale();
    m_orgLocalRotation = object().localRotation();
    for (Renderer* renderer : object().GetAllInChildren<Renderer>(true))
        m_looks.push_back({renderer, renderer->color});
    for (auto* animator : object().GetAllInChildren<kit2dSpriteAnimator>(true))
        m_animators.push_back(animator);
}

// A local position, scale or rotation set before the effect is enabled is lost here, so set it
// afterwards.
void EffectPool::OnEnabled() {
    object().SetLocalPosition(m_orgLocalPosition);
    object().SetLocalScale(m_orgLocalScale);
    object().SetLocalRotation(m_orgLocalRotation);
    for (const auto& [renderer, color] : m_looks) {
        if (!renderer) continue;
        renderer->color = color;
        renderer->overrides.Clear();
        if (auto* const particles = dynamic_cast<ParticleSystem*>(renderer.get())) particles->Restart();
    }
    for (const auto& animator : m_animators) {
        if (!animator) continue;
        // Play comes after the reset, so that the animation doesn't go on from where the last use
        // left it.
        animator->StopAndResetFrame();
        animator->Play();
    }
}
