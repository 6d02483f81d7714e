/*
 * Tells where a node sits in its tree, how far to shrink for narrow screens, and empties a parent
 * either by destroying its children or by handing them to the pool.
 */
#include "core/scene_util.h"

#include "core/client_const.h"
#include "core/looks/game_object_pool.h"
#include "engine/drawing/graphics.h"

using engine::Object;

std::string Util::GetPath(const Object& node) {
    return node.parent() ? GetPath(*node.parent()) + "/" + node.name() : node.name();
}

float Util::GetAspectMagic() {
    const engine::Vec2 screen = engine::Graphics::Current().size();
    // A 1200 by 900 screen has a ratio of 1.33, which against 16:9 gives 0.75.
    return std::min(1.0f, screen.x / screen.y / ClientConst::BASE_SCREEN_RATIO);
}

void Extensions::DeleteChild(Object& parent) {
    // Runs backwards, so that a child leaving the list doesn't shift the ones still to come.
    for (int i = parent.childCount(); i-- > 0;)
        if (Object* const child = parent.Child(i)) child->DestroyNow();
}

void Extensions::DisposeChild(Object& parent) {
    GameObjectPool& pool = GameObjectPool::instance();
    for (int i = parent.childCount(); i-- > 0;) {
        Object* const child = parent.Child(i);
        if (!child) continue;
        child->SetParent(
            &pool.parentTrans());  // hidden at once, also when it only goes at the end of the frame
        pool.DisposeObject(child);
    }
}
